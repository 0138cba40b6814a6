#pragma once

#include "app/battle/values.h"
#include "engine/core/list.h"

namespace zarn {

// Sounds and script calls that an actor has put off.
class ActorDelayActions : public Object {
 public:
  struct DelayedAudio {
    std::string Cue;
    float Time = 0;
  };

  Ptr<ActorBase> Owner;
  List<DelayedAudio> m_delayedAudios;
  List<ScriptCallDelayed> m_delayedScriptCall;

  explicit ActorDelayActions(Ptr<ActorBase> owner) : Owner(owner) {}
  void Reset();
  void UpdateDelayedFunction(Fp dt);
  void AddDelayedAudio(float time, const std::string& cue);
  void AddDelayCall(Fp time, const std::string& call, const std::string& paramString);
  void DebugDump(std::string&) {}
};

}  // namespace zarn
