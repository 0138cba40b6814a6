/*
 * Drives clips that animate one property of a component, packed into a Vector4 whatever its real
 * type. An AnimatedProperty supplies the functions to find, read and write it, while the clip's
 * ClipData works out the numbers. OnEnter looks up the targets and records the first one's value,
 * OnUpdate moves the data along and writes it, and OnReverse writes the recorded value back. Later
 * callbacks use the targets that OnEnter found and do nothing when there are none.
 */
#include "app/cutscene/value_clips.h"

#include "engine/ui/canvas_group.h"
#include "engine/ui/graphics/mesh_text.h"
#include "framework/extension/rect_ui_extension.h"
#include "host/utility/trans_query.h"

namespace zarn::Vantor::ActionClips {
namespace {

// Adds the component when the object lacks it, so merely entering such a clip can change the
// object.
template <class T> Ptr<Component> FindPart(GameObject& object) { return object.GetOrAddComponent<T>(); }
// Nothing is added here, so an object without a graphic gives no target.
Ptr<Component> FindGraphic(GameObject& object) { return object.GetComponent<Graphic>(); }  // there are many kinds of them
Ptr<Component> FindRect(GameObject& object) { return RectOf(object); }

// The cast to a reference throws std::bad_cast on a mismatch, so find has to return the type that
// read and write expect.
template <class T> T& As(Component& target) { return dynamic_cast<T&>(target); }
// The fourth number is padding, which Join drops again on the way back.
Vector4 Spread(Vector3 values) { return {values.x, values.y, values.z, 0}; }
Vector3 Join(Vector4 values) { return {values.x, values.y, values.z}; }

}  // namespace

const AnimatedProperty canvasGroupAlpha{
    FindPart<CanvasGroup>, [](Component& target) { return Vector4(As<CanvasGroup>(target).alpha(), 0, 0, 0); },
    [](Component& target, Vector4 values) { As<CanvasGroup>(target).SetAlpha(values.x); },
    [](const ClipData& data) { return "[Canvas]\nAlpha " + static_cast<const ClipDataFloat&>(data).GetSimpleInfo(); }};

const AnimatedProperty graphicColor{FindGraphic, [](Component& target) { return As<Graphic>(target).color().ToVector(); },
                                    [](Component& target, Vector4 values) {
                                      // The four numbers are red, green, blue and alpha, in this
                                      // order.
                                      As<Graphic>(target).SetColor({values.x, values.y, values.z, values.w});
                                    },
                                    [](const ClipData& data) {
                                      const auto& color = static_cast<const ClipDataColor&>(data);
                                      // The label says Alpha only when the channels are split and
                                      // alpha is controlled; otherwise it says Color.
                                      return std::string("[Graphic]\n") +
                                             (color.Split && color.A.Control ? "Alpha " : "Color ") + color.GetSimpleInfo();
                                    }};

// No describe function is given here, so info falls back to the text of the base clip. The same
// goes for the properties below.
const AnimatedProperty anchoredPosition{
    FindRect, [](Component& target) { return Spread(As<RectTransform>(target).anchoredPosition3D()); },
    [](Component& target, Vector4 values) { As<RectTransform>(target).SetAnchoredPosition3D(Join(values)); }};

const AnimatedProperty localRotation{
    FindRect, [](Component& target) { return Spread(As<RectTransform>(target).localEulerAngles()); },
    [](Component& target, Vector4 values) { As<RectTransform>(target).SetLocalEulerAngles(Join(values)); }};

const AnimatedProperty localScale{
    FindRect, [](Component& target) { return Spread(As<RectTransform>(target).localScale()); },
    [](Component& target, Vector4 values) { As<RectTransform>(target).SetLocalScale(Join(values)); }};

const AnimatedProperty rectSize{FindRect,
                                [](Component& target) {
                                  // Only the first two numbers carry the size; the zeros after
                                  // them are ignored by the write.
                                  return Vector4(As<RectTransform>(target).rect().width,
                                                 As<RectTransform>(target).rect().height, 0, 0);
                                },
                                [](Component& target, Vector4 values) {
                                  Moxa::RectUIExtension::SetWidth(As<RectTransform>(target), values.x);
                                  Moxa::RectUIExtension::SetHeight(As<RectTransform>(target), values.y);
                                }};

const AnimatedProperty characterSpacing{
    FindPart<MeshText>, [](Component& target) { return Vector4(As<MeshText>(target).characterSpacing(), 0, 0, 0); },
    [](Component& target, Vector4 values) { As<MeshText>(target).SetCharacterSpacing(values.x); }};

const AnimatedProperty textSize{FindPart<MeshText>,
                                [](Component& target) { return Vector4(As<MeshText>(target).fontSize(), 0, 0, 0); },
                                [](Component& target, Vector4 values) { As<MeshText>(target).SetFontSize(values.x); }};

void ValueClip::FindTargets() {
  // Searched afresh on each entry, so a component that was replaced in the meantime is picked up.
  targets.clear();
  const Ptr<Component> found = actor() ? Property().find(*actor()) : nullptr;
  if (found) targets.push_back(found);
}

void ChildValueClip::FindTargets() {
  // Unlike the base version, this keeps the targets of an earlier entry. Children added after that
  // are not picked up.
  if (!targets.empty() || !actor()) return;
  const auto add = [&](const Ptr<Component>& part) {
    const Ptr<Component> found = part ? Property().find(part->gameObject()) : nullptr;
    if (found) targets.push_back(found);
  };
  const Transform& parent = actor()->transform();
  for (int i = 0; i < parent.childCount(); ++i) {
    const Ptr<Transform> child = parent.GetChild(i);
    // A direct child can count itself, and the query on it may add another part of that name. Both
    // go through find, so parts without the component are skipped or get one, as the property
    // decides.
    if (child->name() == ChildTargetName) add(child);
    add(TransQuery::Query(child, ChildTargetName));
  }
}

void ValueClip::Write() {
  const Ptr<Component> first = targets.empty() ? nullptr : targets.front();
  if (!first) return;
  // The first target's present value is merged with the clip's data once, and the same result goes
  // to all targets. What the merge takes from the present value therefore comes from the first
  // target, for the others too.
  const Vector4 values = Data().MergeVal(Property().read(*first));
  for (const Ptr<Component>& target : targets)
    if (target) Property().write(*target, values);
}

void ValueClip::OnEnter() {
  FindTargets();
  if (targets.empty() || !targets.front()) return;
  ClipData& data = Data();
  // Has to be read before Write below, which overwrites the value that OnReverse needs.
  data.SetOriginal(Property().read(*targets.front()));
  data.TrySetOri2From();
  data.InitCur();
  Write();
  data.Init();
}

void ValueClip::OnUpdate(float time) {
  if (targets.empty()) return;
  // Progress is the share of the length that has passed: 0.5 s into a clip of 2 s gives 0.25. A
  // clip without a length stays at 0.
  Data().UpdateCur(Progress(time));
  Write();
}

void ValueClip::OnReverse() {
  if (targets.empty()) return;
  // The original becomes the current value, so the usual Write can put it back.
  Data().SetOri2Cur();
  Write();
}

std::string ValueClip::info() const {
  // Data() is not const because the clip changes its record while playing; describe gets it as
  // const.
  return Property().describe != nullptr ? Property().describe(const_cast<ValueClip*>(this)->Data())
                                        : ActorActionClip::info();
}

}  // namespace zarn::Vantor::ActionClips
