#pragma once

#include <string>
#include <unordered_map>
#include <utility>

#include "app/render/light/light_info.h"
#include "app/render/light/mesh_builder.h"
#include "app/render/material/loaded_stages.h"
#include "framework/core/singleton_behaviour.h"

namespace zarn {

// What the objects of a stage share: materials above all, so that equal things are drawn at once.
class MapResourceManager : public Moxa::ShortTermSingleton<MapResourceManager> {
 public:
  using Shape = Light2D::MeshBuilder::Shape;

  Ref<LoadedStages> Retainer;
  Ref<Material> UnlitMat;
  Ref<Material> LightMapMat;
  Ref<Mesh> QuadMesh;

  void SetRetainer(Ref<LoadedStages> retainer) { Retainer = std::move(retainer); }
  // What is seen of a stage, and its logic. Either may be missing.
  HIDDEN std::pair<Ptr<GameObject>, Ptr<GameObject>> InstanciateLevel(const std::string& level);

  // For everything that looks like this. Null without an UnlitMat.
  HIDDEN Ref<Material> GetSharedUnlitMat(Ref<Texture> mask, Color tint, const Shape& shape);
  static Ref<Material> GetSharedUnlitMat(Ref<Texture> mask, Color tint, Ptr<Component> component);
  // Changes a material that only its caller uses; otherwise the caller gets another one.
  HIDDEN static void ModifyUnlitMaterial(Ref<Material>& material, Ref<Texture> mask, Color tint, Ptr<Component> component);
  static void UpdateMaterial(Ref<Material> material, Color tint, Ref<Texture> mask, Light2D::MeshBuilder::ShapeType shape);

  HIDDEN const List<Ref<Material>>* TryGetSharedZarnLightMat(const LightInfo& light) const;  // null: none yet
  HIDDEN void AddSharedZarnLightMat(const LightInfo& light, List<Ref<Material>> materials);

 private:
  struct Look {
    Ref<Texture> mask;
    Color tint;
    Shape shape;
    bool operator==(const Look&) const = default;
    struct Hash {
      size_t operator()(const Look& look) const;
    };
  };
  struct MaterialRef {
    Ref<zarn::Material> Material;
    int32_t RefCount = 0;
  };
  void ModifyUnlitMaterialImpl(Ref<Material>& material, const Look& look);

  int32_t _unlitId = 0;
  std::unordered_map<Look, MaterialRef, Look::Hash> UnlitMaterialCache;
  std::unordered_map<int32_t, Look> lookOfMaterial;  // by its id
  std::unordered_map<LightInfo, List<Ref<Material>>, LightInfo::Hash> _sharedZarnLightMaterial;
};

}  // namespace zarn
