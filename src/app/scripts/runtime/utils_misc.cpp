/*
 * Holds small helpers that scripts call on a player or an actor. Some read or extend the chains
 * kept in an actor's ExtParams, others set up input, switch skills or mute skill chains. They hold
 * no state of their own; results land on the player's managers and buffs.
 */
#include <algorithm>

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/core/fp_utility.h"
#include "app/battle/player/player_input.h"
#include "app/battle/player/player_skill_chain.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// The list order matters to the reader of the pair: the given command stands at 0 and Skill
// follows at 0.01.
void AddSpecialKey(PlayerInput& input, InputCmd special, InputCmd first) {
  const auto replacement = MakeRef<PlayerInputSpecialKeyReplace>();
  replacement->SpecialCmd = special;
  replacement->DestCmds = {{first, 0}, {InputCmd::Skill, Fp::Point01}};
  input.SpecialKeyReplaces.push_back(replacement);
}

}  // namespace

// The binary search needs Ids in ascending order, which Fire keeps up.
bool TriggerChain::Has(int32_t id) const { return std::ranges::binary_search(Ids, id); }

// An empty result means the id has already fired on this chain, which lets a caller stop a loop of
// triggers. Otherwise a new chain comes back: {3, 9} with id 5 gives {3, 5, 9}. A null chain
// counts as an empty one.
Ref<TriggerChain> TriggerChain::Fire(const Ptr<TriggerChain>& chain, int32_t id) {
  if (chain && chain->Has(id)) return {};
  const Ref<TriggerChain> longer = MakeRef<TriggerChain>();
  if (chain) longer->Ids = chain->Ids;
  longer->Ids.insert(std::ranges::lower_bound(longer->Ids, id), id);
  return longer;
}

Ptr<TriggerChain> TriggerChain::Of(const Ptr<ActorBase>& actor) {
  return actor && actor->ExtParams ? ObjectIn<TriggerChain>(actor->ExtParams->Get(Key)) : nullptr;
}

Ptr<ShadowChain> ShadowChain::Of(const Ptr<ActorBase>& player) {
  return player && player->ExtParams ? ObjectIn<ShadowChain>(player->ExtParams->Get(Key)) : nullptr;
}

// The actor is centred across the width and sits 2 above the lower y: at (10, 3) the rectangle
// starts at (2, 1) and is 16 by 8.
RectFp ActorFuncUtils::FakeViewportForOnlineMode(Fp2 actorPos) {
  FSP_TRACK(3500, actorPos);
  return {actorPos.x - 8, actorPos.y - 2, 16, 8};
}

void ActorFuncUtils::EnableInputSpecialActionForPlayer(Ptr<PlayerObj> pl) {
  FSP_TRACK(3501);
  const Ptr<PlayerInput> input = pl ? Cast<PlayerInput>(pl->Input) : nullptr;
  if (!input) return;
  // Clearing first keeps repeated calls from piling up replacements.
  input->ClearSpecialKeyReplaces();
  AddSpecialKey(*input, InputCmd::SpecialAction1, InputCmd::Attack);
  AddSpecialKey(*input, InputCmd::SpecialAction2, InputCmd::Dash);
}

void ActorFuncUtils::Tr4303(Ptr<PlayerObj> pl, int32_t perfectCount, Ptr<PlayerTriggerNode>, Ptr<ParamSet> paramSet) {
  FSP_TRACK(3502, perfectCount);
  const Fp strength = paramSet->GetFp("v0");
  // Strength grows with the count: v0 of 0.1 and a count of 3 give 0.3. A count below 1 adds
  // nothing.
  if (perfectCount >= 1) AddBuff(pl, {"43031", 9999, strength * perfectCount});
}

void ActorFuncUtils::ChangeSkill(Ptr<PlayerObj> pl, const std::string& act) {
  FSP_TRACK(3503);
  using Check = ActionSwitchSkillCheck;
  constexpr auto checks = static_cast<int32_t>(Check::GroundState | Check::MP | Check::ActiveState);
  if (pl->ActionCountDown->GetCountDown(act) > Fp::Zero) return;
  // The player turns to the input direction before the switch. The countdown below starts only
  // once the switch has succeeded, so a refused skill costs none.
  pl->ActionMgr->SetActorDirByInputDir(nullptr);
  if (!pl->ActionMgr->ChangeToSkillByActionName(act, static_cast<int32_t>(PlayerSkillGroup::None), checks)) return;
  pl->ActionCountDown->SetCountDownWithLastSkill(act, 0, pl, pl->LastSkill());
}

Fp ActorFuncUtils::JTokenToFp(const Json& jtoken) {
  FSP_TRACK(3504);
  return jtoken.IsNull() ? Fp::Zero : FpUtility::ToFp(jtoken);
}

void ActorFuncUtils::SetMute(Ptr<PlayerObj> pl, int32_t skillchainID, Fp time) {
  FSP_TRACK(3505, skillchainID, time);
  if (const Ptr<PlayerSkillChain> chain = (*pl->SkillMgr)[skillchainID]) chain->SetMute(1, time);
}

void ActorFuncUtils::SetMuteAll(Ptr<PlayerObj> pl, Fp time) {
  FSP_TRACK(3506, time);
  // Group 0 is left out, and groups without a chain are passed over.
  for (int group = 1; group < static_cast<int>(PlayerSkillGroup::Count); ++group) {
    if (const Ptr<PlayerSkillChain> chain = (*pl->SkillMgr)[group]) chain->SetMute(1, time);
  }
}

}  // namespace zarn
