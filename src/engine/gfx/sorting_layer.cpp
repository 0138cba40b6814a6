/*
 * Keeps the layers in their drawing order, and beside them a map from id to place, so that sorting
 * needs no search through the list. Define replaces both together, since they have to agree.
 */
#include "engine/gfx/sorting_layer.h"

#include <algorithm>
#include <unordered_map>

namespace zarn {

namespace {

std::vector<SortingLayer>& Layers() {
  static std::vector<SortingLayer> layers{{"Default", 0}};
  return layers;
}

// By id: every draw asks for every renderer.
std::unordered_map<int32_t, int32_t>& Values() {
  static std::unordered_map<int32_t, int32_t> values{{0, 0}};
  return values;
}

}  // namespace

void SortingLayer::Define(std::vector<SortingLayer> layers) {
  Layers() = std::move(layers);
  Values().clear();
  for (size_t i = 0; i < Layers().size(); ++i) Values().emplace(Layers()[i].id, static_cast<int32_t>(i));
}
const std::vector<SortingLayer>& SortingLayer::All() { return Layers(); }

int32_t SortingLayer::NameToID(std::string_view name) {
  auto found = std::find_if(Layers().begin(), Layers().end(), [&](const SortingLayer& l) { return l.name == name; });
  return found != Layers().end() ? found->id : 0;
}

int32_t SortingLayer::GetLayerValueFromID(int32_t id) {
  const auto found = Values().find(id);
  return found != Values().end() ? found->second : 0;
}

// An id that isn't defined has value 0 and so gets the name of the first layer. An empty list has
// no name to give, hence the check of the size.
std::string SortingLayer::IDToName(int32_t id) {
  const auto value = static_cast<size_t>(GetLayerValueFromID(id));
  return value < Layers().size() ? Layers()[value].name : std::string();
}

}  // namespace zarn
