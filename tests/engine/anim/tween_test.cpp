/*
 * Checks tweens from their start to their end: easing, loops, delays, manual updates, failures,
 * templates and sequences. Most tests move the fixture's one float: Animate makes a linear tween
 * that reads and writes it, and Values steps the bench in frames of 0.1 seconds and collects the
 * value after each. A finished or killed tween tests as false through any Ref to it, which is how
 * the tests tell that it is gone. Callbacks leave notes on the bench, so their number and order
 * can be compared.
 */
#include "animated.h"
#include "animation_bench.h"
#include "engine/anim/tween/tween_animation.h"

namespace zarn {
namespace {

class TweenTest : public testing::Test {
 protected:
  AnimationBench bench;
  float value = 0;

  // The start is not given: the tween reads it through the first function. Linear is set because
  // the default ease is curved and would make the expected values harder to read.
  Ref<Tween> Animate(float end, float duration) {
    Ref<Tween> tween = Tweens::AnimateFloat([this] { return value; }, [this](float now) { value = now; }, end, duration);
    tween->ease = Ease::Linear;
    return tween;
  }
  // The value after each frame.
  std::vector<float> Values(int frames) {
    // Rounding to two decimals takes away the error that adding up frames brings, so the lists can
    // be compared exactly.
    std::vector<float> values;
    for (int i = 0; i < frames; ++i) {
      bench.Step();
      values.push_back(std::round(value * 100) / 100);
    }
    return values;
  }
  static Delegate<void()> Note(const char* text) {
    return [text] { Bench::Note(text); };
  }
};
using Floats = std::vector<float>;

TEST_F(TweenTest, GoesToItsEndAndIsGone) {
  const Ref<Tween> tween = Animate(10, 0.4f);
  tween->onComplete = Note("end");
  EXPECT_EQ(Values(5), (Floats{2.5f, 5, 7.5f, 10, 10}));
  EXPECT_FALSE(tween);
  EXPECT_EQ(bench.TakeNotes(), "end");
}

// The second step begins where the first has led.
TEST_F(TweenTest, AsksForItsStartWhenTheDelayIsOver) {
  Animate(10, 0.2f);
  Animate(0, 0.2f)->delay = 0.2f;
  // The second tween reads its start after its delay, when the first has reached 10, and goes 10,
  // 5, 0. Had it read 0 when it was made, it would stay at 0.
  EXPECT_EQ(Values(4), (Floats{5, 10, 5, 0}));
}

TEST_F(TweenTest, Loops) {
  struct Case {
    LoopType type;
    int loops;
    Floats values;
  };
  // Where one loop meets the next, the frame shows the start of the new one: Restart has 0 there
  // and never shows the first 10. A Yoyo ends at its start after an even number of loops and at
  // its end after an odd one. -1 goes on without end, and 0 counts as one loop.
  for (const auto& [type, loops, values] : std::initializer_list<Case>{
           {LoopType::Restart, 2, {5, 0, 5, 10, 10}},
           {LoopType::Yoyo, 2, {5, 10, 5, 0, 0}},
           {LoopType::Yoyo, 3, {5, 10, 5, 0, 5, 10, 10}},
           {LoopType::Yoyo, -1, {5, 10, 5, 0, 5, 10, 5}},
           {LoopType::Restart, 0, {5, 10, 10}},
       }) {
    value = 0;
    const Ref<Tween> tween = Animate(10, 0.2f);
    tween->loopType = type;
    tween->loops = loops;
    EXPECT_EQ(Values(static_cast<int>(values.size())), values) << loops;
    // Only the endless case is still alive here, and it would go on writing to value in the next
    // one.
    if (tween) tween->Kill();
  }
}

TEST_F(TweenTest, IsHeldMovedAndPlayedAgain) {
  const Ref<Tween> tween = Animate(10, 1);
  tween->isKept = true;
  tween->delay = 0.1f;
  tween->onComplete = Note("end");
  // The first frame is used up by the delay, the second moves by a tenth.
  EXPECT_EQ(Values(2), (Floats{0, 1}));
  tween->Pause();
  EXPECT_EQ(Values(1), (Floats{1}));
  tween->Goto(0.5f);
  // Goto sets the place even while paused, and does not count the delay: 0.5 of 1 second is 5.
  EXPECT_EQ(Values(2), (Floats{5, 5}));
  tween->Play();
  EXPECT_EQ(Values(1), (Floats{6}));
  tween->Rewind();
  EXPECT_EQ(Values(1), (Floats{0}));
  tween->Complete();
  EXPECT_TRUE(tween->isComplete());
  // Complete writes the end value at once, without a frame.
  EXPECT_EQ(value, 10);
  tween->Play();  // has nowhere to go
  EXPECT_EQ(Values(1), (Floats{10}));
  tween->Restart();
  // Restart waits for the delay again, so the first frame stays at 0.
  EXPECT_EQ(Values(2), (Floats{0, 1}));
  // Just one note: Complete has told it, and playing a finished tween does not tell it again.
  EXPECT_EQ(bench.TakeNotes(), "end");
}

TEST_F(TweenTest, EasesByKindCurveAndFunction) {
  // Gives the value after one frame of two, so the ease is asked for its middle. The kill keeps
  // the tween from writing into the next check.
  const auto halfWay = [&](auto change) {
    value = 0;
    const Ref<Tween> tween = Animate(10, 0.2f);
    change(*tween);
    bench.Step();
    const float result = value;
    tween->Kill();
    return result;
  };
  EXPECT_NEAR(halfWay([](Tween& tween) { tween.ease = Ease::InQuad; }), 2.5f, 1e-4f);
  EXPECT_NEAR(halfWay([](Tween& tween) { tween.ease = Ease::OutCubic; }), 8.75f, 1e-4f);
  // 7.5 is what a quadratic ease out gives in the middle: 1 - 0.5 * 0.5 = 0.75.
  EXPECT_NEAR(halfWay([](Tween& tween) { tween.ease = Tween::defaultEase; }), 7.5f, 1e-4f);
  // A curve may lead past the end; its 2 is not cut to 1.
  EXPECT_NEAR(halfWay([](Tween& tween) { tween.SetEaseCurve(AnimationCurve::Constant(2)); }), 20, 1e-4f);
  // The function is given seconds, not a share of the duration: 0.1 and not 0.5, which makes 1 of
  // 10.
  EXPECT_NEAR(halfWay([](Tween& tween) { tween.easeFunction = [](float time, float) { return time; }; }), 1, 1e-4f);
}

TEST(Ease, BeginsAndEndsWhereItShould) {
  for (int ease = 0; ease <= static_cast<int>(Ease::Custom); ++ease) {
    EXPECT_NEAR(ApplyEase(static_cast<Ease>(ease), 0), 0, 1e-3f) << ease;
    EXPECT_NEAR(ApplyEase(static_cast<Ease>(ease), 1), 1, 1e-3f) << ease;
  }
  // Out is In from the other end.
  for (int in = 1; in < static_cast<int>(Ease::Custom); in += 3) {
    const float late = ApplyEase(static_cast<Ease>(in), 0.3f), early = ApplyEase(static_cast<Ease>(in + 1), 0.7f);
    EXPECT_NEAR(late + early, 1, 1e-3f) << in;
    EXPECT_LT(late, 0.3f) << in;
  }
}

TEST_F(TweenTest, ThoseOfTheEffectManagerMoveByHand) {
  const Ref<Tween> scaled = Animate(10, 1);
  scaled->update = TweenUpdate::Manual;
  scaled->timeScale = 2;
  EXPECT_EQ(Values(3), (Floats{0, 0, 0}));
  // The first number is scaled time, the second is real time. The tween's own scale doubles the
  // 0.25 to 0.5, half of its second.
  Tweens::AdvanceManual(0.25f, 0.5f);
  EXPECT_EQ(value, 5);
  scaled->ignoresTimeScale = true;
  // Now the real time counts, still doubled by the tween's own scale: 0.25 more makes 7.5.
  Tweens::AdvanceManual(0, 0.125f);
  EXPECT_EQ(value, 7.5f);
}

TEST_F(TweenTest, StandsStillWithTheGame) {
  FrameTime::timeScale = 0;
  Animate(10, 1);
  EXPECT_EQ(Values(2), (Floats{0, 0}));
  // The first tween is removed so that only the new one writes to value.
  Tweens::KillAll();
  Animate(10, 1)->ignoresTimeScale = true;
  EXPECT_EQ(Values(2), (Floats{1, 2}));
}

TEST_F(TweenTest, MayBeKilledInsideAnUpdate) {
  const Ref<Tween> first = Animate(10, 1), second = Animate(10, 1), third = Animate(10, 1);
  for (const Ref<Tween>& tween : {first, second, third}) tween->onComplete = Note("never");
  // The three are killed while the list is being updated: one that has had its turn, the one whose
  // callback is running and one still to come. The 20 steps are twice their duration, so any
  // survivor would have noted "never".
  second->onUpdate = [=] {
    first->Kill();
    second->Kill();
    third->Kill();
    Bench::Note("killed");
  };
  bench.Step(20);
  EXPECT_EQ(bench.TakeNotes(), "killed");

  const Ref<Tween> all = Animate(10, 1);
  all->onUpdate = [] { Tweens::KillAll(); };
  bench.Step(2);
  EXPECT_FALSE(all);
}

TEST_F(TweenTest, MayBeginAnewWhenItIsComplete) {
  const Ref<Tween> tween = Animate(10, 0.2f);
  int left = 1;
  tween->onComplete = [&, tween] {
    if (left-- > 0) tween->Restart();
  };
  // The second frame reaches 10, but the callback restarts the tween within that frame and the
  // value is back at 0 when it is read. The next time left is used up, and the tween ends for
  // good.
  EXPECT_EQ(Values(5), (Floats{5, 0, 5, 10, 10}));
  EXPECT_FALSE(tween);
}

TEST_F(TweenTest, AFailureKillsOnlyItself) {
  const Ref<Tween> bad = Animate(10, 1);
  bad->onUpdate = [] { throw InvalidOperationError("no"); };
  const Ref<Tween> good = Animate(10, 1);
  bench.Step();
  EXPECT_FALSE(bad);
  EXPECT_TRUE(good);
  EXPECT_EQ(bench.TakeErrors(), "A tween failed and was killed: InvalidOperationError: no\n");
}

TEST_F(TweenTest, EndsWithItsTarget) {
  const Ptr<Lamp> lamp = bench.Make("{components: [{$type: 'Lamp'}]}")->GetComponent<Lamp>();
  const Ref<Tween> tween = Tweens::AnimateMember(lamp, "offset", {4, 2}, 0.4f);
  tween->ease = Ease::Linear;
  const Ref<Tween> part = Tweens::AnimateMember(lamp, "brightness", {1}, 1);
  Tweens::Sequence()->Append(part);
  bench.Step();
  // One frame is a quarter of 0.4 seconds, and the offset starts from (0, 0). The numbers in the
  // list go to x and y in turn.
  EXPECT_EQ(lamp->offset(), Vector2(1, 0.5f));
  NamedObject::DestroyImmediate(lamp);
  bench.Step();
  // The tweens find out about the lost target in the next update. The one inside a sequence goes
  // too, although the sequence leads it.
  EXPECT_FALSE(tween);
  EXPECT_FALSE(part);
  const Ptr<GameObject> other = bench.Make("{components: [{$type: 'Lamp'}]}");
  // An offset takes two numbers, so a list of one is refused when the tween is made.
  EXPECT_THROW(Tweens::AnimateMember(other->GetComponent<Lamp>(), "offset", {1}, 1), ArgumentError);
}

TEST_F(TweenTest, StandsInTemplates) {
  const auto lamp = bench.Make(R"({components: [
    {$type: 'TweenAnimation', id: 'move', to: [1, 2, 0], isRelative: true, duration: 0.2, ease: 'Linear'},
    {$type: 'Lamp', offset: [5, 5]},
    {$type: 'TweenAnimation', component: 'Lamp', member: 'offset', from: [1, 1], to: [3, 3], duration: 0.2,
     ease: 'Custom', easeCurve: {keys: [[0, 0, 1], [1, 1, 1]]}, wiredComplete: [{target: '@Lamp', method: 'Note'}]}],
    name: 'Lamp', transform: {localPosition: [10, 0, 0]}})");
  bench.Step();
  // Half way along a relative move of (1, 2, 0) from the object's own place at (10, 0, 0).
  EXPECT_EQ(lamp->transform().localPosition(), Vector3(10.5f, 1, 0));
  // Half way from (1, 1) to (3, 3): the given start replaces the lamp's own (5, 5).
  EXPECT_EQ(lamp->GetComponent<Lamp>()->offset(), Vector2(2, 2));
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(), "Lamp");
  const Ref<Tween> tween = lamp->GetComponent<TweenAnimation>()->tween();
  EXPECT_TRUE(tween->isComplete());
  tween->Restart();
  // Restart puts the start back at once, without a frame, and it is the place before the move, not
  // the end reached since.
  EXPECT_EQ(lamp->transform().localPosition(), Vector3(10, 0, 0));
  NamedObject::DestroyImmediate(lamp);
  EXPECT_FALSE(tween);
}

