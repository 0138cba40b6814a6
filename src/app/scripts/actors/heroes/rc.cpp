/*
 * Gives a hero a lasting companion and short-lived frogs, and passes orders to both. No pointer to
 * either is stored: they are found again by tag, rc_gi or rc_frog, so a summon that isn't tagged
 * can't be ordered, limited or ended here. The companion is made when the hero is ready or when a
 * script asks, and is ended with the hero. Frogs are made after older ones have been told to go,
 * and their life hangs on the buff frog_initial.
 */
#include "app/scripts/actors/heroes/rc.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/bullets.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/triggers.h"
#include "config/xlsx_fixed_point/base_actor_attr_conf.h"
#include "config/xlsx_fixed_point/st_attr.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// The settings come first, as the renderer is given the replacement info they have just worked
// out. An actor without a renderer keeps the settings alone.
void WearSkin(const Ptr<PlayerObj>& actor, const std::string& skin) {
  actor->ActorSettings->SetSkinInfo(skin, actor);
  if (actor->Renderer()) actor->Renderer()->SetSkin(actor->ActorSettings->SkinReplaceInfo);
}

// ---- The companion, which nobody can harm

Ptr<PlayerObj> SummonCompanion(const Ptr<PlayerObj>& hero) {
  const Fp2 place = hero->PositionFp();
  BattleUtilsJs::SummonMonsterParams monster{.id = 357201, .dir = 1, .bornAct = "born", .useSummonerAttr = true};
  monster.x = place.x - .75_fp;
  // Measured from the ground below and not from the hero, so a hero in mid-air gets the companion
  // at the same height as a standing one.
  monster.y = OnGround(place).y + 1.75_fp;
  const Ptr<PlayerObj> gi = BattleUtilsJs::SummonMonster(hero, monster);
  if (!gi) return {};
  gi->TargetMgr->SetTarget(hero);
  // Find_gi knows the companion by this tag; without it each request would summon another.
  AddTag(gi, "rc_gi");
  AddTag(gi, "noDestroy");
  AddBuff(gi, {"invincible_gi", 9999, 1, hero});
  return gi;
}

// Yields nothing when the calling script isn't an ActorJs_rc, so the orders below do nothing for
// other actors.
Ptr<PlayerObj> CompanionOf(const ActorCall& c) { return c.As<ActorJs_rc>() ? ActorJs_rc::Find_gi(c.player) : nullptr; }

void OrderCompanion(ActorCall& c) {
  const Ptr<PlayerObj> gi = CompanionOf(c);
  if (!gi) return;
  const std::string action = c.p.GetS("nextAction", "stand");
  const Fp x = c.p.GetFp("offsetX", .5_fp), y = c.p.GetFp("offsetY", .5_fp), time = c.p.GetFp("timeLimit", .2_fp);
  // The order is written into the companion's own parameters before search_gi is added, so
  // whatever reacts to the buff finds it complete. The buff lasts as long as the order's time
  // limit.
  ParamSet& order = ParamsOf(gi);
  order.Set("nextAction", action);
  order.Set("offsetX", x);
  order.Set("offsetY", y);
  order.Set("timeLimit", time);
  AddBuff(gi, {"search_gi", time, 1, AsPlayer(RootOf(gi))});
}

bool EndCompanion(ActorJs_base& script) {
  if (const auto gi = ActorJs_rc::Find_gi(AsPlayer(script.Actor))) gi->DeactivateOnDeadEnd();
  return true;
}

// ---- Frogs: few at a time, the oldest make room

void EndFirst(const List<Ptr<ActorBase>>& frogs, int count) {
  // A count of zero or less ends nobody, which MakeRoomForFrog relies on. The frog isn't removed
  // directly: its frog_initial buff is cut to almost nothing.
  for (int i = 0; i < count; ++i) EndSoon(FindBuff(frogs[static_cast<size_t>(i)], "frog_initial"), .0001_fp);
}

