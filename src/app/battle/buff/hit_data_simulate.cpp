/*
 * Keeps the hits of one asset in a map and finds them by id. Instance makes the single manager on
 * first use and fills it through ReloadConf; after ClearCache the next call makes a new one. Find
 * returns an empty Ref for an unknown id.
 */
#include "app/battle/buff/hit_data_simulate.h"

#include "app/battle/action/items/missing_parts.h"
#include "app/battle/data_assets.h"

namespace zarn {
namespace {

Ref<HitDataSimulateConfigMgr> instance;

}  // namespace

Ptr<HitDataSimulateAsset> HitDataSimulateAsset::GetAsset() {
  return LoadBattleData<HitDataSimulateAsset>("Actor/HitSimulate");
}

void HitDataSimulateAsset::OnLoaded() {
  for (const Ref<ActionHitData>& hit : HitDatatList) MakeMissingParts(*hit);
}

Ptr<HitDataSimulateConfigMgr> HitDataSimulateConfigMgr::Instance() {
  if (!instance) {
    instance = MakeRef<HitDataSimulateConfigMgr>();
    instance->ReloadConf();
  }
  return instance;
}

void HitDataSimulateConfigMgr::ClearCache() { instance = nullptr; }

// Of each id the first.
void HitDataSimulateConfigMgr::ReloadConf() {
  // Cleared before the asset is checked, so a failed reload leaves no old hits behind.
  m_map.clear();
  const Ref<HitDataSimulateAsset> asset(HitDataSimulateAsset::GetAsset());
  if (!asset) return;
  m_AssetList.push_back(asset);
  for (const Ref<ActionHitData>& hit : asset->HitDatatList) m_map.try_emplace(hit->Id, hit);
}

Ref<ActionHitData> HitDataSimulateConfigMgr::Find(const std::string& id) const {
  const Ref<ActionHitData>* hit = m_map.Find(id);
  return hit ? *hit : Ref<ActionHitData>();
}

}  // namespace zarn
