#include "app/battle/actor/actor_dir.h"

#include "app/battle/not_built.h"

namespace zarn {

Fp ActorDir::Dir() const {
  NOT_BUILT("ActorDir.Dir");
  return {};
}
bool ActorDir::ChangeDir(Fp) { ThrowNotBuilt("ActorDir.ChangeDir"); }
void ActorDir::ChangeDir2(Fp2) { ThrowNotBuilt("ActorDir.ChangeDir2"); }
Fp2 ActorDir::TransformDirToGlobal(Fp2, ActorGetDirectionType) const {
  NOT_BUILT("ActorDir.TransformDirToGlobal");
  return {};
}
Fp2 ActorDir::TransformDirToLocal(Fp2, ActorGetDirectionType) const {
  NOT_BUILT("ActorDir.TransformDirToLocal");
  return {};
}
Fp ActorDir::GetRotateDegree() const {
  NOT_BUILT("ActorDir.GetRotateDegree");
  return {};
}

}  // namespace zarn
