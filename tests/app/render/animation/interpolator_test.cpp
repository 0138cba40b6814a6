/*
 * Plays interpolators against real targets on a hand-driven clock and checks what they write, what
 * they put back and when their callbacks come. Settings objects made by Make are given to an
 * InterpolatorSet or a runner together with a target, Advance moves the tweens, and the bench
 * collects notes from callbacks and reported errors until a test takes them. Runs on the same
 * property of one target share a reference counter, found by the target's instance id, so the
 * order in which runs begin and end decides which value is restored.
 */
#include "app/render/animation/comparer.h"
#include "app/render/animation/interpolator_cleaner.h"
#include "app/render/animation/interpolator_context.h"
#include "app/render/animation/interpolator_set.h"
#include "app/render/animation/material_interpolators.h"
#include "app/render/animation/object_interpolators.h"
#include "app/render/animation/text_interpolators.h"
#include "app/render/animation/volume_interpolators.h"
#include "engine/bench.h"
#include "engine/gfx/camera.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/graphics/mesh_text.h"
#include "probes.h"

namespace zarn::Moxa::VFXInterpolator {
namespace {

// Value equals time on this curve, so halfway through a run the expected value is simply the
// middle of start and end.
const AnimationCurve straight = AnimationCurve::Linear(0, 0, 1, 1);
constexpr float near = 1e-4f;

using Interpolators = List<Ref<InterpolatorBase>>;

// The easing is set to the straight curve here, as the default one would not give the halfway
// values that the tests count on.
template <class Kind, class V> Ref<Kind> Make(V start, V end, bool restores = false, float duration = 1) {
  Ref<Kind> made = MakeRef<Kind>();
  made->startValue = start;
  made->endValue = end;
  made->duration = duration;
  made->restore = restores;
  made->SetEaseType(InterpolatorEaseType::Curve);
  made->SetCurve(straight);
  return made;
}

class InterpolatorTest : public testing::Test {
 protected:
  // Declared before the object, so it is made first and destroyed last.
  Bench bench;
  const Ptr<GameObject> object = GameObject::Create("Target");

