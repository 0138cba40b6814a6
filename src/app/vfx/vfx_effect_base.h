#pragma once

#include <string>

#include "app/vfx/effect_context.h"
#include "engine/core/type.h"

namespace zarn::Moxa::VFX {

// When the hub runs an element. OnlyEnd: while the effect fades after its end.
enum class VFXPhase : int32_t { Always = 0, OnlyStart = 1, OnlyEnd = 2 };

// An element of an effect: it animates something when the effect starts, and puts it back when it stops.
class VFXEffectBase : public Component {
 public:
  bool m_autoPlay = false;  // each time it is enabled, with no context
  VFXPhase Phase = VFXPhase::Always;
  UNSAVED float m_timeScale = 1;

  PROPERTY virtual float Duration() const { return 0; }
  virtual void Restart(Ptr<IEffectContext>) {}
  virtual void Stop() {}
  virtual void Pause(bool) {}
  virtual void DoUpdate(bool /*late*/, float /*deltaTime*/) {}  // game time, not scaled by the element's own
  virtual void Kill() {}
  virtual void UpdateTimeScale() {}
  virtual void SetDebugInfo(const std::string&, Ptr<Object>) {}

  void SetTimeScale(float scale);
  // Who drove it last: an older effect can't stop what a newer one has started on the same target.
  void SetUserData(Ptr<Object> data) { m_userData = data; }
  template <class T> Ptr<T> GetUserData() const { return Cast<T>(m_userData); }

  HIDDEN void Update() override;
  HIDDEN void LateUpdate() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDestroy() override { Kill(); }

 protected:
  bool m_paused = false;
  Ptr<IEffectContext> m_prevPoint;  // of the last Restart
  Ptr<Object> m_userData;
};

// Base of those that leave the effect's timing alone.
class VFXEffectLite : public VFXEffectBase {};

// Elements that the context of an actor finds by a text.
class ITagedTinter {
 public:
  virtual ~ITagedTinter() = default;
  PROPERTY virtual std::string Tag() const = 0;
  virtual void SetTag(const std::string& tag) = 0;
};

}  // namespace zarn::Moxa::VFX
