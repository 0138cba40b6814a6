/*
 * Plays pointer, drag, scroll and selection input to a small scene and checks which objects are
 * told what, and in which order. Calls such as Press and Move only queue input, Step runs the
 * frame that delivers it, and TakeNotes hands out what the witnesses have noted and empties the
 * list. So several tests call TakeNotes merely to drop what led up to the part they check. Hit
 * testing is checked apart from events, by asking the event system directly for the objects at a
 * point.
 */
#include <gmock/gmock.h>

#include "engine/ui/canvas_group.h"
#include "engine/ui/witnesses.h"
#include "engine/ui_bench.h"

namespace zarn {
namespace {

// Two boxes side by side; on the left one lies a small knob that has a child of its own.
class Events : public testing::Test {
 protected:
  Events() {
    bench.MakeUI(R"({name: "Left", transform: {$type: "RectTransform", anchoredPosition: [-200, 0], sizeDelta: [200, 200]},
      components: [{$type: "CanvasItem"}, {$type: "EventWitness"}],
      children: [{name: "Knob", transform: {$type: "RectTransform", anchoredPosition: [50, 0], sizeDelta: [60, 60]},
        components: [{$type: "CanvasItem"}, {$type: "EventWitness"}],
        children: [{name: "Face", transform: {$type: "RectTransform", sizeDelta: [20, 20]}, components: [{$type: "CanvasItem"}]}]}]})");
    bench.MakeUI(R"({name: "Right", transform: {$type: "RectTransform", anchoredPosition: [200, 0], sizeDelta: [200, 200]},
      components: [{$type: "CanvasItem"}, {$type: "EventWitness"}]})");
    left = GameObject::Find("Left");
    right = GameObject::Find("Right");
    knob = GameObject::Find("Knob");
    face = GameObject::Find("Face");
  }

  // Hits come topmost first. A space follows each name, so expected strings end in one.
  std::string HitsAt(Vector2 point) {
    PointerEvent event;
    event.position = point;
    std::string names;
    for (const PointerHit& hit : bench.Events().RaycastAll(event)) names += hit.gameObject->name() + " ";
    return names;
  }

  UIBench bench;
  Ptr<GameObject> left, right, knob, face;
  // Screen pixels; the middle of the canvas is (640, 360). Left spans x 340 to 540 and Knob 460 to
  // 520, so 360 meets Left alone, while 490 is the centre of Knob and Face. Right spans 740 to
  // 940.
  const Vector2 onLeft{360, 360}, onRight{840, 360}, onFace{490, 360}, onNothing{640, 100};
};

TEST_F(Events, ATapBetweenTwoFramesIsOne) {
  bench.Press(onRight);
  bench.Release(onRight);
  EXPECT_EQ(bench.TakeNotes(), "");
  bench.Step();
  // A finger is gone once it is lifted, which is why Exit follows the click.
  EXPECT_EQ(bench.TakeNotes(), "Right.Enter Right.Down Right.Up Right.Click Right.Exit");
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(), "");
}

TEST_F(Events, HoverRunsAlongTheAncestors) {
  constexpr int mouse = EventSystem::mousePointer;
  bench.Move(onFace, mouse);
  bench.Step();
  // Face has no witness, so the notes begin with its parent; inner objects are told before outer
  // ones.
  EXPECT_EQ(bench.TakeNotes(), "Knob.Enter Left.Enter");
  EXPECT_TRUE(bench.Events().IsPointerOverObject());
  bench.Move(onLeft, mouse);
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(), "Knob.Exit");
  // The box leaves, not the mouse.
  left->transform().SetLocalPosition({0, 1000});
  // The mouse has sent nothing new, so the frame itself must look again at what lies under it.
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(), "Left.Exit");
  EXPECT_FALSE(bench.Events().IsPointerOverObject());
  bench.Move(onRight, mouse);
  bench.Events().ScrollPointer(mouse, onRight, {0, 1});
  bench.Events().RemovePointer(mouse);
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(), "Right.Enter Right.Scroll Right.Exit");
}

TEST_F(Events, AClickEndsWhereItBegan) {
  bench.Press(onFace);
  bench.Release(onLeft);
  bench.Step();
  // Up goes to Knob, which took the press, though the finger is over Left by then. Left was not
  // pressed itself, so nobody gets a Click.
  EXPECT_EQ(bench.TakeNotes(), "Knob.Enter Left.Enter Knob.Down Knob.Exit Knob.Up Left.Exit");
  // Away and back again.
  bench.Press(onRight);
  bench.Move(onNothing);
  bench.Release(onRight);
  bench.Step();
  EXPECT_THAT(bench.TakeNotes(), testing::HasSubstr("Right.Up Right.Click"));
}

