#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/marks.h"

namespace zarn {

// A band in which renderers are drawn. Renderers hold its id, which never changes; filters compare values:
// its place in the list.
struct SortingLayer {
  std::string name;
  int32_t id = 0;

  // The game's layers, the farthest first. Until somebody defines them there is only "Default" with id 0.
  HIDDEN static void Define(std::vector<SortingLayer> layers);
  static const std::vector<SortingLayer>& All();

  // Of the first layer where there is no such one.
  static int32_t NameToID(std::string_view name);
  static int32_t GetLayerValueFromID(int32_t id);
  static std::string IDToName(int32_t id);
};

}  // namespace zarn
