/*
 * Remembers which node a running dialogue has reached and answers questions about it. Declaration
 * stores the node and its kind before it raises OnEnterNewNode, so listeners can call the getters
 * at once; GoNextNode then carries their decision back to that node. The getters cast the current
 * node to the kind they need and fall back when it is another. TranslateText and GetResults do not
 * depend on the current node: they read the blackboard and the whole list of nodes.
 */
#include "app/cutscene/dialogue/zarn_dialogue_tree.h"

#include "engine/core/format.h"

namespace zarn::ZarnDialogue {
namespace {

NodeType TypeOfNode(const Ptr<Treelet::Node>& node) {
  // Empty means that there is no node, Unknow that it is of a kind not tested here. None is not
  // returned, so it remains the mark of a dialogue that has not declared a node yet.
  if (!node) return NodeType::Empty;
  if (Cast<ZarnChoiceListNode>(node)) return NodeType::Choice;
  if (Cast<ZarnStatementNode>(node)) return NodeType::Statement;
  return Cast<ZarnActionNode>(node) ? NodeType::Action : NodeType::Unknow;
}

}  // namespace

void ZarnDialogueTree::Declaration(Ptr<Treelet::Node> node) {
  m_curNode = node;
  CurNodeType = TypeOfNode(node);
  // What follows is known only with a single way out. With two or more it depends on a decision
  // still to come, hence Unknow; without one, or if the only target is not a dialogue node, it is
  // Empty.
  if (!node || node->out.empty()) NextNodeType = NodeType::Empty;
  else NextNodeType = node->out.size() > 1 ? NodeType::Unknow : TypeOfNode(Cast<Treelet::DialogueNode>(node->out[0].target));
  OnEnterNewNode.Raise();
}

void ZarnDialogueTree::GoNextNode(int32_t index) {
  // The index matters to choice lists only. A statement ignores it, and on other kinds the call
  // does nothing.
  if (const auto choices = Cast<ZarnChoiceListNode>(m_curNode)) choices->Confirm(index);
  else if (const auto statement = Cast<ZarnStatementNode>(m_curNode)) statement->GoNext();
}

int32_t ZarnDialogueTree::GetCurNodeUid() const {
  const auto node = Cast<ZarnDTNode>(m_curNode);
  // Action nodes give -1 too, even though they may pass the first cast.
  return node && !Cast<ZarnActionNode>(node) ? node->Uid : -1;
}

std::optional<List<int32_t>> ZarnDialogueTree::GetCurNodeUids() const {
  const auto node = Cast<ZarnChoiceListNode>(m_curNode);
  if (!node) return {};
  List<int32_t> uids;
  // The order is that of AvailableChoices, so a position in this list is also the index that
  // GetCurNodeExternalShow takes. A choice node with nothing available gives an empty list, not
  // none.
  for (const Ref<ChoiceBase>& choice : node->AvailableChoices) uids.push_back(choice->Uid);
  return uids;
}

float ZarnDialogueTree::GetCurNodeInputLockTime() const {
  const auto node = Cast<ZarnChoiceListNode>(m_curNode);
  return node ? node->InputLockTime : 0;
}

float ZarnDialogueTree::GetCurNodeAutoNextTime() const {
  const auto node = Cast<ZarnStatementNode>(m_curNode);
  // A 0 can mean either a node of another kind or a statement whose time is 0; CurNodeType tells
  // them apart.
  return node ? node->ChoiceAppearTime : 0;
}

std::optional<List<ZarnNormalActionInfo>> ZarnDialogueTree::GetCurNodeActions() const {
  const auto node = Cast<ZarnActionNode>(m_curNode);
  return node ? std::optional(node->ListAction) : std::nullopt;
}

std::optional<List<ZarnEndActionInfo>> ZarnDialogueTree::GetCurNodeEndActions() const {
  const auto node = Cast<ZarnActionNode>(m_curNode);
  return node ? std::optional(node->ListEndAction) : std::nullopt;
}

std::optional<List<Ref<ExternalConf>>> ZarnDialogueTree::GetCurNodeExternalShow(int32_t choice) const {
  // For a statement the choice is not looked at. For a choice list it must be from 0 to the count
  // less one, or the result is none.
  if (const auto statement = Cast<ZarnStatementNode>(m_curNode)) return statement->Externals;
  const auto choices = Cast<ZarnChoiceListNode>(m_curNode);
  if (!choices || choice < 0 || choice >= choices->AvailableChoices.Count()) return {};
  return choices->AvailableChoices[choice]->Externals;
}

bool ZarnDialogueTree::IsCurNodeRequireFeedback() const {
  const auto node = Cast<ZarnActionNode>(m_curNode);
  return node && !node->Results.empty();
}

bool ZarnDialogueTree::IsCurNodeKeyPoint() const {
  const auto node = Cast<ZarnChoiceListNode>(m_curNode);
  return node && node->KeyPoints;
}

std::string ZarnDialogueTree::TranslateText(const std::string& text) const {
  std::string result;
  size_t done = 0;
  // With name holding Ann, "Hi {name}, {x" becomes "Hi Ann, {x": the first round copies "Hi " and
  // the value and moves done behind the brace, the second finds no closing brace and leaves the
  // rest as it is. A name that is unknown or holds nothing vanishes together with its braces.
  for (size_t open = text.find('{'); open != std::string::npos; open = text.find('{', done)) {
    const size_t close = text.find('}', open);
    if (close == std::string::npos) break;
    result.append(text, done, open - done);
    if (const Any* value = blackboard.Find(text.substr(open + 1, close - open - 1)); value != nullptr && !value->IsNone()) {
      result += Format("{0}", *value);
    }
    done = close + 1;
  }
  return result.append(text, done);
}

List<std::string> ZarnDialogueTree::GetResults() const {
  // These two are listed even if no choice leads to them. Choices that share a result overwrite
  // each other's text, so the last one shows, and a choice with the result "Any" replaces the text
  // given here.
  OrderedMap<std::string, std::string> results{{"Other", "其他选项"}, {"Any", "任一选项"}};
  for (const Ref<Treelet::Node>& node : nodes) {
    const auto choices = Cast<ZarnChoiceListNode>(node);
    if (!choices) continue;
    for (const Ref<ChoiceBase>& choice : choices->AvailableChoices) {
      if (!choice->DialogResult.empty()) results[choice->DialogResult] = choice->Statement.text;
    }
  }
  List<std::string> lines;
  for (const auto& [key, text] : results) lines.push_back(key + " " + text);
  return lines;
}

}  // namespace zarn::ZarnDialogue
