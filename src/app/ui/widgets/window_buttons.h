#pragma once

#include <string>

#include "engine/core/list.h"
#include "engine/ui/events/event_handlers.h"

namespace zarn {

class Collider2D;

// Buttons that close the window around them, or tell what it is for.
class OmniBack : public Component {
 public:
  void OnButtonClick();
  HIDDEN void Start() override;
};

// For keys and controllers
class UniversalBack : public Component {
 public:
  bool Hold = false;  // it has to be held

  void OnAction();
  HIDDEN void Start() override;
};

class WindowClose : public Component {
 public:
  void OnButtonClick();
  HIDDEN void Awake() override;
};

class GameHelp : public Component {
 public:
  void ShowHelp();
  HIDDEN void Start() override;

 private:
  std::string window;
};

class GameComponentShortCut : public Component {};

// An area of several parts, each with an object that gets what pointers do there. Among parts that overlap the first
// counts.
class PartitionButton : public Component,
                        public IPointerDownHandler,
                        public IPointerUpHandler,
                        public IBeginDragHandler,
                        public IDragHandler,
                        public IEndDragHandler {
 public:
  struct Binding {
    Ptr<Collider2D> Collider;
    Ptr<GameObject> Target;
  };
  List<Binding> m_bindings;

  PROPERTY const List<Binding>& Bindings() const { return m_bindings; }
  Ptr<GameObject> GetTarget(const PointerEvent& event) const;  // null beside all parts
  template <class T> HIDDEN static Ptr<T> GetHandler(const Ptr<GameObject>& target) {
    return target ? target->GetComponent<T>() : nullptr;
  }

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;
  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;

 private:
  Ptr<GameObject> m_pressTarget, m_dragTarget;
  Ptr<IDragHandler> m_dragHandler;
};

}  // namespace zarn
