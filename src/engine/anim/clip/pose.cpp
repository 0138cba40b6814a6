/*
 * Add sums weighted curve values in parts, one for each animated member that was found, and Apply
 * turns the sums into one write for each part in use and empties them for the next round. Parts
 * are looked up at the first Add of a clip and kept, so later calls only follow indices.
 */
#include "engine/anim/clip/pose.h"

#include "engine/core/format.h"
#include "engine/core/log.h"

namespace zarn {

void Pose::Add(const Ref<AnimationClip>& clip, float time, float weight) {
  if (!clip || !root || weight <= 0) return;
  const std::vector<size_t>& indices = PartsOf(clip);
  for (size_t i = 0; i < indices.size() && i < clip->curves.size(); ++i) {
    if (indices[i] == none) continue;
    Part& part = parts[indices[i]];
    const List<AnimationCurve>& curves = clip->curves[i].curves;
    for (size_t number = 0; number < curves.size() && number < part.sum.size(); ++number) {
      part.sum[number] += curves[number].Evaluate(time) * weight;
    }
    part.weight += weight;
  }
}

void Pose::Apply() {
  for (size_t i = 0; i < parts.size(); ++i) {
    Part& part = parts[i];
    if (part.weight <= 0) continue;
    Numbers mixed;
    for (size_t number = 0; number < mixed.size(); ++number) {
      // Weight missing to 1 is filled from `before`, weight beyond 1 is divided out: 20 at 0.25
      // over 10 gives 5 + 7.5 = 12.5, while 20 and 40 at 1 each give 60 / 2 = 30.
      const float rest = part.before[number] * std::max(1 - part.weight, 0.0f);
      mixed[number] = (part.sum[number] + rest) / std::max(part.weight, 1.0f);
    }
    part.sum = {};
    part.weight = 0;
    if (part.rootAxis) {
      const float offset[] = {rootOffset.x, rootOffset.y, rootOffset.z};
      // "localPosition.y" has rootAxis 1, so its only number, mixed[0], gets rootOffset.y.
      for (size_t axis = *part.rootAxis; axis < std::size(offset); ++axis) mixed[axis - *part.rootAxis] += offset[axis];
    }
    part.member.Write(mixed);
  }
}

const std::vector<size_t>& Pose::PartsOf(const Ref<AnimationClip>& clip) {
  const auto [place, isNew] = partsOf.try_emplace(clip->InstanceId());
  if (isNew) {
    // Members that weren't found get `none`, which keeps the indices in step with the curves.
    for (const ClipCurve& animated : clip->curves) place->second.push_back(FindPart(animated));
  }
  return place->second;
}

size_t Pose::FindPart(const ClipCurve& animated) {
  const std::string name = animated.path + ":" + animated.component + "." + animated.member;
  // `none` is entered first, so a failed search is remembered: it isn't repeated and its error is
  // logged once.
  const auto [place, isNew] = partOf.try_emplace(name, none);
  if (!isNew) return place->second;
  const Ptr<Object> object = FindObject(animated);
  if (!object) return none;  // templates share clips and may lack some of their parts
  Part part;
  part.member = AnimatedMember(object, animated.member);
  if (part.member.Count() != animated.curves.Count()) {
    Log(LogLevel::Error, "Animation",
        Format("{0} of {1} has {2} numbers that can be animated, but {3} curves", place->first, root->Path(),
               part.member.Count(), animated.curves.Count()));
    return none;
  }
  // Read before this pose first writes the member, so it is the value from outside the mixture.
  part.before = part.member.Read();
  if (animated.path.empty() && animated.member.starts_with("localPosition")) {
    part.rootAxis = animated.member.ends_with(".y") ? 1 : animated.member.ends_with(".z") ? 2 : 0;
  }
  parts.push_back(std::move(part));
  return place->second = parts.size() - 1;
}

Ptr<Object> Pose::FindObject(const ClipCurve& animated) const {
  const Ptr<Transform> place =
      animated.path.empty() ? Ptr<Transform>(&root->transform()) : root->transform().Find(animated.path);
  if (!place) return nullptr;
  if (animated.component == "GameObject") return &place->gameObject();
  const Type* type = FindType(animated.component);
  return type != nullptr ? place->GetComponent(type) : nullptr;
}

}  // namespace zarn
