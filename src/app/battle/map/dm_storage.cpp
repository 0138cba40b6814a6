/*
 * Loads the map asset found under MapDataPath plus the stage's name, passing the current battle
 * along, and returns its monster list.
 */
#include "app/battle/map/dm_storage.h"

#include "app/battle/core/battle_base.h"
#include "framework/asset/asset_manager.h"

namespace zarn {

List<Ref<DMMonsterData>> DMUtil::GetDynamicMonsterDatasForOneStage(const std::string& stage) {
  const auto map = Moxa::Asset::AssetHelper::LoadAsset<DMStorage>(DMDefine::MapDataPath + stage, BattleBase::Cur);
  return map ? map->MonsterList : List<Ref<DMMonsterData>>();
}

}  // namespace zarn
