#pragma once

#include "app/battle/action/items/hit_data.h"

namespace zarn {

// Tries to seize actors in a box.
class ActionGrabStart : public ActionItemInRange {
 public:
  ActorTargetFactionFilter FactionFilter = ActorTargetFactionFilter::allyAndSelf;
  Ref<LogicBoxProto> HitBox;
  ArmorType ArmorBreak = ArmorType::None;
  int32_t InvincipalBreak = 0;
  int32_t MaxGrab = 999;  // only traced
  ActionLogicParamInt MaxGrabEx = 999;
  bool OnlyCheckBox0 = false;
  std::string AttackerBuff = "grab_attacker", TargetBuff = "grab_target";
  Fp BuffDur;  // 0: twice the action's duration
  bool EnableGrabTriggerEvent = true, EnableGrabSuccTriggerEvent = true;

  Ref<ActionGrabStart> Clone() const { return CopyItem(*this); }
};

class ActionGrabEnd : public Object {
 public:
  Ref<ActionHitData> HitData;

  Ref<ActionGrabEnd> Clone() const;
};

// As long as one of these lasts, the seized are held.
class ActionGrabTimeRange : public ActionItemInRange {
 public:
  Ref<ActionGrabEnd> GrabEndHit;

  Ref<ActionGrabTimeRange> Clone() const;
};

// What those who are held do, and where.
class ActionGrabControlFrame : public ActionItemInRange {
 public:
  std::string TargetAction;
  Fp TargetActionTime;
  ActionGrabMatchPositionType MatchPosType = ActionGrabMatchPositionType::ToCaster;
  ActionGrabYOffsetMode YOffset = ActionGrabYOffsetMode::MatchCenter;
  ActionGrabXOffsetMode XOffset = ActionGrabXOffsetMode::PosOffsetX;
  std::string SkeldaBoneName;  // not read
  Fp2 Offset, RandomOffset;
  bool InvertFace = true;
  Fp Rotate;  // degrees
  ActionGrabRenderLayer RenderLayer = ActionGrabRenderLayer::None;

  Ref<ActionGrabControlFrame> Clone() const { return CopyItem(*this); }
};

class ActionGrabDamage : public ActionItemAtTime {
 public:
  Fp DamageMultiply = 1;

  Ref<ActionGrabDamage> Clone() const { return CopyItem(*this); }
};

}  // namespace zarn
