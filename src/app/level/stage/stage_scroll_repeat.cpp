/*
 * Shifts each child by whole repeats, so that it stays near the local player. Awake gathers the
 * children once, so one added later stays still; Update then moves a piece by one repeat at most
 * per axis, and a far one catches up over several updates.
 */
#include "app/level/stage/stage_scroll_repeat.h"

#include "app/battle/core/battle_base.h"
#include "app/battle/player/player_obj.h"
#include "engine/scene/game_object.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

// By one length towards the player, if he is more than half of it away and the piece stays in its range.
float Wrap(float piece, float player, float repeat, float least, float most) {
  // The extra 0.5 keeps a piece from flickering between two places: with a repeat of 100 and room
  // in the range, one at 0 goes to 100 once the player passes 50.5 and returns only below 49.5.
  const float reach = repeat * 0.5f + 0.5f;
  if (player - reach > piece && piece + repeat < most) piece += repeat;
  if (player + reach < piece && piece - repeat > least) piece -= repeat;
  return piece;
}

}  // namespace

void StageScrollRepeat::Awake() {
  m_Targets.clear();
  for (int i = 0; i < transform().childCount(); ++i) {
    const Ptr<Transform> child = transform().GetChild(i);
    m_Targets.push_back({child, child->localPosition()});
  }
}

void StageScrollRepeat::Update() {
  const Ptr<PlayerObj> player = BattleBase::Cur ? BattleBase::Cur->PlayerSelf : nullptr;
  if (PvpDefine::IsOnlineMode() || !player) return;
  const Vector2 center = player->Position();
  for (const TransformAndOriPos& target : m_Targets) {
    if (!target.Tr) continue;
    Vector3 place = target.Tr->position();
    if (WrapHorizontal) place.x = Wrap(place.x, center.x, HorizontalRepeat, HorizontalRangeMin, HorizontalRangeMax);
    if (WrapVerticle) place.y = Wrap(place.y, center.y, VerticleRepeat, VerticleRangeMin, VerticleRangeMax);
    target.Tr->SetPosition(place);
  }
}

}  // namespace zarn
