/*
 * Decides which objects and sorting layers a camera draws. A renderer or a canvas is first reduced
 * to the layer of its object and the value of its sorting layer. One common test then compares
 * these with the camera's mask and, if there is a CustomCamera, with the range in its parameter.
 */
#include "app/render/pipeline/custom_render_parameter.h"

#include "engine/gfx/renderer.h"
#include "engine/gfx/sorting_layer.h"
#include "engine/scene/game_object.h"
#include "engine/ui/canvas.h"

namespace zarn {

void CustomRenderParameter::ApplySortingLayerRange(FilterSettings& filter) const {
  // One bound below 1 is enough to leave the filter as the caller filled it.
  if (sortingLayerMin < 1 || sortingLayerMax < 1) return;
  filter.layerMin = sortingLayerMin;
  filter.layerMax = sortingLayerMax;
}

void CustomCamera::Awake() { Camera = GetComponent<zarn::Camera>(); }

LayerProvider LayerProvider::Of(const Renderer& renderer) {
  return {renderer.gameObject().layer, SortingLayer::GetLayerValueFromID(renderer.sortingLayerID)};
}

LayerProvider LayerProvider::Of(const Canvas& canvas) { return {canvas.gameObject().layer, canvas.sortingLayerValue()}; }

bool CameraExtensions::Culls(Ptr<Camera> camera, LayerProvider provider) {
  // The layer is a bit number: layer 5 needs the bit of value 32 in the mask. The & 31 keeps the
  // shift within 32 bits.
  if (!camera || (static_cast<uint32_t>(camera->cullingMask) >> (provider.layer & 31) & 1) == 0) return false;
  const Ptr<CustomCamera> custom = camera->GetComponent<CustomCamera>();
  return !custom || !custom->Parameter || custom->Parameter->Involves(provider.sortingLayer);
}

bool CameraExtensions::Culls(Ptr<Camera> camera, Ptr<Renderer> renderer) {
  return renderer && Culls(std::move(camera), LayerProvider::Of(*renderer));
}

bool CameraExtensions::Culls(Ptr<Camera> camera, Ptr<Canvas> canvas) {
  return canvas && Culls(std::move(camera), LayerProvider::Of(*canvas));
}

}  // namespace zarn
