#pragma once

#include "engine/anim/skeleton/skeleton_data.h"

namespace zarn {

// A bone of one figure. Its place in the skeleton is (a b; c d) and (worldX, worldY): whoever writes that moves the
// picture until the next update, but no bones below.
class SkeletonBone : public Object {
 public:
  // Relative to the bone above.
  float x = 0, y = 0;
  float rotation = 0;
  float scaleX = 1, scaleY = 1;

  float a = 1, b = 0, c = 0, d = 1;
  float worldX = 0, worldY = 0;

  PROPERTY const std::string& name() const { return data->name; }
  PROPERTY Ptr<SkeletonBone> parent() const { return above; }
  PROPERTY const List<Ptr<SkeletonBone>>& children() const { return below; }
  PROPERTY Vector2 worldPosition() const { return {worldX, worldY}; }
  PROPERTY float worldRotation() const;  // of its x axis, in degrees
  PROPERTY float worldScaleX() const { return std::hypot(a, c); }
  PROPERTY float worldScaleY() const { return std::hypot(b, d); }
  Vector2 LocalToWorld(Vector2 point) const {
    return {a * point.x + b * point.y + worldX, c * point.x + d * point.y + worldY};
  }
  // Moves it, with everything below, to a place in the skeleton. The next update of the bones shows it.
  void MoveTo(Vector2 worldPosition);

 private:
  friend class Skeleton;
  const BoneData* data = nullptr;
  Ptr<SkeletonBone> above;
  List<Ptr<SkeletonBone>> below;
};

class SkeletonSlot : public Object {
 public:
  Ref<SkeletonAttachment> attachment;  // null: it shows nothing
  Color color{1, 1, 1, 1};

  PROPERTY const std::string& name() const { return data->name; }
  PROPERTY Ptr<SkeletonBone> bone() const { return carrier; }

 private:
  friend class Skeleton;
  const SlotData* data = nullptr;
  Ptr<SkeletonBone> carrier;
  std::string attachmentName;
};

// One figure in its present pose.
class Skeleton : public Object {
 public:
  explicit Skeleton(Ref<SkeletonData> data);

  float scaleX = 1, scaleY = 1;  // below 0 it is mirrored

  PROPERTY const Ref<SkeletonData>& data() const { return ownData; }
  PROPERTY Ref<SkeletonSkin> skin() const { return ownSkin; }
  // Slots go on showing what they show, as the new skin has it. Null: the default one.
  void SetSkin(Ref<SkeletonSkin> skin);
  void SetSkinByName(std::string_view name) { SetSkin(ownData->FindSkin(name)); }

  Ptr<SkeletonBone> FindBone(std::string_view name) const;
  Ptr<SkeletonSlot> FindSlot(std::string_view name) const;
  PROPERTY List<Ptr<SkeletonBone>> bones() const { return {ownBones.begin(), ownBones.end()}; }
  PROPERTY const List<Ptr<SkeletonSlot>>& drawOrder() const { return order; }  // from the back
  void SetDrawOrder(List<Ptr<SkeletonSlot>> slots);

  // Where bones take a point by their weights, in the skeleton.
  HIDDEN Vector2 PlaceOf(const List<SkeletonWeight>& weights) const;

  void SetAttachment(std::string_view slot, std::string_view attachment);  // empty: nothing
  void SetToSetupPose();
  void SetBonesToSetupPose();
  void SetSlotsToSetupPose();
  void UpdateWorldTransform();

  // Moves it towards a moment of an animation. With a share of 0 what the animation moves goes back to the setup
  // pose, with 1 it is all the animation's; `from` says what the rest is. What the next animation moves too is left
  // to it whole: it will take its own share.
  enum class HIDDEN MixFrom : uint8_t { Setup, Present };
  HIDDEN void Apply(const SkeletonMotion& motion, float time, float share, MixFrom from,
                    const SkeletonMotion* next = nullptr);

 private:
  void ShowAttachment(SkeletonSlot& slot, const std::string& name);
  void ApplyBone(const BoneTimeline& line, float time, float share, MixFrom from, const BoneTimeline* next);
  void ApplySlot(const SlotTimeline& line, float time, float share, MixFrom from, const SlotTimeline* next);
  void ApplyDrawOrder(const SkeletonMotion& motion, float time, bool isMain);
  void SetSetupOrder();

  const Ref<SkeletonData> ownData;
  Ref<SkeletonSkin> ownSkin;
  std::vector<Own<SkeletonBone>> ownBones;
  std::vector<Own<SkeletonSlot>> ownSlots;
  List<Ptr<SkeletonSlot>> order;
  const DrawOrderKey* orderKey = nullptr;  // that the order comes from
};

}  // namespace zarn
