/*
 * Puts a default in place of each empty Ref it knows by name, then goes on into that part: a
 * GrabEndHit leads to its HitData, and that to TickRange, HitBox, CamShake and Victim. Parts that
 * are already there are kept. MakePart and MakeItem call each other on the way down, and
 * MakeMissingParts names the lists where they begin.
 */
#include "app/battle/action/items/missing_parts.h"

#include "app/battle/action/conditions.h"

namespace zarn {
namespace {

template <class T> void MakeItem(T& item);

template <class T> void MakePart(Ref<T>& part) {
  if (!part) part = MakeRef<T>();
  // Entered even if the part was there, as it may lack parts of its own. A type that leads back to
  // itself through these names would never come to an end.
  MakeItem(*part);
}

// Each kind of item has some of these parts.
template <class T> void MakeItem(T& item) {
// Only a Ref fits MakePart, so a plain value of the same name is passed over, such as the Fp2
// Position of EffectObjectData.
#define EACH(name) \
  if constexpr (requires { MakePart(item.name); }) MakePart(item.name);
  EACH(ConditionGroup)
  EACH(TimeConfig)
  EACH(TimeCheck)
  EACH(TickRange)
  EACH(Box)
  EACH(HitBox)
  EACH(Area)
  EACH(Motion)
  EACH(Position)
  EACH(Raycast)
  EACH(CamShake)
  EACH(Victim)
  EACH(DistAdapt)
  EACH(GrabEndHit)
  EACH(HitData)
#undef EACH
  if constexpr (requires { item.ConvertCurves(); }) item.ConvertCurves();
  if constexpr (requires { item.BuffList; }) {
    for (auto& buff : item.BuffList) MakePart(buff);
  }
  if constexpr (requires { item.AttackerCalls; }) {
    for (ActorHitDataScriptCall& call : item.AttackerCalls) MakePart(call.ConditionGroup);
  }
}

template <class... T> void MakeItems(List<Ref<T>>&... lists) {
  const auto inList = [](auto& list) {
    for (auto& item : list) MakePart(item);
  };
  (inList(lists), ...);
}

}  // namespace

// A new list of Refs in GameActionLogic must be named here, or its items keep their empty parts.
void MakeMissingParts(GameActionLogic& a) {
  MakePart(a.StartSpeed);
  MakeItems(a.TimeScales, a.SpeedChanges, a.AddMotions, a.StopMotions, a.OverridePhysics, a.FreeMoves, a.PlatMoveLimit);
  MakeItems(a.ActionSwitchs, a.CDList, a.TurnList, a.CollisionSwitchList, a.RaycastList);
  MakeItems(a.AddEffects, a.RemoveEffect, a.CameraShake, a.ShakeBody, a.JoystickVibrate, a.MobileVibrate);
  MakeItems(a.HitDataList, a.HitEffects, a.BehitBoxs, a.HitAudios, a.Audios);
  MakeItems(a.GrabStart, a.GrabTimeRange, a.GrabControlFrames, a.GrabDamages);
  MakeItems(a.AddRoles, a.ScriptCalls, a.ForceFields, a.Invincibility, a.Armors, a.AddBuff, a.RemoveBuff, a.Aurora);
  MakeItems(a.BehitNotify, a.SetTarget, a.OthersBlockMove, a.MuteSkills, a.ChangeActorTag, a.ValueCurve);
  MakeItems(a.CollideBoxs, a.SelfCollideBox, a.InstructionMatchs, a.DisableMoveInputs);
}

void MakeMissingParts(ActionHitData& hit) { MakeItem(hit); }

}  // namespace zarn
