/*
 * Tells which modifier a key stands for and gives keys names for people. The name comes from the
 * key's number where that is a printable character, otherwise from its enumerator.
 */
#include "engine/input/key_code.h"

#include "engine/core/type.h"

namespace zarn::Plexin {

ModifierKeys ModifierOf(KeyCode key) {
  switch (key) {
    case KeyCode::LeftControl:
    case KeyCode::RightControl: return ModifierKeys::Control;
    case KeyCode::LeftAlt:
    case KeyCode::RightAlt: return ModifierKeys::Alt;
    case KeyCode::LeftShift:
    case KeyCode::RightShift: return ModifierKeys::Shift;
    case KeyCode::LeftCommand:
    case KeyCode::RightCommand: return ModifierKeys::Command;
    default: return ModifierKeys::None;
  }
}

std::string KeyName(KeyCode key) {
  const bool isCharacter = key > KeyCode::Space && key < KeyCode::Delete;
  if (isCharacter) {
    const auto character = static_cast<char>(key);
    // Small letters become capitals, 32 lower: A is 97 and gives 65.
    return {character >= 'a' && character <= 'z' ? static_cast<char>(character - 32) : character};
  }
  // The enumerator with its words apart.
  std::string name = EnumName(key);
  if (name.starts_with("Keypad")) name.replace(0, 6, "Num");
  for (size_t i = 1; i < name.size(); ++i) {
    const bool isLower = name[i - 1] >= 'a' && name[i - 1] <= 'z';
    const bool isLetter = name[i] >= 'a' && name[i] <= 'z';
    // The index steps over the new space: LeftShift gets it at 4 and goes on behind the S.
    if (isLower && !isLetter) name.insert(i++, " ");
  }
  return name;
}

}  // namespace zarn::Plexin
