/*
 * Finds components in the active scene, destroys objects, wraps numbers into a range and draws
 * repeatable random numbers. Both searches share one walk over the root objects, which ends at the
 * first component that fits.
 */
#include "framework/extension/util.h"

#include <cmath>
#include <random>

#include "engine/scene/scene.h"
#include "framework/asset/record_file.h"

namespace zarn::Moxa {

namespace {

template <class F> Ptr<Component> FindComponent(const Type* type, F&& fits) {
  for (const Ptr<GameObject>& root : zarn::Scene::Active()->GetRootGameObjects()) {
    for (const Ptr<Component>& component : root->GetComponentsInChildren(type, true)) {
      if (fits(*component)) return component;
    }
  }
  return nullptr;
}

}  // namespace

uint32_t Util::Salt() { return Asset::RecordFile::playersKey; }

void Util::DestroyGameObject(Ptr<Component> component) {
  if (component) NamedObject::Destroy(&component->gameObject());
}

float Util::LoopNumberClamp(float num, float max, float min) {
  const float range = max - min;
  // Adds as many whole ranges as bring the number back inside: from 0 to 10, -1 becomes 9 and 25
  // becomes 5. A number equal to either end stays.
  if (num < min) num += range * (std::floor((min - num) / range) + 1);
  if (num > max) num -= range * (std::floor((num - max) / range) + 1);
  return num;
}

// The generator is the same everywhere, unlike the library's distributions.
int32_t Util::Random(int32_t seed, int32_t min, int32_t max) {
  if (min > max) throw ArgumentOutOfRangeError("min is above max");
  if (min == max) return min;
  std::mt19937 generator(static_cast<uint32_t>(seed));
  // Widened before subtracting, as the distance between two 32-bit numbers may not fit in 32 bits.
  const uint64_t range = static_cast<uint64_t>(int64_t{max} - min);
  // The upper half of the 64-bit product scales the draw to 0 up to range - 1: with a range of 10,
  // a draw of 2^31 gives 5.
  return static_cast<int32_t>(min + static_cast<int64_t>(generator() * range >> 32));
}

Ptr<Component> Util::FindInScene(const std::string& nodeName, const Type* type) {
  return FindComponent(type, [&](const Component& component) { return component.name() == nodeName; });
}
Ptr<Component> Util::FindInScene(const Type* type) {
  return FindComponent(type, [](const Component&) { return true; });
}

}  // namespace zarn::Moxa
