/*
 * Runs a breakable thing of the scene as a battle actor. Init ties it to its placement, takes
 * sizes and values from there or from the fixed-point twin, and prepares hit box, attributes, tags
 * and looks according to KillType. For Stand2Dead, DealDamage lowers the hit points and
 * NotifyBeHit then picks the phase that fits them; for Invincible, NotifyInteract swaps the
 * constant effects for the hit ones and UpdateLogic brings them back. Countdowns kept by name in
 * ActionCountDown hold off further changes in the meantime.
 */
#include "app/battle/player/scene/scene_destructable_actor.h"

#include "app/audio/sonavox_audio_assist.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/core/battle_define.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/map/fixed_mirrors.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_obj.h"
#include "app/input/vibration/patterns.h"
#include "app/vfx/vfx_effect_player.h"
#include "math/support/online_hooks.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

using KillType = SceneDestructableActorKillType;

// Phase objects and effects are optional in a placement, so a missing one is passed over.
void Show(const Ptr<GameObject>& object, bool isShown) {
  if (object) object->SetActive(isShown);
}

List<Ptr<GameObject>> EffectsBelow(const Ptr<GameObject>& root) {
  List<Ptr<GameObject>> found;
  if (!root) return found;
  // The phase and hit objects are usually hidden when this is asked, hence the true to take in
  // inactive ones.
  for (const auto& player : root->GetComponentsInChildren<Moxa::VFX::VFXEffectPlayer>(true))
    found.push_back(&player->gameObject());
  return found;
}

}  // namespace

void SceneDestructableActorPlacement::Awake() {
  // Without a root of its own to switch, the placement's direct children are turned off.
  // StartPhases and StartInvincible show what is needed later.
  const Transform& root = SwitchChildrenRoot ? *SwitchChildrenRoot : transform();
  for (int i = 0; i < root.childCount(); ++i) root.GetChild(i)->gameObject().SetActive(false);
}

// ---- Values

Ptr<SceneDestructableActorPlacementFixed> SceneDestructableActor::Twin() const {
  // Offline there is no twin, and callers fall back to the float values of SrcModel.
  if (!PvpDefine::IsOnlineMode()) return {};
  // An online battle without a twin goes on with converted floats too, but not silently.
  if (!SrcModelFixed) WarnOfMissing(*SrcModel);
  return SrcModelFixed;
}

Fp SceneDestructableActor::PhaseHp(int32_t index) const {
  const auto i = static_cast<size_t>(index);
  const auto twin = Twin();
  // The twin's list may be shorter than the placement's; a phase beyond its end takes the float
  // value. The index itself must be valid in the placement's list.
  return twin && index < twin->PhaseList.Count() ? twin->PhaseList[i]->Hp : Fp(SrcModel->PhaseList[i]->Hp);
}

Fp SceneDestructableActor::Cooldown(Fp least) const {
  const auto twin = Twin();
  // EffectCD can lengthen the pause but not push it below the least: with a least of 1, an
  // EffectCD of 0.5 gives 1 and one of 3 gives 3.
  return MathFp::max(twin ? twin->EffectCD : Fp(SrcModel->EffectCD), least);
}

Fp2 SceneDestructableActor::SizeInScene() const {
  const auto twin = Twin();
  // The fixed size is only of use with a fixed scale, so both must be there or the floats are
  // taken.
  const auto place = twin ? SrcModel->GetComponent<TransformFixed>() : nullptr;
  const Vector3 scale = SrcModel->transform().lossyScale();
  const Fp2 size = place ? twin->ColliderSize * place->globalScale.xy()
                         : Fp2(Fp(SrcModel->ColliderSize.x * scale.x), Fp(SrcModel->ColliderSize.y * scale.y));
  // A mirrored object has a negative scale: a width of 2 at scale -1 must still be 2.
  return {MathFp::abs(size.x), MathFp::abs(size.y)};
}

// ---- Birth

