#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/core/delegate.h"
#include "engine/core/list.h"
#include "engine/core/task.h"
#include "engine/scene/component.h"

namespace zarn {

class Material;
class RectTransform;
class SkeletonData;
class SkeletonGraphic;
class Texture;

// Shows a hero on a canvas, in the colours that belong to him. Scripts drive it.
class SkeletonGraphicLoader : public Component {
 public:
  Ptr<SkeletonGraphic> targetGraphic;      // at first that of its own object
  bool offsetBasedOnConfiguration = true;  // where he stands, and how large he is
  UNSAVED Ref<Material> material;          // the graphic's own, made by Init

  void InitHero(int32_t heroId);  // another hero for one that has no skeleton
  void Init(Ptr<SkeletonData> skeleton, Ptr<MaterialColors> colors);
  void PlayAnimation(const std::string& name, bool loop);
  void SetSkinColor(const std::string& property, int32_t colorId);
  void ChangeSkeldaTex(Ptr<Texture> main, Ptr<Texture> extra, Ptr<Texture> extra2, Ptr<Texture> extra3);
  void ChangeSkeldaTexture(const std::string& main, const std::string& extra, const std::string& extra2,
                           const std::string& extra3);
  void ChangeSkeldaTextureAsync(std::string main, std::string extra, std::string extra2, std::string extra3,
                                Delegate<void()> onFinish = nullptr);

  HIDDEN void Awake() override;
  HIDDEN void OnDestroy() override;

 private:
  Task<> LoadTextures(List<std::string> names, Delegate<void()> onFinish);

  Ptr<RectTransform> rectTransform;
  // They hold textures: those that take the place of the skeleton's own, and those that colours bring along.
  const Ref<Object> ownTextures = MakeRef<Object>(), skinTextures = MakeRef<Object>();
};

}  // namespace zarn
