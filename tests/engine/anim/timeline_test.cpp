/*
 * Checks how a director runs a timeline: its frames and its end, pausing, jumps in time, markers,
 * blended clips and the tracks that animate or activate objects. Use builds a stage with two bound
 * children and gives its director a timeline from JSON; tests then call Play and step in frames of
 * 0.1 seconds. NotedTrack writes what it is given to the bench, as in "a=1.6*0.75" for a clip's
 * text, local time and weight, and "a-" when the run is torn down. After returns these notes, so a
 * test compares whole runs as strings.
 */
#include "animated.h"
#include "animation_bench.h"
#include "engine/anim/timeline/stock_tracks.h"
#include "noted_track.h"

namespace zarn {
namespace {

class TimelineTest : public testing::Test {
 protected:
  AnimationBench bench;
  Ptr<TimelineDirector> director;

  // Both callbacks are static and outlive the test, so they are cleared here; otherwise the next
  // test would run this one's code.
  ~TimelineTest() override {
    NotedTrack::onProcess = nullptr;
    MarkerEar::onMarker = nullptr;
  }

  // Builds a new stage each time it is called. The binding names "hero" and "door" are what the
  // tracks in the timelines are called, and lead to the child objects.
  void Use(std::string_view timeline) {
    const Ptr<GameObject> stage = bench.Make(R"({name: 'Stage', components: [{$type: 'TimelineDirector', bindings: {
      hero: '@Hero', door: '@Door'}}, {$type: 'MarkerEar'}], children: [
        {name: 'Hero', components: [{$type: 'Lamp'}, {$type: 'Animator'}, {$type: 'MarkerEar'}]}, {name: 'Door'}]})");
    director = stage->GetComponent<TimelineDirector>();
    DataReader reader("test");
    director->asset = reader.Create<Timeline>(Json::Parse(timeline, Json::Mode::Lenient));
    reader.ThrowProblems();
    // Added before any listener of a test, so "stopped" is noted first, even if a later listener
    // starts a new run.
    director->stopped.Add([](Ptr<TimelineDirector>) { Bench::Note("stopped"); });
  }
  // Takes the notes away as it returns them, so each call sees what has happened since the one
  // before, including anything noted ahead of the frames.
  std::string After(int frames) {
    bench.Step(frames);
    return bench.TakeNotes();
  }
  // Gives no duration, so the line is as long as its only clip.
  static constexpr const char* shortLine = R"({$type: 'Timeline', tracks: [
    {$type: 'NotedTrack', clips: [{$type: 'NotedClip', text: 'a', duration: 0.2}]}]})";
};

TEST_F(TimelineTest, ShowsItsEndAndStopsOnce) {
  Use(shortLine);
  // Setting the asset does not start it; it waits for Play.
  EXPECT_EQ(After(1), "");
  director->Play();
  // The first frame after Play shows time 0 and does not move on yet.
  EXPECT_EQ(After(1), "a=0");
  EXPECT_EQ(After(1), "a=0.1");
  // The end itself is still shown at 0.2, before the tracks are torn down and the listeners told.
  EXPECT_EQ(After(1), "a=0.2 a- stopped");
  EXPECT_EQ(After(2), "");
  EXPECT_EQ(director->time(), 0);
  EXPECT_EQ(director->state(), TimelineState::Paused);
}

TEST_F(TimelineTest, IsShownWhilePaused) {
  Use(shortLine);
  director->Play();
  bench.Step(2);
  bench.TakeNotes();
  director->Pause();
  // A paused timeline is evaluated in each frame, at the same time, so its objects keep being set.
  EXPECT_EQ(After(2), "a=0.1 a=0.1");
  director->Resume();
  EXPECT_EQ(After(1), "a=0.2 a- stopped");
  director->Resume();  // there is nothing to go on with
  EXPECT_EQ(After(1), "");
}

TEST_F(TimelineTest, TheListenerPlaysItAgain) {
  Use(shortLine);
  int left = 1;
  director->stopped.Add([&](Ptr<TimelineDirector> ended) {
    if (left-- > 0) ended->Play();
  });
  director->Play();
  EXPECT_EQ(After(3), "a=0 a=0.1 a=0.2 a- stopped");
  // The run started by the listener shows its first frame in the next step, not in the step that
  // ended the old one.
  EXPECT_EQ(After(4), "a=0 a=0.1 a=0.2 a- stopped");
}

