/*
 * Moves a slider with the pointer and fills it while something is held. Play sets the passed time
 * to zero, Update counts it up, and a time of -1 means idle. With Auto, FollowMouse runs first and
 * turns changes of the left button into Play and Stop.
 */
#include "app/ui/widgets/cursor_effect.h"

#include <algorithm>

#include "app/input/game_input_manager.h"
#include "app/ui/window/ui_manager.h"
#include "engine/core/frame_time.h"
#include "engine/input/cursor.h"
#include "engine/input/package.h"
#include "engine/input/standard_elements.h"

namespace zarn::Moxa::UI {

void CursorEffect::ShowSlider(bool on) const {
  if (HoldSlider) HoldSlider->gameObject().SetActive(on);
}

void CursorEffect::OnEnable() { ShowSlider(false); }

Vector3 CursorEffect::GetCursorWorldPos() const {
  const auto windows = UIManager::Instance();
  const Ptr<Camera> camera = FightCamera ? RenderManager::BattleCamera : windows ? windows->MainCamera() : nullptr;
  const Vector2 mouse = Plexin::Cursor::position();
  const float z = transform().position().z;
  if (!camera) return Vector3(mouse, z);
  // The camera takes a distance, not a world depth: with this object at z 0 and the camera at -10,
  // that is 10.
  const Vector3 point = camera->ScreenToWorldPoint({mouse.x, mouse.y, z - camera->transform().position().z});
  return {point.x, point.y, z};
}

void CursorEffect::Play() {
  m_press = true;
  m_pressPassTime = 0;
  if (!HoldSlider) return;
  HoldSlider->transform().SetPosition(GetCursorWorldPos() + OffsetPos);
  HoldSlider->SetValue(0);
}

void CursorEffect::Play(float holdTime, bool fightCamera, float delayShow) {
  HoldTime = holdTime;
  FightCamera = fightCamera;
  DelayShow = delayShow;
  Play();
}

void CursorEffect::Stop() {
  m_press = false;
  m_pressPassTime = -1;
  ShowSlider(false);
}

bool CursorEffect::FollowMouse() {
  const auto input = GameInputManager::Instance();
  const auto package = Plexin::Package::Instance();
  if (!input || !package) return false;
  if (input->GetLastActiveControllerType() != Plexin::ControllerType::Mouse) {
    Stop();
    return true;
  }
  if (!HoldLeft) return false;
  const int left = static_cast<int>(Plexin::MouseElement::Left);
  // Only a change of the button counts, so a hold that has run out doesn't start again by itself.
  const bool isDown = package->mouse()->GetButton(left), wasDown = std::exchange(wasLeftDown, isDown);
  if (isDown == wasDown) return false;
  if (!isDown) Stop();
  else if (!m_press) Play();
  return true;
}

void CursorEffect::Update() {
  if ((Auto && FollowMouse()) || m_pressPassTime < 0) return;
  m_pressPassTime += FrameTime::deltaTime;
  if (HoldSlider) {
    HoldSlider->transform().SetPosition(GetCursorWorldPos() + OffsetPos);
    // A hold of 2 seconds stands at 0.25 after 0.5; a time of zero or less is full at once.
    HoldSlider->SetValue(HoldTime > 0 ? std::min(1.0f, m_pressPassTime / HoldTime) : 1);
  }
  // With the defaults the slider appears after 0.5 seconds, already half full, and goes after 1.
  if (m_pressPassTime >= DelayShow) ShowSlider(true);
  if (m_pressPassTime < HoldTime) return;
  m_pressPassTime = -1;
  ShowSlider(false);
}

}  // namespace zarn::Moxa::UI
