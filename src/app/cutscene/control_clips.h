#pragma once

#include "app/cutscene/action_clip.h"
#include "app/cutscene/play_group.h"

// Clips that play other cutscenes.
namespace zarn::Vantor::ActionClips {

// What both have in common. A cutscene can't play itself.
class ControlClip : public ActorActionClip {
 public:
  PROPERTY bool isValid() const override { return actor() && root() && actor() != &root()->gameObject(); }
  PROPERTY std::string info() const override;
};

// Moves the play head of the actor's cutscene.
class ControlCutscene : public ControlClip {
 public:
  bool UseSection = false;
  Vector2 InnerTimeRange;  // on the other timeline
  std::string Section;

  // For authors: the whole of it, and as long as it takes once, or the next whole number of times
  void init();
  void whole();
  void matchOne();
  void matchPre();
  void matchNext();

 protected:
  void OnEnter() override;
  void OnUpdate(float time, float previousTime) override;
  void OnExit() override { Show(InnerTimeRange.y); }
  void OnReverseEnter() override { Show(InnerTimeRange.y); }
  void OnReverse() override { Show(InnerTimeRange.x); }

 private:
  void Show(float time) const;
  float Round() const;  // how long the clip has to be for one

  Ptr<Cutscene> m_target;
};

class ControlCutsenceGroup : public ControlClip {
 public:
  std::string sectionName;

 protected:
  void OnEnter() override;

 private:
  Ptr<CutScenePlayGroup> m_target;
};

}  // namespace zarn::Vantor::ActionClips
