#include "app/battle/action/expression/expression.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_js_object.h"
#include "engine/script/script_env.h"
#include "host/script/js_manager.h"
#include "math/trace/fsp_debuger.h"

// What expressions know of the game around the battle. It is kept by scripts.
namespace zarn {
namespace {

void StageIndex(const ExpArguments&, ExpValue& result) {
  FSP_TRACK(457);
  const Ptr<JsManager> scripts = JsManager::Instance();
  const Ref<ScriptEnv> environment = scripts ? scripts->Env() : nullptr;
  if (!environment) return;
  result = environment->Eval<int32_t>("require('GamePlay/Battle/BattleJsExternCall').GetStageIndex();", "Expression");
}

// The name of the battle's script, without the folders that it is in.
void ModeName(const ExpArguments&, ExpValue& result) {
  FSP_TRACK(458);
  if (!BattleBase::Cur || !BattleBase::Cur->BattleJs) return;
  const std::string& path = BattleBase::Cur->BattleJs->JsPath;
  const size_t slash = path.rfind('/');
  result = slash == std::string::npos || slash == 0 ? path : path.substr(slash + 1);
}

}  // namespace

std::vector<LibNodeFuncDesc> LibraryGameModes() {
  return {
      {.FuncType = LibFuncType::GetValue, .Name = "StageIndex", .Func = &StageIndex},
      {.FuncType = LibFuncType::GetValue, .Name = "BattleMode", .Func = &ModeName},
  };
}

}  // namespace zarn
