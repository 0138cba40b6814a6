#pragma once

#include <cstdint>
#include <map>
#include <memory>

#include "engine/core/main_loop.h"
#include "engine/core/marks.h"
#include "engine/core/pointers.h"

namespace zarn::CurlBind {

class CurlEasy;
class CurlPump;

// Transfers that share connections and TLS sessions. It holds them while they run, and tells their progress
// and their end at the beginning of a frame.
class CurlMulti : public Object {
 public:
  CurlMulti();
  ~CurlMulti() override;

  HIDDEN static void Initialize();  // libcurl itself; for others who use it

  // Passes are run by a thread of its own once it is started; otherwise whoever calls `Perform` does it.
  void Start(int32_t busyInterval, int32_t idleInterval);
  void Pause(bool paused);
  int32_t Perform();  // returns how many transfers still run
  void Abort();       // all of them; none can be added afterwards

 private:
  friend class CurlEasy;

  void AddEasy(CurlEasy& easy);
  void RemoveEasy(CurlEasy& easy);
  void Deliver();

  std::unique_ptr<CurlPump> pump;  // null once everything was aborted
  std::map<uint64_t, Ref<CurlEasy>> workingEasies;
  MainLoop::Hook delivery;
};

}  // namespace zarn::CurlBind
