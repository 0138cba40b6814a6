/*
 * Serves scripts with actions on the whole battle: summoning monsters, moving or removing what
 * belongs to a player, bringing back strays, and binding camera effects and light to the hero.
 * Most of it works on BattleBase::Cur or a battle handed in, and no state is kept here. Questions
 * about the current run are put to the script environment as JavaScript text, and the answer is
 * converted to the type asked for. Online and offline play differ in whom a new monster faces and
 * in whether sanity counts.
 */
#include "app/scripts/runtime/battle_utils_js.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/played_here.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/level_script/get_var_util.h"
#include "app/battle/map/follow.h"
#include "app/battle/map/map_element.h"
#include "app/battle/map/stage_map_model.h"
#include "app/render/postprocess/post_process_stack.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/bullets.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/triggers.h"
#include "common_struct.pb.h"
#include "config/xlsx_fixed_point/monster_config.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "framework/debug/log_tool.h"
#include "host/script/js_manager.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

using Moxa::Debug::LogTool;

// Whom a new monster looks at.
Ptr<ActorBase> NearestHero(Fp x) {
  const Ptr<BattleBase> battle = BattleBase::Cur;
  if (!PvpDefine::IsOnlineMode()) return battle->PlayerSelf;
  Ptr<ActorBase> nearest;
  Fp least = 9999;
  for (const auto& actor : battle->PlayerObjMgr->ActorList) {
    const Ptr<PlayerObj> player = AsPlayer(actor);
    if (!player || !IsMainHero(*player)) continue;
    const Fp distance = MathFp::abs(actor->PositionFp().x - x);
    if (distance < least) {
      least = distance;
      nearest = actor;
    }
  }
  return nearest;
}

// Any dir other than 0 and -2 is already a facing and passes through. Otherwise the side of the
// watched actor decides: for a monster at x = 3, a hero at x = 5 gives 1 and a hero at x = 3 or
// less gives -1.
Fp FacingOf(int32_t dir, const Ptr<ActorBase>& summoner, Fp x) {
  constexpr int32_t toHero = 0, toSummoner = -2;
  Ptr<ActorBase> watched;
  if (dir == toHero) watched = NearestHero(x);
  if (dir == toSummoner) watched = summoner;
  if (!watched) return dir;
  return watched->PositionFp().x > x ? 1 : -1;
}

// Needs a living JsManager, so callers check Instance() first. The expression has to yield
// something that fits T.
template <class T> T Ask(const std::string& expression) {
  return JsManager::Instance()->Env()->Eval<T>(expression, "BattleUtilsJsPort");
}

}  // namespace

// Writes every field, so nothing set before the call survives it.
void BattleUtilsJs::SummonMonsterParams::ParseJsonObj(const Json& paramIn) {
  const ScriptArgs p(paramIn);
  id = p.GetI("id");
  x = p.GetFp("x");
  y = p.GetFp("y");
  isLocal = p.GetB("isLocal");
  ignoreSummonerDir = p.GetB("ignoreSummonerDir");
  dir = p.GetI("dir");
  group = p.GetI("group");
  bornAct = p.GetS("bornAct");
  ai = p.GetS("ai");
  useSummonerAttr = p.GetB("useSummonerAttr");
  skinOverride = p.GetS("skinOverride");
}

