/*
 * Answers lookups by name in a figure's data and, in Prepare, stores the results that playing and
 * drawing need: timelines get the indices of their bones and slots, attachments their material and
 * texture coordinates. The constructor of Skeleton calls Prepare before it builds anything, since
 * a timeline's index is -1 until then. What can't be found is logged; its index stays negative, or
 * its attachment goes without a region.
 */
#include "engine/anim/skeleton/skeleton_data.h"

#include <algorithm>

#include "engine/core/format.h"
#include "engine/core/log.h"

namespace zarn {

namespace {

template <class T> int IndexOf(const List<T>& list, std::string_view name) {
  const auto found = std::ranges::find_if(list, [&](const T& item) { return item.name == name; });
  return found != list.end() ? static_cast<int>(found - list.begin()) : -1;
}

template <class T> Ref<T> FindNamed(const List<Ref<T>>& list, std::string_view name) {
  const auto found = std::ranges::find_if(list, [&](const Ref<T>& item) { return item && item->name == name; });
  return found != list.end() ? *found : nullptr;
}

}  // namespace

Ref<SkeletonAttachment> SkeletonSkin::Find(std::string_view slot, std::string_view attachment) const {
  const auto* ofSlot = attachments.Find(slot);
  const Ref<SkeletonAttachment>* found = ofSlot != nullptr ? ofSlot->Find(attachment) : nullptr;
  return found != nullptr ? *found : nullptr;
}

void SkeletonSkin::AddSkin(const SkeletonSkin& other) {
  for (const auto& [slot, ofSlot] : other.attachments) {
    // Adds or replaces one attachment at a time, so other names in the same slot stay.
    for (const auto& [attachmentName, attachment] : ofSlot) attachments[slot][attachmentName] = attachment;
  }
}

Ref<SkeletonSkin> SkeletonData::defaultSkin() const {
  const Ref<SkeletonSkin> named = FindSkin("default");
  return named || skins.empty() ? named : skins.front();
}

bool SkeletonData::requiresBlendModeMaterials() const {
  size_t count = 0;
  for (const Ref<SkeletonAtlas>& atlas : atlases) count += atlas ? atlas->materials.size() : 0;
  return count > 1;
}

Ref<SkeletonSkin> SkeletonData::FindSkin(std::string_view name) const { return FindNamed(skins, name); }
Ref<SkeletonMotion> SkeletonData::FindAnimation(std::string_view name) const { return FindNamed(animations, name); }
int SkeletonData::FindBone(std::string_view name) const { return IndexOf(bones, name); }
int SkeletonData::FindSlot(std::string_view name) const { return IndexOf(slots, name); }

void SkeletonData::Prepare() {
  // The flag is set before the work and later calls return here, so animations or skins added
  // after the first call aren't resolved by another.
  if (std::exchange(isPrepared, true)) return;
  const auto need = [this](int index, std::string_view kind, const std::string& wanted) {
    if (index < 0) Log(LogLevel::Error, "Skeleton", Format("{0} has no {1} {2}", name(), kind, wanted));
    return index;
  };
  for (const Ref<SkeletonMotion>& motion : animations) {
    for (BoneTimeline& line : motion->bones) line.index = need(FindBone(line.bone), "bone", line.bone);
    for (SlotTimeline& line : motion->slots) line.index = need(FindSlot(line.slot), "slot", line.slot);
  }
  for (const Ref<SkeletonSkin>& skin : skins) {
    for (const auto& [slot, ofSlot] : skin->attachments) {
      // Just reports a missing slot; its attachments are prepared all the same.
      need(FindSlot(slot), "slot", slot);
      for (const auto& [attachmentName, attachment] : ofSlot) PrepareAttachment(*attachment, attachmentName);
    }
  }
}

void SkeletonData::PrepareAttachment(SkeletonAttachment& attachment, const std::string& ownName) {
  const std::string& wanted = attachment.region.empty() ? ownName : attachment.region;
  for (const Ref<SkeletonAtlas>& atlas : atlases) {
    const SkeletonRegion* region = atlas->regions.Find(wanted);
    // A region whose material index is out of range counts as absent. The first atlas with a
    // usable one wins.
    if (region == nullptr || region->material < 0 || region->material >= atlas->materials.Count()) continue;
    attachment.material = atlas->materials[static_cast<size_t>(region->material)];
    // At 100 pixels per unit a region 200 pixels wide gives 2 units; a size set in the data stays.
    if (attachment.width == 0) attachment.width = region->rect.width / atlas->pixelsPerUnit;
    if (attachment.height == 0) attachment.height = region->rect.height / atlas->pixelsPerUnit;
    const Ref<Texture> texture = attachment.material ? attachment.material->mainTexture() : nullptr;
    // Without a texture the far edges of the region stand in for its size.
    const float wide = texture ? static_cast<float>(texture->width()) : region->rect.xMax();
    const float high = texture ? static_cast<float>(texture->height()) : region->rect.yMax();
    const Rect& rect = region->rect;
    // Pixels become fractions of the texture: x 64 and width 128 in a texture 512 wide give 0.125
    // and 0.25.
    attachment.uv = {rect.x / wide, rect.y / high, rect.width / wide, rect.height / high};
    return;
  }
  Log(LogLevel::Error, "Skeleton", Format("{0} has no region {1}", name(), wanted));
}

}  // namespace zarn
