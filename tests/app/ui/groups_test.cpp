/*
 * Plays key presses and direct button input into groups of controls and checks what they report. A
 * fixture builds a group with a stick, a submit and an attack button; listeners write each event
 * as a note, and running frames hands back the notes gathered so far, so an expected string such
 * as "release click 0.0" fixes both the events and their order. Keys and buttons stay down until
 * they are let go, which is why most presses are paired with a release. Groups need a few frames
 * after they are made before they select a control or take input, hence the Frame(3) at the start
 * of many tests.
 */
#include "app/input/manager_fixture.h"
#include "app/ui/groups/input_group.h"
#include "app/ui/groups/trigger_scroll.h"
#include "app/ui/groups/virtual_pointer.h"
#include "engine/anim/tween/tweens.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/ui_frame.h"

namespace zarn {
namespace {

using Moxa::Input::LockFlag;

class InputGroups : public InputManagers {
 protected:
  // Below one root: a group with a stick, two buttons and controls at these places.
  Ptr<InputGroup> Add(const std::string& name, const std::string& controls = "", int order = 0) {
    // Pieces of controls end in a comma, like the line before them, so that they can be strung
    // together or left out.
    const auto root = Bench::Make("{name: '" + name + "Root', components: [{$type: 'InputGroupRoot', m_sortOrder: " +
                                  std::to_string(order) + R"(}], children: [
      {name: 'Group', transform: {$type: 'RectTransform'}, components: [
        {$type: 'InputGroup', m_navigationMove: '@Move', m_navigationSubmit: '@Submit'}],
       children: [
        {name: 'Move', components: [{$type: 'Axis2DAction', m_xAxisActionId: 0, m_yAxisActionId: 1}]},
        {name: 'Submit', components: [{$type: 'ButtonAction', m_actionId: 9}]},
        {name: 'Attack', components: [{$type: 'ButtonAction', m_actionId: 2, m_holdTime: -1}]},)" +
                                  controls + "]}]}");
    const auto group = root->GetComponentInChildren<InputGroup>();
    // Notes the new choice by name, or "none" when the group has lost it.
    group->OnSelectableChanged.Add(
        [group] { Bench::Note(group->CurrentSelectable() ? group->CurrentSelectable()->name() : "none"); });
    return group;
  }
  static std::string Control(const std::string& name, int x, int y, const std::string& navigation = "") {
    // Doubled braces are literal ones for Format. Without a navigation text the member is left out
    // and the button keeps its default.
    return Format(
        "{{name: '{0}', transform: {{$type: 'RectTransform', anchoredPosition: [{1}, {2}]}}, components: [{{$type: "
        "'Button'{3}}}]}},",
        name, x, y, navigation.empty() ? "" : ", navigation: {" + navigation + "}");
  }
  static Ptr<ButtonAction> ActionOf(const Ptr<InputGroup>& group, const std::string& name) {
    return group->transform().Find(name)->GetComponent<ButtonAction>();
  }
  static void Listen(const Ptr<ButtonAction>& action) {
    action->OnPress.Add([] { Bench::Note("press"); });
    action->OnRelease.Add([] { Bench::Note("release"); });
    action->OnClick.Add([] { Bench::Note("click"); });
    action->OnHold.Add([] { Bench::Note("hold"); });
    // A trailing "0.0" in the expectations is the progress going back to nothing after a hold or a
    // release.
    action->OnHoldProgress.Add([](float progress) { Bench::Note(Format("{0:F1}", progress)); });
  }
  // What the interface tells of an input; the actors' part is left out.
  std::string Push(KeyCode key, bool isDown = true, int frames = 1) {
    Press(key, isDown);
    return Frame(frames);
  }

  // One that isn't for actors.
  std::string Hold(bool isDown, int frames = 1) {
    manager->ResolveUIButton(0, Action::Attack, isDown);
    return Frame(frames);
  }

  // The actors' listeners are removed so that their notes don't mix with those of the interface.
  InputGroups() {
    manager->EventActorCmdChanged.Clear();
    manager->EventActorDirChanged.Clear();
  }

  UIFrame interface;
};

TEST_F(InputGroups, LeadFromControlToControl) {
  // Hidden is nearer to A than B is, but its mode takes it out of the navigation; D lies slightly
  // off the row and must still be reached.
  const auto group =
      Add("Menu", Control("A", 0, 0) + Control("B", 20, 0) + Control("C", 30, 0) + Control("D", 40, 1) +
                      Control("Below", 0, -20, "mode: 'Vertical'") + Control("Hidden", 10, 0, "mode: 'None'"));
  EXPECT_EQ(Frame(3), "A");
  EXPECT_EQ(group->CurrentSelectable()->state(), Selectable::State::Selected);
  EXPECT_EQ(Push(KeyCode::D), "B") << "at once";
  // A held key moves once at once, again after some 25 frames, and then every few frames until
  // there is nothing further to the right.
  EXPECT_EQ(Frame(24), "");
  EXPECT_EQ(Frame(2), "C") << "after half a second";
  EXPECT_EQ(Frame(6), "D") << "and then quickly";
  EXPECT_EQ(Frame(30), "") << "there is none";
  Push(KeyCode::D, false);
  EXPECT_EQ(Push(KeyCode::A), "C");
  Push(KeyCode::A, false);
  manager->SetUIActionLock(LockFlag::Cinema, true);
  // While the lock is set, even a key held for 60 frames must not move the choice.
  EXPECT_EQ(Push(KeyCode::A, true, 60), "");
  Push(KeyCode::A, false);
  manager->SetUIActionLock(LockFlag::Cinema, false);

  const auto below = group->transform().Find("Below")->GetComponent<Selectable>();
  group->SetCurrentSelectable(below, true, false);
  EXPECT_EQ(Bench::TakeNotes(), "Below");
  EXPECT_EQ(Push(KeyCode::D, true, 30), "") << "it leads up and down only";
  Push(KeyCode::D, false);
  below->GetComponent<Button>()->onClick.Add([] { Bench::Note("clicked"); });
  Push(KeyCode::Return);
  // The click comes when the key is let go, not when it goes down.
  EXPECT_EQ(Push(KeyCode::Return, false), "clicked");

  below->gameObject().SetActive(false);
  group->SetNavigationDirty();
  // The choice is first dropped and then made anew, which gives two notes.
  EXPECT_EQ(Frame(2), "none A");
  NamedObject::DestroyImmediate(&group->CurrentSelectable()->gameObject());
  // The chosen control no longer exists when the key arrives: the group falls back to B, and the
  // same press leads on to C.
  EXPECT_EQ(Push(KeyCode::D), "B C") << "the first that is left, and on from there";
}

// Canvases are small in the world, where all lies less than a unit apart.
TEST_F(InputGroups, PreferWhatLiesStraightAhead) {
  // Aside is nearer, at 5 units against 9, but about 53 degrees off the way to the right. The
  // scale brings both distances below one, to 0.5 and 0.9, and the choice must not change with
  // that.
  const auto group = Add("Menu", Control("A", 0, 0) + Control("Aside", 3, 4) + Control("Ahead", 9, 0));
  group->transform().SetLocalScale({0.1f, 0.1f, 1});
  EXPECT_EQ(Frame(3), "A");
  EXPECT_EQ(Push(KeyCode::D), "Ahead");
  Push(KeyCode::D, false);
}

TEST_F(InputGroups, ChooseAnewWhenTheChosenOneIsGone) {
  const auto group = Add("Menu", Control("A", 0, 0) + Control("B", 20, 0));
  EXPECT_EQ(Frame(3), "A");
  // Closes the group, shows or hides A while it is closed, and opens it again. A choice that is
  // still there is kept without a note, and a replaced one isn't restored when A returns.
  const auto reopen = [&](bool hasA) {
    group->gameObject().SetActive(false);
    group->transform().Find("A")->gameObject().SetActive(hasA);
    group->gameObject().SetActive(true);
    return Frame(3);
  };
  EXPECT_EQ(reopen(true), "") << "it is still A";
  EXPECT_EQ(reopen(false), "B");
  EXPECT_EQ(reopen(true), "") << "and stays B";
}

TEST_F(InputGroups, FollowLinksPastWhatIsHidden) {
  const auto group = Add("Menu", Control("A", 0, 0, "mode: 'Explicit', selectOnRight: '@B'") +
                                     Control("B", 0, -10, "mode: 'Explicit', selectOnRight: '@C'") +
                                     Control("C", 0, -20, "mode: 'Explicit', selectOnRight: '@B'"));
  group->transform().Find("B")->gameObject().SetActive(false);
  EXPECT_EQ(Frame(3), "A");
  EXPECT_EQ(Push(KeyCode::D), "C");
  Push(KeyCode::D, false);
  // C leads to the hidden B, and B leads back to C. The search has to end there instead of going
  // round for ever.
  EXPECT_EQ(Push(KeyCode::D), "") << "there is no other";
}

TEST_F(InputGroups, TakeInputOneAfterTheOther) {
  // The menu's higher order puts it before the Hud, so a press reaches the menu alone.
  const auto hud = Add("Hud"), menu = Add("Menu", "", 10);
  Frame(3);
  Listen(ActionOf(hud, "Attack"));
  ActionOf(menu, "Attack")->OnClick.Add([] { Bench::Note("menu"); });
  Hold(true);
  EXPECT_EQ(Hold(false), "menu");
  Hold(true);
  const auto root = hud->GetComponentInParent<InputGroupRoot>();
  root->PushSortOrder(20);
  // No frame has run since the order changed, so the press must be dropped at once. The release
  // then goes to the Hud, which gives no click as it never had the press.
  EXPECT_FALSE(ActionOf(menu, "Attack")->IsActuated()) << "its press is forgotten";
  EXPECT_EQ(Hold(false), "release 0.0") << "the press belonged to the menu";
  root->PopSortOrder();
  // One pop more than there were pushes leaves the root's own order of 0 in place.
  root->PopSortOrder();
  EXPECT_EQ(root->SortOrder(), 0);
  menu->gameObject().SetActive(false);
  EXPECT_EQ(Hold(true), "press");
  EXPECT_EQ(Hold(false), "release click 0.0");

  GameObject::Create("Stray")->AddComponent<InputGroup>();
  Frame(3);
  EXPECT_EQ(bench.TakeErrors(), "No InputGroupRoot was provided for InputGroup [Stray]\n");
  GameObject::Create("Lost")->AddComponent<ButtonAny>();
  Frame();
  EXPECT_EQ(bench.TakeErrors(), "No InputGroup found for ButtonAny from GameObject Lost!\n");
}

// They register one frame after they can be seen.
TEST_F(InputGroups, TakeAPressOfTheirFirstFrame) {
  const auto submit = ActionOf(Add("Hud"), "Submit");
  // Without this the button would also note a hold, as a Submit with its default time does one
  // frame after the press.
  submit->m_holdTime = -1;
  Listen(submit);
  EXPECT_EQ(Push(KeyCode::Return), "");
  // The key went down a frame earlier and is still held; no new key event is needed for the press
  // to arrive.
  EXPECT_EQ(Frame(), "press");
  EXPECT_EQ(Push(KeyCode::Return, false), "release click 0.0");
  EXPECT_EQ(Frame(3), "");
}

TEST_F(InputGroups, TellClicksFromHolds) {
  const auto group = Add("Hud");
  const auto action = ActionOf(group, "Attack");
  Listen(action);
  Frame(3);
  action->SetHoldTime(0.09f);
  action->m_progressDelay = 0.05f;
  // The numbers fit frames of 0.02: progress starts after the delay of 0.05 with 0.06 / 0.09 = 0.7
  // and 0.08 / 0.09 = 0.9, and at 0.10 the hold is complete. A finished hold doesn't prevent the
  // click, but a limit on the click's time does.
  EXPECT_EQ(Hold(true, 8), "press 0.7 0.9 hold 0.0");
  EXPECT_EQ(Hold(false), "release click 0.0");
  action->SetMaxClickDelay(0.1f);
  Hold(true, 8);
  EXPECT_EQ(Hold(false), "release 0.0") << "it took too long";
  const auto submit = ActionOf(group, "Submit");
  Listen(submit);
  EXPECT_EQ(Push(KeyCode::Return), "press") << "no progress without time";
  EXPECT_EQ(Frame(), "hold 0.0");
  Push(KeyCode::Return, false);

  action->SetHoldTime(0.1f);
  Hold(true);
  manager->SetUIActionLock(LockFlag::Cinema, true);
  // The lock ends the press silently: no release is noted, and the hold time of 0.1 passes without
  // a hold.
  EXPECT_EQ(Frame(20), "");
  EXPECT_FALSE(action->IsActuated());
  manager->SetUIActionLock(LockFlag::Cinema, false);
  EXPECT_EQ(Hold(false), "release 0.0") << "but no click";

  // One that lets nothing else through, while it is held.
  submit->m_allowChannels = ChannelFlags::None;
  Push(KeyCode::Return);
  // This hold is that of the submit button, whose press was in the notes dropped above; the attack
  // button gets nothing until submit is let go.
  EXPECT_EQ(Hold(true), "hold 0.0");
  Hold(false);
  Push(KeyCode::Return, false);
  EXPECT_EQ(Hold(true), "press");
  action->SetInteractable(false);
  EXPECT_FALSE(action->IsActuated());
  // Switching the button off has already dropped its press, so letting go tells nothing.
  EXPECT_EQ(Hold(false), "");
}

TEST_F(InputGroups, MakeOneWayOfTwo) {
  const auto stick = Add("Hud")->transform().Find("Move")->GetComponent<Axis2DAction>();
  stick->OnChange.Add([](Vector2 value) { Bench::Note(Format("{0:F1},{1:F1}", value.x, value.y)); });
  stick->m_forceOneDir = true;
  for (const bool isDigital : {false, true}) {
    stick->SetDigitize(isDigital);
    // Equal parts go to the vertical axis, otherwise the larger one wins. The third value comes to
    // the same result as the second and isn't reported again. As a digital stick, 0.7 becomes 1
    // and 0.4 becomes 0.
    for (const Vector2 value : {Vector2(0.7f, 0.7f), {0.7f, 0.2f}, {0.7f, 0.3f}, {0.4f, 0}}) stick->OnAxis2D(value, false);
    EXPECT_EQ(Bench::TakeNotes(), isDigital ? "0.0,1.0 1.0,0.0 0.0,0.0" : "0.0,0.7 0.7,0.0 0.4,0.0");
    // Clears the last value so that the second round starts like the first.
    stick->ResetStatus();
  }
}

TEST_F(InputGroups, ScrollWhatIsLongerThanItsView) {
  // The content is as high as asked within a view of 100, so 300 can scroll and 100 can't. The
  // name ties the content and the target to this view.
  const auto view = [](const char* name, int height) {
    return Format(
        "{{name: '{0}', transform: {{$type: 'RectTransform', sizeDelta: [100, 100]}}, components: [{{$type: 'ScrollView', "
        "content: '@{0}Text', horizontal: false}},"
        " {{$type: 'TriggleScrollElem', Target: '@{0}', MulSensitivity: 1}}], children: [{{name: '{0}Text', transform: "
        "{{$type: 'RectTransform',"
        " sizeDelta: [100, {1}]}}}}]}},",
        name, height);
  };
  const auto group = Add("Page",
                         "{name: 'Stick', components: [{$type: 'AxisAction', m_actionId: 1}]}, {name: 'All', components: "
                         "[{$type: 'TriggleScroll', "
                         "Input: '@Stick', IsGroup: true}], children: [" +
                             view("Long", 300) + view("Short", 100) + "]}");
  Frame(3);
  const auto input = group->GetComponentInChildren<AxisAction>();
  const Ptr<Transform> all = group->transform().Find("All");
  const auto text = all->Find("Long/LongText"), fitting = all->Find("Short/ShortText");
  const Vector3 before = text->localPosition(), fittingBefore = fitting->localPosition();
  EXPECT_TRUE(input->Visualize());
  Push(KeyCode::W, true, 3);
  const float way = text->localPosition().y - before.y;
  EXPECT_LT(way, 0);
  Push(KeyCode::W, false);
  // Back to the start, so that the second run covers the same way as the first and can be compared
  // with it.
  text->SetLocalPosition(before);
  all->GetComponent<TriggleScroll>()->Register(all->Find("Long")->GetComponent<TriggleScrollElem>());
  Push(KeyCode::W, true, 3);
  EXPECT_NEAR(text->localPosition().y - before.y, way, 0.01f) << "a member that comes twice scrolls once";
  Push(KeyCode::W, false);
  EXPECT_EQ(fitting->localPosition(), fittingBefore);
  RectOf(*text)->SetSizeDelta({100, 50});
  Frame(2);
  // The long text now fits its view too; with nothing left to scroll, the stick's hint goes away.
  EXPECT_FALSE(input->Visualize());
}

TEST_F(InputGroups, PointAtWhatIsSelected) {
  const bool wasMobile = std::exchange(Moxa::Criteria::UseMobileUI, true);
  const auto original =
      Bench::Make("{name: 'Hand', transform: {$type: 'RectTransform'}, components: [{$type: 'VirtualPointer'}]}");
  const auto home = Bench::Make("{name: 'Home', transform: {$type: 'RectTransform'}}");
  // The group's pointer comes from this prefab, and the root is where it is put when no group uses
  // it.
  manager->virtualPointerPrefab = original;
  manager->virtualPointerRoot = &home->transform();
  const auto group = Add("Menu",
                         "{name: 'A', transform: {$type: 'RectTransform', localScale: [0.5, 0.5, 1]}, components: [{$type: "
                         "'Button'}], children: [{name: 'Mark', "
                         "transform: {$type: 'RectTransform'}, components: [{$type: 'PointerRoot'}]}]}," +
                             Control("B", 300, 0));
  group->pointerSupport = PointerSupport::Enabled;
  Frame(30);
  // A has a PointerRoot below it, so the hand goes there and not onto A itself. A is scaled by
  // 0.5, which the hand has to make up for to keep its size of 1.
  const auto mark = group->transform().Find("A/Mark");
  ASSERT_EQ(mark->childCount(), 1);
  const Ptr<Transform> hand = mark->GetChild(0);
  EXPECT_EQ(hand->localPosition(), Vector3());
  EXPECT_NEAR(hand->lossyScale().x, 1, 1e-3f) << "as large as ever";
  group->SetCurrentSelectable(group->transform().Find("B")->GetComponent<Button>(), false, false);
  Frame();
  // One of the two times passed is zero, and the hand must still arrive. B has no PointerRoot, so
  // the control itself becomes the parent.
  Tweens::Advance(TweenUpdate::Normal, 0, 1);  // while a fight waits
  EXPECT_EQ(hand->parent()->name(), "B");
  EXPECT_EQ(hand->localPosition(), Vector3());
  group->gameObject().SetActive(false);
  // The hand leaves the closed group at once, without waiting for a frame.
  EXPECT_EQ(hand->parent()->name(), "Home");
  Moxa::Criteria::UseMobileUI = wasMobile;
}

}  // namespace
}  // namespace zarn
