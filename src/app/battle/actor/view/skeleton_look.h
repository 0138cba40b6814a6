#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/core/list.h"
#include "engine/core/marks.h"
#include "engine/core/pointers.h"
#include "engine/core/task.h"

namespace zarn {

class Material;
class Texture;

// What skeletons may wear, in the world and on a canvas.
struct HIDDEN SkeletonLook {
  static constexpr const char* skeldaPath = "Actor/Skelda/";

  static void SetSkinColor(Ptr<Material> material, const std::string& property, int32_t colorId);
  static void SetTextures(Ptr<Material> material, Ptr<Texture> main, Ptr<Texture> extra, Ptr<Texture> extra2,
                          Ptr<Texture> extra3);
  // In place of all that the retainer has held.
  static List<Ptr<Texture>> LoadTextures(const List<std::string>& names, Ptr<Object> retainer);
  // One after the other. Once their owner is gone they are let go, and the list is short.
  static Task<List<Ptr<Texture>>> LoadTexturesAsync(List<std::string> names, Ref<Object> retainer, Ptr<Object> owner);
};

}  // namespace zarn
