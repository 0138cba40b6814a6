#pragma once

#include <string>

#include "app/audio/sonavox_audio_assist.h"
#include "app/cutscene/dialogue/dialogue_tree_controller.h"
#include "framework/core/singleton_behaviour.h"

namespace zarn {

class AsideWindow;

// How far a narration has come.
class AsideData : public Object {
 public:
  int32_t CachedCount = 0;  // statements that were heard
  std::string CachedName;
  int32_t AsideTextBlockPosY = -1;  // -1: where the window has it

  void SetData(int32_t count, const std::string& name, int32_t textHeight);
  void Reset() { SetData(0, "", -1); }
};

// A voice tells something while the game goes on: a dialogue whose lines follow each other by themselves.
class AsideManager : public Moxa::Core::SingletonBehaviour<AsideManager> {
 public:
  using Controller = ZarnDialogue::ZarnDialogueTreeController;
  static constexpr const char* _refPath = "Aside/";

  Ptr<Controller> mainDialogController;
  Ptr<Moxa::Sonavox::SonavoxAudioAssist> asideSoundPlayer;
  UNSAVED bool isPlaying = false;

  // False when there is no such narration.
  bool StartAside(const std::string& name, int32_t TextPositionY = -1);
  bool StartAside(Ptr<Controller> controller);  // with the dialogue that it has
  bool RecoverAside();  // the last one that was started by its name, from where it was
  void StopAside();
  void PauseAside(bool isPaused);  // in the middle of a line, which isn't seen meanwhile

 protected:
  void InitSingleton() override;
  void UninitSingleton() override;

 private:
  bool Begin(Ptr<Controller> controller, int32_t textHeight);
  void OpenWindow(int32_t textHeight);
  void CloseWindow();
  void OnEnterNewNode();
  void OnFinish(bool success);
  bool SkipHeard(ZarnDialogue::ZarnStatementNode& node);
  Routine Say(Ref<ZarnDialogue::ZarnStatementNode> node);
  Routine Ask(Ref<ZarnDialogue::ZarnChoiceListNode> node);
  std::string TextOf(const std::string& key) const;
  void ShowLine(const ZarnDialogue::ZarnStatementNode& node);
  void OnLanguageChanged();
  void StopVoice();

  Ptr<ZarnDialogue::ZarnDialogueTree> _curDialogTree;
  Ptr<Controller> _curDialogController;
  Ref<RunningRoutine> _statementCoroutine, _choiceCoroutine;
  PlaybackId _sound = 0;  // 0: none
  Ptr<AsideWindow> _asideWind;
  Ref<AsideData> _curData, _cachedData;
  bool _isRecovering = false;  // it skips what was heard
  bool _isPaused = false;
};

}  // namespace zarn
