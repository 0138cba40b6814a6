#pragma once

#include <string>

#include "app/cutscene/dialogue/zarn_dialogue_tree.h"
#include "engine/graph/graph_owner.h"

namespace zarn::ZarnDialogue {

// Runs one dialogue at a time, by its name.
class ZarnDialogueTreeController : public Treelet::GraphOwner<ZarnDialogueTree> {
 public:
  Event<bool> OnFinish;  // whether it came to its end

  PROPERTY bool IsValid() const { return static_cast<bool>(graph); }
  bool LoadGraph(const std::string& name);  // false when there is no such dialogue
  Ptr<ZarnDialogueTree> GetGraph() const { return graph; }
  void StartDialogue() { RestartDialogue(); }
  void RestartDialogue();
  void StopDialogue();  // as if it had come to its end
  void Stop(bool success);
  void Release();

  // Those of the controller go before those of the dialogue.
  Any GetBlackboardValue(const std::string& name) const;
  void SetBlackboardValue(const std::string& name, Any value);
  int32_t GetCurrentNodePartCount() const;

 private:
  void Finish(bool success);
};

// Where dialogues and their texts are found.
struct Util {
  static inline bool IsInGame = true;  // otherwise texts are as the authors wrote them

  static Ref<ZarnDialogueTree> LoadDialogueAsset(const std::string& name);
  static std::string GetStateNodeTag(const std::string& dialogue, int32_t nodeUid);
  static std::string GetChoiceNodeTag(const std::string& dialogue, int32_t nodeUid, int32_t choiceUid);
  static std::string GetStateNodeText(const std::string& dialogue, int32_t nodeUid, const std::string& authored);
  static std::string GetChoiceNodeText(const std::string& dialogue, int32_t nodeUid, int32_t choiceUid,
                                       const std::string& authored);
  static std::string GetStateSpeakerName(const std::string& actor);
  static std::string TranslateText(const std::string& text, Ptr<ZarnDialogueTree> graph);
};

}  // namespace zarn::ZarnDialogue
