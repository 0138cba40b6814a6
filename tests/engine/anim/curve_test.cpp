/*
 * Tests what animations take their numbers from and write them to: curves, gradients, damped
 * motion and members reached by a path. Curves are built from lenient JSON through Read, then
 * evaluated, written back or turned into fixed point, against values that can be worked out by
 * hand. The last test writes through many paths into one Lamp, so its closing checks depend on the
 * order of the cases.
 */
#include "animated.h"
#include "animation_bench.h"
#include "engine/anim/clip/animated_member.h"
#include "engine/anim/curve/animation_curve.h"
#include "engine/anim/curve/gradient.h"
#include "engine/anim/curve/smooth_damp.h"
#include "engine/core/data_writer.h"

namespace zarn {
namespace {

AnimationCurve Read(std::string_view text) {
  AnimationCurve curve;
  DataReader reader("test");
  reader.Fill(curve, Json::Parse(text, Json::Mode::Lenient));
  // Problems gathered while filling are raised here, so a mistyped curve fails its test instead of
  // being evaluated.
  reader.ThrowProblems();
  return curve;
}

TEST(AnimationCurve, Evaluates) {
  struct Case {
    const char* curve;
    float time, value;
  };
  // A key is time, value and tangents; a single tangent serves both sides. Between flat ends, time
  // 0.5 of 2 is u = 0.25, and 3 * 0.0625 - 2 * 0.015625 = 0.15625 of the rise of 4 gives 0.625.
  // Time 3.25 loops to 0.25, but PingPong is on its way back after three lengths and gives 0.75.
  for (const auto& [text, time, value] : std::initializer_list<Case>{
           {"{}", 1, 0},
           {"{keys: [[2, 5]]}", 7, 5},
           {"{keys: [[0, 0], [2, 4]]}", 1, 2},                                   // flat ends
           {"{keys: [[0, 0], [2, 4]]}", 0.5f, 0.625f},
           {"{keys: [[0, 0, 2], [2, 4, 2]]}", 0.5f, 1},                          // straight
           {"{keys: [[1, 3], [2, 4]]}", 0, 3},                                   // clamped
           {"{keys: [[1, 3], [2, 4]]}", 9, 4},
           {"{keys: [[0, 0, 1], [1, 1, 1]], postWrapMode: 'Loop'}", 3.25f, 0.25f},
           {"{keys: [[0, 0, 1], [1, 1, 1]], postWrapMode: 'PingPong'}", 3.25f, 0.75f},
           {"{keys: [[0, 0, 1], [1, 1, 1]], preWrapMode: 'Loop'}", -0.25f, 0.75f},
           {"{keys: [[0, 1, 0, 'Infinity'], [1, 2]]}", 0.99f, 1},                // a step
           {"{keys: [[0, 1, 0, 'Infinity'], [1, 2]]}", 1, 2},
           {"{keys: [[0, 0], [0, 5], [1, 5]]}", 0, 5},                           // a jump at one time
       }) {
    EXPECT_NEAR(Read(text).Evaluate(time), value, 1e-5f) << text << " at " << time;
  }
}

// With full weights on flat tangents the curve is steep in its middle; one weight moves it to a side.
TEST(AnimationCurve, WeightsBendIt) {
  // The last two numbers of a key are its weights before and after it, and null leaves that side
  // unweighted. With both at 1, u = 0.2 lies at time 0.392 but only at value 0.104, hence the
  // bounds of 0.2 and 0.8.
  const AnimationCurve both = Read("{keys: [[0, 0, 0, 0, null, 1], [1, 1, 0, 0, 1, null]]}");
  const AnimationCurve one = Read("{keys: [[0, 0, 0, 0, null, 1], [1, 1]]}");
  EXPECT_NEAR(both.Evaluate(0.5f), 0.5f, 1e-4f);
  EXPECT_LT(both.Evaluate(0.4f), 0.2f);
  EXPECT_GT(both.Evaluate(0.6f), 0.8f);
  EXPECT_LT(one.Evaluate(0.5f), 0.4f);
  // The place on the curve belongs to the time: u = 0.5 lies at 0.125 + 3 / 8 * (1 + 2 / 3).
  EXPECT_NEAR(one.Evaluate(0.75f), 0.5f, 1e-4f);
}

TEST(AnimationCurve, IsWrittenAsItIsRead) {
  // These are the shortest forms: flat tangents and absent weights are left off the end, equal
  // tangents are written once, and a single weight brings its null neighbour along.
  for (const char* keys : {"[[0,1]]", "[[0,1,2]]", "[[0,1,2,3]]", "[[0,1,0,\"Infinity\"]]", "[[0,1,0,0,0.5,null]]"}) {
    const AnimationCurve curve = Read(std::string("{keys: ") + keys + "}");
    EXPECT_EQ(DataWriter().Write(curve)["keys"].Write(), keys);
  }
}

TEST(AnimationCurve, BecomesFixedPoint) {
  const AnimationCurveFp fixed(Read("{keys: [[0, 0], [2, 4]]}"));
  EXPECT_NEAR(static_cast<double>(fixed.Evaluate(Fp(1))), 2, 1e-4);
  // Past the last key the value is that key's own, so it must match exactly; between keys rounding
  // is allowed for.
  EXPECT_EQ(fixed.Evaluate(Fp(5)), Fp(4));
}

TEST(Gradient, MixesColorAndAlphaApart) {
  Gradient gradient;
  gradient.colorKeys = {{{1, 0, 0}, 0}, {{0, 1, 0}, 1}};
  // An alpha key is alpha, then time. Alpha stays 1 up to time 0.5 and falls to 0 at 1, so at 0.75
  // it is 0.5, while the colors mix over the whole length.
  gradient.alphaKeys = {{1, 0.5f}, {0, 1}};
  EXPECT_EQ(gradient.Evaluate(0.25f), Color(0.75f, 0.25f, 0, 1));
  EXPECT_EQ(gradient.Evaluate(0.75f), Color(0.25f, 0.75f, 0, 0.5f));
  // Fixed takes the next key instead of mixing: at 0.25 that is green from time 1 and alpha 1 from
  // time 0.5.
  gradient.mode = GradientMode::Fixed;
  EXPECT_EQ(gradient.Evaluate(0.25f), Color(0, 1, 0, 1));
}

TEST(SmoothDamp, ArrivesWithoutSwingingOver) {
  float place = 0, velocity = 0, furthest = 0;
  for (int i = 0; i < 100; ++i) {
    // The velocity is carried from call to call by reference, so it must be the same variable
    // throughout one motion.
    place = SmoothDamp(place, 10, velocity, 0.3f, INFINITY, 0.02f);
    furthest = std::max(furthest, place);
  }
  EXPECT_NEAR(place, 10, 0.01f);
  EXPECT_LE(furthest, 10);
  EXPECT_EQ(SmoothDamp(place, 0, velocity, 0.3f, INFINITY, 0), place);  // time stands still

  Vector2 point, speed;
  // One second at a top speed of 5 covers about 5 of the 50 units to the target.
  for (int i = 0; i < 50; ++i) point = SmoothDamp(point, Vector2(30, 40), speed, 0.1f, 5, 0.02f);
  EXPECT_NEAR(point.Magnitude(), 5, 0.6f);  // no faster than allowed, and straight
  EXPECT_NEAR(point.y / point.x, 4.0f / 3, 1e-3f);
}

TEST(AnimatedMember, ReachesEveryKindOfNumber) {
  AnimationBench bench;
  const Ptr<Lamp> lamp = bench.Make("{components: [{$type: 'Lamp'}]}")->GetComponent<Lamp>();
  struct Case {
    const char* path;
    int count;
  };
  for (const auto& [path, count] : std::initializer_list<Case>{{"brightness", 1},
                                                               {"color", 4},
                                                               {"color.a", 1},
                                                               {"level", 1},
                                                               {"isOn", 1},
                                                               {"offset", 2},
                                                               {"offset.y", 1},
                                                               {"enabled", 1},
                                                               {"label", 0},
                                                               {"color.z", 0},
                                                               {"missing", 0},
                                                               {"isActiveAndEnabled", 0}}) {
    const AnimatedMember member(lamp, path);
    EXPECT_EQ(member.Count(), count) << path;
    member.Write({0.75f, 0.5f, 0.25f, 1});
    // A whole number or a switch can't hold 0.75, so these three are left out here; level and isOn
    // are checked after the loop.
    if (count > 0 && std::string_view(path) != "level" && std::string_view(path) != "isOn" &&
        std::string_view(path) != "enabled") {
      EXPECT_EQ(member.Read()[0], 0.75f) << path;
    }
  }
  // "color" set the alpha to 1, then "color.a" wrote its first number, 0.75, over it. In the same
  // way "offset.y" replaced the 0.5 that "offset" had put there.
  EXPECT_EQ(lamp->color, Color(0.75f, 0.5f, 0.25f, 0.75f));
  EXPECT_EQ(lamp->offset(), Vector2(0.75f, 0.75f));
  EXPECT_EQ(lamp->level, 1);
  EXPECT_TRUE(lamp->isOn);

  // The member is bound while the lamp lives. After its end a write does nothing and a read gives
  // 0, not the last value.
  const AnimatedMember gone(lamp, "brightness");
  NamedObject::DestroyImmediate(lamp);
  gone.Write({9});
  EXPECT_EQ(gone.Read()[0], 0);
}

}  // namespace
}  // namespace zarn
