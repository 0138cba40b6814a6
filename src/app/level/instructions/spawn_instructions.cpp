// Waves of monsters.
#include <algorithm>

#include "app/battle/action/expression/expression.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/level_script/bll_container.h"
#include "app/battle/map/fixed_mirrors.h"
#include "app/battle/map/stage_map_model.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/spawn/npc_spawn_process_mgr.h"
#include "app/battle/spawn/random_spawn.h"
#include "app/level/instructions/level_instructions.h"
#include "app/level/instructions/line_tools.h"
#include "config/xlsx_fixed_point/monster_in_stage_config.h"
#include "framework/debug/log_tool.h"
#include "host/utility/extension.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

using Status = BLLInstructionStatus;

// A queue of monsters that comes into the fight in batches. From its loading on, what is still to come counts for its
// group: so the queue is made when somebody first asks for it.
class BLLInstruction_SpawnMonsterQueuedBase : public BLLInstruction_Implement, public IBattleNPCSpawnProcess {
 public:
  using Queue = List<SpawnMonsterAttemptItem>;

  // Forget comes first because instructions are recycled: MergeFrom must fill a fresh set, or the
  // parameters of an earlier line would reach these monsters too. Registration comes last, when
  // group and counters are already set.
  void OnLoadDone(Ptr<BLLInstruction> line) override {
    BLLInstruction_Implement::OnLoadDone(line);
    Forget();
    m_group = line->GetParamInt("Group");
    m_interval = line->GetParamFp("Interval");
    m_spawnCountPerInterval = line->GetParamInt("NumPerBatch");
    m_maxCountInScene = line->GetParamInt("MaxNum");
    m_SpawnParamSet->MergeFrom(line->ParamSet);
    Begin();
    if (BattleBase::Cur) BattleBase::Cur->NPCSpawnProcessMgr->RegNPCSpawnProcess(this);
  }
  // MakeQueue keeps a queue that was already made for an earlier question, so the monsters
  // reported as still to come are the ones that appear. Begin sets the cursor back, so a second
  // start without a recycle goes through the same queue again.
  BLLInstructionStatus DoStart() override {
    MakeQueue();
    Begin();
    return Status::Running;
  }
  BLLInstructionStatus DoUpdate(Fp dt) override {
    // Spawned entries stay in the list and only the cursor moves. Empty therefore means that
    // nothing was ever queued, not that the queue is used up.
    if (m_QueuedSpawnList.empty()) return Status::Fail;
    m_lastSpawnEllaps += dt;
    if (m_lastSpawnEllaps < m_interval) return Status::Running;
    // The timer restarts from zero and drops the overshoot. With an interval of 2 and updates of
    // 0.75, a batch comes at 2.25 and the extra 0.25 is lost.
    m_lastSpawnEllaps = {};
    // Success means that the last monster has been handed out, not that the monsters are dead.
    return SpawnBatch() ? Status::Succ : Status::Running;
  }
  void DoEnd() override { Unregister(); }
  void OnDisable() override { Unregister(); }
  void OnRecycle() override {
    Unregister();
    Forget();
  }

  int32_t GetGroup() const override { return m_group; }
  // Even this count can build the queue, since it goes through GetQueuedDetail.
  int32_t GetQueueCount() override { return GetQueuedDetail().Count(); }
  Fp2 GetPos() const override { return {}; }
  const List<int32_t>& GetQueuedId() override {
    s_tmpList.clear();
    for (const Ref<SpawnRegionMonsterItem>& monster : GetQueuedDetail()) s_tmpList.push_back(monster->MonsterID);
    return s_tmpList;
  }
  // Holds what the cursor has not reached yet. The list is shared by all queues, so the next call
  // on any of them overwrites it: use it at once and don't keep the reference.
  const List<Ref<SpawnRegionMonsterItem>>& GetQueuedDetail() override {
    s_tmpDetailList.clear();
    // A line whose holder is disabled reports nothing and doesn't draw its queue yet.
    if (!m_parent || !m_parent->Parent || !m_parent->Parent->HolderEnabled()) return s_tmpDetailList;
    MakeQueue();
    for (int i = m_spawnedCountCur; i < m_QueuedSpawnList.Count(); ++i) s_tmpDetailList.push_back(m_QueuedSpawnList[i].Data);
    return s_tmpDetailList;
  }

