#include "engine/gfx/sorting_layer.h"

#include <algorithm>

namespace zarn {

namespace {

std::vector<SortingLayer>& Layers() {
  static std::vector<SortingLayer> layers{{"Default", 0}};
  return layers;
}

}  // namespace

void SortingLayer::Define(std::vector<SortingLayer> layers) { Layers() = std::move(layers); }
const std::vector<SortingLayer>& SortingLayer::All() { return Layers(); }

int32_t SortingLayer::NameToID(std::string_view name) {
  auto found = std::find_if(Layers().begin(), Layers().end(), [&](const SortingLayer& l) { return l.name == name; });
  return found != Layers().end() ? found->id : 0;
}

int32_t SortingLayer::GetLayerValueFromID(int32_t id) {
  auto found = std::find_if(Layers().begin(), Layers().end(), [&](const SortingLayer& l) { return l.id == id; });
  return found != Layers().end() ? static_cast<int32_t>(found - Layers().begin()) : 0;
}

std::string SortingLayer::IDToName(int32_t id) {
  const auto value = static_cast<size_t>(GetLayerValueFromID(id));
  return value < Layers().size() ? Layers()[value].name : std::string();
}

}  // namespace zarn
