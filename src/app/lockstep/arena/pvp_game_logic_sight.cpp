// Who acts and who is seen. Grass and activity are the same for all clients; what is drawn is each one's own matter.
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/world/world_mgr.h"
#include "app/lockstep/arena/pvp_game_logic.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

namespace {

constexpr int32_t neverInGrass[] = {1000306, 900910};

// As large as a screen, around a place
RectFp ViewAround(Fp2 place) {
  // The place is the middle, so half the size is taken off each axis: at (100, 50) with a 40 by 20
  // screen the view starts at (80, 40).
  const Fp2 size = BattleBase::Cur->WorldMgr->ScreenViewportSizeFp;
  return {place.x - size.x * Fp::Point5, place.y - size.y * Fp::Point5, size.x, size.y};
}

// Goes by index and asks for the size again at each step, so actors appended by the call are
// visited as well. Empty entries and actors that are not players are left out.
template <class F> void ForEachPlayer(F&& call) {
  const List<Ref<ActorBase>>& actors = BattleBase::Cur->PlayerObjMgr->ActorList;
  for (size_t i = 0; i < actors.size(); ++i) {
    if (const Ptr<PlayerObj> player = actors[i] ? actors[i]->AsPlayer() : nullptr) call(*player);
  }
}

}  // namespace

// ---- Grass

bool PvpGameLogic::IsActorValid(Ptr<ActorBase> actor) {
  return actor->LogicActiveState() && actor->PVPTreasureBox == 0 && actor->gameObject() &&
         actor->gameObject()->activeInHierarchy() && std::ranges::count(neverInGrass, actor->BaseID()) == 0;
}

// Works in two passes, because a player can be judged only when the patches of all are known.
// GrassID is set for every valid player, whoever is watched; what follows depends on the main
// player and only changes what is shown here.
void PvpGameLogic::UpdateGrassLogic(Fp dt) {
  FSP_TRACK(605, grassTime);
  grassTime += dt;
  if (grassTime < Fp::Point2) return;
  // The remainder is dropped, not carried over: steps of 0.15 add up to 0.3, the check runs, and
  // counting starts from 0 again.
  grassTime = 0;
  List<Ptr<PlayerObj>> valid;
  ForEachPlayer([&](PlayerObj& player) {
    if (!IsActorValid(&player)) return;
    player.GrassID = StageContentGrid->GetGrassId(player.GetGlobalPosByBindPosType(ActorBindPos::Center));
    valid.push_back(&player);
  });

  const Ptr<PlayerObj> main = GetMainPlayer(), self = BattleBase::Cur->PlayerSelf;
  if (self) self->SetGrassAlpha(self->GrassID != 0 ? 0.3f : 1);
  if (!main) return;
  grassIdList.clear();
  for (const Ptr<PlayerObj>& player : valid) {
    const bool isMate = player->PVPActor && player->Faction == main->Faction;
    // Collects the patches in which the main player's side stands, himself included, each once.
    if (isMate && player->GrassID >= 1 && !grassIdList.Contains(player->GrassID)) grassIdList.push_back(player->GrassID);
  }
  for (const Ptr<PlayerObj>& player : valid) {
    if (player == main || player->Faction == main->Faction) continue;
    // An enemy in the open is seen, and one in grass only if a mate shares the patch. With mates
    // in patch 3, an enemy in 3 is visible and one in 5 is not. Hiding by a buff is kept as a
    // separate state, so neither overwrites the other.
    player->SetVisibleGrass(player->GrassID == 0 || grassIdList.Contains(player->GrassID));
    if (player->PVPActor) player->SetVisibleHide(!player->BuffMgr->BuffAttr.PvpHide);
  }
}

// ---- Activity

bool PvpGameLogic::IsInBossList(Ptr<PlayerObj> player) const {
  return std::ranges::any_of(bossList, [&](const Ref<BossInfo>& boss) { return boss->obj == player; });
}

bool PvpGameLogic::IsSpecialActor(Ptr<PlayerObj> player) const {
  // These actors ignore the distance to the view in both updates below: the exit, the bosses, and
  // whatever is not a monster.
  return player->BaseID() == PvpDefine::ExitID || IsInBossList(player) || !player->IsMonster();
}

void PvpGameLogic::UpdateActorLogicalActivityAndVisibility() {
  FSP_TRACK(606);
  UpdateActorLogicalActivity();
  UpdateActorVisibility();
}

// Monsters rest until somebody could see them. Bosses have their own time.
void PvpGameLogic::UpdateActorLogicalActivity() {
  FSP_TRACK(607);
  // The views of all heroes are gathered anew on each pass, not just the local one, so that every
  // client wakes the same monsters.
  m_allHeroViewportRangeCached.clear();
  for (const Ptr<PlayerObj>& hero : Actors()) m_allHeroViewportRangeCached.push_back(ViewAround(hero->PositionFp()));
  ForEachPlayer([&](PlayerObj& player) {
    if (IsInBossList(&player)) return;
    const auto isNear = [&](const RectFp& view) { return view.Contains(player.PositionFp()); };
    player.SetLogicActive(IsSpecialActor(&player) || std::ranges::any_of(m_allHeroViewportRangeCached, isNear), true);
  });
}

void PvpGameLogic::UpdateActorVisibility() {
  const Ptr<PlayerObj> main = GetMainPlayer();
  if (!main) return;
  const RectFp view = ViewAround(main->PositionFp());
  // While catching up, nothing counts as in view, so ordinary monsters are neither drawn nor
  // heard; special actors still are. The render lock is ignored during that time.
  const bool isCatchingUp = PvpDefine::IsPVPReconnect();
  ForEachPlayer([&](PlayerObj& player) {
    if (!isCatchingUp && player.RenderActiveStateLocked()) return;
    const Fp2 place = player.PositionFp();
    const bool isInView =
        !isCatchingUp && place.x > view.xMin() && place.x < view.xMax() && place.y > view.yMin() && place.y < view.yMax();
    const bool isShown = isInView || IsSpecialActor(&player);
    player.SetRenderActive(isShown);
    player.SetAudioActive(isShown);
  });
}

}  // namespace zarn
