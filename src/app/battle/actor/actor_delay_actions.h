#pragma once

#include "app/battle/values.h"
#include "engine/core/list.h"

namespace zarn {

class SonavoxAudio;

// Sounds and script calls that an actor has put off.
class ActorDelayActions : public Object {
 public:
  Ptr<ActorBase> Owner;
  List<Ref<SonavoxAudio>> m_delayedAudios;
  List<ScriptCallDelayed> m_delayedScriptCall;

  explicit ActorDelayActions(Ptr<ActorBase> owner);
  void Reset();
  void UpdateDelayedFunction(Fp dt);
  void AddDelayedAudio(float time, const std::string& cue);
  void AddDelayCall(Fp time, const std::string& call, const std::string& paramString);
  void DebugDump(std::string& sb);
};

}  // namespace zarn
