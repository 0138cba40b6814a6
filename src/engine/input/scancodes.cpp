/*
 * Turns SDL scancodes, which name a physical place on the keyboard, into the engine's key codes.
 * The first lookup builds a hash table from a list of single keys and five runs of consecutive
 * keys; later lookups only read it. The two numberings are unrelated, so a scancode has to be
 * listed or fall into a run to be found. Whatever is in neither comes out as KeyCode::None.
 */
#include "engine/input/scancodes.h"

#include <SDL2/SDL_scancode.h>

#include <unordered_map>

namespace zarn::Plexin {
namespace {

// The initializer list keeps the first of two entries with the same scancode, whereas a run
// written afterwards replaces what is there, so a key belongs in one place only.
std::unordered_map<int, KeyCode> MakeTable() {
  // SDL numbers 0 behind 9, so it can't begin the run of digits and stands here by itself, as the
  // keypad's 0 does below. Two scancodes may share a key: SDL_SCANCODE_BACKSLASH and
  // SDL_SCANCODE_NONUSHASH both give Backslash, so the table can't be turned round without losing
  // one.
  std::unordered_map<int, KeyCode> table{{SDL_SCANCODE_0, KeyCode::Alpha0},
                                         {SDL_SCANCODE_RETURN, KeyCode::Return},
                                         {SDL_SCANCODE_ESCAPE, KeyCode::Escape},
                                         {SDL_SCANCODE_BACKSPACE, KeyCode::Backspace},
                                         {SDL_SCANCODE_TAB, KeyCode::Tab},
                                         {SDL_SCANCODE_SPACE, KeyCode::Space},
                                         {SDL_SCANCODE_MINUS, KeyCode::Minus},
                                         {SDL_SCANCODE_EQUALS, KeyCode::Equals},
                                         {SDL_SCANCODE_LEFTBRACKET, KeyCode::LeftBracket},
                                         {SDL_SCANCODE_RIGHTBRACKET, KeyCode::RightBracket},
                                         {SDL_SCANCODE_BACKSLASH, KeyCode::Backslash},
                                         {SDL_SCANCODE_NONUSHASH, KeyCode::Backslash},
                                         {SDL_SCANCODE_SEMICOLON, KeyCode::Semicolon},
                                         {SDL_SCANCODE_APOSTROPHE, KeyCode::Quote},
                                         {SDL_SCANCODE_GRAVE, KeyCode::BackQuote},
                                         {SDL_SCANCODE_COMMA, KeyCode::Comma},
                                         {SDL_SCANCODE_PERIOD, KeyCode::Period},
                                         {SDL_SCANCODE_SLASH, KeyCode::Slash},
                                         {SDL_SCANCODE_CAPSLOCK, KeyCode::CapsLock},
                                         {SDL_SCANCODE_PRINTSCREEN, KeyCode::Print},
                                         {SDL_SCANCODE_SCROLLLOCK, KeyCode::ScrollLock},
                                         {SDL_SCANCODE_PAUSE, KeyCode::Break},
                                         {SDL_SCANCODE_INSERT, KeyCode::Insert},
                                         {SDL_SCANCODE_HOME, KeyCode::Home},
                                         {SDL_SCANCODE_PAGEUP, KeyCode::PageUp},
                                         {SDL_SCANCODE_DELETE, KeyCode::Delete},
                                         {SDL_SCANCODE_END, KeyCode::End},
                                         {SDL_SCANCODE_PAGEDOWN, KeyCode::PageDown},
                                         {SDL_SCANCODE_RIGHT, KeyCode::RightArrow},
                                         {SDL_SCANCODE_LEFT, KeyCode::LeftArrow},
                                         {SDL_SCANCODE_DOWN, KeyCode::DownArrow},
                                         {SDL_SCANCODE_UP, KeyCode::UpArrow},
                                         {SDL_SCANCODE_NUMLOCKCLEAR, KeyCode::NumLock},
                                         {SDL_SCANCODE_KP_0, KeyCode::Keypad0},
                                         {SDL_SCANCODE_KP_PERIOD, KeyCode::KeypadPeriod},
                                         {SDL_SCANCODE_KP_DIVIDE, KeyCode::KeypadDivide},
                                         {SDL_SCANCODE_KP_MULTIPLY, KeyCode::KeypadMultiply},
                                         {SDL_SCANCODE_KP_MINUS, KeyCode::KeypadMinus},
                                         {SDL_SCANCODE_KP_PLUS, KeyCode::KeypadPlus},
                                         {SDL_SCANCODE_KP_ENTER, KeyCode::KeypadEnter},
                                         {SDL_SCANCODE_KP_EQUALS, KeyCode::KeypadEquals},
                                         {SDL_SCANCODE_APPLICATION, KeyCode::Menu},
                                         {SDL_SCANCODE_HELP, KeyCode::Help},
                                         {SDL_SCANCODE_LCTRL, KeyCode::LeftControl},
                                         {SDL_SCANCODE_RCTRL, KeyCode::RightControl},
                                         {SDL_SCANCODE_LSHIFT, KeyCode::LeftShift},
                                         {SDL_SCANCODE_RSHIFT, KeyCode::RightShift},
                                         {SDL_SCANCODE_LALT, KeyCode::LeftAlt},
                                         {SDL_SCANCODE_RALT, KeyCode::RightAlt},
                                         {SDL_SCANCODE_LGUI, KeyCode::LeftCommand},
                                         {SDL_SCANCODE_RGUI, KeyCode::RightCommand}};
  // Adds the same i on both sides, which holds only while both enumerations number the run without
  // gaps and in the same order: from SDL_SCANCODE_A with i = 2, SDL_SCANCODE_C gets the value of
  // KeyCode::A plus 2. The cast checks nothing, so too large a count would write wrong keys
  // silently.
  const auto addRow = [&](int first, KeyCode key, int count) {
    for (int i = 0; i < count; ++i) table[first + i] = static_cast<KeyCode>(static_cast<int>(key) + i);
  };
  addRow(SDL_SCANCODE_A, KeyCode::A, 26);
  addRow(SDL_SCANCODE_1, KeyCode::Alpha1, 9);
  addRow(SDL_SCANCODE_KP_1, KeyCode::Keypad1, 9);
  addRow(SDL_SCANCODE_F1, KeyCode::F1, 12);
  // F13 needs a run of its own, because in SDL other keys, Print Screen first, follow F12. Keys
  // beyond F15 give None.
  addRow(SDL_SCANCODE_F13, KeyCode::F13, 3);
  return table;
}

}  // namespace

KeyCode KeyOfScancode(int scancode) {
  // Built once, at the first call, and constant from then on. The language makes other threads
  // wait while it is being built.
  static const std::unordered_map<int, KeyCode> table = MakeTable();
  const auto found = table.find(scancode);
  return found == table.end() ? KeyCode::None : found->second;
}

}  // namespace zarn::Plexin
