/*
 * Moves actors that touch a rectangular field, towards its middle, along its caster's facing or in
 * a given direction. CreateForceField queues each push in FFList, OnUpdate applies it once to the
 * actors that qualify and marks it done, and OnFrameBegin puts done pushes into m_FFRecycle for
 * reuse. A field that lasts must therefore be queued again for each update. Scene components
 * either queue one push when enabled or register, and are then asked at the start of each
 * OnUpdate.
 */
#include "app/battle/buff/force_field.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/items/hit_data.h"
#include "app/battle/action/items/state_items.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/player_obj.h"
#include "engine/core/format.h"
#include "fixed/fp_math.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// A rectangle in world coordinates, with min at the lower left.
struct Box {
  Fp2 min, max;

  bool Overlaps(const Box& other) const {  // also when they only touch
    return other.max.x >= min.x && other.min.x <= max.x && other.max.y >= min.y && other.min.y <= max.y;
  }
};

// An actor's position is the middle of its feet: at (10, 0) with a size of 2 by 4 the box spans 9
// to 11 and 0 to 4.
Box BoxOf(const ActorBase& actor) {
  const Fp2 feet = actor.PositionFp(), size = actor.SceneCollideSize;
  return {{feet.x - size.x * Fp::Point5, feet.y}, {feet.x + size.x * Fp::Point5, feet.y + size.y}};
}

// Gives one factor for each axis, which Push multiplies by Strength and StrengthY. A zero vector
// means no push.
Fp2 DirectionOf(const ForceFieldFrame& field, const Box& box, const ActorBase& actor) {
  switch (field.Conf->Dir) {
    case ActorForceFieldDirType::attract: {
      const Fp2 center{(box.min.x + box.max.x) * Fp::Point5, (box.min.y + box.max.y) * Fp::Point5};
      // Only the side counts, not the distance: with the centre at 5, an actor at 8 gets -1, and
      // so does one at 6. The actor's feet are compared, not the middle of its body.
      return {MathFp::sign(center.x - actor.PositionFp().x), MathFp::sign(center.y - actor.PositionFp().y)};
    }
    case ActorForceFieldDirType::direction: {
      const Fp face = field.Caster->DirFp();
      // The y factor is zero, so StrengthY has no effect with this type.
      return {face == Fp::Zero ? Fp::One : face, {}};
    }
    case ActorForceFieldDirType::paramSet: {
      const Ref<ParamSet> params = field.Caster->ExtParams;
      // Normalized, so that the strengths alone set the size. Without parameters the direction is
      // zero, and Push ends at its size test.
      return params ? MathFp::normalizesafe({params->GetFp("forceDirX"), params->GetFp("forceDirY")}) : Fp2();
    }
  }
  return {};
}

// Just past the edge of the box and no further.
Fp Limit(Fp push, Fp min, Fp max, Fp low, Fp high) {
  // With a box from 0 to 10 and an actor from 8 to 9, a push of -20 becomes -9.01, which leaves
  // the actor's right edge at -0.01. As the boxes overlap, the limit is below zero here and above
  // zero for the other side, so it can't reverse a push.
  if (push < Fp::Zero) return MathFp::max(push, min - high - Fp::Point01);
  return push > Fp::Zero ? MathFp::min(push, max - low + Fp::Point01) : push;
}

// Needs a field with caster and Conf, which OnUpdate has checked.
void Push(const ForceFieldFrame& field, ActorBase& actor, Fp deltaTime) {
  Box box;
  field.GetGlobalBox(box.min, box.max);
  const Box own = BoxOf(actor);
  if (!box.Overlaps(own)) return;
  const Fp2 dir = DirectionOf(field, box, actor);
  // Strengths are per second: 10 over a frame of 0.02 gives 0.2.
  Fp2 push{dir.x * (field.Conf->Strength * deltaTime), dir.y * (field.Conf->StrengthY * deltaTime)};
  // Tiny pushes are dropped and not saved up: a strength of 0.4 at 0.02 per frame gives 0.008 and
  // moves nobody.
  if (MathFp::maxabscomponent(push) <= Fp::Point01) return;
  // A force goes into the velocity and is not limited by the box, as its path is not known here.
  if (field.Conf->ForceType == ActorForceFieldForceType::addForce) return actor.ActorPosition->AddVelocity(push);
  if (field.Conf->ForceType != ActorForceFieldForceType::addMove) return;
  // Each axis is limited for itself, from the actor's box before the push.
  push = {Limit(push.x, box.min.x, box.max.x, own.min.x, own.max.x),
          Limit(push.y, box.min.y, box.max.y, own.min.y, own.max.y)};
  actor.ActorPosition->AddMove(push);
  if (ActorPosition::ActorPositionUseLogger && actor.Logger) {
    actor.Logger->LogMove(Format("AddMove:handelForceFieldHitPlayer=<{0}, {1}>", push.x, push.y));
  }
}