// Two limits, checked before the new frog exists. Five or more allied frogs in reach are cut to 4,
// so the new one makes 5, and the hero's own limit is then not looked at. Otherwise the hero may
// have 1, 3 or 5, depending on two passives.
void MakeRoomForFrog(const ActorCall& c) {
  Scan scan{Box(99, 99), ActorTargetSort::Default, ActorTargetFactionFilter::ally};
  scan.filter.ReqPlTag = "rc_frog";
  const auto& all = ScanAll(c.root, scan);
  if (all.Count() >= 5) return EndFirst(all, all.Count() - 4);
  const int most = 1 + (Trigger(c.root, 6437) ? 2 : 0) + (Trigger(c.root, 6433) ? 2 : 0);
  List<Ptr<ActorBase>> own = BattleBase::Cur->PlayerObjMgr->FindPlayersByRootCaster(c.actor);
  std::erase_if(own, [](const Ptr<ActorBase>& actor) { return actor->ActionGroupID() != "rc_frog"; });
  // Leaves one place free: with 3 frogs and a limit of 3 one goes, while 1 frog and a limit of 3
  // gives -1 and none goes.
  EndFirst(own, own.Count() - most + 1);
}

// As many hit points as the hero begins with.
void SetFrogAttributes(PlayerObj& frog) {
  ActorCreateAttr attributes;
  // Stands if the table has no row or the row has no MaxHp entry.
  attributes.BaseAttr[EAttrType::MaxHp] = 1000;
  attributes.BaseAttr[EAttrType::Hp] = 1;
  if (const auto row = XlsxFixedPoint::Xlsx::BaseActorAttrConfFixedPoint().Get(100401)) {
    for (const auto& entry : row->Attr()) {
      if (entry->Type() != static_cast<int32_t>(EAttrType::MaxHp)) continue;
      attributes.BaseAttr[EAttrType::MaxHp] = entry->Value();
      break;
    }
  }
  frog.Attr->InitAttr(&attributes);
}

// Serves the hero itself and heroes who borrow the skill. A borrowed frog doesn't use the
// summoner's attributes, wears skin "02" and gets no share of buff 1311.
void SummonFrog(ActorCall& c) {
  const Ptr<PlayerObj> hero = c.root;
  const bool isOwn = hero->ActorName() == "rc";  // else the skill is lent
  const Fp2 offset{c.p.GetFp("offsetX", .5_fp), c.p.GetFp("offsetY", .5_fp)};
  const Fp scale = c.p.GetFp("baseScale", 1.5_fp);
  // Has to come before the summoning, or the new frog would be counted against the limits.
  MakeRoomForFrog(c);
  const Fp2 place = Ahead(hero, offset);
  const int dir = static_cast<int32_t>(hero->DirFp());
  const Ptr<PlayerObj> frog = BattleUtilsJs::SummonMonster(
      hero, {.id = 357301, .x = place.x, .y = place.y, .dir = dir, .bornAct = "fly_born", .useSummonerAttr = isOwn});
  if (!frog) return;
  WearSkin(frog, isOwn ? c.actor->ActorSettings->SkinReplaceInfo.SkinName : "02");
  AddTag(frog, "rc_frog");
  if (const Ptr<Buff> buff = FindBuff(hero, "1311"); isOwn && buff) {
    AddBuff(frog, {"1311_npc", 9999, buff->Strength(), hero});
  }
  SetFrogAttributes(*frog);
  AddBuff(frog, {"frog_initial", 30, scale, hero});
  if (HasAll(hero, {6431, 6435})) AddBuff(frog, {"frog_attackspeed", 999, 1, hero});
  // The rest is the held attack bullet, for which both passives are needed.
  if (!HasAll(hero, {6430, 6432})) return;
  const Ptr<BulletObj> held = Shoot(frog, {10040101, "frog_attackHold", {}, Fp2{1, 0}});
  if (held) held->SetScale(.5_fp);
  Keep(frog, "bullet", held);
}

