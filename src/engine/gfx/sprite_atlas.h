#pragma once

#include <string>

#include "engine/core/ordered_map.h"
#include "engine/gfx/sprite.h"

namespace zarn {

// Authors write pictures that belong together into one file. Each becomes an asset of its own below the path of that
// file: "UI/Atlas/Hud/Hud.Attack".
class SpriteAtlas final : public NamedObject {
 public:
  OrderedMap<std::string, Ref<Sprite>> sprites;
};

}  // namespace zarn
