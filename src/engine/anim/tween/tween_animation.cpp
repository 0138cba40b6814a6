#include "engine/anim/tween/tween_animation.h"

#include "engine/anim/clip/animated_member.h"
#include "engine/core/format.h"

namespace zarn {

void TweenAnimation::Awake() {
  if (autoPlay && !made) CreateTween();
}

void TweenAnimation::OnDestroy() {
  if (made) made->Kill();
}

Ref<Tween> TweenAnimation::CreateTween() {
  if (made) made->Kill();
  const Ptr<GameObject> object = target ? target : Ptr<GameObject>(&gameObject());
  const Type* type = FindType(component);
  const Ptr<Component> moved = type != nullptr ? object->GetComponent(type) : nullptr;
  if (!moved) throw InvalidOperationError(Format("{0} has no {1} to animate", object->Path(), component));
  made = Tweens::AnimateMember(moved, member, to, duration, from);
  made->isRelative = isRelative;
  made->delay = delay;
  made->loops = loops;
  made->loopType = loopType;
  made->ease = ease;
  if (ease == Ease::Custom) made->SetEaseCurve(easeCurve);
  made->ignoresTimeScale = ignoresTimeScale;
  made->isKept = true;
  made->onComplete = Delegate<void()>(this, [this] { RaiseWired(wiredComplete, onComplete); });
  return made;
}

}  // namespace zarn
