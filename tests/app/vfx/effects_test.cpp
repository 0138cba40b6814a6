/*
 * Checks how effects are played, stopped, reused, tinted, chosen by level and limited. The tests
 * add templates to an EffectWorld, play them through its manager, step the world and then look at
 * notes, group lists or material colours. Taking the notes also empties them, so each expectation
 * sees just what came after the last one. Times are counted in fixed steps, and the tint tests
 * advance the tweens by hand as well.
 */
#include "app/vfx/effects.h"

#include "app/render/animation/material_interpolators.h"
#include "app/vfx/vfx_effect_player.h"
#include "config/table_files.h"
#include "engine/anim/clip/animation.h"
#include "engine/anim/particles/particle_system.h"
#include "engine/anim/tween/tweens.h"

namespace zarn::Moxa::VFX {
namespace {

constexpr float near = 1e-3f;
constexpr int second = 50;  // fixed steps

class EffectTest : public testing::Test {
 protected:
  EffectTest() { world.Add("spark", sparkText); }

  // Lasts one second. "b" plays at its end.
  static constexpr const char* sparkText = R"({name: "Spark", components: [
    {$type: "VFXEffectHub", m_isRoot: true, m_duration: 1, m_phaseEndTime: 0.5, m_vfxEffects: ["@Begin", "@End"]}
  ], children: [
    {name: "Begin", components: [{$type: "NotingElement", label: "a"}]},
    {name: "End", components: [{$type: "NotingElement", label: "b", Phase: "OnlyEnd", length: 0.5}]}
  ]})";

  EffectWorld world;
};

TEST_F(EffectTest, LastUntilTheirTimeIsOver) {
  const auto hub = world.Play("spark", nullptr, false, 2);
  EXPECT_EQ(Bench::TakeNotes(), "a+");
  // The duration of 1 and the end phase of 0.5 add up to 1.5. This is the effect's own time, so
  // the time scale of 2 doesn't change it.
  EXPECT_NEAR(hub->LifeTime(), 1.5f, near);
  // 50 * 3 / 4 - 2 gives 35 steps, or 0.7 seconds, which at double speed is 1.4 of the 1.5. Four
  // more steps make it 1.56, and the effect is over.
  world.Step(second * 3 / 4 - 2);
  EXPECT_TRUE(hub->gameObject().activeSelf());
  world.Step(4);
  EXPECT_FALSE(hub->gameObject().activeSelf());
  EXPECT_EQ(world.Group("spark").GetInactiveList().Count(), 1);
  // The finished instance waits in the inactive list, and the next play takes it from there
  // instead of making another.
  EXPECT_EQ(world.Play("spark"), hub);
}

TEST_F(EffectTest, FadeAfterAGentleStop) {
  const auto hub = world.Play("spark");
  int told = 0;
  hub->OnStopComplete = [&](Ptr<VFXEffectHub>) { ++told; };
  world.Step(5);
  Bench::TakeNotes();
  // Without flags the stop only starts the end phase: "a" stops, "b" begins, and the object stays
  // active for another 0.5 seconds. The 27 steps below are just enough for that. OnStopComplete
  // isn't called on this way out.
  world.manager->StopEffect(hub);
  EXPECT_EQ(Bench::TakeNotes(), "a- b+");
  EXPECT_TRUE(hub->IsDelayDeactivateEnabled());
  world.Step(second / 2 + 2);
  EXPECT_FALSE(hub->gameObject().activeSelf());
  EXPECT_EQ(world.Group("spark").GetActiveList().Count(), 0);
  EXPECT_EQ(told, 0);

  // The first round sets a callback and is told once. The second plays the same instance without
  // setting one, and the count has to stay at 1, so a callback must not survive into the next
  // play.
  for (const bool isAnothers : {false, true}) {
    EXPECT_EQ(world.Play("spark"), hub);
    if (!isAnothers) hub->OnStopComplete = [&](Ptr<VFXEffectHub>) { ++told; };
    Bench::TakeNotes();
    // With both flags the stop skips the end phase: "b" is stopped along with "a" instead of being
    // started, and the callback is called.
    world.manager->StopEffect(hub, true, true);
    EXPECT_EQ(Bench::TakeNotes(), "a- b-");
    EXPECT_EQ(told, 1) << "who plays it next isn't the one to be told";
  }
}

