#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/core/list.h"
#include "engine/core/pointers.h"

namespace zarn {

// What a battle is made with, and what it enters a stage with. Scripts and scenes fill it in.
class BattleContextBase : public Object {
 public:
  std::string BattleJsClass = "GamePlay/Battle/BattleJs";
  int32_t HeroID = 103501, SkinID = 0;
  int32_t RandSeed = 0;
  std::string Stage = "Stage01/101001";
  int32_t DefaultMonsterLevel = 1, DefaultMonsterBossLevel = 1;
  int32_t TestMonsterLevelStageIndex = 1;
  List<std::string> TestStageList{"Stage01/101001"};
  bool IsExpertMode = false;
  bool IsWorld = false;  // of rooms, instead of a stage
  bool UseDynamicMap = false;
  std::string WorldName;
  bool EditorCameraZLevelSet = false;

  Ref<BattleContextBase> Clone() const;  // without the skin, the world and the test stages
  std::string ToString() const;
};

}  // namespace zarn