// Resistances come first, then the faction as seen from the caster. An actor at invincibility
// level 2 withstands a field whose PushInvincipalLvl is 1, while one at level 1 is pushed.
bool IsPushed(const ForceFieldFrame& field, ActorBase& actor) {
  if (actor.Attr->GetResistance(ActorAttrResistance::NoForceField)) return false;
  if (actor.Attr->GetResistance(ActorAttrResistance::FixPosition)) return false;
  return BattleDefine::CheckTargetFactionFilter(field.Caster, &actor, field.Conf->FactionFilter) &&
         actor.ActionMgr->Attr.Invincipal <= field.Conf->PushInvincipalLvl;
}

// Scenes have fields only offline: their places are floats.
Ptr<ForceFieldMgr> SceneFields() {
  return PvpDefine::IsOnlineMode() || !BattleBase::Cur ? nullptr : Ptr<ForceFieldMgr>(BattleBase::Cur->ForcefieldMgr);
}

}  // namespace

// Authored for a caster that faces right.
void ForceFieldFrame::GetGlobalBox(Fp2& min, Fp2& max) const {
  const Fp2 place = Caster->PositionFp(), low = Conf->Area->Min, high = Conf->Area->Max;
  const bool isMirrored = !(Caster->DirFp() > Fp::Zero);
  // Mirroring swaps the edges so that min stays below max: at 10, an area from 1 to 4 spans 11 to
  // 14 facing right and 6 to 9 facing left.
  min = {isMirrored ? place.x - high.x : place.x + low.x, place.y + low.y};
  max = {isMirrored ? place.x - low.x : place.x + high.x, place.y + high.y};
}

std::string ForceFieldFrame::ToString() const {
  Fp2 min, max;
  GetGlobalBox(min, max);
  return Format("ff:{0}, {1}", min, max);
}

void ForceField::OnEnable() {
  const Ptr<ForceFieldMgr> fields = SceneFields();
  if (!fields) return;
  // A registered component queues its own pushes in DoUpdate; the other kind queues a single one
  // now.
  if (TriggerTimeType == TriggerTime::update) fields->RegFFComp(this);
  else fields->CreateForceField(Conf, {}, &transform());
}

void ForceField::OnDisable() {
  if (const Ptr<ForceFieldMgr> fields = SceneFields()) fields->UnregFFComp(this);
}

void ForceField::DoUpdate(Fp, Ptr<ForceFieldMgr> mgr) {
  if (!PvpDefine::IsOnlineMode()) mgr->CreateForceField(Conf, {}, &transform());
}

Ptr<ForceFieldFrame> ForceFieldMgr::CreateForceField(const Ref<ActionForceField>& conf, Ptr<ActorBase> caster,
                                                     Ptr<Transform> transform) {
  // An empty pool first gets a new object, so that one path serves both cases.
  if (m_FFRecycle.empty()) m_FFRecycle.push_back(MakeRef<ForceFieldFrame>());
  // A Ref, so that the object outlives its removal from the pool.
  const Ref<ForceFieldFrame> field = m_FFRecycle.back();
  m_FFRecycle.pop_back();
  field->Caster = caster;
  field->Transform = transform;
  field->Conf = conf;
  // A recycled push still carries true from its last use, and OnUpdate would skip it. Any field
  // added to ForceFieldFrame has to be set here as well.
  field->ProcSucc = false;
  FFList.push_back(field);
  return field;
}

void ForceFieldMgr::RegFFComp(Ptr<ForceField> comp) {
  // Registered twice, a component would queue two pushes in each update.
  if (!FFCompList.Contains(comp)) FFCompList.push_back(comp);
}

void ForceFieldMgr::OnFrameBegin() {
  // Goes backwards because RemoveAt shifts the entries behind it. Pushes not yet done stay in the
  // list.
  for (size_t i = FFList.size(); i-- > 0;) {
    if (!FFList[i]->ProcSucc) continue;
    m_FFRecycle.push_back(FFList[i]);
    FFList.RemoveAt(i);
  }
}

// Without a caster a field has no place, and moves nobody.
void ForceFieldMgr::OnUpdate(Fp deltaTime) {
  FSP_TRACK(396, deltaTime, FFList.Count());
  if (!m_owner) return;
  // Runs before the pushes are applied, so what components queue is dealt with in the same update.
  for (size_t i = 0; i < FFCompList.size(); ++i) {
    if (FFCompList[i]) FFCompList[i]->DoUpdate(deltaTime, this);
  }
  for (size_t i = 0; i < FFList.size(); ++i) {
    const Ref<ForceFieldFrame> field = FFList[i];
    // Marked done even if it has no caster or Conf, so that it gets recycled, and a second update
    // before the next OnFrameBegin does not push again.
    if (std::exchange(field->ProcSucc, true) || !field->Caster || !field->Conf) continue;
    for (const Ref<ActorBase>& actor : m_owner->PlayerObjMgr->ActorList) {
      if (actor && IsPushed(*field, *actor)) Push(*field, *actor, deltaTime);
    }
  }
}

void ForceFieldMgr::Release() {
  // Without an owner any later OnUpdate returns at once.
  m_owner = nullptr;
  FFList.clear();
  FFCompList.clear();
  m_FFRecycle.clear();
}

}  // namespace zarn