// Whoever is told of the end plays it again at once.
TEST_F(EffectTest, MoveAgainAfterTheyWereStoppedInAPause) {
  world.Add("flag", R"({name: "Flag", components: [
    {$type: "VFXEffectHub", m_isRoot: true, m_alwaysUpdate: false, m_animations: ["@Flag"]}, {$type: "Animation"}
  ]})");
  const auto hub = world.Play("flag");
  // Pausing disables the Animation component itself, so the pause is a state of the instance that
  // could outlast the play.
  hub->Pause(true);
  const Ptr<Animation> animation = hub->GetComponent<Animation>();
  EXPECT_FALSE(animation->enabled());
  // The hub is stopped without being resumed first. As the same instance is handed out again,
  // playing has to enable the animation, or the next user would get a frozen effect.
  world.manager->StopEffect(hub, true);
  EXPECT_EQ(world.Play("flag"), hub);
  EXPECT_TRUE(animation->enabled());
}

TEST_F(EffectTest, AreReplayedFromTheirOwnEnd) {
  const auto hub = world.Play("spark");
  int plays = 1;
  // Called at 1.5, 3 and 4.5 seconds. The first two calls play the effect again, the third finds
  // plays at 3 and returns, which still raises it to 4. The function refers to itself and to plays
  // by reference, so both have to outlive the last call.
  std::function<void(Ptr<VFXEffectHub>)> playAgain = [&](Ptr<VFXEffectHub>) {
    if (plays++ >= 3) return;
    EXPECT_EQ(world.Play("spark"), hub);
    // Has to be set after each Play, because a new play doesn't keep the callback of the one
    // before.
    hub->OnStopComplete = playAgain;
  };
  hub->OnStopComplete = playAgain;
  world.Step(2 * second);
  EXPECT_EQ(plays, 2);
  EXPECT_TRUE(hub->gameObject().activeSelf());
  // Two seconds have passed and the second play began at 1.5, so it has run for 0.5. Its clock
  // starts anew and doesn't go on from the first play.
  EXPECT_NEAR(hub->EffectPlayedTime(), 0.5f, 0.05f);
  // The replay happens while the old play is still being ended. The hub must be listed exactly
  // once afterwards, neither twice nor removed by the rest of that ending.
  EXPECT_EQ(world.Group("spark").GetActiveList(), List<Ptr<VFXEffectHub>>{hub});
  world.Step(3 * second);
  EXPECT_EQ(plays, 4);
  EXPECT_FALSE(hub->gameObject().activeSelf());
}

// Where there are too many, the oldest goes to whoever comes next, though it still fades.
TEST_F(EffectTest, LastAsLongWhenTheyAreTakenFromAnother) {
  const auto hub = world.Play("spark");
  // The fade that begins here would switch the object off after 0.5 seconds, or 25 steps. The new
  // play takes the instance over during that time, and the 48 steps below go well past it, so the
  // old switch-off must have been dropped.
  world.manager->StopEffect(hub);
  world.manager->AcquireEffectGroup("spark")->AutoRecycleOldest();
  EXPECT_EQ(world.Play("spark"), hub);
  world.Step(second - 2);
  EXPECT_TRUE(hub->gameObject().activeSelf());
}

TEST_F(EffectTest, BegunLateCountTheirOwnTime) {
  const auto hub = world.manager->PrepareEffect("spark");
  // The delay runs in the effect's own time. At a time scale of 0.5 it takes a full second, so
  // nothing begins within 48 steps and "a" has begun after 52.
  hub->m_delay = 0.5f;
  world.manager->PlayEffect(hub, EffectPlayParam(), 0.5f);
  // While the effect waits, its elements are put into their stopped state, so nothing of an
  // earlier play shows during the delay.
  EXPECT_EQ(Bench::TakeNotes(), "a- b-");
  world.Step(second - 2);
  EXPECT_EQ(Bench::TakeNotes(), "");
  world.Step(4);
  EXPECT_EQ(Bench::TakeNotes(), "a+");
}

TEST_F(EffectTest, EndWithTheObjectThatTheyAreBoundTo) {
  const auto actor = GameObject::Create("Actor");
  const auto hub = world.Play("spark", &actor->transform(), true);
  EXPECT_EQ(hub->transform().parent(), Ptr<Transform>(&actor->transform()));
  // A bound effect is a child of its target and is destroyed with it. Its group has to forget it,
  // or a dead instance would be handed out later. That is why the inactive list holds only the
  // second one at the end.
  NamedObject::DestroyImmediate(actor);
  EXPECT_FALSE(hub);
  EXPECT_EQ(world.Group("spark").GetActiveList().Count(), 0);
  const auto other = world.Play("spark");
  world.Step(2 * second);
  EXPECT_EQ(world.Group("spark").GetInactiveList(), List<Ptr<VFXEffectHub>>{other});
}