void OrderFrogs(ActorCall& c) {
  const std::string action = c.p.GetS("nextAction", "stand");
  const auto actors = BattleBase::Cur->PlayerObjMgr->ActorList;
  for (const auto& frog : actors) {
    if (!HasTag(frog, "rc_frog")) continue;
    const std::string now = frog->ActionMgr->CurrentActionName();
    // A frog busy with something else changes over only when it is practically on the ground; in
    // the air the order is dropped.
    if (now != "stand_Atk" && now != action) {
      if (Height(frog) < .1_fp) frog->ActionMgr->ChangeAction(action);
      continue;
    }
    const Fp left = frog->ActionMgr->CurrentActionDuration() - frog->ActionMgr->Time;
    // A frog already attacking has the order stored if its action is about to end: with .4 left
    // the buff lasts .5, just past the end. With more than .6 left the order is dropped.
    if (left <= .6_fp) AddBuff(frog, {"frog_attackdownstore", left + .1_fp, 1, c.player});
  }
}

}  // namespace

// Goes through all actors and takes the first with the tag whose root is this player. A null
// player finds nothing, so it can't match an actor without a root.
Ptr<PlayerObj> ActorJs_rc::Find_gi(Ptr<PlayerObj> player) {
  FSP_TRACK(3233, Ptr<ActorBase>(player));
  for (const auto& actor : BattleBase::Cur->PlayerObjMgr->ActorList) {
    if (player && HasTag(actor, "rc_gi") && RootOf(actor) == player) return actor->AsPlayer();
  }
  return {};
}

// A shadow copy of the hero gets no companion, and a companion that is still there is kept rather
// than doubled.
void ActorJs_rc::Summon_gi_Onborn() {
  FSP_TRACK(3232);
  const Ptr<PlayerObj> hero = AsPlayer(Actor);
  if (HasTag(hero, "3416_shadow") || Find_gi(hero)) return;
  if (const Ptr<PlayerObj> gi = SummonCompanion(hero)) WearSkin(gi, hero->ActorSettings->SkinReplaceInfo.SkinName);
}

void AddHeroesRc(ScriptKinds& k) {
  k["rc"] = {.trace = {.map = 3235, .born = 3230, .ready = 3234, .gone = 3231},
             .born = {HeroBirth},
             .ready = {SpecialKeys},
             .gone = {ClearToKept, EndCompanion}};
  // Appended, so it runs after SpecialKeys.
  k["rc"].ready.push_back([](ActorJs_base& script) {
    script.Actor->ActorPosition->GravityRatio = .75_fp;
    Cast<ActorJs_rc>(&script)->Summon_gi_Onborn();
    return true;
  });
  ActorFuncs& f = k["rc"].functions;
  f("Summon_gi", "buff invincible_gi") = [](ActorCall& c) {
    if (!CompanionOf(c)) SummonCompanion(c.player);
  };
  f["Retarget_gi"] = [](ActorCall& c) {
    if (const auto gi = CompanionOf(c)) gi->TargetMgr->SetTarget(c.player);
  };
  f("Summon_frog", "buff frog_attackspeed, buff frog_initial, bullet 10040101") = SummonFrog;
  f["ChangeAction_frog"] = OrderFrogs;
  f["ChangeAction_gi"] = OrderCompanion;
  f("Addbuff_gi", "buff $buff") = [](ActorCall& c) {
    const Ptr<PlayerObj> gi = CompanionOf(c);
    // Duration and strength must both be given; there are no defaults for them, and without either
    // the call does nothing.
    if (!gi || !c.p.Has("buffDur") || !c.p.Has("buffStr")) return;
    AddBuff(gi, {c.p.GetS("buffName"), c.p.GetFp("buffDur"), c.p.GetFp("buffStr"), AsPlayer(RootOf(gi))});
  };
}

}  // namespace zarn
