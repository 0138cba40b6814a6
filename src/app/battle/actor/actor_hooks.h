#pragma once

#include <functional>
#include <optional>
#include <string>

#include "app/battle/fwd.h"
#include "engine/core/list.h"
#include "engine/core/task.h"
#include "engine/scene/transform.h"
#include "fixed/fp_vector.h"
#include "math/support/online_hooks.h"

class STBless;
class STFesActor;

namespace zarn {

namespace Treelet {
class Node;
}

// What actors ask of parts that may be missing. They fill these when the program starts; call them by `Ask`.
struct ActorHooks {
  // Online
  std::function<void(VisualObject& view, Fp2 position, Fp dir, const std::string& action)> smoothMovement;
  std::function<void(VisualObject& view, bool isOn)> switchSmoothing;

  // Of a saved hero: its base attributes, and the trigger of a blessing
  std::function<void(const ::STFesActor& hero, ActorAttrBaseSet& attr)> applyBaseAttrs;
  std::function<Ref<PlayerTriggerNode>(const ::STBless& bless, bool active)> newTriggerByBless;

  std::function<Fp(ActorBase& actor)> getDistanceOutsideView;  // 0 inside
  std::function<std::string(const Treelet::Node& node)> getNextAI;  // to which a node changes; empty for all others

  // Of skeletons; other views have no bones.
  struct Bone {
    Vector2 position;    // in the view
    float rotation = 0;  // degrees
  };
  std::function<std::optional<Bone>(ActorVisualBase& view, const std::string& name)> findBone;
  std::function<bool(ActorVisualBase& view, const std::string& name, Vector2 position)> placeBone;

  // Effects
  std::function<Task<>(const std::string& name, ResourceRetainer& retainer)> preloadEffect;
  std::function<bool(VFXEffectHub& effect)> isPlaying;
  std::function<float(VFXEffectHub& effect)> getPlayedTime;
  std::function<Ptr<Transform>(VFXEffectHub& effect)> getEffectTransform;
  std::function<bool(const std::string& effect)> isHiddenForMates;  // too little to be shown of other players
  std::function<void(VFXEffectHub& effect, Transform& target)> bindParticles;  // of its active parts as well
};
inline ActorHooks actorHooks;

}  // namespace zarn
