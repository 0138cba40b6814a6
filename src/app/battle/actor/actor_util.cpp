#include "app/battle/actor/actor_util.h"

#include <cmath>
#include <numbers>

#include "app/battle/actor/actor_attr.h"
#include "app/battle/not_built.h"
#include "config/live_fields.h"
#include "config/xlsx_fixed_point/base_actor_attr_conf.h"
#include "config/xlsx_fixed_point/st_attr.h"
#include "fixed/fp_math.h"

namespace zarn {

Ptr<ActorBase> ActorUtil::GetChangePosRefActor(Ptr<ActorBase>, ChangePosRefCenter) {
  NOT_BUILT("ActorUtil.GetChangePosRefActor");
  return {};
}
Fp2 ActorUtil::ActorCalculateChangePosByConfig(Ptr<ActorBase>, Ptr<ChangePosData>) {
  ThrowNotBuilt("ActorUtil.ActorCalculateChangePosByConfig");
}
Fp2 ActorUtil::CalculateSafeChangePos(Fp2, Fp2, ChangePosScanMode, Fp, Fp, int32_t) {
  NOT_BUILT("ActorUtil.CalculateSafeChangePos");
  return {};
}
Fp ActorUtil::GetWallDistance(Ptr<ActorBase>, Fp, Fp, int32_t, bool, bool, bool) {
  NOT_BUILT("ActorUtil.GetWallDistance");
  return {};
}
bool ActorUtil::CheckActorDeltaMoveCollision(Ptr<ActorBase>, Fp2, int32_t) {
  NOT_BUILT("ActorUtil.CheckActorDeltaMoveCollision");
  return {};
}
float ActorUtil::DeltaPos2Angle(float x, float y) {
  return std::atan2(y, x) * 180 / std::numbers::pi_v<float>;
}
// Exact along the axis: most actors only look left or right.
Fp ActorUtil::DeltaPos2Angle(Fp x, Fp y) {
  if (y == Fp::Zero) return x < Fp::Zero ? 180 : 0;
  return MathFp::degrees(MathFp::atan2(y, x));
}
Fp2 ActorUtil::Angle2DeltaPos(Fp degrees) {
  const Fp radians = MathFp::radians(degrees);
  return {MathFp::cos(radians), MathFp::sin(radians)};
}
bool ActorUtil::ChangeFaceModeToDir(Ptr<ActorBase>, AIChangeFaceMode, bool, Fp&) {
  ThrowNotBuilt("ActorUtil.ChangeFaceModeToDir");
}
Fp ActorUtil::GetActorAddSpeedByDirType(Ptr<ActorBase>, SpeedChangeAddSpeedDirType) {
  NOT_BUILT("ActorUtil.GetActorAddSpeedByDirType");
  return {};
}
bool ActorUtil::GetPlayerValue(Ptr<PlayerObj>, PlayerValueType, Fp&) {
  NOT_BUILT("ActorUtil.GetPlayerValue");
  return {};
}
// What the tables say: monsters and bullets have none of their own.
Fp ActorUtil::BaseAttackByActorBaseId(int32_t actorBaseId) {
  Ref<BaseActorAttrConfFixedPointWrap> row;
  if (!XlsxFixedPoint::Xlsx::BaseActorAttrConfFixedPoint().TryGet(actorBaseId, row)) return {};
  ActorAttrBaseSet base;
  base.Add(row->Attr());
  return base[EAttrType::AtkBase];
}
bool ActorUtil::GetBonePos(Ptr<ActorBase>, const std::string&, float, float, Vector2&, float&) {
  NOT_BUILT("ActorUtil.GetBonePos");
  return {};
}
bool ActorUtil::SetBonePos(Ptr<ActorBase>, const std::string&, float, float) {
  ThrowNotBuilt("ActorUtil.SetBonePos");
}
void ActorUtil::BindSubParticleTracker(Ptr<VFXEffectHub>, Ptr<Transform>) {
  ThrowNotBuilt("ActorUtil.BindSubParticleTracker");
}
void ActorUtil::MonsterArmorBehitFx(Ptr<ActorBase>) { ThrowNotBuilt("ActorUtil.MonsterArmorBehitFx"); }
void ActorUtil::HeroArmorBehitFx(Ptr<ActorBase>) { ThrowNotBuilt("ActorUtil.HeroArmorBehitFx"); }
void ActorUtil::MonsterArmorBreakFx(Ptr<ActorBase>, Ptr<ActorBase>) {
  ThrowNotBuilt("ActorUtil.MonsterArmorBreakFx");
}
int32_t ActorUtil::GetBlessIconsForDisplay(Ptr<PlayerObj>, List<ActorBuffUIShowStatus>&) {
  NOT_BUILT("ActorUtil.GetBlessIconsForDisplay");
  return {};
}
int32_t ActorUtil::GetTalentIconsForDisplay(Ptr<PlayerObj>, List<ActorBuffUIShowStatus>&) {
  NOT_BUILT("ActorUtil.GetTalentIconsForDisplay");
  return {};
}
int32_t ActorUtil::GetAttrToResIconsForDisplay(Ptr<PlayerObj>, List<ActorBuffUIShowStatus>&) {
  NOT_BUILT("ActorUtil.GetAttrToResIconsForDisplay");
  return {};
}
int32_t ActorUtil::GetPotentialsForDisplay(Ptr<PlayerObj>, List<ActorBuffUIShowStatus>&) {
  NOT_BUILT("ActorUtil.GetPotentialsForDisplay");
  return {};
}
bool ActorUtil::GetOnePotentialForDisplay(Ptr<PlayerObj>, int32_t, ActorBuffUIShowStatus&) {
  NOT_BUILT("ActorUtil.GetOnePotentialForDisplay");
  return {};
}
bool ActorUtil::GetOneBlessIconForDisplay(Ptr<PlayerTriggerNode>, ActorBuffUIShowStatus&) {
  NOT_BUILT("ActorUtil.GetOneBlessIconForDisplay");
  return {};
}
void ActorUtil::triggerToBuffSt(Ptr<PlayerTriggerNode>, ActorBuffUIShowStatus&) {
  ThrowNotBuilt("ActorUtil.triggerToBuffSt");
}

}  // namespace zarn
