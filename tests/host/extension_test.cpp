#include "host/utility/extension.h"

#include <gmock/gmock.h>

#include "engine/bench.h"
#include "host/values/simple_curve.h"

namespace zarn {
namespace {

using testing::ElementsAre;

std::vector<int64_t> Raw(const List<Fp>& numbers) {
  std::vector<int64_t> raw;
  for (const Fp number : numbers) raw.push_back(number.value);
  return raw;
}

TEST(Extension, ReadsListsOfTables) {
  Bench bench;
  constexpr int64_t one = int64_t{1} << 32;
  EXPECT_THAT(Raw(Extension::String2FpList("0.1,-0.5,3f")), ElementsAre(429496729, -one / 2, 3 * one));
  List<Fp> list;
  Extension::String2FpList("1,,2", list);
  EXPECT_THAT(Raw(list), ElementsAre(one, 2 * one));
  EXPECT_EQ(bench.TakeErrors(), "");
  EXPECT_THAT(Raw(Extension::String2FpList("1,,2")), ElementsAre(one, 0, 2 * one));
  EXPECT_NE(bench.TakeErrors(), "");
  EXPECT_EQ(Extension::String2Fp2("1.5,2"), Fp2(Fp::Convert("1.5"), Fp(2)));
  EXPECT_EQ(Extension::String2Fp2("1,2,3"), Fp2());
  EXPECT_EQ(Extension::String2Fp3("1"), Fp3());
  List<int32_t> whole;
  Extension::String2IntList("3,x,1.0, (2) ,1.5", whole);
  EXPECT_THAT(whole, ElementsAre(3, 0, 1, -2, 0));
  EXPECT_EQ(Extension::String2Vector2("1,2.5,3"), Vector2(1, 2.5f));
  EXPECT_EQ(Extension::String2Vector3("1,2"), Vector3());
}

TEST(Extension, ColoursAndBits) {
  EXPECT_EQ(Extension::StringHex2Color("80FF0000"), Color(1, 0, 0, 128 / 255.0f));
  EXPECT_EQ(Extension::StringHex2Color("0FF0000"), Color::White());
  EXPECT_THROW(Extension::StringHex2Color("-0FF000x"), FormatError);
  EXPECT_EQ(Extension::Color2StringHex({1, 0, 0, 1}), "FF0000FF");
  EXPECT_EQ(Extension::SetBit(-1, 0, false), -2);
  EXPECT_EQ(Extension::SetBit(0, 33, true), 2);
  EXPECT_EQ(Extension::SetBitL(Extension::SetBitL(0, 40, true), 40, false), 0);
  EXPECT_TRUE(Extension::TestBitL(int64_t{1} << 40, 104));
  EXPECT_TRUE(Extension::RectContains({1, 1, 2, 2}, {1, 1, 2, 2}));
  EXPECT_EQ(Extension::MergeRect({0, 0, 1, 1}, Vector2(-1, 3)).size(), Vector2(2, 3));
}

TEST(Extension, Objects) {
  Bench bench;
  const auto root =
      Bench::Make(R"({name: "A", transform: {localScale: [2, 2, 2]}, children: [{name: "B", children: [{name: "C"}]}]})");
  const Ptr<Transform> top = &root->transform(), b = top->Find("B"), c = top->Find("B/C");
  EXPECT_EQ(Extension::GetTransformRelativePath(top, c), "B/C");
  EXPECT_EQ(Extension::GetTransformRelativePath(c, c), "");
  EXPECT_EQ(Extension::GetTransformRelativePath(c, top), "");
  EXPECT_EQ(Extension::GetComponentPathFromRoot(c), "A/B/C");
  Extension::MoveParentOnlyByLocalPos(top, {1, 2, 0});
  EXPECT_EQ(b->localPosition(), Vector3(-2, -4, 0));
  Extension::SetLayerRecursive(top, 5);
  EXPECT_EQ(c->gameObject().layer, 5);
}

TEST(SimpleCurve, TheLaterOfTwoCounts) {
  Bench bench;
  const auto curves = Bench::Make(R"({components: [{$type: "SimpleCurve", Values: [
    {Tag: "a", Duration: 1, Curve: {keys: [[0, 1]]}}, {Tag: "a", Duration: 2, Curve: {keys: [[0, 5]]}}]}]})")
                          ->GetComponent<SimpleCurve>();
  EXPECT_EQ(curves->GetDuration("a"), 2);
  EXPECT_EQ(curves->GetValue("a", 0.5f), 5);
  EXPECT_EQ(curves->GetValue("b", 0), -999999);
  EXPECT_EQ(curves->GetCurve("b").Evaluate(0.25f), 0.25f);
}

}  // namespace
}  // namespace zarn
