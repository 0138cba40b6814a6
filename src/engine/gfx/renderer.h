#pragma once

#include <string>

#include "engine/gfx/material.h"
#include "engine/gfx/mesh.h"
#include "engine/scene/component.h"

namespace zarn {

// Base of everything that is drawn. Each material slot draws one submesh.
//
// A new kind answers `Describe` and `LocalBounds`. One that overrides OnEnable, OnDisable or OnDestroy calls
// these here too.
class Renderer : public Component {
 public:
  int sortingLayerID = 0;
  int sortingOrder = 0;      // within the layer
  int rendererPriority = 0;
  uint32_t renderingLayerMask = 1;
  // Of a canvas: its parts draw in their own order, with nothing of another canvas between them. Everything
  // else has 0 in both.
  UNSAVED int sortingGroup = 0;
  UNSAVED int hierarchyOrder = 0;

  PROPERTY std::string sortingLayerName() const;
  void SetSortingLayerName(std::string_view name);

  List<Ref<Material>> sharedMaterials;
  PROPERTY Ref<Material> sharedMaterial() const;  // the first one
  void SetSharedMaterial(Ref<Material> material);
  // Of this renderer alone: the first use makes copies.
  PROPERTY List<Ref<Material>> materials();
  void SetMaterials(List<Ref<Material>> materials) { sharedMaterials = std::move(materials); }
  PROPERTY Ref<Material> material();
  void SetMaterial(Ref<Material> material) { SetSharedMaterial(std::move(material)); }

  // Values that go before those of the materials, without a copy. Renderers with equal ones are still drawn
  // together.
  HIDDEN PropertySheet& Properties() { return properties; }
  HIDDEN const PropertySheet& Properties() const { return properties; }
  // Values that belong to the material, although others may share it: the texture of an image, the outline of a text.
  // Once the material is this renderer's alone they are found in there, where animations change them.
  HIDDEN void SetMaterialValue(PropertyId id, PropertyValue value);
  HIDDEN void RemoveMaterialValue(PropertyId id);
  HIDDEN const PropertySheet& MaterialValues(PropertyId id) const;  // where the value is found
  HIDDEN const PropertySheet* BesideMaterial(const Material& material) const;  // null in one that is its own

  PROPERTY Bounds bounds() const;   // in the world
  PROPERTY bool isVisible() const { return isSeen; }  // to any camera, in the latest frame

  // What it draws right now.
  struct HIDDEN Shape {
    const Mesh* mesh = nullptr;  // lives at least until the end of the frame; null: nothing
    Matrix4x4 matrix;            // to the world
    Color tint{1, 1, 1, 1};      // multiplies the colours of the vertices
  };
  HIDDEN virtual Shape Describe() const = 0;
  HIDDEN virtual Bounds LocalBounds() const = 0;
  // Where it stands for sorting by distance. All parts of a canvas answer with the canvas's place.
  HIDDEN virtual Vector3 SortPoint() const { return bounds().center; }
  // In pixels of the screen instead of the world: seen by no camera, drawn after all of them.
  HIDDEN virtual bool IsOverlay() const { return false; }

  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

  HIDDEN bool IsOnLayer(int objectLayers) const;           // a mask
  HIDDEN static std::vector<Ptr<Renderer>> Enabled();  // in the order of creation
  // A camera sees it in this frame. Those that none has seen when the frame ends become invisible.
  HIDDEN void MarkSeen();
  HIDDEN static void EndFrame();

 private:
  bool OwnsMaterial() const;  // the first one

  PropertySheet properties;
  PropertySheet besideMaterial;
  List<Ref<Material>> ownCopies;  // those of sharedMaterials that were made here
  bool isSeen = false;
  int seenInFrame = -1;
};

// Draws a mesh that it is given.
class MeshFilter : public Component {
 public:
  Ref<Mesh> sharedMesh;
  PROPERTY Ref<Mesh> mesh();  // of this filter alone: the first use makes a copy
  void SetMesh(Ref<Mesh> mesh) { sharedMesh = std::move(mesh); }

 private:
  Ref<Mesh> ownCopy;
};

// Draws the mesh of the object's MeshFilter.
class MeshRenderer : public Renderer {
 public:
  HIDDEN Shape Describe() const override;
  HIDDEN Bounds LocalBounds() const override;

 private:
  const Mesh* FindMesh() const;
  mutable Ptr<MeshFilter> filter;
};

}  // namespace zarn
