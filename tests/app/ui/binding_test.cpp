/*
 * Checks the helpers that tie interface objects to actions and those that handle materials,
 * colours, number texts, tweens and clips. Objects are built from short descriptions on a bench
 * canvas, then tapped or called directly. Handlers write notes, and taking the notes also empties
 * them, so each expectation covers what has happened since the one before.
 */
#include "app/ui/binding/ui_extensions.h"
#include "app/ui/binding/ui_utility.h"
#include "app/ui/groups/input_group.h"
#include "app/ui/text/text_parts.h"
#include "engine/anim/clip/animation.h"
#include "engine/anim/tween/tween_animation.h"
#include "engine/ui/controls/button.h"
#include "engine/ui_bench.h"

namespace zarn {
namespace {

using namespace Moxa::UI;

// The Graphic is what pointers can hit. Without one the bindings below refuse to attach anything.
constexpr const char* plain = R"({transform: {$type: "RectTransform"}, components: [{$type: "Graphic"}]})";
// The delegate keeps the pointer and not a copy of the text, so note has to outlive it. String
// literals do.
Delegate<void()> Noting(const char* note) {
  return [note] { Bench::Note(note); };
}

TEST(Bindings, TakeThePlaceOfThoseBefore) {
  UIBench bench;
  // The canvas gets its input groups before the object and its ButtonAction are made beneath it.
  bench.canvas->AddComponent<InputGroupRoot>();
  bench.canvas->AddComponent<InputGroup>();
  const auto object = bench.MakeUI(plain);
  const Ptr<Transform> node = &object->transform();
  const auto action = object->AddComponent<ButtonAction>();
  // The second binding has to replace the first, not join it. A tap, ClickButton and the action's
  // own event then each give "second" once, and "first" is never heard.
  UIExtensions::BindButtonEvent(node, Noting("first"));
  UIExtensions::BindButtonEvent(node, Noting("second"));
  bench.Tap(object);
  UIExtensions::ClickButton(node);
  action->OnClick.Raise();
  EXPECT_EQ(Bench::TakeNotes(), "second second second");

  // Raising the action brings no pointer event along, yet the handler must receive one in both
  // cases. A "none" in the notes would show that it didn't.
  UIExtensions::BindPressEvent(node,
                               [](const Ptr<UIEvent>& event) { Bench::Note(Cast<PointerEvent>(event) ? "press" : "none"); });
  action->OnPress.Raise();
  UIExtensions::PointerDown(node);
  EXPECT_EQ(Bench::TakeNotes(), "press press");
  UIExtensions::BindButtonHoldEvent(node, Noting("held"));
  action->OnHold.Raise();
  EXPECT_EQ(Bench::TakeNotes(), "held");
}

TEST(Bindings, NeedSomethingThatPointersHit) {
  UIBench bench;
  const auto object = bench.MakeUI(R"({transform: {$type: "RectTransform"}})");
  // This object has no Graphic, so neither a Button nor a DragHandler may be added to it. A
  // missing node is passed over as well, while BindKeyEvent throws.
  UIExtensions::BindButtonEvent(&object->transform(), Noting("x"));
  UIExtensions::BindDragEvent(&object->transform(), nullptr);
  EXPECT_FALSE(object->GetComponent<Button>());
  EXPECT_FALSE(object->GetComponent<DragHandler>());
  UIExtensions::BindButtonEvent(nullptr, nullptr);
  EXPECT_THROW(UIExtensions::BindKeyEvent(nullptr, nullptr), NotImplementedError);
}

TEST(UIExtensions, KeepsAsManyChildrenAsAreWanted) {
  UIBench bench;
  const auto list = bench.MakeUI(R"({transform: {$type: "RectTransform"}, children: [{name: "row"}]})");
  // The callback notes the index of each child it is given, which shows how many are filled in and
  // in what order.
  const auto reserve = [&](int32_t count) {
    UIExtensions::ReserveChildren(&list->transform(), nullptr, count,
                                  [](const Ptr<Transform>&, int32_t index) { Bench::Note(std::to_string(index)); });
  };
  reserve(3);
  // Asking for fewer keeps the surplus children for later and merely hides them: all 3 remain, but
  // child 1 is inactive and the callback hears of 0 alone.
  reserve(1);
  EXPECT_EQ(Bench::TakeNotes(), "0 1 2 0");
  EXPECT_EQ(list->transform().childCount(), 3);
  EXPECT_FALSE(list->transform().GetChild(1)->gameObject().activeSelf());
  EXPECT_EQ(UIExtensions::GetRoute(list->transform().GetChild(0), "."), "Canvas.GameObject.row");
}

TEST(UIExtensions, MaterialsRectanglesAndCurves) {
  UIBench bench;
  const auto one = bench.MakeUI(plain), other = bench.MakeUI(plain);
  const Ptr<Graphic> graphic = one->GetComponent<Graphic>();
  const Ref<Material> shared = graphic->sharedMaterial();
  // Both effects are set before the object has a material of its own. They must end up on that
  // one, and the shared material, which other graphics may use, has to stay as it was.
  UIUtility::SetTintColor(graphic, {0.5f, 0, 0, 0.2f}, 1);
  UIUtility::SetGrayLerpFadeveil(graphic, 0.5f);
  one->AddComponent<UIMaterialInstancier>();
  const Ref<Material> own = graphic->sharedMaterial();
  EXPECT_NE(own, shared);
  EXPECT_EQ(UIExtensions::GetInstanceMaterial(graphic), own);
  EXPECT_EQ(own->GetColor("_TintColor"), Color(1, 0, 0, 1));
  EXPECT_FALSE(shared->IsKeywordEnabled("_ENABLEGRAYSCALE_ON"));

  const Ptr<RectTransform> a = RectOf(*one), b = RectOf(*other);
  EXPECT_TRUE(UIExtensions::RectOverlaps(a, b));
  // The two lay on top of each other. Moved aside by 100 they share an edge, and that doesn't
  // count as overlapping.
  b->SetAnchoredPosition({100, 0});
  EXPECT_FALSE(UIExtensions::RectOverlaps(a, b)) << "they touch";

  // The curve is y = 2x, so its inverse gives 1 for 2 and 0.25 for 0.5. Between the ends a rougher
  // tolerance is allowed.
  const AnimationCurve inverse = UIExtensions::GetInverseCurve(AnimationCurve::Linear(0, 0, 1, 2));
  EXPECT_NEAR(inverse.Evaluate(2), 1, 1e-5);
  EXPECT_NEAR(inverse.Evaluate(0.5f), 0.25f, 0.02f);
}

TEST(UIUtility, NumbersAndColours) {
  // The cache is shared by the whole program, so it is emptied before and after; otherwise the
  // number of entries would depend on what ran earlier.
  UIUtility::ClearCacheString();
  const std::string* seven = &UIUtility::GetCacheString(7);
  // From 100 to 1122 these are 1023 texts, 1024 with the 7. Comparing addresses shows that 7 is
  // still the same string and not a new one. One more entry, -2000, must not spoil the answers for
  // older numbers.
  for (int32_t i = 100; i < 1123; ++i) UIUtility::GetCacheString(-i);
  EXPECT_EQ(&UIUtility::GetCacheString(7), seven);
  EXPECT_EQ(UIUtility::GetCacheString(-2000), "-2000");
  EXPECT_EQ(UIUtility::GetCacheString(-1122), "-1122");
  UIUtility::ClearCacheString();

  EXPECT_EQ(UIUtility::GetColor("#FF0000"), Color(1, 0, 0));
  EXPECT_EQ(UIUtility::GetColor("FF0000"), Color(1, 0, 0));
  // Text that is no colour gives white.
  EXPECT_EQ(UIUtility::GetColor("nothing"), Color::White());
  // Here the bytes are read from the top as red, green, blue and alpha: FF is full red and 80 an
  // alpha of 128.
  EXPECT_EQ(UIUtility::GetColor(0xFF000080u), Color(1, 0, 0, 128 / 255.0f));
  // The same bits read the other way round: alpha is on top and red at the bottom, so red is 128
  // and alpha is full.
  EXPECT_EQ(UIUtility::GetColor32(static_cast<int32_t>(0xFF000080)), Color(128 / 255.0f, 0, 0, 1));
  EXPECT_EQ(UIUtility::GetColor(Color::White()), "FFFFFFFF");
}

TEST(UIUtility, TweensAndClips) {
  UIBench bench;
  const auto object = bench.MakeUI(R"({transform: {$type: "RectTransform"}, components: [
    {$type: "TweenAnimation", id: "in", from: [0, 0, 0], to: [10, 0, 0], delay: 1, duration: 2, autoPlay: false, ease: "Custom",
     easeCurve: {keys: [[0, 0], [0.25, 0.5], [0.75, 0.5], [1, 1]]}},
    {$type: "TweenAnimation", id: "out", to: [1, 0, 0], duration: 9, autoPlay: false}]})");
  const Ptr<Transform> root = &object->transform();
  // The answer is the time until the chosen tweens are done: a delay of 1 and a duration of 2 make
  // 3. The one called "out" would take 9 but has another id.
  EXPECT_EQ(UIUtility::PlayAllTween(root, "in"), 3);
  EXPECT_EQ(UIUtility::PlayAllTween(root, "none"), 0);
  const auto tween = object->GetComponent<TweenAnimation>();
  // The value 5 is half the way, and the curve rests there from 0.25 to 0.75. It is first reached
  // at 1 + 2 * 0.25 = 1.5 and, counted from the end with -1, last at 1 + 2 * 0.75 = 2.5. Where
  // nothing is found the answer is -1.
  EXPECT_EQ(UIUtility::FindTweenValueAtTime(tween, 5), 1.5f);
  EXPECT_EQ(UIUtility::FindTweenValueAtTime(tween, 5, -1), 2.5f);
  EXPECT_EQ(UIUtility::FindTweenValueAtTime(tween, 5, 3), -1);
  // Stopping puts the object at the end of the tween, x = 10, not where it happened to be.
  UIUtility::StopAllTween(root, "in");
  EXPECT_EQ(root->localPosition().x, 10);
  tween->loops = -1;
  tween->CreateTween();
  UIUtility::StopAllTween(root, "in");
  EXPECT_NEAR(root->localPosition().x, 10, 1e-4f) << "also what would go on for ever";

