#pragma once

#include <string>

#include "app/battle/spawn/spawn_attempt.h"
#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"

namespace zarn {

class DMEntity;

struct DMDefine {
  static inline const std::string MapDataPath = "GamePlay/Map/DynamicMap/Map/", ElementPath = "GamePlay/Map/Element/Prefab/";
  static constexpr float MonsterSpawnByViewportShrinkDist = 3;
  static constexpr float UPDATE_ENTITYVIEWPORT_DISTANCE = 5;
  static constexpr float VIEWPORT_MARGIN = 10;
};

// Something that a dynamic map finds by its place.
class IDMObject {
 public:
  virtual ~IDMObject() = default;
  virtual Vector3 GetCenter() const = 0;
  virtual Vector3 GetSize() const = 0;
  virtual Rect GetRect() const = 0;
};

// A monster that waits in a dynamic map for somebody to come near.
class DMMonsterData : public Object, public IDMObject {
 public:
  int32_t UniqueId = 0;
  int32_t MonsterID = 0;
  Vector2 Pos;
  int32_t Dir = 0;
  ActorFaction Faction = ActorFaction::None;
  std::string AI;  // instead of its own
  std::string BornAct;
  List<BuffAddConfig> Buffs;
  BattlePlayerObjTypeForSpecialMode TypeForSpecialMode = BattlePlayerObjTypeForSpecialMode::None;
  std::string IdForSpecialMode;
  std::string Tag;  // several, with commas
  std::string GameObjectName;
  bool IsPortalTeleport = false;
  UNSAVED Rect PosRect;

  void LoadPostProc() { PosRect = {Pos.x, Pos.y, 0, 0}; }
  Vector3 GetCenter() const override { return {Pos.x, Pos.y, 0}; }
  Vector3 GetSize() const override { return {}; }
  Rect GetRect() const override { return PosRect; }
};

struct DMKeyPointData {
  std::string Stage, Name;
  Vector2 Pos;
  std::string Params;
};

// What stands in a dynamic map.
class DMStorage : public DataAsset {
 public:
  List<Ref<DMEntity>> EntityList;
  List<Ref<DMMonsterData>> MonsterList;
  List<DMKeyPointData> KeyPoints;
};

struct DMUtil {
  static inline int32_t DisplayRadius = 30;

  static List<Ref<DMMonsterData>> GetDynamicMonsterDatasForOneStage(const std::string& stage);  // none without its map
};

}  // namespace zarn
