#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "engine/ui/canvas_part.h"
#include "engine/ui/rect_transform.h"

namespace zarn {

enum class CanvasMode {
  Overlay,  // over the picture of all cameras; the world is measured in pixels
  Camera,   // fills what its camera sees
  World,    // stands somewhere in the world
};

// Makes an object and everything below it part of the user interface. A canvas below another one belongs to
// it; it can have a sorting of its own.
//
// While it is disabled, nothing below it is drawn or hit; components and layout go on.
class Canvas final : public Component, public CanvasPart {
 public:
  // These four matter at the topmost canvas only. Unless it stands in the world, its rectangle always is the
  // whole picture, measured in units of `scaleFactor` pixels.
  SAVED PROPERTY CanvasMode mode() const { return ownMode; }
  void SetMode(CanvasMode mode);
  SAVED PROPERTY Ptr<Camera> worldCamera() const { return camera; }  // without one, Camera mode means Overlay
  void SetWorldCamera(Ptr<Camera> worldCamera);
  SAVED PROPERTY float planeDistance() const { return distance; }
  void SetPlaneDistance(float distance);
  SAVED PROPERTY float scaleFactor() const { return scale; }
  void SetScaleFactor(float factor);

  float referencePixelsPerUnit = 100;  // of sprites that are drawn at their own size

  SAVED PROPERTY bool overrideSorting() const { return hasOwnSorting; }
  void SetOverrideSorting(bool own);
  SAVED PROPERTY int sortingLayerID() const { return layerID; }
  void SetSortingLayerID(int id);
  SAVED PROPERTY int sortingOrder() const { return order; }
  void SetSortingOrder(int order);
  // The place of the layer in the list of all; 0 also when there is no such layer.
  PROPERTY int sortingLayerValue() const;

  PROPERTY bool isRootCanvas() const { return rootCanvas() == this; }
  PROPERTY Ptr<Canvas> rootCanvas() const;
  // The camera through which it is seen and pointers reach it; null for an overlay.
  PROPERTY Ptr<Camera> eventCamera() const;
  PROPERTY bool isOverlay() const;
  PROPERTY Vector2 pixelSize() const;  // of the picture that it fills

  // Everything enabled below this topmost canvas, the lowest first.
  HIDDEN const std::vector<Ptr<CanvasItem>>& Items();

  // The topmost canvases of all active objects, in the order of creation.
  HIDDEN static std::vector<Ptr<Canvas>> Roots();
  // Something has changed that the canvas above `item` has to arrange anew, before the next use.
  HIDDEN static void MarkChanged(const SceneItem& item);
  HIDDEN void MarkChanged() { isChanged = true; }  // at the topmost canvas: the same, quicker
  // Brings all canvases up to date: their place, then the order of what they show.
  HIDDEN static void FitAll();
  HIDDEN static void ArrangeAll();

  HIDDEN void Change(CanvasSetting& setting) override;
  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;
  HIDDEN void OnDestroy() override;
  HIDDEN void OnParentChanged() override;

 private:
  void Fit();  // its rectangle and place
  void ArrangeItems();

  CanvasMode ownMode = CanvasMode::Overlay;
  Ptr<Camera> camera;
  float distance = 100;
  float scale = 1;
  bool hasOwnSorting = false;
  int32_t layerID = 0;
  int32_t order = 0;

  mutable Ptr<Canvas> top;  // as it was found in this version of Ancestry
  mutable uint32_t topVersion = 0;
  bool isChanged = true;
  std::vector<Ptr<CanvasItem>> items;
};

}  // namespace zarn
