/*
 * Plays clips on a small object tree, through the old Animation component and through Animator,
 * and reads the result from a Lamp's brightness and the transforms. Time passes only when a test
 * steps the bench, a tenth of a second per frame, or moves an animator by hand, so expected values
 * follow from the number of frames. Clips made by the fixture are remembered by name, and
 * controllers read from text find them there. That is why a test makes its clips before it reads
 * the controller.
 */
#include "animated.h"
#include "animation_bench.h"
#include "engine/anim/clip/animation.h"
#include "engine/anim/clip/animator.h"

namespace zarn {
namespace {

class ClipTest : public testing::Test {
 protected:
  AnimationBench bench;
  Ptr<GameObject> body = bench.Make("{name: 'Body', components: [{$type: 'Lamp'}], children: [{name: 'Arm'}]}");

  template <class T> Ref<T> Read(std::string_view text, std::string name = {}) {
    DataReader reader("test");
    // Any asset name in the text is looked up among the fixture's clips, whatever type is wanted.
    // An unknown name throws from at().
    reader.findAsset = [this](std::string_view path, const Type&) { return Any(clips.at(std::string(path))); };
    Ref<T> made = reader.Create<T>(Json::Parse(text, Json::Mode::Lenient));
    // The reader collects its problems; without this call a faulty text would go unnoticed.
    reader.ThrowProblems();
    made->SetName(std::move(name));
    return made;
  }
  // Of one second, in which the light goes from one value to another.
  Ref<AnimationClip> Clip(std::string name, float from, float to, bool isLooping = false) {
    Ref<AnimationClip> clip = MakeRef<AnimationClip>();
    clip->SetName(name);
    clip->isLooping = isLooping;
    clip->curves = {{.component = "Lamp", .member = "brightness", .curves = {AnimationCurve::Linear(0, from, 1, to)}}};
    return clips[name] = clip;
  }
  // Frames of 0.1 add up inexactly in floats. Rounding to hundredths lets tests compare with
  // EXPECT_EQ.
  float Light() const { return std::round(body->GetComponent<Lamp>()->brightness * 100) / 100; }

  std::map<std::string, Ref<AnimationClip>> clips;
};

TEST_F(ClipTest, AnimatesWhatStandsBelow) {
  const auto clip = Read<AnimationClip>(R"({$type: 'AnimationClip', curves: [
    {path: 'Arm', member: 'localEulerAngles.z', curves: [{keys: [[0, 0, 90], [1, 90, 90]]}]},
    {member: 'localPosition', curves: [{keys: [[0, 0, 1], [1, 1, 1]]}, {keys: [[0, 5]]}, {}]},
    {path: 'Arm', component: 'GameObject', member: 'active', curves: [{keys: [[0, 1, 0, 'Infinity'], [1, 0]]}]},
    {path: 'Leg', member: 'localPosition.x', curves: [{}]}]})",
                                        "wave");
  const Ptr<Animation> animation = body->AddComponent<Animation>();
  animation->AddClip(clip, "wave");
  EXPECT_TRUE(animation->Play("wave"));
  // Half a second in: the angle has a slope of 90 and reaches 45, x reaches 0.5, y has one key and
  // stays 5, and the empty z curve gives 0. The curve for 'Leg', a child that doesn't exist,
  // doesn't hinder the others.
  bench.Step(5);
  const Ptr<Transform> arm = body->transform().Find("Arm");
  EXPECT_NEAR(arm->localEulerAngles().z, 45, 0.01f);
  EXPECT_EQ(body->transform().localPosition(), Vector3(0.5f, 5, 0));
  EXPECT_TRUE(arm->gameObject().activeSelf());
  // Now at 1.1 seconds, past the end. The infinite slope held `active` at 1 until the last key,
  // whose 0 must still be applied before the clip stops.
  bench.Step(6);
  EXPECT_FALSE(arm->gameObject().activeSelf());
  EXPECT_FALSE(animation->isPlaying());
}

TEST_F(ClipTest, SaysWhichMemberIsMissing) {
  const Ref<AnimationClip> clip = Clip("bad", 0, 1);
  clip->curves[0].member = "bright";
  const Ptr<Animation> animation = body->AddComponent<Animation>();
  animation->AddClip(clip, "bad");
  animation->Play("bad");
  bench.Step(3);
  // Three frames were played, but the problem is reported once.
  EXPECT_EQ(bench.TakeErrors(), ":Lamp.bright of /Body has 0 numbers that can be animated, but 1 curves\n");
}

TEST_F(ClipTest, OldAnimationsPlayOneClipAfterTheOther) {
  const Ptr<Animation> animation = body->AddComponent<Animation>();
  animation->AddClip(Clip("up", 0, 1), "up");
  animation->AddClip(Clip("far", 10, 20, true), "far");
  EXPECT_FALSE(animation->Play("down"));
  animation->Play("up");
  bench.Step(2);
  EXPECT_EQ(Light(), 0.2f);
  animation->Play("far");
  EXPECT_FALSE(animation->GetState("up")->enabled);
  // 1.2 seconds into a looping clip of one second is 0.2 of the second round: 10 + 0.2 * 10 = 12.
  bench.Step(12);
  EXPECT_EQ(Light(), 12);

  // By hand: time stands still, and somebody else writes it.
  const Ref<AnimationState> state = animation->GetState("far");
  state->speed = 0;
  state->SetNormalizedTime(0.5f);
  bench.Step();
  EXPECT_EQ(Light(), 15);
  state->time = 0.7f;
  // Sample applies the time just written, without a frame: 10 + 0.7 * 10 = 17.
  animation->Sample();
  EXPECT_EQ(Light(), 17);
  animation->RemoveClip("far");
  // Stepping after the playing clip was removed must work too.
  bench.Step();
  EXPECT_EQ(animation->clipCount(), 1);
}

