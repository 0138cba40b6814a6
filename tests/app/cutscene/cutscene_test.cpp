/*
 * Drives whole cutscenes and checks the order in which clips are entered, updated and left, and
 * what playing, looping, stopping and rewinding leave behind. Sample puts the play head straight
 * at a time, while Play needs frames to pass before anything moves. NotingClip writes its calls
 * into the notes of the bench, and the fade shows the time as the alpha of a CanvasGroup. Reported
 * errors are collected too, so a test can go on after a failure and look for its message.
 */
#include "cutscene_bench.h"

namespace zarn {
namespace {

// Active from 0.2 to 0.6; the times it notes count from its own start.
constexpr const char* oneClip = R"({$type: "NotingClip", _name: "a", _startTime: 0.2, _length: 0.4})";
constexpr const char* fade = R"({$type: "AlphaCanvasGroup", _length: 1, Alpha: {Control: true, From: 0, To: 1}})";

TEST_F(Cutscenes, LeadThePlayHeadOverClipsAndBack) {
  const auto cutscene = Make(oneClip);
  struct {
    float time;
    const char* notes;
  } const moves[] = {
      {0.1f, ""},     {0.3f, "a+ a:0.1 a:0.1"}, {0.5f, "a:0.3"}, {0.7f, "a:0.4 a-"}, {0.4f, "a<- a:0.2 a:0.2"},
      {0, "a:0 a<+"}, {1, "a+ a:0.4 a:0.4 a-"}};
  // The moves share one cutscene, so each starts where the last one ended. Entering from either
  // side updates twice. Leaving first updates at the border, 0.4 forwards or 0 backwards, and a
  // jump from 0 to 1 still enters and leaves the clip.
  for (const auto& move : moves) {
    cutscene->Sample(move.time);
    EXPECT_EQ(Bench::TakeNotes(), move.notes) << "at " << move.time;
  }
}

TEST_F(Cutscenes, FadeAndPutBackWhatWasThere) {
  const auto cutscene = Make(fade);
  const auto group = cutscene->GetComponent<CanvasGroup>();
  // Neither end of the fade, so the value after Rewind can only be the one from before Play.
  group->SetAlpha(0.7f);
  cutscene->Play();
  Pass(0.25);
  EXPECT_NEAR(group->alpha(), 0.25f, 1e-4f);
  Pass(0.9);
  EXPECT_EQ(group->alpha(), 1);
  EXPECT_FALSE(cutscene->isActive());
  cutscene->Rewind();
  EXPECT_NEAR(group->alpha(), 0.7f, 1e-6f);
}

TEST_F(Cutscenes, TellOnceWhenTheyEndAlsoWhoPlaysThemAgain) {
  const auto cutscene = Make(fade);
  // The inner Play sets its callback while the first one runs. The ended run must therefore let go
  // of its own callback before calling it, or "second" would be lost or "first" told again.
  cutscene->Play([&] {
    Bench::Note("first");
    cutscene->Play([] { Bench::Note("second"); });
  });
  for (int i = 0; i < 8; ++i) Pass(0.3);
  EXPECT_EQ(Bench::TakeNotes(), "first second");
}

TEST_F(Cutscenes, PlayInTheirOwnWays) {
  using Wrap = Cutscene::WrapMode;
  const auto cutscene = Make(fade, "_length: 10");
  cutscene->Play(2, 5, Wrap::Once, nullptr, Cutscene::PlayingDirection::Forwards);
  // The range stops 0.01 before the end time asked for.
  EXPECT_NEAR(cutscene->playTimeMax(), 4.99f, 1e-4f);
  cutscene->Stop(Cutscene::StopMode::SkipRewindNoUndo);
  EXPECT_EQ(cutscene->currentTime(), 0);
  EXPECT_NEAR(cutscene->GetComponent<CanvasGroup>()->alpha(), 1, 1e-4f) << "its clips stay at their end";
  cutscene->Play(5, 2, Wrap::Once, nullptr, Cutscene::PlayingDirection::Forwards);
  EXPECT_NE(bench.TakeErrors().find("End Time must be greater"), std::string::npos);
  EXPECT_FALSE(cutscene->isActive());

  cutscene->SetLength(1);
  cutscene->Play(0, 1, Wrap::Loop, nullptr, Cutscene::PlayingDirection::Forwards);
  // The scale is static and shared, so it has to be set back before the steps below can count.
  FrameTime::timeScale = 0;
  Pass(0.3);
  EXPECT_EQ(cutscene->currentTime(), 0) << "while the time stands still";
  FrameTime::timeScale = 1;
  std::string times;
  for (int i = 0; i < 5; ++i) {
    Pass(0.3);
    times += Format("{0:0.##} ", cutscene->currentTime());
  }
  // The fourth step would pass the end at 1.2. The next lap shows 0.3, so the 0.2 left over is not
  // carried on.
  EXPECT_EQ(times, "0.3 0.6 0.9 0.3 0.6 ");
  // The lap under way is at 0.6 and may run out: two more steps take it past 1.
  cutscene->BreakCutsceneLoop();
  Pass(0.3);
  Pass(0.3);
  EXPECT_FALSE(cutscene->isActive());
}

TEST_F(Cutscenes, RepeatSections) {
  const auto cutscene = Make(oneClip, "_length: 1", R"(, {$type: "DirectorGroup", sections: [
    {_name: "in", _time: 0.1, _exitMode: "Loop", _loopCount: 2}, {_name: "out", _time: 0.3}]})");
  cutscene->OnSectionReached.Add([](Ref<Vantor::Section> section) { Bench::Note("reached:" + section->_name); });
  EXPECT_NEAR(cutscene->GetSectionLength("in"), 0.2f, 1e-5f);
  EXPECT_EQ(cutscene->GetSectionLength("none"), -1);
  cutscene->Play();
  // One way to 0.3 and two repeats of 0.2 take 0.7 seconds, and these steps make 0.75. The clip
  // starts at 0.2, inside the section, so it is entered 1 + 2 = 3 times.
  for (int i = 0; i < 15; ++i) Pass(0.05);
  std::string notes = Bench::TakeNotes();
  size_t entries = 0;
  for (size_t at = notes.find("a+"); at != std::string::npos; at = notes.find("a+", at + 1)) ++entries;
  EXPECT_EQ(entries, 3u) << notes;
  EXPECT_NE(notes.find("reached:out"), std::string::npos);
  EXPECT_FALSE(cutscene->PlaySection("none"));
  EXPECT_NE(bench.TakeErrors().find("Null Section"), std::string::npos);
}

