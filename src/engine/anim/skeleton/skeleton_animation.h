#pragma once

#include "engine/anim/skeleton/skeleton_mesh.h"
#include "engine/anim/skeleton/skeleton_player.h"
#include "engine/gfx/renderer.h"

namespace zarn {

class SkeletonRenderSeparator;

// Another material in the place of one of the atlas's.
struct SkeletonMaterial {
  Ref<Material> original;
  Ref<Material> replacement;
};

// Shows a skeleton through the object's MeshRenderer, which it adds where there is none. While it is disabled it
// may be advanced and drawn by hand.
class SkeletonAnimation : public Component, public SkeletonPlayer {
 public:
  SkeletonUpdateMode updateWhenInvisible = SkeletonUpdateMode::FullUpdate;  // once it has left the screen
  bool singleSubmesh = false;        // everything is drawn with the first material
  bool premultipliesColors = false;  // of the vertices, by their alpha
  List<std::string> separatorSlotNames;  // where a separator begins a new part
  List<SkeletonMaterial> customMaterials;

  PROPERTY bool isVisible() const;  // to any camera, in one of its parts
  PROPERTY const List<SkeletonSubmesh>& submeshes() const { return drawn; }
  void BuildMesh();  // from the bones as they are

  // Gives these submeshes to the renderer of a part.
  HIDDEN void DrawPart(size_t index, MeshRenderer& renderer, std::span<const SkeletonSubmesh> part);
  HIDDEN void Awake() override;

 protected:
  void OnRebuilt() override;

 private:
  void Update() override;
  void LateUpdate() override { BuildMesh(); }
  void FollowVisibility();
  Ref<Material> MaterialOf(const SkeletonSubmesh& submesh) const;

  Ptr<MeshRenderer> renderer;
  std::vector<Ref<Mesh>> meshes;  // by part
  Ptr<SkeletonRenderSeparator> separator;
  List<SkeletonSubmesh> drawn;
  bool wasVisible = false;
};

// Draws a skeleton in parts, so that other things can stand between them. While it is enabled the skeleton's own
// renderer is off.
class SkeletonRenderSeparator : public Component {
 public:
  List<Ptr<MeshRenderer>> partsRenderers;
  // Each time the skeleton is drawn, with all of its submeshes.
  Delegate<void(const List<SkeletonSubmesh>&)> onRender;

  // Makes a child that draws the next part, so many sorting orders above the last one.
  Ptr<MeshRenderer> AddPartsRenderer(int sortingOrderIncrement = 5, std::string name = {});
  PROPERTY bool isVisible() const;

  HIDDEN void Draw(SkeletonAnimation& skeleton, const List<SkeletonSubmesh>& submeshes);
  HIDDEN void OnEnable() override { SwitchParts(true); }
  HIDDEN void OnDisable() override { SwitchParts(false); }

 private:
  void SwitchParts(bool areShown);
};

}  // namespace zarn
