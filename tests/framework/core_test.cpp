/*
 * Starts and stops managers through SingletonOrganizer, then checks short-term managers and the
 * timed calls and waits of components. The sample managers note "+name" when they have started and
 * "-name" when they stop, and TakeNotes empties the notes, so each check sees what happened since
 * the last one. Time moves just when a test steps the main loop, which makes the frame in which
 * something happens exact. Most tests use templates made in memory; those on Assets load theirs
 * from bundles.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/main_loop.h"
#include "framework/asset/assets.h"
#include "framework/core/async_behaviour.h"
#include "framework/samples.h"

namespace zarn::Moxa::Core {
namespace {

using Asset::Assets;
using testing::HasSubstr;

class Organizer : public testing::Test {
 protected:
  Bench bench;
  std::string log;
  // Has to stand after the log it writes to and before the organizer, whose messages it collects.
  LogSink before = SetLogSink([this](LogLevel, std::string_view tag, std::string_view text) {
    log += std::string(tag) + ": " + std::string(text) + "\n";
  });
  std::vector<Own<GameObject>> templates;
  Ptr<SingletonOrganizer> organizer = GameObject::Create("Organizer")->AddComponent<SingletonOrganizer>();

  ~Organizer() override {
    zarn::Scene::Clear();
    MainLoop::Shutdown();
    // Comes last, so what the scene and the main loop say while they end still goes to this log.
    SetLogSink(before);
  }
  // The vector owns the template and keeps it alive for the test; the organizer gets a plain
  // reference to it.
  Ptr<GameObject> Template(const std::string& component) {
    templates.push_back(Bench::ReadText("{components: [{$type: '" + component + "'}]}"));
    return templates.back();
  }
  // A frame lasts 0.1 seconds, so a wait of 0.25 seconds ends in the third one.
  void Frames(int count) {
    for (int i = 0; i < count; ++i) MainLoop::Step(0.1);
  }
};

// A manager is created only after the one before it has started: while SlowManager takes its
// frames, LastManager does not exist. The template that has just a Transform is reported and
// skipped.
TEST_F(Organizer, StartsInOrderAndStopsInReverse) {
  organizer->m_basements = {Template("FirstManager"), Template("SlowManager"), Template("Transform"),
                            Template("LastManager")};
  const Task<> start = organizer->InitAsync();
  EXPECT_EQ(Bench::TakeNotes(), "+FirstManager");
  EXPECT_TRUE(SlowManager::Instance());
  EXPECT_FALSE(LastManager::Instance());
  Frames(2);
  ASSERT_TRUE(start.IsDone());
  EXPECT_EQ(Bench::TakeNotes(), "+SlowManager +LastManager");
  EXPECT_THAT(log, HasSubstr("has no SingletonBehaviourBase attached"));
  EXPECT_THAT(log, HasSubstr("AssetManager is not available"));
  EXPECT_THAT(log, HasSubstr("SlowManager cost:"));
  EXPECT_THAT(log, HasSubstr("All Singletons Init cost:"));
  // One manager fails here with "no cache". That is logged and does not keep the other from
  // releasing its own.
  organizer->ReleaseCache();
  EXPECT_EQ(Bench::TakeNotes(), "released");
  EXPECT_THAT(log, HasSubstr("Assert: Error: no cache"));
  organizer->UninitSingletons();
  EXPECT_EQ(Bench::TakeNotes(), "-LastManager -SlowManager -FirstManager");
  EXPECT_FALSE(FirstManager::Instance());
  EXPECT_EQ(organizer->transform().childCount(), 0);
  // The returned task is dropped at once, yet the start goes on: three frames later LastManager is
  // up.
  EXPECT_TRUE(organizer->InitAsync().Status() == TaskStatus::Running) << "a second start";
  Frames(3);
  EXPECT_TRUE(LastManager::Instance()->Inited);
}

// The error ends the start in the same call and is kept in the task. Managers after the failing
// one are not created, and the one before it stays up until UninitSingletons.
TEST_F(Organizer, EndsWithAManagerThatFails) {
  organizer->m_basements = {Template("FirstManager"), Template("FailingManager"), Template("LastManager")};
  const Task<> start = organizer->InitAsync();
  EXPECT_TRUE(start.IsFailed());
  EXPECT_THAT(Describe(start.Error()), HasSubstr("broken manager"));
  EXPECT_FALSE(LastManager::Instance());
  organizer->UninitSingletons();
  EXPECT_FALSE(FirstManager::Instance());
}

TEST_F(Organizer, CanBeStoppedWhileAManagerStarts) {
  Ptr<GameObject> slow = Template("SlowManager");
  // Set on the template, so the instance made from it takes three frames to start.
  slow->GetComponent<SlowManager>()->frames = 3;
  organizer->m_basements = {slow, Template("LastManager")};
  const Task<> start = organizer->InitAsync();
  Frames(1);
  organizer->UninitSingletons();
  EXPECT_FALSE(SlowManager::Instance());
  // Long enough for the old start to have finished. It must neither go on to LastManager nor count
  // as done.
  Frames(4);
  EXPECT_TRUE(start.IsCancelled());
  EXPECT_FALSE(LastManager::Instance());
}

TEST_F(Organizer, DoesNotWaitForAManagerThatIsStopped) {
  Ptr<GameObject> endless = Template("SlowManager");
  // So many frames do not pass in a test: the start can end only by being stopped.
  endless->GetComponent<SlowManager>()->frames = INT32_MAX;
  organizer->m_basements = {Template("FirstManager"), endless, Template("LastManager")};
  const Task<> start = organizer->InitAsync();
  Frames(3);
  EXPECT_FALSE(start.IsCompleted());
  organizer->UninitSingletons();
  // No frame passes between the stop and this check, so UninitSingletons itself has to end the
  // task.
  EXPECT_TRUE(start.IsCancelled());
  // SlowManager is stopped although it never noted a start.
  EXPECT_EQ(Bench::TakeNotes(), "+FirstManager -SlowManager -FirstManager");
  organizer->m_basements = {organizer->m_basements[0]};
  EXPECT_TRUE(organizer->InitAsync().IsDone());
  EXPECT_TRUE(FirstManager::Instance()->Inited);
}

TEST_F(Organizer, GoesOnWhenAManagerIsDestroyedWhileItStarts) {
  organizer->m_basements = {Template("SlowManager"), Template("LastManager")};
  const Task<> start = organizer->InitAsync();
  // Destroyed from outside, not through the organizer. This counts as the end of its start, so the
  // next manager gets its turn, and SlowManager leaves neither a "+" nor a "-".
  NamedObject::DestroyImmediate(&SlowManager::Instance()->gameObject());
  Frames(3);
  EXPECT_TRUE(start.IsDone());
  EXPECT_TRUE(LastManager::Instance()->Inited);
  organizer->UninitSingletons();
  EXPECT_EQ(Bench::TakeNotes(), "+LastManager -LastManager");
}

// Unlike the managers in m_basements, one from a bundle that is missing or fails is logged with
// its path, and the next one is still started. One with stopsOthers set ends the row: after
// "final" fails, "good" is not started, though the task itself is done.
TEST_F(Assets, StartTheManagersThatLieInBundles) {
  Write("bad", "Template", R"({"components": [{"$type": "FailingManager"}]})");
  Write("good", "Template", R"({"components": [{"$type": "LastManager"}]})");
  Write("slow", "Template", R"({"components": [{"$type": "SlowManager"}]})");
  Write("final", "Template", R"({"components": [{"$type": "FailingManager", "stopsOthers": true}]})");
  Start();
  const auto organizer = GameObject::Create()->AddComponent<SingletonOrganizer>();
  organizer->m_dynamics = {{"missing"}, {"bad"}, {"good"}};
  EXPECT_TRUE(organizer->InitAsync().IsDone());
  const std::string errors = bench.TakeErrors();
  EXPECT_THAT(errors, HasSubstr("↑↑↑看上一条报错↑↑↑ - missing"));
  EXPECT_THAT(errors, HasSubstr("broken manager\n↑↑↑看上一条报错↑↑↑ - bad"));
  EXPECT_TRUE(LastManager::Instance()->Inited);
  organizer->UninitSingletons();
  organizer->m_dynamics = {{"final"}, {"good"}};
  EXPECT_TRUE(organizer->InitAsync().IsDone());
  EXPECT_THAT(bench.TakeErrors(), HasSubstr("↑↑↑看上一条报错↑↑↑ - final"));
  EXPECT_FALSE(LastManager::Instance());

  organizer->m_dynamics = {{"slow"}, {"good"}};
  const Task<> start = organizer->InitAsync();
  EXPECT_TRUE(SlowManager::Instance());
  organizer->UninitSingletons();
  EXPECT_TRUE(start.IsCancelled()) << "and that is no error";
  EXPECT_FALSE(LastManager::Instance());
}

// WeakInstance just looks, while Instance makes the manager when there is none. Replacing the
// scene destroys it, and WeakInstance then gives nothing.
TEST_F(Organizer, ShortTermManagersComeAndGoWithTheScene) {
  EXPECT_FALSE(Passing::WeakInstance());
  const Ptr<Passing> made = Passing::Instance();
  EXPECT_EQ(made->gameObject().name(), "Passing");
  EXPECT_EQ(Passing::Instance(), made);
  zarn::Scene::Replace("Next", {});
  EXPECT_FALSE(Passing::WeakInstance());
}

TEST_F(Assets, HaveTemplatesOfShortTermManagers) {
  Write("singleton/shortterm/passing", "Template", R"({"components": [{"$type": "Passing"}]})");
  Write("singleton/shortterm/resting", "Template", "{}");
  Start();
  // An object made from a bundle's template carries "(STS)" in its name; one made without it has
  // the plain name.
  EXPECT_EQ(Passing::Instance()->gameObject().name(), "Passing(STS)");
  EXPECT_EQ(Resting::Instance()->gameObject().name(), "Resting") << "its template has no such component";
}

// Two handles with the same id are equal, so a test can name a registered one by making another.
struct Handle : AutoReleasable {
  explicit Handle(int id) : id(id) {}
  void Release(DelegatedBehaviour&) override { Bench::Note("handle" + std::to_string(id)); }
  int32_t GetHashCodeEx() const override { return id; }
  bool Equals(const AutoReleasable& other) const override { return other.GetHashCodeEx() == id; }
  const int id;
};

// Registering an equal handle throws, while the Try form returns false. Handle 1 is taken out
// again without being released, so destroying the component releases handle 2 alone.
TEST_F(Organizer, ComponentsLetGoOfWhatTheyHold) {
  const auto component = GameObject::Create()->AddComponent<DelegatedBehaviour>();
  component->RegisterAutoReleasable(MakeRef<Handle>(1));
  EXPECT_THROW(component->RegisterAutoReleasable(MakeRef<Handle>(1)), ArgumentError);
  EXPECT_FALSE(component->TryRegisterAutoReleasable(MakeRef<Handle>(1)));
  component->RegisterAutoReleasable(MakeRef<Handle>(2));
  component->UnrgisterAutoReleasable(MakeRef<Handle>(1));
  NamedObject::DestroyImmediate(component);
  EXPECT_EQ(Bench::TakeNotes(), "handle2");
}

TEST_F(Organizer, ComponentsDoThingsLater) {
  const auto component = GameObject::Create()->AddComponent<DelegatedBehaviour>();
  const auto note = [](const char* text) { return DelegatedBehaviour::Callback([text] { Bench::Note(text); }); };
  // Scaled time stands still from here, so the call in scaled seconds never comes. The others go
  // by real time or by frames.
  FrameTime::timeScale = 0;
  component->DelayInvokeInFrames(0, note("now"));
  component->DelayInvokeInFrames(2, note("frame2"));
  component->DelayInvokeInSeconds(0.25f, note("seconds"));
  component->DelayInvokeInScaledSeconds(0.1f, note("never"));
  component->RepeatInvokeInSeconds(0.15f, note("again"), 1);
  component->RepeatInvokeInSeconds(0.1f, note("not"), 0);
  // A delay of no frames calls at once. A repeat also makes its first call at once and then as
  // many more as its count says; with a count of 0 it makes none.
  EXPECT_EQ(Bench::TakeNotes(), "now again");
  Frames(1);
  EXPECT_EQ(Bench::TakeNotes(), "");
  Frames(5);
  // "frame2" and the repeat due at 0.15 seconds come in the second frame, "seconds", due at 0.25,
  // in the third.
  EXPECT_EQ(Bench::TakeNotes(), "frame2 again seconds");
  const auto endless = component->RepeatInvokeInSeconds(0, note("tick"));
  Frames(2);
  component->StopCoroutine(endless);
  Frames(1);
  // One tick at once and one in each of two frames; the frame after the stop adds none.
  EXPECT_EQ(Bench::TakeNotes(), "tick tick tick");
  component->DisableInSeconds(0.1f);
  // Replaces the request before it: that one was due after 0.1 seconds, yet the component is still
  // enabled after two frames.
  component->DisableInFrames(3);
  Frames(2);
  EXPECT_TRUE(component->enabled());
  component->TryToDisable();
  EXPECT_TRUE(component->enabled()) << "one is pending";
  Frames(1);
  EXPECT_FALSE(component->enabled());
  // The request still counts as pending after it has been carried out.
  EXPECT_TRUE(component->IsPendingDisable());
}

TEST_F(Organizer, AsyncWaitsEndWithTheirComponent) {
  EXPECT_TRUE(AsyncBehaviour::ForFrames(0)->IsDone);
  const auto three = AsyncBehaviour::ForFrames(3);
  const auto stopped = AsyncBehaviour::NextUpdate();
  Frames(2);
  EXPECT_FALSE(three->IsDone);
  EXPECT_TRUE(stopped->IsDone);
  Frames(1);
  EXPECT_TRUE(three->IsDone);
  const auto never = AsyncBehaviour::ForSeconds(0.1f);
  AsyncBehaviour::Instance()->StopAllCoroutines();
  // Far beyond the 0.1 seconds: a wait whose coroutine was stopped stays unfinished for good.
  Frames(3);
  EXPECT_FALSE(never->IsDone);
  EXPECT_THROW(AsyncBehaviour::Instance()->transform(), InvalidOperationError);
}

}  // namespace
}  // namespace zarn::Moxa::Core
