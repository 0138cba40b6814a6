/*
 * Loads the buff configs from battle data, serves them by id and reads the text parameters of
 * their logic entries as numbers, lists and pairs. The first call of BuffConfigMgr::Instance loads
 * the asset, and TakeConfigs fills the map and derives LogicFlags and TagMask, which aren't saved
 * with the config. The parameter readers stand on each other, Pair on Numbers, Numbers on Names
 * and Names on Text, so a missing set reaches them all as an empty text.
 */
#include "app/battle/buff/buff_config.h"

#include "app/battle/buff/buff_logic.h"
#include "app/battle/buff/buff_tags.h"
#include "app/battle/data_assets.h"
#include "engine/core/text.h"
#include "framework/debug/log_tool.h"

namespace zarn {

uint32_t BuffLogicConf::LogicFlags() const {
  const Ptr<IBuffLogicPool> pool = BuffLogicFactory::GetPool(Type);
  return pool ? pool->LogicFlags() : 0;
}

std::string BuffLogicConf::Text(std::string_view key) const { return ParamSet ? ParamSet->Get(key).value_or("") : ""; }

int32_t BuffLogicConf::Int(std::string_view key, int32_t otherwise) const {
  return ParamSet ? ParamSet->GetI(key, otherwise) : otherwise;
}

Fp BuffLogicConf::Number(std::string_view key, Fp otherwise) const {
  return ParamSet ? ParamSet->GetFp(key, otherwise) : otherwise;
}

List<std::string> BuffLogicConf::Names(std::string_view key) const {
  const std::string text = Text(key);
  List<std::string> names;
  for (const std::string_view name : Split(text, ",", EmptyPieces::Drop)) names.emplace_back(name);
  return names;
}

// A piece that fails to convert is logged and kept as 0, so the numbers after it hold their
// places: "1,x,3" gives 1, 0, 3. Empty pieces are already dropped by Names, so "1,,3" gives just
// two numbers.
List<Fp> BuffLogicConf::Numbers(std::string_view key) const {
  List<Fp> numbers;
  for (const std::string& text : Names(key)) {
    try {
      numbers.push_back(GamePlay::ConvertToFp(text));
    } catch (const std::exception&) {
      Moxa::Debug::LogTool::LogError("Buff", "Conversion from string to Fp failed, string is " + text);
      numbers.push_back({});
    }
  }
  return numbers;
}

Fp2 BuffLogicConf::Pair(std::string_view key) const {
  const List<Fp> numbers = Numbers(key);
  return numbers.size() == 2 ? Fp2(numbers[0], numbers[1]) : Fp2();
}

void BuffConfig::InitLogicFlags() {
  LogicFlags = 0;
  for (const Ref<BuffLogicConf>& conf : LogicArray) LogicFlags |= conf->LogicFlags();
}

void BuffConfig::InitTagMask() { TagMask = BuffTagAsset::GetTagGroup()->TagMaskByTagName(Tags); }

Ref<BuffConfig> BuffConfig::Clone() const { throw InvalidOperationError("no buffconf clone in runtime"); }

Ptr<BuffConfigAsset> BuffConfigAsset::LoadConfigAsset() { return LoadBattleData<BuffConfigAsset>("Actor/Buff/Buff"); }

Ref<BuffConfig> BuffConfigAsset::operator[](const std::string& idx) const {
  const auto found = std::ranges::find_if(BuffList, [&](const auto& config) { return config->Idx == idx; });
  return found == BuffList.end() ? Ref<BuffConfig>() : *found;
}

Ref<BuffConfig> BuffConfigAsset::AddNewConfig() const {
  auto config = MakeRef<BuffConfig>();
  config->DisplayConf.WarningBarColor = {1, 1, 1, 1};
  return config;
}

Ptr<BuffConfigMgr> BuffConfigMgr::Instance() {
  // The instance is set even if the load fails. Find then returns none for every id until
  // ReloadConf succeeds.
  if (!s_Instance) {
    s_Instance = MakeRef<BuffConfigMgr>();
    s_Instance->ReloadConf(true);
  }
  return s_Instance;
}

void BuffConfigMgr::ClearCache() { s_Instance = nullptr; }

void BuffConfigMgr::ReloadConf(bool force) {
  // An empty map, as after a failed load, is filled again even without force.
  if (!force && !m_BuffConfMap.empty()) return;
  if (BuffTagAsset::GetTagGroup()->Count() == 0) BuffTagAsset::ClearCache();  // it may have come meanwhile
  const Ref<BuffConfigAsset> asset(BuffConfigAsset::LoadConfigAsset());
  // Cleared before the asset is checked, so a failed reload leaves no configs at all.
  m_BuffConfMap.clear();
  if (!asset) return;
  m_AssetList.push_back(asset);
  TakeConfigs(*asset);
}

void BuffConfigMgr::TakeConfigs(const BuffConfigAsset& asset) {
  for (const Ref<BuffConfig>& config : asset.BuffList) {
    // A later config with an id already taken is skipped, and its flags and mask stay uncomputed.
    if (!m_BuffConfMap.try_emplace(config->Idx, config).second) continue;
    config->InitLogicFlags();
    config->InitTagMask();
  }
}

Ref<BuffConfig> BuffConfigMgr::Find(const std::string& idx) const {
  const auto found = m_BuffConfMap.find(idx);
  return idx.empty() || found == m_BuffConfMap.end() ? Ref<BuffConfig>() : found->second;
}

}  // namespace zarn
