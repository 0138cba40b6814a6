/*
 * Places a pointer below the selected element of an input group and keeps it equally large there.
 * Attaching, detaching and click effects first ask PointedAt, which turns down groups that don't
 * use the pointer. AttachTo changes the parent, glides to its middle and takes the wanted scale
 * from the surrounding UI; Update then corrects the scale in each frame.
 */
#include "app/ui/groups/virtual_pointer.h"

#include <algorithm>
#include <cmath>

#include "app/ui/binding/ui_extensions.h"
#include "app/ui/groups/input_group.h"
#include "app/ui/window/scene_ui.h"
#include "app/ui/window/ui_manager.h"
#include "engine/anim/tween/tweens.h"
#include "engine/core/wait.h"
#include "engine/ui/canvas_group.h"
#include "framework/native/criteria.h"

namespace zarn {
namespace {

constexpr float leastScale = 0.001f;  // below that a parent counts as this large

float SignOf(float number) { return number < 0 ? -1.0f : 1.0f; }
// Keeps the sign: -0.0002 becomes -0.001 and 0 becomes 0.001, so UpdateScale can't divide by zero.
float AwayFromZero(float scale) { return SignOf(scale) * std::max(std::abs(scale), leastScale); }

}  // namespace

void VirtualPointer::Awake() {
  // A residence that was set before this stays.
  if (!m_residence) m_residence = transform().parent();
}

Ptr<InputGroup> VirtualPointer::PointedAt(const Ptr<IInputGroup>& group) {
  const auto windows = Moxa::UI::UIManager::Instance();
  if (windows && !windows->gameObject().activeInHierarchy()) return nullptr;  // all of them end, and the pointer with them
  const Ptr<InputGroup> target = Moxa::Criteria::UseMobileUI ? Cast<InputGroup>(group) : nullptr;
  return target && target->UsePointer() ? target : nullptr;
}

// Multiplies the local scale by the wanted world scale over the present one. With a local scale of
// 1, a world scale of 2 and a rootScale of 1 it becomes 0.5; the next frame finds a world scale of
// 1 and changes nothing.
void VirtualPointer::UpdateScale() {
  const Vector3 local = transform().localScale(), world = transform().lossyScale();
  transform().SetLocalScale({local.x * rootScale.x / AwayFromZero(world.x), local.y * rootScale.y / AwayFromZero(world.y),
                             local.z * rootScale.z / AwayFromZero(world.z)});
}

void VirtualPointer::ShowRetainEffect(float alpha) const {
  const auto group = m_retainEffect ? m_retainEffect->GetComponent<CanvasGroup>() : nullptr;
  if (group) group->SetAlpha(alpha);
}

void VirtualPointer::AttachTo(Ptr<IInputGroup> inputGroup) {
  const Ptr<InputGroup> group = PointedAt(inputGroup);
  if (!group) return;
  // Two tweens would otherwise write the same position.
  if (m_moveTween) m_moveTween->Complete();
  // A Blink that still waits has left the effect at 0.
  ShowRetainEffect(1);
  if (m_retainEffect) Moxa::UI::UIExtensions::ToggleRendering(&m_retainEffect->transform(), true);
  Ptr<Transform> target = m_residence;
  if (const Ptr<Selectable> selected = group->CurrentSelectable()) {
    const auto mark = selected->GetComponentInChildren<PointerRoot>();
    target = mark ? &mark->transform() : &selected->transform();
  }
  // Asked before the parent changes, as the new one may be active when the old one wasn't. A
  // pointer that wasn't seen jumps instead of gliding.
  const bool wasSeen = gameObject().activeInHierarchy();
  transform().SetParent(target);
  const Vector3 scale = transform().localScale();
  // UpdateScale only multiplies, so a component of 0 would stay 0 for good.
  transform().SetLocalScale({AwayFromZero(scale.x), AwayFromZero(scale.y), AwayFromZero(scale.z)});
  MoveHome(wasSeen);
  const auto scene = GetComponentInParent<Moxa::UI::SceneUI>(true);
  const auto windows = Moxa::UI::UIManager::Instance();
  // Has to be known before UpdateScale; with neither a scene nor a canvas the last value stays.
  if (scene) rootScale = scene->transform().localScale();
  else if (windows && windows->CanvasRoot()) rootScale = windows->CanvasRoot()->transform().localScale();
  UpdateScale();
}

void VirtualPointer::MoveHome(bool animated) {
  const Ptr<RectTransform> rect = RectOf(*this);
  if (!rect) return;
  if (!animated) return rect->SetAnchoredPosition3D({});
  constexpr float seconds = 0.2f;
  m_moveTween = Tweens::AnimateVector3({this, [rect] { return rect->anchoredPosition3D(); }},
                                       {this, [rect](Vector3 place) { rect->SetAnchoredPosition3D(place); }}, {}, seconds);
  m_moveTween->ease = Ease::OutExpo;
  m_moveTween->ignoresTimeScale = true;  // menus also lie over fights that wait
}

void VirtualPointer::DetachFrom(Ptr<IInputGroup> inputGroup) {
  const Ptr<InputGroup> group = PointedAt(inputGroup);
  // The last condition keeps a group from taking the pointer away after another one has got it.
  if (!group || transform().parent() == m_residence || GetComponentInParent<InputGroup>(true) != group) return;
  transform().SetParent(m_residence, false);
}

void VirtualPointer::PlayClickEffect(Ptr<IInputGroup> group) {
  if (!PointedAt(group) || !gameObject().activeInHierarchy()) return;
  StartCoroutine(Blink());
  if (m_clickEffect) m_clickEffect->PlayEffectOnce();
}

Routine VirtualPointer::Blink() {
  ShowRetainEffect(0);
  co_await WaitRealSeconds(0.4);
  ShowRetainEffect(1);
}

void VirtualPointer::SetVisible(bool isVisible) {
  // Only the alpha changes, so the object stays active and keeps following the selection.
  if (Moxa::Criteria::UseMobileUI) gameObject().GetOrAddComponent<CanvasGroup>()->SetAlpha(isVisible ? 1 : 0);
}

}  // namespace zarn