// Fills the start parameters, creates the monster and then hands on what it inherits from its
// summoner. Null when the id has no row or the creation fails. The actor may not be null when
// isLocal or useSummonerAttr is set, since its position or attributes are read.
Ptr<PlayerObj> BattleUtilsJs::SummonMonster(Ptr<ActorBase> actor, const SummonMonsterParams& paramsTable) {
  const SummonMonsterParams p = paramsTable;
  FSP_TRACK(3587, p.id, p.x, p.y, p.dir, p.group);
  const Ref<MonsterConfigFixedPointWrap> row = XlsxFixedPoint::Xlsx::MonsterConfigFixedPoint().Get(p.id);
  if (!row) {
    LogTool::LogError("GamePlay", "MonsterConfig not found by:" + std::to_string(p.id));
    return {};
  }
  const Ref<MonsterStartParams> start = MakeRef<MonsterStartParams>();
  start->MonsterConfig = row;
  // Three readings of x and y: a place in the world, an offset from the actor, or an offset in the
  // actor's own space. For an actor at (10, 0), the pair (2, 1) with ignoreSummonerDir gives (12,
  // 1), whichever way the actor faces.
  start->Pos = !p.isLocal            ? Fp2{p.x, p.y}
               : p.ignoreSummonerDir ? actor->PositionFp() + Fp2{p.x, p.y}
                                     : actor->TransformPointToGlobal({p.x, p.y});
  // Needs Pos from the step above, as the facing is judged from where the monster will stand.
  start->Dir = FacingOf(p.dir, actor, start->Pos.x);
  start->Group = p.group;
  if (p.useSummonerAttr) start->AttrOverride = &actor->Attr->OriAttr;
  start->Caster = actor;
  start->AIOverride = p.ai;
  start->BornActionOverride = p.bornAct;
  start->SkinOverride = p.skinOverride;
  const Ref<BattleBase> battle(BattleBase::Cur);
  const Ptr<PlayerObj> monster = battle->PlayerObjMgr->CreateMonsterActor(start);
  if (!monster) return {};
  // Only a player object hands these on. The attack base is taken over even without
  // useSummonerAttr. All of it is set before the spawn is announced, so whoever is notified finds
  // the right faction.
  if (const Ptr<PlayerObj> summoner = AsPlayer(actor)) {
    monster->ChangeFaction(summoner->Faction);
    monster->Attr->SetAttackBase(summoner->Attr->AttackBase());
    monster->ActionMgr->SkipPlatformContinuityCheck = summoner->ActionMgr->SkipPlatformContinuityCheck;
  }
  battle->NotifyPlayerSpawn(monster);
  // Looks past the direct summoner to the root, so monsters summoned by a summoned actor profit
  // from the passive as well.
  const Ptr<PlayerObj> root = AsPlayer(RootOf(actor));
  if (const TriggerRef stronger = Trigger(root, 5026)) AddBuff(monster, {"50261", 999, stronger.v(0), root});
  return monster;
}

// Sends the actor along the way from vFrom to vTo as one linear motion. The motion gets the
// displacement and not the goal: without startFromCenter, an actor that stands beside vFrom
// arrives just as far beside vTo.
void BattleUtilsJs::PlayerWormHoleMove(Ptr<ActorBase> plo, Fp2 vFrom, Fp2 vTo, Fp speed, Ptr<ActorBase> teleporter,
                                       std::optional<bool> startFromCenter, const std::string& addBuff) {
  FSP_TRACK(3588, vFrom, vTo, speed);
  if (!plo) return;
  if (startFromCenter.value_or(false)) plo->SetPositionFp(vFrom);
  const Fp2 way = vTo - vFrom;
  // From (0, 0) to (6, 8) at speed 5 this is 10 / 5 = 2 seconds. A speed of zero or less counts as
  // 1, which avoids a division by zero. The buff below lasts just as long as the flight.
  const Fp duration = MathFp::length(way) / (speed > Fp::Zero ? speed : Fp::One);
  if (!addBuff.empty()) AddBuff(plo, {addBuff, duration, 1, teleporter});
  // Has to come before StartMotion, or it would clear the new motion along with the old ones.
  plo->MotionMgr->Clear();
  plo->ActionMgr->ChangeAction("drop");
  StartMotion(plo, {AddMotionType::Linear, way, duration, true, false, "Wormhole"});
  // Drops the speed the actor had on entering, which would otherwise add to the motion.
  plo->ActorPosition->ForceSetCurrentPhysicsVelocity({});
}

