#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/task.h"
#include "engine/scene/component.h"
#include "framework/core/singleton_behaviour.h"
#include "net/rest/curl/curl_multi.h"

namespace zarn::CurlBind {

// Keeps the transfers going: in the background, or a pass in each frame.
class CurlMultiUpdater : public Component {
 public:
  bool autoStart = true;
  bool multiThread = true;
  int32_t busyInterval = 1;   // ms that the background waits at most for something to do, while transfers run
  int32_t idleInterval = 50;  // and while none does

  PROPERTY static Ptr<CurlMultiUpdater> Instance() { return instance; }
  PROPERTY Ptr<CurlMulti> DefaultMulti() const { return defaultMulti; }

  // Others that are kept going like the default one, as long as they live.
  void AddMulti(Ptr<CurlMulti> multi);
  void RemoveMulti(Ptr<CurlMulti> multi);

  void ManualStart();
  void Pause(bool value);
  // Ends every transfer; each is told as aborted. None can begin afterwards.
  void Shutdown();

  HIDDEN void Awake() override;
  HIDDEN void Start() override;
  HIDDEN void OnDestroy() override;

 private:
  void Update() override;
  void StartMulti(CurlMulti& multi);
  static inline Ptr<CurlMultiUpdater> instance;
  template <class F> void ForEach(F&& call) {
    std::erase_if(multis, [](const Ptr<CurlMulti>& multi) { return !multi; });
    for (const Ptr<CurlMulti>& multi : std::vector(multis)) call(*multi);
  }

  Ref<CurlMulti> defaultMulti;
  std::vector<Ptr<CurlMulti>> multis;
  bool started = false, paused = false;
};

}  // namespace zarn::CurlBind

namespace zarn::Moxa::Network {

// Ties the transfers to the life of the managers.
class CurlManager : public Core::SingletonBehaviour<CurlManager> {
 public:
  Ptr<CurlBind::CurlMultiUpdater> m_curlMultiUpdater;  // of its template; otherwise made at the start

 protected:
  void InitSingleton() override;
  void UninitSingleton() override;
};

}  // namespace zarn::Moxa::Network
