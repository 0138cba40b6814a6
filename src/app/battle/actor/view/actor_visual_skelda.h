#pragma once

#include "app/battle/actor/view/actor_visual_base.h"
#include "engine/anim/skeleton/skeleton_player.h"

namespace zarn {

class MeshRenderer;
class SkeletonAnimation;
class SkeletonRenderSeparator;

// Shows an actor by its skeleton, which moves with the actor's actions.
class ActorVisualSkelda : public ActorVisualBase {
 public:
  // Keeps a skeleton up to date beyond what is needed off the screen, until it is cancelled.
  struct UpdateOverrideHandle {
    Ptr<ActorVisualSkelda> SkeldaVisual;
    uint32_t Version = 0;  // 0: none
    SkeletonUpdateMode Mode = SkeletonUpdateMode::Nothing;

    void Cancel();
    friend bool operator==(const UpdateOverrideHandle& a, const UpdateOverrideHandle& b) {
      return a.Version == b.Version && a.Mode == b.Mode;
    }
  };
  // Is told where a slot of the skeleton is drawn.
  class ILayerFollower {
   public:
    virtual ~ILayerFollower() = default;
    virtual void SetLayer(int32_t layer, int32_t order) = 0;
  };

  Ptr<MeshRenderer> m_meshRenderer;
  Ptr<SkeletonRenderSeparator> Separator;
  Ptr<SkeletonAnimation> SkeletonAnim;
  std::string ModelNameRes;
  UNSAVED List<std::string> MixSkins;

  PROPERTY std::string Skin() const override;
  PROPERTY bool Loop() const override;
  void SetLoop(bool loop) override;
  bool SetAlpha(float alpha) override;
  using ActorVisualBase::SetSkin;
  void SetSkin(const SkinReplaceInfo& skin) override;
  bool SetOutlineColor(Color color) override;
  bool SetSortingOrder(int32_t layer, int32_t order) override;
  bool GetSortingOrder(int32_t& layer, int32_t& order) const override;
  bool SetRendererVisible(bool visible) override;
  void UpdateAnimation(float delta) override;
  void SetAnimationTime(float time) override;
  void SetCurrentAnimation(const std::string& name, std::optional<bool> loop = {}) override;

  virtual void SetMixAnimation(int32_t track, const std::string& name, bool loop);  // without a name it ends
  void SetChangeEmptyAction(bool change);  // from one animation to the next by way of the setup pose
  virtual UpdateOverrideHandle OverwriteUpdateMode(SkeletonUpdateMode mode);
  HIDDEN virtual void CancelUpdateMode(const UpdateOverrideHandle& handle);

  // A bone follows an actor or a transform, with so many units a second at most. With `updateOutOfScreen` it does so
  // where nobody sees it, too.
  virtual void BindFollowData(const std::string& bone, Ptr<ActorBase> actor, ActorBindPos place, Vector3 offset = {},
                              float maxSpeed = 100000000, bool updateOutOfScreen = false);
  virtual void BindFollowData(const std::string& bone, Ptr<Transform> target, Vector3 offset = {},
                              float maxSpeed = 100000000, bool updateOutOfScreen = false);
  virtual void UnBindFollowData(const std::string& bone);
  bool SetBonePos(const std::string& bone, Vector3 position);  // false when there is none

  void AddLayerTracker(const std::string& slot, Ptr<ILayerFollower> follower);
  void RemoveLayerTrackers(const std::string& slot, Ptr<ILayerFollower> follower);

  void SetSkinColor(const std::string& property, int32_t colorId);
  void SetMixSkin();
  void UISetMixSkin(const List<std::string>& names) { MixSkins = names, SetMixSkin(); }
  void ChangeSkeldaTexture(const std::string& main, const std::string& extra, const std::string& extra2, const std::string& extra3);
  void ChangeSkeldaMainTexture(const std::string& main);
};

}  // namespace zarn