TEST_F(ClipTest, SendsEventsOnceARound) {
  const Ref<AnimationClip> clip = Clip("noted", 0, 1, true);
  // 0.55 lies midway between two frames, so rounding can't move the event to a neighbouring one.
  clip->events = {{0, "Note", {}}, {0.55f, "Note", {}}};
  const Ptr<Animation> animation = body->AddComponent<Animation>();
  animation->AddClip(clip, "noted");
  animation->Play("noted");
  const auto notesOf = [&](int frames) {
    bench.Step(frames);
    return bench.TakeNotes();
  };
  EXPECT_EQ(notesOf(1), "Body");
  EXPECT_EQ(notesOf(4), "");
  EXPECT_EQ(notesOf(1), "Body");
  // These ten frames go from 0.6 to 1.6 and pass the event at the start of the second round and
  // the one at 1.55.
  EXPECT_EQ(notesOf(10), "Body Body");
}

TEST_F(ClipTest, AnimatorsFollowTheirTransitions) {
  Clip("closed", 0, 0);
  Clip("opening", 0, 1);
  Clip("open", 5, 5, true);
  const Ptr<Animator> animator = body->AddComponent<Animator>();
  animator->SetController(Read<AnimatorController>(R"({$type: 'AnimatorController',
    parameters: {open: 'Bool', slam: 'Trigger', force: 'Float'},
    states: [{name: 'Closed', clip: 'closed', transitions: [{to: 'Opening', conditions: [{parameter: 'open'}]}]},
             {name: 'Opening', clip: 'opening', speed: 2, transitions: [{to: 'Open', exitTime: 1}]},
             {name: 'Open', clip: 'open'}],
    anyTransitions: [{to: 'Closed', duration: 0.4, conditions: [
      {parameter: 'slam'}, {parameter: 'force', mode: 'Greater', value: 3}]}]})"));
  const auto stateAfter = [&](int frames) {
    bench.Step(frames);
    return animator->stateName();
  };
  EXPECT_EQ(stateAfter(20), "Closed");
  // Normalized time goes on counting after the end, even though this clip doesn't loop.
  EXPECT_NEAR(animator->normalizedTime(), 2, 1e-4f);
  animator->SetBool("open", true);
  animator->SetBool("missing", true);
  EXPECT_EQ(stateAfter(1), "Opening");
  EXPECT_EQ(stateAfter(2), "Opening");
  // The frame that changes the state doesn't move the new one. Two frames at double speed make 0.4
  // seconds.
  EXPECT_EQ(Light(), 0.4f);
  // Four more frames take the state to 1.2, beyond the exit time of 1, which is all this
  // transition waits for.
  EXPECT_EQ(stateAfter(4), "Open");
  EXPECT_EQ(Light(), 5);

  // Otherwise Closed would lead straight on to Opening again.
  animator->SetBool("open", false);
  animator->SetTrigger("slam");
  // The trigger alone isn't enough, as all conditions must hold. It stays set until a transition
  // uses it up, which happens once force exceeds 3.
  EXPECT_EQ(stateAfter(2), "Open");
  animator->SetFloat("force", 4);
  // During the blend the name is still that of the state being left.
  EXPECT_EQ(stateAfter(1), "Open");
  EXPECT_FALSE(animator->GetBool("slam"));
  EXPECT_TRUE(animator->isInTransition());
  // Two frames are 0.2 of the blend's 0.4 seconds.
  bench.Step(2);
  EXPECT_EQ(Light(), 2.5f);  // half of each
  EXPECT_EQ(stateAfter(3), "Closed");
  EXPECT_EQ(Light(), 0);
}

TEST_F(ClipTest, AnimatorsAreDrivenByHand) {
  Clip("a", 0, 1);
  Clip("b", 10, 20);
  const Ptr<Animator> animator = body->AddComponent<Animator>();
  animator->SetController(
      Read<AnimatorController>("{$type: 'AnimatorController', states: [{name: 'A', clip: 'a'}, {name: 'B', clip: 'b'}]}"));
  animator->SetEnabled(false);
  bench.Step(3);
  EXPECT_EQ(animator->stateName(), "");
  animator->Play("B", 0.5f);
  // An unknown state is ignored and B remains chosen. Advance(0) then applies its pose without
  // moving time: halfway from 10 to 20.
  animator->Play("C");
  animator->Advance(0);
  EXPECT_EQ(Light(), 15);
  EXPECT_EQ(animator->stateLength(), 1);
  animator->Advance(0.1f);
  EXPECT_EQ(Light(), 16);
  FrameTime::timeScale = 0;
  animator->SetEnabled(true);
  bench.Step();
  EXPECT_EQ(Light(), 16);
  // With the time scale at 0 the frame before moved nothing; now the animator takes unscaled time
  // and gains a tenth.
  animator->ignoresTimeScale = true;
  bench.Step();
  EXPECT_EQ(Light(), 17);
}

}  // namespace
}  // namespace zarn
