#pragma once

#include "app/ui/groups/input_group.h"

// What ties elements to the input group above them.
namespace zarn {

// On elements that come and go.
class SelectableCreatedMonitor : public Component {
 public:
  HIDDEN void Start() override { MarkDirty(); }
  HIDDEN void OnDestroy() override { MarkDirty(); }

 private:
  void MarkDirty() const;
};

// On elements that are shown and hidden.
class SelectableToggledMonitor : public Component {
 public:
  void MarkDirty() const;
  HIDDEN void OnEnable() override { MarkDirty(); }
  HIDDEN void OnDisable() override { MarkDirty(); }
};

class SelectionChangeHandler : public Component, public ISelectHandler, public IDeselectHandler {
 public:
  Event<> OnSelectEvent, OnDeselectEvent;
  Event<bool> OnSelectionChanged;

  HIDDEN void OnSelect(UIEvent& event) override;
  HIDDEN void OnDeselect(UIEvent& event) override;
};

// These bring the selection to where a pointer is.
class SelectByPointer : public Component {
 public:
  PROPERTY Ptr<zarn::Selectable> Selectable();

 protected:
  void Select();

 private:
  Ptr<zarn::Selectable> m_selectable;
};
class SelectOnHover : public SelectByPointer, public IPointerEnterHandler {
 public:
  HIDDEN void OnPointerEnter(PointerEvent&) override { Select(); }
};
class SelectOnPress : public SelectByPointer, public IPointerDownHandler {
 public:
  HIDDEN void OnPointerDown(PointerEvent&) override { Select(); }
};

}  // namespace zarn
