/*
 * Checks fixed-point helpers, noise, animation curves and rects against values known in advance.
 * Simple results are compared exactly; those that come from a search, a division or a conversion
 * get a tolerance, after D has turned them into doubles. The curve tests build their keys by hand
 * or convert them from a small float curve. Some tests set functions in the shared fixedHooks and
 * must clear them at the end, or later tests would call them too.
 */
#include "fixed/curve_fp.h"

#include <gtest/gtest.h>

#include <cmath>

#include "fixed/fixed_hooks.h"
#include "fixed/fp_extra.h"
#include "fixed/rect_fp.h"

namespace zarn {
namespace {

double D(Fp x) { return static_cast<double>(x); }

TEST(MathFpExtra, AnswersTheUsualCases) {
  using M = MathFpExtra;
  // The edges matter most here. A negative value repeats upward, so -1 in a length of 3 is 2.
  // PingPong turns back at 3, so 4 is 2. Half a turn stays +180. LerpAngle goes the short way, 350
  // + 20 × 0.5, and does not wrap its 360 to 0. Lerp holds its factor of 7 at 1.
  const struct {
    Fp result, expected;
  } cases[] = {{M::Repeat(7, 3), 1},
               {M::Repeat(-1, 3), 2},
               {M::PingPong(4, 3), 2},
               {M::DeltaAngle(10, 350), -20},
               {M::DeltaAngle(0, 180), 180},
               {M::MoveTowards(0, 10, 3), 3},
               {M::MoveTowards(9, 10, 3), 10},
               {M::MoveTowardsAngle(350, 10, 5), 355},
               {M::LerpAngle(350, 10, Fp::Point5), 360},
               {M::Lerp(Fp(2), 4, 7), 4},
               {M::PerlinNoise(3, 9), Fp::Point5},
               {GamePlay::FixedPointUtil::PerlinFp::Fbm(Fp(5), 0), 0}};
  for (const auto& [result, expected] : cases) EXPECT_EQ(D(result), D(expected)) << "case " << &result - &cases[0].result;
  Fp2 v(Fp::Point5, -Fp::Point5);
  EXPECT_EQ(M::Digitize(v), Fp2(1, -1));
}

TEST(MathFpExtra, DampingSettlesAndSurvivesAStepOfNoTime) {
  Fp velocity = 0, at = 0;
  // The velocity is carried from call to call. 300 steps of 0.016 make 4.8 seconds, sixteen times
  // the smoothing time, which is ample to settle.
  for (int i = 0; i < 300; ++i) at = MathFpExtra::SmoothDampFp(at, 10, velocity, Fp(0.3), 1000, Fp(0.016));
  EXPECT_NEAR(D(at), 10, 1e-3);
  velocity = 3;
  // With no time passed there is nothing to divide by. At the target the velocity is cleared;
  // short of it, below, both position and velocity stay as they are.
  EXPECT_EQ(MathFpExtra::SmoothDampFp(10, 10, velocity, Fp(0.3), 1000, 0), Fp(10));
  EXPECT_EQ(velocity, Fp(0));
  velocity = 3;
  EXPECT_EQ(MathFpExtra::SmoothDampFp(9, 10, velocity, Fp(0.3), 1000, 0), Fp(9));
  EXPECT_EQ(velocity, Fp(3));
}

TEST(Perlin, IsSmoothAndZeroOnTheLattice) {
  using P = GamePlay::FixedPointUtil::PerlinFp;
  // Runs from -3 to 298, so negative and large coordinates are covered too.
  for (int i = -3; i < 300; i += 7) {
    EXPECT_EQ(P::Noise(Fp(i)), Fp(0));
    EXPECT_EQ(P::Noise(Fp(i), Fp(i + 1)), Fp(0));
    EXPECT_EQ(P::Noise(Fp(i), Fp(2), Fp(-i)), Fp(0));
  }
  Fp last = P::Noise(0, Fp::Point5);
  for (int i = 1; i < 1000; ++i) {
    const Fp next = P::Noise(Fp(i) / 100, Fp::Point5);
    // Steps of 0.01 may change the noise by less than 0.05, so a jump at a lattice border would
    // show.
    ASSERT_LT(D(Fp::Abs(next - last)), 0.05);
    last = next;
  }
}

TEST(Curves, FollowTheirKeysAndWrapModes) {
  // A key is time, value, tangent in, tangent out. The first segment has a slope of 1 at both ends
  // and is a straight line, so time 1 gives 1.
  AnimationCurveFp curve({{0, 0, 0, 1}, {2, 2, 1, 0}, {4, 2}});
  EXPECT_EQ(curve.Evaluate(2), Fp(2));
  EXPECT_NEAR(D(curve.Evaluate(1)), 1, 1e-8);
  EXPECT_EQ(curve.Evaluate(3), Fp(2)) << "equal values need no tangents";
  EXPECT_EQ(curve.Evaluate(-1), Fp(0));
  EXPECT_EQ(curve.Evaluate(5), Fp(0));
  EXPECT_EQ(curve.Evaluate(4), Fp(2));
  curve.postWrapMode = CurveWrapMode::ClampForever;
  EXPECT_EQ(curve.Evaluate(5), Fp(2));
  curve.postWrapMode = CurveWrapMode::PingPong;
  // The curve is 4 long, so 7 runs back to 8 - 7 = 1. Looping before the start, -3 becomes -3 + 4
  // = 1.
  EXPECT_NEAR(D(curve.Evaluate(7)), 1, 1e-8);
  curve.preWrapMode = CurveWrapMode::Loop;
  EXPECT_NEAR(D(curve.Evaluate(-3)), 1, 1e-8);
  // An infinite tangent makes a step: the first value holds until the next key's time.
  EXPECT_EQ(AnimationCurveFp({{0, 5, 0, Fp::Inf}, {1, 9}}).Evaluate(Fp(0.99)), Fp(5));
}

TEST(Curves, WeightedSegmentsSolveForTheTime) {
  // With handles at a third of the width the curve is the same, weighted or not.
  const Fp third = Fp::RawFp(Fp::ONE_OVER_3 + 1);
  const AnimationCurveFp plain({{0, 0, 0, 2}, {1, 1, 0, 0}});
  const AnimationCurveFp weighted({{0, 0, 0, 2, third, third}, {1, 1, 0, 0, third, third}});
  // Both follow 2t - t², so 0.5 gives 0.75. The weighted one first has to find the parameter that
  // belongs to the time, hence the wide tolerance.
  for (int i = 1; i < 20; ++i) EXPECT_NEAR(D(weighted.Evaluate(Fp(i) / 20)), D(plain.Evaluate(Fp(i) / 20)), 1e-4);
}

TEST(Curves, RefuseUnconvertedData) {
  // Static, so that the lambda can count without a capture.
  static int reports = 0;
  fixedHooks.logError = [](std::string_view) { ++reports; };
  EXPECT_EQ(AnimationCurveFp().Evaluate(1), Fp(0));
  EXPECT_EQ(LerpBasedAnimationCurveFp().Evaluate(1), Fp(0));
  EXPECT_EQ(SimpleAnimationCurveFp().Evaluate(1), Fp(0));
  EXPECT_EQ(reports, 3);
  fixedHooks.logError = nullptr;
}

TEST(Curves, PolylinesAndSamplesInterpolate) {
  LerpBasedAnimationCurveFp line;
  // The keys are written directly and not converted, so the mark has to be set by hand as well.
  line.dataTransformed = true;
  line.m_keys = {{0, 0}, {1, 10}, {2, 0}};
  EXPECT_EQ(line.Evaluate(Fp(0.25)), Fp(2.5));
  EXPECT_EQ(line.Evaluate(1), Fp(10));
  EXPECT_EQ(line.Evaluate(9), Fp(0));
  SimpleAnimationCurveFp samples;
  samples.dataTransformed = true;
  // 51 samples spread over times 0 to 1: 0.5 falls on sample 25, whose value is 625. Times outside
  // get the first or last sample.
  for (int i = 0; i <= 50; ++i) samples.values.push_back(i * i);
  EXPECT_EQ(samples.Evaluate(Fp::Point5), Fp(625));
  EXPECT_EQ(samples.Evaluate(7), Fp(2500));
  EXPECT_EQ(samples.Evaluate(-1), Fp(0));
}

TEST(Curves, StraightenAndCompareByTheirKeys) {
  AnimationCurveFp curve({{0, 0}, {1, 4, 9, 9}, {3, 0}});
  const AnimationCurveFp copy = curve.Clone();
  EXPECT_TRUE(copy.Equals(curve));
  CurveFpExtension::ToLinearCurveFp(curve);
  EXPECT_FALSE(copy.Equals(curve));
  // The clone has its own keys, so straightening the original leaves its tangent of 9 alone.
  EXPECT_EQ(copy.Keys()[1].inTangent(), Fp(9));
  EXPECT_NEAR(D(curve.Evaluate(Fp(0.25))), 1, 1e-8);
  EXPECT_NEAR(D(curve.Evaluate(2)), 2, 1e-8);
  // The key goes to the end although the one before it has time 3. Callers must add keys in order
  // of time.
  curve.AddKey(2, 7);
  EXPECT_EQ(curve.Keys().back().m_Time, Fp(2)) << "keys are not sorted";
}

// A float curve: straight lines, which is all that a conversion can tell apart.
struct FloatLine {
  struct Key {
    float time, value, inTangent, outTangent, inWeight = 0, outWeight = 0;
    int weightedMode = 0, tangentMode = 0;
  };
  // Must hold at least one key, in order of time.
  std::vector<Key> keys;
  int preWrapMode = 2, postWrapMode = 8;

