#pragma once

#include <string>

#include "app/battle/actor/actor_base.h"
#include "engine/core/format.h"
#include "engine/core/log_gate.h"
#include "framework/debug/log_tool.h"

namespace zarn {

// What an error says behind the name of a function that data calls: who called it, and with which parameters.
inline std::string WhoseCall(const Ptr<ActorBase>& actor, const std::string& params) {
  return actor ? Format(" ({0} {1}: {2})", actor->BaseID(), actor->ActorName(), params) : Format(" (nobody: {0})", params);
}

// Says it for a function that went on after an error, of which there were so many before.
inline void TellFaultyCall(int errorsBefore, const std::string& function, const Ptr<ActorBase>& actor,
                           const std::string& params) {
  if (CountErrors() == errorsBefore) return;
  Moxa::Debug::LogTool::LogError("JsPort", "That was in " + function + WhoseCall(actor, params));
}

}  // namespace zarn
