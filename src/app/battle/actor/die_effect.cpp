/*
 * Loads the death effects from one data asset and serves them by name through a shared instance.
 * The first Instance call builds it and fills the map, Find then just reads, and ClearCache drops
 * it so that the next Instance call loads afresh.
 */
#include "app/battle/actor/die_effect.h"

#include "app/battle/data_assets.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

Ptr<DieEffectAsset> DieEffectAsset::GetAsset() {
  FSP_TRACK(2804);
  return LoadBattleData<DieEffectAsset>("Actor/DieEffect");
}

Ptr<DieEffectConfigMgr> DieEffectConfigMgr::Instance() {
  FSP_TRACK(2805);
  if (!s_Instance) {
    s_Instance = MakeRef<DieEffectConfigMgr>();
    s_Instance->ReloadConf();
  }
  return s_Instance;
}

void DieEffectConfigMgr::ClearCache() {
  FSP_TRACK(2806);
  s_Instance = nullptr;
}

// Of each name the first.
void DieEffectConfigMgr::ReloadConf() {
  FSP_TRACK(2807);
  const Ref<DieEffectAsset> asset(DieEffectAsset::GetAsset());
  m_map.clear();
  // Without the asset the map stays empty, and Find answers null.
  if (!asset) return;
  m_AssetList.push_back(asset);
  // An existing key is left alone: of entries "a", "b", "a" the third is ignored.
  for (const Ref<DieEffectConfig>& effect : asset->DieEffectList) m_map.try_emplace(effect->Idx, effect);
}

Ptr<DieEffectConfig> DieEffectConfigMgr::Find(const std::string& name) const {
  FSP_TRACK(2808);
  const Ref<DieEffectConfig>* effect = m_map.Find(name);
  return effect ? Ptr<DieEffectConfig>(*effect) : nullptr;
}

}  // namespace zarn
