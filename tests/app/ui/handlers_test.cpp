/*
 * Checks when event handlers run their callbacks: once a press animation has ended, down through a
 * pile of overlapping objects, and on a button that was already selected. The tests play taps,
 * presses and steps on objects built by the bench, then compare the notes left by the callbacks.
 * TakeNotes also empties the notes, so a comparison covers just what happened since the last one.
 */
#include "app/ui/events/event_handler.h"
#include "engine/anim/animation_frame.h"
#include "engine/ui_bench.h"

namespace zarn {
namespace {

using namespace Moxa::UI;

// The note carries the x of a pointer event, cut to a whole number; an event of another kind
// leaves the bare note. A handler that the object already has is reused.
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
  // Eleven steps after the first press but six after the second, so a note here would mean that
  // the 0.2 seconds still ran from the first.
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
  // The tag on the handler sends the click on to captors with the same tag: 3 and 1 get it, while
  // 2 has "list" and is left out.
  cover->GetComponent<PointerClickHandler>()->PassEventTag = "map";
  bench.Tap({640, 360});
  EXPECT_EQ(Bench::TakeNotes(), "4map640 3map640 1map640");
  // A handler may end itself, and everything below it.
  cover->GetComponent<PointerClickHandler>()->Callback = [&](const Ptr<UIEvent>&) {
    // The tag is still "map", but those below are gone before the click could go on to them.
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

}  // namespace
}  // namespace zarn