  static void Advance(float seconds) { Tweens::AdvanceManual(seconds, seconds); }
  // Keeps only the pointer, so the text has to outlive the delegate; the literals passed here do.
  static Delegate<void()> Note(const char* text) {
    return [text] { Bench::Note(text); };
  }
};

// The second run begins at 0.5, when the first has already changed the red. It finds (0, 0.5,
// 0.5), yet red is what must come back at 1.5, so the old colour has to be kept by the shared
// counter and not by the run that ends last.
TEST_F(InterpolatorTest, RestoresWhatStoodBeforeTheFirstOfTwoRuns) {
  const Ref<Material> material = MakeRef<Material>("Sprite");
  material->SetColor(Color(1, 0, 0));
  const auto tint = [] {
    auto made = Make<MaterialColorInterpolator>(Color(0, 1, 0), Color(0, 0, 1), true);
    made->propName = "_Color";
    return made;
  };
  InterpolatorSet first(material, {tint()}, nullptr, true);
  Advance(0.5f);
  EXPECT_EQ(material->color(), Color(0, 0.5f, 0.5f));
  InterpolatorSet second(material, {tint()}, nullptr, true);
  // The pointer is read again after both runs are over, so the entry must stay where it is when
  // its count falls to 0.
  const auto* counter = MaterialColorInterpolator::TryGetReferenceCounter(material->InstanceId(), "_Color");
  ASSERT_NE(counter, nullptr);
  EXPECT_EQ(counter->counter, 2);
  Advance(0.5f);
  // At 1.0 the first run is over, but the count is still 1, so nothing is restored yet and the
  // second run, now halfway, decides the colour.
  EXPECT_EQ(first.activeCount(), 0);
  EXPECT_EQ(material->color(), Color(0, 0.5f, 0.5f));  // the second goes on
  Advance(0.5f);
  EXPECT_EQ(material->color(), Color(1, 0, 0));
  EXPECT_EQ(counter->counter, 0);
}

// Positions are offsets from a base. From (5, 2, 0) the offsets 1 to 3 give x = 7 in the middle
// and 8 at the end.
TEST_F(InterpolatorTest, KeepsTheOldValueUnlessSomebodyElseHasWritten) {
  Transform& place = object->transform();
  place.SetLocalPosition({5, 2, 0});
  const auto move = [&](bool restores) {
    InterpolatorSet set(&place, {Make<TransformPositionInterpolator>(Vector3(1, 0, 0), Vector3(3, 0, 0), restores)}, nullptr,
                        true);
    Advance(0.5f);
    const Vector3 middle = place.localPosition();
    Advance(0.5f);
    return middle;
  };
  EXPECT_EQ(move(false), Vector3(7, 2, 0));
  EXPECT_EQ(place.localPosition(), Vector3(8, 2, 0));
  // The place still stands at 8, just where the last run left it, so the base remains 5: the
  // middle is 7 again, not 10, and the restore goes back to 5.
  EXPECT_EQ(move(true), Vector3(7, 2, 0));
  EXPECT_EQ(place.localPosition(), Vector3(5, 2, 0));
  // This differs from the 5 that the last run left, so it counts as a new base: 0 + 2 gives 2.
  place.SetLocalPosition({0, 0, 0});
  EXPECT_EQ(move(true), Vector3(2, 0, 0));
}

TEST_F(InterpolatorTest, TurnsAndScalesAreRelative) {
  Transform& place = object->transform();
  place.SetLocalEulerAngles({0, 0, 350});
  place.SetLocalScale({2, 3, 1});
  // 350 and 20 make 370, which reads back as 10.
  const auto turn = Make<TransformRotationInterpolator>(Vector3(), Vector3(0, 0, 20));
  const auto grow = Make<TransformScaleInterpolator>(Vector3(), Vector3(2, 2, 2));
  // The run starts from the scale it finds, so the start value of zero is ignored and the first
  // tiny step must still show 2 and not 0. The end value is a factor: (2, 3, 1) times 2 gives (4,
  // 6, 2).
  grow->SetFromSource(true);
  InterpolatorSet set(&place, {turn, grow}, nullptr, true);
  Advance(1e-6f);
  EXPECT_NEAR(place.localScale().x, 2, near);
  Advance(1);
  EXPECT_NEAR(place.localEulerAngles().z, 10, 0.01f);
  EXPECT_EQ(place.localScale(), Vector3(4, 6, 2));
}

TEST_F(InterpolatorTest, ChannelsMoveApart) {
  const Ref<Material> material = MakeRef<Material>("Sprite");
  // The nines would show at once if a channel that is switched off were written.
  const auto fade = Make<MaterialColorInterpolator>(Color(0, 0, 0, 0), Color(9, 9, 9, 1));
  fade->propName = "_Color";
  fade->splitterMode = true;
  // In splitter mode the channels decide: with none of them on, the interpolator counts as
  // disabled.
  EXPECT_FALSE(fade->enabled());
  fade->SetEnabledFields({false, false, false, true});
  EXPECT_TRUE(fade->enabled());
  fade->SetEaseType(
      {InterpolatorEaseType::Const, InterpolatorEaseType::Const, InterpolatorEaseType::Const, InterpolatorEaseType::Curve});
  fade->SetCurve({{}, {}, {}, straight});
  InterpolatorSet set(material, {fade}, nullptr, true);
  // Set after the run has begun, so red, green and blue must be left as they are at the time of
  // the write, not put back to what they were at the start. Only alpha moves, to 0.5.
  material->SetColor(Color(0.1f, 0.2f, 0.3f));
  Advance(0.5f);
  EXPECT_EQ(material->color(), Color(0.1f, 0.2f, 0.3f, 0.5f));
}

TEST_F(InterpolatorTest, TimesAndEases) {
  const Ptr<Camera> camera = object->AddComponent<Camera>();
  struct Case {
    const char* text;
    std::vector<float> values;  // after each half second
  };
  // The case's text comes after this one, so an easeType given there is the second in the object
  // and replaces 'Curve'; the 'Const' case relies on it and jumps straight to 20.
  const auto curve = std::string("startValue: 10, endValue: 20, easeType: 'Curve', curve: {keys: [[0, 0, 1], [1, 1, 1]]}, ");
  // The run goes from 10 to 20. A delay of 0.5 shows 10 at first, then 15 and 20. Two Yoyo loops
  // climb to 20 and end back at 10. With absoluteCurve the curve is read in seconds, so it reaches
  // 20 after 1 of the 2 seconds. A duration of 0 leaves the start value. With fromSource the way
  // is from 60 to 20, hence 40 in the middle.
  for (const auto& [text, values] : std::initializer_list<Case>{
           {"duration: 1", {15, 20, 20}},
           {"duration: 1, delay: 0.5", {10, 15, 20}},
           {"duration: 1, loops: 2, loopType: 'Yoyo'", {15, 20, 15, 10, 10}},
           {"duration: 2, absoluteCurve: true", {15, 20, 20}},  // the curve ends before the time does
           {"duration: 0", {10, 10}},
           {"duration: 1, easeType: 'Const'", {20, 20}},
           {"duration: 1, fromSource: true", {40, 20}},
       }) {
    // The fromSource case takes this as its start.
    camera->fieldOfView = 60;
    DataReader reader("test");
    const auto zoom = reader.Create<CameraFovInterpolator>(Json::Parse("{" + curve + text + "}", Json::Mode::Lenient));
    reader.ThrowProblems();
    InterpolatorCleaner::ResetAll();
    InterpolatorSet set(camera, {zoom}, nullptr, true);
    std::vector<float> seen;
    for (size_t i = 0; i < values.size(); ++i) {
      Advance(0.5f);
      // Rounded to hundredths, so that the lists can be compared exactly.
      seen.push_back(std::round(camera->fieldOfView * 100) / 100);
    }
    EXPECT_EQ(seen, values) << text;
    set.Stop();
    camera->fieldOfView = 0;  // somebody else has written
  }
}

TEST_F(InterpolatorTest, CallbacksMayBeginAnotherRun) {
  const Ptr<Camera> camera = object->AddComponent<Camera>();
  // The empty entry in the middle is skipped: two runs are active, not three.
  const Interpolators two{Make<CameraFovInterpolator>(1.0f, 2.0f), nullptr, Make<CameraFovInterpolator>(1.0f, 2.0f)};
  InterpolatorSet set;
  int runs = 0;
  // Restarts from within the end of a run, so the set must have finished its own bookkeeping
  // before it calls back. Otherwise the new run would be cleared away together with the old one.
  set.Init(camera, two, [&] {
    if (++runs < 3) set.Restart();
  });
  EXPECT_TRUE(set.Restart());
  EXPECT_EQ(set.activeCount(), 2);
  set.Stop();
  EXPECT_EQ(runs, 1);
  EXPECT_EQ(set.activeCount(), 2);  // it plays again
  // The run begun by the callback ends here, which makes runs 2 and begins another.
  Advance(1);
  EXPECT_EQ(runs, 2);
  // What comes now takes the place of what the callback has begun.
  EXPECT_TRUE(set.Restart(Note("end")));
  // Restart has ended that run with the old callback, whose third call begins nothing more. Only
  // the new callback is left for the next end.
  EXPECT_EQ(runs, 3);
  Advance(1);
  EXPECT_EQ(bench.TakeNotes(), "end");
  EXPECT_EQ(set.activeCount(), 0);

  // The same for a single runner: Stop makes runs 4 and plays again, the first second makes it 5
  // and plays again, the next makes it 6 and leaves it at rest.
  InterpolatorRunner runner(camera, two[0]);
  runner.OnComplete = [&] {
    if (++runs < 6) runner.Restart();
  };
  EXPECT_TRUE(runner.Restart());
  runner.Stop();
  EXPECT_EQ(runs, 4);
  Advance(1);
  Advance(1);
  EXPECT_EQ(runs, 6);
}

TEST_F(InterpolatorTest, EndsOnceWhenItIsStopped) {
  CanvasGroup& group = *object->AddComponent<CanvasGroup>();
  group.SetAlpha(0.8f);
  InterpolatorRunner runner(&group, Make<CanvasGroupAlphaInterpolator>(0.0f, 1.0f, true));
  // Stops twice in a row, yet the note must come once. Mute doesn't hold back the note; it only
  // keeps the old alpha from being restored, so 0.5 stays instead of 0.8.
  const auto stopAfter = [&](bool mute) {
    runner.Restart(Note("end"));
    Advance(0.5f);
    EXPECT_NEAR(group.alpha(), 0.5f, near);
    runner.Mute = mute;
    runner.Stop();
    runner.Stop();
    EXPECT_EQ(bench.TakeNotes(), "end");
    runner.Mute = false;
  };
  stopAfter(false);
  EXPECT_NEAR(group.alpha(), 0.8f, near);
  stopAfter(true);
  EXPECT_NEAR(group.alpha(), 0.5f, near);
}

TEST_F(InterpolatorTest, TimeCanBeHeldAndScaled) {
  const Ptr<Camera> camera = object->AddComponent<Camera>();
  InterpolatorSet set(camera, {Make<CameraFovInterpolator>(0.0f, 10.0f)}, nullptr, true);
  // At half speed 0.4 seconds count as 0.2 of the run, so the value is 2.
  set.SetTimeScale(0.5f);
  Advance(0.4f);
  EXPECT_NEAR(camera->fieldOfView, 2, near);
  set.Pause(true);
  Advance(1);
  EXPECT_NEAR(camera->fieldOfView, 2, near);
  // The position is in the run's own time and isn't scaled: 0.7 gives 7. With true the paused set
  // goes on, and 0.2 more seconds at half speed add 1.
  set.Goto(0.7f, true);
  EXPECT_NEAR(camera->fieldOfView, 7, near);
  Advance(0.2f);
  EXPECT_NEAR(camera->fieldOfView, 8, near);
}

TEST_F(InterpolatorTest, TargetsMayDieMeanwhile) {
  const auto makeTarget = [] { return GameObject::Create("Short")->AddComponent<Camera>(); };
  const Interpolators zoom{Make<CameraFovInterpolator>(0.0f, 10.0f, true)};
  Ptr<Camera> camera = makeTarget();
  // Taken while the camera lives, since the counter is looked up by it after the camera's death.
  const int32_t id = camera->InstanceId();
  InterpolatorSet set(camera, zoom, Note("end"), true);
  Advance(0.5f);
  NamedObject::DestroyImmediate(&camera->gameObject());
  Advance(0.1f);
  EXPECT_EQ(bench.TakeErrors(), "[VFX Interpolator] target became null\n");
  // Without a living target there is nothing to play, and Restart says so by its result.
  EXPECT_FALSE(set.Restart());

  // A new target: the old run doesn't reach it.
  camera = makeTarget();
  camera->fieldOfView = 60;
  set.Init(camera, zoom, nullptr, false);
  // The callback of the run that lost its target has been called once by now, although that run
  // never reached its end.
  EXPECT_EQ(bench.TakeNotes(), "end");
  Advance(1);
  EXPECT_EQ(camera->fieldOfView, 60);
  // A counter isn't removed with its target; it stays until the map is cleared.
  EXPECT_NE(CameraFovInterpolator::TryGetReferenceCounter(id), nullptr);
  InterpolatorCleaner::ClearReferenceCounterMap();
  EXPECT_EQ(CameraFovInterpolator::TryGetReferenceCounter(id), nullptr);

  // What would never end by itself ends with its target.
  zoom[0]->loops = -1;
  set.Init(camera, zoom, Note("end"), true);
  NamedObject::DestroyImmediate(&camera->gameObject());
  // Two steps, to show that the note and the error come once and not at each step.
  Advance(0.1f);
  Advance(0.1f);
  EXPECT_EQ(bench.TakeNotes(), "end");
  EXPECT_EQ(bench.TakeErrors(), "[VFX Interpolator] target became null\n");
}

TEST_F(InterpolatorTest, EndsWithWhoPlaysIt) {
  const Ptr<Camera> camera = object->AddComponent<Camera>();
  camera->fieldOfView = 60;
  {
    InterpolatorSet set(camera, {Make<CameraFovInterpolator>(0.0f, 10.0f, true)}, Note("end"), true);
    Advance(0.5f);
  }
  // The set's destructor ended the run and put back the old value.
  EXPECT_EQ(camera->fieldOfView, 60);
  // The game begins anew: nothing counts on.
  InterpolatorSet set(camera, {Make<CameraFovInterpolator>(0.0f, 10.0f, true)}, Note("end"), true);
  Advance(0.5f);
  // The set still exists here, so it must learn from its tweens that they were killed, restore 60
  // and give its count back.
  Tweens::KillAll();
  EXPECT_EQ(set.activeCount(), 0);
  EXPECT_EQ(camera->fieldOfView, 60);
  EXPECT_EQ(CameraFovInterpolator::TryGetReferenceCounter(camera->InstanceId())->counter, 0);
  // Covers both halves of the test: neither the destructor nor KillAll calls the callback.
  EXPECT_EQ(bench.TakeNotes(), "");
}

// Fields are looked up in base classes too. Names that aren't fields, such as Height and nothing,
// are passed over without an error, as the first errors taken below are about count alone.
TEST_F(InterpolatorTest, FieldsAreFoundByName) {
  const Ref<AnimatedProbe> probe = MakeRef<AnimatedProbe>();
  const auto field = [](const char* name) {
    auto made = Make<ReflectionFloatInterpolator>(0.0f, 10.0f, true);
    made->fieldName = name;
    return made;
  };
  probe->speed = 1;
  probe->inherited = 2;
  InterpolatorSet set(probe, {field("speed"), field("inherited"), field("Height"), field("nothing")}, nullptr, true);
  Advance(0.5f);
  EXPECT_NEAR(probe->speed, 5, near);
  EXPECT_NEAR(probe->inherited, 5, near);
  EXPECT_EQ(probe->Height(), 0);  // a property
  set.Stop();
  EXPECT_EQ(probe->speed, 1);
  EXPECT_EQ(probe->inherited, 2);

  // A field of another type is named once, and the run ends like others.
  set.Init(probe, {field("count")}, Note("end"), true);
  // Two steps would write twice, but the wrong type is reported once.
  Advance(0.5f);
  Advance(0.5f);
  EXPECT_EQ(bench.TakeErrors(), "[VFX Interpolator] AnimatedProbe.count is int, not float\n");
  EXPECT_EQ(bench.TakeNotes(), "end");
  EXPECT_EQ(probe->count, 3);
}

TEST_F(InterpolatorTest, VolumesKeepTheirBounds) {
  // The bounds are 0 to 1 and the value starts at 0.5. On the way to 2 it is 0.5 + 1.5 * 0.2 = 0.8
  // after 0.2 seconds, would be 1.55 after 0.7 and is held at 1, and goes back to 0.5 at the end.
  const Ref<VolumeProbe> volume = MakeRef<VolumeProbe>();
  const auto bloom = Make<VolumeComponentClampedFloatParameterInterpolator>(0.0f, 2.0f, true);
  bloom->fieldName = "intensity";
  bloom->fromSource = true;
  // Made without Make, so it keeps its default easing, which shows the end value from the start.
  const auto tint = MakeRef<VolumeComponentColorParameterInterpolator>();
  tint->fieldName = "tint";
  tint->endValue = Color(0, 0, 1);
  tint->duration = 1;
  InterpolatorSet set(volume, {bloom, tint}, nullptr, true);
  Advance(0.2f);
  EXPECT_NEAR(volume->intensity.value(), 0.8f, near);
  EXPECT_EQ(volume->tint.value, Color(0, 0, 1));
  Advance(0.5f);
  EXPECT_EQ(volume->intensity.value(), 1);
  Advance(0.5f);
  EXPECT_EQ(volume->intensity.value(), 0.5f);
}

// Both interpolators animate a float of the same text. With one counter for the two, the dilate
// could get the font size back instead of its own 0.1.
TEST_F(InterpolatorTest, TextsHaveACounterForEachProperty) {
  const Ptr<MeshText> text = object->AddComponent<MeshText>();
  text->SetFontSize(20);
  text->SetUnderlayDilate(0.1f);
  const auto dilate = Make<RunetextUnderlayDilateInterpolator>(0.0f, 0.5f, true);
  dilate->fromSource = true;
  InterpolatorSet set(text, {Make<RunetextFontSizeInterpolator>(10.0f, 30.0f, true), dilate}, nullptr, true);
  Advance(0.5f);
  EXPECT_NEAR(text->fontSize(), 20, near);
  EXPECT_NEAR(text->underlayDilate(), 0.3f, near);
  Advance(0.5f);
  EXPECT_NEAR(text->fontSize(), 20, near);
  EXPECT_NEAR(text->underlayDilate(), 0.1f, near);
}

TEST_F(InterpolatorTest, TexturesSwitchWithTheSignOfTheirCurve) {
  const Ref<Material> material = MakeRef<Material>("Sprite");
  const Ref<Texture> before = material->mainTexture(), a = MakeRef<Texture2D>(1, 1), b = MakeRef<Texture2D>(1, 1);
  const auto blink = Make<MaterialTextureInterpolator>(a, b, true);
  blink->propName = "_MainTex";
  // A straight line from -1 to 1 that crosses zero at 0.5: it is -0.2 at 0.4, which shows the
  // start texture, and 0.2 at 0.6, which shows the end texture.
  blink->curve = AnimationCurve({{0, -1, 2, 2}, {1, 1, 2, 2}});
  InterpolatorSet set(material, {blink}, nullptr, true);
  Advance(0.4f);
  EXPECT_EQ(material->mainTexture(), a);
  Advance(0.2f);
  EXPECT_EQ(material->mainTexture(), b);
  set.Stop();
  EXPECT_EQ(material->mainTexture(), before);
}

TEST_F(InterpolatorTest, KeywordsStayOnUntilTheLastUserEnds) {
  const Ref<Material> material = MakeRef<Material>("Sprite");
  material->EnableKeyword("B");
  const auto glow = Make<MaterialFloatInterpolator>(0.0f, 1.0f);
  glow->propName = "_Glow";
  // A is switched on while the run lasts and B off, whatever they were before.
  glow->toggles = {{"A", true}, {"B", false}};
  InterpolatorSet first(material, {glow}, nullptr, true), second(material, {glow}, nullptr, true);
  EXPECT_TRUE(material->IsKeywordEnabled("A"));
  EXPECT_FALSE(material->IsKeywordEnabled("B"));
  first.Stop();
  EXPECT_TRUE(material->IsKeywordEnabled("A"));
  second.Stop();
  EXPECT_FALSE(material->IsKeywordEnabled("A"));

  const VariantKey key(material->InstanceId(), glow->toggles);
  EXPECT_EQ(key.ToString(), "√ A\nx B");
  // Both users have ended, so there is no count left to lower, and this throws instead of going
  // below zero.
  EXPECT_THROW(MaterialInterpolatorExtensions::DisableKeywordRefCount(*material, key), InvalidOperationError);
  first.Restart();
  // Takes the count away from under a running set. The stop then meets an error, which must be
  // reported and not keep the set active.
  InterpolatorCleaner::ResetAll();
  first.Stop();  // it ends all the same
  EXPECT_EQ(first.activeCount(), 0);
  EXPECT_NE(bench.TakeErrors(), "");
}

TEST_F(InterpolatorTest, SeveralSetsEndAsOne) {
  const Ptr<Camera> camera = object->AddComponent<Camera>();
  const Interpolators zoom{Make<CameraFovInterpolator>(0.0f, 10.0f)};
  const Interpolators move{Make<TransformPositionInterpolator>(Vector3(), Vector3(1, 0, 0), false, 2)};
  // A clone, so that switching it off leaves zoom as it is.
  const Interpolators off{zoom[0]->Clone()};
  off[0]->m_enabled = false;
  const Ptr<Transform> place = &object->transform();
  DualInterpolator dual;
  // The zoom takes 1 second and the move 2, so the shared callback must wait for the longer one.
  dual.Play(camera, zoom, place, move, Note("both"));
  Advance(1);
  EXPECT_EQ(bench.TakeNotes(), "");
  Advance(1);
  EXPECT_EQ(bench.TakeNotes(), "both");
  // An empty list counts as ended at once, so the zoom alone decides.
  dual.Play(camera, zoom, place, {}, Note("one"));
  Advance(1);
  EXPECT_EQ(bench.TakeNotes(), "one");
  // A list with nothing enabled is another matter than an empty one: the callback doesn't come,
  // not even when the move is over or when the next Play takes its place.
  dual.Play(camera, off, place, move, Note("never"));
  Advance(2);
  EXPECT_EQ(bench.TakeNotes(), "");
  dual.Play(camera, zoom, place, move, Note("again"));
  dual.Stop();
  EXPECT_EQ(bench.TakeNotes(), "again");
}

// A difference of 0.0000005 near 1 passes and 0.00001 doesn't. For colours one channel that
// differs is enough.
TEST(Comparer, AllowsForRounding) {
  EXPECT_TRUE(Comparer::Approximately(1.0f, 1.0000005f));
  EXPECT_FALSE(Comparer::Approximately(1.0f, 1.00001f));
  EXPECT_TRUE(Comparer::Approximately(0.0f, 0.0f));
  EXPECT_FALSE(Comparer::Approximately(Color(1, 1, 1, 1), Color(1, 1, 1, 0.9f)));
}

TEST(InterpolatorDurations, CountDelayAndCycles) {
  CameraFovInterpolator settings;
  settings.duration = 2;
  settings.delay = 1;
  // The delay counts once and the duration once for each loop: 1 + 3 * 2 = 7. Zero loops count as
  // one, and endless loops give 0.
  for (const auto& [loops, whole] : {std::pair(-1, 0), {0, 3}, {1, 3}, {3, 7}}) {
    settings.loops = loops;
    EXPECT_EQ(settings.GetDuration(), static_cast<float>(whole)) << loops;
  }
}

}  // namespace
}  // namespace zarn::Moxa::VFXInterpolator
