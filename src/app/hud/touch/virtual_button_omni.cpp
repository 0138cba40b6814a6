/*
 * Picks the skill and icon of a button from the stick's direction and the hero's posture. Each
 * refresh first turns these into criteria, then looks up the maps from the closest match to the
 * loosest, and the place of the match decides how the stick is used. Skills and icons are looked
 * up separately, so they may match at different places. The maps are filled by the entry methods
 * and emptied by a reset.
 */
#include "app/hud/touch/virtual_button_omni.h"

#include "app/battle/actor/actor_dir.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill_chain.h"
#include "app/battle/player/player_skill_utility.h"
#include "app/hud/touch/button_styles.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

using Direction = ActorVirtualButtonConfig::EInputDirection;
using Posture = ActorVirtualButtonConfig::EActorPosture;

}  // namespace

// The criteria must be fresh before the base class calls the overridden steps, which search with
// them. The unblocked state is found from the same criteria.
void VirtualButtonOmni::RefreshFrame() {
  UpdateCriteria();
  VirtualButtonCommand::RefreshFrame();
  UpdateUnblocked();
}

// Up and down go before the sides.
void VirtualButtonOmni::UpdateCriteria() {
  indexDirection = {};
  if (!player) return;
  criteria.direction = Direction::None;
  if (stickDirection.y != 0) {
    // Any vertical part wins, however small: a stick at (0.9, 0.1) gives Up and the index
    // direction (0, 1).
    indexDirection.y = stickDirection.y > 0 ? 1 : -1;
    criteria.direction = stickDirection.y > 0 ? Direction::Up : Direction::Down;
  } else if (stickDirection.x != 0) {
    indexDirection.x = stickDirection.x > 0 ? 1 : -1;
    const float facing = PvpDefine::GetFloatSafe(player->DirFp());
    // The product is positive when stick and hero point the same way: stick -1 with facing -1
    // gives 1, hence Forward.
    criteria.direction = stickDirection.x * facing > 0 ? Direction::Forward : Direction::Backward;
  }
  criteria.posture = player->ActorPosition->IsOffGround ? Posture::OffGround : Posture::OnGround;
}

VirtualButtonOmni::Candidates VirtualButtonOmni::FindCandidates() const {
  const Posture posture = criteria.posture;
  // With a centred stick the direction is None, so the first two candidates already cover it and
  // the count stops there. With a moved stick, the Omni pairs and then the None pairs follow as
  // fallbacks.
  return {{criteria,
           {criteria.direction, Posture::Free},
           {Direction::Omni, posture},
           {Direction::Omni, Posture::Free},
           {Direction::None, posture},
           {Direction::None, Posture::Free}},
          stickDirection != Vector2() ? 6 : own};
}

// Gives which of the candidates it was; their number when there is none.
template <class Map> size_t VirtualButtonOmni::Find(const Map& map, typename Map::const_iterator& found) const {
  const Candidates candidates = FindCandidates();
  for (size_t i = 0; i < candidates.count; ++i) {
    found = map.find(candidates.criteria[i]);
    if (found != map.end()) return i;
  }
  found = map.end();
  return candidates.count;
}

void VirtualButtonOmni::UpdateStatus() {
  nextSkillConfig = {};
  if (!player) {
    isReady = true;
    return;
  }
  auto found = skillConfigMap.cend();
  const size_t place = Find(skillConfigMap, found);
  if (found != skillConfigMap.end()) nextSkillConfig = found->second;
  const Ptr<PlayerSkillChain> chain = nextSkillConfig.skillChain;
  // A match at place 4 or 5 is an entry for a centred stick, so the chain is asked without a
  // direction although the stick is moved.
  const Vector2 direction = place < exact ? stickDirection : Vector2();
  const auto required = static_cast<int32_t>(nextSkillConfig.potentialId);
  // Without a chain there is no skill to wait for, and the button counts as ready.
  TakePrediction(chain ? chain->PredictNextSkillByInputDir(direction, required, ignoreSkillOrder()) : nullptr, true);
}

void VirtualButtonOmni::UpdateProgress() {
  progressList.clear();
  if (player && predictSkill) PlayerSkillUtility::GetSkillMpProgress(predictSkill, player, progressList);
  if (player && nextSkillConfig.potentialId != 0)
    PlayerSkillUtility::GetPotentialCD(nextSkillConfig.potentialId, player, progressList);
  VirtualButtonCommand::UpdateProgress();
}

void VirtualButtonOmni::UpdateAppearance() {
  const auto look = player && styleController ? styleController->CurrentStyle() : nullptr;
  if (!look) return;
  auto found = iconMap.cend();
  const size_t place = Find(iconMap, found);
  const bool isStickMoved = stickDirection != Vector2();
  Vector2 arrow;
  // Places 0 and 1 show the side, places 2 and 3 the stick itself. For a stick at (0.6, 0.8) the
  // arrow is (0, 1) at place 0 and (0.6, 0.8) at place 2; at places 4 and 5 it stays zero.
  if (found != iconMap.end() && isStickMoved && place < exact) arrow = place < own ? indexDirection : stickDirection;
  look->SetIcon(found != iconMap.end() ? found->second : defaultSprite);
  look->UpdateIcon(isReady);
  look->UpdateDirection(arrow, isReady);
}

void VirtualButtonOmni::UpdateUnblocked() {
  isUnblocked = false;
  if (!player || unblockedSet.empty()) return;
  const Candidates candidates = FindCandidates();
  // The limit leaves out the None pairs while the stick is moved, so an entry for a centred stick
  // doesn't unblock the button then.
  for (size_t i = 0; i < std::min(candidates.count, exact); ++i)
    isUnblocked |= unblockedSet.contains(candidates.criteria[i]);
}

// The icon is set even for an entry without potentials. Only the first potential is used, and its
// chain is sought with the current player, who therefore has to be set before this call.
void VirtualButtonOmni::AddPotentialEntry(const PotentialEntry& entry) {
  iconMap[entry.criteria] = entry.icon;
  const List<uint32_t> potentials = entry.potentials();
  if (potentials.empty()) return;
  hasPotential = true;
  const auto chain = PlayerSkillUtility::GetSkillChainByPotential(potentials[0], player);
  if (chain) skillConfigMap[entry.criteria] = {chain, potentials[0]};
}

void VirtualButtonOmni::Reset() {
  // Letting go first queues the release of a held button, so its press doesn't stay open.
  Release();
  hasPotential = false;
  iconMap.clear();
  skillConfigMap.clear();
  unblockedSet.clear();
  if (!styleController) return;
  // Every look is reset, not just the current one, so that none shows an old icon when it is
  // chosen later.
  for (const Ptr<VirtualButtonStyleBase>& look : styleController->Styles()) {
    if (!look) continue;
    look->SetIcon(defaultSprite);
    look->UpdateIcon(isReady);
    look->UpdateDirection({}, isReady);
  }
}

}  // namespace zarn
