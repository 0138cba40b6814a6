/*
 * Three kinds of clip: one hangs a copy of a template on a named part of the actor, one blends the
 * scene's global fog, one sends a named message through the cutscene's root. The first two keep
 * state from OnEnter that their later callbacks rely on, so entry has to come before exit, update
 * or reverse.
 */
#include "app/cutscene/stock_clips.h"

#include <algorithm>

#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/gfx/fog.h"

namespace zarn::Vantor {
namespace {

Ptr<Transform> FindInHierarchy(const Ptr<GameObject>& object, const std::string& name) {
  for (const auto& part : object->GetComponentsInChildren<Transform>(true))
    if (part->name() == name) return part;
  return nullptr;
}

}  // namespace

void AttachObjectPrefab::OnEnter() {
  temporary = length() > 0;
  Attach();
}

void AttachObjectPrefab::OnReverseEnter() {
  // OnExit destroyed the copy of a clip with a length, so going back into it needs a new one.
  // Without a length the copy is still there.
  if (temporary) Attach();
}

void AttachObjectPrefab::OnExit() {
  if (temporary) Detach();
}

void AttachObjectPrefab::Attach() {
  // Keeps it to one copy per clip, however often it is entered.
  Detach();
  if (!targetPrefab) return;
  instance = NamedObject::Instantiate(targetPrefab);
  const Ptr<Transform> part = FindInHierarchy(actor(), childTransformName);
  if (!part) {
    Log(LogLevel::Error, "Cutscene",
        Format("Child Transform with name '{0}', can't be found on actor '{1}' hierarchy", childTransformName,
               actor()->name()));
    return;
  }
  Transform& place = instance->transform();
  place.SetParent(part, false);
  place.SetLocalPosition(localPosition);
  place.SetLocalEulerAngles(localRotation);
  place.SetLocalScale(localScale);
}

void AttachObjectPrefab::Detach() {
  // The field is emptied before the object goes, so a second call finds nothing to destroy.
  if (instance) NamedObject::DestroyImmediate(std::exchange(instance, nullptr));
}

void AnimateFog::OnCreate() {
  fogColor = Fog::color;
  fogDensity = Fog::density;
  linearFogStartDistance = Fog::linearStartDistance;
  linearFogEndDistance = Fog::linearEndDistance;
}

void AnimateFog::OnEnter() {
  // The fixed starting point for OnUpdate. Blending from the live fog instead would add up from
  // frame to frame.
  wasColor = Fog::color;
  wasDensity = Fog::density;
  wasStartDistance = Fog::linearStartDistance;
  wasEndDistance = Fog::linearEndDistance;
}

void AnimateFog::OnUpdate(float time) {
  // From density 0.02 to 0.06 a weight of 0.5 gives 0.04; as the weight falls to 0 the old fog
  // returns.
  const float weight = std::clamp(GetClipWeight(time), 0.0f, 1.0f);
  const auto between = [&](float from, float to) { return from + (to - from) * weight; };
  Fog::color = Color::Lerp(wasColor, fogColor, weight);
  Fog::density = between(wasDensity, fogDensity);
  Fog::linearStartDistance = between(wasStartDistance, linearFogStartDistance);
  Fog::linearEndDistance = between(wasEndDistance, linearFogEndDistance);
}

void AnimateFog::OnReverse() {
  Fog::color = wasColor;
  Fog::density = wasDensity;
  Fog::linearStartDistance = wasStartDistance;
  Fog::linearEndDistance = wasEndDistance;
}

void SendGlobalMessage::Invoke() {
  if (root()) root()->SendGlobalMessage(message, value);
}

}  // namespace zarn::Vantor
