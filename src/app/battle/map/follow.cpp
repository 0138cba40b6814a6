/*
 * Keeps one object attached to another by handing position and rotation to a ParentConstraint and
 * copying scale, size and ground height itself. Awake prepares the constraint and looks for the
 * target through AutoBind; Update repeats the search while there is none, and LateUpdate copies
 * the values marked Keep. SetTarget passes a new target to the constraint and copies the OneTime
 * values. In online mode these callbacks stand back for anything that is not a light, and
 * LogicUpdate writes fixed-point positions instead.
 */
#include "app/battle/map/follow.h"

#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/map/fixed_mirrors.h"
#include "app/battle/player/player_obj.h"
#include "app/render/light/zarn_light.h"
#include "engine/anim/parent_constraint.h"
#include "engine/gfx/renderer.h"
#include "engine/ui/rect_transform.h"
#include "framework/debug/log_tool.h"
#include "math/support/pvp_define.h"

namespace zarn {

using SpecialTargetType = GameUtility::SpecialTargetType;

void Follow::Awake() {
  // The object's own scales and size count as last copied, so a target that already matches causes
  // no write.
  m_lastScale = transform().lossyScale();
  m_lastLocalScale = transform().localScale();
  if (const Ptr<RectTransform> rect = RectOf(*this)) m_lastSize = rect->rect().size();
  if (!Constraint) Constraint = gameObject().GetOrAddComponent<ParentConstraint>();
  const bool isSnapped = SnapGroundType != zarn::SnapToGroundType::None;
  // SnapToGround writes the height itself, so the constraint must leave Y alone: All (7) without Y
  // (2) becomes 5, which is X and Z.
  Constraint->translationAxes = static_cast<int>(isSnapped ? Position & ~FollowAxis::Y : Position);
  Constraint->rotationAxes = static_cast<int>(Rotation);
  Constraint->SetEnabled(true);
  if (BindTarget != SpecialTargetType::None) m_target = nullptr;
  // Must come before IsMovedByLogic, because needlogicUpdate starts as true and would count a
  // light as moved by logic.
  CheckLogic();
  if (!IsMovedByLogic()) AutoBind(true);
}

bool Follow::IsMovedByLogic() const { return needlogicUpdate && PvpDefine::IsOnlineMode(); }

// The object's name matters: a mesh called "Follow" counts as a light, so renaming it changes who
// moves it online.
bool Follow::IsLightObj() const { return GetComponent<ZarnLight>() || (name() == "Follow" && GetComponent<MeshRenderer>()); }

void Follow::SetTarget(Ptr<Transform> target) {
  m_target = target;
  if (!m_target) return;
  if (Constraint) {
    const bool isFirst = !Constraint->source;
    Constraint->source = m_target;
    // Only the first source brings the offsets in. After that, a changed PosOffset reaches the
    // constraint through ForceUpdateTranslationOffset.
    if (isFirst) {
      Constraint->translationOffset = PosOffset;
      Constraint->rotationOffset = RotOffset;
    }
  }
  Copy(FollowType::OneTime);
}

void Follow::ForceUpdateTranslationOffset() {
  if (Constraint && Constraint->source) Constraint->translationOffset = PosOffset;
}

void Follow::AutoBind(bool force) {
  if (m_target && !force) return;
  if (BindTarget == SpecialTargetType::None) return SetTarget(m_target);
  const bool isLight = IsLightObj();
  if (isLight && BindTarget == SpecialTargetType::Player &&
      PvpDefine::IsOnlineMode()) {  // each client lights its own player
    // While there is no own player the target becomes null, and Update asks again on the next
    // frame.
    const Ptr<PlayerObj> own = BattleBase::Cur ? BattleBase::Cur->GetPlayerSelf() : nullptr;
    return SetTarget(own && own->ActorModel ? &own->ActorModel->transform() : nullptr);
  }
  const Ptr<GameObject> found = GameUtility::GetSpecialTarget(BindTarget, BindTargetName, !isLight);
  SetTarget(found ? &found->transform() : nullptr);
}

void Follow::Update() {
  if (!IsMovedByLogic()) AutoBind(false);
}

void Follow::LateUpdate() {
  if (!IsMovedByLogic() && m_target) Copy(FollowType::Keep);
}

// ---- What the constraint doesn't do

void Follow::Copy(FollowType when) {
  if (LocalScale == when && !(m_target->localScale() == m_lastLocalScale)) {
    m_lastLocalScale = m_target->localScale();
    transform().SetLocalScale(m_lastLocalScale);
  }
  if (Scale == when && !(m_target->lossyScale() == m_lastScale)) CopyScale();
  if (Size == when) CopySize();
  if ((Position & FollowAxis::Y) != FollowAxis::None && SnapGroundType != zarn::SnapToGroundType::None) SnapToGround();
}

void Follow::CopyScale() {
  const Vector3 whole = m_target->lossyScale();
  const Ptr<Transform> parent = transform().parent();
  const Vector3 outer = parent ? parent->lossyScale() : Vector3(1, 1, 1);
  if (outer.x == 0 || outer.y == 0) return;  // until the parent is seen
  // Dividing by the parent's scale gives the local scale that looks like the target's: a target of
  // 2 under a parent of 0.5 needs 4.
  m_lastScale = {whole.x / outer.x, whole.y / outer.y, 1};
  transform().SetLocalScale(m_lastScale);
}

void Follow::CopySize() {
  const Ptr<RectTransform> own = RectOf(*this), other = Cast<RectTransform>(m_target);
  if (!own || !other) return;
  if (!SizeRequireKeepSelfPivot) own->SetPivot(other->pivot());
  const Vector2 size = other->rect().size();
  if (size == m_lastSize) return;
  m_lastSize = size;
  // SizeControl switches an axis on and is no factor: a target 200 wide with a SizeAdd.x of 20
  // gives 220.
  if (SizeControl.x > 0) own->SetSize(0, size.x + SizeAdd.x);
  if (SizeControl.y > 0) own->SetSize(1, size.y + SizeAdd.y);
}

void Follow::SnapToGround() {
  const Vector3 place = m_target->position() + PosOffset;
  const RaycastHit2DWarp hit = BattleUtils::RayCastGround(PvpDefine::GetFp2Safe(place.XY()), {Fp(0), Fp(-1)}, Fp(100),
                                                          ActorDefine::CollisionFilterToLayerMask(CollisionFilter), true);
  // PosOffset.y lifts both the start of the ray and the result. With the target at 5, an offset of
  // 1 and ground at 2, the ray starts at 6 and the object lands at 3 plus the margin; without a
  // hit it stays at 6.
  const float ground =
      hit ? static_cast<float>(hit.point.y) + PosOffset.y + static_cast<float>(ActorDefine::ActorGroudMargin) : place.y;
  transform().SetPosition({place.x, ground, place.z});
}

// ---- In fixed numbers

void Follow::CheckLogic() {
  if (!std::exchange(onlineCheck, true)) needlogicUpdate = !IsLightObj();
}

void Follow::LogicUpdate() {
  if (!needlogicUpdate || !m_target) return;
  // The offset comes from FollowFixed, not from PosOffset, and only x and y are moved. If one of
  // the three components is absent, nothing moves and a warning is logged.
  const Ptr<TransformFixed> own = GetComponent<TransformFixed>(), target = m_target->GetComponent<TransformFixed>();
  const auto offset = GetComponent<FollowFixed>();
  if (!own || !offset || !target) {
    return Moxa::Debug::LogTool::LogWarning("GamePlay", name() + ": 缺少组件", this);
  }
  own->globalPos.x = target->globalPos.x + offset->PosOffset.x;
  own->globalPos.y = target->globalPos.y + offset->PosOffset.y;
}

}  // namespace zarn