TEST_F(TweenTest, SequencesPlayTheirPartsInOrder) {
  const Ref<TweenSequence> sequence = Tweens::Sequence();
  const Ref<Tween> up = Animate(10, 0.2f), down = Animate(0, 0.2f);
  up->onComplete = Note("up");
  down->onComplete = Note("down");
  sequence->Append(up);
  sequence->AppendInterval(0.1f);
  sequence->Append(down);
  // Goes in front of everything and moves the other parts back by 0.1, which makes 0.6 in all.
  sequence->PrependInterval(0.1f);
  sequence->isKept = true;
  sequence->onComplete = Note("end");
  EXPECT_NEAR(sequence->duration(), 0.6f, 1e-5f);
  // "up" runs from 0.1 to 0.3, the pause lasts to 0.4 and "down" ends at 0.6. "down" starts from
  // the 10 that "up" has led to, though value was 0 when it was made.
  EXPECT_EQ(Values(7), (Floats{0, 5, 10, 10, 5, 0, 0}));
  EXPECT_EQ(bench.TakeNotes(), "up down end");
  sequence->Restart();
  EXPECT_EQ(Values(7), (Floats{0, 5, 10, 10, 5, 0, 0}));
  EXPECT_EQ(bench.TakeNotes(), "up down end");
  sequence->Rewind();
  sequence->Complete();  // passes all of them at once
  // The parts are passed in order, so the last one, "down", decides the value, and each still
  // tells its end.
  EXPECT_EQ(value, 0);
  EXPECT_EQ(bench.TakeNotes(), "up down end");
  sequence->Kill();
  EXPECT_FALSE(up);
}

