#include "app/battle/actor/view/actor_model.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_shaker.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/not_built.h"
#include "math/support/pvp_define.h"

namespace zarn {

void ActorModel::Init(Ptr<ActorBase> owner) {
  m_Owner = owner;
  lastUpdateAlpha = 1;
  EffectMgr = MakeOwn<ActorEffectMgr>(owner);
  OriginalRenderLayer = owner->ActorSettings->RenderLayer;
  OriginalRenderOrder = owner->ActorSettings->RenderOrder;
  if (Renderer) Renderer->SetSortingOrder(OriginalRenderLayer, OriginalRenderOrder);
  SyncPositionToOwner();
}

void ActorModel::InitAudio() {
  if (AudioAssist) NOT_BUILT("ActorModel.InitAudio");
}

void ActorModel::SetPlayerCueSheetHold() {
  if (AudioAssist) NOT_BUILT("ActorModel.SetPlayerCueSheetHold");
}

void ActorModel::ReleaseAudio() {
  if (AudioAssist) NOT_BUILT("ActorModel.ReleaseAudio");
}

void ActorModel::InitRenderer(int32_t, const std::string&) {
  if (Renderer) NOT_BUILT("ActorModel.InitRenderer");
}

int32_t ActorModel::PlayAudio(const std::string&) {
  if (AudioAssist) NOT_BUILT("ActorModel.PlayAudio");
  return ActorBase::InvalidPlayback;
}

int32_t ActorModel::TsPlayAudio(int32_t) {
  if (AudioAssist) NOT_BUILT("ActorModel.TsPlayAudio");
  return ActorBase::InvalidPlayback;
}

void ActorModel::ShakeBody(float dx, float dy, float duration) {
  if (!VisualTransform) return;
  if (!RendererShaker) RendererShaker = VisualTransform->gameObject().GetOrAddComponent<ActorShaker>();
  const auto scaled = [](float delta, float scale, float limit) { return std::clamp(delta * scale, -limit, limit); };
  RendererShaker->StartShake(
      scaled(dx, m_RendererShakeMagnitudeScaler.x, m_RendererShakeMagnituteLimit.x),
      scaled(dy, m_RendererShakeMagnitudeScaler.y, m_RendererShakeMagnituteLimit.y),
      duration * PvpDefine::GetFloatSafe(m_RendererShakeTimeScaler));
}

void ActorModel::UpdateModel(DeltaTimeAndScale delta) {
  if (RendererShaker) RendererShaker->DoUpdate(PvpDefine::GetFloatSafe(delta.RealDeltaTime()));
  if (EffectMgr) EffectMgr->DoUpdate(delta);
  if (!Renderer || !m_Owner || !m_Owner->ActionMgr || !m_Owner->ActionMgr->CurrentAction) return;
  const ActionMgr& actions = *m_Owner->ActionMgr;
  Renderer->SetCurrentAnimation(actions.CurrentAction->Animate);
  Renderer->SetAnimationTime(PvpDefine::GetFloatSafe(actions.Time));
  const float alpha = actions.Attr.ModelAlpha * m_Owner->LogicAlpha * m_Owner->GrassAlpha;
  if (alpha != lastUpdateAlpha && Renderer->SetAlpha(alpha)) lastUpdateAlpha = alpha;
}

void ActorModel::SyncPositionToOwner() {
  const Vector2 seen = PvpDefine::GetVec2Safe(m_Owner->PositionFp());
  transform().SetPosition({seen.x, seen.y, 0});
}

}  // namespace zarn
