#pragma once

#include <string>

#include "engine/bench.h"
#include "engine/core/wait.h"
#include "framework/core/singleton_organizer.h"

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

struct Holder : Component {
  Ptr<GameObject> other;
};

class Passing : public Moxa::ShortTermSingleton<Passing> {};
class Resting : public Moxa::ShortTermSingleton<Resting> {};

}  // namespace zarn
