/*
 * Tests that the fixed-point library works with the engine's errors, format codes and JSON
 * readers. DataReader fills curves and rectangles from JSON and collects what goes wrong until it
 * is asked for Problems or told to throw them.
 */
#include <gtest/gtest.h>

#include "engine/core/data_reader.h"
#include "engine/core/data_writer.h"
#include "engine/core/error.h"
#include "engine/core/format.h"
#include "fixed/curve_fp.h"
#include "fixed/rect_fp.h"

namespace zarn {
namespace {

TEST(FixedLink, NumbersThrowOurErrorsAndTakeFormatCodes) {
  EXPECT_THROW(Fp::Convert("ten"), InvalidCastError);
  EXPECT_THROW(Fp::Convert("9999999999"), OverflowError);
  EXPECT_THROW(Fp::Log2(0), ArgumentOutOfRangeError);
  EXPECT_EQ(Fp(2.5).ToString("F0"), "3");
  EXPECT_EQ(Format("{0:F1}", Fp::NegInf), "-2147483648.0(-Inf)");
  EXPECT_EQ(RectFp(0, 1, Fp(2.5), -3).ToString(), "(x:0.00, y:1.00, width:2.50, height:-3.00)");
}

TEST(FixedLink, CurvesAreAuthored) {
  AnimationCurveFp curve;
  DataReader reader("battle.json");
  reader.Fill(curve, Json::Parse(R"({"dataTransformed": true, "preWrapMode": "Loop",
                                     "Keys": [{"m_Value": 1, "m_OutTangent": 2.5}, {"m_Time": 2, "m_Value": 6}]})"));
  reader.ThrowProblems();
  EXPECT_EQ(curve.preWrapMode, CurveWrapMode::Loop);
  EXPECT_EQ(curve.Keys().at(0).m_OutTangent, Fp(2.5));
  AnimationCurveFp copy;
  // Writes the curve and reads it into a second one, so a field lost on either way shows in the
  // values compared below.
  reader.Fill(copy, DataWriter().Write(curve));
  reader.ThrowProblems();
  EXPECT_EQ(copy.Evaluate(1), curve.Evaluate(1));
  EXPECT_EQ(copy.Evaluate(2), Fp(6));
}

TEST(FixedLink, BadNumbersAreReportedWithTheirLine) {
  RectFp rectangle;
  DataReader reader("battle.json");
  reader.Fill(rectangle, Json::Parse("{\n\"m_XMin\": \"wide\"}"));
  ASSERT_EQ(reader.Problems().size(), 1u);
  EXPECT_EQ(reader.Problems()[0].ToString(), "battle.json:2: Invalid value(wide) to convert.");
}

}  // namespace
}  // namespace zarn
