#pragma once

#include <functional>
#include <string>

#include "engine/ui/controls/selectable.h"
#include "engine/ui/controls/wired_call.h"

namespace zarn {

// Of a keyboard on the screen.
enum class KeyboardStatus { Visible, Done, Canceled, LostFocus };

struct ScreenKeyboard {
  // Filled by whoever has such a keyboard: shows it, or hides it.
  HIDDEN static inline std::function<void(bool visible)> show;
  // Raised by the same when the user closes it.
  HIDDEN static inline Event<KeyboardStatus> Closed;
};

// A line of text that the user can change while it is selected.
class InputField : public Selectable, public IPointerClickHandler, public ISubmitHandler, public ITextHandler {
 public:
  SAVED PROPERTY const std::string& text() const { return ownText; }
  void SetText(std::string text) { Change(std::move(text), true); }
  void SetTextWithoutNotify(std::string text) { Change(std::move(text), false); }

  Ptr<Component> textComponent;  // shows the text: its member `text` is written
  Ptr<GameObject> placeholder;   // seen while there is no text

  PROPERTY bool isFocused() const { return isEditing; }
  PROPERTY int caretPosition() const { return caret; }  // in characters
  void SetCaretPosition(int position);
  PROPERTY KeyboardStatus keyboardStatus() const { return status; }

  Event<std::string> onValueChanged;
  List<WiredCall> wiredValueChanged;
  Event<std::string> onEndEdit;
  List<WiredCall> wiredEndEdit;
  Event<KeyboardStatus> onKeyboardStatusChanged;  // where there is a keyboard on the screen

  HIDDEN void OnText(const std::string& typed) override;
  HIDDEN void OnPointerClick(PointerEvent&) override { BeginEdit(); }
  HIDDEN void OnSubmit(UIEvent&) override;
  HIDDEN void OnDeselect(UIEvent& event) override;
  HIDDEN void OnMove(MoveEvent& event) override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  void Change(std::string text, bool notify);
  void BeginEdit();
  void EndEdit(KeyboardStatus reason);
  void SetStatus(KeyboardStatus newStatus);
  void ShowText() const;

  std::string ownText;
  std::string textBefore;  // comes back when the user cancels
  int caret = 0;
  bool isEditing = false;
  KeyboardStatus status = KeyboardStatus::Done;
};

}  // namespace zarn
