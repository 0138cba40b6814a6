#include <cstdlib>
#include <new>

#include "app/render/animation/interpolator_set.h"
#include "app/render/animation/material_interpolators.h"
#include "engine/anim/tween/tweens.h"
#include "engine/bench.h"

#if !__has_feature(address_sanitizer)  // which has an operator of its own

namespace {

int allocations = 0;

}  // namespace

void* operator new(size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size > 0 ? size : 1)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace zarn::Moxa::VFXInterpolator {
namespace {

TEST(Interpolators, TakeNoMemoryOnceWarm) {
  const Bench bench;
  const Ref<Material> material = MakeRef<Material>("Sprite");
  const auto tint = MakeRef<MaterialColorInterpolator>();
  tint->propName = "_Color";
  tint->duration = 0.1f;
  tint->restore = true;
  const Ref<MaterialColorInterpolator> split = MakeRef<MaterialColorInterpolator>(*tint);
  split->splitterMode = true;
  split->enabledFields = {true, false, true};
  const List<Ref<InterpolatorBase>> both{tint, split};
  InterpolatorSet set;
  const auto play = [&] {
    set.Init(material, both);
    set.Restart();
    for (int i = 0; i < 5; ++i) Tweens::AdvanceManual(0.05f, 0.05f);
    set.Restart();
    set.Stop();
    Tweens::AdvanceManual(0.05f, 0.05f);
  };
  play();
  play();
  const int before = allocations;
  for (int i = 0; i < 20; ++i) play();
  EXPECT_EQ(allocations, before);
}

}  // namespace
}  // namespace zarn::Moxa::VFXInterpolator

#endif
