/*
 * Creates manager objects from two lists, initialises them one after another and tears them down
 * in reverse. InitAsync runs StartBasements and then StartDynamics; both pass objects through
 * RegsiterInstance, which lists them in m_instances, and on to StartManager. UninitSingletons and
 * ReleaseCache walk that list backwards. UninitSingletons also cancels the token of a start that
 * is still running, so that InitAsync ends with CancelledError.
 */
#include "framework/core/singleton_organizer.h"

#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "engine/core/log.h"
#include "engine/core/type.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"

namespace zarn::Moxa::Core {

using Asset::AssetManagerBase;
using Debug::LogTool;

namespace {

int64_t NowMilliseconds() { return MachineClock::stopwatch() / 10'000; }

// Doesn't wait for a manager that was stopped: it may never get ready.
Task<> StartManager(Ptr<ISingletonBehaviour> manager, CancellationToken token) {
  auto* slow = dynamic_cast<IAsyncInitSingleton*>(manager.Get());
  if (slow == nullptr) {
    manager->Init();
    co_return;
  }
  const Task<> start = slow->InitAsync();
  // Completed by whichever comes first, the end of the start or the cancellation; the later
  // TrySetResult changes nothing.
  const TaskSource<> end;
  start.Then([end](const Task<>& start) {
    start.Error();  // matters below, or no more
    end.TrySetResult();
  });
  const uint64_t callback = token.OnCancel([end] { end.TrySetResult(); });
  co_await end.GetTask();
  token.Forget(callback);
  // Cancellation is checked before start is awaited, because start may then never finish.
  // Otherwise start is complete here, and awaiting it passes on its exception.
  token.ThrowIfCancelled();
  co_await start;
}

}  // namespace

// One line for each manager, so that the log shows what a start costs.
class SingletonOrganizer::Statistics {
 public:
  void Begin() { lastStart = NowMilliseconds(); }
  void End(const Ptr<ISingletonBehaviour>& manager) {
    const Type* type = manager ? TypeOf(*manager) : nullptr;
    Add(type == nullptr ? "?" : type->Name(), lastStart);
  }
  void Write() {
    Add("All Singletons Init", start);
    Log(LogLevel::Info, "Init", text);
  }

 private:
  void Add(std::string_view name, int64_t since) { text += Format("{0} cost:{1} ms\n", name, NowMilliseconds() - since); }

  const int64_t start = NowMilliseconds();
  // Initialised from start, so it has to stay declared after it.
  int64_t lastStart = start;
  std::string text = "<color='#4CAF50'> Singletons Init Statistics： </color>\n";
};

Ptr<ISingletonBehaviour> SingletonOrganizer::RegsiterInstance(Ptr<GameObject> go) {
  const Ptr<ISingletonBehaviour> manager = go->GetComponent<ISingletonBehaviour>();
  if (!manager) {
    LogTool::Assert(false, Format("GameObject {0} has no SingletonBehaviourBase attached", go->name()));
    return nullptr;
  }
  const Type* type = TypeOf(*manager);
  go->SetName("(Singleton)_" + std::string(type == nullptr ? "?" : type->Name()));
  go->transform().SetParent(&transform());
  // Listed before its Init has run, so UninitSingletons also covers a manager whose start failed
  // or was cancelled.
  m_instances.push_back(manager);
  return manager;
}

Task<> SingletonOrganizer::InitAsync() {
  const Ref<SingletonOrganizer> self(this);
  cancellation.emplace();
  const CancellationToken token = cancellation->Token();
  m_instances.clear();
  try {
    Statistics statistics;
    co_await StartBasements(self, token, statistics);
    // Without an asset manager the dynamics are skipped, but the start still succeeds.
    // StartDynamics writes the statistics itself, hence the call in the other branch.
    if (LogTool::Assert(static_cast<bool>(AssetManagerBase::Instance()), "AssetManager is not available")) {
      co_await StartDynamics(self, token, statistics);
    } else {
      statistics.Write();
    }
  } catch (...) {
    if (!token.IsCancelled()) throw;  // otherwise it failed because its manager was stopped
  }
  // A cancelled run leaves here, also after the quiet return in StartDynamics, and so can't reset
  // the source of a newer run.
  if (token.IsCancelled()) throw CancelledError("SingletonOrganizer");
  cancellation.reset();
}

Task<> SingletonOrganizer::StartBasements(Ref<SingletonOrganizer> self, CancellationToken token, Statistics& statistics) {
  for (size_t i = 0; i < self->m_basements.size(); ++i) {
    if (token.IsCancelled()) throw CancelledError("SingletonOrganizer");
    statistics.Begin();
    const Ptr<ISingletonBehaviour> manager = self->RegsiterInstance(Instantiate(self->m_basements[i]));
    if (!manager) continue;
    // An exception from here ends the whole start, unlike an ordinary one from a dynamic manager.
    co_await StartManager(manager, token);
    statistics.End(manager);
  }
}

Task<> SingletonOrganizer::StartDynamics(Ref<SingletonOrganizer> self, CancellationToken token, Statistics& statistics) {
  for (const AssetReference& reference : self->m_dynamics) {
    // The loads are requested before the first prefab is instantiated, and nothing here waits for
    // their results.
    AssetManagerBase::Instance()->LoadAssetAsync<GameObject>(reference.m_refPath, nullptr).Forget();
    if (token.IsCancelled()) co_return;
  }
  for (size_t i = 0; i < self->m_dynamics.size(); ++i) {
    if (token.IsCancelled()) throw CancelledError("SingletonOrganizer");
    statistics.Begin();
    const std::string path = self->m_dynamics[i].m_refPath;
    // Tells two failures apart: if the second of three managers throws InitFailedException, the
    // third isn't created and no statistics are written; after another error the third still
    // starts.
    bool mayGoOn = true;
    try {
      const Ptr<ISingletonBehaviour> manager = self->RegsiterInstance(AssetManagerBase::Instance()->InstantiatePrefab(path));
      co_await StartManager(manager, token);
      statistics.End(manager);
      continue;
    } catch (const InitFailedException&) {
      mayGoOn = false;
      LogTool::LogException("Init", std::current_exception());
    } catch (...) {
      if (token.IsCancelled()) throw;
      LogTool::LogException("Init", std::current_exception());
    }
    LogTool::LogError("Init", "↑↑↑看上一条报错↑↑↑ - " + path);
    if (!mayGoOn) co_return;
  }
  statistics.Write();
}

void SingletonOrganizer::UninitSingletons() {
  if (cancellation) cancellation->Cancel();
  // Taken out first, so that a manager that calls back during its Uninit finds an empty list, and
  // a second call has nothing to do.
  const auto instances = std::exchange(m_instances, {});
  for (size_t i = instances.size(); i-- > 0;) {
    const Ptr<ISingletonBehaviour> manager = instances[i];
    if (!manager) continue;
    const Ptr<GameObject> object = &manager->gameObject();
    try {
      manager->Uninit();
    } catch (...) {
      LogTool::LogException("Init", std::current_exception());
    }
    DestroyImmediate(object);
  }
}

void SingletonOrganizer::ReleaseCache() {
  for (size_t i = m_instances.size(); i-- > 0;) {
    try {
      // The index is checked again because a manager may shrink the list in its ReleaseCache.
      if (i < m_instances.size() && m_instances[i]) m_instances[i]->ReleaseCache();
    } catch (...) {
      LogTool::LogError("Assert", DescribeCurrentError());
    }
  }
}

}  // namespace zarn::Moxa::Core