void BattleUtilsJs::TeleportBulletsAfterPlayerSelfTeleport(Ptr<PlayerObj> plself, Ptr<BattleBase>) {
  FSP_TRACK(3589);
  if (!plself) return;
  for (const auto& bullet : OwnBullets(plself)) {
    if (!bullet) continue;
    bullet->SetPositionFp(plself->PositionFp());
    // Restarted after the move, so that no trail is drawn across the whole jump.
    if (bullet->EffectMgr()) bullet->EffectMgr()->RestartEffectTrails();
  }
}

void BattleUtilsJs::TeleportSummonedPlayersAfterPlayerSelfTeleport(Ptr<PlayerObj> plself, Ptr<BattleBase> btt) {
  FSP_TRACK(3590);
  if (!plself) return;
  for (const auto& actor : btt->PlayerObjMgr->FindPlayersByCaster(plself)) {
    if (actor) actor->SetPositionFp(plself->PositionFp());
  }
}

// With immediate the summoned are deactivated at once; otherwise their health is set to zero.
void BattleUtilsJs::DestroySummonedPlayersByCaster(Ptr<PlayerObj> caster, Ptr<BattleBase> btt, bool immediate) {
  FSP_TRACK(3591, immediate);
  if (!caster) return;
  for (const auto& actor : btt->PlayerObjMgr->FindPlayersByCaster(caster)) {
    if (!actor) continue;
    if (immediate) actor->DeactivateOnDeadEnd();
    else actor->Attr->SetHP(0);
  }
}

// Handles one monster per call, so several strays take several calls. The monster is brought to
// the first main player.
void BattleUtilsJs::CheckFixMonsterOutsideBounds() {
  FSP_TRACK(3592);
  if (!BattleBase::Cur) return;
  const Ptr<PlayerObj> player = BattleBase::Cur->GetFirstNetMainPlayer();
  const Ptr<PlayerObj> monster = BattleUtils::GetAMonsterOutsideSceneBounds();
  if (!player || !monster) return;
  // The box starts half its height plus a little above the player, so it doesn't begin inside the
  // ground: a height of 2 starts the cast 1.1 higher. If it finds no ground, the player's own
  // position is used.
  const Fp2 size = monster->SceneCollideSize, above = player->PositionFp() + Fp2(0, size.y * Fp::Point5 + Fp::Point1);
  const RaycastHit2DWarp ground = BattleUtils::BoxCastGround(above, size, 0, {0, -1}, 99, 0);
  monster->SetPositionFp(ground ? ground.point : player->PositionFp());
  Log(LogLevel::Warning, "GamePlay",
      Format("GamePlay: fixing Monster outside bounds: {0} --> {1}", monster->ToString(), monster->PositionFp()));
}

void BattleUtilsJs::CheckFixPlayerSelfOutsideBounds() {
  FSP_TRACK(3593);
  if (!BattleBase::Cur) return;
  const RectFp bounds = BattleBase::Cur->PlayerMoveBounds;
  const List<Ptr<PlayerObj>> players = BattleBase::Cur->GetAllMainPlayers();
  for (const auto& player : players) {
    const Fp2 place = player->PositionFp();
    // Only falling out below counts, with 3 units of tolerance; the other sides aren't looked at.
    // With m_YMin -5 and m_Height 20, a player at y = -9 is put back to y = 5 and keeps its x.
    if (place.y >= bounds.m_YMin - 3) continue;
    const Ptr<StageMapModel> stage = BattleBase::Cur->CurStageModel();
    LogTool::LogError("GamePlay", Format("fixing plself outside bounds: ${0} ${1}", stage ? stage->Name : "", place));
    player->SetPositionFp({place.x, bounds.m_YMin + bounds.m_Height * Fp::Point5});
  }
}

// Does nothing until player, battle, camera, effect stack and renderer all exist.
void BattleUtilsJs::InitPostProcess(Ptr<PlayerObj> pl) {
  const Ptr<CameraDirector> camera = pl && BattleBase::Cur ? BattleBase::Cur->CameraDirector() : nullptr;
  if (camera && camera->PostProcessStack && pl->Renderer()) {
    camera->PostProcessStack->BindTarget(&pl->Renderer()->transform());
  }
}

