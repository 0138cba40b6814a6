#pragma once

#include <functional>
#include <optional>
#include <string>

#include "app/battle/values.h"
#include "engine/scene/vectors.h"

namespace zarn {

// The damage numbers have a category for each.
enum class BuffNumberKind { Normal, Critical, BeHit, Heal };

// A bone that follows an actor, or a point of it.
struct HIDDEN BoneFollow {
  std::string Bone;
  Ptr<ActorBase> Target;
  std::optional<ActorBindPos> Place;
  Vector2 Offset;
  float MaxSpeed = 0;
  bool AlsoUnseen = false;
};

// What buffs ask of the display. It fills these when the program starts; call them by `Ask`.
struct HIDDEN BuffHooks {
  std::function<void(BuffNumberKind kind, float number, Vector2 position, int32_t actorId, EAttrElementType element)>
      showNumber;
  std::function<void(EAttrElementType element, Vector2 position)> showElementResist;

  // Of views with a skeleton. Others answer with nothing.
  std::function<uint32_t(ActorVisualBase& view)> forceFullUpdate;  // until it is cancelled
  std::function<void(ActorVisualBase& view, uint32_t handle)> cancelFullUpdate;
  std::function<void(ActorVisualBase& view, int32_t track, const std::string& animation, bool loops)> setMixAnimation;
  std::function<void(ActorVisualBase& view, int32_t track, float time, bool loops)> holdTrack;
  std::function<bool(ActorVisualBase& view, const BoneFollow& follow)> bindBone;
  std::function<void(ActorVisualBase& view, const std::string& bone)> unbindBone;
};
inline BuffHooks buffHooks;

}  // namespace zarn
