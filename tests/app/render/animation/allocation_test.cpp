/*
 * Plays the same two material tints over and over and expects the allocation counter to stand
 * still once two warm-up plays have filled what is kept for reuse.
 */
#include "app/render/animation/interpolator_set.h"
#include "app/render/animation/material_interpolators.h"
#include "engine/allocations.h"
#include "engine/anim/tween/tweens.h"
#include "engine/bench.h"

#ifdef COUNTS_ALLOCATIONS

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
  // Five steps of 0.05 pass the duration of 0.1, so the first run ends by itself; the second is
  // stopped by hand, and the last step comes after that stop.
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
