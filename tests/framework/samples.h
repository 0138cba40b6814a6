#pragma once

#include <string>

#include "engine/core/wait.h"
#include "engine/bench.h"
#include "framework/core/singleton_organizer.h"
#include "app/root/scene_controller.h"

// Managers whose lives the tests watch.
namespace zarn {

template <class T> class SampleManager : public Moxa::Core::SingletonBehaviour<T> {
 protected:
  void InitSingleton() override { Bench::Note("+" + this->gameObject().name().substr(12)); }
  void UninitSingleton() override { Bench::Note("-" + this->gameObject().name().substr(12)); }
};

class FirstManager : public SampleManager<FirstManager> {
 public:
  void ReleaseCache() override { throw Error("no cache"); }
};
class LastManager : public SampleManager<LastManager> {
 public:
  void ReleaseCache() override { Bench::Note("released"); }
};
class SlowManager : public SampleManager<SlowManager>, public Moxa::Core::IAsyncInitSingleton {
 public:
  int frames = 2;
  Task<> InitAsync() override {
    const Ref<SlowManager> self(this);
    for (int i = 0; i < self->frames; ++i) co_await WaitNextFrame();
    if (self) self->Init();
  }
};
class FailingManager : public SampleManager<FailingManager> {
 public:
  bool stopsOthers = false;

 protected:
  void InitSingleton() override {
    if (stopsOthers) throw Moxa::Core::InitFailedException("stop");
    throw Error("broken manager");
  }
};

class SceneTown : public Moxa::Scene::ISceneBase<SceneTown> {
 public:
  Task<> Enter() override {
    Bench::Note("enter");
    return SceneController::Enter();
  }
  Task<> Exit() override {
    Bench::Note("exit");
    return SceneController::Exit();
  }
  void Tick(float) override { Bench::Note("tick"); }
};
class SceneFight : public Moxa::Scene::ISceneBase<SceneFight> {};

struct Holder : Component {
  Ptr<GameObject> other;
};

class Passing : public Moxa::ShortTermSingleton<Passing> {};
class Resting : public Moxa::ShortTermSingleton<Resting> {};

}  // namespace zarn
