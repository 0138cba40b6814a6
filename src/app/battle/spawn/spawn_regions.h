/*
 * Holds the settings of a map's spawn places and the state they need while running. SpawnRegion
 * and its random group implement one provider interface, so a spawner can ask either for monsters,
 * count and positions in the same way. The group gets its children in Awake and has nothing to
 * offer before that. The remaining classes carry just settings and a type, and leave the choice of
 * monsters or treasure to their users.
 */
#pragma once

#include <string>

#include "app/battle/level_script/bll_script_manager.h"
#include "app/battle/spawn/spawn_monster_provider_region.h"
#include "math/support/game_utility.h"

namespace zarn {

// Decides how an index becomes a position. Grid and Ring depend on the index; Center, RandomX and
// RandomXY ignore it.
enum class SceneSpawnRegionGenPosType : int32_t { Center = 0, RandomX = 1, Grid = 2, Ring = 3, RandomXY = 4 };
enum class SpawnRegionWorkMode : int32_t { MonsterProvider = 0, PositionProvider = 1 };
// All makes one attempt for each entry of the list, Random1 a single attempt for a drawn entry.
enum class SceneSpawnRegionRandomType : int32_t { All = 0, Random1 = 1 };
// AutoPushFromGround pulls a place back towards the center when a wall stands between them; NoPush
// keeps it.
enum class SceneSpawnRegionCollisionProcType : int32_t { AutoPushFromGround = 0, NoPush = 1 };

// Monsters, and places for them inside its rectangle.
class SpawnRegion : public SpawnMonsterProviderRegion {
 public:
  SceneSpawnRegionGenPosType GenPosType = SceneSpawnRegionGenPosType::Center;
  // The first two serve Grid, the third Ring. Computing a place may overwrite them, raising grid
  // counts to at least 1 and segments to at least 2.
  int32_t GridXCount = 2, GridYCount = 2, RingSegments = 4;
  SpawnRegionWorkMode WorkMode = SpawnRegionWorkMode::MonsterProvider;
  // The order matters: without a random draw entry i goes to place i, and online it takes the
  // buffs of entry i in the fixed list.
  List<Ref<SpawnRegionMonsterItem>> FixedSpawnList;
  SceneSpawnRegionRandomType RandomType = SceneSpawnRegionRandomType::All;  // or one of them
  SceneSpawnRegionCollisionProcType CollisionProcType = SceneSpawnRegionCollisionProcType::AutoPushFromGround;
  int32_t Dir = 1;
  List<std::string> MonsterCates;  // that it takes where places are weighed
  float RandomWeight = 1;
  BLLEventCall SpawnCallBack;  // for each monster
  // Kept while its object is active in the hierarchy; otherwise it is dropped and looked up again
  // through BindTarget.
  UNSAVED Ptr<Transform> m_followTarget;
  GameUtility::SpecialTargetType BindTarget = GameUtility::SpecialTargetType::None;  // whom it follows
  std::string BindTargetName;
  // Added to the target's position at each move. The fixed-point position uses the offset of
  // SpawnRegionFixed instead.
  Vector3 PosOffset;
  // Awake sets it to None for a region under a random group.
  UNSAVED MapElementType m_mapElementTypeCached = MapElementType::SpawnRegion;

  PROPERTY MapElementType Type() const override { return m_mapElementTypeCached; }
  // Has no effect, as the type depends on the region's place in the hierarchy.
  void SetType(MapElementType) override {}
  PROPERTY Ptr<Transform> FollowTarget();
  void SetFollowTarget(Ptr<Transform> target) { m_followTarget = target; }

  HIDDEN Attempts GetMonstersToSpawn() override;
  HIDDEN Attempts GetMonstersForPreload() override;
  int32_t GetMonsterToSpawnCount() override;
  HIDDEN Attempts GetAllPossibleMonsters() override;
  void MonsterSpawnCallBack(Ptr<PlayerObj> monster) override;
  bool IsRandom() override { return RandomType == SceneSpawnRegionRandomType::Random1; }
  Fp2 GetSpawnPos(int32_t index) override;
  void UpdateRegionPosition() override;

  Fp2 generateSpawnPosByIndex(int32_t index);
  Fp2 GetPosOutsideWall(Fp2 position) const;
  List<Fp2> GetAllLocations();
  int32_t GetLocationCount() const;

  HIDDEN void Awake() override;

 private:
  Fp2 HalfSize() const;
  SpawnMonsterAttemptItem AttemptOf(int32_t entry, int32_t place);
  SpawnMonsterAttemptItem Draw(bool withPlace);
};

// One of the regions below it, drawn once.
class SpawnRegionRandomGroup : public SpawnMonsterProviderRegion {
 public:
  UNSAVED List<Ptr<SpawnRegion>> m_subCached;
  // -1 until a region is first needed, then an index into m_subCached. Awake rebuilds the list and
  // resets this together, which keeps the index in range.
  UNSAVED int32_t m_RandCached = -1;

  PROPERTY MapElementType Type() const override { return MapElementType::SpawnRegion; }
  void SetType(MapElementType) override {}

  HIDDEN Attempts GetMonstersToSpawn() override;
  // Settles the group's pick, so the region that is preloaded is also the one spawned later. It
  // takes the full spawning path and thus moves that region and computes positions too.
  HIDDEN Attempts GetMonstersForPreload() override { return GetMonstersToSpawn(); }
  int32_t GetMonsterToSpawnCount() override;
  HIDDEN Attempts GetAllPossibleMonsters() override;
  void MonsterSpawnCallBack(Ptr<PlayerObj> monster) override;
  // True because the region is drawn; the region itself may still give its whole list.
  bool IsRandom() override { return true; }
  Fp2 GetSpawnPos(int32_t index) override;
  void UpdateRegionPosition() override;

  HIDDEN void Awake() override;

 private:
  Ptr<SpawnRegion> getRandomSpawnRegion();
};

// For spawners that draw monsters by what they are worth.
class SpawnRegionByPoolAndScore : public LogicRegion {
 public:
  float ScoreRatioMin = 1, ScoreRatioMax = 1;
  List<std::string> RandCates;
  int32_t MinScore = 1, MaxCount = 999;
  ActorFaction Faction = ActorFaction::Monster;

  PROPERTY MapElementType Type() const override { return MapElementType::SpawnRegion; }
  void SetType(MapElementType) override {}
};

// Where an arena room has its monster, drawn from these kinds. With a time, it comes then, as a boss.
class SpawnRegionPvp : public MapElement {
 public:
  List<std::string> RandCates;
  int32_t bornTime = 0;

  PROPERTY MapElementType Type() const override { return MapElementType::SpawnRegion; }
  void SetType(MapElementType) override {}
  void SnapToGround() {}  // for authoring only
};

// Where an arena room has its treasure.
class SpawnTreasurePvp : public MapElement {
 public:
  // The same type as monster regions, so the type alone does not tell a treasure from them.
  PROPERTY MapElementType Type() const override { return MapElementType::SpawnRegion; }
  void SetType(MapElementType) override {}
  void SnapToGround() {}
};

}  // namespace zarn
