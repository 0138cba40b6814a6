#pragma once

#include "engine/gfx/renderer.h"
#include "engine/ui/canvas.h"

namespace zarn {

// Base of everything that is drawn on a canvas and found by pointers: its rectangle is what they hit. It gets
// its place among others from the canvas, which writes the sorting fields of the renderer.
//
// A kind of its own answers `ShownMesh`. One that overrides OnEnable, OnDisable, OnDestroy or OnParentChanged
// calls these here too.
class CanvasItem : public Renderer, public CanvasPart {
 public:
  bool raycastTarget = true;  // pointers hit it

  PROPERTY RectTransform& rectTransform() const;  // NullReferenceError when the object is no rectangle
  PROPERTY Ptr<Canvas> canvas() const;            // the nearest one
  PROPERTY bool isShown() const;                  // by enabled canvases

  // Fades to a colour that is multiplied with everything it draws; its own colour stays as it is.
  void CrossFadeColor(Color target, float duration, bool ignoreTimeScale = true);
  void CrossFadeAlpha(float alpha, float duration, bool ignoreTimeScale = true);
  PROPERTY Color fadeColor() const { return fade; }
  // Of the canvas groups above it.
  PROPERTY float inheritedAlpha() const { return groupAlpha; }

  // In units of the rectangle, around the pivot. Null: nothing to see. It lives until the end of the frame.
  HIDDEN virtual const Mesh* ShownMesh() const { return nullptr; }
  // For kinds that are no full rectangle; the point lies in the rectangle.
  HIDDEN virtual bool IsHit(Vector2 /*localPoint*/) const { return true; }

  HIDDEN Shape Describe() const override;
  HIDDEN Bounds LocalBounds() const override;
  HIDDEN Vector3 SortPoint() const override;
  HIDDEN bool IsOverlay() const override;

  HIDDEN void Take(const CanvasSetting& setting, std::vector<CanvasItem*>& items) override;
  HIDDEN bool TakesHits() const { return raycastTarget && areHitsTaken && isShown(); }
  HIDDEN static void AdvanceFades();  // by a frame

  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;
  HIDDEN void OnParentChanged() override;

 private:
  void MarkCanvas();

  Ptr<Canvas> ownCanvas;  // as it was arranged last; none when it has moved since
  Ptr<Canvas> topCanvas;
  float groupAlpha = 1;
  bool isOnShownCanvas = false;
  bool areHitsTaken = true;
  Color fade{1, 1, 1, 1};
};

}  // namespace zarn
