#pragma once

#include <string>

#include "app/battle/enums/core.h"
#include "engine/anim/timeline/timeline.h"
#include "engine/core/ordered_map.h"
#include "engine/scene/component.h"
#include "engine/scene/vectors.h"
#include "math/support/game_utility.h"

namespace zarn {
class TimelineDirector;
}

namespace zarn::CustomTimeline {

class CinemaCamera;
class WaitReceiver;

// Whether something of the battle is off while a film plays.
struct ContextControl : Object {
  bool closeWhenStart = false;
  bool openAfterFinish = false;
  bool fixAfterFinish = false;  // for scripts
};

// Somebody of the running battle who takes part.
class DynamicTargetInfo : public Object {
 public:
  GameUtility::SpecialTargetType Type = GameUtility::SpecialTargetType::None;
  std::string Name;        // as that type wants it
  Vector3 EditorPrePos;    // where it stood for the author
  std::string UniqueName;  // begins the names of its tracks; with "_anim" it is the one that moves it
  bool AnimRelative = false;  // that one moves it from where it stands
};

struct TrackRelatedInfo {
  Ref<TimelineTrack> TrackAsset;
  const Type* Binding = nullptr;  // what the track acts on
};

// A component that tracks act on, and that has to know when a film takes it and lets go of it.
class ICustomTLTrack {
 public:
  virtual ~ICustomTLTrack() = default;
  virtual void Init(bool dynamic, Ptr<TimelineTrack> track) = 0;
  virtual void UnInit() = 0;
  virtual void InitInEditMode(Ptr<TimelineTrack>) {}
};

// The root of a film: its timeline, who of the battle takes part, and where it takes place.
class CinemaControl : public Component {
 public:
  Ptr<TimelineDirector> Director;
  Ptr<Transform> DynamicContainer;  // for scripts
  Ptr<Transform> ContentContainer;
  Ptr<CustomTimeline::WaitReceiver> WaitReceiver;
  Ptr<CinemaCamera> CinemaCam;
  bool CinemaPosBaseOnHero = false;  // it takes place where the player stands
  Ptr<Transform> DynamicNodeBaseTrans;  // animations begin here instead of where their objects stand
  List<Ref<DynamicTargetInfo>> DynamicTargets;
  ContextControl logicControl;
  BattleHoldLogicLevel logicControlType = BattleHoldLogicLevel::None;
  ContextControl uiControl, cameraControl, interactObjControl;
  std::string StageName;  // for scripts
  bool DestroyWhenEnd = false;
  List<std::string> CueSheets;  // for scripts
  UNSAVED OrderedMap<std::string, TrackRelatedInfo> m_track2Info;
  UNSAVED OrderedMap<std::string, Ptr<GameObject>> m_tag2Target;  // null: not there
  UNSAVED List<std::string> m_listOrderedTrack;
  Ptr<Transform> CameraBox;  // for scripts

  // Its life, in this order. The manager leads it through.
  void InitBase();   // finds tracks and targets
  void InitTrack();  // binds them
  void InitPos();
  double Play();     // how long it takes, in milliseconds
  void Uninit();

  // Tracks, by name
  void UpdateTrack(bool init = false);  // binds again what has lost its target
  void BindTrack(const std::string& trackName, Ptr<GameObject> target);
  void UnbindTrack(const std::string& trackName);
  void initDynamicTrack(const std::string& trackName, const std::string& tag);
  const Type* GetBindTargetType(const std::string& trackName) const;
  Ptr<TimelineTrack> GetTrackAssetByName(const std::string& trackName) const;
  Ptr<Object> GetTrackTarget(const std::string& trackName) const;
  void SetDialogClipContent(const std::string& trackName, int32_t index, const std::string& content);  // from 1
  void ToggleTLActorUpdatePause(bool pause);

  // Places
  void InitCameraRelative();
  void UpdateCinemaPos();
  void SetAnimTrackPos(const std::string&) {}
  Vector3 GetPreCameraPosition() const;
  Vector3 GetPrePlayerPosition() const;
  Vector3 GetPlayerPos() const;
  Vector3 GetPlayer2Pos() const;
  List<std::string> GetDynamicNpcTags() const;
  void EditorRefreshData() {}

  HIDDEN bool isPrepared = false;  // the battle rests for it
  HIDDEN void OnDestroy() override;

 private:
  const std::string* TagOf(const std::string& trackName) const;
  void BindDynamic(const std::string& trackName, const std::string& tag);
  Ptr<DynamicTargetInfo> FirstTarget(GameUtility::SpecialTargetType type) const;
  void initNodeStartPos();
  void initAnimTrack();
  void SetAnimationStart(const DynamicTargetInfo& target, Vector3 otherwise) const;
  Ptr<Transform> AnimatedBy(const DynamicTargetInfo& target) const;  // what its animation moves
};

// What scripts ask of directors.
struct TimelineExtension {
  EXTENSION static int32_t ToggleState(Ptr<TimelineDirector> director);  // pauses it, or goes on; the state afterwards
};

}  // namespace zarn::CustomTimeline