TEST_F(Cutscenes, GoOnWhenAPartFailsOrDestroysThem) {
  const auto cutscene = Make(std::string(R"({$type: "NotingClip", _name: "x", fails: true}, )") + oneClip);
  // The clip that throws in OnEnter must not keep the other from being entered.
  cutscene->Sample(0.9f);
  EXPECT_NE(bench.TakeErrors().find("out of film"), std::string::npos);
  EXPECT_NE(Bench::TakeNotes().find("a+"), std::string::npos);
  // The object goes away inside the end callback of its own cutscene, so nothing may touch the
  // cutscene after that call.
  cutscene->Play([&] { NamedObject::DestroyImmediate(&cutscene->gameObject()); });
  Pass(2);
  EXPECT_FALSE(cutscene);
  EXPECT_FALSE(Cutscene::Find("Panel"));
  EXPECT_NE(bench.TakeErrors().find("does not exists"), std::string::npos);
}

TEST_F(Cutscenes, CopiesHaveClipsOfTheirOwn) {
  const auto first = Make(fade);
  const auto second = NamedObject::Instantiate(&first->gameObject(), &bench.canvas->transform())->GetComponent<Cutscene>();
  first->Sample(0.5f);
  EXPECT_NEAR(first->GetComponent<CanvasGroup>()->alpha(), 0.5f, 1e-4f);
  // The actor is given as "@Panel", yet the clips of the copy must lead the copy, and those of the
  // first must leave it alone.
  EXPECT_EQ(second->GetComponent<CanvasGroup>()->alpha(), 1);
  second->Sample(0.25f);
  EXPECT_NEAR(second->GetComponent<CanvasGroup>()->alpha(), 0.25f, 1e-4f);
}

TEST_F(Cutscenes, AllStopAlsoThoseWithTheSameName) {
  // Both objects are called "Panel", so stopping by name could miss one.
  const auto first = Make(fade), second = Make(fade);
  first->Play();
  second->Play();
  Cutscene::StopAllCutscenes();
  EXPECT_FALSE(first->isActive() || second->isActive());
}

TEST_F(Cutscenes, RestoreWholeActors) {
  const auto cutscene = Make(oneClip);
  const auto group = Cast<Vantor::ActorGroup>(cutscene->groups[0]);
  group->restoresActor = true;
  // Set before the first Sample, as this is the size to come back to. The clip never touches it,
  // so only restoring the whole actor can undo the later change.
  RectOf(*cutscene)->SetSizeDelta({30, 40});
  cutscene->Sample(0.5f);
  RectOf(*cutscene)->SetSizeDelta({300, 400});
  cutscene->Sample(0);
  EXPECT_EQ(RectOf(*cutscene)->sizeDelta(), Vector2(30, 40));
}

}  // namespace
}  // namespace zarn
