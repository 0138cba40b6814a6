#pragma once

#include "app/battle/actor/view/actor_visual_base.h"
#include "engine/anim/skeleton/skeleton_player.h"
#include "engine/core/delegate.h"
#include "engine/core/ordered_map.h"
#include "engine/core/task.h"

namespace zarn {

class MeshRenderer;
class SkeletonExtConfig;
class SkeletonAnimation;
class SkeletonRenderSeparator;
struct SkeletonSubmesh;

// Shows an actor by its skeleton, which moves with the actor's actions. The skeleton's component stays disabled:
// this one advances it, and on small devices only in every second frame.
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
  struct LayerTracker {
    Ptr<SkeletonSlot> Slot;
    Ptr<ILayerFollower> Follower;
    int32_t idx = -1;  // in the order of drawing
  };
  // What a bone follows.
  class TransData : public Object {
   public:
    Ptr<Transform> trans;
    Vector3 offset;
    float maxSpeed = 0;  // units a second
    Vector3 prevWorldPos;
    UpdateOverrideHandle updateModeWhenInvisible;

    virtual Vector3 GetWorldPos() const { return trans ? trans->position() + offset : prevWorldPos; }
  };
  class TransDataForLogic : public TransData {
   public:
    Ptr<ActorBase> targetActor;
    ActorBindPos actorBindPos = ActorBindPos::Origin;

    Vector3 GetWorldPos() const override;
  };

  static constexpr SkeletonUpdateMode DEFAULT_UPDATE_MODE = SkeletonUpdateMode::OnlyAnimationStatus;

  Ptr<MeshRenderer> m_meshRenderer;
  Ptr<SkeletonRenderSeparator> Separator;
  Ptr<SkeletonAnimation> SkeletonAnim;
  std::string ModelNameRes;
  UNSAVED List<std::string> MixSkins;
  UNSAVED OrderedMap<std::string, Ref<TransData>> FollowData;  // by bone

  PROPERTY std::string Skin() const override;
  PROPERTY bool Loop() const override;
  void SetLoop(bool loop) override;
  void SetCastShadow(bool cast) override;
  bool SetAlpha(float alpha) override;
  using ActorVisualBase::SetSkin;
  void SetSkin(const SkinReplaceInfo& skin) override;
  bool SetOutlineColor(Color color) override;
  bool SetSortingOrder(int32_t layer, int32_t order) override;
  bool GetSortingOrder(int32_t& layer, int32_t& order) const override;
  bool SetRendererVisible(bool visible) override;
  void SetLitType(ActorLitType type) override;
  void Init(Ptr<ActionLogicGroup> group) override;
  void UpdateAnimation(float delta) override;
  void SetAnimationTime(float time) override;
  void SetCurrentAnimation(const std::string& name, std::optional<bool> loop = {}) override;
  float GetCurrentAnimationDuration() const override { return GetAnimationDuration(m_curAnimName); }
  float GetAnimationDuration(const std::string& name) const override;
  void OnTeleport() override;

  virtual void SetMixAnimation(int32_t track, const std::string& name, bool loop);  // without a name it ends
  // From one animation to the next by way of the setup pose.
  void SetChangeEmptyAction(bool change) { m_changeEmptyAction = change; }
  virtual UpdateOverrideHandle OverwriteUpdateMode(SkeletonUpdateMode mode);
  HIDDEN virtual void CancelUpdateMode(const UpdateOverrideHandle& handle);

  // A bone follows an actor or a transform, with so many units a second at most. With `updateOutOfScreen` it does so
  // where nobody sees it, too. Not online.
  virtual void BindFollowData(const std::string& bone, Ptr<ActorBase> actor, ActorBindPos place, Vector3 offset = {},
                              float maxSpeed = 100000000, bool updateOutOfScreen = false);
  virtual void BindFollowData(const std::string& bone, Ptr<Transform> target, Vector3 offset = {},
                              float maxSpeed = 100000000, bool updateOutOfScreen = false);
  virtual void UnBindFollowData(const std::string& bone);
  bool SetBonePos(const std::string& bone, Vector3 position);  // false when there is none

  // While the skeleton is drawn in parts. One follower for each slot.
  void AddLayerTracker(const std::string& slot, Ptr<ILayerFollower> follower);
  void RemoveLayerTrackers(const std::string& slot, Ptr<ILayerFollower> follower);

  void SetSkinColor(const std::string& property, int32_t colorId);
  void SetMixSkin();
  void UISetMixSkin(const List<std::string>& names) { MixSkins = names, SetMixSkin(); }
  void ChangeSkeldaTex(Ptr<Texture> main, Ptr<Texture> extra, Ptr<Texture> extra2, Ptr<Texture> extra3);
  void ChangeSkeldaTexture(const std::string& main, const std::string& extra, const std::string& extra2,
                           const std::string& extra3);
  void ChangeSkeldaMainTexture(const std::string& main);
  void ChangeSkeldaTextureAsync(std::string main, std::string extra, std::string extra2, std::string extra3,
                                Delegate<void()> onFinish = nullptr);

  PROPERTY bool SeparatorEnabled() const { return isSeparated; }
  void SetSeparatorEnabled(bool isEnabled) { isSeparated = isEnabled; }

  HIDDEN void Awake() override;
  HIDDEN void LateUpdate() override;
  HIDDEN void OnWillRender() override;
  HIDDEN void ClenUp() override;

 private:
  Ptr<Skeleton> Bones() const;
  Ref<Material> MainMaterial() const;
  template <class F> void ForMaterials(F&& call) const;
  void InitSeparator();
  void InstanciateMaterials();
  void InitRibbons();
  void RefreshUpdateMode();
  void StaggerUpdates();
  void Follow(const std::string& bone, Ref<TransData> data, Vector3 offset, float maxSpeed, bool updateOutOfScreen);
  void FollowBones();
  void OnHandleRender(const List<SkeletonSubmesh>& submeshes);
  Task<> LoadTextures(List<std::string> names, Delegate<void()> onFinish);

  Ref<SkeletonExtConfig> _extConfig;
  bool isSeparated = false;
  std::string m_curAnimName;
  bool m_changeEmptyAction = false;
  int8_t _skipLateUpdate = 100, _skipUpdate = 100;  // see IsTurn
  List<UpdateOverrideHandle> _updateModeSettings;
  uint32_t _updateModeVersion = 1;
  std::optional<UpdateOverrideHandle> _firstUpdate;  // until the first one for a new actor
  List<LayerTracker> layerTrackers;
  // They hold textures: those that take the place of the skeleton's own, and those that colours bring along.
  const Ref<Object> ownTextures = MakeRef<Object>(), _skinTextureRetainer = MakeRef<Object>();
};

}  // namespace zarn
