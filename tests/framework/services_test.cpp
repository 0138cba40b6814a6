#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/core/log_gate.h"
#include "engine/core/task.h"
#include "engine/scene/game_object.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_frame.h"
#include "framework/data/data_binding.h"
#include "framework/data/data_service.h"
#include "framework/debug/log_viewer.h"
#include "framework/debug/measuring.h"
#include "framework/debug/reasons.h"
#include "framework/event/weak_event.h"
#include "framework/time/clocks.h"
#include "framework/utility/pools.h"

namespace zarn::Moxa {
namespace {

class Services : public testing::Test {
 protected:
  std::string log;
  LogSink before = SetLogSink([this](LogLevel, std::string_view tag, std::string_view text) {
    log += std::string(tag) + ": " + std::string(text) + "\n";
  });
  ~Services() override { SetLogSink(before); }
};

struct Ear : Object {
  std::string heard;
  void Plain() { heard += "plain "; }
  void Number(int value) { heard += std::to_string(value) + " "; }
};

TEST_F(Services, EventsReachListenersOfTheirSignature) {
  EventService::EventService events;
  Ear ear;
  const Delegate<void()> plain(&ear, &Ear::Plain);
  events.AddListener("a", plain);
  events.AddListener("a", plain);
  events.AddListener<int>("b", {&ear, &Ear::Number});
  EXPECT_THROW(events.AddListener<int>("a", {&ear, &Ear::Number}), ArgumentError);
  events.Broadcast("a");
  events.Broadcast<int>("a", 1);
  events.Broadcast<int>("b", 2);
  events.Broadcast<double>("b", 3);
  events.Broadcast("nobody");
  EXPECT_EQ(ear.heard, "plain plain 2 ");
  events.RemoveListener("a", Delegate<void()>(&ear, &Ear::Plain));
  events.Broadcast("a");
  EXPECT_EQ(ear.heard, "plain plain 2 plain ");

  static int calls = 0;
  constexpr auto count = +[] { ++calls; };
  events.AddListener("free", count);
  events.RemoveListener(
      "free", +[] {});
  events.Broadcast("free");
  events.RemoveListener("free", count);
  events.Broadcast("free");
  EXPECT_EQ(calls, 1) << "functions without owner are the same when they are";
}

TEST_F(Services, AnErrorEndsOneBroadcast) {
  EventService::EventService events;
  int calls = 0;
  events.AddListener("a", [&] { ++calls; });
  events.AddListener("a", [] { throw Error("oops"); });
  events.AddListener("a", [&] { ++calls; });
  events.Broadcast("a");
  EXPECT_EQ(calls, 1);
  EXPECT_EQ(log, "Exception: Error: oops\n");
  events.AddListener("clear", [&] { events.ClearAll(); });
  events.Broadcast("clear");
  events.Broadcast("a");
  EXPECT_EQ(calls, 1);
}

TEST_F(Services, DataSlotsTellOfEveryValue) {
  DataService::DataService data;
  std::vector<int> told;
  data.Bind<int>(
      "hp", [&](int hp) { told.push_back(hp); }, true);
  data.Set<int>("hp", 5);
  data.Set<int>("hp", 5);
  data.Set<std::string>("hp", "many");
  EXPECT_EQ(told, (std::vector{0, 5, 5}));
  EXPECT_THROW(data.Get<int>("hp"), InvalidCastError);
  EXPECT_EQ(data.Get<int>("mp"), 0);
  data.Bind<int>("hp", [&](int hp) {
    if (hp == 8) data.Set<int>("hp", 9);
  });
  data.Set<int>("hp", 8);
  EXPECT_EQ(told, (std::vector{0, 5, 5, 8, 9}));
  EXPECT_EQ(data.Get<int>("hp"), 9);
}

TEST_F(Services, ScriptDataNeedsItsHooks) {
  EXPECT_THROW(Core::DataBinding::GetData("x"), NotImplementedError);
  Core::ConfigDataProxy::GetGameData = [](std::string key) { return key == "n" ? Any(4.0) : Any("text"); };
  EXPECT_EQ(Core::ConfigDataProxy::GetGameDataAs<double>("n"), 4);
  EXPECT_EQ(Core::ConfigDataProxy::GetGameDataAs<double>("t"), 0);
  EXPECT_EQ(Core::ConfigDataProxy::GetGameDataAs<std::string>("t"), "text");
  Core::ConfigDataProxy::GetGameData = nullptr;
}

// Counts what is bound, by key.
struct Bindings : Core::IDataBindingProxy {
  std::map<int32_t, std::pair<std::string, Core::ValueCallback>> bound;
  int32_t last = 0;
  int32_t Bind(const std::string& key, Core::ValueCallback callback, bool) override {
    if (key.empty()) return 0;
    bound[++last] = {key, std::move(callback)};
    return last;
  }
  int32_t BindVolatile(const std::string& key, Core::ValueCallback callback, bool now) override {
    return Bind("~" + key, callback, now);
  }
  void Unbind(int32_t bindingKey) override { bound.erase(bindingKey); }
  int32_t RegisterEvent(const std::string& key, AnyFunction) override { return Bind("!" + key, nullptr, false); }
  int32_t RegisterEventVolatile(const std::string& key, AnyFunction) override { return Bind("~!" + key, nullptr, false); }
  void UnregisterEvent(int32_t bindingKey) override { Unbind(bindingKey); }
  void ClearDataBinding() override {
    std::erase_if(bound, [](const auto& entry) { return entry.second.first[0] != '~'; });
  }
  void ClearDataBindingVolatile() override {
    std::erase_if(bound, [](const auto& entry) { return entry.second.first[0] == '~'; });
  }
  void Dispose() override { last = -1; }
};
struct BoundComponent : Core::DataBindingBehaviour {
  Ref<Bindings> bindings = MakeRef<Bindings>();
  Ref<Core::IDataBindingProxy> CreateDataBindingProxy() override { return bindings; }
};

TEST_F(Services, ComponentsAreBoundToScriptData) {
  const SceneFrame frame;
  const auto component = GameObject::Create()->AddComponent<BoundComponent>();
  const Ref<Bindings> bindings = component->bindings;
  Core::DBPContext name = component->Bind("name", [](Any) {});
  component->RegisterEventVolatile("hit", {});
  std::vector<Ptr<Ear>> heard;
  component->BindAsVolatile<Ear>("ear", [&](Ptr<Ear> ear) { heard.push_back(ear); });
  Ear ear;
  const Core::ValueCallback callback = bindings->bound.at(3).second;
  for (const Any& value : {Any(&ear), Any(bindings), Any(5)}) callback(value);
  EXPECT_EQ(heard, (std::vector<Ptr<Ear>>{&ear, nullptr, nullptr}));
  component->SetEnabled(false);
  EXPECT_EQ(bindings->bound.size(), 1u) << "the others were volatile";
  name.Release();
  EXPECT_TRUE(bindings->bound.empty());
  EXPECT_EQ(log, "");
  for (Core::DBPContext gone : {name, component->Bind("", nullptr)}) gone.Release();
  EXPECT_THAT(log,
              testing::HasSubstr("No need to release the Context again.\nCore: DataBindingBehaviour has been destroyed"));
  component->Bind("name", nullptr);
  NamedObject::DestroyImmediate(component);
  EXPECT_TRUE(bindings->bound.empty());
  EXPECT_EQ(bindings->last, -1);
  zarn::Scene::Clear();
}

TEST_F(Services, WeakEventsTakeChangesAtTheNextCall) {
  auto a = MakeOwn<Ear>(), b = MakeOwn<Ear>();
  using Listener = Delegate<void(int)>;
  Utility::WeakEvent<Listener> event;
  (event += Listener(a.Get(), &Ear::Number)) += Listener(b.Get(), &Ear::Number);
  event += [](int) { throw Error("deaf"); };
  event += [&](int) { event += Listener(a.Get(), &Ear::Number); };
  event.Invoke(1);
  EXPECT_EQ(a->heard + b->heard, "1 1 ");
  EXPECT_EQ(log, "WeakEvent: Error: deaf\n");
  b = nullptr;
  event.Invoke(2);
  EXPECT_EQ(a->heard, "1 2 2 ");
  event -= Listener(a.Get(), &Ear::Number);
  event.Invoke(3);
  EXPECT_EQ(a->heard, "1 2 2 ");
}

TEST_F(Services, TheLogKeepsItsFormAndItsLastErrors) {
  using namespace Debug;
  MachineClock::now = [] { return MachineClock::WallTime(std::chrono::seconds(9 * 3600 + 5 * 60 + 3)); };
  setenv("TZ", "UTC", 1);
  tzset();
  EXPECT_EQ(LogTool::ProcessLog(LogLevel::Error, "UI", "x"), "[09:05:03|Error|UI] x");
  MachineClock::now = &std::chrono::system_clock::now;
  LogTool::LogWarning("UI", "dropped");
  LogTool::LogError("UI", "kept");
  EXPECT_TRUE(LogTool::Assert(true, "fine"));
  EXPECT_FALSE(LogTool::Assert(false, "not fine"));
  EXPECT_EQ(log, "UI: kept\nAssert: not fine\n");
  for (int i = 0; i < 8; ++i) LogErrorCache::Add("error" + std::to_string(i));
  LogErrorCache::Add("error7");
  EXPECT_EQ(LogErrorCache::Dump(), "error4\nerror5\nerror6\nerror7\n");
  LogErrorCache::Add(std::string(600, 'x'));
  EXPECT_THAT(LogErrorCache::Dump(), testing::EndsWith("\n" + std::string(500, 'x') + "\n"));
}

TEST_F(Services, OnlyErrorsAreLoggedUnlessReasonsAreTold) {
  using namespace Debug;
  const LogGate before = SetLogGate(
      [](zarn::LogLevel level, std::string_view tag) { return LogTool::ShouldLog(static_cast<LogLevel>(level), tag); });
  for (const bool areTold : {false, true}) {
    Reasons::AreTold = areTold;
    Log(zarn::LogLevel::Info, "Engine", "info");
    LogTool::LogInfo("UI", "info");
    Reasons::Tell("Hit", "{0} of {1}", 1, 2);
    Log(zarn::LogLevel::Error, "Engine", "error");
  }
  Reasons::AreTold = false;
  SetLogGate(before);
  EXPECT_EQ(log, "Engine: error\nEngine: info\nUI: info\nHit: 1 of 2\nEngine: error\n");
}

TEST_F(Services, FailuresThatNobodySawAreLogged) {
  auto* const onUnseenError = TaskState::onUnseenError;
  const LogSink own = SetLogSink({});
  Debug::LogTool::Install();
  SetLogSink(own);
  SetLogGate(nullptr);
  const auto fail = [](auto error) -> Task<> {
    throw error;
    co_return;
  };
  fail(DisposedError("ServiceLoader")).Forget();
  fail(Error("ServiceLoader")).Forget();
  EXPECT_EQ(log, "Task: Error: ServiceLoader\n");
  TaskState::onUnseenError = onUnseenError;
}

// Whoever plays along can send messages that each bring about an error.
TEST_F(Services, NobodyFillsTheDiskWithErrors) {
  auto* const onUnseenError = TaskState::onUnseenError;
  const LogSink own = SetLogSink({});
  Debug::LogTool::Install();
  testing::internal::CaptureStderr();
  for (int i = 0; i < 5000; ++i) Log(zarn::LogLevel::Error, "Net", "odd message");
  const std::string written = testing::internal::GetCapturedStderr();
  SetLogSink(own);
  SetLogGate(nullptr);
  TaskState::onUnseenError = onUnseenError;
  EXPECT_GE(std::ranges::count(written, '\n'), 100);
  EXPECT_LT(std::ranges::count(written, '\n'), 1000);
}

TEST_F(Services, WorkAndFramesAreMeasured) {
  static int64_t now = 0;  // ms
  const auto stopwatchBefore = MachineClock::stopwatch;
  MachineClock::stopwatch = [] { return now * 10'000; };
  MachineClock::now = [] { return FromTicks(now * 10'000 + 1); };
  {
    Debug::TimeSampler sampler("start");
    now += 5;
    sampler.Sample("read");
    now += 7;
    sampler.Sample("sort");
  }
  EXPECT_EQ(log,
            "Time: Start Time Sampling for start\nread took 5 ms\nsort took 7 ms\n"
            "End Time Sampling for start, took 12 ms in total\n");
  Debug::FpsCalc frames;
  for (int i = 0; i < 60; ++i, now += 25) frames.Update();
  EXPECT_FLOAT_EQ(frames.Fps(), 41);
  MachineClock::stopwatch = stopwatchBefore;
  MachineClock::now = &std::chrono::system_clock::now;
}

TEST_F(Services, LogTagsReadTheirSpecification) {
  Debug::LogTags tags;
  int rebuilt = 0;
  tags.OnRebuildTags.Add([&](Debug::LogTags&) { ++rebuilt; });
  tags.Build("GamePlay:Error, UI, *:Info");
  EXPECT_EQ(rebuilt, 3);
  EXPECT_EQ(tags.ToString(), "GamePlay:Error,UI:Debug");
  EXPECT_FALSE(tags.Enabled("gameplay", Debug::LogLevel::Warning));
  EXPECT_TRUE(tags.Enabled("UI", Debug::LogLevel::Debug));
  EXPECT_TRUE(tags.Enabled("Other", Debug::LogLevel::Info));
  EXPECT_FALSE(tags.Enabled(2, Debug::LogLevel::Debug));
  tags.Build("*:Nonsense");
  EXPECT_EQ(tags.Default, Debug::LogLevel::Debug);
  tags.Build("*:9");
  EXPECT_FALSE(tags.Enabled("Other", Debug::LogLevel::Error));
}

TEST_F(Services, ClocksAndCalendar) {
  GameTime::Reset();
  EXPECT_EQ(FrameTime::maximumDeltaTime, 0.1f);
  EXPECT_EQ(ServerTime::Get(""), ServerTime::Get(""));
  const Ref<ServerTime> lobby = ServerTime::Get("lobby");
  lobby->Synchronize(5000);
  FrameTime::realtimeSinceStartup += 0.5;
  EXPECT_NEAR(static_cast<double>(ServerTime::Get("lobby")->utcMs()), 5500, 1);
  ServerTime::Clear();
  EXPECT_FALSE(ServerTime::Get("lobby") == lobby);
  FrameTime::Reset();

  const struct {
    const char* text;
    int64_t seconds;
  } cases[] = {{"1970-01-01T00:00:10Z", 10},
               {"1970-01-02", 86400},
               {"2024-03-05 06:07:08", 1709618828},
               {"2024-03-05T06:07:08.25+02:00", 1709618828 - 7200},
               {"2024-03-05 06:07+02", 1709618820 - 7200},
               {"2024-03-05 06:07+x", -1},
               {"2024-02-30", -1},
               {"soon", -1},
               {"2024-01-01x", -1}};
  for (const auto& [text, seconds] : cases) EXPECT_EQ(TimeUtility::ConvertStringToStamp(text), seconds) << text;
  const int64_t january = TimeUtility::ConvertStringToStamp("2024-01-31T12:00:00Z");
  EXPECT_EQ(TimeUtility::GetNextMonthUtc(january), TimeUtility::ConvertStringToStamp("2024-02-29T12:00:00Z"));
  MachineClock::now = [] { return MachineClock::WallTime(std::chrono::seconds(1709596800 + 12 * 3600)); };  // a Tuesday
  const int64_t now = 1709596800 + 12 * 3600;
  EXPECT_TRUE(TimeUtility::IsSameWeek(now - 86400));
  EXPECT_FALSE(TimeUtility::IsSameWeek(now - 2 * 86400));
  EXPECT_TRUE(TimeUtility::IsSameWeek(now + 5 * 86400));
  EXPECT_FALSE(TimeUtility::IsSameDay(now - 366 * 86400));
  MachineClock::now = &std::chrono::system_clock::now;
  EXPECT_EQ(TimeUtility::Format(3661, "hh\\:mm\\:ss"), "01:01:01");
  EXPECT_EQ(TimeUtility::FormatCultureTime("2024-03-05 06:07:08", "de-DE", "dd.MM.yyyy"), "05.03.2024");
  EXPECT_THROW(TimeUtility::FormatCultureTime("2024-03-05", "?", "dd"), ArgumentError);
  setenv("TZ", "UTC-3", 1);
  tzset();
  for (const DateTime& time : {TimeUtility::GetLocalDateTime(now), TimeUtility::GetUtcDateTime(now)}) {
    EXPECT_EQ(TimeUtility::GetUtc(time), now);
  }
  setenv("TZ", "UTC", 1);
  tzset();
}

TEST_F(Services, PoolsGiveEachObjectToOneUser) {
  Utility::ObjectPool<std::string> pool;
  std::string* a = pool.Get();
  std::string* b = pool.Get();
  pool.Release(a);
  pool.Release(b);
  pool.Release(a);
  EXPECT_THAT(log, testing::HasSubstr("already released"));
  EXPECT_EQ(pool.countInactive(), 2);
  EXPECT_NE(pool.Get(), pool.Get());
  EXPECT_EQ(pool.countAll(), 2);
  delete a;
  delete b;
  auto* list = Core::ListPool<int>::Get();
  list->push_back(1);
  Core::ListPool<int>::Release(list);
  EXPECT_TRUE(Core::ListPool<int>::Get()->empty());
  Core::ListPool<int>::Release(list);
  Core::IncrementalIdPool<int> ids;
  EXPECT_EQ(ids.AddObject(5), 1);
  int taken;
  EXPECT_TRUE(ids.Remove(1, taken));
  EXPECT_FALSE(ids.Remove(1, taken));
  EXPECT_EQ(ids.AddObject(5), 2);
}

}  // namespace
}  // namespace zarn::Moxa
