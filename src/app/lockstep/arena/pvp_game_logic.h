#pragma once

#include <set>
#include <string>

#include "app/battle/map/interactable_obj.h"
#include "app/battle/player/drop_box_info.h"
#include "app/lockstep/driver/actor_pvp.h"
#include "app/lockstep/driver/fight_mode.h"
#include "engine/core/ordered_map.h"
#include "fixed/rect_fp.h"
#include "framework/core/singleton_behaviour.h"
#include "math/grid/stage_content_grid.h"
#include "math/physics/physics_utility.h"

namespace zarn {

class BattlePreloadBatch;
class PvpWorldMinimap;
class TriggerRegion;
class WorldRoomModelLogic;

// A boss of the arena. It stands outside until its time has come.
class BossInfo : public Object {
 public:
  int32_t state = 0;  // 1: in the fight
  Ptr<PlayerObj> obj;  // none once it is dead
  Fp2 bornPos;
  Fp bornTime;  // of the fight, in seconds
};

// Many players on one map of rooms: each for itself, or in teams. Grass hides them, poison drives them together, and one
// wins by leaving through a door. The sources tell the topics apart.
class PvpGameLogic : public Moxa::Core::SingletonBehaviour<PvpGameLogic>, public FightMode {
 public:
  using Places = List<Fp2>;

  Ptr<PvpWorldMinimap> m_minimap;
  UNSAVED Places bornList;                         // that nobody has yet
  UNSAVED OrderedMap<int32_t, Fp2> bornMap;        // by faction
  UNSAVED OrderedMap<int32_t, Places> exitMap;     // by the room's index, like the next one
  UNSAVED OrderedMap<int32_t, Places> treasureMap;
  UNSAVED Places activeExitList, activeTreasureList;
  int32_t lastExitRoomID = -1;                     // for scripts, like the next one
  int32_t mapSize = 25;
  std::string exitLinkEffect = "Scene/PVP_door_03";  // ends with whoever leaves
  bool selfEnd = false;                            // the local player is out
  int32_t m_aliveCount = 0;
  bool quitFight = false;
  Fp quitTime;                                     // 0: nobody counts, -1: it is over
  List<int32_t> grassIdList;                       // where the main player's side stands
  Fp grassTime;
  UNSAVED OrderedMap<PVPTRType, List<Ptr<TriggerRegion>>> triggerMap{
      {PVPTRType::GRASS, {}}, {PVPTRType::CS, {}}, {PVPTRType::TS, {}}};
  UNSAVED List<Ptr<InteractableObj>> interactableObjList;  // scripts add them
  int32_t m_curPoisonStep = 0, m_lastTimeLeft = 0;         // for scripts, like the next ones
  Fp m_hpTime, m_hpPoison;
  UNSAVED List<Ref<DropBoxInfo>> dropBoxInfoList, itemBoxInfoList;  // of this step
  List<int32_t> dropBoxIdList;
  UNSAVED List<Ref<BossInfo>> bossList;
  Fp transportTime, exitTimeCount;                 // of the door that the local player uses
  int32_t transportID = 0;
  Ptr<ActorPVP> m_selfPvpActor;
  std::string m_selfRunAnimName;
  float m_selfRunAnimTime = 0;                     // seconds that it lasts
  Fp2 m_localMoveDir;
  float m_localRunAnimTime = 0;
  bool LocalPreTest = false;                       // the local player's picture goes ahead of the logic
  bool m_poisonEffect = false;
  float m_poisonEffectTime = 0;
  UNSAVED List<Ptr<VFXEffectHub>> m_roomEffectList;
  Ref<StageContentGridRuntime> StageContentGrid = MakeRef<StageContentGridRuntime>();
  UNSAVED List<RectFp> m_allHeroViewportRangeCached;
  UNSAVED std::set<int32_t> m_notifiedBossInfoIds;  // whose coming was told

  PROPERTY bool PreloadFinished() const { return m_preloadFinished; }
  Ptr<PlayerObj> GetMainPlayer() const;  // whose view is shown
  static Fp GetFightAttrHp(int32_t) { return 1; }
  static Fp GetFightAttrAttack(int32_t) { return 1; }
  void UpdatePVPLogic(Fp dt) override;
  void UpdateTriggerLogic(Fp dt);

  // ---- Set-up
  void InitLogic(uint64_t selfUid, const List<Ref<PvpNetPlayerInfo>>& playerList) override;
  Ptr<PlayerObj> CreatePlayerPvP(int32_t heroID, Fp2 bornPos, const std::string& bornAction, const std::string& skinName,
                                 Ptr<ActorAttrBaseSet> attrBaseSet);
  Fp2 GetBornPosition(int32_t team);
  void ShowBoards() override;
  void ChangePvpSkillBtn();
  void InitializePvpMiniMap();

