/*
 * Edits a text at a caret and shows it in another component. Typed characters go one by one
 * through Change, which stores, shows and announces the text. BeginEdit and EndEdit enclose an
 * edit, and the screen keyboard, where there is one, follows them.
 */
#include "engine/ui/controls/input_field.h"

#include <algorithm>
#include <utility>

#include "engine/core/text.h"
#include "engine/core/type.h"

namespace zarn {

void InputField::Change(std::string text, bool notify) {
  if (text == ownText) return;
  ownText = std::move(text);
  // The caret may lie beyond a shorter text, so it is clamped again before listeners hear of the
  // change.
  SetCaretPosition(caret);
  ShowText();
  if (notify) RaiseWired(wiredValueChanged, onValueChanged, ownText);
}

void InputField::SetCaretPosition(int position) {
  // The caret counts code points, not bytes: "é" is one step, though it takes two bytes in UTF-8.
  caret = std::clamp(position, 0, static_cast<int>(ToUtf32(ownText).size()));
}

void InputField::ShowText() const {
  if (textComponent) SetMember(textComponent, "text", ownText);
  if (placeholder) placeholder->SetActive(ownText.empty());
}

void InputField::OnText(const std::string& typed) {
  if (!CanWork()) return;
  BeginEdit();
  std::u32string changed = ToUtf32(ownText);
  for (char32_t character : ToUtf32(typed)) {
    const auto place = static_cast<size_t>(caret);
    // What was typed after the line break is dropped.
    if (character == U'\n') return EndEdit(KeyboardStatus::Done);
    if (character == U'\b') {
      if (caret == 0) continue;
      // With "abc" and the caret at 2 this leaves "ac" and the caret at 1.
      changed.erase(place - 1, 1);
      --caret;
    } else if (character >= U' ') {
      changed.insert(place, 1, character);
      ++caret;
    }
    // One by one, so that a listener that corrects the text, or moves the caret, has its way.
    Change(ToUtf8(changed), true);
    changed = ToUtf32(ownText);
  }
}

void InputField::OnMove(MoveEvent& event) {
  if (isEditing && event.direction == MoveDirection::Left) SetCaretPosition(caret - 1);
  else if (isEditing && event.direction == MoveDirection::Right) SetCaretPosition(caret + 1);
  else Selectable::OnMove(event);
}

void InputField::OnSubmit(UIEvent&) {
  if (isEditing) EndEdit(KeyboardStatus::Done);
  else BeginEdit();
}

void InputField::OnDeselect(UIEvent& event) {
  Selectable::OnDeselect(event);
  EndEdit(KeyboardStatus::LostFocus);
}

void InputField::BeginEdit() {
  if (isEditing || !CanWork()) return;
  Select();  // what is typed goes there, however the editing began
  isEditing = true;
  textBefore = ownText;
  // Clamped to the length, which puts the caret at the end.
  SetCaretPosition(INT32_MAX);
  if (!ScreenKeyboard::show) return;
  ScreenKeyboard::show(true);
  SetStatus(KeyboardStatus::Visible);
}

void InputField::EndEdit(KeyboardStatus reason) {
  // The flag falls first, so a second call, such as the loss of focus after a submit, does nothing
  // and the end is announced once.
  if (!std::exchange(isEditing, false)) return;
  if (reason == KeyboardStatus::Canceled) SetText(textBefore);
  if (ScreenKeyboard::show) {
    ScreenKeyboard::show(false);
    SetStatus(reason);
  }
  RaiseWired(wiredEndEdit, onEndEdit, ownText);
}

void InputField::SetStatus(KeyboardStatus newStatus) {
  if (newStatus == status) return;
  status = newStatus;
  onKeyboardStatusChanged.Raise(status);
}

void InputField::OnEnable() {
  Selectable::OnEnable();
  ShowText();
  ScreenKeyboard::Closed.Add({this, &InputField::EndEdit});
}

void InputField::OnDisable() {
  // Taken off the list first, so that hiding the keyboard below doesn't call back here.
  ScreenKeyboard::Closed.Remove({this, &InputField::EndEdit});
  EndEdit(KeyboardStatus::LostFocus);
  Selectable::OnDisable();
}

}  // namespace zarn
