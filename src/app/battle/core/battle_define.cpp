/*
 * Answers questions that depend on the device, the picture settings or the sides actors are on.
 * Nothing is kept between calls, so a changed setting counts from the next call.
 */
#include "app/battle/core/battle_define.h"

#include "app/battle/player/player_obj.h"
#include "app/render/pipeline/zarn_render_asset.h"
#include "framework/native/criteria.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

bool BattleDefine::MOBILE_VFX() { return Moxa::Criteria::MobileOptimize; }

int32_t BattleDefine::GetPerformanceOccasionLevel() {
  FSP_TRACK(220);
  constexpr int32_t low = 1, high = 5;
  const Ptr<ZarnRenderAsset> picture = ZarnRenderAsset::Current();
  const bool isPlain = picture && picture->settings->HitEffectLevel == VFXHubLOD::L0;
  // Either an online mode or the lowest hit effect level is enough for 1. Without a current render
  // asset the picture does not count as plain, so an offline game gets 5.
  return PvpDefine::IsOnlineMode() || isPlain ? low : high;
}

// Sides are compared by Faction, identity by pointer. The faction filters read both actors, so
// neither may be null there; only mainPlayer checks the target itself.
bool BattleDefine::CheckTargetFactionFilter(Ptr<ActorBase> caster, Ptr<ActorBase> target, ActorTargetFactionFilter filter) {
  FSP_TRACK(240, static_cast<int32_t>(filter));
  switch (filter) {
    case ActorTargetFactionFilter::allyAndSelf: return target->Faction == caster->Faction;
    case ActorTargetFactionFilter::ally: return target->Faction == caster->Faction && target != caster;
    case ActorTargetFactionFilter::enemy: return target->Faction != caster->Faction;
    case ActorTargetFactionFilter::all: return true;
    case ActorTargetFactionFilter::allExceptSelf: return target != caster;
    case ActorTargetFactionFilter::self: return target == caster;
    case ActorTargetFactionFilter::mainPlayer: {
      const Ptr<PlayerObj> player = target ? target->AsPlayer() : nullptr;
      return player && player->PlayerObjType == PlayerObjType::MainHero;
    }
  }
  // A value outside the enumeration matches nobody.
  return false;
}

}  // namespace zarn
