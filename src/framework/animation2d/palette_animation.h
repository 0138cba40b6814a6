#pragma once

#include <cstdint>
#include <string>

#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"
#include "engine/gfx/material.h"
#include "engine/gfx/mesh.h"

namespace zarn::Moxa::Animation2DEditor {

// A state of whatever plays animations.
class IAnimState {
 public:
  virtual ~IAnimState() = default;
  PROPERTY virtual const std::string& Name() const = 0;
  PROPERTY virtual float time() const = 0;
  PROPERTY virtual float normalizedTime() const = 0;
  PROPERTY virtual float speed() const = 0;
  virtual void SetSpeed(float speed) = 0;
};

// What clips of one look are drawn with.
struct ActorAnimationClipContext {
  struct TextureEntry {
    std::string propertyName;  // of the material
    Ref<Texture> texture;
    bool operator==(const TextureEntry&) const = default;
  };

  std::string AnimationRoleName;
  Ref<Material> material;
  List<TextureEntry> textures;

  bool Compare(const ActorAnimationClipContext& other) const {
    return material == other.material && textures == other.textures;
  }
  bool operator==(const ActorAnimationClipContext& other) const { return Compare(other); }
};

// A clip whose frames are meshes with a number of a texture. Which texture that is depends on the actor's
// looks: see PaletteTextureFamily.
class PaletteAnimation : public DataAsset {
 public:
  static constexpr int32_t FrameRate = 60;

  struct FrameInfo {
    Ref<Mesh> mesh;
    uint16_t textureIdx = 0;
  };

  uint16_t TotalFrameCount = 0;
  float Scale = 1;
  List<FrameInfo> Frames;
  List<uint16_t> Indeces;  // for each of Frames the last frame that shows it, ascending
  ActorAnimationClipContext Context;

  void Init(List<FrameInfo> frames, List<uint16_t> indeces, ActorAnimationClipContext context, float scale,
            uint16_t totalFrameCount);
  PROPERTY float Duration() const { return static_cast<float>(TotalFrameCount) / FrameRate; }
  FrameInfo GetFrame(int32_t frameCount) const;  // goes round, in both directions
  int32_t FindFrameInfoIdx(int32_t idx) const;   // -1 without frames
};

}  // namespace zarn::Moxa::Animation2DEditor
