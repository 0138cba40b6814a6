/*
 * Independent components: one reorders children from presets, one ties a cue's playback to a
 * slider, one keeps an element over a world object and one publishes player options through data
 * binding. The progress bar is driven by its Update, which moves the slider by stick, waits to
 * apply a seek, or brings pause state and slider in line with the engine. There _playback is 0
 * while nothing plays, and _seekDelay is above 0 while a seek waits.
 */
#include "app/ui/widgets/shell_helpers.h"

#include <algorithm>
#include <cmath>

#include "app/audio/sonavox_audio_assist.h"
#include "app/audio/sonavox_audio_manager.h"
#include "app/ui/binding/ui_utility.h"
#include "app/ui/groups/input_action.h"
#include "app/ui/window/ui_manager.h"
#include "engine/core/frame_time.h"
#include "engine/core/number.h"
#include "engine/ui/controls/slider.h"
#include "framework/data/data_binding.h"

namespace zarn {

void AnimateChildTransformSiblings::Update() {
  // The last key starts at -1, so key 0 is applied in the first frame. Changing a preset under the
  // same key isn't noticed; ApplyCurrentOrder must then be called.
  if (m_orderKey == m_lastOrderKey) return;
  ApplyCurrentOrder();
  m_lastOrderKey = m_orderKey;
}

void AnimateChildTransformSiblings::ApplyCurrentOrder() {
  if (m_orderKey >= 0 && m_orderKey < orderPresets.Count()) ProcessOrderChange(orderPresets[m_orderKey]);
}

void AnimateChildTransformSiblings::ProcessOrderChange(const OrderPreset& preset) {
  for (const std::string& name : preset.childNames) {
    // Each named child goes to the end in turn, so A B C D with the names B, A becomes C D B A.
    // Names without a child are skipped.
    if (const Ptr<Transform> child = transform().Find(name)) child->SetAsLastSibling();
  }
}

// ---- Cues

void AudioProgressBar::Awake() {
  _progress = GetComponent<Slider>();
  ShowTag();
  if (SeekAxis) BindSeekAxis(SeekAxis);
}

void AudioProgressBar::OnDestroy() {
  if (SeekAxis) SeekAxis->OnChange.Remove({this, &AudioProgressBar::OnSeek});
}

void AudioProgressBar::ShowTag() const {
  if (ToggleBtn) ToggleBtn->SetInputTag(IsPaused ? PlayTag : PauseTag);
}

void AudioProgressBar::BindSeekAxis(Ptr<AxisAction> axis) {
  if (axis) axis->OnChange.Add({this, &AudioProgressBar::OnSeek});
}

void AudioProgressBar::Play(const std::string& cue) {
  if (cue.empty()) return Stop();
  const auto audio = Moxa::Sonavox::SonavoxAudioManager::Instance();
  if (!audio) return;
  // Converted to milliseconds and kept at 1 or more, because UpdateSlider divides by it. The name
  // only yields the length; Goto plays CombinedId.
  _totoalTime = std::max(1.0, static_cast<double>(audio->GetCueDuration(cue)) * 1000);
  Goto(0);
}

void AudioProgressBar::TsPlay(int32_t cueId) {
  if (const auto audio = Moxa::Sonavox::SonavoxAudioManager::Instance()) Play(audio->GetCue(cueId));
}

void AudioProgressBar::Stop() {
  if (const auto engine = AudioEngine::Instance(); engine && _playback != 0) engine->Stop(_playback);
  _playback = 0;
  _seekDelay = -1;
}

bool AudioProgressBar::HasEnded() const {
  const auto engine = AudioEngine::Instance();
  return !engine || engine->StatusOf(_playback) == PlaybackStatus::Removed;
}

void AudioProgressBar::Goto(float normalized) {
  _seekDelay = -1;
  if (!AudioAssist) return;
  // The old playback is stopped first, since its id is overwritten below and couldn't be reached
  // afterwards.
  if (const auto engine = AudioEngine::Instance(); engine && _playback != 0) engine->Stop(_playback);
  // Half of a cue of 120000 ms starts at 60000.
  const auto start = static_cast<int64_t>(_totoalTime * static_cast<double>(std::max(0.0f, std::min(normalized, 1.0f))));
  _playback = AudioAssist->PlaySoundSeek(CombinedId, Moxa::Sonavox::AudioSourceType::ThreeD, start);
  if (_playback == invalidPlayback) _playback = 0;
}

void AudioProgressBar::ApplySeek() {
  // Seeking has set the pause flag, so it is cleared for the new playback to run on.
  IsPaused = false;
  ShowTag();
  if (_progress) Goto(_progress->value());
}

void AudioProgressBar::UpdateSlider() {
  const auto engine = AudioEngine::Instance();
  if (engine && _progress)
    _progress->SetValueWithoutNotify(static_cast<float>(static_cast<double>(engine->TimeMs(_playback)) / _totoalTime));
}

void AudioProgressBar::Update() {
  const auto engine = AudioEngine::Instance();
  if (!_progress || !engine) return;
  if (_playback == 0) return _progress->SetValueWithoutNotify(0);
  const float seconds = FrameTime::unscaledDeltaTime;
  // The delay starts anew in each frame with the stick out, so the seek is applied only after it
  // has rested for SeekApplyDelay. At a speed of 0.1 and full deflection the whole slider takes
  // ten seconds.
  if (std::abs(_seekDir) > 0.01f) {
    IsPaused = true;
    _seekDelay = SeekApplyDelay;
    _progress->SetValue(std::max(0.0f, std::min(_progress->value() + _seekDir * SeekSpeed * seconds, 1.0f)));
    engine->Pause(_playback, true);
    return;
  }
  if (_seekDelay > 0) {
    _seekDelay -= seconds;
    if (_seekDelay <= 0) ApplySeek();
    return;
  }
  // Toggle only flips IsPaused; the difference is passed to the engine here.
  if (engine->IsPaused(_playback) != IsPaused) {
    ShowTag();
    engine->Pause(_playback, IsPaused);
    if (IsPaused) UpdateSlider();
  } else if (!IsPaused) {
    UpdateSlider();
  }
}

// ---- Places and players

void UIFollowTarget::TryInitCamera() {
  if (!gameCamera) gameCamera = Camera::main();
  const auto windows = Moxa::UI::UIManager::Instance();
  if (!uiCamera && windows) uiCamera = windows->MainCamera();
}

void UIFollowTarget::SetTarget(Ptr<Transform> followed) {
  TryInitCamera();
  target = followed;
}

void UIFollowTarget::SetTarget(Ptr<Transform> followed, Vector3 offset) {
  SetTarget(followed);
  Offset = offset;
}

void UIFollowTarget::LateUpdate() {
  const Ptr<RectTransform> rect = RectOf(*this);
  // Nothing moves until a target and both cameras are known.
  if (!rect || !target || !gameCamera || !uiCamera) return;
  rect->SetAnchoredPosition(Moxa::UI::UIUtility::WorldToUIPos(gameCamera, target->position() + Offset, rect->parentRect()));
}

void UIPlayerOptions::UpdateOptions() const {
  Moxa::Core::DataBinding::SetData("PlayerOptions", static_cast<int32_t>(Options));
}

bool UIPlayerOptions::HasOption(PlayerOptions option) {
  const Any value = Moxa::Core::DataBinding::GetData("PlayerOptions");
  // Options are bits: with Friends and Guild stored as 3, asking for PrivateChat gives 4 & 3 = 0,
  // so false. Before anything is published the answer is false as well.
  return !value.IsNone() && (static_cast<int32_t>(option) & FromAny<int32_t>(value)) != 0;
}

}  // namespace zarn
