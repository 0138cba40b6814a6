/*
 * Runs a sliding switch and a countdown clock, each on its own. Switching only starts a slide;
 * Update moves it on each frame through Show, and isOn flips and the callback runs once the handle
 * has arrived. The timer's SetCountDown overloads meet in Begin, which replaces the running
 * coroutine with a new one.
 */
#include "app/ui/widgets/toggle_slider.h"

#include <algorithm>

#include "app/audio/sonavox_audio_assist.h"
#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "engine/core/number.h"
#include "engine/core/wait.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/graphics/mesh_text.h"

namespace zarn::Moxa::UI {
namespace {

void ShowIcon(const Ptr<GameObject>& icon, float alpha) {
  if (!icon) return;
  icon->SetActive(alpha > 0);
  if (const auto graphic = icon->GetComponent<Graphic>()) graphic->SetColor(graphic->color().WithAlpha(alpha));
  else if (const auto group = icon->GetComponent<CanvasGroup>()) group->SetAlpha(alpha);
}

// A straight blend: from 0.2 to 0.6, a part of 0.5 gives 0.4.
Color Between(Color from, Color to, float part) { return from + (to + from * -1) * part; }

}  // namespace

void ToggleSlider::Awake() {
  const Ptr<RectTransform> rect = handle ? RectOf(*handle) : nullptr;
  if (!rect || !toggle) return;
  // Measured from the middle: a toggle 100 wide, a handle of 40 and an offset of 5 give 25 for on
  // and -25 for off.
  onPosX = (toggle->rect().width - rect->rect().width) / 2 - handleOffset;
  offPosX = -onPosX;
}

void ToggleSlider::OnEnable() { Show(isOn ? 1 : 0); }

// Drops an unfinished slide; isOn has not flipped yet, so OnEnable shows the side where it began.
void ToggleSlider::OnDisable() {
  switching = false;
  t = 0;
}

void ToggleSlider::Switching() {
  switching = true;
  if (const auto audio = GetComponent<Sonavox::SonavoxAudioAssist>()) audio->PlaySound("Click");
}

void ToggleSlider::Show(float on) const {
  if (toggleBgImage) toggleBgImage->SetColor(Between(offColorBg, onColorBg, on));
  if (toggleHandleImage) toggleHandleImage->SetColor(Between(offColorHandle, onColorHandle, on));
  ShowIcon(onIcon, on);
  ShowIcon(offIcon, 1 - on);
  if (const Ptr<RectTransform> rect = handle ? RectOf(*handle) : nullptr) {
    const Vector3 place = rect->localPosition();
    rect->SetLocalPosition({offPosX + (onPosX - offPosX) * on, place.y, place.z});
  }
}

void ToggleSlider::Update() {
  if (!switching) return;
  t = std::min(t + speed * FrameTime::unscaledDeltaTime, 1.0f);
  // isOn still holds the old side here, so a switch that is on runs from 1 down to 0.
  Show(isOn ? 1 - t : t);
  if (t < 1) return;
  switching = false;
  // Reset before the callback, which may therefore start the next slide itself.
  t = 0;
  isOn = !isOn;
  OnValueChangedCallback(isOn);
}

void CountDownTimer::SetCountDown(float seconds, bool loop) {
  Loop = loop;
  Begin(TruncToInt32(seconds));
}

void CountDownTimer::SetCountDown(float hour, float min, float seconds) {
  // Each part loses its fraction by itself, so 1.5 hours count as 1; 1, 30 and 15 give 5415. The
  // sum is 64 bits wide, and Begin limits it to the range of TotalSeconds. Loop stays as it was.
  Begin(int64_t{3600} * TruncToInt32(hour) + int64_t{60} * TruncToInt32(min) + TruncToInt32(seconds));
}

void CountDownTimer::Begin(int64_t seconds) {
  TotalSeconds = static_cast<int32_t>(std::max<int64_t>(INT32_MIN, std::min<int64_t>(seconds, INT32_MAX)));
  StopCountDown();
  cur = StartCoroutine(CountDown());
}

void CountDownTimer::StopCountDown() {
  if (const Ref<RunningRoutine> running = std::exchange(cur, nullptr)) StopCoroutine(running);
}

Routine CountDownTimer::CountDown() {
  for (int32_t left = TotalSeconds;;) {
    if (left <= 0) {
      // Without the second check, a looping timer of zero seconds would count on below zero.
      if (!Loop || TotalSeconds <= 0) co_return;
      left = TotalSeconds;
    }
    --left;
    // From 3 it shows 2, 1 and 0, a second each. Hours wrap at a day: 90060 left reads 01:01:00.
    if (text) text->SetText(Format("{0:D2}:{1:D2}:{2:D2}", left / 3600 % 24, left / 60 % 60, left % 60));
    co_await WaitSeconds(1);
  }
}

}  // namespace zarn::Moxa::UI