TEST_F(TweenTest, SequencesLoop) {
  // One loop takes 0.3 seconds with its pause. Restart shows 0 at the turn. Yoyo comes back
  // through the pause first, so it stays at 10 for another frame before it goes down.
  for (const auto& [type, values] : std::initializer_list<std::pair<LoopType, Floats>>{
           {LoopType::Restart, {5, 10, 0, 5, 10, 10, 10}}, {LoopType::Yoyo, {5, 10, 10, 10, 5, 0, 0}}}) {
    value = 0;
    const Ref<TweenSequence> sequence = Tweens::Sequence();
    sequence->Append(Animate(10, 0.2f));
    sequence->AppendInterval(0.1f);
    sequence->loops = 2;
    sequence->loopType = type;
    EXPECT_EQ(Values(7), values);
  }
}

TEST_F(TweenTest, SequencesAreKilledFromInside) {
  const Ref<TweenSequence> sequence = Tweens::Sequence();
  const Ref<Tween> first = Animate(10, 0.1f), second = Animate(20, 0.1f);
  first->onComplete = [=] { sequence->Kill(); };
  sequence->Append(first);
  sequence->Append(second);
  // The second part would lead on to 20; it never begins, as the first one's callback has killed
  // the sequence.
  EXPECT_EQ(Values(3), (Floats{10, 10, 10}));
}

}  // namespace
}  // namespace zarn