void SceneDestructableActor::Init(Ptr<zarn::ActorSettings> settings, Ptr<SceneDestructableActorPlacement> placement) {
  ActiveState = ActorActivity::Active;
  SrcModel = placement;
  SrcModelFixed = placement->GetComponent<SceneDestructableActorPlacementFixed>();
  ActorSettings->CopyFrom(*settings);
  // Has to come before InitAttr and SetHPToMax, which start from these attributes.
  if (const auto twin = Twin()) ActorSettings->Attr.BaseAttr[EAttrType::MaxHp] = twin->HP;
  ActorModel = placement->gameObject().GetOrAddComponent<zarn::ActorModel>();
  ActorModel->Init(this);
  // setBehitBox reads SceneCollideSize, so the size is worked out before it is called.
  DefaultBehitBoxSize = SceneCollideSize = DefaultSceneCollideSize = SizeInScene();

  // Init may run again on the same actor; helpers that exist already are cleared instead of made
  // anew.
  if (ActorPosition) ActorPosition->ClearAll();
  else ActorPosition = MakeOwn<zarn::ActorPosition>(this);
  m_logicPosition = settings->Position;
  if (!BehitBoxMgr) BehitBoxMgr = MakeOwn<ActorBehitBoxMgr>(this);
  setBehitBox();
  setAudioAssist();
  SetDirFp(settings->Dir);
  Faction = settings->Faction;
  m_currentScale = settings->Scale;
  m_Caster = m_rootCaster = nullptr;

  if (ActionMgr) ActionMgr->ResetOnInit();
  else ActionMgr = MakeOwn<zarn::ActionMgr>(this);
  if (ExtParams) ExtParams->Clear();
  else ExtParams = MakeRef<ParamSet>();
  if (!Attr) Attr = MakeOwn<ActorAttrMgr>(this);
  Attr->InitAttr(&ActorSettings->Attr);
  Attr->SetHPToMax();
  Attr->SetResistance(ActorAttrResistance::NoUIHitNumber, true);

  TagMgr->Clear();
  if (!placement->Tags.empty()) TagMgr->SetTags(PlayerObj::SplitTags(placement->Tags));
  TagMgr->AppendTag("Destruct");
  // A HideAll thing has no timed looks and gets no countdown here, which is why UpdateLogic tests
  // for null. The two starts below need it to exist.
  if (placement->KillType != KillType::HideAll) ActionCountDown = MakeOwn<ActorCountDown>(this);
  // Comes after SetHPToMax, because the first phase is chosen by the current hit points.
  if (placement->KillType == KillType::Stand2Dead) StartPhases();
  if (placement->KillType == KillType::Invincible) StartInvincible();
}

void SceneDestructableActor::setBehitBox() {
  BehitBoxMgr->Init();
  BehitBoxMgr->DisableAll();
  // Just the first box is used; the others stay disabled from the call above.
  const Ptr<BehitBox> box = BehitBoxMgr->GetFirstBehitBox();
  if (!box) return;
  box->SetActive(true);
  box->SetBox2DActive(true);
  const auto twin = Twin();
  const Vector3 foot = SrcModel->transform().TransformPoint({SrcModel->ColliderOffset.x, SrcModel->ColliderOffset.y, 0});
  Fp2 center = twin ? TransformPointToGlobal(twin->ColliderOffset) : Fp2(Fp(foot.x), Fp(foot.y));
  // The offset marks the foot, while the box wants its middle: a foot at 1 with a height of 4
  // gives 3.
  center.y += SceneCollideSize.y * Fp::Point5;
  box->UpdatePosAndSize(center, SceneCollideSize, Fp::Zero);
}

void SceneDestructableActor::setAudioAssist() {
  ActorModel->AudioAssist = SrcModel->gameObject().GetOrAddComponent<SonavoxAudioAssist>();
  ActorModel->AudioAssist->LightMode = true;
}

