/*
 * Feeds steps of the logic to a VisualManager and checks where the picture stands between them.
 * Queue adds a step and Step lets the picture catch up by some seconds.
 */
#include "app/battle/actor/view/visual_manager.h"
#include "engine/bench.h"
#include "engine/core/frame_time.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

class Smoothing : public testing::Test {
 protected:
  Smoothing() {
    manager->Init();
    object->m_transform = manager->CreateVisualObject(&logic->transform(), &picture->transform());
  }
  // A step of the logic. Each has a frame of its own, but for those that say otherwise.
  void Queue(Fp x, Fp blink = {}, bool isSameFrame = false) {
    // Steps with the same frame count are merged into one entry, so this decides whether a new one
    // is queued.
    if (!isSameFrame) ++FrameTime::renderedFrameCount;
    manager->AddVisualInfo(object, {x, 0, 0}, {blink, 0, 0}, {x, 0, 0}, {}, false, action);
  }
  float Step(float seconds) {
    manager->UpdateVisualObject(object, seconds);
    return object->m_transform->position().x;
  }

  Bench bench;
  Ptr<VisualManager> manager = GameObject::Create("Smoothing")->AddComponent<VisualManager>();
  Ptr<GameObject> logic = GameObject::Create("Logic"), picture = GameObject::Create("Picture");
  Ref<VisualObject> object = MakeRef<VisualObject>();
  std::string action = "stand";
};

TEST_F(Smoothing, BeginsWithAJump) {
  EXPECT_EQ(Step(0.1f), 0) << "nothing has come";
  Queue(3);
  EXPECT_EQ(Step(0), 3);
  // Activating the object makes its next step a jump again, even with hardly any time passed.
  manager->SetVisualObjectActive(object, true);
  Queue(8);
  EXPECT_EQ(Step(0.01f), 8);
}

TEST_F(Smoothing, GlidesAfterTheLastStep) {
  Queue(0);
  Step(0);
  for (const int x : {5, 6, 7}) Queue(x, {}, x > 5);
  EXPECT_EQ(object->m_visualInfo.Count(), 1) << "one for each frame";
  Queue(1);
  // Both waiting entries are used up at once. The picture heads for the last one at 1, not for 7,
  // and covers only a part of the way.
  const float slow = Step(0.02f);
  EXPECT_GT(slow, 0.1f);
  EXPECT_LT(slow, 0.5f);
  EXPECT_TRUE(object->m_visualInfo.empty());
  for (int i = 0; i < 60; ++i) Step(0.02f);
  EXPECT_NEAR(Step(0.02f), 1, 1e-4f);
}

// The second argument of Queue is added without smoothing: 2 shows even when no time passes, while
// the 9 behind it keeps waiting. Later another 1 leads from 2 to 3.
TEST_F(Smoothing, WhatIsAddedAtOnceIsSeen) {
  Queue(0);
  Step(0);
  Queue(0);
  Queue(2, 2);
  Queue(9);
  EXPECT_EQ(Step(0), 2);
  EXPECT_EQ(object->m_visualInfo.Count(), 1) << "it waits for the next picture";
  object->m_preMoveTime = 1;
  Queue(4, 1);
  Step(0.02f);
  EXPECT_EQ(Step(0.02f), 3) << "moved by the mode, but for what is added";
}

}  // namespace
}  // namespace zarn