  // Uses only the tangent out of the key on the left, so the test data must choose tangents that
  // lead to the next key's value. Past the last key its value holds.
  float Evaluate(float time) const {
    for (size_t i = 1; i < keys.size(); ++i) {
      if (time <= keys[i].time) return keys[i - 1].value + keys[i - 1].outTangent * (time - keys[i - 1].time);
    }
    return keys.back().value;
  }
};

TEST(Curves, ConvertFromFloats) {
  static int conversions = 0;
  fixedHooks.onAuthoredFloat = [] { ++conversions; };
  const FloatLine line{{{0, 0, 0, 1, 0, 0, 2, 5}, {1, 1, 1, INFINITY, 0.25f, INFINITY}, {2, 1.5f, 0, 0}}};

  const AnimationCurveFp curve(line);
  EXPECT_EQ(curve.preWrapMode, CurveWrapMode::Loop);
  EXPECT_EQ(curve.Keys()[0].m_WeightedMode, 2);
  EXPECT_EQ(curve.Keys()[0].m_TangentMode, 5);
  EXPECT_EQ(curve.Keys()[1].m_OutTangent, Fp::Inf);
  EXPECT_EQ(curve.Keys()[1].m_InWeight, Fp::OneOver4);
  EXPECT_EQ(curve.Evaluate(Fp(1.9)), Fp(1)) << "a step";
  // The function is applied to the converted values: 1.5 becomes 3.
  EXPECT_EQ(AnimationCurveFp(line, [](Fp value) { return value * 2; }).Keys()[2].m_Value, Fp(3));
  EXPECT_GT(conversions, 0);
  fixedHooks.onAuthoredFloat = nullptr;

  // Rises by 1 in the first second and then by 200 × 0.5 = 100 in half a second. Only the steep
  // part forces extra keys: at no more than 0.09 each, 100 takes over 1100 of them.
  const FloatLine slope{{{0, 0, 1, 1}, {1, 1, 1, 200}, {1.5f, 101, 0, 0}}};
  LerpBasedAnimationCurveFp polyline;
  polyline.InitializeFromAnimationCurve(slope);
  SimpleAnimationCurveFp samples;
  samples.InitializeFromAnimationCurve(slope);
  for (int i = 0; i <= 50; ++i) {
    const Fp time = Fp(i) / 50;
    EXPECT_NEAR(D(polyline.Evaluate(time)), i / 50.0, 1e-5);
    EXPECT_NEAR(D(samples.Evaluate(time)), i / 50.0, 1e-5);
  }
  EXPECT_GT(polyline.m_keys.size(), 1000u) << "steep parts get more keys";
  for (size_t i = 1; i + 1 < polyline.m_keys.size(); ++i) {  // the last one stands where the float curve's does
    EXPECT_LE(D(polyline.m_keys[i].m_value - polyline.m_keys[i - 1].m_value), 0.09) << i;
  }
}

TEST(Curves, BezierMethodsFindTheSamePlace) {
  const Fp4 points(0, Fp(0.2), Fp(0.9), 1);
  // Turns the four control values into the coefficients of a polynomial, which both searches
  // evaluate.
  const Fp4 coefficients = MathFp::mul(AnimationCurveFp::curveMatrix, points);
  for (int i = 1; i < 10; ++i) {
    const Fp time = Fp(i) / 10;
    Fp halved, bottom = 0, top = 1, diff = 1;
    AnimationCurveFp::GetTWithBisectionMethod(time, coefficients, halved, bottom, top, diff);
    Fp byslope = Fp::Point5;
    // The search starts from the guess 0.5 and needs the error there. The curve is at 0.5375 for
    // that guess, so for a time of 0.5 the error is 0.0375.
    bottom = 0, top = 1, diff = Fp::Abs(AnimationCurveFp::CubicBezier(coefficients, byslope) - time);
    AnimationCurveFp::GetTWithNewtonMethod(time, points, coefficients, byslope, bottom, top, diff);
    EXPECT_NEAR(D(halved), D(byslope), 2e-6) << i;
    std::vector<Fp> coords{points.x, points.y, points.z, points.w};
    // Goes back from the parameter to the time by another way, so a mistake shared by both
    // searches would show.
    EXPECT_NEAR(D(AnimationCurveFp::DeCasteljauBezier(3, coords, halved)), D(time), 1e-6) << i;
    // Degree 3 uses all four values; degree 4 would need a fifth.
    EXPECT_ANY_THROW(AnimationCurveFp::DeCasteljauBezier(4, coords, halved));
  }
}

TEST(RectFp, KeepsOppositeEdges) {
  RectFp r(0, 0, 4, 2);
  // Moves the left edge and keeps the right one at 4, so the width shrinks to 3.
  r.SetXMin(1);
  EXPECT_EQ(r, RectFp(1, 0, 3, 2));
  r.SetXMax(5);
  EXPECT_EQ(r, RectFp(1, 0, 4, 2));
  EXPECT_EQ(RectFp::OrderMinMax({3, 0, -2, 1}), RectFp(1, 0, 2, 1));
  EXPECT_TRUE(RectFp(1, 1, 2, 2).Contains({1, 1}));
  // The lower edges belong to the rect, the upper ones do not. Likewise, rects that merely touch
  // do not overlap.
  EXPECT_FALSE(RectFp(1, 1, 2, 2).Contains({3, 1}));
  EXPECT_FALSE(RectFp(0, 0, 1, 1).Overlaps({1, 0, 1, 1}));
  // Negative sizes make it reach from 0.5 to 2, which meets the unit rect only when inverse rects
  // are allowed.
  const RectFp inverse(2, 2, Fp(-1.5), Fp(-1.5));
  EXPECT_FALSE(RectFp(0, 0, 1, 1).Overlaps(inverse, false));
  EXPECT_TRUE(RectFp(0, 0, 1, 1).Overlaps(inverse, true));
  // A width of zero gives 0 instead of a division; the height gives (3 - 2) / 4 = 0.25.
  EXPECT_EQ(RectFp::PointToNormalized({2, 2, 0, 4}, {5, 3}), Fp2(0, Fp(0.25)));
  EXPECT_EQ(RectFp(1, 2, 3, Fp(0.5)).ToString(), "(x:1, y:2, width:3, height:0.5)") << "without a formatter";
}

}  // namespace
}  // namespace zarn