  const auto animation = object->AddComponent<Animation>();
  animation->AddClip(MakeRef<AnimationClip>(), "wave");
  // Played twice as instance 1, the clip is copied once: the original and one instance make two.
  // Stopping the instance takes its copy away again.
  for (int i = 0; i < 2; ++i) UIUtility::PlayAnimationInstance(animation, "wave", 1);
  EXPECT_EQ(animation->clipCount(), 2);
  UIUtility::StopAnimationInstance(animation, 1);
  EXPECT_EQ(animation->clipCount(), 1);
}

TEST(TextLinks, TellWhichWasClicked) {
  UIBench bench;
  const auto object = bench.MakeUI(R"({transform: {$type: "RectTransform", sizeDelta: [400, 50]}, components: [
    {$type: "MeshText", text: "<link=\"here\">MMMMM</link>"}, {$type: "RunetextLinkHandler"}]})");
  object->GetComponent<RunetextLinkHandler>()->onPointerClick.Add([](const LinkInfo& link) { Bench::Note(link.linkID); });
  bench.Tap({460, 360});
  // The second tap lies 370 units farther right, past the five letters of the link, and must add
  // no note.
  bench.Tap({830, 360});
  EXPECT_EQ(Bench::TakeNotes(), "here");
}

}  // namespace
}  // namespace zarn
