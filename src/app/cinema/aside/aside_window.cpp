/*
 * Shows the narration's line and its choices. A choice takes two steps: selecting a row notes its
 * index, confirming copies that index to ConfirmIndex and clears Choosing. The narration's routine
 * polls Choosing each frame and then reads the result, so nothing is called back.
 */
#include "app/cinema/aside/aside_window.h"

#include "app/ui/binding/optional_parts.h"
#include "app/ui/binding/ui_extensions.h"

namespace zarn {

using Moxa::UI::UIExtensions;

void AsideWindow::OnInit() {
  JsUIWindow::OnInit();
  Reset();
}

void AsideWindow::OnUninit() {
  JsUIWindow::OnUninit();
  Reset();
}

// Runs on opening and closing alike, so no text, height or choice carries over to the next use.
void AsideWindow::Reset() {
  StopText();
  StopChoice();
  SetTextPosY(DefaultAsideTextY);
  _asideChoiceData.clear();
  ConfirmIndex = SelectedIndex = -1;
}

void AsideWindow::StartText(const std::string& content) {
  UIExtensions::TextAuto(text, content);
  Parts::Show(textBox, true);
}

void AsideWindow::StopText() { Parts::Show(textBox, false); }

void AsideWindow::SetTextPosY(int32_t height) {
  const auto box = textBox ? textBox->GetComponent<RectTransform>() : nullptr;
  if (box) box->SetAnchoredPosition({box->anchoredPosition().x, static_cast<float>(height)});
}

void AsideWindow::StartChoice(const List<AsideChoiceData>& choices) {
  Choosing = !choices.empty();
  // With no choices the flag stays false and the waiting routine goes on at once.
  if (!Choosing) return;
  _asideChoiceData = choices;
  ConfirmIndex = SelectedIndex = -1;
  ShowChoices();
}

void AsideWindow::ShowChoices() {
  if (!choiceList) {
    // Without a list nobody could ever confirm, and the wait would not end.
    Choosing = false;
    return;
  }
  UIExtensions::ReserveChildren(
      choiceList, nullptr, _asideChoiceData.Count(),
      {this, [this](Ptr<Transform> row, int32_t index) { ShowChoice(row, _asideChoiceData[static_cast<size_t>(index)]); }});
  if (choiceConfirm) UIExtensions::BindButtonEvent(&choiceConfirm->transform(), {this, &AsideWindow::OnConfirm});
  Parts::Show(choiceList, true);
  Parts::Show(choiceBox, true);
}

void AsideWindow::ShowChoice(Ptr<Transform> row, const AsideChoiceData& choice) {
  UIExtensions::TextAuto(UIExtensions::Query<MeshText>(row, "ChoiceText"), choice.ChoiceContent);
  const Ptr<Transform> hover = row->Find("HoverImg"), selected = row->Find("Selected"), button = row->Find("Btn");
  const auto show = [this](Ptr<Transform> part, bool isShown) {
    return UIExtensions::EventCallback(this, [part, isShown](Ptr<UIEvent>) { Parts::Show(part, isShown); });
  };
  Parts::Show(hover, false);
  Parts::Show(selected, false);
  // The handlers outlive this call, so the row's parts and its index are captured by value.
  UIExtensions::BindSelectEvent(button, {this, [this, selected, index = choice.Index](Ptr<UIEvent>) {
                                           SelectedIndex = index;
                                           Parts::Show(selected, true);
                                         }});
  // Only the mark goes away; SelectedIndex stays, so confirming still works after the row has lost
  // the selection.
  UIExtensions::BindDeselectEvent(button, show(selected, false));
  UIExtensions::BindSubmitEvent(button, {this, [this](Ptr<UIEvent>) { OnConfirm(); }});
  UIExtensions::BindPointerEnterEvent(button, show(hover, true));
  UIExtensions::BindPointerExitEvent(button, show(hover, false));
}

void AsideWindow::OnConfirm() {
  // Confirming before any row was selected does nothing, and the choice stays open.
  if (SelectedIndex == -1) return;
  ConfirmIndex = SelectedIndex;
  Choosing = false;
}

// Leaves ConfirmIndex alone, since the routine reads it after this call.
void AsideWindow::StopChoice() {
  Choosing = false;
  Parts::Show(choiceBox, false);
}

}  // namespace zarn
