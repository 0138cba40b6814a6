/*
 * Feeds key events that a platform reports through a callback to a controller, and translates that
 * platform's key numbers to KeyCode. CallbackMethod passes an event to whatever s_callback holds,
 * while Handle presses or releases the button on the controller. Translation is a separate step:
 * Handle hands the number on as it came.
 */
#include "app/input/open_harmony_keyboard_input.h"

namespace zarn {

using Plexin::KeyCode;

void OpenHarmonyKeyboardInput::Handle(int32_t keyCode, bool isPress, bool isMouse) {
  // Mouse events are dropped here, and so are keys that come before a controller has been set.
  if (!isMouse && controller) controller->SetButton(keyCode, isPress);
}

void OpenHarmonyKeyboardInput::CallbackMethod(int32_t keyCode, bool isPress, bool isMouse) {
  // Calling an empty std::function throws, and Unint empties this one, so events that come later
  // have to stop here.
  if (s_callback) s_callback(keyCode, isPress, isMouse);
}

KeyCode OpenHarmonyKeyboardInput::ConvertToPlexinKeyCode(int32_t keyCode) {
  struct Keys {
    int32_t first, last;
    KeyCode code;  // of the first; the others follow
  };
  // Both ends belong to a range and no two ranges overlap, so the order of the rows doesn't change
  // the result. A row wider than one key relies on KeyCode having its values in the same sequence.
  static constexpr Keys all[] = {
      {1, 1, KeyCode::Home},
      {2000, 2009, KeyCode::Alpha0},
      {2012, 2013, KeyCode::UpArrow},
      {2014, 2014, KeyCode::LeftArrow},
      {2015, 2015, KeyCode::RightArrow},
      {2017, 2042, KeyCode::A},
      {2043, 2043, KeyCode::Comma},
      {2044, 2044, KeyCode::Period},
      {2045, 2045, KeyCode::LeftAlt},
      {2046, 2046, KeyCode::RightAlt},
      {2047, 2047, KeyCode::LeftShift},
      {2048, 2048, KeyCode::RightShift},
      {2049, 2049, KeyCode::Tab},
      {2050, 2050, KeyCode::Space},
      {2054, 2054, KeyCode::Return},
      {2055, 2055, KeyCode::Backspace},
      {2057, 2057, KeyCode::Minus},
      {2058, 2058, KeyCode::Equals},
      {2059, 2059, KeyCode::LeftBracket},
      {2060, 2060, KeyCode::RightBracket},
      {2061, 2061, KeyCode::Backslash},
      {2062, 2062, KeyCode::Semicolon},
      {2064, 2064, KeyCode::Slash},
      {2065, 2065, KeyCode::At},
      {2066, 2066, KeyCode::Plus},
      {2067, 2067, KeyCode::Menu},
      {2068, 2069, KeyCode::PageUp},
      {2070, 2070, KeyCode::Escape},
      {2071, 2071, KeyCode::Delete},
      {2074, 2075, KeyCode::CapsLock},
      {2080, 2080, KeyCode::Break},
      {2083, 2083, KeyCode::Insert},
      {2090, 2101, KeyCode::F1},
      {2102, 2102, KeyCode::NumLock},
      {2103, 2112, KeyCode::Keypad0},
      {2113, 2116, KeyCode::KeypadDivide},
      {2119, 2120, KeyCode::KeypadEnter},
      {2625, 2625, KeyCode::Help},
      {2645, 2645, KeyCode::Print},
      {2816, 2818, KeyCode::F13},
      {2834, 2834, KeyCode::Question},
  };
  for (const Keys& keys : all) {
    // 2019 falls between 2017 and 2042 and gives the value of A plus 2. 2011 is in no row and ends
    // as None.
    if (keyCode >= keys.first && keyCode <= keys.last)
      return static_cast<KeyCode>(static_cast<int32_t>(keys.code) + keyCode - keys.first);
  }
  return KeyCode::None;
}

}  // namespace zarn
