/*
 * Draws the battle's chances, asks the action runner which repetition is calling, and queues calls
 * by function name. Later turns the parameters into text, which goes into the actor's delayed
 * calls together with the name.
 */
#include "app/scripts/runtime/timing.h"

#include "app/battle/action/action_logic_runner.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_delay_actions.h"
#include "app/battle/core/battle_utils.h"

namespace zarn {
namespace {

std::string JsonText(const Any& value) {
  switch (value.GetKind()) {
    // Text goes through the JSON writer, which adds quotes and escapes; a number or a bool must
    // stay bare.
    case Any::Kind::Text: return Json(value.ToText()).Write();
    case Any::Kind::Bool: return value.ToBool() ? "true" : "false";
    default: return value.ToString();
  }
}

}  // namespace

bool Chance(Fp probability) { return BattleUtils::Random01() < probability; }
bool ChanceOrEqual(Fp probability) { return BattleUtils::Random01() <= probability; }

int FiringIndex(const ActorCall& c) { return c.actor->ActionMgr->ActionRunner.CurrentLogicCallIndex(); }

void Later(const Ptr<ActorBase>& actor, Fp seconds, const std::string& function,
           std::initializer_list<std::pair<const char*, Any>> params) {
  // Pairs keep their order and get no outer braces: {"a", 1} and {"b", "x"} give "a":1,"b":"x".
  std::string text;
  for (const auto& [key, value] : params) {
    if (!text.empty()) text += ',';
    text += Json(key).Write() + ':' + JsonText(value);
  }
  actor->ActorDelayActions->AddDelayCall(seconds, function, text);
}

}  // namespace zarn
