/*
 * Data assets that hold the colours and textures for an actor's or a bullet's look, with lookups
 * that hand them out by id. The lists are what is configured; the maps beside them are built from
 * the lists at the first lookup.
 */
#pragma once

#include <map>
#include <string>
#include <utility>

#include "app/battle/fwd.h"
#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"
#include "engine/gfx/color.h"
#include "framework/asset/asset_reference.h"

namespace zarn {

class Material;

// Colours and textures that turn one actor's look into another.
class MaterialColors : public Object {
 public:
  struct TextureOverride {
    std::string PropertyName;
    Moxa::Asset::Texture2DRef TexRef;
  };

  // Forms the key of the cache together with the id of the config that holds this entry.
  std::string Skin;
  Color Emission, EmissionX, EmissionY, EmissionZ, EmissionA;
  float EmissionIntensity = 0;
  float AmbientScale = 1;
  List<TextureOverride> TextureOverrides;

  // The retainer holds the loaded textures and may be null only while TextureOverrides is empty.
  void Apply(Ptr<Material> material, Ptr<Object> textureRetainer);
};

class ActorMaterialOverride : public DataAsset {
 public:
  struct Key {
    int32_t Id = 0;
  };
  struct ColorConfig {
    Key key;
    List<Ref<MaterialColors>> Entries;  // by skin
  };

  List<ColorConfig> _configs, _bulletConfigs;  // of actors, of bullets

  bool TryGetOverride(int32_t id, const std::string& skin, Ptr<MaterialColors>& colors) const;
  bool TryGetOverride(int32_t id, bool skeletal, Ptr<MaterialColors>& colors) const;

 private:
  void FillCache() const;

  // Mutable because the const lookups fill it on first use.
  mutable std::map<std::pair<int32_t, std::string>, Ref<MaterialColors>> cache;  // by id and skin
};

class AvatarSkinColors : public DataAsset {
 public:
  class General : public Object {
   public:
    int32_t Id = 0;
    std::string descriptions;
    Color color;
    SkinBlendMode blendMode = SkinBlendMode::Normal;
  };

  List<Ref<General>> _generalConfigs;

  bool TryGetOverride(int32_t id, Ptr<General>& general) const;

 private:
  // Filled by the first lookup; of several entries with one Id it keeps the first.
  mutable std::map<int32_t, Ref<General>> cache;
};

}  // namespace zarn
