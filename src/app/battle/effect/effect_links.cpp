/*
 * Draws effects that reach between two actors. One of the two SetLink calls must set up a link,
 * and it also chooses how LateUpdate shows it: by turning and stretching the whole effect, or by
 * giving its lines two points. Disabling a link drops both actors, so it has to be set up again
 * before its next use. The double chain works apart from this and places two child lines in each
 * Update, with hand offsets read from action curves.
 */
#include "app/battle/effect/effect_links.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_util.h"
#include "app/render/line/line_renderer2d_ex.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

// The offset is in the actor's own terms and is turned into global ones before it is added to the
// bind point.
Vector2 PointOn(ActorBase& actor, ActorBindPos bind, Fp2 offset) {
  return PvpDefine::GetVec2Safe(actor.GetGlobalPosByBindPosType(bind) + actor.TransformDirToGlobal(offset));
}

// 0 without such a curve.
Fp CurveValue(ActorBase& actor, const std::string& key) {
  // An empty key skips the lookup altogether.
  return key.empty() ? Fp() : actor.ActionMgr->GetCurveValue(key, Fp::Zero);
}

}  // namespace

void VFXActorLink::SetEnds(Ptr<ActorBase> start, ActorBindPos bindStart, Vector3 startOffset, Ptr<ActorBase> end,
                           ActorBindPos bindEnd) {
  m_Start = start;
  m_BindStart = bindStart;
  m_StartOffset = startOffset;
  m_End = end;
  m_BindEnd = bindEnd;
}

void VFXActorLink::SetLink_RotateAndScale(Ptr<ActorBase> start, ActorBindPos bindStart, Vector3 startOffset,
                                          Ptr<ActorBase> end, ActorBindPos bindEnd, Vector3 endOffset, float refLength,
                                          bool ignoreDir) {
  LinkStyle = ELinkStyle::RotateAndScale;
  SetEnds(start, bindStart, startOffset, end, bindEnd);
  m_EndOffset = PvpDefine::GetFp2Safe(endOffset.XY());
  m_refLength = refLength;
  m_ignoreDir = ignoreDir;
}

void VFXActorLink::SetLink_LineRenderer(Ptr<ActorBase> start, ActorBindPos bindStart, Vector3 startOffset,
                                        Ptr<ActorBase> end, ActorBindPos bindEnd, Fp2 endOffset, bool endOffsetIsGlobal) {
  LinkStyle = ELinkStyle::LineRenderer;
  SetEnds(start, bindStart, startOffset, end, bindEnd);
  m_EndOffset = endOffset;
  m_ignoreTargetAndUseEndOffsetAsGlobalPos = endOffsetIsGlobal;
  // OnDisable empties this list, so each set-up gathers the lines again and clears the points of
  // an earlier use.
  m_Line2DList = GetComponentsInChildren<LineRenderer2DEx>();
  for (const Ptr<LineRenderer2DEx>& line : m_Line2DList) line->Positions.clear();
}

void VFXActorLink::LateUpdate() {
  if (LinkStyle == ELinkStyle::RotateAndScale) Stretch();
  else DrawLines();
}

void VFXActorLink::OnDisable() {
  // Without a start both ways of drawing return at once, and the link no longer holds on to its
  // actors.
  m_Start = m_End = nullptr;
  m_Line2DList.clear();
  gameObject().SetActive(false);
}

Vector2 VFXActorLink::StartPoint() const {
  return PointOn(*m_Start, m_BindStart, PvpDefine::GetFp2Safe(m_StartOffset.XY()));
}

