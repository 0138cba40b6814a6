#include "app/battle/map/map_element.h"

#include "app/battle/not_built.h"
#include "engine/core/log.h"
#include "math/physics/b2_collider2d.h"
#include "math/physics/transform_fixed.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

const std::string& MapElement::GameObjectName() {
  if (m_GameObjectNameCached.empty()) m_GameObjectNameCached = name();
  return m_GameObjectNameCached;
}

void MapElement::ResizeCollider() {
  if (!m_BoxColliderCached) m_BoxColliderCached = GetComponent<BoxCollider2D>();
  if (m_BoxColliderCached) m_BoxColliderCached->SetSize({m_width, m_height});
}

void MapElement::SetRootPos(Fp2 pos) {
  FSP_TRACK(355, pos);
  m_pvpRootPos = pos;
  m_RectFp = GetGlobalRectFp();
}

Fp2 MapElement::GetGlobalPosFp() const {
  FSP_TRACK(356);
  if (!PvpDefine::IsOnlineMode()) {
    const Vector3 position = transform().position();
    return {Fp(position.x), Fp(position.y)};
  }
  const auto fixed = GetComponent<TransformFixed>();
  if (fixed) return m_pvpRootPos + Fp2(fixed->globalPos.x, fixed->globalPos.y);
  Log(LogLevel::Warning, "GamePlay", "缺少组件 " + name());
  return m_pvpRootPos;
}

RectFp MapElement::GetGlobalRectFp() const {
  FSP_TRACK(357);
  const Fp2 center = GetGlobalPosFp(), size{Fp(m_width), Fp(m_height)};
  return RectFp(center.x - size.x * Fp::Point5, center.y - size.y * Fp::Point5, size.x, size.y);
}

Rect MapElement::GetGlobalRect() const {
  const Vector3 center = transform().position();
  return {center.x - m_width / 2, center.y - m_height / 2, m_width, m_height};
}

void MapElement::SyncPhysicsActive(bool active) {
  FSP_TRACK(358, active);
  if (const auto box = GetComponent<CorvexPhysics::Hybrid::B2BoxCollider2D>()) box->SetEnabled(active);
  LogicActiveState = active;
}

Fp MapElement::PlayAnimation(const std::string&, MapElementAnimationMode, Fp) {
  ThrowNotBuilt("MapElement.PlayAnimation");
}
void MapElement::SetAnimationPause(bool) { ThrowNotBuilt("MapElement.SetAnimationPause"); }
void MapElement::FastForwardAnimationTo(Fp) { ThrowNotBuilt("MapElement.FastForwardAnimationTo"); }
Fp MapElement::EstimateAnimationMoveDistance(const std::string&) {
  NOT_BUILT("MapElement.EstimateAnimationMoveDistance");
  return {};
}

}  // namespace zarn
