#pragma once

#include <optional>
#include <string>

#include "app/ui/window/ui_window_adaption.h"
#include "engine/core/any.h"
#include "engine/core/cancellation.h"
#include "engine/core/task.h"
#include "framework/core/delegated_behaviour.h"

namespace zarn {
class Animator;
}

namespace zarn::Moxa::UI {

// What a window's template says about it.
struct UIWindowConfig {
  std::string BlameMan;  // who looks after the window
  std::string Comment;
  bool DontDestory = false;  // survives the release of caches
  int32_t SortingOrder = 0;  // 0: in the stack of windows; others lie above it, in this order
  bool FullScreen = false;   // hides the windows below it
  bool AllowActorControl = false;
  float InstructionDockX = 0, InstructionDockY = 0;        // where the bar of instructions stands
  int32_t InstructionOffsetX = 0, InstructionOffsetY = 0;
  bool TouchCompatible = false;
  bool UsePointer = false;  // of input groups that don't say it themselves
  bool Penetrate = false;   // pointers reach what is below
  int32_t StatusBarStyle = 0, StatusBarRightPadding = 0;
  std::string BgmCue, BgmBlock;    // no cue: the music goes on
  bool RevertPreviousBgm = false;  // when the window closes
  std::string OpenSE, CloseSE;
  bool ShowRollingMessage = false, KeepCurrentMessage = false;
  int32_t CurrentMessagePosX = 0, CurrentMessagePosY = 0;
  bool BlockSidePrompt = false;
  bool AllowOverResolution = false;  // needs no black edge
};

// Base of all windows. UIManager sets a window up once, and then shows and closes it as often as it is wanted.
class UIWindowBase : public Core::DelegatedBehaviour {
 public:
  UIWindowConfig m_config;

  PROPERTY std::string BaseName() const { return baseName; }  // which its opener asked for
  void SetBaseName(const std::string& name) { baseName = name; }
  PROPERTY const UIWindowConfig& Config() const { return m_config; }
  PROPERTY const AdaptionEntry& Adaption();
  PROPERTY bool Inited() const { return m_init; }  // shown, and not closed since
  PROPERTY bool Recycling() const { return m_recycling; }  // it is being closed
  void SetRecycling(bool recycling) { m_recycling = recycling; }

  // For the manager
  virtual void OnSetup();
  void Init();
  void Uninit();
  virtual void Focus(bool on);
  virtual void Back() {}  // navigation leaves it
  void OnRecycle(bool isLevelChange);
  void OnAcquire() {}

  // Plays a state of the animator beside it. `onComplete` is called at the state's end in real time, and at once when
  // there is no such state.
  void PlayAnimation(const std::string& name, Delegate<void()> onComplete = nullptr);
  void PlayWindowBgm();
  HIDDEN static void PlaySound(const std::string& cue);  // of the interface; none for an empty one

  // The result reaches those who wait for the window to close.
  void SetResult(const Any& result) { m_result = result; }
  Task<Any> CloseAsync() { return CloseAsync(CancellationToken()); }
  HIDDEN Task<Any> CloseAsync(CancellationToken token);

  HIDDEN void OnDestroy() override;

 protected:
  virtual void OnInit() {}
  virtual void OnUninit() {}
  bool NeedUpdate() const { return m_init; }

  CancellationToken m_token;  // of the last who waits
  Any m_result;

 private:
  std::string baseName;
  bool m_init = false, m_recycling = false;
  bool isClosed = false;  // since it was opened last
  std::optional<AdaptionEntry> m_adaption;
  Ptr<Animator> m_animator;
  std::optional<TaskSource<Any>> m_tcs;
};

}  // namespace zarn::Moxa::UI
