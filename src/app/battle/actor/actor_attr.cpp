#include "app/battle/actor/actor_attr.h"

#include "app/battle/not_built.h"

namespace zarn {

Ptr<AttrSet> AttrSet::GetAddResult(const AttrSet&, const AttrSet&) {
  NOT_BUILT("AttrSet.GetAddResult");
  return {};
}
Ptr<AttrSet> AttrSet::DeepCopy(const AttrSet&) { ThrowNotBuilt("AttrSet.DeepCopy"); }
void AttrSet::SetAttr(EAttrType, Fp) { ThrowNotBuilt("AttrSet.SetAttr"); }
void AttrSet::DebugDump(std::string&) { NOT_BUILT("AttrSet.DebugDump"); }

void ActorAttrBaseSet::InitFromHeroConfig(int32_t) { ThrowNotBuilt("ActorAttrBaseSet.InitFromHeroConfig"); }
Ptr<ActorAttrBaseSet> ActorAttrBaseSet::CopyFrom(const ActorAttrBaseSet&) {
  ThrowNotBuilt("ActorAttrBaseSet.CopyFrom");
}
Ptr<ActorAttrBaseSet> ActorAttrBaseSet::Add(std::span<const std::shared_ptr<const ::STAttrFixedPoint>>) {
  ThrowNotBuilt("ActorAttrBaseSet.Add");
}
Ptr<ActorAttrBaseSet> ActorAttrBaseSet::SetToZero() { ThrowNotBuilt("ActorAttrBaseSet.SetToZero"); }

Ptr<FinalActorAttr> FinalActorAttr::CaculateFinal(const ActorAttrBaseSet&) {
  ThrowNotBuilt("FinalActorAttr.CaculateFinal");
}
Ptr<FinalActorAttr> FinalActorAttr::CaculateFinal(const ActorAttrBaseSet&, const PlayerBuffAttr&) {
  ThrowNotBuilt("FinalActorAttr.CaculateFinal");
}
void FinalActorAttr::caculateFinalImpl() { ThrowNotBuilt("FinalActorAttr.caculateFinalImpl"); }

void ActorCreateAttr::CopyFrom(const ActorCreateAttr&) { ThrowNotBuilt("ActorCreateAttr.CopyFrom"); }
void ActorCreateAttr::InitFromHeroIdAndAttrBaseSet(int32_t, Ptr<ActorAttrBaseSet>) {
  ThrowNotBuilt("ActorCreateAttr.InitFromHeroIdAndAttrBaseSet");
}

}  // namespace zarn
