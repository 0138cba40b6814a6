/*
 * Plays a dialogue tree as narration, one at a time. Starting hooks into the tree and its
 * controller; every node that is entered then launches a routine, which speaks a statement for its
 * time or waits for a choice, and moves the tree on, which enters the next node. Finished lines
 * are counted, so that a narration started by name can be resumed by skipping them. StopAside
 * undoes everything and comes before every start.
 */
#include "app/cinema/aside/aside_manager.h"

#include "app/audio/sonavox_audio_manager.h"
#include "app/cinema/aside/aside_window.h"
#include "app/ui/binding/optional_parts.h"
#include "app/ui/window/ui_manager.h"
#include "engine/core/frame_time.h"
#include "engine/core/wait.h"
#include "framework/locale/localization_manager.h"

namespace zarn {

using Localization::LocalizationManager;
using Moxa::Sonavox::SonavoxAudioManager;
using Moxa::UI::UIManager;
using namespace ZarnDialogue;

void AsideData::SetData(int32_t count, const std::string& name, int32_t textHeight) {
  CachedCount = count;
  CachedName = name;
  AsideTextBlockPosY = textHeight;
}

void AsideManager::InitSingleton() {
  SingletonBehaviour::InitSingleton();
  isPlaying = false;
  _curData = MakeRef<AsideData>();
  _cachedData = MakeRef<AsideData>();
  LocalizationManager::LanguageChanged.Add({this, &AsideManager::OnLanguageChanged});
}

void AsideManager::UninitSingleton() {
  SingletonBehaviour::UninitSingleton();
  LocalizationManager::LanguageChanged.Remove({this, &AsideManager::OnLanguageChanged});
  StopAside();
}

bool AsideManager::StartAside(const std::string& name, int32_t TextPositionY) {
  StopAside();
  // Loaded only after StopAside, which releases this same controller and would otherwise act on
  // the new graph.
  if (!mainDialogController || !mainDialogController->LoadGraph(_refPath + name)) return false;
  // From here both fields point to one object, so the count that Say raises through _curData is
  // what RecoverAside finds in _cachedData.
  _cachedData = _curData;
  _curData->SetData(0, name, TextPositionY);
  _isRecovering = false;
  return Begin(mainDialogController, TextPositionY);
}

bool AsideManager::StartAside(Ptr<Controller> controller) {
  StopAside();
  return controller && controller->GetGraph() && Begin(controller, -1);
}

bool AsideManager::RecoverAside() {
  // Without a named narration to return to, this leaves whatever is playing alone.
  if (_cachedData->CachedName.empty()) return false;
  StopAside();
  if (!mainDialogController || !mainDialogController->LoadGraph(_refPath + _cachedData->CachedName)) return false;
  // Set before Begin, because the first nodes may be entered inside it and SkipHeard has to know
  // by then.
  _isRecovering = true;
  const std::string name = _cachedData->CachedName;
  const int32_t height = _cachedData->AsideTextBlockPosY;
  Begin(mainDialogController, height);
  _curData->SetData(0, name, height);
  return true;
}

// The controller must have its graph already. Both handlers are added before StartDialogue, or the
// first node would be missed.
bool AsideManager::Begin(Ptr<Controller> controller, int32_t textHeight) {
  _curDialogController = controller;
  _curDialogTree = controller->GetGraph();
  _curDialogTree->OnEnterNewNode.Add({this, &AsideManager::OnEnterNewNode});
  controller->OnFinish.Add({this, &AsideManager::OnFinish});
  OpenWindow(textHeight);
  isPlaying = true;  // a dialogue may be over before this returns
  controller->StartDialogue();
  return true;
}

// Harmless when nothing plays. The pause is lifted first, while the sound and the window are still
// known. Fields are emptied before what they held is stopped, and OnFinish is removed before
// StopDialogue, so stopping can't lead back into here.
void AsideManager::StopAside() {
  PauseAside(false);
  for (Ref<RunningRoutine>* step : {&_statementCoroutine, &_choiceCoroutine}) {
    if (const Ref<RunningRoutine> stopped = std::exchange(*step, nullptr)) StopCoroutine(stopped);
  }
  CloseWindow();
  if (const auto tree = std::exchange(_curDialogTree, nullptr))
    tree->OnEnterNewNode.Remove({this, &AsideManager::OnEnterNewNode});
  if (const auto controller = std::exchange(_curDialogController, nullptr)) {
    controller->OnFinish.Remove({this, &AsideManager::OnFinish});
    controller->StopDialogue();
    if (controller == mainDialogController) controller->Release();  // an element of the map keeps its dialogue
  }
  StopVoice();
  isPlaying = false;
}

void AsideManager::PauseAside(bool isPaused) {
  // A pause needs something playing, but lifting one is accepted at any time, as StopAside relies
  // on.
  if (isPaused == _isPaused || (isPaused && !isPlaying)) return;
  _isPaused = isPaused;
  if (_sound != 0 && asideSoundPlayer) asideSoundPlayer->PauseSound(isPaused, _sound);
  // During a choice the text box is left as it is.
  if (_asideWind && !_asideWind->Choosing) Parts::Show(_asideWind->textBox, !isPaused);
}

void AsideManager::StopVoice() {
  const PlaybackId voice = std::exchange(_sound, 0);
  if (voice != 0 && asideSoundPlayer) asideSoundPlayer->StopSound(voice);
}

// Without a window the narration still runs, by sound and time alone. The text box stays hidden
// until the first line is shown.
void AsideManager::OpenWindow(int32_t textHeight) {
  const auto windows = UIManager::Instance();
  if (!windows) return;
  _asideWind = windows->FindWindow<AsideWindow>();
  if (!_asideWind) _asideWind = windows->AcquireWindow<AsideWindow>();
  if (!_asideWind) return;
  if (textHeight != -1) _asideWind->SetTextPosY(textHeight);
  _asideWind->StopText();
}

void AsideManager::CloseWindow() {
  const auto windows = UIManager::Instance();
  const bool isOpen = windows && windows->gameObject().activeInHierarchy();  // otherwise it is being destroyed with them
  if (isOpen && windows->FindWindow<AsideWindow>()) windows->RecycleWindow<AsideWindow>();
  _asideWind = nullptr;
}

// ---- Its steps

void AsideManager::OnFinish(bool success) {
  if (success) StopAside();
  else isPlaying = false;
}

void AsideManager::OnEnterNewNode() {
  if (!_curDialogTree) return;
  if (const auto statement = Cast<ZarnStatementNode>(_curDialogTree->m_curNode)) {
    // Say itself gets here through GoNext, so the former routine may be the one that is making
    // this call.
    if (const Ref<RunningRoutine> former = std::exchange(_statementCoroutine, nullptr)) StopCoroutine(former);
    // After a skip, _statementCoroutine must not be touched: the nested call for the next node may
    // already have put its own routine there.
    if (!SkipHeard(*statement)) _statementCoroutine = StartCoroutine(Say(Ref<ZarnStatementNode>(statement)));
  } else if (const auto choice = Cast<ZarnChoiceListNode>(_curDialogTree->m_curNode)) {
    if (const Ref<RunningRoutine> former = std::exchange(_choiceCoroutine, nullptr)) StopCoroutine(former);
    _choiceCoroutine = StartCoroutine(Ask(Ref<ZarnChoiceListNode>(choice)));
  }
}

// The next node is entered inside the call, and may be skipped there too.
bool AsideManager::SkipHeard(ZarnStatementNode& node) {
  if (_isRecovering && _cachedData->CachedCount > 0) {
    // Counted down before GoNext, which comes back here for the next statement. With 2 heard, two
    // statements pass silently; the third finds 0, ends the recovery and is spoken.
    --_cachedData->CachedCount;
    node.GoNext();
    return true;
  }
  _isRecovering = false;
  return false;
}

std::string AsideManager::TextOf(const std::string& key) const {
  const auto texts = LocalizationManager::Instance();
  return _curDialogTree->TranslateText(texts ? texts->GetString(key) : key);
}

void AsideManager::ShowLine(const ZarnStatementNode& node) {
  if (!_asideWind) return;
  _asideWind->StartText(TextOf(Util::GetStateNodeTag(_curDialogTree->name(), node.Uid)));
  // The new text is set but kept hidden, so a change of language during a pause doesn't reveal the
  // line; lifting the pause shows it.
  if (_isPaused) _asideWind->StopText();
}

// Only a statement is shown anew; choices on display keep their texts.
void AsideManager::OnLanguageChanged() {
  const auto line = isPlaying && _curDialogTree ? Cast<ZarnStatementNode>(_curDialogTree->m_curNode) : nullptr;
  if (line) ShowLine(*line);
}

Routine AsideManager::Say(Ref<ZarnStatementNode> node) {
  ShowLine(*node);
  const std::string key = Util::GetStateNodeTag(_curDialogTree->name(), node->Uid);
  float duration = 0;
  if (const auto audio = SonavoxAudioManager::Instance()) {
    duration = audio->GetCueDuration(key);
    if (duration > 0 && asideSoundPlayer) _sound = asideSoundPlayer->PlaySound2D(key);
    audio->PlaySoundUI("ZarnDialogue_SELKA_vo_sfx");
  }
  // A line without a recorded length stays for 5 seconds.
  if (duration <= 0) duration = 5;
  // The timer stands still during a pause. The line ends once the timer has passed the duration: 5
  // seconds at 0.5 a frame take 11 waits, as 5.0 still counts.
  for (float timer = 0; duration >= timer; timer += _isPaused ? 0 : FrameTime::deltaTime) co_await WaitNextFrame();
  StopVoice();
  if (_asideWind) _asideWind->StopText();
  // Counted only when the line is over, so one that was interrupted is heard again after recovery.
  if (_curDialogController == mainDialogController) ++_curData->CachedCount;  // only these are recovered
  node->GoNext();  // may start another narration, which begins to count anew
}

Routine AsideManager::Ask(Ref<ZarnChoiceListNode> node) {
  List<AsideChoiceData> choices;
  for (const Ref<ChoiceBase>& choice : node->AvailableChoices) {
    // The index is the position in AvailableChoices, starting at 0, and it comes back as
    // ConfirmIndex for Confirm.
    choices.push_back({choices.Count(), TextOf(Util::GetChoiceNodeTag(_curDialogTree->name(), node->Uid, choice->Uid))});
  }
  if (_asideWind) _asideWind->StartChoice(choices);
  while (_asideWind && _asideWind->Choosing) co_await WaitNextFrame();
  // CloseWindow may have cleared the window during the wait.
  if (!_asideWind) co_return;
  _asideWind->StopChoice();
  // Below 0 nothing was confirmed, for instance when the window has no list to show, and the
  // dialogue isn't moved on.
  if (const int32_t chosen = _asideWind->ConfirmIndex; chosen >= 0) node->Confirm(chosen);
}

}  // namespace zarn