void SceneDestructableActor::StartPhases() {
  m_currentPhaseIndex = -1;
  // Without a hit no effect is turned. If even the first phase lies below the full hit points, the
  // index stays -1 and the loop below hides them all.
  SearchAndChangePhase({});
  const auto& phases = SrcModel->PhaseList;
  for (int32_t i = m_currentPhaseIndex + 1; i < phases.Count(); ++i) {
    Show(phases[static_cast<size_t>(i)]->PhaseObject, false);
  }
  // Starts with nothing left to wait for, so the first hit counts at once.
  ActionCountDown->SetCountDown(m_effectPlayerName, {});
}

void SceneDestructableActor::StartInvincible() {
  Show(SrcModel->vfxConst, true);
  // The list is kept because NotifyInteract and UpdateLogic switch these effects off and on again.
  m_vfxsConst = EffectsBelow(SrcModel->vfxConst);
  ActivateVfxs(m_vfxsConst);
  Show(SrcModel->vfxOnHit, false);
  m_vfxsOnHit = EffectsBelow(SrcModel->vfxOnHit);
  TagMgr->AppendTag("InteractOnly");
}

// ---- Looks

// One hit may pass several phases.
bool SceneDestructableActor::SearchAndChangePhase(Ptr<ActorHitResult> hitResult) {
  const auto& phases = SrcModel->PhaseList;
  const int32_t before = m_currentPhaseIndex;
  // With phases at 100, 60 and 30, a drop from 100 to 25 goes from index 0 to 2 in one call, and
  // only the last is shown. The index never goes down here, so healing brings no earlier phase
  // back.
  while (m_currentPhaseIndex + 1 < phases.Count() && Attr->HP() <= PhaseHp(m_currentPhaseIndex + 1)) {
    if (m_currentPhaseIndex >= 0) Show(phases[static_cast<size_t>(m_currentPhaseIndex)]->PhaseObject, false);
    ++m_currentPhaseIndex;
  }
  if (m_currentPhaseIndex == before) return false;
  const SceneDestructableActorPhase& phase = *phases[static_cast<size_t>(m_currentPhaseIndex)];
  // ChangeVfxDir reads the flag from the placement, so the phase's own must be copied before that
  // call.
  SrcModel->VfxFollowHitResult = phase.VfxFollowHitResult;
  // Turned while still hidden, so that the effects start in the right direction.
  ChangeVfxDir(hitResult, EffectsBelow(phase.PhaseObject));
  Show(phase.PhaseObject, true);
  return true;
}

bool SceneDestructableActor::ChangeVfxDir(Ptr<ActorHitResult> hitResult, const List<Ptr<GameObject>>& vfxs) {
  if (!hitResult || !SrcModel->VfxFollowHitResult) return false;
  bool hasChanged = false;
  for (const Ptr<GameObject>& vfx : vfxs) {
    Vector3 scale = vfx->transform().localScale();
    // Flips only what points against the hit: a scale of 2 with a face of -1 becomes -2, and a
    // second hit with that face leaves it alone.
    if (scale.x * static_cast<float>(hitResult->AttackFace) >= 0) continue;
    scale.x = -scale.x;
    vfx->transform().SetLocalScale(scale);
    hasChanged = true;
  }
  return hasChanged;
}

void SceneDestructableActor::ActivateVfxs(const List<Ptr<GameObject>>& vfxs) {
  for (const Ptr<GameObject>& vfx : vfxs) {
    // An effect that is already active would not start again unless switched off first.
    Show(vfx, false);
    Show(vfx, true);
  }
}

void SceneDestructableActor::DeactivateVfxs(const List<Ptr<GameObject>>& vfxs) {
  for (const Ptr<GameObject>& vfx : vfxs) Show(vfx, false);
}

// ---- Hits

