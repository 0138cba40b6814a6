#pragma once

#include "app/battle/actor/resource_retainer.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "engine/gfx/renderer.h"

namespace zarn {

// An actor drawn frame by frame: each frame is a mesh, and the number of a texture in the families of the
// actor's looks.
class PaletteFrameVisual : public ActorVisualBase {
 public:
  static constexpr const char* DEFAULT_SKIN = "02";

  // How far a clip has come.
  struct AnimationState {
    Ptr<PaletteAnimation> CurAnimation;
    float _time = 0;
    bool IsLoop = false;

    float Time() const { return _time; }
    void SetTime(float time);
    float NormalizedTime() const;
    void SetNormalizedTime(float part);
    int32_t CurrentFrame() const;  // -1 without a clip
    void SetAnim(Ptr<PaletteAnimation> animation);
  };

  Ptr<MeshFilter> _meshFilter;      // of the template, or of the object
  Ptr<MeshRenderer> _meshRenderer;
  UNSAVED AnimationState State;
  UNSAVED Ptr<PaletteTextureFamily> MainTextrues, ExtraTextures, Extra2Textures;

  PROPERTY std::string Skin() const override { return _skin; }
  PROPERTY bool Loop() const override { return State.IsLoop; }
  void SetLoop(bool loop) override { State.IsLoop = loop; }
  bool SetAlpha(float alpha) override { return SetMaterialAlphaScale(OwnMaterial(), alpha); }
  using ActorVisualBase::SetSkin;
  void SetSkin(const SkinReplaceInfo& skin) override;
  bool SetOutlineColor(Color color) override;
  bool SetSortingOrder(int32_t layer, int32_t order) override;
  bool GetSortingOrder(int32_t& layer, int32_t& order) const override;
  bool SetRendererVisible(bool visible) override;
  void Init(Ptr<ActionLogicGroup> group) override;
  void UpdateAnimation(float delta) override { Show(State.Time() + delta); }
  void SetAnimationTime(float time) override { Show(time); }
  void SetCurrentAnimation(const std::string& name, std::optional<bool> loop = {}) override;
  HIDDEN void SetCurrentAnimation(Ptr<PaletteAnimation> animation, bool loop);
  float GetCurrentAnimationDuration() const override;
  PROPERTY float CurrentAnimationDuration() const { return GetCurrentAnimationDuration(); }
  float GetAnimationDuration(const std::string& name) const override;

  // What `Init` does for the picture: the material of the group's role, and its textures.
  void InitRenderer(Ptr<ActionLogicGroup> group);
  // Of the role, by name. The second one leaves the place as it is when there is none.
  void SetTextureFamily(Ptr<PaletteTextureFamily>& family, const std::string& name) { family = FindFamily(name); }
  bool TrySetTextureFamily(Ptr<PaletteTextureFamily>& family, const std::string& name);
  void WarmupTextureGroup(const std::string& groupName);
  void ResetPosition();

  HIDDEN void OnWillRender() override;
  HIDDEN void OnDestroy() override;

 private:
  void TakeMaterial(const Ref<Material>& source);
  Ref<Material> OwnMaterial() const { return _meshRenderer ? _meshRenderer->sharedMaterial() : nullptr; }
  Ptr<PaletteTextureFamily> FindFamily(const std::string& name) const;
  void Show(float time);
  void Clear();

  PaletteAnimation::FrameInfo _curFrame;
  std::string _animationRoleName, _skin;
};

}  // namespace zarn