TEST_F(EffectTest, FollowTheSwitchOfTheirPlayer) {
  const auto torch = GameObject::Create("Torch");
  // The object is off while the player is added and set up, so that the player doesn't start
  // before it has a name to play.
  torch->SetActive(false);
  const auto player = torch->AddComponent<VFXEffectPlayer>();
  player->m_param->name = "spark";
  player->m_param->bind = player->m_param->dontStop = true;
  const auto playing = [this] { return world.Group("spark").GetActiveList().Count(); };
  torch->SetActive(true);
  EXPECT_EQ(Bench::TakeNotes(), "a+");
  EXPECT_EQ(player->Effect()->transform().parent(), Ptr<Transform>(&torch->transform()));

  // Disabling the player is a gentle stop with an end phase of 0.5 seconds. One second later
  // nothing is left in the active list.
  player->SetEnabled(false);
  EXPECT_EQ(Bench::TakeNotes(), "a- b+") << "it fades";
  world.Step(second);
  EXPECT_EQ(playing(), 0);

  player->SetEnabled(true);
  // Off and on without a step in between. One second is less than the 1.5 that the effect lasts,
  // so exactly one has to be playing still, and it must be visible in the hierarchy, not just
  // listed.
  torch->SetActive(false);
  torch->SetActive(true);
  world.Step(second);
  EXPECT_EQ(playing(), 1) << "windows are switched off and on within a frame";
  EXPECT_TRUE(player->Effect() && player->Effect()->gameObject().activeInHierarchy());

  // Here the object stays off for two steps, and the effect is gone by then, with no time for a
  // fade.
  torch->SetActive(false);
  world.Step(2);
  EXPECT_EQ(playing(), 0);
  // Without the binding the effect is no child of the torch and isn't destroyed along with it. The
  // player has to end it, and does so within three steps.
  player->m_param->bind = false;
  torch->SetActive(true);
  EXPECT_EQ(playing(), 1);
  NamedObject::Destroy(torch);
  world.Step(3);
  EXPECT_EQ(playing(), 0) << "it ends with its player";
}

TEST_F(EffectTest, StandWhereTheirPlayerStands) {
  const auto torch = GameObject::Create("Torch");
  torch->transform().SetPosition({3, 4, 0});
  const auto player = torch->AddComponent<VFXEffectPlayer>();
  player->m_param->name = "spark";
  player->PlayEffect();
  EXPECT_EQ(player->Effect()->transform().position(), Vector3(3, 4, 0));
  NamedObject::Destroy(torch);
}

TEST_F(EffectTest, NameWhatIsMissingOnce) {
  EXPECT_FALSE(world.Play("nowhere"));
  // The second try fails like the first but adds no error. An empty name fails without any error,
  // and a group without a template is reported when it is appended.
  EXPECT_FALSE(world.Play("nowhere"));
  EXPECT_FALSE(world.Play(""));
  world.manager->AppendGroup({{"gone", nullptr}});
  EXPECT_EQ(world.TakeErrors(), "There is no effect nowhere\neffect gameObject is null. gone\n");
}

// ---- On actors

class TintedActor {
 public:
  // The members are set up before this body runs, so the renderer is already there. Red starts at
  // 1, which the tests read as "untouched". The TestContext is what leads an effect to the tinter
  // of this object.
  TintedActor() {
    object->AddComponent<MeshFilter>()->sharedMesh = MakeRef<Mesh>();
    renderer->SetSharedMaterial(MakeRef<Material>("Sprite"));
    renderer->material()->SetColor(Color{1, 1, 1, 1});
    object->AddComponent<TestContext>();
  }
  float Red() const { return renderer->material()->color().r; }

  // Has to stay above the renderer, whose initialiser uses it.
  const Ptr<GameObject> object = GameObject::Create("Actor");
  const Ptr<MeshRenderer> renderer = object->AddComponent<MeshRenderer>();
};

