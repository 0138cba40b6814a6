/*
 * Turns the short texts of `Spawns` into routines and runs them when a script function is going to
 * be called. Each text is split once into items, which its routine keeps; a call then fills in
 * parameters and adds buffs, bullets, effects or monsters to the batch. The table must be built
 * after the texts are filled and before the first lookup, as lookups don't read the texts.
 */
#include "app/battle/preload/cs_script_preload_config.h"

#include <vector>

#include "app/battle/preload/battle_preload_batch.h"
#include "engine/core/text.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

using Skin = std::optional<SkinReplaceInfo>;

struct PreloadItem {
  std::string kind, value;
  bool isKey = false;  // `value` is the name of a parameter
};

void AppendItem(BattlePreloadBatch& batch, const PreloadItem& item, const Json& params, const Skin& skin) {
  // Without its parameter an item adds nothing, and the other items of the row still run.
  if (item.isKey && !params.Has(item.value)) return;
  const Json value = item.isKey ? params[item.value] : Json(item.value);
  // Buffs and bullets take the skin along, effects and monsters don't. Any kind other than the
  // first three is taken as a monster.
  if (item.kind == "buff") batch.AppendBuff(value.ToText(), skin);
  else if (item.kind == "bullet") batch.AppendBullet(value.ToInt(), skin);
  else if (item.kind == "effect") batch.AppendEffect(value.ToText());
  else batch.AppendMonster(value.ToInt());
}

// "buff 1103, bullet $bullet_id"
std::vector<PreloadItem> ItemsOf(std::string_view text) {
  std::vector<PreloadItem> items;
  for (const std::string_view part : Split(text, ", ")) {
    const size_t blank = part.find(' ');
    // For "bullet $bullet_id" the blank is at 6 and '$' at 7, so the value starts at 8:
    // "bullet_id". "buff 1103" has no '$' and starts at 5. Each part needs a blank with a
    // character after it.
    const bool isKey = part[blank + 1] == '$';
    items.push_back({std::string(part.substr(0, blank)), std::string(part.substr(blank + 1 + isKey)), isKey});
  }
  return items;
}

const CsScriptPreloadConfig::ScriptLoadDelegate* RowOf(const std::string& module, const std::string& function) {
  const auto* rows = CsScriptPreloadConfig::PreloadConfig.Find(module);
  return rows ? rows->Find(function) : nullptr;
}

}  // namespace

void CsScriptPreloadConfig::InitPreLoadConfig() {
  FSP_TRACK(2463);
  for (const auto& [module, functions] : Spawns) {
    for (const auto& [function, spawned] : functions) {
      // The items are moved into the routine as strings of their own, so it doesn't need the texts
      // later. Running this again replaces rows of the same name.
      PreloadConfig[module][function] = [items = ItemsOf(spawned)](Ptr<BattlePreloadBatch> batch, const Json& params,
                                                                   const Skin& skin) {
        for (const PreloadItem& item : items) AppendItem(*batch, item, params, skin);
      };
    }
  }
}

// The row is looked up first, so no skin is resolved for a function that has none.
void CsScriptPreloadConfig::TryPreloadByConfig(const std::string& moduleName, const std::string& funcName, int32_t actorId,
                                               const std::string& skinName, Ptr<BattlePreloadBatch> batch, const Json& param,
                                               const Skin& replaceInfo) {
  FSP_TRACK(2462, actorId, batch && batch->LoadHardAIVersion);
  const ScriptLoadDelegate* row = RowOf(moduleName, funcName);
  if (!row) return;
  (*row)(batch, param, skinName.empty() ? replaceInfo : SkinReplaceInfo::ResolveFrom(skinName, actorId, nullptr));
}

void CsScriptPreloadConfig::ScriptCallPreload(const std::string& moduleName, const std::string& funcName, const Json& param,
                                              Ptr<BattlePreloadBatch> batch) {
  FSP_TRACK(2464, batch && batch->LoadHardAIVersion);
  if (const ScriptLoadDelegate* row = RowOf(moduleName, funcName)) (*row)(batch, param, std::nullopt);
}

bool CsScriptPreloadConfig::Has(const std::string& moduleName, const std::string& funcName) {
  return RowOf(moduleName, funcName) != nullptr;
}

}  // namespace zarn
