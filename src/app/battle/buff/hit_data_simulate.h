#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"
#include "engine/core/ordered_map.h"

namespace zarn {

// Hits that no action describes: buffs and scripts call for them by name.
class HitDataSimulateAsset : public DataAsset {
 public:
  List<Ref<ActionHitData>> HitDatatList;

  static Ptr<HitDataSimulateAsset> GetAsset();  // none when it is missing
  HIDDEN void OnLoaded() override;
};

class HitDataSimulateConfigMgr : public Object {
 public:
  HIDDEN OrderedMap<std::string, Ref<ActionHitData>> m_map;
  List<Ref<HitDataSimulateAsset>> m_AssetList;  // kept loaded

  PROPERTY static Ptr<HitDataSimulateConfigMgr> Instance();
  static void ClearCache();
  void ReloadConf();
  Ref<ActionHitData> Find(const std::string& id) const;
};

}  // namespace zarn
