// Questions about the fight. Their answers are for If, While and triggers.
#include <algorithm>

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_statistic.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/level_script/bll_container.h"
#include "app/battle/level_script/bll_script_manager.h"
#include "app/battle/level_script/bll_trigger.h"
#include "app/battle/level_script/get_var_util.h"
#include "app/battle/level_script/trigger_region.h"
#include "app/battle/map/stage_map_model.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/battle/player/trigger/player_trigger_node.h"
#include "app/battle/spawn/npc_spawn_process_mgr.h"
#include "app/level/instructions/level_instructions.h"
#include "app/level/instructions/line_tools.h"
#include "framework/native/criteria.h"
#include "host/utility/extension.h"

namespace zarn {
namespace {

using Answer = std::optional<bool>;  // none: the line fails

// Whether a number lies within "Min" and "Max".
bool IsInRange(Line line, Fp value, Fp most = {}) {
  // Kept whatever the answer is, so the number itself can be used afterwards. Both ends belong to
  // the range: "Min" 1 and "Max" 3 accept 3. Without "Max" the limit is what the caller gave, and
  // that is zero unless it says otherwise.
  line.m_lastResult = value;
  return line.GetParamFp("Min") <= value && value <= line.GetParamFp("Max", most);
}

bool IsBattle(BattleState state) { return BattleBase::Cur && BattleBase::Cur->BattleState == state; }

bool HasTriggerEnded(Line line) {
  const Ptr<BLLContainer> root = line.Root();
  const std::string name = line.GetParamString("Name");
  // A missing container, name or trigger simply counts as not ended; the line doesn't fail.
  const Ptr<BLLTrigger> trigger = root && !name.empty() ? root->FindTrigger(name) : nullptr;
  return trigger && trigger->Status == BLLTriggerStatus::Ended;
}

// ---- Groups of monsters

int32_t CountToCome(int32_t group) {  // and those that are there
  // Without a battle there is nobody to come, so IsGroupClear says yes then.
  return BattleBase::Cur ? BattleBase::Cur->NPCSpawnProcessMgr->GetAliveNPCCountByGroup(group) : 0;
}

bool IsGroupClear(Line line) { return CountToCome(line.GetParamInt("Group")) < 1; }

List<int32_t> GroupsIn(Line line) {
  List<int32_t> groups;
  Extension::String2IntList(line.GetParamString("Group"), groups);
  return groups;
}

bool IsRemainInRange(Line line) {
  int32_t count = 0;
  // Adds up group by group, so a group that stands twice in the list counts twice.
  // IsPresentInRange goes by actors instead and counts each of them once.
  for (const int32_t group : GroupsIn(line)) count += CountToCome(group);
  return IsInRange(line, count);
}

// Those who just died count until they are gone, those who are still to come don't.
bool IsPresentInRange(Line line) {
  const List<int32_t> groups = GroupsIn(line);
  int32_t count = 0;
  if (BattleBase::Cur) {
    for (const Ref<ActorBase>& actor : BattleBase::Cur->PlayerObjMgr->ActorList) {
      const Ptr<PlayerObj> player = actor->AsPlayer();
      if (!player || !groups.Contains(player->GroupID)) continue;
      // A main hero who is his own root caster is left out even if his group matches. One that has
      // another root caster counts like any other member.
      const bool isMainHero = player->PlayerObjType == PlayerObjType::MainHero && player->RootCaster() == player;
      if (!isMainHero) ++count;
    }
  }
  return IsInRange(line, count);
}

// ---- Regions

Answer IsRegionEntered(Line line) {
  const Ptr<BLLContainer> root = NeedRoot(line);
  if (!root || !root->StageMapModel || !BattleBase::Cur) return false;
  // Once the battle has ended the line fails instead of saying no, unless it asks to go on.
  if (IsBattle(BattleState::End) && !line.GetParamFlag("EnableWhenBattleEnds")) return {};
  const auto region = Cast<TriggerRegion>(RegionInStage(line, line.GetParamString("Name")));
  return region && region->IsTriggering;
}

Answer IsRegionEnteredOften(Line line) {
  const auto region = Cast<TriggerRegion>(RegionInStage(line, line.GetParamString("Name")));
  // A missing region fails here, whereas IsRegionEntered takes it for a no.
  if (!region) return {};
  const int32_t times = region->TriggerEnterCount;
  // Without "Max" up to 99 times are accepted.
  return line.GetParamInt("Min") <= times && times <= line.GetParamInt("Max", 99);
}

bool IsTeamInBounds(Line line) {
  if (!NeedRoot(line) || !BattleBase::Cur) return false;
  const auto region = Cast<BoundsRegion>(RegionInStage(line, line.GetParamString("Name")));
  const List<Ptr<PlayerObj>> players = BattleBase::Cur->GetAllMainPlayers();
  // An empty team has to be refused here, as all_of would say yes to it.
  if (!region || players.empty()) return false;
  const Fp margin = line.GetParamFp("Margin", 3);
  const RectFp whole = region->GetGlobalRectFp();
  // The margin is taken off on the left and the right only. A region from 0 to 20 with a margin of
  // 3 leaves 3 to 17, and the height stays whole.
  const RectFp bounds(whole.xMin() + margin, whole.yMin(), whole.width() - margin * 2, whole.height());
  return std::ranges::all_of(players, [&](const Ptr<PlayerObj>& player) {
    const RectFp body = player->GlobalSceneColliderRect();
    // Two opposite corners are enough: if both lie inside, so does the rest of the body.
    return bounds.Contains({body.xMin(), body.yMin()}) && bounds.Contains({body.xMax(), body.yMax()});
  });
}

// ---- Actors

Answer IsValueInRange(Line line) {
  const Ptr<ActorBase> actor = FirstOf(line, "ID");
  Fp value;
  // A value that can't be read fails the line, so it isn't mistaken for one out of range.
  if (!actor || !ActorUtil::GetPlayerValue(actor->AsPlayer(), line.GetParamEnum<PlayerValueType>("ValueType"), value))
    return {};
  return IsInRange(line, value);
}

Answer IsActing(Line line) {
  // Nobody to ask fails the line; somebody in another action is a plain no.
  if (line.GetParamPlayers("ID").empty()) return {};
  const Ptr<ActorBase> actor = FirstOf(line, "ID");
  return actor && line.GetParamNames("Action", true).Contains(actor->ActionMgr->CurrentActionName());
}

// Adds up the HPR of those who are there and compares the sum, not an average. Actors who are no
// players, or whose value can't be read, add nothing.
bool IsTotalHprInRange(Line line) {
  Fp total;
  for (const Ptr<ActorBase>& actor : line.GetParamPlayers("ID")) {
    Fp part;
    if (actor && actor->AsPlayer() && ActorUtil::GetPlayerValue(actor->AsPlayer(), PlayerValueType::HPR, part))
      total += part;
  }
  if (line.GetParamFlag("IncludeNotSpawned")) {
    // Each monster still to come counts as 1. Two present at 0.5 and 0.25 with two to come make
    // 2.75.
    total += Fp(BLLInstruction_GetVarUtil::GetUnSpawnedMonsterCountByParam(line.GetParamString("ID"), &line));
  }
  return IsInRange(line, total);
}

Answer IsLossInRange(Line line) {
  const std::string tag = line.GetParamString("Tag");
  if (tag.empty()) return {};
  Fp loss;
  if (BattleBase::Cur && BattleBase::Cur->Statistics) {
    const auto& losses = BattleBase::Cur->Statistics->Data->DamageHPROnMonsterWithTagInStage;
    // A tag without an entry has lost nothing so far and is compared as 0.
    if (const auto found = losses.find(tag); found != losses.end()) loss = found->second;
  }
  // A missing "Max" means no upper limit here.
  return IsInRange(line, loss, Fp::MaxValue);
}

// Whether somebody has something, or with "CheckHave" off, that nobody has it.
template <class F> bool DoTheyHave(Line line, F&& has) {
  const auto actors = line.GetParamPlayers("ID");
  const bool someoneHas = std::ranges::any_of(actors, [&](const Ptr<ActorBase>& actor) {
    const Ptr<PlayerObj> player = actor ? actor->AsPlayer() : nullptr;
    return player && has(*player);
  });
  // With "CheckHave" off the answer is turned round: it is yes if nobody has it, and so also if
  // "ID" finds nobody. The last result is 1 or 0 for this answer, not the number of those who have
  // it.
  const bool answer = someoneHas == line.GetParamFlag("CheckHave");
  line.m_lastResult = answer ? Fp::One : Fp::Zero;
  return answer;
}

bool HaveBuff(Line line) {
  const std::string buff = line.GetParamString("Buff");
  return DoTheyHave(line, [&](PlayerObj& player) { return player.BuffMgr->BuffExist(buff); });
}

bool HaveTrigger(Line line) {
  // Whole division drops the last digit, so a trigger is looked for in its block of ten: 1234
  // becomes 1230 and stands for 1230 to 1239.
  const int32_t block = line.GetParamInt("Trigger") / 10 * 10;
  return DoTheyHave(line, [&](PlayerObj& player) {
    // A player without a trigger manager counts as having none.
    return player.TriggerMgr && player.TriggerMgr->FindTriggerByIdxRange(block, block + 9, true, false);
  });
}

// ---- What others know

bool HasElementPlayed(Line line) {
  const List<std::string> animations = line.GetParamNames("Animations", true);
  // One element whose last animation is among the names is enough. No elements at all give a no.
  return std::ranges::any_of(line.GetParamElements("Name"), [&](const Ptr<MapElement>& element) {
    return animations.Contains(element->LastAnimationName());
  });
}

// The counterpart of IsInRange for whole numbers. Both ends count here too, but the last result is
// left as it was.
bool IsCountInRange(Line line, int32_t count) {
  return line.GetParamInt("Min") <= count && count <= line.GetParamInt("Max");
}

bool IsDeadCountInRange(Line line) {
  // The count comes from the scripts, which get neither a line nor an argument for it.
  return IsCountInRange(line, WholeNumber(BLLScriptManager::Call(nullptr, "GetDeadCount", "")));
}

Answer HaveItems(Line line) {
  // The script takes its argument as JSON text, so the id is wrapped in an object first.
  Json item = Json::Object();
  item.Set("id", line.GetParamString("ID"));
  const int32_t count = WholeNumber(BLLScriptManager::Call(&line, "BattleMorveGetPackageItemNum", item.Write()));
  // A count outside the range fails the line; it never answers no.
  return IsCountInRange(line, count) ? Answer(true) : std::nullopt;
}

bool FitsCriteria(Line line) {
  // A line with another key passes, and its return value isn't touched.
  if (line.GetParamString("Key") != "UseMobileUI") return true;
  // The inequality turns the answer round when "InvertMatch" is on: with the mobile UI in use it
  // then gives no, and without it yes.
  const bool fits = Moxa::Criteria::UseMobileUI != line.GetParamFlag("InvertMatch");
  line.SetReturnValue(fits);
  return fits;
}

}  // namespace

// Ties the questions to their kinds. Check answers on the spot and WaitFor serves the kinds that
// wait, so one function can stand behind both, as IsGroupClear and IsPresentInRange do.
void AddCheckInstructions(InstructionKinds& kinds) {
  using Kind = BLLInstructionFunc;
  using Is = InstructionKinds::Is;
  // Shared by the lines below. These two go with functions that compare fixed-point numbers, the
  // next two with those that read whole ones.
  const InstructionKinds::Parameter least{"Min", Is::Number}, most{"Max", Is::Number};
  const InstructionKinds::Parameter fewest{"Min", Is::Whole}, mostOften{"Max", Is::Whole};

  kinds.Check(Kind::CheckBattleRunning, [](Line) { return IsBattle(BattleState::Run); });
  kinds.Check(Kind::CheckBattleWin, [](Line) { return IsBattle(BattleState::End); });
  kinds.Check(Kind::CheckTriggerExecuteEnd, HasTriggerEnded).Takes({{"Name", Is::Trigger}});

  kinds.Check(Kind::CheckNPCGroupClear, IsGroupClear).Takes({{"Group", Is::Whole}});
  kinds.WaitFor(Kind::WaitForNPCGroupClearCheck, IsGroupClear).Takes({{"Group", Is::Whole}});
  kinds.Check(Kind::CheckNPCGroupRemainNumber, IsRemainInRange).Takes({"Group", least, most});
  kinds.Check(Kind::CheckNPCGroupRangeAliveNumber, IsPresentInRange).Takes({"Group", least, most});
  kinds.WaitFor(Kind::WaitForNPCGroupRangeAliveNumber, IsPresentInRange).Takes({"Group", least, most});
  kinds
      .Check(Kind::CheckStageTotalKillNumber,
             [](Line line) {
               const Ptr<BattleBase> battle = BattleBase::Cur;
               // Without a battle or its statistics the count is 0, which still fits a range that
               // includes 0.
               return IsInRange(line, battle && battle->Statistics ? battle->Statistics->Data->EnemyDieCountInStage : 0);
             })
      .Takes({least, most});

  kinds.Check(Kind::CheckEnterTriggerRegion, IsRegionEntered)
      .Takes({{"Name", Is::Region}, {"EnableWhenBattleEnds", Is::Flag}});
  kinds.Check(Kind::CheckTriggerRegionTimes, IsRegionEnteredOften).Takes({{"Name", Is::Region}, fewest, mostOften});
  kinds.Check(Kind::CheckEnterBoundsRegion, IsTeamInBounds).Takes({{"Name", Is::Region}, {"Margin", Is::Number}});

  kinds.Check(Kind::CheckPlayersNumber, [](Line line) { return IsInRange(line, line.GetParamPlayers("ID").Count()); })
      .Takes({"ID", least, most});
  kinds.Check(Kind::CheckPlayerValue, IsValueInRange).Takes({"ID", "ValueType", least, most});
  kinds.Check(Kind::CheckPlayerAction, IsActing).Takes({"ID", "Action"});
  kinds.Check(Kind::CheckPlayerTotalHPR, IsTotalHprInRange).Takes({"ID", least, most, {"IncludeNotSpawned", Is::Flag}});
  kinds.Check(Kind::CheckNPCTagHPRLoss, IsLossInRange).Takes({"Tag", least, most});
  kinds.Check(Kind::CheckPlayerBuff, HaveBuff).Takes({"ID", {"Buff", Is::Buff}, {"CheckHave", Is::Flag}});
  kinds.Check(Kind::CheckPlayerTrigger, HaveTrigger).Takes({"ID", {"Trigger", Is::Whole}, {"CheckHave", Is::Flag}});

  kinds.Check(Kind::CheckMapElementAnimationName, HasElementPlayed).Takes({"Name", "Animations"});
  kinds.Check(Kind::CheckActorDeadCount, IsDeadCountInRange).Takes({fewest, mostOften});
  kinds.Check(Kind::MorveCheckItemNum, HaveItems).Takes({"ID", fewest, mostOften});
  // Added with Do and not with Check, as FitsCriteria sets the return value itself.
  kinds.Do(Kind::CheckCriteria, FitsCriteria).Takes({"Key", "Match", {"InvertMatch", Is::Flag}});
}

}  // namespace zarn
