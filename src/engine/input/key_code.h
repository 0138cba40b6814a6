#pragma once

#include <cstdint>
#include <string>

namespace zarn::Plexin {

// Where a key makes a character, its number is that of the character.
enum class KeyCode : int32_t {
  None = 0,
  Backspace = 8, Tab = 9, Return = 13, Escape = 27, Space = 32,
  Quote = 39, Plus = 43, Comma = 44, Minus = 45, Period = 46, Slash = 47,
  Alpha0 = 48, Alpha1, Alpha2, Alpha3, Alpha4, Alpha5, Alpha6, Alpha7, Alpha8, Alpha9,
  Semicolon = 59, Equals = 61, Question = 63, At = 64, LeftBracket = 91, Backslash = 92, RightBracket = 93, BackQuote = 96,
  A = 97, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
  Delete = 127,
  Keypad0 = 256, Keypad1, Keypad2, Keypad3, Keypad4, Keypad5, Keypad6, Keypad7, Keypad8, Keypad9,
  KeypadPeriod = 266, KeypadDivide, KeypadMultiply, KeypadMinus, KeypadPlus, KeypadEnter, KeypadEquals,
  UpArrow = 273, DownArrow, RightArrow, LeftArrow,
  Insert = 277, Home, End, PageUp, PageDown,
  F1 = 282, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, F13, F14, F15,
  NumLock = 300, CapsLock, ScrollLock, RightShift, LeftShift, RightControl, LeftControl, RightAlt, LeftAlt,
  RightCommand = 309, LeftCommand = 310,
  Help = 315, Print = 316, Break = 318, Menu = 319,
};

// Keys that are held together with another one, as bits.
enum class ModifierKeys : int32_t { None = 0, Control = 1, Alt = 2, Shift = 4, Command = 8 };
constexpr ModifierKeys operator|(ModifierKeys a, ModifierKeys b) {
  return static_cast<ModifierKeys>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}
ModifierKeys ModifierOf(KeyCode key);  // None for keys that are none

// For people: "Left Shift", "Num 5", "A".
std::string KeyName(KeyCode key);

}  // namespace zarn::Plexin
