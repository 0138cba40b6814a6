/*
 * Binds a battle actor to what is seen and heard of it. Init stores the owner, then sets up sound
 * and renderer from the owner's settings, so m_Owner must be in place before InitRenderer,
 * UpdateModel or PlayAudio run. From then on UpdateModel carries time and opacity from the owner
 * and its ActionMgr to the Renderer, and PlayAudio sends a cue through a limiter and a volume
 * chosen by faction. Without a renderer, an audio assist or a battle, the calls that need them
 * return early.
 */
#include "app/battle/actor/view/actor_model.h"

#include "app/audio/audio_event_limiter.h"
#include "app/audio/sonavox_audio_assist.h"
#include "app/audio/sonavox_audio_manager.h"
#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_shaker.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/actor/view/actor_visual_skelda.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_define.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/player/player_obj.h"
#include "app/input/game_input_manager.h"
#include "engine/anim/skeleton/skeleton_animation.h"
#include "math/support/pvp_define.h"

namespace zarn {

// Views are pooled, and their actors may change how they shake: the next one begins with the template's way.
void ActorModel::Init(Ptr<ActorBase> owner) {
  // std::tie holds references, so assigning to shake writes the three fields themselves. If an
  // owner is already set, an earlier Init has filled ownShake and the fields are restored from it;
  // otherwise their present values are saved there.
  auto shake = std::tie(m_RendererShakeMagnitudeScaler, m_RendererShakeMagnituteLimit, m_RendererShakeTimeScaler);
  if (m_Owner) shake = ownShake;
  else ownShake = shake;
  m_Owner = owner;
  InitAudio();
  InitRenderer(0, "");
  if (!EffectMgr) return;
  EffectMgr->DisableOutboundsFx = EffectMgr->UseTeamMateFxLod = false;
  EffectMgr->RefreshOwnerSettings();
}

std::string ActorModel::ActorName() const { return m_Owner ? m_Owner->ActorName() : std::string(); }

void ActorModel::InitRenderer(int32_t skeletonIndex, const std::string& skin) {
  const Ptr<ActionLogicGroup> group = m_Owner->ActionMgr ? m_Owner->ActionMgr->ActionGroup() : nullptr;
  if (!group) return;
  if (VisualTransform) VisualTransform->gameObject().SetActive(true);
  // Written before Renderer->Init, which is where ActorVisualSkelda takes the skeleton data from
  // this group.
  group->CurSkeletonIndex = skeletonIndex;
  ActorSettings& settings = *m_Owner->ActorSettings;
  // An empty name, as Init passes it, keeps the SkinReplaceInfo that the settings already hold.
  if (!skin.empty()) settings.SkinReplaceInfo = SkinReplaceInfo::ResolveFrom(skin, settings.BaseID, m_Owner);
  if (Renderer) {
    const auto skeletal = Cast<ActorVisualSkelda>(Renderer);
    if (skeletal && skeletal->SkeletonAnim) skeletal->SkeletonAnim->initialFlipX = settings.SkeldaFlipX;
    Renderer->Init(group);  // with materials that are not faded
    // Must match the fresh materials. If the old value stayed at 0.5 and the new actor also came
    // to 0.5, UpdateModel would see no change and leave the model opaque.
    lastUpdateAlpha = 1;
    // Skin and light type follow Init because ActorVisualSkelda makes its material copies there,
    // and both write to those copies.
    Renderer->SetSkin(settings.SkinReplaceInfo);
    Renderer->SetLitType(settings.LitType);
    Renderer->SetSortingOrder(settings.RenderLayer, settings.RenderOrder);
    m_Owner->ActionMgr->Animate();  // who changes clothes goes on with what he does
  }
  OriginalRenderLayer = settings.RenderLayer;
  OriginalRenderOrder = settings.RenderOrder;
}

void ActorModel::UpdateModel(DeltaTimeAndScale delta) {
  if (!Renderer) return;
  ActionMgr& actions = *m_Owner->ActionMgr;
  float time = PvpDefine::GetFloatSafe(actions.Time);
  // A forced frame replaces the action's time until its countdown, in real time, is used up. It
  // still passes through the time map below.
  if (actions.Attr.ForceModelFrameTimeRemain > 0) {
    time = actions.Attr.ForceModelFrame;
    actions.Attr.ForceModelFrameTimeRemain -= PvpDefine::GetFloatSafe(delta.RealDeltaTime());
  }
  const Ptr<GameActionLogic> action = actions.CurrentAction;
  if (action && action->EnableAnimationTimeMap) time = action->AnimationTimeMap.Evaluate(time);
  if (!m_Owner->PreRunAnim) Renderer->SetAnimationTime(time);

  // The three factors multiply: 0.5 from the action and 0.5 from the grass give 0.25. The
  // materials are only written when the product differs from the last one.
  const float alpha = actions.Attr.ModelAlpha * m_Owner->LogicAlpha * m_Owner->GrassAlpha;
  if (alpha == lastUpdateAlpha) return;
  Renderer->SetAlpha(alpha);
  lastUpdateAlpha = alpha;
}

void ActorModel::SyncPositionToOwner() { m_Owner->SetPosition(transform().position().XY()); }

// ---- Its body shakes

void ActorModel::ShakeBody(float dx, float dy, float duration) {
  if (!Renderer) return;
  if (!RendererShaker) RendererShaker = Renderer->gameObject().GetOrAddComponent<ActorShaker>();
  // Scaled first, then capped: a dx of 8 with a scaler of 1.5 gives 12, which a limit of 10 cuts
  // to 10. The duration is scaled but has no cap.
  RendererShaker->StartShake(std::min(dx * m_RendererShakeMagnitudeScaler.x, m_RendererShakeMagnituteLimit.x),
                             std::min(dy * m_RendererShakeMagnitudeScaler.y, m_RendererShakeMagnituteLimit.y),
                             duration * PvpDefine::GetFloatSafe(m_RendererShakeTimeScaler));
}

// ---- Sound

namespace {

Ptr<Moxa::Sonavox::SonavoxAudioManager> AudioOfBattle() {
  return BattleBase::Cur ? BattleBase::Cur->SonavoxAudioManager() : nullptr;
}

// What mates do is heard behind one's own deeds. Two in front of one screen are equals.
float VolumeOf(ActorBase& owner) {
  constexpr float behind = 0.55f, beside = 0.75f;
  // Needs a current battle; PlayAudio checks that through AudioOfBattle before it calls.
  const Ptr<PlayerObj> self = BattleBase::Cur->PlayerSelf;
  // An owner with a root caster is judged as that caster, so what a player's own creations do is
  // as loud as the player.
  const Ptr<ActorBase> caster = owner.RootCaster(), root = caster ? caster : Ptr<ActorBase>(&owner);
  if (!self || root->Faction != self->Faction) return 1;
  // Asked before the test for oneself, so in dual mode one's own actor gets 0.75 as well, not 1.
  if (const auto input = GameInputManager::Instance(); input && input->DualMode()) return beside;
  return root.Get() == self.Get() ? 1 : behind;
}

}  // namespace

void ActorModel::InitAudio() {
  if (!AudioAssist) return;
  // The assist is configured even outside a battle; only the loading of cue sheets needs the
  // battle's audio manager.
  AudioAssist->LightMode = m_Owner->ActorSettings->LightAudio;
  AudioAssist->Labels = m_Owner->ActorSettings->AudioLabels;
  const auto audio = AudioOfBattle();
  if (!audio) return;
  for (const std::string& sheet : m_Owner->ActorSettings->CueSheets) audio->LoadCueSheet(sheet);
}

void ActorModel::SetPlayerCueSheetHold() {
  const auto audio = AudioOfBattle();
  if (!AudioAssist || !audio) return;
  for (const std::string& sheet : m_Owner->ActorSettings->CueSheets) audio->SetCueSheetHold(sheet, true);
}

// Undoes SetPlayerCueSheetHold. The sheets are read from the present owner's settings, so call it
// before Init puts in another owner, or the holds of the earlier one stay.
void ActorModel::ReleaseAudio() {
  const auto audio = AudioOfBattle();
  if (!AudioAssist || !audio) return;
  AudioAssist->Release();
  for (const std::string& sheet : m_Owner->ActorSettings->CueSheets) audio->SetCueSheetHold(sheet, false);
}

int32_t ActorModel::PlayAudio(const std::string& cue) {
  if (!AudioAssist || !AudioOfBattle()) return ActorBase::InvalidPlayback;
  const Ptr<BattleScene> scene = BattleBase::Cur->BattleScene;
  if (BattleDefine::MOBILE_VFX() && m_Owner->LimitAudioEvent && scene && scene->AudioLimiter) {
    // A cue that is turned down is not recorded, so only those let through count for the limiter.
    if (!scene->AudioLimiter->Check(cue)) return ActorBase::InvalidPlayback;
    scene->AudioLimiter->RecordPlayed(cue);
  }
  AudioAssist->PrepareSource(true);
  AudioAssist->SetVolume(VolumeOf(*m_Owner), Moxa::Sonavox::AudioSourceType::ThreeD);
  return static_cast<int32_t>(AudioAssist->PlaySound3D(cue));
}

// Looks the name up in the global audio manager, but PlayAudio still asks for a running battle. An
// unknown id with an empty name gives the invalid playback.
int32_t ActorModel::TsPlayAudio(int32_t cueId) {
  const auto audio = Moxa::Sonavox::SonavoxAudioManager::Instance();
  const std::string cue = audio ? audio->GetCue(cueId) : "";
  return cue.empty() ? ActorBase::InvalidPlayback : PlayAudio(cue);
}

}  // namespace zarn