 protected:
  // Called by MakeQueue alone, during a battle and while the list is empty. An empty result isn't
  // remembered, so the next request calls it again.
  virtual Queue regenerateMonsterQueue() = 0;
  // Asked at the moment of spawning, so an override can answer with a place that has changed since
  // the queue was made.
  virtual Fp2 getSpawnPos(const SpawnMonsterAttemptItem& attempt) { return attempt.Pos; }

  // The queue is a copy, but Data is a reference: the AI is written into the monster items
  // themselves. Without the parameter each monster keeps its own AI.
  Queue WithAI(Queue queue) const {
    const std::string ai = m_parent->GetParamString("AI");
    for (const SpawnMonsterAttemptItem& attempt : queue) {
      if (!ai.empty()) attempt.Data->AI = ai;
    }
    return queue;
  }

 private:
  // The actor's body serves somebody else later.
  struct Spawned {
    Ptr<PlayerObj> monster;
    // The UniqueId at the time of spawning. If the body has another one by now, it belongs to
    // somebody else.
    int32_t id;

    // The order matters: the pointer and the id are checked before the model and the attributes,
    // so the HP of a body's next user is never taken for that of this monster.
    bool IsGone() const {
      return !monster || monster->UniqueId != id || !monster->ActorModel || !monster->ActorModel->isActiveAndEnabled() ||
             monster->Attr->IsHPZero();
    }
  };

  // The only place that fills the queue. It does nothing without a battle, so a question asked too
  // early doesn't leave a wrong queue behind.
  void MakeQueue() {
    if (m_QueuedSpawnList.empty() && BattleBase::Cur) m_QueuedSpawnList = regenerateMonsterQueue();
  }
  void Begin() {
    m_spawnedCountCur = 0;
    // Large enough to make the first batch due at the first update, for intervals up to 999.
    m_lastSpawnEllaps = 999;
    m_SpawnedPlayersList.clear();
  }
  void Forget() {
    m_QueuedSpawnList.clear();
    m_SpawnedPlayersList.clear();
    // A new set instead of emptying the old one: the old one was passed along with earlier
    // monsters and stays as it was.
    m_SpawnParamSet = MakeRef<ParamSet>();
  }
  // DoEnd, OnDisable and OnRecycle all come here, so the manager may be asked more than once for
  // the same queue. The battle may also be gone by then.
  void Unregister() {
    if (BattleBase::Cur && BattleBase::Cur->NPCSpawnProcessMgr)
      BattleBase::Cur->NPCSpawnProcessMgr->UnregNPCSpawnProcess(this);
  }

  // True once the queue is over.
  bool SpawnBatch() {
    // The gone ones leave the list first, so that their places under MaxNum are free for this
    // batch.
    std::erase_if(m_SpawnedPlayersList, [](const Spawned& one) { return one.IsGone(); });
    // With 7 queued and 3 per batch, the batches are 3, 3 and 1, and the third returns true. With
    // 6 queued the second already does, because the cursor is checked before the batch limit.
    for (int32_t i = 0; m_spawnedCountCur < m_QueuedSpawnList.Count(); ++i) {
      // A MaxNum below 1 means no limit. With MaxNum 5, 4 alive and 3 per batch, one monster comes
      // and the other two wait for a later batch.
      const bool isFull = m_maxCountInScene >= 1 && m_SpawnedPlayersList.Count() >= m_maxCountInScene;
      // NumPerBatch must be at least 1, or the cursor never moves.
      if (i >= m_spawnCountPerInterval || isFull) return false;
      // The cursor moves on before the attempt, so a monster that can't be made is skipped and not
      // tried again.
      Spawn(m_QueuedSpawnList[m_spawnedCountCur++]);
    }
    return true;
  }
  // Works on a copy: the place found here doesn't change the queue, which may be run through
  // again.
  void Spawn(SpawnMonsterAttemptItem attempt) {
    attempt.Pos = getSpawnPos(attempt);
    // Must follow getSpawnPos, which replaces the position.
    if (m_parent->GetParamFlag("SnapToGround")) attempt.Pos = BattleUtils::SnapToGroundSimple(attempt.Pos);
    const Ptr<PlayerObj> monster = BattleUtils::SpawnMonsterBySpawnRegionOutputItem(attempt, m_group, m_SpawnParamSet);
    // A failed spawn takes no place under MaxNum, and its source isn't told.
    if (!monster) return;
    m_SpawnedPlayersList.push_back({monster, monster->UniqueId});
    if (m_parent->GetParamFlag("NoCount")) monster->Attr->SetResistance(ActorAttrResistance::NoDieCount, true);
    if (attempt.Source) attempt.Source->MonsterSpawnCallBack(monster);
  }

