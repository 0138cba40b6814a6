#include "app/battle/map/vfx_utils.h"

namespace zarn {

void VFXUtils::SetSpriteToMeshMaterial(Ptr<Sprite> sprite, Ptr<Material> material) {
  if (!sprite || !material) return;
  const Rect part = sprite->uvRect();
  material->SetMainTexture(sprite->texture);
  material->SetTextureOffset("_MainTex", {part.x, part.y});
  material->SetTextureScale("_MainTex", {part.width, part.height});
}

}  // namespace zarn
