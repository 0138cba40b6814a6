#pragma once

#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/anim/clip/animated_member.h"
#include "engine/anim/clip/animation_clip.h"

namespace zarn {

// Mixes clips on an object and what stands below it. Clips are added with their weights, then the mixture is
// written. What a clip leaves out counts in it as it was in the beginning.
class Pose {
 public:
  explicit Pose(Ptr<GameObject> root) : root(root) {}

  Vector3 rootOffset;  // added to the local position of the object itself, when that is animated

  void Add(const Ref<AnimationClip>& clip, float time, float weight = 1);
  void Apply();

 private:
  using Numbers = AnimatedMember::Numbers;
  struct Part {
    AnimatedMember member;
    Numbers before;
    Numbers sum{};
    float weight = 0;
    std::optional<size_t> rootAxis;  // of the object's own position: the first of its numbers
  };
  static constexpr size_t none = SIZE_MAX;

  const std::vector<size_t>& PartsOf(const Ref<AnimationClip>& clip);
  size_t FindPart(const ClipCurve& animated);
  Ptr<Object> FindObject(const ClipCurve& animated) const;

  Ptr<GameObject> root;
  std::vector<Part> parts;
  std::unordered_map<std::string, size_t> partOf;
  std::unordered_map<int32_t, std::vector<size_t>> partsOf;  // of a clip by its id, one for each member
};

}  // namespace zarn