  static inline List<int32_t> s_tmpList;
  static inline List<Ref<SpawnRegionMonsterItem>> s_tmpDetailList;

  int32_t m_group = 0, m_spawnCountPerInterval = 0, m_maxCountInScene = 0;
  int32_t m_spawnedCountCur = 0;  // the next of the queue
  Fp m_interval, m_lastSpawnEllaps;
  Ref<ParamSet> m_SpawnParamSet = MakeRef<ParamSet>();  // what each monster starts with
  Queue m_QueuedSpawnList;
  List<Spawned> m_SpawnedPlayersList;  // who was alive at the last batch
};

// ---- What a region lists

class BLLInstruction_SpawnFixRegionPlayers : public BLLInstruction_SpawnMonsterQueuedBase {
 public:
  // Checked before the timer in each update: if the region is lost or switched off, the line fails
  // even with monsters left in the queue.
  BLLInstructionStatus DoUpdate(Fp dt) override {
    if (!m_SpawnRegion || !m_SpawnRegion->gameObject().activeInHierarchy()) return Status::Fail;
    return BLLInstruction_SpawnMonsterQueuedBase::DoUpdate(dt);
  }
  void OnRecycle() override {
    BLLInstruction_SpawnMonsterQueuedBase::OnRecycle();
    // Otherwise the next line to use this object would keep the old region, as the search below
    // runs only without one.
    m_SpawnRegion = nullptr;
  }

 private:
  Queue regenerateMonsterQueue() override {
    if (!m_SpawnRegion) {
      m_SpawnRegion =
          Cast<SpawnMonsterProviderRegion>(RegionInStage(*m_parent, RegionName(m_parent->GetParamString("Pos"))));
    }
    // No region gives an empty queue, which makes the line fail at its first update.
    return m_SpawnRegion ? WithAI(m_SpawnRegion->GetMonstersToSpawn()) : Queue();
  }
  // It may move.
  Fp2 getSpawnPos(const SpawnMonsterAttemptItem& attempt) override {
    if (!m_SpawnRegion) return {};
    // Must come before GetSpawnPos, which would otherwise answer for the place where the region
    // was.
    m_SpawnRegion->UpdateRegionPosition();
    return m_SpawnRegion->GetSpawnPos(attempt.IndexInRegion);
  }

  Ptr<SpawnMonsterProviderRegion> m_SpawnRegion;
};

// ---- What the table of monsters in stages has for a score

struct RegionLocationAndSpawnedCount {
  Ptr<SpawnRegion> Source;
  int32_t Index = 0;
  Fp Weight;
  // Counts monsters assigned while the queue is drawn, not those that have appeared.
  int32_t Spawned = 0;
};

// Shares TotalScore out among categories, draws one kind of monster for each, and spreads them
// over the locations of the regions. All of it is settled when the queue is made, places included.
class BLLInstruction_SpawnFromMonsterStageConfig : public BLLInstruction_SpawnMonsterQueuedBase {
 private:
  using Util = BattleSpawnMonsterInStageConfigUtil;

