#pragma once

#include "app/hud/touch/virtual_button_omni.h"
#include "app/ui/events/event_handler.h"

namespace zarn {

class TouchButtonStyleController;

// Always stands for the hero's first skill.
class VirtualButtonSkill : public VirtualButtonOmni {
 public:
  HIDDEN void Awake() override;

 private:
  void OnPlayerChanged() override { InitSkillChain(); }
  void InitSkillChain();
};

// Shows that one can jump down, where that is so.
class VirtualButtonJump : public VirtualButtonOmni {
 public:
  IconEntry offGround, onPassable;

  void Reset() override;

 private:
  void RefreshFrame() override;
  void UpdateIconConfigs();

  bool wasOnPassable = false;
};

// A skill of a teacher; without one the window hides it.
class VirtualButtonInherit : public VirtualButtonCommand {
 public:
  PlayerSkillGroup skillGroup = PlayerSkillGroup::None;

  PROPERTY bool IsEmpty() const { return inheritSkillId == 0; }
  PROPERTY uint32_t InheritSkillId() const { return inheritSkillId; }
  void SetInheritSkillId(uint32_t id);
  PROPERTY bool Interactable() const override { return isReady && inheritSkillId != 0; }

  HIDDEN void Awake() override;

 private:
  void OnPlayerChanged() override { InitSkillChain(); }
  virtual void InitSkillChain();
  void UpdateInheritSkillIcon();
  void UpdateStatus() override;
  void UpdateProgress() override;

  Ptr<PlayerSkillChain> skillChain;
  uint32_t inheritSkillId = 0;
};

// Presses several commands at once, when their skill can start.
class VirtualButtonDynamic : public VirtualButtonOmni {
 public:
  PROPERTY const List<InputCmd>& ComboCommands() const { return comboCommands; }
  PROPERTY List<Action>& ComboActionList() { return comboActions; }
  void SetComboCommands(const List<InputCmd>& commands);  // in addition to those that it has

  void Reset() override;

 private:
  void OnPointerDownImpl() override;
  void OnPointerUpImpl() override;
  PROPERTY bool ignoreSkillOrder() const override { return !comboCommands.empty(); }

  List<InputCmd> comboCommands;
  List<Action> comboActions;
};

// A button of its own, for scripts.
class TouchButton : public Moxa::UI::PointerClickHandler, public IPointerDownHandler, public IPointerUpHandler {
 public:
  Ptr<TouchButtonStyleController> styleController;
  Ptr<Vantor::Cutscene> cutscenePress, cutsceneRelease;

  PROPERTY bool Interactable() const { return isReady; }
  void SetInteractable(bool ready);

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;

  HIDDEN void Awake() override;
  HIDDEN void OnDisable() override;

 private:
  void ShowRelease();

  Fingers fingers;
  bool isReady = true;
};

}  // namespace zarn
