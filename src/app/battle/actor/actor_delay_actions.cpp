#include "app/battle/actor/actor_delay_actions.h"

#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

void ActorDelayActions::Reset() {
  FSP_TRACK(223);
  m_delayedAudios.clear();
  m_delayedScriptCall.clear();
}

void ActorDelayActions::UpdateDelayedFunction(Fp dt) {
  FSP_TRACK(224, dt);
  const float seconds = PvpDefine::GetFloatSafe(dt);
  for (size_t i = m_delayedAudios.size(); i-- > 0;) {
    m_delayedAudios[i].Time -= seconds;
    if (m_delayedAudios[i].Time > 0) continue;
    const std::string cue = m_delayedAudios[i].Cue;
    m_delayedAudios.RemoveAt(i);
    if (Owner) Owner->PlayAudio(cue);
  }
  // A call may clear the list, or start the actor anew.
  for (size_t i = m_delayedScriptCall.size(); i-- > 0;) {
    if (i >= m_delayedScriptCall.size()) continue;
    m_delayedScriptCall[i].TimeRemain -= dt;
    if (m_delayedScriptCall[i].TimeRemain > Fp::Zero) continue;
    const ScriptCallDelayed call = m_delayedScriptCall[i];
    m_delayedScriptCall.RemoveAt(i);
    if (Owner && Owner->ScriptMgr) Owner->ScriptMgr->CallWithParams(call.Func, call.ParamString);
  }
}

void ActorDelayActions::AddDelayedAudio(float time, const std::string& cue) {
  FSP_TRACK(225, time);
  m_delayedAudios.push_back({.Cue = cue, .Time = time});
}

void ActorDelayActions::AddDelayCall(Fp time, const std::string& call, const std::string& paramString) {
  FSP_TRACK(226, time);
  m_delayedScriptCall.push_back({.TimeRemain = time, .Func = call, .ParamString = paramString});
}

}  // namespace zarn
