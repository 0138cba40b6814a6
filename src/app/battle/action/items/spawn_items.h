#pragma once

#include "app/battle/action/items/timing.h"
#include "engine/core/list.h"

namespace zarn {

// A place: a point of reference and an offset, if wanted above the ground.
class ChangePosData : public Object {
 public:
  ChangePosRefCenter RefCenter = ChangePosRefCenter::Local;
  ChangePosOffsetRef RefOffsetType = ChangePosOffsetRef::Target;
  ActionLogicParamFloat OffsetX, OffsetY;
  bool UseGroundHeight = false;
  Fp GroundHeight, GroundHeightMaxScan = 40;
  CollisionFilter GroundColFilter = CollisionFilter::Solid | CollisionFilter::Platform | CollisionFilter::AirWall;
  ChangePosScanMode ScanMode = ChangePosScanMode::None;
  Fp ScanWithRadius, ScanWithStepUp = Fp::Point5;

  Ref<ChangePosData> Clone() const { return CopyItem(*this); }
};

class AddRoleExtParam : public Object {
 public:
  std::string Name;
  ActionLogicParamFloat Value;

  Ref<AddRoleExtParam> Clone() const { return CopyItem(*this); }
};

// Sends out a bullet.
class AddRoleData : public ActionItemRepeated {
 public:
  Ref<ActionLogicConditionGroup> ConditionGroup;
  ActionLogicParamInt DuplicateEx = 1, RoleId;
  List<ActionLogicParamString> StartActionEx;  // one of them
  Ref<ChangePosData> Position;
  ChangePosOffsetRef RefDir = ChangePosOffsetRef::Caster;
  ActionLogicParamFloat DirAngleV;  // degrees
  ActionLogicParamFloat DamageScaleV = 1;
  int32_t DrawOrder = 0;  // this and the next are only traced
  bool DestroyByParent = false;
  ActionLogicParamString TagV;
  AddRoleFactionChange RemoveFaction = AddRoleFactionChange::Default;
  List<Ref<AddRoleExtParam>> ExtParams;
  bool DontHitSelf = false;

  Ref<AddRoleData> Clone() const;
};

}  // namespace zarn
