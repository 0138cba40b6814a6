/*
 * Helpers that act on interface objects: filling texts, stocking and walking children, showing and
 * hiding, and small sums on rectangles, clips and curves. A text runs through the list of
 * resolvers in turn while a ContextGuard keeps the text's own context provider pushed, and then
 * goes to the mesh. Showing prefers canvases: ToggleRendering asks ToggleCanvasRendering first and
 * switches the object itself when the node has no canvas. Missing objects are mostly answered with
 * an early return and an empty, zero or false result.
 */
#include "app/ui/binding/ui_extensions.h"

#include <algorithm>

#include "app/ui/text/text_resolver_action.h"
#include "app/ui/text/text_resolvers.h"
#include "engine/anim/clip/animation.h"
#include "engine/anim/clip/animator.h"
#include "engine/ui/canvas.h"

namespace zarn::Moxa::UI {

namespace {

// Keeps a provider pushed for the length of a scope. The destructor pops it even when a resolver
// throws, so pushes and pops stay paired.
class ContextGuard {
 public:
  // Whether there was a provider is remembered here, because a pop without a push would take away
  // the context of an outer text.
  explicit ContextGuard(const Ptr<TextContextProvider>& provider) : isPushed(static_cast<bool>(provider)) {
    if (isPushed) TextResolverAction::PushContextProvider(provider);
  }
  ~ContextGuard() {
    if (isPushed) TextResolverAction::PopContextProvider();
  }
  // A copy would pop the same provider a second time.
  ContextGuard(const ContextGuard&) = delete;
  ContextGuard& operator=(const ContextGuard&) = delete;

