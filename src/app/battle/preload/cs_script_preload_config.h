#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "app/battle/actor/actor_settings.h"
#include "engine/core/delegate.h"
#include "engine/core/json.h"
#include "engine/core/ordered_map.h"

namespace zarn {

class BattlePreloadBatch;

// What a battle has to load before its scripts call their functions: for each module ("ActorFuncs", "BuffFuncs",
// "TriggerFuncs", "ActorJs_bl" …) and function a routine that adds to a batch what the function may spawn.
class CsScriptPreloadConfig {
 public:
  using ScriptLoadDelegate =
      Delegate<void(Ptr<BattlePreloadBatch> batch, const Json& param, const std::optional<SkinReplaceInfo>& replaceInfo)>;
  using ModuleMap = OrderedMap<std::string, ScriptLoadDelegate>;

  static inline OrderedMap<std::string, ModuleMap> PreloadConfig;

  // The same as texts, which the scripts fill: "buff 1103, bullet $bullet_id", where `$key` is the value of that key in the
  // call's parameters, and nothing when it isn't there.
  HIDDEN static inline OrderedMap<std::string, OrderedMap<std::string, std::string_view>> Spawns;
  static void InitPreLoadConfig();  // from these texts

  // Both do nothing for a function without a row. A named skin of `actorId` goes before `replaceInfo`.
  static void TryPreloadByConfig(const std::string& moduleName, const std::string& funcName, int32_t actorId,
                                 const std::string& skinName, Ptr<BattlePreloadBatch> batch, const Json& param,
                                 const std::optional<SkinReplaceInfo>& replaceInfo = {});
  static void ScriptCallPreload(const std::string& moduleName, const std::string& funcName, const Json& param,
                                Ptr<BattlePreloadBatch> batch);

  HIDDEN static bool Has(const std::string& moduleName, const std::string& funcName);
};

}  // namespace zarn
