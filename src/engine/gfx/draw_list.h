#pragma once

#include <map>
#include <span>
#include <vector>

#include "engine/gfx/device.h"
#include "engine/gfx/drawing_memory.h"
#include "engine/gfx/render_context.h"

namespace zarn {

// Sorts what one RenderContext::Draw draws, and draws neighbours together that differ only in their place.
class DrawList {
 public:
  DrawList(Device& device, const DrawSettings& settings, const FilterSettings& filter);

  void Add(Renderer& renderer);
  void Draw(Mesh& stream);  // memory for merged objects

 private:
  // What a material means for these settings.
  struct MaterialUse {
    Ref<Material> material;
    std::pmr::vector<int> passes{&DrawingMemory()};
    uint64_t keywords = 0;
    int queue = 0;
  };

  struct Item {
    int64_t layer = 0;  // and the order within it
    int queue = 0;
    int priority = 0;
    float distance = 0;
    int group = 0;
    int hierarchy = 0;
    uint64_t state = 0;
    int32_t created = 0;
    Renderer* renderer = nullptr;
    const MaterialUse* use = nullptr;
    int submesh = 0;
    Renderer::Shape shape;

    bool operator<(const Item& other) const;
  };

  const MaterialUse& UseOf(const Ref<Material>& material);
  float DistanceOf(const Renderer& renderer) const;
  bool CanMerge(const Item& item) const;
  bool FitsTo(const Item& item, const Item& first) const;
  void DrawOne(const Item& item);
  void DrawMerged(std::span<const Item> items, Mesh& stream);

  Device& device;
  const DrawSettings& settings;
  const FilterSettings& filter;
  Matrix4x4 view;
  bool isSortedStraight = false;
  bool ignoresDistance = false;
  std::pmr::map<const Material*, MaterialUse> uses{&DrawingMemory()};
  std::pmr::vector<Item> items{&DrawingMemory()};
};

uint64_t KeywordsOf(const Material& material);

}  // namespace zarn