  Queue regenerateMonsterQueue() override {
    List<Ptr<SpawnRegion>> regions;
    for (const std::string& name : m_parent->GetParamNames("RegionGroup")) {
      const auto region = Cast<SpawnRegion>(ElementInStage(*m_parent, name));
      // Regions with another WorkMode are left out, as are names that lead to no region.
      if (region && region->WorkMode == SpawnRegionWorkMode::PositionProvider) regions.push_back(region);
    }
    m_LocationAndCountCached = LocationsOf(regions);
    // DrawLocation needs at least one location to choose from.
    if (m_LocationAndCountCached.empty()) return {};
    Queue queue;
    for (const auto& category : Util::CateWeightMapFromRegions(regions, m_parent->GetParamInt("TotalScore", 1))) {
      AddMonsters(*category, queue);
    }
    // The categories were appended one after the other; without mixing, each would arrive as a
    // block. The loop stops before the last entry, which has none after it to swap with.
    for (int i = 0; i < queue.Count() - 1; ++i)
      std::swap(queue[i], queue[BattleUtils::RandomRangeInt(i + 1, queue.Count())]);
    return queue;
  }

  static List<RegionLocationAndSpawnedCount> LocationsOf(const List<Ptr<SpawnRegion>>& regions) {
    List<RegionLocationAndSpawnedCount> locations;
    for (const Ptr<SpawnRegion>& region : regions) {
      // Online the weight of a SpawnRegionFixed goes first. Offline, or without that component,
      // the region's own weight is converted.
      const auto fixed = PvpDefine::IsOnlineMode() ? region->GetComponent<SpawnRegionFixed>() : nullptr;
      const Fp weight = fixed ? fixed->RandomWeight : Fp(region->RandomWeight);
      // Each location carries the full weight of its region, so a region with 3 locations is three
      // times as likely as one with a single location of equal weight.
      for (int32_t i = 0; i < region->GetLocationCount(); ++i) locations.push_back({region, i, weight});
    }
    return locations;
  }

  // As many of one kind as its score allows. What is worth nothing would come without end.
  void AddMonsters(const Util::CateWeightScore& category, Queue& queue) {
    const auto row = Util::GetRandomSpawnByCateAndScore(category.Cate, category.Score);
    if (!row) return;
    if (row->MonsterScore() <= 0) {
      return Moxa::Debug::LogTool::LogError("GamePlay",
                                            m_parent->Place() + ": a monster without a score in " + category.Cate);
    }
    // Rounded, so the score can be overshot: 11 with monsters of 4 gives 2.75, so 3 monsters worth
    // 12. A score of 1 gives 0.25, so none.
    const auto count = static_cast<int32_t>(Fp::Round(Fp(category.Score) / Fp(row->MonsterScore())));
    for (int32_t i = 0; i < count; ++i) queue.push_back(AttemptOf(*row, DrawLocation(category.Cate)));
  }

  // One of those that were used least.
  RegionLocationAndSpawnedCount& DrawLocation(const std::string& category) {
    int32_t least = 999;
    List<RegionLocationAndSpawnedCount*> choices;
    for (RegionLocationAndSpawnedCount& location : m_LocationAndCountCached) {
      least = std::min(least, location.Spawned);
      // Pointers into the cached list, so that the count raised below stays for the next draw. The
      // list must not grow or shrink meanwhile.
      choices.push_back(&location);
    }
    const auto weigh = [&](const RegionLocationAndSpawnedCount* location) {
      // With counts of 1, 0 and 1 only the middle location keeps its weight, provided its region
      // accepts the category. This needs the final minimum, so it runs after the loop.
      return location->Source->MonsterCates.Contains(category) && location->Spawned <= least ? location->Weight : Fp::Zero;
    };
    const Fp draw = BattleUtils::Random01();
    RegionLocationAndSpawnedCount& chosen = *GameUtility::SingleRandom(choices, weigh, draw);
    ++chosen.Spawned;
    return chosen;
  }

