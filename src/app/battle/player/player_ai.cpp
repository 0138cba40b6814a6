/*
 * Runs an actor's behaviour tree from renting to return. PlayerObj::StartAI picks the tree, Init
 * rents it and StartAI prepares its variables; after that DoUpdate drives it by hand and OnBeHit
 * lets its splitter react to hits. Tasks may change the tree while it runs, so both paths hold on
 * to the tree they began with and note it in m_updatedTree.
 */
#include "app/battle/player/player_ai.h"

#include <algorithm>

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/actor/actor_resource_manager.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/behit_splitter.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_obj.h"
#include "engine/graph/behaviour_tree.h"
#include "framework/debug/log_tool.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

constexpr const char* reactionVariable = "BeHit";  // which reaction runs; tasks set it

}  // namespace

Ptr<PlayerObj> PlayerAIBase::OwnerOf(const Ptr<Object>& agent) {
  const Ptr<PlayerAIBase> runner = Cast<PlayerAIBase>(agent);
  return runner ? runner->Owner() : nullptr;
}

bool PlayerAI_Treelet::Init(Ptr<PlayerObj> owner, const std::string& aiName) {
  // Before the name changes, because the old tree is recycled under its old name.
  ReturnTree();
  m_owner = owner;
  m_aiName = aiName;
  m_behitAndPassiveState = false;
  m_tree = ActorResourceManager::Instance()->RentBevTree(aiName);
  return IsValid();
}

void PlayerAI_Treelet::StartAI(Ptr<ParamSet> param) {
  if (!m_tree) return;
  Started = true;
  m_behitAndPassiveState = false;
  m_passiveBehitSplitter = nullptr;
  m_behitNode.clear();
  Treelet::Blackboard& variables = m_tree->blackboard;
  // Clears any reaction left in the tree's variables. The parameters come afterwards, so they may
  // overwrite this.
  variables.Set(reactionVariable, "");
  for (size_t i = 0; param && i < param->ParamList.size(); ++i) {
    const auto& [key, value] = param->ParamList[i];
    // Doubles are turned into fixed point; other kinds go in as they are.
    variables.Set(key, value.GetKind() == Any::Kind::Double ? Any(value.ToFp()) : value);
  }
  m_tree->updateInterval = m_updateInterval;
  for (const Ref<Treelet::Node>& node : m_tree->nodes) {
    // All nodes with this tag are kept, to see later whether a reaction is running, but only the
    // first splitter receives hits.
    if (node->tag == reactionVariable) m_behitNode.push_back(node);
    if (!m_passiveBehitSplitter) m_passiveBehitSplitter = Cast<BehitSplitter>(node);
  }
  m_tree->Start(this, {}, Treelet::UpdateMode::Manual);
}

void PlayerAI_Treelet::StopAI() {
  Started = false;
  if (m_tree) m_tree->Stop(false);
}

// One that a task of its own gives up is in the middle of its update: nobody else may have it.
void PlayerAI_Treelet::ReturnTree() {
  // m_tree is emptied before Stop, so whatever Stop sets off can't return the same tree twice.
  const Ref<Treelet::BehaviourTree> tree = std::exchange(m_tree, nullptr);
  m_passiveBehitSplitter = nullptr;
  m_behitNode.clear();
  if (!tree) return;
  tree->Stop(false);
  if (tree != m_updatedTree) ActorResourceManager::Instance()->RecycleBevTree(tree, m_aiName);
}

void PlayerAI_Treelet::Release() {
  ReturnTree();
  Started = false;
  m_aiName.clear();
}

void PlayerAI_Treelet::ForgetLife() {
  Release();
  Pausing = m_EnableWhenBattleHoldLogic = m_behitAndPassiveState = false;
  // A reaction delay from the last life must not hold back the next actor's first reaction.
  m_BehitProcCD = {};
}

