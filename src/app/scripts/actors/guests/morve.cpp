/*
 * Registers the hero with its birth, ready and clean-up steps, and shows the state of its shield
 * through the shield's materials. AddGuestsMorve assigns the whole kind, so AddGuestsMorveAttacks
 * must add its functions afterwards.
 */
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/level_script/bll_script_manager.h"
#include "app/scripts/actors/guests/morve_tools.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/vfx/tinter/material_collector.h"
#include "app/vfx/vfx_effect_hub.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

bool ReadyButtons(ActorJs_base& script) {
  script.Actor->ActionMgr->DefaultRunTurnAction = "return";
  BLLScriptManager::CallWithPlayer("BindActorSpecificSkillButtons", AsPlayer(script.Actor), {},
                                   R"({"uires":"ActorSpecSkills/ActorSpecSkills_morve"})");
  return true;
}

}  // namespace

void ActorJs_morve::UpdateShieldRatio(Fp ratio) {
  FSP_TRACK(3043, ratio);
  const Ptr<ActorEffectMgr> effects = Actor->EffectMgr();
  const Ptr<VFXEffectHub> shield = effects ? effects->FindEffectByName("Role/Selka/selka_Shield_01b") : nullptr;
  const Ptr<Moxa::VFX::MaterialCollector> look =
      shield ? shield->GetComponentInChildren<Moxa::VFX::MaterialCollector>(true) : nullptr;
  // A missing effect manager, shield effect or collector all end here, so a call without a visible
  // shield does nothing.
  if (!look) return;
  // A ratio of 1 gives -0.2, 0.5 gives 0.15 and 0 gives 0.5.
  const float shift = (1 - static_cast<float>(ratio)) * 0.7f - 0.2f;
  for (const Ref<Material>& material : look->validMaterials()) material->SetVector("_MeshParamB", {shift, 0, 0, 0});
}

void AddGuestsMorve(ScriptKinds& k) {
  k["morve"] = {.trace = {.map = 3048, .born = 3040, .ready = 3041, .gone = 3042},
                .born = {HeroBirth},
                .ready = {ReadyButtons},
                .gone = {ClearToKept}};
}

}  // namespace zarn