  static SpawnMonsterAttemptItem AttemptOf(const MonsterInStageConfigFixedPointWrap& row,
                                           const RegionLocationAndSpawnedCount& location) {
    const auto monster = MakeRef<SpawnRegionMonsterItem>();
    monster->MonsterID = row.MonsterId();
    monster->AI = row.AiRes();
    monster->BornAct = row.BornAction();
    SpawnMonsterAttemptItem attempt{.Source = location.Source, .Data = monster};
    // The place is fixed here. This class keeps the base getSpawnPos, so a region that moves later
    // isn't followed.
    attempt.Pos = location.Source->GetSpawnPos(location.Index);
    attempt.Dir = Fp(location.Source->Dir);
    attempt.Buffs = BuffsFromBriefStrings(row.BuffList());
    return attempt;
  }

  // Filled anew with each queue, so the counts start from zero.
  List<RegionLocationAndSpawnedCount> m_LocationAndCountCached;
};

// ---- What a pool has for a score, where the stage has room

class BLLInstruction_SpawnMonstersFromPool : public BLLInstruction_SpawnMonsterQueuedBase {
 public:
  void OnLoadDone(Ptr<BLLInstruction> line) override {
    BLLInstruction_SpawnMonsterQueuedBase::OnLoadDone(line);
    ExpValue score;
    // Evaluated once, on loading: values that change afterwards don't alter the score.
    ExpressionCache::GetExpression(line->GetParamString("Score"))->Eval(score);
    m_Score = score.ToInt();
  }

 private:
  Queue regenerateMonsterQueue() override {
    List<Ptr<SpawnRegionByPoolAndScore>> regions;
    RectFp bounds;
    for (const std::string& name : m_parent->GetParamNames("Pos")) {
      const auto region = Cast<SpawnRegionByPoolAndScore>(RegionInStage(*m_parent, name));
      if (!region) continue;
      // The first region found sets the bounds; merging it with the default rectangle would bring
      // in an area that no region has.
      bounds = regions.empty() ? region->GetGlobalRectFp() : Extension::MergeRectFp(bounds, region->GetGlobalRectFp());
      regions.push_back(region);
    }
    if (regions.empty()) {
      Moxa::Debug::LogTool::LogError("GamePlay", "regenerateMonsterQueue, no rgn ");
      return {};
    }
    const auto points = BattleRandomSpawnUtils::GetSpawnPointsByBounds(Root()->StageMapModel, bounds);
    return WithAI(BattleRandomSpawnUtils::GetRandomNpcSpawnsByPoolAndSpawnPoints(m_parent->GetParamString("Pool"), m_Score,
                                                                                 regions, points));
  }

  int32_t m_Score = 0;
};

}  // namespace

void AddSpawnInstructions(InstructionKinds& kinds) {
  using Kind = BLLInstructionFunc;
  using Is = InstructionKinds::Is;

  // Further parameters go to the monsters.
  const auto addQueue = [&](InstructionKinds::Row& row) -> InstructionKinds::Row& {
    // TakesAll lets unlisted parameters through; OnLoadDone merges the whole set of the line into
    // what the monsters get.
    return row.TakesAll().Takes({{"Group", Is::Whole},
                                 {"Interval", Is::Number},
                                 {"NumPerBatch", Is::Whole},
                                 {"MaxNum", Is::Whole},
                                 {"AI", Is::BehaviourTree},
                                 {"NoCount", Is::Flag},
                                 {"SnapToGround", Is::Flag}});
  };
  addQueue(kinds.Add<BLLInstruction_SpawnFixRegionPlayers>(Kind::SpawnFixRegionPlayers)).Takes({"Pos"});
  addQueue(kinds.Add<BLLInstruction_SpawnFromMonsterStageConfig>(Kind::SpawnFromMonsterStageConfig))
      .Takes({"RegionGroup", {"TotalScore", Is::Whole}});
  addQueue(kinds.Add<BLLInstruction_SpawnMonstersFromPool>(Kind::SpawnMonstersFromPool)).Takes({"Pos", "Pool", "Score"});
}

}  // namespace zarn
