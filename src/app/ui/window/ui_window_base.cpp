/*
 * Carries a window through setup, repeated opening and closing, and destruction, and hands its
 * result to those who await the closing. OnSetup() comes first, as it finds the animator and adds
 * what catches input. Each Init() that takes effect creates a new task source, which CloseAsync()
 * hands out and Uninit() or OnDestroy() completes.
 */
#include "app/ui/window/ui_window_base.h"

#include "app/audio/sonavox_audio_manager.h"
#include "app/ui/events/event_handler.h"
#include "app/ui/groups/input_group.h"
#include "app/ui/window/ui_manager.h"
#include "engine/anim/clip/animator.h"
#include "engine/core/frame_rate.h"
#include "engine/core/main_loop.h"
#include "engine/core/wait.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/toggle.h"
#include "engine/ui/graphics/image.h"
#include "framework/debug/log_tool.h"

namespace zarn::Moxa::UI {

using Sonavox::SonavoxAudioManager;

namespace {

// Those who wait go on in the next frame: now the window still stands on top, half closed.
void Deliver(const TaskSource<Any>& waiting, const Any& result) {
  // Captured by value, because Uninit() empties m_result right after this call and the window may
  // be gone when the post runs. A source can be delivered to twice, by Uninit() and then by
  // OnDestroy(), hence the Try.
  MainLoop::Post([waiting, result] { waiting.TrySetResult(result); });
}

Routine CallAfter(float seconds, Delegate<void()> callback) {
  co_await WaitRealSeconds(seconds);
  callback();
}

}  // namespace

const AdaptionEntry& UIWindowBase::Adaption() {
  if (!m_adaption) {
    const auto manager = UIManager::Instance();
    // Looked up once by the object's name at the first call; a later change of name has no effect
    // on it.
    m_adaption =
        manager && manager->WindowAdaption() ? manager->WindowAdaption()->GetWindowAdaption(name()) : AdaptionEntry();
  }
  return *m_adaption;
}

void UIWindowBase::OnSetup() {
  m_animator = GetComponent<Animator>();
  // The animator is fetched before this return, because windows that let pointers through play
  // animations too.
  if (m_config.Penetrate) return;
  if (!GetComponent<EventHandler>()) gameObject().AddComponent<EventHandler>();
  if (!GetComponent<Image>()) gameObject().AddComponent<Image>()->SetColor(Color::Clear());  // only there to be hit
  if (!GetComponent<InputGroup>()) gameObject().AddComponent<InputGroup>();
}

void UIWindowBase::Init() {
  if (m_init) return;
  // Made before OnInit(), so that a window which closes itself in there already has a source to
  // complete.
  m_tcs.emplace();
  isClosed = false;
  OnInit();
  m_init = !isClosed;  // it may have closed itself
}

void UIWindowBase::Uninit() {
  // Runs before the delivery, so OnUninit() can still set the result.
  Guarded([this] { OnUninit(); });
  if (m_tcs) Deliver(*m_tcs, m_result);
  m_result = {};
  Debug::LogTool::Assert(m_init, name() + ".Uninit() called before Init() finished. ");
  m_init = false;
  isClosed = true;
}

void UIWindowBase::Focus(bool on) {
  if (on) PlayWindowBgm();
}

void UIWindowBase::OnRecycle(bool isLevelChange) {
  const auto audio = SonavoxAudioManager::Instance();
  if (audio && !isLevelChange && m_config.RevertPreviousBgm) audio->RevertBgm();
}

void UIWindowBase::PlayAnimation(const std::string& state, Delegate<void()> onComplete) {
  if (!m_animator || !m_animator->HasState(state)) return onComplete();
  FrameRate::Stir();
  m_animator->Play(state);
  // Advancing by no time comes before the length is read, so that it belongs to the state just
  // started.
  m_animator->Advance(0);
  StartCoroutine(CallAfter(m_animator->stateLength(), std::move(onComplete)));
}

void UIWindowBase::PlayWindowBgm() {
  const auto audio = SonavoxAudioManager::Instance();
  if (audio && !m_config.BgmCue.empty()) audio->PlaySoundBgm(m_config.BgmCue, m_config.BgmBlock);
}

void UIWindowBase::PlaySound(const std::string& cue) {
  const auto audio = SonavoxAudioManager::Instance();
  if (audio && !cue.empty()) audio->PlaySoundUI(cue);
}

Task<Any> UIWindowBase::CloseAsync(CancellationToken token) {
  m_token = token;
  // A window that was never opened gives a finished task with an empty result, so its caller
  // doesn't wait forever.
  return m_tcs ? m_tcs->GetTask() : FinishedTask(Any());
}

void UIWindowBase::OnDestroy() {
  // Those who wait also go on when the window is destroyed without Uninit(), for instance along
  // with its scene.
  if (m_tcs) Deliver(*m_tcs, m_result);
  DelegatedBehaviour::OnDestroy();
  for (const auto& button : GetComponentsInChildren<Button>(true)) button->onClick.Clear();
  for (const auto& toggle : GetComponentsInChildren<Toggle>(true)) toggle->onValueChanged.Clear();
  for (const auto& handler : GetComponentsInChildren<EventHandler>(true)) handler->Callback = nullptr;
}

}  // namespace zarn::Moxa::UI
