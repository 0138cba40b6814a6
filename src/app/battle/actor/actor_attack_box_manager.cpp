#include "app/battle/actor/actor_attack_box_manager.h"

#include "app/battle/not_built.h"

namespace zarn {

void ActorAttackBoxManager::UpdateHitBoxs(Ptr<GameActionLogic>, Fp) {
  NOT_BUILT("ActorAttackBoxManager.UpdateHitBoxs");
}
void ActorAttackBoxManager::Clear() { NOT_BUILT("ActorAttackBoxManager.Clear"); }
void ActorAttackBoxManager::SetLocalCustomHitBox(int32_t, const std::string&, Fp2, Fp2, Fp, Fp, bool) {
  ThrowNotBuilt("ActorAttackBoxManager.SetLocalCustomHitBox");
}
void ActorAttackBoxManager::SetGlobalCustomHitBox(int32_t, const std::string&, Fp2, Fp2, Fp, Fp, bool) {
  ThrowNotBuilt("ActorAttackBoxManager.SetGlobalCustomHitBox");
}
Ptr<HitBox> ActorAttackBoxManager::SetCustomHitBoxByStartEndPos(int32_t, const std::string&, Fp2, Fp2, Fp, Fp, bool) {
  ThrowNotBuilt("ActorAttackBoxManager.SetCustomHitBoxByStartEndPos");
}

Ptr<ActorIdAttackActionNamesAsset> ActorIdAttackActionNamesAsset::GetAsset() {
  NOT_BUILT("ActorIdAttackActionNamesAsset.GetAsset");
  return {};
}
const List<std::string>* ActorIdAttackActionNamesAsset::GetAttackActionNames(int32_t) const {
  NOT_BUILT("ActorIdAttackActionNamesAsset.GetAttackActionNames");
  return {};
}

}  // namespace zarn