Fp SceneDestructableActor::DealDamage(ActorHpLoss hpLoss) {
  if (SrcModel->KillType == KillType::Invincible || Attr->IsHPZero()) return {};
  // While a phase change is being shown, further hits cost nothing.
  const bool isChanging =
      SrcModel->KillType == KillType::Stand2Dead && ActionCountDown->GetCountDown(m_effectPlayerName) > Fp::Zero;
  if (isChanging) return {};
  const Fp before = Attr->HP();
  Attr->ChangeHPBy(SrcModel->ForceOneDamage ? -Fp::One : hpLoss.HPDelta);
  // Measured rather than taken from hpLoss, so the caller learns the change that really took
  // place; a loss is negative.
  return Attr->HP() - before;
}

void SceneDestructableActor::NotifyBeHit(Ptr<ActorHitResult> hitResult) {
  if (SrcModel->KillType != KillType::Stand2Dead) return;
  // The countdown is asked first, so the phase cannot move while it runs. A hit that stays within
  // the phase starts no new countdown.
  if (ActionCountDown->GetCountDown(m_effectPlayerName) > Fp::Zero || !SearchAndChangePhase(hitResult)) return;
  const auto level = static_cast<PerformanceOccasionLevel>(BattleDefine::GetPerformanceOccasionLevel());
  // With an EffectCD of 0.5 the pause is 1 on the levels up to PcOnline and 0.5 above them.
  const Fp least = level <= PerformanceOccasionLevel::PcOnline ? Fp::One : Fp::Point2;
  ActionCountDown->SetCountDown(m_effectPlayerName, Cooldown(least));
}

void SceneDestructableActor::NotifyInteract(Ptr<ActorHitResult> hitResult) {
  ActorBase::NotifyInteract(hitResult);
  const auto level = static_cast<PerformanceOccasionLevel>(BattleDefine::GetPerformanceOccasionLevel());
  // On the levels up to MobileLow the constant effects simply play on.
  if (SrcModel->KillType != KillType::Invincible || level <= PerformanceOccasionLevel::MobileLow) return;
  if (ActionCountDown->GetCountDown(m_effectPlayerName) > Fp::Zero) return;
  // The parent must be active before its effects are, or switching them on would show nothing.
  Show(SrcModel->vfxOnHit, true);
  ChangeVfxDir(hitResult, m_vfxsOnHit);
  DeactivateVfxs(m_vfxsConst);
  ActivateVfxs(m_vfxsOnHit);
  m_vfxOnHitPlaying = true;
  // Two separate countdowns: this one bars the next hit effect, the other tells UpdateLogic when
  // to bring back the constant ones.
  ActionCountDown->SetCountDown(m_effectPlayerName, Cooldown(Fp::Point2));
  ActionCountDown->SetCountDown(m_onPlayingName, m_durationVfxOnHit);
}

void SceneDestructableActor::UpdateLogic(DeltaTimeAndScale dt) {
  if (!ActionCountDown) return;
  // Counted down before it is asked, so a time that runs out in this tick takes effect in this
  // tick.
  ActionCountDown->DoUpdate(dt.DeltaTime());
  if (!m_vfxOnHitPlaying || ActionCountDown->GetCountDown(m_onPlayingName) > Fp::Zero) return;
  m_vfxOnHitPlaying = false;
  ActivateVfxs(m_vfxsConst);
}

// Whoever broke it feels it.
void SceneDestructableActor::OnHPZero(bool, bool, Ptr<ActorBase> killer) {
  ActiveState = ActorActivity::WaitDestroy;
  // The other kinds keep their object, so a broken one goes on standing in its last phase.
  if (SrcModel->KillType == KillType::HideAll) SrcModel->gameObject().SetActive(false);
  // The killer may be something a player sent out, so the root caster is the one asked for an
  // input. Without one the id stays -1 and nothing vibrates.
  const Ptr<ActorBase> player = killer ? killer->RootCaster() : nullptr;
  const int32_t playerId = player && player->Input ? player->Input->PlayerId() : -1;
  if (SrcModel->KillType != KillType::Invincible && SrcModel->DieVibrate && playerId >= 0) {
    BattleUtils::Vibrate(playerId, SrcModel->DieVibrate, Position());
  }
  BehitBoxMgr->DisableAll();
}

}  // namespace zarn
