/*
 * Replays a file of kept results against the fixed-point code, so that a change in a single bit of
 * a listed result shows up. Each line of the file holds the name of an operation, its operands and
 * the expected result, all numbers as raw values. The test looks the name up in operations, calls
 * the function stored there and compares raw values, which lets NaN match as well.
 */
#include <gtest/gtest.h>

#include <fstream>
#include <functional>
#include <sstream>
#include <unordered_map>

#include "fixed/curve_fp.h"
#include "fixed/fp_extra.h"

namespace zarn {
namespace {

using Detmath::FixedPoint::Random;
using GamePlay::FixedPointUtil::PerlinFp;
using Operands = std::vector<Fp>;

// The damping entries take their operands by value, because SmoothDampFp changes its third
// argument, which dampspeed then returns. Indexing is unchecked, so a line must supply as many
// operands as its operation reads.
const std::unordered_map<std::string, std::function<Fp(const Operands&)>> operations = {
    {"+", [](auto& o) { return o[0] + o[1]; }},
    {"-", [](auto& o) { return o[0] - o[1]; }},
    {"*", [](auto& o) { return o[0] * o[1]; }},
    {"/", [](auto& o) { return o[0] / o[1]; }},
    {"%", [](auto& o) { return o[0] % o[1]; }},
    {"sqrt", [](auto& o) { return MathFp::sqrt(o[0]); }},
    {"sin", [](auto& o) { return MathFp::sin(o[0]); }},
    {"cos", [](auto& o) { return MathFp::cos(o[0]); }},
    {"tan", [](auto& o) { return MathFp::tan(o[0]); }},
    {"atan2", [](auto& o) { return MathFp::atan2(o[0], o[1]); }},
    {"log2", [](auto& o) { return Fp::Log2(o[0]); }},
    {"pow2", [](auto& o) { return Fp::Pow2(o[0]); }},
    {"pow", [](auto& o) { return MathFp::pow(o[0], o[1]); }},
    {"length", [](auto& o) { return MathFp::length(Fp2(o[0], o[1])); }},
    {"normalize", [](auto& o) { return MathFp::normalize(Fp2(o[0], o[1])).x; }},
    {"repeat", [](auto& o) { return MathFpExtra::Repeat(o[0], o[1]); }},
    {"pingpong", [](auto& o) { return MathFpExtra::PingPong(o[0], o[1]); }},
    {"deltaangle", [](auto& o) { return MathFpExtra::DeltaAngle(o[0], o[1]); }},
    {"noise1", [](auto& o) { return PerlinFp::Noise(o[0]); }},
    {"noise2", [](auto& o) { return PerlinFp::Noise(o[0], o[1]); }},
    {"noise3", [](auto& o) { return PerlinFp::Noise(o[0], o[1], o[2]); }},
    {"fbm", [](auto& o) { return PerlinFp::Fbm(o[0], o[1], 4); }},
    {"damp", [](auto o) { return MathFpExtra::SmoothDampFp(o[0], o[1], o[2], o[3], o[4], o[5]); }},
    {"dampspeed", [](auto o) { return MathFpExtra::SmoothDampFp(o[0], o[1], o[2], o[3], o[4], o[5]), o[2]; }},
    {"segment",
     [](auto& o) {
       return AnimationCurveFp::AnimationCurveInterpolant(o[0], o[1], o[2], o[3], o[4], o[5], o[6], o[7], o[8]);
     }},
    {"random", [](auto& o) { return Random(static_cast<uint32_t>(o[0])).NextFp(o[1], o[2]); }}};

// Made by make_results.py with integers of any size.
TEST(KeptResults, AreReproduced) {
  std::ifstream file(TEST_DATA "/results.txt");
  int count = 0;
  // If the file cannot be opened, the loop does not run and only the count at the end fails.
  for (std::string line; std::getline(file, line); ++count) {
    std::istringstream words(line);
    std::string name;
    words >> name;
    Operands operands;
    // Reads until the words run out, so the number of operands may differ from line to line; the
    // last number is the result.
    for (int64_t raw; words >> raw;) operands.push_back(Fp::RawFp(raw));
    const Fp expected = operands.back();
    operands.pop_back();
    // An unknown name makes at() throw, which fails the test instead of skipping the line.
    EXPECT_EQ(operations.at(name)(operands).value, expected.value) << line;
  }
  // Keeps a missing or shortened file from passing unnoticed.
  EXPECT_EQ(count, 10'000);
}

}  // namespace
}  // namespace zarn
