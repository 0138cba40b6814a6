/*
 * Gives the two effect-link functions bodies that invoke NOT_BUILT with the function's name and
 * then return an empty component pointer, so a caller gets no link.
 */
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "framework/not_built.h"

namespace zarn {

Ptr<Component> ActorFuncUtils::BindVFXLink(Ptr<VFXEffectHub>, Ptr<ActorBase>, ActorBindPos, Vector3, Ptr<ActorBase>, ActorBindPos, Vector3, Fp, bool) { NOT_BUILT("ActorFuncUtils.BindVFXLink"); return {}; }
Ptr<Component> ActorFuncUtils::BindVFXLink_ChainStyle(Ptr<VFXEffectHub>, Ptr<ActorBase>, ActorBindPos, Vector3, Ptr<ActorBase>, ActorBindPos, Vector3, bool) { NOT_BUILT("ActorFuncUtils.BindVFXLink_ChainStyle"); return {}; }

}  // namespace zarn
