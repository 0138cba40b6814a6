#pragma once

#include <string>

#include "engine/anim/curve/animation_curve.h"
#include "engine/assets/basic_assets.h"
#include "engine/core/ordered_map.h"
#include "engine/gfx/material.h"

namespace zarn {

struct BoneData {
  std::string name;
  std::string parent;  // one further up in the list; the first bone has none
  float x = 0, y = 0;
  float rotation = 0;  // in degrees
  float scaleX = 1, scaleY = 1;
};

struct SlotData {
  std::string name;
  std::string bone;
  std::string attachment;  // what it shows until an animation says otherwise; empty: nothing
  Color color{1, 1, 1, 1};
};

// Where pictures lie in the textures of some materials.
struct SkeletonRegion {
  int material = 0;
  Rect rect;  // in pixels, from the lower left
};

class SkeletonAtlas : public DataAsset {
 public:
  List<Ref<Material>> materials;
  OrderedMap<std::string, SkeletonRegion> regions;
  float pixelsPerUnit = 100;
};

struct SkeletonVertex {
  float x = 0, y = 0;  // in the space of the slot's bone
  float u = 0, v = 0;  // 0 to 1 within the region
};

struct SkeletonWeight {
  int bone = 0;        // by its place in the list
  float x = 0, y = 0;  // in the space of that bone
  float weight = 1;
};

// A picture that a slot can show: a rectangle, or with vertices any shape.
class SkeletonAttachment : public Object {
 public:
  std::string region;  // of an atlas; empty: the attachment's own name
  float x = 0, y = 0;  // of its middle, in the space of the slot's bone
  float rotation = 0;
  float scaleX = 1, scaleY = 1;
  float width = 0, height = 0;  // in units; 0: as in the atlas
  Color color{1, 1, 1, 1};

  List<SkeletonVertex> vertices;
  List<int> triangles;                  // three places in the list of vertices for each
  List<List<SkeletonWeight>> weights;   // for each vertex the bones that move it; empty: the slot's only

  // Found by `SkeletonData::Prepare`. Without them it isn't drawn.
  UNSAVED Ref<Material> material;
  UNSAVED Rect uv;
};

// What slots show, by the names of the slot and of the attachment.
class SkeletonSkin : public Object {
 public:
  std::string name;
  OrderedMap<std::string, OrderedMap<std::string, Ref<SkeletonAttachment>>> attachments;

  SkeletonSkin() = default;
  explicit SkeletonSkin(std::string name) : name(std::move(name)) {}
  Ref<SkeletonAttachment> Find(std::string_view slot, std::string_view attachment) const;
  void AddSkin(const SkeletonSkin& other);  // where both have something, the other's
};

// What a bone does in an animation, relative to its setup pose: turns and moves are added, scales multiplied. A
// curve without keys leaves its value alone.
struct BoneTimeline {
  std::string bone;
  AnimationCurve rotation, x, y, scaleX, scaleY;
  UNSAVED int index = -1;
};

struct AttachmentKey {
  float time = 0;
  std::string attachment;  // empty: nothing
};
struct SlotColorKey {
  float time = 0;
  Color color{1, 1, 1, 1};
};
struct SlotTimeline {
  std::string slot;
  List<AttachmentKey> attachments;
  List<SlotColorKey> colors;
  UNSAVED int index = -1;
};

struct DrawOrderKey {
  float time = 0;
  List<std::string> slots;  // all of them, from the back; empty: as in the data
};

struct SkeletonEvent {
  float time = 0;
  std::string name;
  std::string value;
};

class SkeletonMotion : public Object {
 public:
  std::string name;
  float duration = 0;  // in seconds
  List<BoneTimeline> bones;
  List<SlotTimeline> slots;
  List<DrawOrderKey> drawOrder;
  List<SkeletonEvent> events;
};

// A figure of bones that carry pictures, with its animations.
//
//   {$type: "SkeletonData", atlases: ["Actor/Hero.atlas"],
//    bones: [{name: "root"}, {name: "arm", parent: "root", x: 0.5, rotation: 90}],
//    slots: [{name: "arm", bone: "arm", attachment: "arm"}],
//    skins: [{name: "default", attachments: {arm: {arm: {region: "arm"}}}}],
//    animations: [{name: "wave", duration: 1, bones: [{bone: "arm", rotation: {keys: [[0, 0], [0.5, 30], [1, 0]]}}]}]}
class SkeletonData : public DataAsset {
 public:
  List<BoneData> bones;
  List<SlotData> slots;  // from the back to the front
  List<Ref<SkeletonSkin>> skins;
  List<Ref<SkeletonMotion>> animations;
  List<Ref<SkeletonAtlas>> atlases;
  List<Ref<DataAsset>> modifiers;  // whatever else belongs to the figure
  float defaultMix = 0;            // seconds in which one animation fades into the next

  // The one named "default", or else the first. It also has what other skins lack.
  PROPERTY Ref<SkeletonSkin> defaultSkin() const;
  PROPERTY bool requiresBlendModeMaterials() const;  // it is drawn with more than one material
  Ref<SkeletonSkin> FindSkin(std::string_view name) const;
  Ref<SkeletonMotion> FindAnimation(std::string_view name) const;

  // Looks up what stands by name in it. Happens once, on first use; what is missing is logged and left out.
  HIDDEN void Prepare();
  HIDDEN int FindBone(std::string_view name) const;  // -1 when there is none
  HIDDEN int FindSlot(std::string_view name) const;

 private:
  void PrepareAttachment(SkeletonAttachment& attachment, const std::string& name);

  bool isPrepared = false;
};

}  // namespace zarn
