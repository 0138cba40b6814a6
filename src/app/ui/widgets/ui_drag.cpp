/*
 * Drags cards with the pointer, tilts an object towards it and passes a key on to an object. A
 * press stops the card's slide and tells DragController, and letting go slides the card to
 * whatever home is stored by then. In fixed steps the controller trades the homes of the held card
 * and one that it comes near. In ImageDragRotate the pointer events only set an angle and an axis,
 * and Update turns the target towards them.
 */
#include "app/ui/widgets/ui_drag.h"

#include <algorithm>
#include <cmath>

#include "app/ui/window/ui_manager.h"
#include "engine/anim/tween/tweens.h"
#include "engine/core/number.h"
#include "engine/ui/events/event_system.h"

namespace zarn::Moxa::UI {
namespace {

Quaternion Around(Vector3 axis, float degrees) {
  // A quaternion holds half the angle, here in radians: 90 degrees give about 0.785, so sine and
  // cosine are both about 0.707. The axis must have unit length.
  const float half = degrees * 0.00872664626f;
  const Vector3 part = axis * std::sin(half);
  return {part.x, part.y, part.z, std::cos(half)};
}

// Along the shortest way, with an even speed.
Quaternion Blend(Quaternion from, Quaternion to, float part) {
  // A quaternion and its negative are the same turn, so the sign is dropped here and put back in
  // b. The cap at 1 keeps a rounding error from turning acos into NaN.
  const float cosine = from.Dot(to), angle = std::acos(std::min(std::abs(cosine), 1.0f));
  // The weights below divide by the sine of this angle, which is nearly zero here.
  if (angle < 0.0001f) return to;
  const float a = std::sin((1 - part) * angle) / std::sin(angle);
  const float b = std::sin(part * angle) / std::sin(angle) * (cosine < 0 ? -1.0f : 1.0f);
  return Quaternion(from.x * a + to.x * b, from.y * a + to.y * b, from.z * a + to.z * b, from.w * a + to.w * b).Normalized();
}

}  // namespace

void UIDrag::Awake() {
  if (!target) return;
  _oriPos = target->anchoredPosition();
  _canvas = target->GetComponent<Canvas>();
}

void UIDrag::OnDisable() { _onAnimMove = false; }

void UIDrag::SlideTo(Vector2 position, float duration, bool isLinear) {
  if (!target) return;
  const Ptr<RectTransform> card = target;
  // One slide at a time may move the card; KillOf finds the earlier one by the SetTarget below.
  Tweens::KillOf(this);
  const Ref<Tween> slide = Tweens::AnimateVector2([card] { return card->anchoredPosition(); },
                                                  [card](Vector2 place) {
                                                    if (card) card->SetAnchoredPosition(place);
                                                  },
                                                  position, duration);
  slide->SetTarget(this);
  if (isLinear) slide->ease = Ease::Linear;
  slide->onComplete = {this, [this] { _onAnimMove = false; }};
}

void UIDrag::SetPos(Vector2 position, bool immediately, EMoveDir, float duration) {
  _oriPos = position;
  if (!immediately) return;
  // Makes DragController pass over this card until the slide is complete.
  _onAnimMove = true;
  SlideTo(position, duration, false);
}

void UIDrag::OnPointerDown(PointerEvent&) {
  Tweens::KillOf(this);  // it no longer slides away from under the finger
  _onAnimMove = false;
  _onPinterDown.Raise(this);
}

void UIDrag::OnPointerUp(PointerEvent&) {
  SlideTo(_oriPos, 0.05f, true);
  if (_canvas) _canvas->SetSortingOrder(0);
  _onPinterUp.Raise(this);
}

void UIDrag::OnBeginDrag(PointerEvent&) {
  if (_canvas) _canvas->SetSortingOrder(999);
}

void UIDrag::OnDrag(PointerEvent& event) {
  const auto windows = UIManager::Instance();
  const float scale = windows && windows->CanvasRoot() ? windows->CanvasRoot()->scaleFactor() : 1;
  // A delta of 30 on a canvas scaled by 1.5 moves the card by 20 units, which keeps it under the
  // pointer.
  if (target && scale > 0) target->SetAnchoredPosition(target->anchoredPosition() + event.delta / scale);
}

void DragController::Start() {
  if (!rootCanvas) return;
  for (int i = 0; i < transform().childCount(); ++i) {
    if (const auto canvas = transform().GetChild(i)->GetComponent<Canvas>())
      canvas->SetSortingLayerID(rootCanvas->sortingLayerID());
  }
  Init();
}

void DragController::Init() {
  _cards.clear();
  _selectCard = nullptr;
  for (int i = 0; i < transform().childCount(); ++i) {
    const Ptr<UIDrag> card = transform().GetChild(i)->GetComponentInChildren<UIDrag>(true);
    if (!card) continue;
    card->SetPointDownCallBack({this, &DragController::OnSelectCard});
    card->SetPointUpCallBack({this, &DragController::OnUnselectCard});
    _cards.push_back(card);
  }
}

void DragController::FixedUpdate() {
  const Ptr<UIDrag> selected = _selectCard;
  if (!selected || !_enable || !selected->target) return;
  for (const Ptr<UIDrag>& card : _cards) {
    if (!card || card == selected || !card->enabled() || card->onAnimMove() || !card->target) continue;
    if (!((card->target->position() - selected->target->position()).Magnitude() < 2)) continue;
    const Vector2 home = card->OriPos(), other = selected->OriPos();
    card->SetPos(other, true, home.x < other.x ? EMoveDir::Right : EMoveDir::Left, 0.1f);
    // The held card only gets a new home; it stays with the pointer until OnPointerUp.
    selected->SetPos(home, false);
    // Both places are read before the first move shifts the siblings between them. With K at 1 and
    // S at 3, A K C S becomes A C S K and then A S C K.
    const int place = card->target->siblingIndex(), otherPlace = selected->target->siblingIndex();
    card->target->SetSiblingIndex(otherPlace);
    selected->target->SetSiblingIndex(place);
    return;
  }
}

void ImageDragRotate::Tilt(const PointerEvent& event) {
  const Ptr<RectTransform> rect = RectOf(*this);
  const std::optional<Vector2> point = rect->ScreenToLocal(event.position, event.enterCamera());
  const float corner = (rect->rect().size() * 0.5f).Magnitude();
  if (!point || !(corner > 0)) return;
  const float far = point->Magnitude();
  // In whole degrees. For a rect of 300 by 400 the corner is 250 away, so a point at 125 with a
  // maximum of 20 gives 10.
  _angle = static_cast<float>(Floor(MaxRotationAngle * far / corner));
  _rotationAxis = far > 0.00001f ? Vector3(point->y / far, -point->x / far, 0) : Vector3();
}

void ImageDragRotate::OnPointerEnter(PointerEvent& event) {
  _canRotate = true;
  Tilt(event);
}

void ImageDragRotate::OnPointerMove(PointerEvent& event) {
  if (_canRotate) Tilt(event);
}

void ImageDragRotate::OnPointerExit(PointerEvent&) {
  _canRotate = false;
  // The axis is kept, and at 0 degrees it means no turn, so Update eases the target back.
  _angle = 0;
}

void ImageDragRotate::Update() {
  if (!TargetTrans) return;
  const Quaternion wanted = _rotationAxis == Vector3() ? Quaternion() : Around(_rotationAxis, _angle);
  TargetTrans->SetRotation(Blend(TargetTrans->rotation(), wanted, Speed));
}

void UIKeyResponser::Trigger() {
  // Handlers of "OnKey" may destroy the object, so it is checked again before the submit.
  const Ptr<GameObject> object(&gameObject());
  SendMessage("OnKey", m_keyCode);
  if (object) EventSystem::Execute(object, UIEventKind::Submit, *MakeRef<PointerEvent>());
}

}  // namespace zarn::Moxa::UI
