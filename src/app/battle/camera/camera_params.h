#pragma once

#include <algorithm>

#include "engine/core/list.h"
#include "engine/core/pointers.h"
#include "engine/scene/vectors.h"

namespace zarn {

inline float Clamp01(float value) { return std::clamp(value, 0.0f, 1.0f); }

namespace detail {

template <class Control> bool TakeControl(Control& present, const Control& other) {
  if (!other.Enable || other.Priority < present.Priority) return false;
  present.Enable = true;
  present.Value = other.Value;
  return true;
}

}  // namespace detail

// A setting that several parts of a scene may want to change. The last one whose priority isn't negative wins.
struct ControlParam {
  bool Enable = false;
  float Value = 0;
  int32_t Priority = 0;

  void Reset() { *this = {}; }
  bool Update(const ControlParam& other) { return detail::TakeControl(*this, other); }
  bool ValueChange(float value) const { return value != Value; }
};

// The same for scripts that choose among rectangles.
struct ControlParamRect {
  bool Enable = false;
  Rect Value;
  int32_t Priority = 0;

  void Reset() { *this = {}; }
  bool Update(const ControlParamRect& other) { return detail::TakeControl(*this, other); }
  bool ValueChange(const Rect& value) const { return value != Value; }
};

class CameraExParam : public Object {
 public:
  ControlParam YOffsetSolid, YOffsetFalling;  // above whom the camera follows; the other while that one falls fast
  ControlParam ZAbsolute;                     // how far away the camera is; negative
  ControlParam ShadowLerpWhenFall, ShadowLerpWhenSolid;  // from the followed to the ground below, from 0 to 1

  void Reset() { *this = {}; }
  void Update(Ptr<CameraExParam> other);
};

// What parts of a scene add to the camera, and what it comes to.
template <class T> class CameraPartMgr : public Object {
 public:
  bool m_dirty = true;
  List<Ptr<T>> List;

  virtual bool Dirty() const { return m_dirty; }
  void SetDirty(bool dirty) { m_dirty = dirty; }
  virtual void Register(Ptr<T> part) {
    if (!part || List.Contains(part)) return;
    List.push_back(part);
    m_dirty = true;
  }
  virtual void Unregister(Ptr<T> part) { m_dirty |= List.Remove(part); }
  virtual void Update() = 0;
  virtual void Reset() = 0;
};

}  // namespace zarn
