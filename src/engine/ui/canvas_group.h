#pragma once

#include "engine/scene/component.h"
#include "engine/ui/canvas_part.h"

namespace zarn {

// A component that shows whether it may work.
struct IInteractableListener {
  virtual void OnInteractableChanged() = 0;  // by a group above
};

// Fades its object and everything below it, or keeps pointers away from them.
class CanvasGroup final : public Component, public CanvasPart {
 public:
  SAVED PROPERTY float alpha() const { return ownAlpha; }
  void SetAlpha(float alpha);
  SAVED PROPERTY bool interactable() const { return isInteractable; }  // controls below it work
  void SetInteractable(bool interactable);
  SAVED PROPERTY bool blocksRaycasts() const { return takesHits; }     // pointers hit what is below it
  void SetBlocksRaycasts(bool blocks);

  // Whether no group above an object forbids its controls to work.
  static bool IsInteractable(const SceneItem& item);

  HIDDEN void Change(CanvasSetting& setting) override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  void TellControls() const;

  float ownAlpha = 1;
  bool isInteractable = true;
  bool takesHits = true;
};

}  // namespace zarn