TEST_F(TimelineTest, StopsWithItsObject) {
  Use(shortLine);
  director->gameObject().SetActive(false);
  director->gameObject().SetActive(true);
  // Turning the object off without a run tears nothing down and tells nobody.
  EXPECT_EQ(bench.TakeNotes(), "");  // it had no run
  director->Play();
  director->Pause();
  director->gameObject().SetActive(false);
  EXPECT_EQ(bench.TakeNotes(), "a- stopped");
  // The object is still off, so this starts nothing.
  director->Play();
  EXPECT_EQ(After(1), "");
  director->gameObject().SetActive(true);
  director->Play();
  NamedObject::DestroyImmediate(&director->gameObject());
  // Destroying the object ends a run as turning it off does, with the same two notes and without
  // waiting for a frame.
  EXPECT_EQ(bench.TakeNotes(), "a- stopped");
}

TEST_F(TimelineTest, MixersMayDoAnythingToIt) {
  const char* twoTracks = R"({$type: 'Timeline', tracks: [
    {$type: 'NotedTrack', clips: [{$type: 'NotedClip', text: 'a', duration: 0.2}]},
    {$type: 'NotedTrack', clips: [{$type: 'NotedClip', text: 'b', duration: 0.2}]}]})";
  struct Case {
    std::function<void(TimelineDirector&)> action;
    const char* notes;
  };
  // The action runs inside the processing of a track, after its note is written. Pause lets the
  // frame finish and keeps the time at 0. Stop and destruction skip "b=0", but both tracks are
  // still torn down. An exception stays with its track: the other one is processed and the time
  // goes on.
  for (const auto& [action, notes] : std::initializer_list<Case>{
           {[](TimelineDirector& director) { director.Pause(); }, "a=0 b=0 a=0 b=0"},
           {[](TimelineDirector& director) { director.Stop(); }, "a=0 a- b- stopped"},
           {[](TimelineDirector& director) { NamedObject::DestroyImmediate(&director.gameObject()); }, "a=0 a- b- stopped"},
           {[](TimelineDirector&) { throw InvalidOperationError("no"); }, "a=0 b=0 a=0.1 b=0.1"},
       }) {
    Use(twoTracks);
    NotedTrack::onProcess = action;
    director->Play();
    EXPECT_EQ(After(2), notes);
    // The third case has destroyed the object already. The others have to be destroyed here, or
    // their director would write into the next case's notes.
    if (director) NamedObject::DestroyImmediate(&director->gameObject());
    bench.TakeNotes();
  }
  EXPECT_NE(bench.TakeErrors(), "");
}

TEST_F(TimelineTest, ClipsBlendAndRunAtTheirOwnSpeed) {
  Use(R"({$type: 'Timeline', tracks: [{$type: 'NotedTrack', clips: [
    {$type: 'NotedClip', text: 'a', duration: 0.6, timeScale: 2, clipIn: 1},
    {$type: 'NotedClip', text: 'b', start: 0.2, duration: 0.8, easeOut: 0.2}]}]})");
  director->Play();
  bench.Step(3);
  bench.TakeNotes();
  // The clips overlap from 0.2 to 0.6, which makes a blend of 0.4 seconds. This is the frame at
  // 0.3: "a" is at 1 + 0.3 * 2 = 1.6 and "b" at 0.3 - 0.2 = 0.1, and a quarter of the blend is
  // over, hence 0.75 and 0.25.
  EXPECT_EQ(After(1), "a=1.6*0.75 b=0.1*0.25");
  EXPECT_EQ(After(1), "a=1.8*0.5 b=0.2*0.5");
  // From 0.6 on "b" is alone and its weight of 1 is not written. The last frame is at 0.9, half
  // way through the ease out that ends at 1.0.
  EXPECT_EQ(After(5), "a=2*0.25 b=0.3*0.75 b=0.4 b=0.5 b=0.6 b=0.7*0.5");
}

// The markers are out of order on purpose of the checks below, which expect them by time. Those of
// the timeline go to the director's object, those of a track to the object it is bound to.
constexpr const char* markedLine = R"({$type: 'Timeline', duration: 10,
  tracks: [{$type: 'AnimationTrack', name: 'hero', markers: [{$type: 'NotedMarker', time: 3, text: 'three'}]}],
  markers: [{$type: 'NotedMarker', time: 5, text: 'five'}, {$type: 'NotedMarker', time: 0, text: 'zero'},
            {$type: 'NotedMarker', time: 1, text: 'one'}]})";

