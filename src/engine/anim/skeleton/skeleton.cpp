/*
 * Holds one posed figure: the constructor builds bones and slots from the data, Apply moves their
 * local values towards an animation, and UpdateWorldTransform turns those into the matrices that
 * LocalToWorld and PlaceOf read. A change of pose therefore shows in world values after the next
 * UpdateWorldTransform. Bones and slots stand in the same order as in the data, so the indices
 * that Prepare writes into timelines address them directly. They point into the data's lists,
 * which must not be resized while the skeleton lives.
 */
#include "engine/anim/skeleton/skeleton.h"

#include <algorithm>
#include <numbers>

#include "engine/core/format.h"
#include "engine/core/log.h"

namespace zarn {

namespace {

constexpr float radians = std::numbers::pi_v<float> / 180;

// The last key that has come; null before the first.
template <class Key> const Key* LatestOf(const List<Key>& keys, float time) {
  // Needs keys sorted by time. One step back from the first later key is the last one at or before
  // the moment: with keys at 0 and 0.5, a time of 0.5 gives the second.
  const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
  return next != keys.begin() ? &*(next - 1) : nullptr;
}

template <class Line> const Line* FindLine(const List<Line>& lines, int index) {
  const auto found = std::ranges::find(lines, index, &Line::index);
  return found != lines.end() ? &*found : nullptr;
}

// Before the first key its colour holds, after the last key that one's. The list must not be
// empty; ApplySlot checks this before it calls.
Color ColorAt(const List<SlotColorKey>& keys, float time) {
  const SlotColorKey* left = LatestOf(keys, time);
  if (left == nullptr) return keys.front().color;
  const SlotColorKey* right = left + 1;
  // Has to come before right is read, which in this case points past the end.
  if (left == &keys.back()) return left->color;
  // With keys at 1 and 3, a time of 1.5 gives a share of 0.25. The right key is later than the
  // moment, so the divisor is above 0.
  return Color::Lerp(left->color, right->color, (time - left->time) / (right->time - left->time));
}

}  // namespace

float SkeletonBone::worldRotation() const { return std::atan2(c, a) / radians; }

void SkeletonBone::MoveTo(Vector2 place) {
  if (!above) {
    x = place.x;
    y = place.y;
    return;
  }
  // Inverts the matrix of the bone above, as the last update left it. If that bone is turned by 90
  // degrees at the origin (a 0, b -1, c 1, d 0), the place (0, 2) becomes x 2 and y 0.
  const SkeletonBone& frame = *above;
  const float size = frame.a * frame.d - frame.b * frame.c;
  if (size == 0) return;  // it is squeezed to nothing
  const Vector2 way = place - frame.worldPosition();
  x = (way.x * frame.d - way.y * frame.b) / size;
  y = (way.y * frame.a - way.x * frame.c) / size;
}

Skeleton::Skeleton(Ref<SkeletonData> data) : ownData(std::move(data)) {
  ownData->Prepare();
  for (const BoneData& boneData : ownData->bones) {
    Own<SkeletonBone> bone = MakeOwn<SkeletonBone>();
    bone->data = &boneData;
    // The search covers just the bones built so far, so a parent stands earlier in ownBones than
    // its children; UpdateWorldTransform relies on that. A bone whose parent isn't found becomes a
    // root.
    bone->above = FindBone(boneData.parent);  // among those before it
    if (bone->above) {
      bone->above->below.push_back(bone);
    } else if (!boneData.parent.empty()) {
      Log(LogLevel::Error, "Skeleton",
          Format("{0}: there is no bone {1} before {2}", ownData->name(), boneData.parent, boneData.name));
    }
    ownBones.push_back(std::move(bone));
  }
  for (const SlotData& slotData : ownData->slots) {
    Own<SkeletonSlot> slot = MakeOwn<SkeletonSlot>();
    slot->data = &slotData;
    slot->carrier = FindBone(slotData.bone);
    ownSlots.push_back(std::move(slot));
  }
  SetToSetupPose();
  UpdateWorldTransform();
}

Ptr<SkeletonBone> Skeleton::FindBone(std::string_view name) const {
  const auto found = std::ranges::find_if(ownBones, [&](const auto& bone) { return bone->name() == name; });
  return found != ownBones.end() ? Ptr<SkeletonBone>(*found) : nullptr;
}

Ptr<SkeletonSlot> Skeleton::FindSlot(std::string_view name) const {
  const auto found = std::ranges::find_if(ownSlots, [&](const auto& slot) { return slot->name() == name; });
  return found != ownSlots.end() ? Ptr<SkeletonSlot>(*found) : nullptr;
}

// Weights are summed as given, not normalised: (2, 0) at 0.75 and (6, 0) at 0.25 make (3, 0). An
// index outside the list adds nothing.
Vector2 Skeleton::PlaceOf(const List<SkeletonWeight>& weights) const {
  Vector2 place;
  for (const SkeletonWeight& part : weights) {
    if (part.bone < 0 || static_cast<size_t>(part.bone) >= ownBones.size()) continue;
    place += ownBones[static_cast<size_t>(part.bone)]->LocalToWorld({part.x, part.y}) * part.weight;
  }
  return place;
}

void Skeleton::SetSkin(Ref<SkeletonSkin> skin) {
  ownSkin = std::move(skin);
  for (const Own<SkeletonSlot>& slot : ownSlots) ShowAttachment(*slot, slot->attachmentName);
}

void Skeleton::ShowAttachment(SkeletonSlot& slot, const std::string& name) {
  // The name is kept even if neither skin has it, so that a later SetSkin can look it up again.
  slot.attachmentName = name;
  slot.attachment = nullptr;
  if (name.empty()) return;
  if (ownSkin) slot.attachment = ownSkin->Find(slot.name(), name);
  const Ref<SkeletonSkin> standard = ownData->defaultSkin();
  if (!slot.attachment && standard) slot.attachment = standard->Find(slot.name(), name);
}

void Skeleton::SetAttachment(std::string_view slot, std::string_view attachment) {
  if (const Ptr<SkeletonSlot> found = FindSlot(slot)) ShowAttachment(*found, std::string(attachment));
}

void Skeleton::SetToSetupPose() {
  SetBonesToSetupPose();
  SetSlotsToSetupPose();
}

void Skeleton::SetBonesToSetupPose() {
  for (const Own<SkeletonBone>& bone : ownBones) {
    const BoneData& setup = *bone->data;
    bone->x = setup.x;
    bone->y = setup.y;
    bone->rotation = setup.rotation;
    bone->scaleX = setup.scaleX;
    bone->scaleY = setup.scaleY;
  }
}

void Skeleton::SetSlotsToSetupPose() {
  SetSetupOrder();
  for (const Own<SkeletonSlot>& slot : ownSlots) {
    slot->color = slot->data->color;
    ShowAttachment(*slot, slot->data->attachment);
  }
}

void Skeleton::UpdateWorldTransform() {
  SkeletonBone whole;
  whole.a = scaleX;
  whole.d = scaleY;
  // One pass is enough, because a parent stands before its children and already has its new
  // matrix. Roots hang from whole, which carries the scale or mirroring of the figure.
  for (const Own<SkeletonBone>& owned : ownBones) {
    SkeletonBone& bone = *owned;
    const float sine = std::sin(bone.rotation * radians), cosine = std::cos(bone.rotation * radians);
    const float a = cosine * bone.scaleX, b = -sine * bone.scaleY, c = sine * bone.scaleX, d = cosine * bone.scaleY;
    const SkeletonBone* frame = bone.above ? bone.above.Get() : &whole;
    bone.a = frame->a * a + frame->b * c;
    bone.b = frame->a * b + frame->b * d;
    bone.c = frame->c * a + frame->d * c;
    bone.d = frame->c * b + frame->d * d;
    const Vector2 place = frame->LocalToWorld({bone.x, bone.y});
    bone.worldX = place.x;
    bone.worldY = place.y;
  }
}

void Skeleton::Apply(const SkeletonMotion& motion, float time, float share, MixFrom from, const SkeletonMotion* next) {
  for (const BoneTimeline& line : motion.bones) {
    ApplyBone(line, time, share, from, next != nullptr ? FindLine(next->bones, line.index) : nullptr);
  }
  for (const SlotTimeline& line : motion.slots) {
    ApplySlot(line, time, share, from, next != nullptr ? FindLine(next->slots, line.index) : nullptr);
  }
  ApplyDrawOrder(motion, time, share >= 0.5f);
}

void Skeleton::ApplyBone(const BoneTimeline& line, float time, float share, MixFrom from, const BoneTimeline* next) {
  if (line.index < 0) return;
  SkeletonBone& bone = *ownBones[static_cast<size_t>(line.index)];
  const BoneData& setup = *bone.data;
  // With a setup rotation of 10, a curve value of 30 and a share of 0.5, wanted is 40: from Setup
  // the result is 25, from a present 20 it is 30. A curve that next moves too is applied whole,
  // because next then mixes away from it by its own share.
  const auto mix = [&](float& value, AnimationCurve BoneTimeline::*curve, float rest, auto combine) {
    if ((line.*curve).keys.empty()) return;
    const bool isHandedOver = next != nullptr && !(next->*curve).keys.empty();
    const float wanted = combine(rest, (line.*curve).Evaluate(time));
    const float start = from == MixFrom::Setup ? rest : value;
    value = start + (wanted - start) * (isHandedOver ? 1 : share);
  };
  mix(bone.rotation, &BoneTimeline::rotation, setup.rotation, std::plus<float>());
  mix(bone.x, &BoneTimeline::x, setup.x, std::plus<float>());
  mix(bone.y, &BoneTimeline::y, setup.y, std::plus<float>());
  mix(bone.scaleX, &BoneTimeline::scaleX, setup.scaleX, std::multiplies<float>());
  mix(bone.scaleY, &BoneTimeline::scaleY, setup.scaleY, std::multiplies<float>());
}

// What can't be mixed belongs to whoever has the larger share.
void Skeleton::ApplySlot(const SlotTimeline& line, float time, float share, MixFrom from, const SlotTimeline* next) {
  if (line.index < 0) return;
  SkeletonSlot& slot = *ownSlots[static_cast<size_t>(line.index)];
  if (!line.attachments.empty()) {
    // From a share of 0.5 the latest key decides, or the setup attachment before the first key.
    // Below that, Present keeps what is shown and Setup goes back to the setup attachment.
    const AttachmentKey* key = share >= 0.5f ? LatestOf(line.attachments, time) : nullptr;
    const bool keepsPresent = share < 0.5f && from == MixFrom::Present;
    const std::string& rest = keepsPresent ? slot.attachmentName : slot.data->attachment;
    const std::string shown = key != nullptr ? key->attachment : rest;
    if (shown != slot.attachmentName) ShowAttachment(slot, shown);
  }
  if (!line.colors.empty()) {
    const Color start = from == MixFrom::Setup ? slot.data->color : slot.color;
    const bool isHandedOver = next != nullptr && !next->colors.empty();
    slot.color = Color::Lerp(start, ColorAt(line.colors, time), isHandedOver ? 1 : share);
  }
}

void Skeleton::ApplyDrawOrder(const SkeletonMotion& motion, float time, bool isMain) {
  if (motion.drawOrder.empty()) return;
  const DrawOrderKey* key = isMain ? LatestOf(motion.drawOrder, time) : nullptr;
  // The same key as last time needs no rebuilding. With no key then or now, an order given to
  // SetDrawOrder stays.
  if (key == orderKey) return;
  if (key == nullptr || key->slots.empty()) {
    SetSetupOrder();
  } else {
    order.clear();
    for (const std::string& name : key->slots) {
      if (const Ptr<SkeletonSlot> slot = FindSlot(name)) order.push_back(slot);
    }
  }
  // Has to follow SetSetupOrder, which clears orderKey by way of SetDrawOrder.
  orderKey = key;
}

void Skeleton::SetDrawOrder(List<Ptr<SkeletonSlot>> slots) {
  order = std::move(slots);
  orderKey = nullptr;
}

void Skeleton::SetSetupOrder() { SetDrawOrder({ownSlots.begin(), ownSlots.end()}); }

}  // namespace zarn
