#pragma once

#include "engine/gfx/sprite.h"
#include "engine/ui/graphics/graphic.h"
#include "engine/ui/layout/layout_group.h"

namespace zarn {

// Shows a sprite, or without one a rectangle of its colour.
class Image : public Graphic, public ILayoutElement {
 public:
  enum class Type {
    Simple,  // stretched
    Sliced,  // the sprite's border keeps its size, only what is between is stretched
    Tiled,   // the same, but repeated
    Filled,  // only a part of it is seen
  };
  enum class FillMethod { Horizontal, Vertical, Radial90, Radial180, Radial360 };

  SAVED PROPERTY Ref<Sprite> sprite() const { return ownSprite; }
  void SetSprite(Ref<Sprite> sprite);
  SAVED PROPERTY Type type() const { return ownType; }
  void SetType(Type type) { Write(ownType, type); }
  SAVED PROPERTY bool preserveAspect() const { return keepsAspect; }  // of the sprite, unless it is sliced or tiled
  void SetPreserveAspect(bool preserve) { Write(keepsAspect, preserve); }
  SAVED PROPERTY bool fillCenter() const { return hasCenter; }  // what a sliced or tiled one has between its borders
  void SetFillCenter(bool fill) { Write(hasCenter, fill); }
  SAVED PROPERTY float pixelsPerUnitMultiplier() const { return density; }  // borders and tiles shrink by this
  void SetPixelsPerUnitMultiplier(float multiplier) { Write(density, multiplier); }

  SAVED PROPERTY FillMethod fillMethod() const { return method; }
  void SetFillMethod(FillMethod value) { Write(method, value); }
  // Where filling starts: at a side, or for Radial90 in a corner.
  SAVED PROPERTY Alignment fillOrigin() const { return origin; }
  void SetFillOrigin(Alignment value) { Write(origin, value); }
  SAVED PROPERTY bool fillClockwise() const { return isClockwise; }
  void SetFillClockwise(bool clockwise) { Write(isClockwise, clockwise); }
  SAVED PROPERTY float fillAmount() const { return amount; }  // 0 to 1
  void SetFillAmount(float fill);

  void SetNativeSize();  // that of the sprite

  PROPERTY Ref<Texture> mainTexture() const override;
  HIDDEN void PopulateMesh(MeshBuilder& mesh) override;
  HIDDEN float MinSize(int) const override { return 0; }
  HIDDEN float PreferredSize(int axis) const override;

 private:
  template <class T> void Write(T& field, T value) {
    if (field == value) return;
    field = value;
    SetVerticesDirty();
    MarkLayout();
  }
  void MarkLayout() const;

  float PixelsPerUnit() const;  // of the canvas
  Vector2 NativeSize() const;
  Rect Place() const;           // that the sprite fills
  void AddPatches(MeshBuilder& mesh) const;
  void AddFilled(MeshBuilder& mesh) const;

  Ref<Sprite> ownSprite;
  Type ownType = Type::Simple;
  bool keepsAspect = false;
  bool hasCenter = true;
  float density = 1;
  FillMethod method = FillMethod::Radial360;
  Alignment origin = Alignment::LowerCenter;
  bool isClockwise = true;
  float amount = 1;
};

// Shows a part of any texture.
class RawImage : public Graphic {
 public:
  SAVED PROPERTY Ref<Texture> texture() const { return ownTexture; }
  void SetTexture(Ref<Texture> texture);
  SAVED PROPERTY Rect uvRect() const { return part; }  // the whole texture is 0, 0, 1, 1
  void SetUvRect(const Rect& uv);
  void SetNativeSize();  // a unit for each pixel

  PROPERTY Ref<Texture> mainTexture() const override { return ownTexture; }
  HIDDEN void PopulateMesh(MeshBuilder& mesh) override;

 private:
  Ref<Texture> ownTexture;
  Rect part{0, 0, 1, 1};
};

}  // namespace zarn