void PlayerAI_Treelet::DoUpdate(Fp interval) {
  const bool isHeld = BattleBase::Cur && BattleBase::Cur->HoldLogic != BattleHoldLogicLevel::None;
  if (!Started || Pausing || (isHeld && !m_EnableWhenBattleHoldLogic)) return;
  // Held locally, since a task may replace m_tree during the update.
  const Ref<Treelet::BehaviourTree> tree = m_tree;
  // Runs only while the tree does: pauses and battle holds don't shorten the delay.
  m_BehitProcCD -= interval;
  // The reaction is over once the actor's action is no longer a passive one; the variable is
  // cleared before the tree updates, so its tasks see that at once.
  if (m_behitAndPassiveState && !ActorDefine::IsPassiveState(m_owner->ActionMgr->CurrentActionType())) {
    m_behitAndPassiveState = false;
    tree->blackboard.Set(reactionVariable, "");
  }
  // The previous value is put back afterwards, because a hit may arrive in the middle of an update
  // and nest the two.
  const Ptr<Treelet::BehaviourTree> before = std::exchange(m_updatedTree, tree);
  tree->Update(interval);
  m_updatedTree = before;
}

void PlayerAI_Treelet::OnBeHit(Ptr<ActorHitResult> hitResult) {
  if (!m_tree || !Started || !m_passiveBehitSplitter || hitResult->BeHitType == BattleActorBehitType::NotHit) return;
  const auto isRunning = [](const Ptr<Treelet::Node>& node) { return node && node->status == Treelet::Status::Running; };
  // No new reaction during the delay or while a tagged node runs. After a delay of 0.5, two
  // updates of 0.25 bring it to zero and hits count again.
  if (m_BehitProcCD > Fp::Zero || std::ranges::any_of(m_behitNode, isRunning)) return;
  m_behitAndPassiveState = true;
  const Ref<Treelet::BehaviourTree> tree = m_tree;  // the reaction may change to another one
  const Ref<BehitSplitter> splitter(m_passiveBehitSplitter);
  const Ptr<Treelet::BehaviourTree> before = std::exchange(m_updatedTree, tree);
  try {
    splitter->ExecuteBeHit(*this, tree->blackboard, hitResult);
  } catch (...) {
    // Logged and not passed on, so that m_updatedTree is still restored below.
    splitter->LogError();
  }
  m_updatedTree = before;
}

// ---- What actors offer

void PlayerObj::StartAI(const std::string& aiName, bool checkSurfix, bool isDefaultAI, Ptr<ParamSet> param) {
  FSP_TRACK(398, UniqueId, FSPDebuger::SParam2Long(aiName));
  const Ptr<GameObject> object = gameObject();
  if (!object) return;
  const Ptr<PlayerAI_Treelet> runner = object->GetOrAddComponent<PlayerAI_Treelet>();
  const auto log = [&](const std::string& text) {
    if (Logger) Logger->Log("AI", text);
  };
  // One that was stopped still has its name, and may begin again.
  if (AI && runner->AIName() == aiName) return log("StartAI failed: same name: " + aiName);
  if (runner->IsValid()) {
    runner->StopAI();
    // Otherwise the actor would keep walking in the direction that the old tree set last.
    if (Input) Input->ForceSetMoveDir({});
  }
  std::string name = aiName;
  const bool hasSurfix = checkSurfix && !m_AISurfixByBuff.empty();
  // The name with the suffix is tried first. If no such tree exists, Init is called again with the
  // plain name.
  if (hasSurfix && runner->Init(this, aiName + m_AISurfixByBuff)) name += m_AISurfixByBuff;
  else runner->Init(this, aiName);
  log("StartAI:" + name);
  const bool isWanted = aiName != "0";  // so scripts ask for none
  if (isWanted && !runner->IsValid()) Moxa::Debug::LogTool::LogError("AI", "there is no behaviour tree " + aiName);
  // Has to precede StartAI, which copies the interval into the tree.
  runner->SetUpdateInterval(Fp::Point1);
  runner->StartAI(param);
  AI = runner;
  // Stored without the suffix, so that a later default start adds whichever suffix applies then.
  if (isDefaultAI) m_DefaultAIName = aiName;
}

void PlayerObj::StopAI(bool release) {
  FSP_TRACK(399, UniqueId, release);
  if (Logger) Logger->Log("AI", "StopAI:" + (AI ? AI->AIName() : std::string()));
  if (!AI) return;
  AI->StopAI();
  AI->Pausing = false;  // a buff that ends meanwhile finds nobody to wake
  if (release) AI->Release();
  // The runner component stays on the object. With AI empty, StartAI accepts even the same name
  // again.
  AI = nullptr;
}

void PlayerObj::StartDefaultAI() {
  if (!m_DefaultAIName.empty()) StartAI(m_DefaultAIName, true, false);
}

}  // namespace zarn
