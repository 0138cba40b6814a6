#pragma once

#include <string>

#include "engine/graph/dialogue_tree.h"

// What the dialogues of stories consist of. Presenting it is left to scripts and narration.
namespace zarn::ZarnDialogue {

class ZarnDialogueTree;

enum class ChoiceType : int32_t { None = 0, Normal = 1, Impatient = 2, Timeout = 3 };
enum class ExternalConfType : int32_t {
  None = 0,
  Action = 1,
  Audio = 2,
  Special = 3,
  Effect = 4,
  StopEffect = 5,
  Bll = 6,
  Bgm = 7,
  StopBgm = 8
};
enum class ExternalTargetType : int32_t { Player = 0, Speaker = 1, PlotDialogueUI = 2, Scene = 3 };

// Something that happens while a line is said.
class ExternalConf : public Object {
 public:
  float StartTime = 0;
  ExternalTargetType Target = ExternalTargetType::Player;
  ExternalConfType Type = ExternalConfType::Action;
  std::string Param;
  UNSAVED bool Played = false;

  std::string EditorGetTargetStr() const { return {}; }
  std::string EditorGetTypeStr() const { return {}; }
};

// Base of the nodes.
class ZarnDTNode : public Treelet::DialogueNode {
 public:
  int32_t Uid = 0;  // names its texts
  PROPERTY Ptr<ZarnDialogueTree> ZarnDlgTree() const;

 protected:
  void Declare();
};

// Somebody says a line.
class ZarnStatementNode : public ZarnDTNode {
 public:
  Treelet::Statement Statement{"This is a dialogue text", {}, {}};
  float ChoiceAppearTime = 0;  // seconds after which it goes on by itself
  List<Ref<ExternalConf>> Externals;

  int MaxOut() const override { return 1; }
  void GoNext() { Continue(0); }

 protected:
  Treelet::Status OnExecute(const Ptr<Object>& agent, Treelet::Blackboard& blackboard) override;
};

class ChoiceBase : public Object {
 public:
  int32_t Uid = 0;
  Treelet::Statement Statement;
  ChoiceType Type = ChoiceType::Normal;
  std::string DialogResult;  // what the dialogue has come to with it
  List<Ref<ExternalConf>> Externals;

  ChoiceBase() = default;
  ChoiceBase(Treelet::Statement statement, int32_t uid) : Uid(uid), Statement(std::move(statement)) {}
};

// The player answers. Each choice has a connection of its own.
class ZarnChoiceListNode : public ZarnDTNode {
 public:
  bool KeyPoints = false;
  List<Ref<ChoiceBase>> AvailableChoices;
  int32_t ChoiceUidCounter = 1;  // for authors
  float InputLockTime = 0;       // seconds before one can choose

  int MaxOut() const override { return AvailableChoices.Count(); }
  void Confirm(int32_t index);

 protected:
  Treelet::Status OnExecute(const Ptr<Object>& agent, Treelet::Blackboard& blackboard) override;
};

struct ZarnNormalActionInfo {
  std::string Tag, Param;
  bool WaitResult = false;  // the node waits for what comes of it
};
struct ZarnEndActionInfo {
  std::string Tag, Param;
  bool ExecuteAfterCameraOut = false;
};

// Scripts do something. The node goes on by itself: after a time, or with the result that they write.
class ZarnActionNode : public ZarnDTNode {
 public:
  static constexpr const char* BBActionResult = "actionResult";

  float WaitTime = 0;
  List<ZarnNormalActionInfo> ListAction;
  List<std::string> Results;  // each has a connection of its own
  List<ZarnEndActionInfo> ListEndAction;

  int MaxOut() const override { return std::max(1, Results.Count()); }

 protected:
  Treelet::Status OnExecute(const Ptr<Object>& agent, Treelet::Blackboard& blackboard) override;
  void OnUpdate() override;

 private:
  Fp m_waitTime;
};

}  // namespace zarn::ZarnDialogue
