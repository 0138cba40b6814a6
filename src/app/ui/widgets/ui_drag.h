#pragma once

#include "engine/core/event.h"
#include "engine/core/list.h"
#include "engine/ui/canvas.h"
#include "engine/ui/events/event_handlers.h"

namespace zarn::Moxa::UI {

enum class EMoveDir : int32_t { None = 0, Left = 1, Right = 2 };

// A card that a pointer drags. Let go, it slides back to its home.
class UIDrag : public Component,
               public IPointerDownHandler,
               public IPointerUpHandler,
               public IBeginDragHandler,
               public IDragHandler {
 public:
  using Callback = Delegate<void(Ptr<UIDrag>)>;

  Ptr<RectTransform> target;
  PROPERTY Vector2 OriPos() const { return _oriPos; }
  PROPERTY bool onAnimMove() const { return _onAnimMove; }

  // Moves its home; the card follows at once, or when it is let go.
  void SetPos(Vector2 position, bool immediately = true, EMoveDir direction = EMoveDir::Left, float duration = 0.1f);
  void SetPointDownCallBack(Callback callback) { _onPinterDown.Add(std::move(callback)); }
  void SetPointUpCallBack(Callback callback) { _onPinterUp.Add(std::move(callback)); }

  HIDDEN void Awake() override;
  HIDDEN void OnPointerDown(PointerEvent& event) override;
  HIDDEN void OnPointerUp(PointerEvent& event) override;
  HIDDEN void OnBeginDrag(PointerEvent& event) override;
  HIDDEN void OnDrag(PointerEvent& event) override;
  HIDDEN void OnDisable() override;

 private:
  void SlideTo(Vector2 position, float duration, bool isLinear);

  Vector2 _oriPos;
  bool _onAnimMove = false;
  Ptr<Canvas> _canvas;
  Event<Ptr<UIDrag>> _onPinterDown, _onPinterUp;
};

// A row of cards, one for each child. One that is dragged over another takes its place.
class DragController : public Component {
 public:
  Ptr<Canvas> rootCanvas;  // whose layer the cards take

  void Init();
  void OnSelectCard(Ptr<UIDrag> card) { _selectCard = card; }
  void OnUnselectCard(Ptr<UIDrag>) { _selectCard = nullptr; }
  void SetDragState(bool enable) { _enable = enable; }

  HIDDEN void Start() override;

 private:
  void FixedUpdate() override;

  List<Ptr<UIDrag>> _cards;
  Ptr<UIDrag> _selectCard;
  bool _enable = false;
};

// Tilts the target towards the pointer that is over this.
class ImageDragRotate : public Component,
                        public IPointerEnterHandler,
                        public IPointerExitHandler,
                        public IPointerMoveHandler {
 public:
  Ptr<Transform> TargetTrans;
  float Speed = 0.1f;  // the part of the way that it turns in a frame
  float MaxRotationAngle = 0;  // degrees, in a corner

  HIDDEN void OnPointerEnter(PointerEvent& event) override;
  HIDDEN void OnPointerExit(PointerEvent& event) override;
  HIDDEN void OnPointerMove(PointerEvent& event) override;
  HIDDEN void OnDisable() override { _angle = 0; }

 private:
  void Update() override;
  void Tilt(const PointerEvent& event);

  bool _canRotate = false;
  Vector3 _rotationAxis;
  float _angle = 0;
};

// Acts as if a key had been pressed on its object.
class UIKeyResponser : public Component {
 public:
  int32_t m_keyCode = 27;  // Escape

  void Trigger();  // "OnKey" with the code, then a submit
  void SetKeyCode(int32_t keyCode) { m_keyCode = keyCode; }
};

}  // namespace zarn::Moxa::UI
