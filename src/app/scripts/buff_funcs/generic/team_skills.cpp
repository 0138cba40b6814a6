/*
 * Supplies the handlers for skills that involve teammates and for a few MP effects, and enters
 * them by name in the table passed to AddGenericTeamSkills. The move to an ally is split over
 * several handlers that share the actor's target manager. ChooseAlly puts the teammate there,
 * Repeat_2709 ends the buff when the default target is no longer in the match, and LeaveForAlly
 * takes the destination from that target. End_2709 then removes the buffs that ChooseAlly gave by
 * the same ids.
 */
#include "app/battle/core/online_mode.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

// A null actor counts as out of the match, so callers can pass the result of a target lookup
// without testing it first.
bool IsInMatch(const Ptr<ActorBase>& actor) { return actor && !actor->Attr->IsHPZero() && !actor->PVPExit; }

void ShieldAllies(BuffCall& c) {
  BattleTargetScanRange range;
  range.SetMinMax(c.p.GetFp("x1"), c.p.GetFp("y1"), c.p.GetFp("x2"), c.p.GetFp("y2"));
  const Scan scan{range, ActorTargetSort::Default, ActorTargetFactionFilter::allyAndSelf};
  const List<Ptr<ActorBase>> allies = ScanAll(c.actor, scan);
  for (const auto& ally : allies) AddBuff(AsPlayer(ally), {"2203_pvp", c.Str()});
  EndSoon(c.buff);
}

void ChooseAlly(BuffCall& c) {
  AddBuff(c.actor, {"51171", 5, 1, c.actor});
  const List<Ptr<PlayerObj>> players = OnlineMode::Current ? OnlineMode::Current->Actors() : List<Ptr<PlayerObj>>();
  // The first match in list order wins, not the nearest. The hero must be ruled out by name, since
  // it shares its own faction and would otherwise match.
  const auto ally = std::ranges::find_if(players, [&](const Ptr<PlayerObj>& player) {
    return IsInMatch(player) && player != c.player && player->Faction == c.actor->Faction;
  });
  if (ally == players.end()) {
    EndSoon(c.buff);
    return;
  }
  const Fp dur = c.Dur();
  c.actor->ActionMgr->ChangeAction("winpose");
  c.actor->TargetMgr->SetTarget(*ally);
  AddBuff(*ally, {"51171", 5, 1, c.actor});
  AddBuff(c.actor, {"2103", dur, 1, c.actor});
  AddBuff(c.actor, {"2301", dur, 7, c.actor});
}

void LeaveForAlly(BuffCall& c) {
  const Ptr<ActorBase> ally = c.player ? c.actor->TargetMgr->GetDefaultTarget() : nullptr;
  if (!IsInMatch(ally)) return;
  // The place is read now and passed on as two numbers, so an ally who moves during the delay is
  // not followed.
  const Fp2 place = ally->PositionFp();
  PlayEffect(c.actor, "Common/HeroOut_001", {.at = At(c.actor, ActorBindPos::Origin)});
  Later(c.actor, Fp::Point3, "TeleportToAlly_Finish", {{"pos_x", place.x}, {"pos_y", place.y}});
}

void EndTracking(BuffCall& c) {
  const std::string group = c.p.GetS("bullet_logic"), buff = c.p.GetS("buff_idx");
  const int slot = c.p.GetI("chain");
  if (!c.player) return;
  const List<Ptr<BulletObj>> bullets = OwnBullets(c.actor, group);
  for (const auto& bullet : bullets) {
    // The target is reached through the bullet, so its mark has to go before the bullet is
    // destroyed.
    RemoveBuff(bullet->TargetMgr->GetDefaultTarget(), "2710_pvp_target");
    bullet->OnActionChangeToDestroy();
  }
  // MP in the slot drops to zero only if the named buff is absent. If it is present, it is removed
  // and MP stays as it is.
  if (FindBuff(c.actor, buff)) RemoveBuff(c.actor, buff);
  else c.actor->Attr->SetMP(0, slot);
}

void AddGains(BuffFuncs& f) {
  const auto show = [](const BuffCall& c, auto number) {
    // Strength is a share, shown times one hundred: 0.25 appears as 25. Anyone but a player gets
    // zero here and so shows nothing.
    const Fp gain = c.player ? c.Str() * 100 : Fp::Zero;
    if (gain <= Fp::Zero) return;
    const Vector2 place = PvpDefine::GetVec2Safe(At(c.actor, ActorBindPos::Top));
    number(static_cast<int32_t>(MathFp::round(gain)), place.x, place.y);
  };
  f["ShowMp_1112"] = [show](BuffCall& c) {
    show(c, [](int32_t gain, float x, float y) { BattleUtils::ShowMpGain(gain, x, y, false); });
  };
  f["ShowMp_1112_new"] = [show](BuffCall& c) {
    show(c, [](int32_t gain, float x, float y) { BattleUtils::ShowMpGain(gain, x, y, true); });
  };
  f["ShowMp_1112_chain3"] = [show](BuffCall& c) { show(c, &BattleUtils::ShowSpGain); };
}

}  // namespace

void AddGenericTeamSkills(BuffFuncs& f) {
  f["Delay_2708"] = ShieldAllies;
  f("Start_2709", "buff 51171") = ChooseAlly;
  f["Repeat_2709"] = [](BuffCall& c) {
    if (!IsInMatch(c.actor->TargetMgr->GetDefaultTarget())) EndSoon(c.buff);
  };
  f("TeleportToAlly_Start", "effect Common/HeroOut_001") = LeaveForAlly;
  f["End_2709"] = [](BuffCall& c) { RemoveBuff(c.actor, "2103", "2301"); };
  f["Remove_11361"] = [](BuffCall& c) { RemoveBuff(c.actor, "11361", "11362", "2208", "2209"); };
  f["Remove_SaveHP"] = [](BuffCall& c) { RemoveBuff(c.actor, "subossm_saveplayerhp"); };
  f["End_2710_pvp"] = EndTracking;
  f["Kill_1112_pvp"] = [](BuffCall& c) {
    const int slot = c.p.GetI("chain");
    // SetMP replaces the value in the slot and does not add to it.
    if (c.player && c.dead && c.dead->PVPActor) c.player->Attr->SetMP(c.p.GetFp("mp"), slot);
  };
  AddGains(f);
  f["PlayAudio"] = [](BuffCall& c) { c.actor->PlayAudio(c.p.GetS("audio")); };
}

}  // namespace zarn
