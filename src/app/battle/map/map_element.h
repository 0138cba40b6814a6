/*
 * Declares the common base of stage parts that scripts address by name or number. Size changes go
 * on to a box collider, places exist in float and in fixed point, and the last animation request
 * is kept beside the means to pause it or move it in time.
 */
#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "app/battle/map/map_define.h"
#include "engine/physics2d/collider2d.h"
#include "fixed/rect_fp.h"

namespace zarn {

class Animation;
class Animator;

// A part of a stage that scripts find by its name: doors, lifts, platforms, regions, things to use.
class MapElement : public Component {
 public:
  struct MapElementAnimationState {
    std::string Animation;
    MapElementAnimationMode Mode = MapElementAnimationMode::Normal;
    Fp TweenDuration, EstimatedDuration;
    bool Pause = false;

    // Mode and both durations stay as they were; PlayAnimation writes them right after this.
    void Clear() { Animation.clear(), Pause = false; }
  };

  // -1 lies outside both number ranges of MapDefine, so it stands for an element without a number.
  int32_t MapElementUid = -1;
  MapElementType m_type = MapElementType::None;
  float m_width = 1, m_height = 1;
  UNSAVED std::string m_GameObjectNameCached;
  UNSAVED MapElementAnimationState m_RefillData;  // what was asked for last
  UNSAVED Ptr<BoxCollider2D> m_BoxColliderCached;
  bool LogicActiveState = true;
  // Added to the element's fixed position online; offline GetGlobalPosFp does not read it.
  UNSAVED Fp2 m_pvpRootPos;
  // Written by SetRootPos only, so it is as old as that call.
  UNSAVED RectFp m_RectFp;
  UNSAVED float m_AnimationStartTime = 0;

  PROPERTY virtual MapElementType Type() const { return m_type; }
  virtual void SetType(MapElementType type) { m_type = type; }
  PROPERTY virtual bool IsElementSizeMeaningful() const { return false; }

  PROPERTY float Width() const { return m_width; }
  // Writing m_width directly would leave the box collider at its old size.
  void SetWidth(float width) { m_width = width, ResizeCollider(); }
  PROPERTY float Height() const { return m_height; }
  void SetHeight(float height) { m_height = height, ResizeCollider(); }
  PROPERTY const std::string& GameObjectName();  // as it was first asked for
  PROPERTY const std::string& LastAnimationName() const { return m_RefillData.Animation; }
  PROPERTY int32_t SyncObjId() const { return MapElementUid; }

  void SetRootPos(Fp2 pos);  // of the room, in online worlds
  Fp2 GetGlobalPosFp() const;
  RectFp GetGlobalRectFp() const;
  Rect GetGlobalRect() const;
  void SyncPhysicsActive(bool active);

  Fp PlayAnimation(const std::string& anm, MapElementAnimationMode mode, Fp tweenDuration);  // how long it takes
  void SetAnimationPause(bool pause);
  // Takes the time since the start, and works on tweens that are paused.
  void FastForwardAnimationTo(Fp anmTime);
  Fp EstimateAnimationMoveDistance(const std::string& anm) const;

 private:
  void ResizeCollider();
  void PlayClip(Animation& animation, const std::string& anm);
  void PlayState(Animator& animator, const std::string& anm, MapElementAnimationMode mode);
};

}  // namespace zarn
