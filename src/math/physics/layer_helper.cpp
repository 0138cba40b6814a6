/*
 * Finds layers by the names of their enumerators and falls back to Default.
 */
#include "math/physics/layer_helper.h"

#include "engine/core/type.h"

namespace zarn {

LayerHelper::ObjectLayer LayerHelper::Layers::GetObjectLayer(std::string_view name) {
  return ParseEnum<ObjectLayer>(name).value_or(ObjectLayer::Default);
}

bool LayerHelper::Layers::TryParseSortingLayer(std::string_view name, ESortingLayer& layer) {
  const auto parsed = ParseEnum<ESortingLayer>(name);
  // Written on failure too, so only the return value tells an unknown name from a real "Default".
  layer = parsed.value_or(ESortingLayer::Default);
  return parsed.has_value();
}

}  // namespace zarn
