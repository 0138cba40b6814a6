/*
 * Draws a visual link between two actors by configuring a link component on an effect's game
 * object. Both functions take that component from the same helper, set its two ends and offsets,
 * and hand it back. One form turns and scales the effect, the other uses a line renderer.
 */
#include "app/battle/effect/effect_links.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/vfx/vfx_effect_hub.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// An effect that already carries a link gets it back, so binding the same effect twice sets up one
// component again instead of stacking a second.
Ptr<VFXActorLink> LinkOf(VFXEffectHub& effect) {
  const Ptr<VFXActorLink> link = effect.gameObject().GetComponent<VFXActorLink>();
  return link ? link : effect.gameObject().AddComponent<VFXActorLink>();
}

}  // namespace

Ptr<VFXActorLink> ActorFuncUtils::BindVFXLink(Ptr<VFXEffectHub> vfx, Ptr<ActorBase> actor, ActorBindPos startBind,
                                              Vector3 startOffset, Ptr<ActorBase> actorTarg, ActorBindPos targetBind,
                                              Vector3 targetOffset, Fp refLen, bool ignoreDir) {
  FSP_TRACK(3612, refLen, ignoreDir);
  const Ptr<VFXActorLink> link = LinkOf(*vfx);
  link->SetLink_RotateAndScale(actor, startBind, startOffset, actorTarg, targetBind, targetOffset,
                               PvpDefine::GetFloatSafe(refLen), ignoreDir);
  return link;
}

Ptr<VFXActorLink> ActorFuncUtils::BindVFXLink_ChainStyle(Ptr<VFXEffectHub> vfx, Ptr<ActorBase> actor, ActorBindPos startBind,
                                                         Vector3 startOffset, Ptr<ActorBase> actorTarg,
                                                         ActorBindPos targetBind, Vector3 targetOffset,
                                                         bool ignoreTargetAndUseTargetOffsetAsGlobalPos) {
  FSP_TRACK(3613, ignoreTargetAndUseTargetOffsetAsGlobalPos);
  const Ptr<VFXActorLink> link = LinkOf(*vfx);
  // Only x and y of the target offset go on to the line renderer; z is dropped here.
  link->SetLink_LineRenderer(actor, startBind, startOffset, actorTarg, targetBind,
                             PvpDefine::GetFp2Safe({targetOffset.x, targetOffset.y}),
                             ignoreTargetAndUseTargetOffsetAsGlobalPos);
  // The keys must be set on the link itself, since SetLink_LineRenderer isn't given them.
  link->TargBindOffsetXKey = "chaindx";
  link->TargBindOffsetYKey = "chaindy";
  return link;
}

}  // namespace zarn
