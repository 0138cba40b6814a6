#pragma once

#include "app/input/input_parts.h"
#include "app/vfx/vfx_effect_player.h"
#include "engine/anim/tween/tween.h"

namespace zarn {

class InputGroup;

// Marks, below an element, where the pointer stands when that is selected.
class PointerRoot : public Component {};

// Shows on touch screens which element keys and sticks have selected. It stands below that, and always looks as large.
class VirtualPointer : public Component, public IVirtualPointer {
 public:
  Ptr<Moxa::VFX::VFXEffectPlayer> m_retainEffect, m_clickEffect;  // always, and when something is chosen
  UNSAVED Vector3 rootScale{1, 1, 1};  // in the world

  void AttachTo(Ptr<IInputGroup> group) override;
  void DetachFrom(Ptr<IInputGroup> group) override;
  void PlayClickEffect(Ptr<IInputGroup> group) override;
  void SetVisible(bool isVisible) override;
  void SetResidence(Ptr<Transform> residence) { m_residence = residence; }

  HIDDEN void Awake() override;

 private:
  void Update() override { UpdateScale(); }
  void UpdateScale();
  void MoveHome(bool animated);  // to the middle of what it stands below
  void ShowRetainEffect(float alpha) const;
  Routine Blink();
  static Ptr<InputGroup> PointedAt(const Ptr<IInputGroup>& group);  // null unless it wants the pointer

  Ptr<Transform> m_residence;  // where it stands while nothing is selected
  Ref<Tween> m_moveTween;
};

}  // namespace zarn
