/*
 * Keeps a facing direction with an up vector perpendicular to it, and uses the two as axes to turn
 * vectors between the actor's own frame and the world's.
 */
#include "app/battle/actor/actor_dir.h"

#include "app/battle/actor/actor_util.h"
#include "fixed/fp_math.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

Fp ActorDir::Dir() const { return MathFp::sign(m_Dir.x); }

bool ActorDir::ChangeDir(Fp value) {
  FSP_TRACK(228, value);
  const Fp before = Dir();
  m_Dir = {MathFp::sign(value), 0};
  m_DirUp = {0, 1};
  return Dir() != before;
}

void ActorDir::ChangeDir2(Fp2 dir) {
  FSP_TRACK(229, dir);
  m_Dir = MathFp::normalizesafe(dir);
  // Takes the perpendicular that does not point down: (0.6, 0.8) gives (-0.8, 0.6), and its mirror
  // image (-0.6, 0.8) gives (0.8, 0.6).
  m_DirUp = m_Dir.x > Fp::Zero ? Fp2(-m_Dir.y, m_Dir.x) : Fp2(m_Dir.y, -m_Dir.x);
}

Fp2 ActorDir::TransformDirToGlobal(Fp2 localDir, ActorGetDirectionType) const {
  return {localDir.x * m_Dir.x + localDir.y * m_DirUp.x, localDir.x * m_Dir.y + localDir.y * m_DirUp.y};
}

Fp2 ActorDir::TransformDirToLocal(Fp2 gDir, ActorGetDirectionType dirType) const {
  FSP_TRACK(230, gDir, static_cast<int32_t>(dirType));
  return {gDir.x * m_Dir.x + gDir.y * m_Dir.y, gDir.x * m_DirUp.x + gDir.y * m_DirUp.y};
}

Fp ActorDir::GetRotateDegree() const { return ActorUtil::DeltaPos2Angle(m_Dir.x, m_Dir.y); }

}  // namespace zarn
