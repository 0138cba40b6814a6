#pragma once

#include <string>

#include "app/ui/window/js_ui_window.h"
#include "engine/core/list.h"

namespace zarn {

class MeshText;

struct AsideChoiceData {
  int32_t Index = 0;
  std::string ChoiceContent;
};

// Shows narration: a text, and the answers to choose from.
class AsideWindow : public JsUIWindow {
 public:
  static constexpr int32_t DefaultAsideTextY = -120;

  Ptr<MeshText> text;
  Ptr<GameObject> textBox;
  Ptr<Transform> choiceList;  // its first child is the template of all answers
  Ptr<GameObject> choiceBox, choiceConfirm;
  UNSAVED List<AsideChoiceData> _asideChoiceData;
  UNSAVED bool Choosing = false;
  UNSAVED int32_t ConfirmIndex = -1, SelectedIndex = -1;

  void StartText(const std::string& content);
  void StopText();
  void SetTextPosY(int32_t height);
  void StartChoice(const List<AsideChoiceData>& choices);
  void StopChoice();
  void Reset();
  void OnConfirm();

 protected:
  void OnInit() override;
  void OnUninit() override;

 private:
  void ShowChoices();
  void ShowChoice(Ptr<Transform> row, const AsideChoiceData& choice);
};

}  // namespace zarn