// The colour starts and ends with the same red, so it holds that value for all of its 5 seconds
// and a test needn't hit an exact moment. The hub lasts 10 seconds, so it doesn't end by itself
// while a test is looking.
std::string Flash(int priority, float red) {
  return R"({name: "Flash", components: [{$type: "VFXEffectHub", m_isRoot: true, m_duration: 10, m_vfxEffects: ["@Tint"]}],
    children: [{name: "Tint", components: [{$type: "MaterialTinterProxy", Priority: )" +
         std::to_string(priority) +
         R"(, MaterialInterpolators: [{$type: "MaterialColorInterpolator", propName: "_Color", duration: 5, restore: true,
         startValue: [)" +
         std::to_string(red) + ", 0, 0, 1], endValue: [" + std::to_string(red) + ", 0, 0, 1]}]}]}]}";
}

class TintTest : public testing::Test {
 protected:
  TintTest() {
    world.Add("weak", Flash(1, 0.25f));
    world.Add("strong", Flash(5, 0.5f));
  }
  // The tweens are advanced after the world, so that they use the frame times of the step just
  // made.
  void Step(int frames = 2) {
    for (int i = 0; i < frames; ++i) {
      world.Step();
      Tweens::AdvanceManual(FrameTime::deltaTime, FrameTime::unscaledDeltaTime);
    }
  }

  EffectWorld world;
  TintedActor actor, other;
};

TEST_F(TintTest, PutsBackWhatItFound) {
  const auto hub = world.Play("weak", &actor.object->transform());
  Step();
  EXPECT_NEAR(actor.Red(), 0.25f, near);
  world.manager->StopEffect(hub, true);
  // There is no step after the stop: the old colour is back as soon as StopEffect returns.
  EXPECT_EQ(actor.Red(), 1);
}

// The oldest instance is taken back while it plays, and goes to another actor.
TEST_F(TintTest, LeavesNothingOnAFormerTarget) {
  const auto hub = world.Play("weak", &actor.object->transform());
  Step();
  // This only offers the instance for reuse. It keeps playing, and the first actor stays tinted
  // until another play takes the instance.
  world.manager->AcquireEffectGroup("weak")->AutoRecycleOldest();
  Step();
  EXPECT_NEAR(actor.Red(), 0.25f, near);
  EXPECT_EQ(world.Play("weak", &other.object->transform()), hub);
  Step();
  // Moving to the second actor has to undo the tint on the first, since nobody stops the effect
  // there.
  EXPECT_EQ(actor.Red(), 1);
  EXPECT_NEAR(other.Red(), 0.25f, near);
}

TEST_F(TintTest, ListensToTheHighestPriority) {
  const auto strong = world.Play("strong", &actor.object->transform());
  Step();
  // This one comes later but has priority 1 against 5, so the red stays at 0.5 and doesn't fall to
  // 0.25.
  const auto weak = world.Play("weak", &actor.object->transform());
  Step();
  EXPECT_NEAR(actor.Red(), 0.5f, near);
  world.manager->StopEffect(weak, true);  // what never drove the actor can't stop who does
  Step();
  EXPECT_NEAR(actor.Red(), 0.5f, near);
  world.manager->StopEffect(strong, true);
  EXPECT_EQ(actor.Red(), 1);
  world.Play("weak", &actor.object->transform());
  Step();
  EXPECT_NEAR(actor.Red(), 0.25f, near) << "who is gone has no say";
}

TEST_F(TintTest, OutlivesItsTarget) {
  const auto hub = world.Play("weak", &actor.object->transform());
  Step();
  // The tinter is destroyed together with the actor while the effect plays on. The stop then finds
  // no target to restore, and the effect must still be playable on another actor.
  NamedObject::DestroyImmediate(actor.object);
  Step();
  world.manager->StopEffect(hub, true);
  world.Play("weak", &other.object->transform());
  Step();
  EXPECT_NEAR(other.Red(), 0.25f, near);
}

TEST_F(TintTest, TrailsThatAreStoppedLeaveNothing) {
  // The pool has to exist before Instance is asked for it, and needs its material and its template
  // before the first copy is made.
  GameObject::Create("Pool")->AddComponent<ActorTrailPool>();
  world.Add(
      "trail",
      R"({name: "Trail", components: [{$type: "VFXEffectHub", m_isRoot: true, m_duration: 10, m_vfxEffects: ["@Proxy"]}],
    children: [{name: "Proxy", components: [{$type: "ActorTrailProxy", m_trailDeltaTime: 0.05, m_bind: true,
      MaterialInterpolators: [{$type: "MaterialFloatInterpolator", propName: "_Fade", duration: 0.5}]}]}]})");
  const auto copies = ActorTrailPool::Instance();
  copies->m_material = MakeRef<Material>("Sprite");
  const auto shape = GameObject::Create("Copy");
  shape->AddComponent<MeshFilter>();
  shape->AddComponent<MeshRenderer>();
  copies->m_template = shape;

  const auto hub = world.Play("trail", &actor.object->transform());
  // Ten steps are 0.2 seconds, enough for several copies at one in 0.05 seconds. Each fades for
  // 0.5 seconds, so none has gone by itself when the effect is stopped.
  Step(10);
  EXPECT_GT(copies->ActiveCount(), 1);
  world.manager->StopEffect(hub, true);
  EXPECT_EQ(copies->ActiveCount(), 0);
  // Only the actor's own renderer is left under it.
  EXPECT_EQ(actor.object->GetComponentsInChildren<MeshRenderer>().size(), 1u);

  world.Play("trail", &actor.object->transform());
  Step(10);
  // The other way to end: the actor goes while its effect still plays, and the copies have to go
  // with it.
  NamedObject::DestroyImmediate(actor.object);
  EXPECT_EQ(copies->ActiveCount(), 0);
}

// ---- Levels and limits

TEST_F(EffectTest, PlayTheMostDetailedLevelThatIsAllowed) {
  world.Add("levels", R"({name: "Levels", components: [
      {$type: "VFXEffectHub", m_isRoot: true, m_lodEffect: true, m_subEffectHubs: ["@Low", "@High", "@Both"]}],
    children: [
      {name: "Low", components: [{$type: "VFXEffectHub", m_lodEffect: true, m_lod: "L0", m_vfxEffects: ["@Low"]},
        {$type: "NotingElement", label: "low"}]},
      {name: "High", components: [{$type: "VFXEffectHub", m_lodEffect: true, m_lod: "L2", m_vfxEffects: ["@High"]},
        {$type: "NotingElement", label: "high"}]},
      {name: "Both", components: [{$type: "VFXEffectHub", m_vfxEffects: ["@Both"]},
        {$type: "NotingElement", label: "both"}]}
    ]})");
  // The highest level that isn't above the wanted one plays: L1 is below L2, so "Low" with L0 is
  // taken, while L3 and Max both allow "High". "Both" isn't a level effect itself and plays each
  // time. With Max, "Low" gets no note at all.
  const std::pair<VFXHubLOD, const char*> cases[] = {
      {VFXHubLOD::L1, "low+ high- both+"}, {VFXHubLOD::L3, "low- high+ both+"}, {VFXHubLOD::Max, "high+ both+"}};
  for (const auto& [wanted, notes] : cases) {
    EffectPlayParam param;
    param.name = "levels";
    Bench::TakeNotes();
    const auto hub = world.manager->PlayEffect(param, 1, 0, wanted);
    EXPECT_EQ(Bench::TakeNotes(), notes);
    world.manager->StopEffect(hub, true);
  }
}

