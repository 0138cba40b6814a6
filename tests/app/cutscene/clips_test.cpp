/*
 * Checks clips that change values, texts and other cutscenes, and the groups that start many
 * cutscenes after each other. The clip tests build a cutscene from JSON, put its play head at a
 * time with Sample and read what has become of the object. The group tests let frames pass
 * instead, since delays and end callbacks depend on time going by. Only the tests of ClipData and
 * of GetDelayTime work on plain values without a scene.
 */
#include "app/cutscene/control_clips.h"
#include "app/cutscene/number_clip.h"
#include "cutscene_bench.h"
#include "engine/ui/graphics/mesh_text.h"

namespace zarn {
namespace {

using namespace Vantor;

TEST(ClipData, MovesWhatItControls) {
  ClipDataFloat number(2, 6);
  // The progress is 0.25, so the value would be 2 + 0.25 * 4 = 3, yet MergeVal hands back the 9 it
  // was given until Control is set.
  number.UpdateCur(0.25f);
  EXPECT_EQ(number.MergeVal(9), 9) << "not controlled";
  number.Control = true;
  number.UpdateCur(0.25f);
  EXPECT_NEAR(number.MergeVal(9), 3, 1e-5f);
  // Progress above 1 is held at the end: 6, not the 8 that 1.5 would give.
  number.UpdateCur(1.5f);
  EXPECT_EQ(number.MergeVal(9), 6);
  EXPECT_EQ(number.GetSimpleInfo(), "2 -> 6");

  ClipDataVector3 place;
  place.Control = place.Split = true;
  // The copy brings its current value 6 along, so X changes without another UpdateCur. Y and Z are
  // not controlled and keep 2 and 3.
  place.X = number;
  EXPECT_EQ(place.MergeVal({1, 2, 3, 0}), Vector4(6, 2, 3, 0));
  place.Split = false;
  // With Uniform the range of X serves the three axes: half way from 2 to 6 is 4 for each. The
  // fourth component stays as passed in.
  place.Uniform = true;
  place.Init();
  place.UpdateCur(0.5f);
  EXPECT_EQ(place.MergeVal({1, 2, 3, 0}), Vector4(4, 4, 4, 0));
}

TEST_F(Cutscenes, FindChildrenByName) {
  const auto panel = bench.MakeUI(
      R"({name: "Panel", transform: {$type: "RectTransform"}, children: [{name: "Icon"}, {name: "Frame", children: [{name: "Icon"}]}],
    components: [{$type: "Cutscene", _length: 1, groups: [{$type: "ActorGroup", _actor: "@Panel", tracks: [{clips: [
      {$type: "AlphaCanvasGroupChild", ChildTargetName: "Icon", Alpha: {Control: true, From: 0, To: 1}}]}]}]}]})");
  // No CanvasGroup stands in the JSON, so the two found afterwards come from the clip: one for
  // each Icon, at both depths, and none for Frame.
  panel->GetComponent<Cutscene>()->Sample(0.5f);
  const auto faded = panel->GetComponentsInChildren<CanvasGroup>();
  ASSERT_EQ(faded.size(), 2u);
  for (const auto& group : faded) EXPECT_NEAR(group->alpha(), 0.5f, 1e-4f);
}

TEST_F(Cutscenes, CountNumbers) {
  struct {
    const char* text;
    const char* clip;
    const char* shown;
  } const cases[] = {
      {"7", "Number: {Control: true, From: 0, To: 100}", "50"},
      {"7", "Number: {Control: true, From: 5, To: 120}, FillLeftZero: true", "062"},
      {"7", "Number: {Control: true, FromCurrent: true, To: 8}, KeepDecimal: 1", "7.5"},
      {"soon", "Number: {Control: true, To: 8}", "soon"},
  };
  // Half way, 5 to 120 gives 62.5, shown without decimals and filled up to three digits as "062".
  // FromCurrent starts at the 7 read from the label, hence 7.5. A text that is no number stays as
  // it is.
  for (const auto& [text, clip, shown] : cases) {
    const auto cutscene = Make(std::string(R"({$type: "NumberChangeRunetext", )") + clip + "}");
    const auto label = cutscene->gameObject().AddComponent<MeshText>();
    label->SetText(text);
    cutscene->Sample(0.5f);
    EXPECT_EQ(label->text(), shown) << clip;
  }
}

TEST_F(Cutscenes, LeadOtherCutscenes) {
  const auto inner =
      Make(R"({$type: "AlphaCanvasGroup", _length: 10, Alpha: {Control: true, From: 0, To: 1}})", "_length: 10");
  const auto outer =
      bench
          .MakeUI(
              R"({name: "Outer", components: [{$type: "Cutscene", _length: 4, groups: [{$type: "ActorGroup", tracks: [{clips: [
      {$type: "ControlCutscene", _length: 3, InnerTimeRange: [2, 5]}]}]}]}]})")
          ->GetComponent<Cutscene>();
  outer->Validate();
  EXPECT_EQ(outer->GetPointerTimes().Count(), 4) << "without an actor there are no clips";
  // The group has no name in the JSON, so the empty name finds it.
  outer->SetGroupActorOfName("", &inner->gameObject());
  // The clip is 3 long and covers 2 to 5 of the inner cutscene, so outer 1 is inner 2 + 1 = 3. At
  // 4 the clip is over and the inner one rests at 5.
  for (const auto& [time, innerTime] : {std::pair(1.0f, 3.0f), {2.5f, 4.5f}, {4.0f, 5.0f}}) {
    outer->Sample(time);
    EXPECT_NEAR(inner->currentTime(), innerTime, 1e-4f);
  }
}

