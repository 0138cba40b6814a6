/*
 * Loads a dialogue by name, runs it as its own graph and reports how it ended. LoadGraph has to
 * succeed first, since RestartDialogue does nothing without a graph. The graph is started with
 * Finish as its callback, which tells the scripts and then the listeners of OnFinish. The helpers
 * of Util find the asset and build the keys under which the texts of nodes, choices and speakers
 * are localized.
 */
#include "app/cutscene/dialogue/dialogue_tree_controller.h"

#include "engine/core/format.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"
#include "framework/locale/localization_manager.h"
#include "host/script/js_manager.h"

namespace zarn::ZarnDialogue {
namespace {

std::string Localized(const std::string& key) {
  const auto texts = Localization::LocalizationManager::Instance();
  // Without a manager the key itself comes back, so a caller gets the raw tag rather than an empty
  // text.
  return texts ? texts->GetString(key) : key;
}

}  // namespace

bool ZarnDialogueTreeController::LoadGraph(const std::string& name) {
  const Ref<ZarnDialogueTree> asset = Util::LoadDialogueAsset(name);
  if (!asset) return false;
  // Only now, after the asset has been found, is the old dialogue stopped: an unknown name leaves
  // it running.
  Stop(false);
  SetGraphAsset(asset);
  return IsValid();
}

void ZarnDialogueTreeController::RestartDialogue() {
  if (!graph) return;
  if (graph->isRunning()) graph->Stop(false);
  if (!graph) return;  // a listener has let go of it
  graph->Start(this, &blackboard, Treelet::UpdateMode::Normal, {this, &ZarnDialogueTreeController::Finish});
}

void ZarnDialogueTreeController::Finish(bool success) {
  // Scripts hear of success only, and before the listeners of OnFinish, who get either result.
  if (const auto scripts = JsManager::Instance(); success && scripts)
    scripts->BroadCSEvent("CsDialog", std::string("DialogEnd"));
  OnFinish.Raise(success);
}

void ZarnDialogueTreeController::StopDialogue() {
  // The check keeps a graph that is not running from being stopped again; Stop below passes its
  // call on in either case.
  if (graph && graph->isRunning()) graph->Stop(true);
}

void ZarnDialogueTreeController::Stop(bool success) {
  if (graph) graph->Stop(success);
}

void ZarnDialogueTreeController::Release() {
  if (graph) graph->Release();
  graph = nullptr;
}

Any ZarnDialogueTreeController::GetBlackboardValue(const std::string& name) const {
  if (!graph) return {};
  return blackboard.Has(name) ? blackboard.Get(name) : graph->blackboard.Get(name);
}

void ZarnDialogueTreeController::SetBlackboardValue(const std::string& name, Any value) {
  // A name that the controller's blackboard lacks is written to that of the dialogue and not added
  // here, which matches the order in which GetBlackboardValue looks.
  if (blackboard.Has(name)) blackboard.Set(name, std::move(value));
  else if (graph) graph->blackboard.Set(name, std::move(value));
}

int32_t ZarnDialogueTreeController::GetCurrentNodePartCount() const {
  const auto choices = graph ? Cast<ZarnChoiceListNode>(graph->m_curNode) : nullptr;
  // A choice list can give 0 here; a node of another kind, or no graph, counts as one part.
  return choices ? choices->AvailableChoices.Count() : 1;
}

// ---- Assets and texts

Ref<ZarnDialogueTree> Util::LoadDialogueAsset(const std::string& name) {
  const auto assets = Moxa::Asset::AssetManagerBase::Instance();
  if (!assets) return nullptr;
  if (const auto found = assets->LoadAsset<ZarnDialogueTree>("Plot/DialogueTree/" + name, nullptr))
    return Ref<ZarnDialogueTree>(found);
  // The error is logged before the second folder is tried, so a dialogue that exists only there
  // loads but still leaves this message. If both fail, the result is null and LoadGraph returns
  // false.
  Moxa::Debug::LogTool::LogError("GamePlay", "对话资源 [" + name + "] 在路径 [Plot/DialogueTree] 下无法找到");
  return Ref<ZarnDialogueTree>(assets->LoadAsset<ZarnDialogueTree>("Plot/DialogueTreeDev/" + name, nullptr));
}

std::string Util::GetStateNodeTag(const std::string& dialogue, int32_t nodeUid) {
  // Numbers are padded to four digits: node 12 of "Intro" has the tag
  // ZarnDialogue_Intro_N_0012_0001.
  return Format("ZarnDialogue_{0}_N_{1:D4}_0001", dialogue, nodeUid);
}

std::string Util::GetChoiceNodeTag(const std::string& dialogue, int32_t nodeUid, int32_t choiceUid) {
  return Format("ZarnDialogue_{0}_P_{1:D4}_{2:D4}", dialogue, nodeUid, choiceUid);
}

std::string Util::GetStateNodeText(const std::string& dialogue, int32_t nodeUid, const std::string& authored) {
  return IsInGame ? Localized(GetStateNodeTag(dialogue, nodeUid)) : authored;
}

std::string Util::GetChoiceNodeText(const std::string& dialogue, int32_t nodeUid, int32_t choiceUid,
                                    const std::string& authored) {
  return IsInGame ? Localized(GetChoiceNodeTag(dialogue, nodeUid, choiceUid)) : authored;
}

std::string Util::GetStateSpeakerName(const std::string& actor) {
  // A line without an actor gets no name; otherwise the bare prefix would be looked up as a key.
  return actor.empty() ? "" : Localized("ZarnDialogue_Speaker" + actor);
}

std::string Util::TranslateText(const std::string& text, Ptr<ZarnDialogueTree> graph) {
  return graph ? graph->TranslateText(text) : text;
}

}  // namespace zarn::ZarnDialogue
