/*
 * Gives the tree nodes their draws of chance, their places within the battle's bounds and their
 * way into the tree's variables. The random helpers and the viewport distance pass on to the
 * battle's own utilities. Both clamps read the bounds anew at each call, so a battle must be
 * current.
 */
#include "app/ai/ai_utils.h"

#include "app/battle/actor/actor_util.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/player_ai.h"
#include "app/battle/player/player_obj.h"
#include "engine/graph/behaviour_tree.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// When there is too little room, the lower limit counts.
Fp Limit(Fp value, Fp low, Fp high) { return MathFp::max(low, MathFp::min(high, value)); }

}  // namespace

// The comparison is strict: with 0 it fails even on a draw of 0. A number is drawn whatever prob
// is.
bool AIUtils::Probability(Fp prob) {
  FSP_TRACK(490, prob);
  return RandomRange(0, 1) < prob;
}

Fp AIUtils::RandomRange(Fp from, Fp to) {
  FSP_TRACK(491, from, to);
  return BattleUtils::RandomRange(from, to);
}

Fp2 AIUtils::ClampInsideMoveBounds(Ptr<ActorBase> actor, Fp2 position) {
  FSP_TRACK(492, actor->UniqueId, position);
  const RectFp bounds = BattleBase::Cur->PlayerMoveBounds;
  // Only the top gives way to the body's height, as y is the body's lower edge.
  const Fp top = bounds.m_YMin + bounds.m_Height - actor->SceneCollideSize.y;
  return {ClampXInsideMoveBounds(actor, position.x), Limit(position.y, bounds.m_YMin, top)};
}

Fp AIUtils::ClampXInsideMoveBounds(Ptr<ActorBase> actor, Fp x) {
  FSP_TRACK(493, actor ? actor->UniqueId : -1, x);
  if (!actor) return {};
  const RectFp bounds = BattleBase::Cur->PlayerMoveBounds;
  const Fp half = actor->SceneCollideSize.x * Fp::Point5;
  // x is the middle of the body: bounds from 0 to 20 and a width of 2 leave 1 to 19.
  return Limit(x, bounds.m_XMin + half, bounds.m_XMin + bounds.m_Width - half);
}

Fp AIUtils::ActorOutsideViewportDistance(Ptr<ActorBase> actor) { return ActorUtil::ActorOutsideViewportDistance(actor); }

Fp AIUtils::FaceDirType2DirX(Ptr<PlayerObj> owner, AIPlayerFaceDir dir) {
  FSP_TRACK(494, owner->UniqueId, static_cast<int32_t>(dir));
  // Front and Backwards turn with the actor; Left and Right don't.
  switch (dir) {
    case AIPlayerFaceDir::Front: return owner->DirFp();
    case AIPlayerFaceDir::Backwards: return -owner->DirFp();
    case AIPlayerFaceDir::Left: return -1;
    case AIPlayerFaceDir::Right: break;
  }
  return 1;
}

bool AIUtils::SetAIFloat(Ptr<PlayerObj> owner, const std::string& name, Fp value) {
  FSP_TRACK(495, owner ? owner->UniqueId : -1, value);
  const Ptr<PlayerAI_Treelet> runner = owner ? Cast<PlayerAI_Treelet>(owner->AI) : nullptr;
  if (!runner || !runner->m_tree) return false;
  runner->m_tree->blackboard.Set(name, value);
  return true;
}

}  // namespace zarn