class LimitTest : public TableTest {
 protected:
  LimitTest() {
    // As messages are written: the effect's name, a count of 4, and a time of 1.
    tables->files["EffectLimiterConf"] = Record(std::string("\x0a\x08Hit/Blow\x12\x01\x04\x25\0\0\x80\x3f", 18));
    world.manager->Init();
  }

  EffectWorld world;
};

TEST_F(LimitTest, RefusesMoreAndMore) {
  VFXManager& effects = *world.manager;
  const auto limiter = effects.EffectLimiters.at("hit/blow");
  // Up to the limit of 4 the value stays at 1. The fifth effect brings it to 0.25, and each
  // further one takes off another quarter, so that it goes below zero.
  const float cases[] = {1, 1, 1, 1, 0.25f, 0, -0.25f};  // with one effect more each time
  for (const float probability : cases) {
    effects.AddLimiter("hit/blow");
    EXPECT_EQ(limiter->OverloadProbability(), probability) << limiter->AliveEffect.Count();
  }
  // The name is looked up regardless of case. A name without a limiter of its own is let through.
  EXPECT_FALSE(effects.CheckGroupLimiter("HIT/BLOW"));
  EXPECT_TRUE(effects.CheckGroupLimiter("hit/other"));
  // Seven effects are alive here, and three more make ten. Names without a limiter count towards
  // the total too, and at ten it refuses.
  EXPECT_TRUE(effects.CheckAllLimiterCount());
  for (int i = 0; i < 3; ++i) effects.AddLimiter("hit/other");
  EXPECT_FALSE(effects.CheckAllLimiterCount());

  // An effect counts for one second, so after 51 steps both the group and the total are free
  // again.
  world.Step(second + 1);
  EXPECT_TRUE(effects.CheckAllLimiterCount());
  EXPECT_TRUE(effects.CheckGroupLimiter("hit/blow"));
  effects.ReleaseCache();
  EXPECT_TRUE(effects.EffectLimiters.empty());
}

}  // namespace
}  // namespace zarn::Moxa::VFX