TEST_F(Events, EveryFingerHasItsOwnTarget) {
  bench.Press(onLeft, 0);
  bench.Step();
  bench.Press(onRight, 1);
  bench.Step();
  bench.TakeNotes();
  bench.Release(onLeft, 0);
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(), "Left.Up Left.Click Left.Exit");
  bench.Release(onRight, 1);
  // A second release of a finger that is already up must add nothing.
  bench.Release(onRight, 1);
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(), "Right.Up Right.Click Right.Exit");
}

TEST_F(Events, ADragTakesTheClickAway) {
  left->AddComponent<DragWitness>();
  bench.Press(onFace);
  // 9 pixels are too few to begin a drag. The later offset of (9, 9) is about 12.7 pixels from the
  // press and is enough.
  bench.Move(onFace + Vector2(9, 0));
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(), "Knob.Enter Left.Enter Knob.Down Left.Init");
  bench.Move(onFace + Vector2(9, 9));
  bench.Step();
  // Knob loses its press as soon as the drag of Left begins, so the release later brings it no
  // Click.
  EXPECT_EQ(bench.TakeNotes(), "Knob.Up Left.Begin Left.Drag");
  bench.Move(onNothing);
  // A release brings its own position: it first moves the pointer back, with Enter and Drag, and
  // then ends the drag.
  bench.Release(onFace);
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(), "Knob.Exit Left.Exit Left.Drag Knob.Enter Left.Enter Left.Drag Left.End Knob.Exit Left.Exit");
}

TEST_F(Events, WhatIsDraggedItselfKeepsItsClick) {
  right->AddComponent<DragWitness>();
  // Here the pressed and the dragged object are the same, so Up waits for the real release and
  // Click still comes, before End.
  bench.Drag(onRight, onRight + Vector2(50, 0), 1);
  bench.Release(onRight + Vector2(50, 0));
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(),
            "Right.Enter Right.Down Right.Init Right.Begin Right.Drag Right.Up Right.Click Right.End Right.Exit");
}

TEST_F(Events, WhoDiesDropsOut) {
  const std::function<void(GameObject&)> ends[] = {
      [](GameObject& object) { NamedObject::DestroyImmediate(&object); },
      [](GameObject& object) { object.SetActive(false); },
  };
  for (const auto& end : ends) {
    // While it is pressed.
    auto box = NamedObject::Instantiate(right, &bench.canvas->transform());
    // The copy is a later sibling in the same place, so it covers Right and takes its events. The
    // name tells the two apart in the notes.
    box->SetName("Box");
    bench.Press(onRight);
    bench.Step();
    EXPECT_EQ(bench.TakeNotes(), "Box.Enter Box.Down");
    end(*box);
    bench.Release(onRight);
    bench.Step();
    // Right now lies under the finger and is entered, but it was never pressed, so it gets neither
    // Up nor Click.
    EXPECT_EQ(bench.TakeNotes(), "Right.Enter Right.Exit");

    // While it is dragged.
    box = NamedObject::Instantiate(right, &bench.canvas->transform());
    box->SetName("Box");
    box->AddComponent<DragWitness>();
    bench.Drag(onRight, onRight + Vector2(50, 0), 1);
    bench.TakeNotes();
    end(*box);
    bench.Move(onRight);
    bench.Release(onRight);
    bench.Step();
    EXPECT_EQ(bench.TakeNotes(), "Right.Enter Right.Exit");

    // In the middle of its own event.
    box = NamedObject::Instantiate(right, &bench.canvas->transform());
    box->SetName("Box");
    box->GetComponent<EventWitness>()->reaction = [&](std::string_view event) {
      // Click and Exit would follow Up; both must be skipped once the object is gone.
      if (event == "Up") end(*box);
    };
    bench.Tap(onRight);
    EXPECT_EQ(bench.TakeNotes(), "Box.Enter Box.Down Box.Up");
  }
}

TEST_F(Events, ThePointerHitsTheTopmost) {
  EXPECT_EQ(HitsAt(onFace), "Face Knob Left ");
  EXPECT_EQ(HitsAt(onNothing), "");
  // This takes out Knob alone; its child Face can still be hit.
  knob->GetComponent<CanvasItem>()->raycastTarget = false;
  EXPECT_EQ(HitsAt(onFace), "Face Left ");
  right->transform().SetLocalPosition(left->transform().localPosition());
  EXPECT_EQ(HitsAt(onFace), "Right Face Left ");
  right->transform().SetAsFirstSibling();
  EXPECT_EQ(HitsAt(onFace), "Face Left Right ");
  right->AddComponent<Canvas>()->SetOverrideSorting(true);
  right->GetComponent<Canvas>()->SetSortingOrder(1);
  EXPECT_EQ(HitsAt(onFace), "Right Face Left ");
  right->GetComponent<Canvas>()->SetEnabled(false);
  EXPECT_EQ(HitsAt(onFace), "Face Left ");
  // The group silences Left together with its children, and the canvas of Right is off, so nothing
  // is left.
  left->AddComponent<CanvasGroup>()->SetBlocksRaycasts(false);
  EXPECT_EQ(HitsAt(onFace), "");
  left->GetComponent<CanvasGroup>()->SetEnabled(false);
  EXPECT_EQ(HitsAt(onFace), "Face Left ");
  right->GetComponent<Canvas>()->SetEnabled(true);
  bench.canvas->AddComponent<LeftHalfFilter>();
  // Right now spans 540 to 740, clear of Left, so only the filter can tell 630 from 650.
  right->transform().SetLocalPosition({0, 0});
  EXPECT_EQ(HitsAt({630, 360}), "Right ");
  EXPECT_EQ(HitsAt({650, 360}), "");
}