  // ---- Passive effects. None when they are refused
  static Ref<PlayerTriggerNode> AddTalents(Ptr<PlayerObj> player, int32_t id, int32_t quality, int32_t order, bool addSelf);
  static Ref<PlayerTriggerNode> AddBless(Ptr<PlayerObj> player, int32_t id, int32_t quality, bool active, int32_t timestamp);
  static Ref<PlayerTriggerNode> NewTriggerNodeByBless(int32_t id, int32_t quality, bool active);
  static Ref<PlayerTriggerNode> AddPotential(Ptr<PlayerObj> player, int32_t id, int32_t timestamp);
  static bool IsPotentialAvailable(Ptr<PlayerObj> player, int32_t id);

  // ---- Who acts, and who is seen
  void UpdateActorLogicalActivityAndVisibility();
  void UpdateActorLogicalActivity();
  void UpdateActorVisibility() override;
  bool IsSpecialActor(Ptr<PlayerObj> player) const;
  bool IsInBossList(Ptr<PlayerObj> player) const;
  void UpdateGrassLogic(Fp dt);
  static bool IsActorValid(Ptr<ActorBase> actor);  // it takes part in hiding

  // ---- Bosses and boxes
  void AddOneBoss(Ptr<PlayerObj> obj, Fp2 pos, int32_t time) override;
  void UpdateBossLogic(Fp dt);
  Ptr<PlayerObj> CreateTreasure(int32_t id, Fp2 pos, int32_t time);
  void DropBox(Ptr<PlayerObj> player, Ptr<PlayerObj> killer, const List<Ref<DropBoxInfo>>& boxList, bool combine);
  void DropBoxImpl(Ptr<PlayerObj> player, Ptr<PlayerObj> killer, Ref<DropBoxInfo> info, int32_t total, int32_t index);
  Ptr<Object> CreateDropBox(Ref<DropBoxInfo> info);
  void UpdateDropBoxLogic(Fp dt);
  void DropItemToKiller(Ptr<PlayerObj> deader, Ptr<PlayerObj> killerPl);
  void PlayerDropBox(Ptr<PlayerObj> deader, Ptr<PlayerObj> killer);

  // ---- How the match ends
  void NotifyPlayerDie(Ptr<PlayerObj> killer, Ptr<PlayerObj> deader);
  Ptr<PlayerObj> CreateTransport(Fp2 pos, int32_t waitTime, bool showMinimap);
  void DestroyTransport(Ptr<PlayerObj> obj);
  void EnterTransport(int32_t time, int32_t id);
  void ExitTransport();
  void PlayerExitFromDoor(Ptr<PlayerObj> playerObj, Ptr<PlayerObj> exitObj);
  void ExitSucceed();
  void UpdateSpecialLogic(Fp dt);
  void RequestQuitFight(int32_t type) override;
  void QuitFight(int32_t type) override;
  bool ChangeWatchPlayer();
  void SetWatchPlayer(Ptr<PlayerObj> player);

  // ---- What only this client sees
  HIDDEN void UpdateView(float delta) override;
  void UpdatePoisonEffect(float delta);
  bool IsSelfPlayerEnabled() const;
  void PlayerSelfDirChanged(Fp2 dir) override;
  void UpdateLocalDirChanged(float delta);

  // ---- What the battle asks
  Ptr<PlayerObj> MainPlayer() const override { return GetMainPlayer(); }
  void ChangeMonsterAttr(int32_t monsterId, ActorAttrBaseSet& attr) override;
  void OnDeath(Ptr<PlayerObj> killer, PlayerObj& dead) override;
  HIDDEN Ref<PlayerTriggerNode> AddBless(PlayerObj& hero, int32_t blessId, int32_t quality) override;
  void DropBoxes(PlayerObj& hero, const List<Ref<DropBoxInfo>>& boxes) override;
  void AddTriggerRegion(PVPTRType type, Ptr<TriggerRegion> region) override { triggerMap[type].push_back(region); }

 protected:
  void InitSingleton() override;
  void UninitSingleton() override;

 private:
  struct Preload;

  void BuildWorld();
  void BuildBackground();
  void FindPlaces(WorldRoomModelLogic& room);
  void CreateMember(int32_t index, const PvpNetPlayerInfo& member, uint64_t selfUid, BattlePreloadBatch& first,
                    BattlePreloadBatch& later);
  void GrantTalents(PlayerObj& hero, int32_t heroId, BattlePreloadBatch& batch);
  void ShowMember(PlayerObj& hero) const;
  void StartPreload(Ref<BattlePreloadBatch> first, Ref<BattlePreloadBatch> later);

  void OnPlayerDeath(Ptr<PlayerObj> killer, PlayerObj& dead);
  void OnMonsterDeath(Ptr<PlayerObj> killer, PlayerObj& dead);
  void Watch(Ptr<PlayerObj> player);
  void StopPrediction() const;
  void AwaitLogic(float delta) const;
};

}  // namespace zarn
