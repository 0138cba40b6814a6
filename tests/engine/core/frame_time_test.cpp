/*
 * Tests the clock of the game loop, whose state is static and shared by the whole program. Advance
 * takes the real seconds of a frame and returns how many fixed steps are due; BeginFixedStep and
 * EndFixedSteps switch deltaTime to that of a step and back.
 */
#include "engine/core/frame_time.h"

#include <gtest/gtest.h>

namespace zarn {
namespace {

class FrameTimes : public testing::Test {
 protected:
  ~FrameTimes() override { FrameTime::Reset(); }
};

TEST_F(FrameTimes, ScaleLimitAndCaptureTheFrame) {
  FrameTime::fixedDeltaTime = 0.25f;
  FrameTime::maximumDeltaTime = 1;
  EXPECT_EQ(FrameTime::Advance(0.5), 2);
  FrameTime::timeScale = 0.5;
  // Half speed makes 0.125 of this frame, too little for a step of 0.25. The next frame completes
  // it.
  EXPECT_EQ(FrameTime::Advance(0.25), 0);
  EXPECT_EQ(FrameTime::Advance(0.25), 1) << "the rest of a step is kept";
  EXPECT_EQ(FrameTime::time, 0.75);
  EXPECT_EQ(FrameTime::unscaledTime, 1);
  // The frame is limited to 1 second, then halved: two steps.
  EXPECT_EQ(FrameTime::Advance(100), 2);
  EXPECT_EQ(FrameTime::deltaTime, 0.5f);
  EXPECT_EQ(FrameTime::unscaledDeltaTime, 100);
  FrameTime::timeScale = 0;
  EXPECT_EQ(FrameTime::Advance(1), 0);
  EXPECT_EQ(FrameTime::time, 1.25);
  FrameTime::captureDeltaTime = 0.125f;
  FrameTime::Advance(9);
  EXPECT_EQ(FrameTime::unscaledDeltaTime, 0.125f);
  // Real time counts what was passed in, without limit, scale or capture: 0.5 + 0.25 + 0.25 + 100
  // + 1 + 9.
  EXPECT_EQ(FrameTime::realtimeSinceStartup, 111);
}

TEST_F(FrameTimes, AFixedStepHasItsOwnDelta) {
  FrameTime::fixedDeltaTime = 0.25f;
  ASSERT_EQ(FrameTime::Advance(0.3), 1);
  FrameTime::BeginFixedStep();
  EXPECT_TRUE(FrameTime::isInFixedStep);
  EXPECT_EQ(FrameTime::deltaTime, 0.25f);
  EXPECT_EQ(FrameTime::frameDeltaTime, 0.3f);
  EXPECT_EQ(FrameTime::fixedTime, 0.25);
  EXPECT_EQ(FrameTime::fixedUnscaledTime, 0.3);
  FrameTime::EndFixedSteps();
  EXPECT_EQ(FrameTime::deltaTime, 0.3f);
}

TEST_F(FrameTimes, TellOfTicksAndFileTimes) {
  const MachineClock::WallTime moment(std::chrono::seconds(1'700'000'000));
  EXPECT_EQ(ToTicks(moment), 638'355'968'000'000'000 + 0);
  EXPECT_EQ(ToFileTime(moment), 133'444'736'000'000'000);
  EXPECT_EQ(FromTicks(ToTicks(moment)), moment);
}

}  // namespace
}  // namespace zarn
