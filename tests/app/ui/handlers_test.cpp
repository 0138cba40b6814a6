#include "app/ui/events/event_handler.h"
#include "app/ui/layout/screen_fitters.h"
#include "engine/anim/animation_frame.h"
#include "engine/ui_bench.h"

namespace zarn {
namespace {

using namespace Moxa::UI;

template <class T> Ptr<T> Noting(const Ptr<GameObject>& object, const std::string& note) {
  const Ptr<T> handler = object->GetOrAddComponent<T>();
  handler->Callback = [note](const Ptr<UIEvent>& event) {
    const Ptr<PointerEvent> pointer = Cast<PointerEvent>(event);
    Bench::Note(pointer ? note + std::to_string(static_cast<int>(pointer->position.x)) : note);
  };
  return handler;
}

TEST(EventHandlers, WaitForTheAnimationOfAPress) {
  UIBench bench;
  const AnimationFrame animation;
  const auto button = bench.MakeUI(R"({transform: {$type: "RectTransform"}, components: [{$type: "CanvasItem"},
    {$type: "TweenAnimation", id: "release", to: [1, 0, 0], duration: 9, autoPlay: false},
    {$type: "TweenAnimation", id: "press", to: [1, 0, 0], duration: 0.2, autoPlay: false}]})");
  Noting<PointerDownHandler>(button, "down");
  bench.Press({640, 360});
  bench.Step(5);
  bench.Release({640, 360});
  bench.Press({645, 360});
  bench.Step(6);
  EXPECT_EQ(Bench::TakeNotes(), "") << "the second press began it anew";
  bench.Step(8);
  EXPECT_EQ(Bench::TakeNotes(), "down645");
}

TEST(EventHandlers, PassEventsOnToWhoCapturesThem) {
  UIBench bench;
  const char* plain = R"({transform: {$type: "RectTransform"}, components: [{$type: "CanvasItem"}]})";
  std::vector<Ptr<GameObject>> pile;
  for (const char* tag : {"map", "list", "map", "map"}) {
    pile.push_back(bench.MakeUI(plain));
    pile.back()->AddComponent<EventCaptor>()->PassEventTag = tag;
    Noting<PointerClickHandler>(pile.back(), std::to_string(pile.size()) + tag);
  }
  const Ptr<GameObject> cover = pile.back();
  bench.Tap({640, 360});
  EXPECT_EQ(Bench::TakeNotes(), "4map640");
  cover->GetComponent<PointerClickHandler>()->PassEventTag = "map";
  bench.Tap({640, 360});
  EXPECT_EQ(Bench::TakeNotes(), "4map640 3map640 1map640");
  // A handler may end itself, and everything below it.
  cover->GetComponent<PointerClickHandler>()->Callback = [&](const Ptr<UIEvent>&) {
    for (const Ptr<GameObject>& one : pile) NamedObject::DestroyImmediate(one);
  };
  bench.Tap({640, 360});
  EXPECT_EQ(Bench::TakeNotes(), "");
}

TEST(EventHandlers, SubmitWhatWasSelectedBefore) {
  UIBench bench;
  const auto button = bench.MakeUI(R"({transform: {$type: "RectTransform"}, components: [{$type: "CanvasItem"},
    {$type: "PointerSubmitHandler"}, {$type: "Button"}]})");
  Noting<PointerSubmitHandler>(button, "submit");
  bench.Tap(button);
  EXPECT_EQ(Bench::TakeNotes(), "") << "the first tap selects it";
  bench.Tap(button);
  EXPECT_EQ(Bench::TakeNotes(), "submit640");
  bench.Events().Submit();
  bench.Step();
  EXPECT_EQ(Bench::TakeNotes(), "submit");
}

TEST(ScreenFitters, ShrinkWhatIsTooLarge) {
  UIBench bench(1000, 1000);
  const struct {
    bool horizontal, vertical, keepAspectRatio;
    Vector2 size;
    float x, y;
  } cases[] = {
      {true, true, true, {1250, 500}, 0.8f, 0.8f},     {true, true, false, {1250, 500}, 0.8f, 1},
      {true, false, false, {1250, 2000}, 0.8f, 1},     {true, false, true, {1250, 2000}, 0.8f, 0.8f},
      {false, true, false, {1250, 2000}, 1, 0.5f},     {false, false, true, {1250, 2000}, 0.5f, 0.5f},
      {true, true, true, {100, 100}, 1, 1},            {true, true, true, {0, 100}, 1, 1},
  };
  for (const auto& c : cases) {
    const auto object = bench.MakeUI(R"({transform: {$type: "RectTransform"}, components: [{$type: "AutoScaleFitter"}]})");
    const auto fitter = object->GetComponent<AutoScaleFitter>();
    fitter->horizontal = c.horizontal;
    fitter->vertical = c.vertical;
    fitter->keepAspectRatio = c.keepAspectRatio;
    RectOf(*object)->SetSizeDelta(c.size);
    EXPECT_EQ(object->transform().localScale().XY(), Vector2(c.x, c.y)) << c.size.x << " " << c.horizontal << c.vertical;
  }
}

TEST(ScreenFitters, PutHintsBesideTheirTarget) {
  UIBench bench(1000, 1000);
  const auto rect = [&](Vector2 place, Vector2 size) {
    const auto made = RectOf(*bench.MakeUI(R"({transform: {$type: "RectTransform"}})"));
    made->SetSizeDelta(size);
    made->SetPosition(place);
    return made;
  };
  const auto box = rect({500, 500}, {1000, 1000}), target = rect({500, 500}, {100, 100}), hint = rect({0, 0}, {200, 60});
  hint->SetPivot({0, 1});
  const auto align = hint->gameObject().AddComponent<AlignTargetInBox>();
  align->Box = box;
  using enum AlignPosition;
  const struct {
    AlignPosition type;
    Vector2 middle;  // of the hint; its offsets are 3 along the edge and 10 away from it
  } cases[] = {{AlignTopStickLeft, {360, 523}},   {AlignTopStickRight, {660, 523}},    {AlignBottomStickLeft, {360, 483}},
               {AlignBottomStickRight, {660, 483}}, {AlignLeftStickTop, {553, 590}},   {AlignLeftStickBottom, {553, 430}},
               {AlignRightStickTop, {453, 590}},  {AlignRightStickBottom, {453, 430}}, {AlignCenter, {510, 510}}};
  for (const auto& c : cases) {
    align->Positions = {{c.type, 3, 10}};
    align->SetTarget(target);
    EXPECT_EQ(UIBench::MiddleOf(&hint->gameObject()), c.middle) << static_cast<int>(c.type);
  }
  target->SetPosition({950, 500});
  align->Positions = {{AlignTopStickRight, 0, 0}, {AlignTopStickLeft, 0, 0}};
  align->SetTarget(target);
  EXPECT_EQ(UIBench::MiddleOf(&hint->gameObject()), Vector2(800, 520)) << "there was no room on the right";
  hint->SetSizeDelta({2000, 60});
  align->SetTarget(target);
  EXPECT_EQ(hint->position().x, 700) << "it fits nowhere";
}

}  // namespace
}  // namespace zarn