TEST_F(TimelineTest, TellsMarkersThatAreJumpedOver) {
  Use(markedLine);
  director->Play();
  EXPECT_EQ(After(2), "Stage!zero");
  director->Pause();
  director->SetTime(5);
  // The jump from 0.1 to 5 tells the markers passed on the way and the one it lands on, each once
  // over the two frames, even while paused.
  EXPECT_EQ(After(2), "Stage!one Hero!three Stage!five");
  director->SetTime(3);  // back: only what stands there
  EXPECT_EQ(After(2), "Hero!three");
}

TEST_F(TimelineTest, AReceiverMovesTheTime) {
  Use(markedLine);
  MarkerEar::onMarker = [](TimelineDirector& director, const std::string& text) {
    if (text == "one") director.SetTime(9.9);
    if (text == "five") director.Stop();
  };
  // Set before Play, so the run starts here and the marker at 0 is not told. The second frame, at
  // 1.05, passes "one".
  director->SetTime(0.95);
  director->Play();
  // The jump to 9.9 passes "three" and "five" as well, and the stop asked for at "five" ends the
  // run.
  EXPECT_EQ(After(3), "Stage!one Hero!three Stage!five stopped");
}

TEST_F(TimelineTest, StockTracksAnimateAndActivate) {
  Use(R"({$type: 'Timeline', tracks: [
    {$type: 'AnimationTrack', name: 'hero', position: [10, 0, 0], clips: [
      {$type: 'AnimationTrackClip', duration: 0.4, clip: {$type: 'AnimationClip', curves: [
        {member: 'localPosition.x', curves: [{keys: [[0, 0, 1], [1, 1, 1]]}]},
        {component: 'Lamp', member: 'brightness', curves: [{keys: [[0, 4]]}]}]}}]},
    {$type: 'ActivationTrack', name: 'door', clips: [{$type: 'TimelineClip', start: 0.2, duration: 0.1}]}]})");
  const Ptr<Transform> hero = director->transform().Find("Hero"), door = director->transform().Find("Door");
  director->Play();
  bench.Step(2);
  // The second frame is at 0.1, where the curve gives 0.1; the track's position adds 10. The
  // door's clip begins at 0.2, so the door is still off.
  EXPECT_NEAR(hero->localPosition().x, 10.1f, 1e-4f);
  EXPECT_EQ(hero->GetComponent<Lamp>()->brightness, 4);
  EXPECT_FALSE(door->gameObject().activeSelf());
  director->asset->FindTrack("hero")->clips.clear();  // counts for the next run
  Cast<AnimationTrack>(director->asset->FindTrack("hero"))->position = {20, 0, 0};  // counts at once
  bench.Step();
  // At 0.2 the curve still plays, because the run keeps the clips it began with, while the new
  // position of 20 is already added.
  EXPECT_NEAR(hero->localPosition().x, 20.2f, 1e-4f);
  EXPECT_TRUE(door->gameObject().activeSelf());
}

TEST_F(TimelineTest, WhatAnAnimationHasComeToStays) {
  Use(R"({$type: 'Timeline', duration: 9, tracks: [{$type: 'AnimationTrack', name: 'hero', clips: [
    {$type: 'AnimationTrackClip', duration: 1, clip: {$type: 'AnimationClip', curves: [
      {member: 'localPosition.x', curves: [{keys: [[0, 0, 1], [2, 2, 1]]}]}]}}]}]})");
  const Ptr<Transform> hero = director->transform().Find("Hero");
  for (const double jump : {0.5, 3.0, 9.0}) {
    director->Play();
    director->SetTime(jump);
    bench.Step(2);
    // The second frame is 0.1 past the jump, so 0.5 gives 0.6. The clip ends after one second, so
    // the curve never gets past 1, and that value stays after the clip (3.0) and after the end of
    // the timeline (9.0).
    EXPECT_NEAR(hero->localPosition().x, std::min(jump + 0.1, 1.0), 1e-4) << jump;
  }
}

}  // namespace
}  // namespace zarn
