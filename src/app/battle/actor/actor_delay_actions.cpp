/*
 * Holds back an actor's sounds and script calls until their time has run out.
 * UpdateDelayedFunction counts both lists down, sounds first, and takes an entry out before acting
 * on it. Reset drops whatever still waits without playing or calling it.
 */
#include "app/battle/actor/actor_delay_actions.h"

#include "app/battle/action/items/effect_items.h"
#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "math/support/pvp_define.h"

namespace zarn {

ActorDelayActions::ActorDelayActions(Ptr<ActorBase> owner) : Owner(owner) { FSP_TRACK(222, owner); }

void ActorDelayActions::Reset() {
  FSP_TRACK(223);
  m_delayedAudios.clear();
  m_delayedScriptCall.clear();
}

void ActorDelayActions::UpdateDelayedFunction(Fp dt) {
  FSP_TRACK(224, dt);
  const float seconds = PvpDefine::GetFloatSafe(dt);
  // Backwards, so that removing entry i leaves the indices still to be visited as they are.
  for (size_t i = m_delayedAudios.size(); i-- > 0;) {
    const Ref<SonavoxAudio> audio = m_delayedAudios[i];
    audio->Time -= seconds;
    if (audio->Time > 0) continue;
    m_delayedAudios.RemoveAt(i);
    if (Owner) Owner->PlayAudio(audio->Cue);
  }
  // A call may clear the list, or start the actor anew.
  for (size_t i = m_delayedScriptCall.size(); i-- > 0;) {
    // When the last call shortened the list, i is passed over until it fits again.
    if (i >= m_delayedScriptCall.size()) continue;
    m_delayedScriptCall[i].TimeRemain -= dt;
    if (m_delayedScriptCall[i].TimeRemain > Fp::Zero) continue;
    // A copy, since the entry is gone from the list before the call, and the call may change the
    // list too.
    const ScriptCallDelayed call = m_delayedScriptCall[i];
    m_delayedScriptCall.RemoveAt(i);
    if (Owner && Owner->ScriptMgr) Owner->ScriptMgr->CallWithParams(call.Func, call.ParamString);
  }
}

void ActorDelayActions::AddDelayedAudio(float time, const std::string& cue) {
  FSP_TRACK(225, time);
  const auto audio = MakeRef<SonavoxAudio>();
  audio->Cue = cue;
  audio->Time = time;
  m_delayedAudios.push_back(audio);
}

void ActorDelayActions::AddDelayCall(Fp time, const std::string& call, const std::string& paramString) {
  FSP_TRACK(226, time);
  m_delayedScriptCall.push_back({.TimeRemain = time, .Func = call, .ParamString = paramString});
}

void ActorDelayActions::DebugDump(std::string&) { FSP_TRACK(227); }

}  // namespace zarn
