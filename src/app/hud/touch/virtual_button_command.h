#pragma once

#include <set>

#include "app/battle/fwd.h"
#include "engine/core/list.h"
#include "engine/gfx/sprite.h"
#include "engine/ui/events/event_handlers.h"
#include "host/commands/input_cmd.h"

namespace zarn {

class VirtualButtonStyleController;
namespace Vantor {
class Cutscene;
}

// The fingers on a button: it is pressed from the first that comes until the last that goes.
class Fingers {
 public:
  bool Add(int32_t id);     // whether this presses it
  bool Remove(int32_t id);  // whether this releases it
  bool Clear();             // the same
  bool IsPressed() const { return !ids.empty(); }

 private:
  std::set<int32_t> ids;
};

// A button on the touch screen that presses a command. The input manager takes what has happened once a frame.
class VirtualButtonCommand : public Component, public IPointerDownHandler, public IPointerUpHandler {
 public:
  struct Action {
    bool isPressed = false;
  };

  InputCmd command = InputCmd::None;
  Ref<Sprite> defaultSprite;  // without a better one
  Ptr<VirtualButtonStyleController> styleController;
  Ptr<Vantor::Cutscene> cutscenePress, cutsceneRelease;

  PROPERTY InputCmd Command() const { return command; }
  PROPERTY List<Action>& ActionList() { return actions; }
  PROPERTY bool IsPressed() const { return fingers.IsPressed(); }
  PROPERTY virtual bool Interactable() const { return isReady; }
  PROPERTY Ptr<PlayerObj> Player() const { return player; }
  void SetPlayer(Ptr<PlayerObj> bound);
  void Release();  // whatever holds it

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;

  HIDDEN void Awake() override;
  HIDDEN void OnDisable() override { Release(); }

 protected:
  void Update() override;
  virtual void RefreshFrame();
  virtual void OnPointerDownImpl() { actions.push_back({true}); }
  virtual void OnPointerUpImpl() { actions.push_back({false}); }
  virtual void UpdateStatus() { isReady = true; }
  virtual void UpdateProgress();
  virtual void UpdateAppearance();
  virtual void OnPlayerChanged() {}
  // The skill that a press would start; a look tells when it becomes ready.
  void TakePrediction(const Ref<PlayerSkill>& skill, bool readyWithout);

  Ptr<PlayerObj> player;
  Ref<PlayerSkill> predictSkill;
  bool isReady = false;
  List<float> progressList;

 private:
  void ShowRelease();

  Fingers fingers;
  List<Action> actions;
};

}  // namespace zarn
