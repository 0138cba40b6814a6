/*
 * Describes a timeline clip that drives a play group: which cutscenes it picks, in what order and
 * at what intervals, and what happens to it on entering and leaving. The enter and exit hooks all
 * lead to the same two private helpers.
 */
#pragma once

#include <string>

#include "app/cutscene/action_clip.h"
#include "app/cutscene/play_group.h"

namespace zarn::CustomTimeline {

// A cutscene starts and stops a group of others.
class PlayGroupControlClip : public Vantor::DirectorActionClip {
 public:
  using Group = Vantor::CutScenePlayGroup;
  enum class PlayGroupAction : int32_t { None = 0, Play = 1, Stop = 2, End = 3 };

  Ptr<Group> playGroup;
  std::string sectionName;
  bool positiveOrder = false;
  PlayGroupAction actionOnEnter = PlayGroupAction::None, actionOnExit = PlayGroupAction::None;
  Group::EPickMode pickMode = Group::EPickMode::AllChild;
  Group::EOrderMode orderMode = Group::EOrderMode::Hierarchy;
  Group::EPlayMode playMode = Group::EPlayMode::OneByOne;
  float intervalTime = 0, intervalTimeChange = 0, minIntervalTime = 0;

  PROPERTY std::string info() const override;
  PROPERTY bool isValid() const override { return static_cast<bool>(playGroup); }

 protected:
  // Forward entry asks for a rebuild of the group, entry from the end does not. The flag matters
  // only if the enter action is Play.
  void OnEnter() override { Begin(true); }
  void OnExit() override;
  void OnReverse() override;
  void OnReverseEnter() override { Begin(false); }

 private:
  void Begin(bool rebuild);
  void Do(PlayGroupAction action, bool rebuild) const;
};

}  // namespace zarn::CustomTimeline