struct Delays {
  const char* settings;
  int members;
  const char* starts;  // of each member, in tenths of a second
  // Left empty, the members stay where the layout has put them.
  std::vector<Vector3> places = {};
};

TEST_F(Cutscenes, StartInPatterns) {
  // The nine of 'CornerToCorner' start at the larger of row and column, counted from the chosen
  // corner. 'MiddleToSide' counts the distance from the middle, for five members 2 1 0 1 2. For
  // 'TransformPos' the heights 5.1, 5.3 and 5.8 count as one row ordered by x, and the member at
  // height 2 comes last.
  const Delays cases[] = {
      {"IntervalTime: 0.2", 5, "0 2 4 6 8"},
      {"IntervalTime: 0.2, PositiveOrder: false", 3, "4 2 0"},
      {"PlayMode: 'RowByRow', ColCount: 3, StartFromTop: true, IntervalTime: 0.1", 6, "0 0 0 1 1 1"},
      {"PlayMode: 'ColByCol', ColCount: 3, IntervalTime: 0.1", 6, "2 1 0 2 1 0"},
      {"PlayMode: 'CornerToCorner', RowCount: 3, StartFromTop: true, StartFromLeft: true, IntervalTime: 0.1", 9,
       "0 1 2 1 1 2 2 2 2"},
      {"PlayMode: 'CornerToCorner', RowCount: 2, IntervalTime: 0.1", 4, "1 1 1 0"},
      {"PlayMode: 'MiddleToSide', IntervalTime: 0.1", 5, "2 1 0 1 2"},
      {"PlayMode: 'MiddleToSide', IntervalTime: 0.1", 0, ""},
      {"IsGrid: true, RowCount: 2, MoveAlongRow: true, StartFromTop: true, StartFromLeft: true, IntervalTime: 0.1", 4,
       "0 1 2 3"},
      {"OrderMode: 'TransformPos', IntervalTime: 0.1", 4, "2 0 3 1", {{2, 5.1f, 0}, {0, 5.3f, 0}, {0, 2, 0}, {1, 5.8f, 0}}},
  };
  for (const Delays& pattern : cases) {
    std::string children;
    for (int i = 0; i < pattern.members; ++i) {
      // Doubled braces come out of Format as single ones. A length of 5 outlasts the 1.2 seconds
      // watched below.
      children += Format("{{name: 'Item{0}', components: [{{$type: 'Cutscene', _length: 5, GroupControl: true}}]}},", i);
    }
    const auto object =
        bench.MakeUI(std::string("{name: 'List', components: [{$type: 'CutScenePlayGroup', Container: '@List', ") +
                     pattern.settings + "}], children: [" + children + "]}");
    for (size_t i = 0; i < pattern.places.size(); ++i) {
      object->transform().GetChild(static_cast<int>(i))->SetPosition(pattern.places[i]);
    }
    std::string starts;
    const auto group = object->GetComponent<CutScenePlayGroup>();
    group->PrepareAndPlay(true);
    // A member that never starts keeps -1 and so spoils the comparison.
    std::vector<int> startOf(static_cast<size_t>(pattern.members), -1);
    for (int tenth = 0; tenth < 12; ++tenth) {
      for (size_t i = 0; i < startOf.size(); ++i) {
        // Looked at before time passes, so that members without a delay count as 0.
        const bool isPlaying = object->transform().GetChild(static_cast<int>(i))->GetComponent<Cutscene>()->isActive();
        if (isPlaying && startOf[i] < 0) startOf[i] = tenth;
      }
      // A little more than a tenth, so that rounding can't leave a start just short of its step.
      // After eleven steps the surplus is only 0.0011.
      Pass(0.1001);
    }
    for (const int start : startOf) starts += (starts.empty() ? "" : " ") + std::to_string(start);
    EXPECT_EQ(starts, pattern.starts) << pattern.settings;
  }
}

TEST(PlayGroups, ShortenTheirIntervals) {
  CutScenePlayGroup group;
  group.IntervalTime = 0.3f;
  group.IntervalTimeChange = -0.1f;
  group.MinIntervalTime = 0.05f;
  // The first two intervals are 0.3 and 0.2.
  EXPECT_NEAR(group.GetDelayTime(2), 0.5f, 1e-5f);
  // This fits 3.5 intervals falling from 0.3 to 0.05, on average 0.175, which make 0.6125, plus
  // half an interval of 0.05. Adding four limited intervals one by one would give 0.65 instead.
  EXPECT_NEAR(group.GetDelayTime(4), 0.6375f, 1e-5f);
}

TEST_F(Cutscenes, EndTogether) {
  const auto object = bench.MakeUI(
      R"({name: "List", components: [{$type: "CutScenePlayGroup", Container: "@List", IntervalTime: 0.2}], children: [
    {name: "A", components: [{$type: "Cutscene", _length: 0.3, GroupControl: true}]}, {name: "B", components: [{$type: "Cutscene", _length: 0.3, GroupControl: true}]}]})");
  const auto group = object->GetComponent<CutScenePlayGroup>();
  group->OnPlayEnd.Add([](bool whole) { Bench::Note(whole ? "whole" : "stopped"); });
  group->PrepareAndPlay(false);
  // The second member starts at 0.2 and ends at 0.5. The time left over would show a second call
  // of OnPlayEnd.
  for (int i = 0; i < 8; ++i) Pass(0.1);
  EXPECT_EQ(Bench::TakeNotes(), "whole");
  group->Play();
  group->Stop();
  // Time goes on after Stop to show that no "whole" follows.
  for (int i = 0; i < 8; ++i) Pass(0.1);
  EXPECT_EQ(Bench::TakeNotes(), "stopped");
}

}  // namespace
}  // namespace zarn
