#pragma once

#include <optional>

#include "app/cutscene/dialogue/dialogue_nodes.h"
#include "engine/core/event.h"

namespace zarn::ZarnDialogue {

enum class NodeType : int32_t { None = 0, Statement = 1, Choice = 2, Action = 3, Empty = 4, Unknow = 5 };

// A dialogue of the story. Whoever presents it listens to each new node, asks what it says, and leads on.
class ZarnDialogueTree : public Treelet::DialogueTree {
 public:
  static constexpr float StatementTalkAudioDelay = 0.1f;

  int32_t NodeUidCounter = 1;  // for authors
  UNSAVED Ptr<Treelet::Node> m_curNode;
  UNSAVED NodeType CurNodeType = NodeType::None;
  UNSAVED NodeType NextNodeType = NodeType::None;  // Unknow when there are several
  Event<> OnEnterNewNode;

  void Declaration(Ptr<Treelet::Node> node);
  void GoNextNode(int32_t index = 0);

  // Of the current node; -1, 0 or none where its kind has no such thing.
  int32_t GetCurNodeUid() const;
  std::optional<List<int32_t>> GetCurNodeUids() const;  // of its choices
  float GetCurNodeInputLockTime() const;
  float GetCurNodeAutoNextTime() const;
  std::optional<List<ZarnNormalActionInfo>> GetCurNodeActions() const;
  std::optional<List<ZarnEndActionInfo>> GetCurNodeEndActions() const;
  std::optional<List<Ref<ExternalConf>>> GetCurNodeExternalShow(int32_t choice) const;
  bool IsCurNodeRequireFeedback() const;
  bool IsCurNodeKeyPoint() const;

  std::string TranslateText(const std::string& text) const;  // "{name}" becomes what the blackboard holds
  List<std::string> GetResults() const;  // "key text" of all that the dialogue can come to
  void Release() { OnEnterNewNode.Clear(); }
};

}  // namespace zarn::ZarnDialogue
