#include "app/battle/actor/attr_util.h"

#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/not_built.h"

namespace zarn {

void ActorUtilJs::TurnToTarget(Ptr<ActorBase> actor, Ptr<ActorBase> target, bool turn360) {
  if (target) TurnToPos(actor, target->PositionFp(), turn360);
}

// Only bullets can turn all the way round.
void ActorUtilJs::TurnToPos(Ptr<ActorBase> actor, Fp2 pos, bool turn360) {
  const Fp2 way = pos - actor->PositionFp();
  const Ptr<BulletObj> bullet = turn360 ? actor->AsBullet() : nullptr;
  if (bullet) bullet->ChangeDir2(way);
  else actor->SetDirFp(way.x);
}

void ActorUtilJs::BackToPos(Ptr<ActorBase> actor, Fp2 pos, bool turn360) {
  TurnToPos(actor, actor->PositionFp() * Fp2(2) - pos, turn360);
}

int32_t ActorUtilJs::GetFactorActorQuality(float) {
  NOT_BUILT("ActorUtilJs.GetFactorActorQuality");
  return {};
}
bool ActorUtilJs::InitPlayerObjAttrFromFesActor(Ptr<PlayerObjForGUI>, std::shared_ptr<const ::STFesActor>) {
  ThrowNotBuilt("ActorUtilJs.InitPlayerObjAttrFromFesActor");
}
List<std::string> ActorUtilJs::PotentialAddAttrGetDescString(float, float, float, float) {
  ThrowNotBuilt("ActorUtilJs.PotentialAddAttrGetDescString");
}
std::string ActorUtilJs::GetBlessUnlockCondition() {
  NOT_BUILT("ActorUtilJs.GetBlessUnlockCondition");
  return {};
}

EAttrType AttrUtil::GetRelateAttr(EAttrType) {
  NOT_BUILT("AttrUtil.GetRelateAttr");
  return {};
}
EAttrType AttrUtil::GetScoreRelateAttr(EAttrType) {
  NOT_BUILT("AttrUtil.GetScoreRelateAttr");
  return {};
}
EAttrPointType AttrUtil::GetAttr(EAttrType) {
  NOT_BUILT("AttrUtil.GetAttr");
  return {};
}
std::string AttrUtil::GetName(EAttrType) {
  NOT_BUILT("AttrUtil.GetName");
  return {};
}
AttrUtil::PointMap AttrUtil::ToApMap(const PointList&) { ThrowNotBuilt("AttrUtil.ToApMap"); }
AttrUtil::PointMap& AttrUtil::AddToApMap(PointMap&, const PointList&) { ThrowNotBuilt("AttrUtil.AddToApMap"); }
AttrUtil::PointMap& AttrUtil::AsFinal(PointMap&, float) { ThrowNotBuilt("AttrUtil.AsFinal"); }
AttrUtil::PointList& AttrUtil::SortAttrPoints(PointList&) { ThrowNotBuilt("AttrUtil.SortAttrPoints"); }

}  // namespace zarn