void VFXActorLink::Stretch() {
  if (!m_Start || !m_End) return;
  const Vector2 from = StartPoint();
  Vector2 way = PointOn(*m_End, m_BindEnd, m_EndOffset) - from;
  // Measures the angle along the actor's facing: with Dir -1, a way of (-3, 4) becomes (3, 4). Its
  // length doesn't change.
  if (!m_ignoreDir) way.x *= m_Start->Dir();
  const float unscaled = m_refLength * PvpDefine::GetFloatSafe(m_Start->m_currentScale);
  transform().SetPosition({from.x, from.y, 0});
  transform().SetLocalEulerAngles({0, 0, ActorUtil::DeltaPos2Angle(way.x, way.y)});
  // With m_refLength 2 and m_currentScale 1.5 the unscaled length is 3, so a way of 6 stretches x
  // to 2. At 0 the last scale stays, as there is nothing to divide by.
  if (unscaled != 0) transform().SetLocalScale({way.Magnitude() / unscaled, 1, 1});
}

void VFXActorLink::DrawLines() {
  // A global end point needs no second actor, so m_End may then be null.
  const bool hasEnd = m_End || m_ignoreTargetAndUseEndOffsetAsGlobalPos;
  if (!m_Start || !hasEnd || m_Line2DList.empty()) return;
  const Vector2 from = StartPoint();
  transform().SetPosition({from.x, from.y, 0});
  transform().SetLocalEulerAngles({});
  Vector2 to = PvpDefine::GetVec2Safe(m_EndOffset);
  if (!m_ignoreTargetAndUseEndOffsetAsGlobalPos) {
    // Read again in every frame, so the end moves along with the curves of the end actor.
    const Fp2 moved{CurveValue(*m_End, TargBindOffsetXKey), CurveValue(*m_End, TargBindOffsetYKey)};
    to = PointOn(*m_End, m_BindEnd, m_EndOffset + moved);
  }
  for (const Ptr<LineRenderer2DEx>& line : m_Line2DList) {
    if (!line) continue;
    // Points are in the line's own space. The first is its origin, and the second is converted as
    // a vector, so that only the line's rotation and scale count and not its position.
    line->Positions = {{}, line->transform().InverseTransformVector(to - from).XY()};
    line->UpdateMesh();
  }
}

void VFXSpecialHzDoubleChain::Awake() {
  // Bind skips a line whose child isn't found.
  m_LineA = transform().Find("LineA");
  m_LineB = transform().Find("LineB");
}

void VFXSpecialHzDoubleChain::Update() {
  if (!ActorBinder || !ActorRef) return;
  const float side = ActorRef->Dir();
  // The sign follows the holder's direction: a box 2 wide, BinderOffset 1 and Dir -1 give -1, so
  // the two chain ends swap sides.
  const float half = PvpDefine::GetFloatSafe(ActorBinder->DefaultBehitBoxSize.x) * side * BinderOffset * 0.5f;
  const Vector2 middle = PvpDefine::GetVec2Safe(ActorRef->GetGlobalPosByBindPosType(ActorBindPos::BehitBoxCenter));
  const Vector2 place = transform().position().XY();
  const auto hand = [&](const std::string& x, const std::string& y, float direction) {
    const Vector2 offset = PvpDefine::GetVec2Safe({CurveValue(*ActorRef, x), CurveValue(*ActorRef, y)});
    // The second hand gets the opposite direction, so equal x offsets of 1 put the hands on either
    // side of the middle.
    return middle + Vector2{offset.x * direction, offset.y};
  };
  Bind(m_LineA, hand(BindOffsetX1, BindOffsetY1, side), place + Vector2{half, 0});
  Bind(m_LineB, hand(BindOffsetX2, BindOffsetY2, -side), place - Vector2{half, 0});
}

void VFXSpecialHzDoubleChain::Bind(const Ptr<Transform>& line, Vector2 from, Vector2 to) {
  if (!line) return;
  // The line's length at scale 1, so a way of 10 gives a scale of 2. Both points are converted to
  // this object's space first, since the line's position, angle and scale are set as local values.
  constexpr float drawnLength = 5;
  const Vector2 start = transform().InverseTransformPoint(from).XY();
  const Vector2 way = transform().InverseTransformPoint(to).XY() - start;
  line->SetLocalPosition(start);
  line->SetLocalEulerAngles({0, 0, ActorUtil::DeltaPos2Angle(way.x, way.y)});
  line->SetLocalScale({way.Magnitude() / drawnLength, 1, 1});
}

}  // namespace zarn