TEST_F(Events, ReachCanvasesThroughTheirCamera) {
  auto camera = bench.Make(
      "{tag: 'MainCamera', transform: {localPosition: [0, 0, -10]}, components: [{$type: 'Camera', orthographic: true}]}");
  bench.canvas->GetComponent<Canvas>()->SetWorldCamera(camera->GetComponent<Camera>());
  bench.canvas->GetComponent<Canvas>()->SetMode(CanvasMode::Camera);
  EXPECT_EQ(HitsAt(onFace), "Face Knob Left ");
  // In the world: one unit is 72 pixels, the middle is that of the screen.
  bench.Make(R"({name: "Sign", transform: {$type: "RectTransform", localPosition: [1, 0, 0], sizeDelta: [2, 1]},
    components: [{$type: "Canvas", mode: "World", sortingOrder: 5}, {$type: "CanvasItem"}]})");
  // The sign is 2 units wide around x = 1, so it spans 640 to 784 in pixels.
  EXPECT_EQ(HitsAt({645, 360}), "Sign ");
  EXPECT_EQ(HitsAt({635, 360}), "");
  camera->SetActive(false);
  EXPECT_EQ(HitsAt({645, 360}), "");
}

TEST_F(Events, SelectionFollowsPressesAndKeys) {
  EventSystem& events = bench.Events();
  events.SetSelected(knob);
  events.SetSelected(knob);
  events.Submit();
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(), "Knob.Select Knob.Submit");
  bench.Tap(onFace);
  EXPECT_EQ(events.selected(), knob);
  bench.TakeNotes();
  bench.Press(onRight);
  bench.Step();
  // A press elsewhere clears the selection before Down is sent, but doesn't select Right.
  EXPECT_EQ(bench.TakeNotes(), "Right.Enter Knob.Deselect Right.Down");

  // One that hands the selection on.
  left->GetComponent<EventWitness>()->reaction = [&](std::string_view event) {
    if (event == "Select") events.SetSelected(right);
  };
  // The reaction selects Right while Left is still being told, and that inner choice must stay.
  // These notes come without a frame.
  events.SetSelected(left);
  EXPECT_EQ(events.selected(), right);
  EXPECT_EQ(bench.TakeNotes(), "Left.Select Left.Deselect Right.Select");
  right->SetActive(false);
  events.Submit();
  bench.Step();
  // An object that is switched off loses the selection without a Deselect, and Submit then reaches
  // nobody.
  EXPECT_EQ(events.selected(), nullptr);
  EXPECT_EQ(bench.TakeNotes(), "");
}

TEST_F(Events, TheGateLetsOnlyReleasesThrough) {
  bench.Press(onRight);
  bench.Step();
  bench.TakeNotes();
  bench.Events().isOpen = false;
  bench.Release(onRight);
  // The frames that Tap runs also deliver the release. Right gets its Up without a Click, and the
  // tap itself leaves no notes.
  bench.Tap(onLeft);
  EXPECT_EQ(bench.TakeNotes(), "Right.Exit Right.Up");
  bench.Events().isOpen = true;
  bench.Tap(onLeft);
  EXPECT_THAT(bench.TakeNotes(), testing::HasSubstr("Left.Click"));
}

TEST_F(Events, AFailingHandlerStopsNobodyElse) {
  // Two witnesses sit on Right and one reaction throws, so two Clicks in the notes show that both
  // were reached.
  right->AddComponent<EventWitness>();
  right->GetComponent<EventWitness>()->reaction = [](std::string_view event) {
    if (event == "Click") throw Error("no");
  };
  bench.Tap(onRight);
  EXPECT_THAT(bench.TakeNotes(), testing::HasSubstr("Right.Click Right.Click"));
  EXPECT_THAT(bench.TakeErrors(), testing::HasSubstr("EventWitness on /Canvas/Right: Error: no"));
}

}  // namespace
}  // namespace zarn