void BattleUtilsJs::SetAvatarLight() {
  const Ptr<MapElement> light = BLLInstruction_GetVarUtil::GetMapElementByNameParam("AvatarLight", nullptr);
  const Ptr<Follow> follow = light ? light->gameObject().GetComponent<Follow>() : nullptr;
  const Ptr<PlayerObj> player = BattleBase::Cur->PlayerSelf;
  if (!follow || !player || !player->ActorModel) return;
  follow->SetTarget(&player->ActorModel->transform());
  // The children of the light are named after hero ids. The one whose number equals the player's
  // BaseID is switched on, the others off, so a change of hero also puts out the old light.
  for (int i = 0; i < light->transform().childCount(); ++i) {
    GameObject& child = light->transform().GetChild(i)->gameObject();
    child.SetActive(ParseInt(child.name()) == player->BaseID());
  }
}

void BattleUtilsJs::PlayerSelfPlayDeadAudio(Ptr<PlayerObj> playerSelf) {
  if (playerSelf) playerSelf->PlayAudio("vo_" + playerSelf->ActionGroupID() + "_dead");
}

// The first living main hero of the same faction besides selfPlayer. With several, the order of
// ActorList decides; null when there is none.
Ptr<PlayerObj> BattleUtilsJs::GetOtherPlayerObj(Ptr<PlayerObj> selfPlayer) {
  FSP_TRACK(3594);
  if (!selfPlayer) return {};
  for (const auto& actor : BattleBase::Cur->PlayerObjMgr->ActorList) {
    const Ptr<PlayerObj> player = AsPlayer(actor);
    if (player == selfPlayer || !player || !IsMainHero(*player) || player->Faction != selfPlayer->Faction) continue;
    if (!player->Attr->IsHPZero()) return player;
  }
  return {};
}

// The player id is written into the expression itself. Without a script environment the answer is
// 0.
int32_t BattleUtilsJs::GetCurrentAp(Ptr<PlayerObj> player) {
  FSP_TRACK(3595);
  if (!JsManager::Instance()) return 0;
  return Ask<int32_t>(Format("require('Core/DungeonUtil').default.GetApNumForCurrentDungeon({0})", player->PlayerIDForFS64));
}

// Rounds of buffs and debuffs that sanity has brought to the run.
int32_t BattleUtilsJs::GetSanBuffCount() {
  FSP_TRACK(3596);
  if (PvpDefine::IsOnlineMode() || !JsManager::Instance()) return 0;
  const std::string breed = "require('GamePlay/BattleBreedRun/BattleBreedRun').default.SilentInstance";
  const std::string explore = "require('GamePlay/BattleExplore/BattleExploreRun').default";
  std::string info;
  // The breed run goes first: while it exists the explore run isn't asked, even if the breed run
  // has no buffInfo. Comparing with != null also catches undefined in JavaScript.
  if (Ask<bool>("(" + breed + ") != null")) info = breed + "?.enterData?.dungeon?.buffInfo";
  else if (Ask<bool>("(" + explore + ".SilentInstance) != null")) info = explore + ".ExploreDungeonData?.buffInfo";
  if (info.empty() || !Ask<bool>(info + " != null")) return 0;
  return Ask<int32_t>(info + "?.sanBuffsRound?.length??0") + Ask<int32_t>(info + "?.sanDebuffsRound?.length??0");
}

// Without an actor there is no list at all, which callers can tell from the empty list of an actor
// without skills.
std::optional<List<int32_t>> BattleUtilsJs::GetTeacherSkills(std::shared_ptr<const ::STFesActor> fesActor) {
  if (!fesActor) return std::nullopt;
  List<int32_t> ids;
  for (const auto& skill : fesActor->skills()) ids.push_back(static_cast<int32_t>(skill.id()));
  return ids;
}

}  // namespace zarn