 private:
  const bool isPushed;
};

// The upright box around the four world corners. For a turned rectangle it is larger than the
// rectangle: a square of side 1 turned by 45 degrees gives a box of about 1.41 by 1.41.
Rect HullOf(const RectTransform& rect) {
  const List<Vector3> corners = rect.GetWorldCorners();
  const auto [left, right] = std::ranges::minmax(corners, {}, &Vector3::x);
  const auto [bottom, top] = std::ranges::minmax(corners, {}, &Vector3::y);
  return {left.x, bottom.y, right.x - left.x, top.y - bottom.y};
}

}  // namespace

// ---- Texts

List<Ref<ITextResolver>>& UIExtensions::TextResolvers() {
  // The order matters, as each resolver gets what the one before it returned. The list is made on
  // first use and handed out by reference, so a change to it holds for later texts too.
  static List<Ref<ITextResolver>> resolvers{MakeRef<TextResolverBudouX>(), MakeRef<TextResolverRuby>(),
                                            MakeRef<TextResolverAction>()};
  return resolvers;
}

void UIExtensions::TextAuto(Ptr<MeshText> text, std::string content, bool instant) {
  if (!text) return;
  {
    // The inner block ends before SetText, so the provider is in force for the resolvers and no
    // longer.
    const ContextGuard context(text->GetComponent<TextContextProvider>());
    for (const Ref<ITextResolver>& resolver : TextResolvers()) content = resolver->Resolve(text, content, instant);
  }
  text->SetText(std::move(content));
  // Lays the text out now, so that sizes and counts read right after the call belong to the new
  // content.
  if (instant) text->ForceMeshUpdate();
}

// Both counts come from the last layout. After a TextAuto that wasn't instant they may still be
// those of the former text.
int32_t UIExtensions::GetCharCount(Ptr<MeshText> text) { return text ? text->textInfo().characterCount : 0; }
int32_t UIExtensions::GetWordCount(Ptr<MeshText> text) { return text ? text->textInfo().wordCount : 0; }

// ---- Children and finding

void UIExtensions::ReserveChildren(Ptr<Transform> node, Ptr<GameObject> child, int32_t count,
                                   const Delegate<void(Ptr<Transform>, int32_t)>& callback) {
  if (!node || node->childCount() == 0) return;
  const Ptr<GameObject> original = child ? child : Ptr<GameObject>(&node->GetChild(0)->gameObject());
  // The number missing is reckoned once, before the first copy: with 3 children and a count of 5,
  // two are made. With more children than the count it is negative and none is made.
  for (int32_t missing = count - node->childCount(); missing > 0; --missing) NamedObject::Instantiate(original, node);
  for (int32_t i = 0; i < node->childCount(); ++i) {
    GameObject& object = node->GetChild(i)->gameObject();
    // Surplus children are switched off and kept for a later call. Those already in the right
    // state are left alone.
    if (object.activeSelf() != (i < count)) object.SetActive(i < count);
  }
  if (!callback) return;
  // Node and child count are read anew on every turn, because the callback may remove children or
  // the node itself.
  for (int32_t i = 0; i < count && node && i < node->childCount(); ++i) callback(node->GetChild(i), i);
}

void UIExtensions::TraverseChildren(Ptr<Transform> node, const Delegate<void(Ptr<Transform>, int32_t)>& callback) {
  if (!callback) return;
  // Direct children, inactive ones included. If a callback removes its own child, the next one
  // moves into its place and is skipped.
  for (int32_t i = 0; node && i < node->childCount(); ++i) callback(node->GetChild(i), i);
}

Ptr<Transform> UIExtensions::QueryTransform(Ptr<Transform> node, const std::string& path) {
  return TransQuery::QueryTransform(node, path);
}

Ptr<GameObject> UIExtensions::QueryGameObject(Ptr<Transform> node, const std::string& path) {
  const Ptr<Transform> found = QueryTransform(node, path);
  return found ? &found->gameObject() : nullptr;
}

std::string UIExtensions::GetRoute(Ptr<Transform> node, const std::string& separator) {
  if (!node) return "";
  std::string route = node->name();
  // Climbs to the root and puts each name in front, so Ok under Panel under Root gives
  // Root/Panel/Ok.
  for (Ptr<Transform> above = node->parent(); above; above = above->parent()) route = above->name() + separator + route;
  return route;
}

// ---- Showing

bool UIExtensions::ToggleCanvasRendering(Ptr<Transform> node, bool on) {
  if (!node) return false;
  for (const Ptr<Canvas>& canvas : node->GetComponentsInChildren<Canvas>()) {
    if (canvas->enabled() != on) canvas->SetEnabled(on);
  }
  // Canvases further down have been switched as well, but the answer concerns the node's own,
  // which tells ToggleRendering whether the object still has to be switched.
  return static_cast<bool>(node->GetComponent<Canvas>());
}

void UIExtensions::ToggleRendering(Ptr<Transform> node, bool on) {
  if (!node || ToggleCanvasRendering(node, on)) return;
  GameObject& object = node->gameObject();
  if (object.activeSelf() != on) object.SetActive(on);
}

bool UIExtensions::IsRendering(Ptr<Transform> node) {
  if (!node || !node->gameObject().activeInHierarchy()) return false;
  // The nearest canvas decides; without one the node doesn't count as rendering, even if it is
  // active.
  const Ptr<Canvas> nearest = node->GetComponentInParent<Canvas>(true);
  return nearest && nearest->enabled();
}

void UIExtensions::SetGraphicRaycastTarget(Ptr<Transform> node, bool value) {
  if (const Ptr<Graphic> graphic = node ? node->GetComponent<Graphic>() : nullptr) graphic->raycastTarget = value;
}

Ref<Material> UIExtensions::GetInstanceMaterial(Ptr<Graphic> graphic) {
  const Ref<Material> shared = graphic ? graphic->sharedMaterial() : nullptr;
  // The property serves as a mark that this material is already a copy. Its presence counts, not
  // its value, and it keeps later calls from copying again.
  if (!shared || shared->HasProperty("__INSTANCE")) return shared;
  const Ref<Material> own = MakeRef<Material>(*shared);
  own->SetFloat("__INSTANCE", 0);
  graphic->SetSharedMaterial(own);
  return own;
}

// ---- Controls

std::vector<Ptr<Toggle>> UIExtensions::GetActiveToggles(Ptr<ToggleGroup> group) {
  std::vector<Ptr<Toggle>> active;
  if (!group) return active;
  for (const Ptr<Toggle>& toggle : group->toggles()) {
    if (toggle && toggle->isOn()) active.push_back(toggle);
  }
  return active;
}

Ptr<Toggle> UIExtensions::FirstActiveToggle(Ptr<ToggleGroup> group) { return group ? group->activeToggle() : nullptr; }

void UIExtensions::SetNav(Ptr<Selectable> selectable, MoveDirection direction, Ptr<Selectable> target) {
  // The mode is set to Explicit for all four directions, so those not set here keep whatever link
  // they already hold. A null target clears the link.
  if (!selectable || direction == MoveDirection::None) return;
  Navigation& links = selectable->navigation;
  links.mode = Navigation::Mode::Explicit;
  (direction == MoveDirection::Left    ? links.selectOnLeft
   : direction == MoveDirection::Up    ? links.selectOnUp
   : direction == MoveDirection::Right ? links.selectOnRight
                                       : links.selectOnDown) = target;
}

// ---- Geometry and animation

bool UIExtensions::RectOverlaps(Ptr<RectTransform> one, Ptr<RectTransform> other) {
  if (!one || !other) return false;
  const Rect a = HullOf(*one), b = HullOf(*other);
  // Strict comparisons on the upright boxes: boxes from 0 to 1 and from 1 to 2 merely touch and
  // don't overlap. Turned rectangles can count as overlapping when just their boxes do.
  return b.x < a.x + a.width && a.x < b.x + b.width && a.y < b.y + b.height && b.y < a.y + a.height;
}

float UIExtensions::GetCurrentAnimationDuration(Ptr<Animator> animator, int32_t layer) {
  return animator && layer == 0 ? animator->stateLength() : 0;
}

void UIExtensions::SampleEnd(Ptr<Animation> animation) {
  if (!animation) return;
  if (const Ref<AnimationState> state = animation->clip ? animation->GetState(animation->clip->name()) : nullptr) {
    // The state is put at its end before Sample applies it to the objects; Stop comes last, and
    // also runs when there is no clip or state.
    state->enabled = true;
    state->time = state->length();
    animation->Sample();
  }
  animation->Stop();
}

// Swaps time and value of each key, so slopes become their reciprocals: a tangent of 2 turns into
// 0.5. Meant for rising curves, since tangents are raised to at least the flattest slope and
// neighbouring keys must differ in value.
AnimationCurve UIExtensions::GetInverseCurve(const AnimationCurve& curve) {
  constexpr float flattest = 0.02f;  // what is flatter has no usable inverse
  AnimationCurve inverse;
  for (int i = 0; i < curve.length(); ++i) {
    const Keyframe& key = curve.keys[i];
    const float in = std::max(flattest, key.inTangent), out = std::max(flattest, key.outTangent);
    Keyframe swapped(key.value, key.time, 1 / in, 1 / out);
    swapped.weightedMode = WeightedMode::Both;
    if (i > 0) {
      const Keyframe& before = curve.keys[i - 1];
      // A weight is the handle's share of the distance to the next key along the time axis, which
      // in the inverse is the old value axis. Slope 1, a gap of 2 in time and 4 in value and
      // weight 0.5 give a handle 1 high, so the new weight is 1 / 4.
      swapped.inWeight = in * (key.time - before.time) * key.inWeight / (key.value - before.value);
    }
    if (i + 1 < curve.length()) {
      const Keyframe& next = curve.keys[i + 1];
      swapped.outWeight = out * (next.time - key.time) * key.outWeight / (next.value - key.value);
    }
    inverse.AddKey(swapped);
  }
  return inverse;
}

}  // namespace zarn::Moxa::UI
