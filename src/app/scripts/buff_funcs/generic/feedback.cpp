/*
 * Turns the state of a fight into feedback for players: looks that change with the viewer,
 * vibration, slow motion, aiming marks and action changes. Several handlers depend on LocalPlayer,
 * so the same treasure or smoke can look different on each player's screen. SwitchLook is shared
 * by the treasure and smoke handlers and can be called over and over without restarting the effect
 * already shown. Other handlers compare the carrier with its surroundings and grant or remove a
 * buff accordingly.
 */
#include "app/battle/actor/actor_position.h"
#include "app/battle/core/battle_time_control.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_skill.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/input/game_input_manager.h"
#include "app/input/vibration/vibration_runner.h"
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {
namespace {

// Null outside a battle, so callers have to check the result.
Ptr<PlayerObj> LocalPlayer() { return BattleBase::Cur ? BattleBase::Cur->PlayerSelf : nullptr; }

void WatchForHeroes(BuffCall& c) {
  Scan scan{.filter = FilterOf(c)};
  scan.range.SetMinMax(0, 0, 40, 20);
  const auto isHero = [](const Ptr<ActorBase>& actor) {
    const Ptr<PlayerObj> player = AsPlayer(actor);
    return player && player->PlayerObjType == PlayerObjType::MainHero;
  };
  // The duration of 999 lets the buff last until a later run finds no main hero in range and
  // removes it.
  if (std::ranges::any_of(ScanAll(c.actor, scan), isHero)) AddBuff(c.actor, {"su_replace_special_run", 999, 1, c.actor});
  else RemoveBuff(c.actor, "su_replace_special_run");
}

void EndAtLedge(BuffCall& c) {
  if (!c.player) return;
  const Ref<PlayerSkill> skill = c.player->SkillMgr->FindSkillByActionName(ActionOf(c.actor));
  // A dash may leave the ground without losing the buff. An action that belongs to no skill gets
  // no such exception.
  if (skill && skill->SkillType() == static_cast<int32_t>(PlayerSkillGroup::Dash)) return;
  const Fp time = c.player->ActorPosition->LastOffGroundTimeEllaps();
  // Only a call that falls between .05 and .1 after leaving the ground ends the buff. At .03 it is
  // too early, and at .2 the carrier counts as simply being in the air.
  if (time > Fp::Point05 && time < Fp::Point1) RemoveBuff(c.actor, c.buff->Idx());
}

void Vibrate(BuffCall& c) {
  if (!c.player || c.player != LocalPlayer()) return;
  using Channel = IVibrationRunner::Channel;
  // An unknown type becomes channel 0, which means no vibration; the flash at the end still plays.
  const auto channel = Named(c.p.GetS("type"), static_cast<Channel>(0));
  const auto input = GameInputManager::Instance();
  if (static_cast<int32_t>(channel) != 0 && input && input->MobileVibrationRunner) {
    input->MobileVibrationRunner->Execute(c.player->Input ? c.player->Input->PlayerId() : 0, channel, c.p.GetS("presetName"),
                                          1);
  }
  PlayEffect(c.actor, "Common/hit_red_003");
}

// One of two looks; the other one ends at once.
void SwitchLook(const Ptr<ActorBase>& actor, const std::string& shown, const std::string& hidden,
                const EffectLook& look = {}) {
  // Leaving here keeps a running effect from starting anew on each refresh. The hidden look is
  // then not stopped either.
  if (EffectRuns(actor, shown)) return;
  StopEffect(actor, hidden, true);
  PlayEffect(actor, shown, look);
}

void ShowTreasure(BuffCall& c) {
  const Ptr<PlayerObj> local = LocalPlayer();
  if (!local || !c.actor->ExtParams) return;
  // Picks the box by the local player's San: at 30 against a "ConditionV" of 50 this is true,
  // index 1 is shown and index 0 hidden. Equal values count as not weak.
  const bool isWeak = Fp(local->Attr->San()) < c.actor->ExtParams->GetFp("ConditionV");
  const char* const boxes[] = {"Scene/VAD_treasure_box_002", "Scene/VAD_treasure_box_006"};
  // Stopped here as well, because SwitchLook returns before its own stop when the right box is
  // already running.
  StopEffect(c.actor, boxes[!isWeak], true);
  SwitchLook(c.actor, boxes[isWeak], boxes[!isWeak]);
}

void ShowSmoke(BuffCall& c) {
  const Ptr<PlayerObj> local = LocalPlayer();
  const std::string opaque = c.p.GetS("Effect_opaque"), clear = c.p.GetS("Effect_transparent"), buff = c.p.GetS("Buff");
  const Fp scale = c.p.GetFp("scale");
  if (!local || !c.actor->AsBullet()) return;
  // The local player sees through smoke of the same faction, or any smoke while holding the named
  // buff; others get the opaque look.
  const bool isClear = local->Faction == c.actor->Faction || FindBuff(local, buff);
  SwitchLook(c.actor, isClear ? clear : opaque, isClear ? opaque : clear, {.scale = {scale, scale}});
}

}  // namespace

void AddGenericFeedback(BuffFuncs& f) {
  f["ChangeActionWhenMaxStack"] = [](BuffCall& c) {
    // The index is copied first, so the removal after the action change no longer has to read the
    // buff.
    const std::string action = c.p.GetS("act"), id = c.buff->Idx();
    if (action.empty() || c.Stack() != c.buff->MaxStack()) return;
    c.actor->ActionMgr->ChangeAction(action);
    RemoveBuff(c.actor, id);
  };
  f("Repeat_su_special_run", "buff su_replace_special_run") = WatchForHeroes;
  f["IfDropendStop"] = EndAtLedge;
  f["SlowMotionByBuffTime"] = [](BuffCall& c) {
    BattleBase::Cur->BattleTimeControl->SetSlowMotion(c.Dur(), c.Str(), c.Str(), false);
  };
  // The mark lasts 1 and is granted again by each run that finds an enemy, so it fades once nobody
  // is within range. The target is picked at random and may change between runs.
  f("Repeat_guide_scan", "buff guide_aim_hallo") = [](BuffCall& c) {
    const Ptr<ActorBase> enemy = ScanOne(c.actor, {Ellipse(4, 4), ActorTargetSort::Random});
    if (!enemy) return;
    c.actor->TargetMgr->SetTarget(enemy);
    AddBuff(c.actor, {"guide_aim_hallo", 1, 1, c.actor});
  };
  f("Vibration", "effect Common/hit_red_003") = Vibrate;
  f("RefreshTreasureCondition", "effect Scene/VAD_treasure_box_002, effect Scene/VAD_treasure_box_006") = ShowTreasure;
  f["SmokeRefreshEffect"] = ShowSmoke;
}

}  // namespace zarn
