/*
 * Throws actors standing in a region into the air with a random speed between two limits.
 * detectAndBounce changes the actions of those it finds itself, while detectSelf tests only the
 * local player and hands the drawn speed to the online mode. Both share checkPlayerInRegion, for
 * which a missing region contains nobody.
 */
#include "app/battle/map/bounce_players.h"

#include <algorithm>
#include <cmath>
#include <random>

#include "app/battle/action/action_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/online_mode.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_obj.h"
#include "app/input/vibration/patterns.h"

namespace zarn {

Vector2 BouncePlayers::regionCenter() const {
  const Vector3 center = BounceRegion->transform().position();
  return {center.x, center.y};
}

// The actor must not be null; both callers check that first. The border counts as inside: a width
// of 6 around x 10 reaches from 7 to 13.
bool BouncePlayers::checkPlayerInRegion(Ptr<ActorBase> actor) const {
  if (!BounceRegion) return false;
  const Vector2 center = regionCenter(), place = actor->Position();
  return std::abs(place.x - center.x) <= BounceRegion->Width() / 2 &&
         std::abs(place.y - center.y) <= BounceRegion->Height() / 2;
}

void BouncePlayers::getPlayersInRegion(const List<Ref<ActorBase>>& actors) {
  m_TargetList.clear();
  for (const Ref<ActorBase>& actor : actors) {
    if (actor && checkPlayerInRegion(actor)) m_TargetList.push_back(actor);
  }
}

void BouncePlayers::detectAndBounce() {
  if (!BattleBase::Cur || !BattleBase::Cur->PlayerObjMgr) return;
  getPlayersInRegion(BattleBase::Cur->PlayerObjMgr->ActorList);
  // The element plays once however many are thrown, and not at all for nobody.
  if (!m_TargetList.empty()) bounceElement();

  const Vector3 place = transform().position();
  // A copy, so the loop stays valid should a changed action lead to m_TargetList being filled
  // anew.
  const List<Ptr<ActorBase>> targets = m_TargetList;
  for (const Ptr<ActorBase>& target : targets) {
    if (!target || !target->ActionMgr) continue;
    const Fp x = BattleUtils::RandomRange(Fp(MinSpeed.x), Fp(MaxSpeed.x));
    const Fp y = BattleUtils::RandomRange(Fp(MinSpeed.y), Fp(MaxSpeed.y));
    target->ActionMgr->ChangeActionByParams({.Name = "freeDrop", .StartVelocity = {x, y}});
    if (VibrateOnBounce && target->Input) BattleUtils::Vibrate(target->Input->PlayerId(), VibrateOnBounce, place.XY());
  }
}

void BouncePlayers::detectSelf() {
  const Ptr<PlayerObj> self = BattleBase::Cur ? BattleBase::Cur->PlayerSelf : nullptr;
  if (!self || !checkPlayerInRegion(self)) return;
  static std::minstd_rand random(std::random_device{}());  // the room passes it on to all
  // The distribution needs its lower bound first, and the default speeds have 10 as minimum and
  // -10 as maximum for x. Sorting them gives -10 to 10.
  const auto draw = [](float a, float b) { return std::uniform_real_distribution(std::min(a, b), std::max(a, b))(random); };
  const float x = draw(MinSpeed.x, MaxSpeed.x);
  const float y = draw(MinSpeed.y, MaxSpeed.y);
  if (OnlineMode::Current) OnlineMode::Current->Bounce({Fp(x), Fp(y)});
}

void BouncePlayers::bounceElement() {
  if (Element) Element->PlayAnimation("open", MapElementAnimationMode::ForceReplay, 0);
}

}  // namespace zarn
