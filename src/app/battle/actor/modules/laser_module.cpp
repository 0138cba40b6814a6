/*
 * Casts a beam from an actor, shows it as a stretched effect and lays a hit box along it. After
 * Start, Update reads angle and mode from curves of the running action at a set interval, finds
 * where the beam ends, and hands the result to the effects and, in an attack, to the hit box. The
 * beam ends by itself once the action changes. FireOnce skips the steering and takes both ends as
 * given.
 */
#include "app/battle/actor/modules/laser_module.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/actor_attack_box_manager.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/actor/modules/module_effects.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/core/battle_utils.h"
#include "app/vfx/vfx_manager.h"
#include "engine/core/text.h"
#include "fixed/fp_extra.h"
#include "host/utility/extension.h"
#include "math/support/pvp_define.h"

namespace zarn {

using Moxa::VFX::VFXManager;
namespace {

constexpr auto lineLayer = static_cast<int32_t>(LayerHelper::ESortingLayer::MidEffectFront);

Ptr<BattleScene> CurrentScene() { return BattleBase::Cur ? Ptr<BattleScene>(BattleBase::Cur->BattleScene) : nullptr; }

}  // namespace

void ActorBattleModule_Laser::ParseParamSet(Ptr<ParamSet> paramSet) {
  FSP_TRACK(1396);
  ParamSet& params = *paramSet;
  const auto isOn = [&](const char* key) { return params.GetS(key) == "1"; };
  // The two tests differ for odd values: options read with this one are on unless the text is 0,
  // those read with isOn are off unless it is 1.
  const auto isNotOff = [&](const char* key) { return params.GetS(key) != "0"; };
  EffLineWarn = params.GetS("LaserWarn");
  EffLineAttack = params.GetS("LaserAttack");
  EffLineRefLen = params.GetFp("LaserFXLen", 1);
  // Falls back to EffLineRefLen, which must therefore be read first. HitboxDuration depends on
  // HitboxInterval in the same way.
  WarnEffLineRefLen = params.GetFp("WarnLaserFxLen", EffLineRefLen);
  EffPoint = params.GetS("LaserPoint");
  EffLineDissapear = params.GetS("LaserDissapear");
  EffEndNonHitPoint = params.GetS("LaserEndNonHitPoint");
  HitDataId = params.GetS("LaserHitData");
  HitboxWidth = params.GetFp("HitboxWidth", Fp::Point2);
  MaxLen = params.GetFp("LaserMaxLen", 99);
  HitPlatform = isOn("LaserHitPlatform");
  HitSolid = isNotOff("LaserHitSolid");
  HitAirwall = isNotOff("LaserHitAirwall");
  RotateUpdateInterval = params.GetFp("RotateUpdateInterval", Fp::Point02);
  HitboxInterval = params.GetFp("LaserHitboxInterval", Fp::Point04);
  HitboxDuration = params.GetFp("LaserHitboxDuration", HitboxInterval);
  FireStartOffset = Extension::String2Fp2(params.GetS("FireStart"));
  FireStartOffsetRadius = params.GetFp("FireStartOffsetRadius");
  HideDissapearFXOnRelease = isNotOff("HideDissapearFXOnRelease");
  BindEffectToActor = isOn("BindEffectToActor");
  BindSkeldaBoneType = BindSkeldaBone::Dont;
  // Last, because it replaces effect names that were read above.
  UpdateEffect();
}

void ActorBattleModule_Laser::UpdateEffect() {
  FSP_TRACK(1397);
  const Ptr<ActorBase> actor = Actor();
  const Ptr<ActorEffectMgr> effects = actor ? actor->RootCaster()->EffectMgr() : nullptr;
  if (!effects) return;
  // The names are overwritten in place, by the effect manager of the root caster and not of the
  // actor itself.
  for (std::string* name : {&EffLineWarn, &EffLineAttack, &EffPoint, &EffLineDissapear}) effects->TryEffectReplace(*name);
}

void ActorBattleModule_Laser::Start() {
  FSP_TRACK(1398);
  // Ends an earlier beam before the flags and clocks are set anew; after them it would switch the
  // new beam off again.
  Stop();
  m_enabled = m_autoPlaying = true;
  m_lastUpdateEllaps = m_lastHitboxEllaps = 0;
  // The beam belongs to this action: updateOnInterval stops it as soon as another one runs.
  m_startAction = Actor()->ActionMgr->CurrentActionName();
}

void ActorBattleModule_Laser::Stop() {
  FSP_TRACK(1399);
  HasLaserEnd = m_enabled = m_autoPlaying = false;
  LaserEnd = {};
  // Must come before stopCurrentFX, since it needs the attack line still playing and copies its
  // place.
  playDisappearFX(true);
  stopCurrentFX();
}

void ActorBattleModule_Laser::OnHPZero() {
  FSP_TRACK(1403);
  Stop();
}

void ActorBattleModule_Laser::Release() {
  FSP_TRACK(1404);
  stopCurrentFX();
  // When the setting is off, the vanishing effect is left to run and only the reference to it is
  // dropped below.
  if (HideDissapearFXOnRelease) StopAndForget(m_VFXDissapear, true);
  m_VFXLineWarn = m_VFXLineAttack = m_VFXPoint = m_VFXNonHitPoint = m_VFXDissapear = nullptr;
}

// ---- The beam that the action steers

// Once a frame at most; what is left of the time counts for the next one.
void ActorBattleModule_Laser::Update(Fp dt) {
  FSP_TRACK(1400, dt);
  if (!m_autoPlaying) return;
  m_lastUpdateEllaps += dt;
  if (m_lastUpdateEllaps < RotateUpdateInterval) return;
  m_lastUpdateEllaps -= RotateUpdateInterval;
  updateOnInterval(RotateUpdateInterval);
}

Fp ActorBattleModule_Laser::GetOffsetXIfViable() const {
  FSP_TRACK(1401);
  return FireOffsetXKey.empty() ? Fp::Zero : Actor()->ActionMgr->GetCurveValue(FireOffsetXKey, Fp::Zero);
}

void ActorBattleModule_Laser::updateOnInterval(Fp interval) {
  FSP_TRACK(1402, interval);
  ActorBase& actor = *Actor();
  const ActionMgr& action = *actor.ActionMgr;
  // Checked before any curve is read, so the curves of another action can't steer the beam.
  if (action.CurrentActionName() != m_startAction) return Stop();
  Fp angle = action.GetCurveValue(RotateValueKey, Fp::Zero) + RotateAdd;
  const Fp2 start = actor.TransformPointToGlobal(FireStartOffset) + Fp2(GetOffsetXIfViable() * actor.DirFp(), 0);
  // Rounded, so 0 and less show nothing, 1 is the warning and 2 or more the attack. Without such a
  // curve the fallback is the warning.
  const int32_t mode = MathFpExtra::RoundToInt(action.GetCurveValue(WarnOrAttackValueKey, Fp::One));
  // Only the effects go. The beam keeps updating, so the same action can bring it back later.
  if (mode < 1) return stopCurrentFX();

  // Also counts during the warning, so an attack after a long enough warning gets a new box at its
  // first update.
  m_lastHitboxEllaps += interval;
  const bool isAttack = mode > 1, isNewBox = isAttack && m_lastHitboxEllaps >= HitboxInterval;
  // The cap keeps a long warning from paying out as a new box in one update after another. After 1
  // second of warning, with a box interval of 0.04 and updates of 0.02, 0.02 is kept instead of
  // 0.96.
  if (isNewBox) m_lastHitboxEllaps = MathFp::min(m_lastHitboxEllaps - HitboxInterval, interval);
  // Mirrors the angle for an actor that looks left: 30 degrees become 150.
  if (!UseGlobalRotate && actor.DirFp() < Fp::Zero) angle = Fp(180) - angle;
  using Mask = LayerHelper::LayerMaskEx;
  int32_t layers = 0;
  if (HitSolid) layers |= Mask::Solid;
  if (HitPlatform) layers |= Mask::Passable;
  if (HitAirwall) layers |= Mask::AirWall;
  fireByStartAndAngleWithCollision(actor, start, angle, layers, isAttack, isNewBox);
}

void ActorBattleModule_Laser::fireByStartAndAngleWithCollision(ActorBase& actor, Fp2 start, Fp angle, int32_t layerMask,
                                                               bool isAttack, bool isNewBox) {
  FSP_TRACK(1405, start, angle, layerMask, isAttack, isNewBox);
  const Fp2 way = ActorUtil::Angle2DeltaPos(angle);
  // The start moves out along the beam, so it circles the fire point as the angle turns. The ray
  // below begins there, and what lies nearer isn't looked for.
  Beam beam{.start = start + way * Fp2(FireStartOffsetRadius), .angle = angle};
  // With no layer chosen nothing is cast, and the beam has its full MaxLen.
  const RaycastHit2DWarp hit =
      layerMask != 0 ? BattleUtils::RayCastGround(beam.start, way, MaxLen, layerMask, false) : RaycastHit2DWarp();
  const bool isHit = static_cast<bool>(hit);
  beam.end = isHit ? hit.point : beam.start + way * Fp2(MaxLen);
  LaserEnd = beam.end;
  HasLaserEnd = true;
  // The point effects belong to the attack alone: one where the beam strikes something, the other
  // where it ends in the open.
  fireFXByStartAndEnd(actor, beam, !isAttack, isAttack && isHit, isAttack && !isHit);
  if (isAttack) fireHitBoxByStartAndEnd(actor, beam, isNewBox);
}

void ActorBattleModule_Laser::FireOnce(Ptr<ActorBase> actor, Fp2 start, Fp2 end) {
  FSP_TRACK(1410, actor, start, end);
  m_enabled = true;
  // Keeps Update from steering on; the beam stays where the caller has put it, with no ray cast
  // and no effect at its end.
  m_autoPlaying = false;
  stopCurrentFX();
  const Beam beam{start, end, ActorUtil::DeltaPos2Angle(end.x - start.x, end.y - start.y)};
  fireFXByStartAndEnd(*actor, beam, false, false, false);
  fireHitBoxByStartAndEnd(*actor, beam, true);
}

// A new box hits again whom the one before has hit.
void ActorBattleModule_Laser::fireHitBoxByStartAndEnd(ActorBase& actor, const Beam& beam, bool isNewBox) {
  FSP_TRACK(1407, beam.start, beam.end, isNewBox);
  ActorAttackBoxManager& boxes = *actor.AttackBoxMgr;
  const auto set = [&] {
    return boxes.SetCustomHitBoxByStartEndPos(HitboxIndex, HitDataId, beam.start, beam.end, HitboxWidth, HitboxDuration,
                                              isNewBox);
  };
  if (isNewBox) {
    m_hitBox = set();
    if (m_hitBox) m_hitBoxUniqueOldId = m_hitBox->UniqueId;
  } else if (m_hitBox && m_hitBox->UniqueId == m_hitBoxUniqueOldId) {
    set();
  }
}

// ---- What is seen of it

bool ActorBattleModule_Laser::IsHidden(ActorBase& actor, const std::string& effect) {
  const Ptr<ActorEffectMgr> effects = actor.RootCaster()->EffectMgr();
  const auto service = VFXManager::Instance();
  // Only a root caster whose effects use the teammate setting can have effects hidden; for others
  // the answer is no.
  if (!service || !effects || !effects->UseTeamMateFxLod) return false;
  VFXHubLOD lod{};
  bool isHidden = false;
  service->GetLODForTeammate(effect, lod, isHidden);
  return isHidden;
}

void ActorBattleModule_Laser::fireFXByStartAndEnd(ActorBase& actor, const Beam& beam, bool isWarning, bool showsHit,
                                                  bool showsEnd) {
  FSP_TRACK(1406, beam.start, beam.end, beam.angle, isWarning, showsHit, showsEnd);
  const std::string& name = isWarning ? EffLineWarn : EffLineAttack;
  const Ptr<BattleScene> scene = CurrentScene();
  // Returns before anything is stopped or moved. The hit box is set apart from this, so a hidden
  // beam still hits.
  if (!scene || !actor.EffectMgr() || IsHidden(actor, name)) return;
  // Warning and attack lines exclude each other: showing one stops the other.
  StopAndForget(isWarning ? m_VFXLineAttack : m_VFXLineWarn, !isWarning);
  PlayingEffect& line = isWarning ? m_VFXLineWarn : m_VFXLineAttack;
  // A line that still plays is used again and only moved below; a new one starts when there is
  // none or it has ended.
  if (!name.empty() && !IsPlaying(line)) {
    line = BindEffectToActor ? actor.EffectMgr()->StartEffect(name, beam.start, Fp2::one, beam.angle, lineLayer, Fp::Zero,
                                                              true, ActorHitEffectCheck::All)
                             : scene->StartSceneEffect(name, beam.start, Fp2::one, beam.angle);
  }
  if (const Ptr<Transform> place = TransformOf(line)) {
    place->SetPosition(InScene(beam.start));
    // A bound line gets its angle only when it starts; one in the scene is turned at each call.
    if (!BindEffectToActor) place->SetRotation(Quaternion::AroundZ(PvpDefine::GetFloatSafe(beam.angle)));
    // The effect is stretched along x. A beam of 6 with a reference length of 2 is scaled by 3, so
    // neither reference length may be 0.
    const Fp length = MathFp::length(beam.end - beam.start) / (isWarning ? WarnEffLineRefLen : EffLineRefLen);
    place->SetLocalScale({PvpDefine::GetFloatSafe(length), 1, 1});
  }
  ShowPoint(m_VFXPoint, EffPoint, beam.end, showsHit);
  ShowPoint(m_VFXNonHitPoint, EffEndNonHitPoint, beam.end, showsEnd);
}

void ActorBattleModule_Laser::ShowPoint(PlayingEffect& point, const std::string& name, Fp2 position, bool isShown) {
  if (name.empty() || !isShown) return StopAndForget(point, false);
  // The scene isn't checked here, because fireFXByStartAndEnd has returned already when there is
  // none.
  if (!IsPlaying(point)) point = CurrentScene()->StartSceneEffectSimple(name, position);
  if (const Ptr<Transform> place = TransformOf(point)) place->SetPosition(InScene(position));
}

void ActorBattleModule_Laser::stopCurrentFX() {
  FSP_TRACK(1409);
  const Ptr<ActorBase> actor = Actor();
  if (!CurrentScene() || !actor || !actor->EffectMgr()) return;
  StopAndForget(m_VFXLineWarn, true);
  for (PlayingEffect* effect : {&m_VFXLineAttack, &m_VFXPoint, &m_VFXNonHitPoint}) StopAndForget(*effect, false);
}

void ActorBattleModule_Laser::playDisappearFX(bool onlyIfPlaying) {
  FSP_TRACK(1408, onlyIfPlaying);
  const Ptr<ActorBase> actor = Actor();
  // Stop passes true, so a beam that was only warning vanishes without this effect.
  if (!actor || EffLineDissapear.empty() || (onlyIfPlaying && !IsPlaying(m_VFXLineAttack))) return;
  const Ptr<BattleScene> scene = CurrentScene();
  if (!scene || IsHidden(*actor, EffLineDissapear)) return;
  // The attack line goes first, the warning line stands in for it. With neither there is no place
  // to copy, so nothing starts.
  const Ptr<Transform> ofAttack = TransformOf(m_VFXLineAttack), line = ofAttack ? ofAttack : TransformOf(m_VFXLineWarn);
  if (!line) return;
  m_VFXDissapear = scene->StartSceneEffectSimple(EffLineDissapear, PvpDefine::GetFp2Safe(line->position().XY()));
  if (const Ptr<Transform> place = TransformOf(m_VFXDissapear)) {
    place->SetPosition(line->position());
    place->SetRotation(line->rotation());
    // With position, rotation and scale all taken over, the vanishing effect covers the very beam
    // that was last seen.
    place->SetLocalScale(line->localScale());
  }
}

}  // namespace zarn
