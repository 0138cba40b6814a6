/*
 * Runs small scenes frame by frame and compares the order of component callbacks with an expected
 * line of notes. Witness and Mover components write notes to the bench, Bench::Step runs frames,
 * and TakeNotes hands back what was noted since it was last called. An expectation therefore
 * covers only what happened after the previous one, and a bare TakeNotes throws away the noise of
 * the setup. TakeErrors does the same for reported errors. Reactions let a test act from inside a
 * callback, where order matters most.
 */
#include "engine/bench.h"
#include "engine/core/wait.h"
#include "engine/scene/components.h"

namespace zarn {
namespace {

// An inactive object, so that its witness can be told what to do before it wakes.
Ptr<Witness> MakeAsleep(std::string name) {
  auto object = GameObject::Create(std::move(name));
  // Must come before AddComponent: on an active object that call runs Awake and OnEnable at once,
  // before a test could set a reaction.
  object->SetActive(false);
  return object->AddComponent<Witness>();
}

class Callbacks : public testing::Test {
 protected:
  Bench bench;
};

TEST_F(Callbacks, ComeInTheirOrder) {
  auto object = GameObject::Create("A");
  // Awake and OnEnable come inside this call, while Start waits for the next frame and comes
  // before that frame's other callbacks.
  object->AddComponent<Witness>();
  EXPECT_EQ(bench.TakeNotes(), "A.Awake A.OnEnable");
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(), "A.Start A.FixedUpdate A.Update A.LateUpdate A.OnGUI");
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(), "A.FixedUpdate A.Update A.LateUpdate A.OnGUI");
  // Destroy only asks for the end. The object still takes part in the whole next frame, gets
  // OnDisable and OnDestroy after OnGUI, and only then does the pointer turn false.
  GameObject::Destroy(object);
  EXPECT_TRUE(object) << "lives until the frame ends";
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(), "A.FixedUpdate A.Update A.LateUpdate A.OnGUI A.OnDisable A.OnDestroy");
  EXPECT_FALSE(object);
}

TEST_F(Callbacks, WaitUntilTheObjectIsActive) {
  auto witness = MakeAsleep("A");
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(), "");
  witness->gameObject().SetActive(true);
  EXPECT_EQ(bench.TakeNotes(), "A.Awake A.OnEnable");
  // Off and on again brings OnDisable and OnEnable, but no second Awake.
  witness->gameObject().SetActive(false);
  witness->gameObject().SetActive(true);
  EXPECT_EQ(bench.TakeNotes(), "A.OnDisable A.OnEnable");
}

// An object that never woke ends without OnDisable or OnDestroy, so OnDestroy can't be relied on
// to undo what happened before Awake.
TEST_F(Callbacks, OfASleeperThatIsDestroyedNeverCome) {
  GameObject::DestroyImmediate(MakeAsleep("A"));
  EXPECT_EQ(bench.TakeNotes(), "");
}

TEST_F(Callbacks, OfDisabledComponentsAreAwakeAndOnDestroyOnly) {
  auto witness = MakeAsleep("A");
  // Disabled while still asleep, the component gets its Awake on waking but neither OnEnable nor
  // Start. Both are made up for once it is enabled.
  witness->SetEnabled(false);
  witness->gameObject().SetActive(true);
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(), "A.Awake");
  witness->SetEnabled(true);
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(), "A.OnEnable A.Start A.FixedUpdate A.Update A.LateUpdate A.OnGUI");
  // This call brings the OnDisable. The destruction after it adds only OnDestroy, as a disabled
  // component isn't disabled twice.
  witness->SetEnabled(false);
  GameObject::DestroyImmediate(witness);
  EXPECT_EQ(bench.TakeNotes(), "A.OnDisable A.OnDestroy");
}

TEST_F(Callbacks, OfAComponentThatDisablesItselfOnCreation) {
  auto witness = MakeAsleep("A");
  // OnEnable is decided after Awake has returned, so a component that switches itself off in Awake
  // gets neither OnEnable nor Start.
  witness->reactions["Awake"] = [](Witness& self) { self.SetEnabled(false); };
  witness->gameObject().SetActive(true);
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(), "A.Awake");
}

TEST_F(Callbacks, GoFromParentsToChildrenWhoAreAllActiveAlready) {
  auto parent = MakeAsleep("Parent");
  auto child = GameObject::Create("Child", &parent->transform());
  child->AddComponent<Witness>();
  auto grandchild = GameObject::Create("Off", &child->transform());
  grandchild->SetActive(false);
  grandchild->AddComponent<Witness>();
  size_t found = 0;
  // The search skips inactive objects, so 2 means Parent and Child: Child already counts as active
  // in the very first Awake, before its own. Off is left out because it is switched off itself.
  parent->reactions["Awake"] = [&](Witness& self) { found = self.GetComponentsInChildren<Witness>().size(); };
  parent->gameObject().SetActive(true);
  EXPECT_EQ(found, 2u);
  EXPECT_EQ(bench.TakeNotes(), "Parent.Awake Parent.OnEnable Child.Awake Child.OnEnable");
  EXPECT_TRUE(child->activeInHierarchy());
  EXPECT_FALSE(grandchild->activeInHierarchy());
  parent->gameObject().SetActive(false);
  EXPECT_EQ(bench.TakeNotes(), "Parent.OnDisable Child.OnDisable");
}

// First has the order number -5 and so goes before the two plain witnesses, though it was created
// second. Those two keep the order of their creation.
TEST_F(Callbacks, OfFramesComeByOrderNumberThenCreation) {
  auto late = GameObject::Create("Late")->AddComponent<Witness>();
  auto first = GameObject::Create("First")->AddComponent<EarlyWitness>();
  auto last = GameObject::Create("Last")->AddComponent<Witness>();
  // The explicit Ptr<Witness> is needed because a braced list in a for loop must have elements of
  // one type.
  for (const Ptr<Witness>& witness : {late, Ptr<Witness>(first), last}) witness->isBrief = true;
  // Late misses the first frame and is enabled after the others have started. It still updates
  // before Last, so the time of enabling doesn't count, and its Start precedes even First.Update.
  late->SetEnabled(false);
  bench.Step();
  bench.TakeNotes();
  late->SetEnabled(true);
  // Drops Late.OnEnable, which came inside SetEnabled and not in the frame.
  bench.TakeNotes();
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(), "Late.Start First.Update Late.Update Last.Update");
}

TEST_F(Callbacks, StartComesBeforeTheFirstOfAFrameWheneverItWasAdded) {
  auto first = GameObject::Create("A")->AddComponent<Witness>();
  first->reactions["Update"] = [](Witness& self) {
    self.reactions.clear();
    // B is born in the middle of the updates. It wakes on the spot and starts before the next kind
    // of callback, so it misses this frame's FixedUpdate and Update but joins in from LateUpdate
    // on.
    GameObject::Create("B")->AddComponent<Witness>();
  };
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(),
            "A.Awake A.OnEnable A.Start A.FixedUpdate A.Update B.Awake B.OnEnable B.Start A.LateUpdate B.LateUpdate A.OnGUI "
            "B.OnGUI");
}

// Whatever one component does, the others have their turn.
TEST_F(Callbacks, OfOthersGoOn) {
  struct Case {
    const char* name;
    std::function<void(Witness&)> reaction;
    // Compared as a whole, like errors. A case that leaves errors out thereby demands that nothing
    // was reported.
    const char* notes;
    const char* errors = "";
  };
  // In the last case the copy wakes inside A.Update but gets its Start only after B.Update, and no
  // Update in this frame. No LateUpdate follows its Start, which shows that isBrief was copied
  // too.
  const Case cases[] = {
      {"an error", [](Witness&) { throw NullReferenceError(); }, "A.Update B.Update",
       "Witness on /A: NullReferenceError: Object reference not set to an instance of an object\n"},
      {"no exception of ours", [](Witness&) { throw 5; }, "A.Update B.Update", "Witness on /A: unknown error\n"},
      {"its own end", [](Witness& self) { GameObject::DestroyImmediate(&self); },
       "A.Update A.OnDisable A.OnDestroy B.Update"},
      {"the end of its object", [](Witness& self) { GameObject::DestroyImmediate(&self.gameObject()); },
       "A.Update A.OnDisable A.OnDestroy B.Update"},
      {"its object switched off", [](Witness& self) { self.gameObject().SetActive(false); },
       "A.Update A.OnDisable B.Update"},
      {"a copy of itself", [](Witness& self) { GameObject::Instantiate(&self.gameObject()); },
       "A.Update A.Awake A.OnEnable B.Update A.Start"},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    auto acting = GameObject::Create("A")->AddComponent<Witness>();
    auto other = GameObject::Create("B")->AddComponent<Witness>();
    acting->isBrief = other->isBrief = true;
    // Gets Start out of the way before the reaction is set, so that the next frame holds only
    // Update and its consequences.
    bench.Step();
    bench.TakeNotes();
    acting->reactions["Update"] = c.reaction;
    bench.Step();
    EXPECT_EQ(bench.TakeNotes(), c.notes);
    EXPECT_EQ(bench.TakeErrors(), c.errors);
    // Ends whatever the case has left alive, so the next one begins with its own two objects only.
    // The notes of those ends are dropped.
    Scene::Replace("", {});
    bench.TakeNotes();
  }
}

// Routines and tasks

Routine Count(Ptr<Component> owner) {
  // Has no end of its own: it counts once per frame until the engine drops it. The first note
  // comes before the first wait.
  for (int i = 1;; ++i) {
    Bench::Note(owner->name() + std::to_string(i));
    co_await WaitNextFrame();
  }
}

TEST_F(Callbacks, RoutinesLiveUntilTheObjectSleepsOrDies) {
  auto mover = GameObject::Create("A")->AddComponent<Mover>();
  // The routine runs to its first wait inside this call, which gives A1. The two frames below add
  // A2 and A3, although the component is disabled by then.
  mover->StartCoroutine(Count(mover));
  mover->SetEnabled(false);
  bench.Step(2);
  EXPECT_EQ(bench.TakeNotes(), "A1 A2 A3");
  mover->gameObject().SetActive(false);
  // Waking the object again doesn't bring back the routine that ended when it was switched off.
  mover->gameObject().SetActive(true);
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(), "");
  mover->StartCoroutine(Count(mover));
  // Ending the component alone is enough to stop its routine, so A1 from the start is all that
  // gets noted.
  GameObject::DestroyImmediate(mover);
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(), "A1");
}

TEST_F(Callbacks, NoRoutineStartsOnAnInactiveObject) {
  auto mover = GameObject::Create("A")->AddComponent<Mover>();
  mover->gameObject().SetActive(false);
  // The result is empty and the body of Count never runs, not even up to its first wait, hence no
  // A1.
  EXPECT_FALSE(mover->StartCoroutine(Count(mover)));
  EXPECT_EQ(bench.TakeErrors(), "no routine starts on an inactive object: /A\n");
  EXPECT_EQ(bench.TakeNotes(), "");
}

Task<> Outlive(Ref<Witness> self) {
  co_await WaitNextFrame();
  // A Ref turns false once its component is destroyed, just as a Ptr does, but it keeps the
  // memory.
  Bench::Note(self ? "alive" : "dead");
  self->isBrief = true;  // its storage is still there
}

TEST_F(Callbacks, TasksGoOnWhenTheirOwnerDies) {
  auto witness = GameObject::Create("A")->AddComponent<Witness>();
  const Task<> task = Outlive(Ref<Witness>(witness));
  // Unlike a routine, a task isn't tied to an object: it resumes in the next frame and runs to its
  // end.
  GameObject::DestroyImmediate(&witness->gameObject());
  bench.TakeNotes();
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(), "dead");
  EXPECT_TRUE(task.IsDone());
}

TEST_F(Callbacks, AListenerMayRemoveItself) {
  Event<int> event;
  // Declared before it gets its value, so that the listener can capture it and hand the very same
  // delegate to Remove.
  Delegate<void(int)> once;
  once = Delegate<void(int)>([&](int value) {
    // Removal in the middle of a Raise must not cost the next listener its turn: each1 still
    // follows once1, and only the second Raise goes without this one.
    event.Remove(once);
    Bench::Note("once" + std::to_string(value));
  });
  event.Add(once);
  event.Add([](int value) { Bench::Note("each" + std::to_string(value)); });
  event.Raise(1);
  event.Raise(2);
  EXPECT_EQ(bench.TakeNotes(), "once1 each1 each2");
  once = nullptr;
}

TEST_F(Callbacks, OneMayEndOthersThatAreStillToCome) {
  auto parent = MakeAsleep("A");
  auto child = GameObject::Create("B", &parent->transform())->AddComponent<Witness>();
  auto other = GameObject::Create("C", &parent->transform())->AddComponent<Witness>();
  // B is ended after the waking of the tree has begun but before its own turn. It leaves no note
  // of its own, A hears that its children changed, and C still wakes.
  parent->reactions["OnEnable"] = [&](Witness&) { GameObject::DestroyImmediate(&child->gameObject()); };
  bench.TakeNotes();
  parent->gameObject().SetActive(true);
  EXPECT_EQ(bench.TakeNotes(), "A.Awake A.OnEnable A.OnChildrenChanged C.Awake C.OnEnable");
  EXPECT_FALSE(child);
  // Asks for the end of a parent that is ending already. The inner call must change nothing, so
  // each callback comes once, with every OnDisable before the first OnDestroy.
  other->reactions["OnDestroy"] = [&](Witness&) { GameObject::DestroyImmediate(&parent->gameObject()); };
  GameObject::DestroyImmediate(&parent->gameObject());
  EXPECT_EQ(bench.TakeNotes(), "A.OnDisable C.OnDisable A.OnDestroy C.OnDestroy");
}

TEST_F(Callbacks, MoveOfAChildWhileItsSiblingsWake) {
  auto parent = MakeAsleep("Top");
  auto leaving = GameObject::Create("A", &parent->transform())->AddComponent<Witness>();
  GameObject::Create("B", &parent->transform())->AddComponent<Witness>();
  // A leaves for the root during its own Awake. It still gets its OnEnable, and B isn't skipped
  // although the children of Top have changed meanwhile.
  leaving->reactions["Awake"] = [](Witness& self) { self.transform().SetParent(nullptr); };
  bench.TakeNotes();
  parent->gameObject().SetActive(true);
  EXPECT_EQ(bench.TakeNotes(), "Top.Awake Top.OnEnable A.Awake Top.OnChildrenChanged A.OnEnable B.Awake B.OnEnable");
}

TEST_F(Callbacks, NoticesReachDisabledComponentsToo) {
  auto witness = GameObject::Create("A")->AddComponent<Witness>();
  witness->SetEnabled(false);
  // B has never woken and so gets no notice, whereas A, which is merely disabled, does.
  MakeAsleep("B");
  bench.TakeNotes();
  Scene::NotifyAll(&Component::OnApplicationPause, true);
  EXPECT_EQ(bench.TakeNotes(), "A.Paused");
}

TEST_F(Callbacks, MessagesGoByName) {
  auto object = GameObject::Create("A");
  object->AddComponent<Mover>();
  object->AddComponent<Mover>();
  object->AddComponent<Witness>();
  bench.TakeNotes();
  // Both Movers have an OnKey and both are called. The Witness has none and is passed over, and a
  // name that nobody has leaves no note.
  object->SendMessage("OnKey", 7);
  object->SendMessage("OnNothing", 7);
  EXPECT_EQ(bench.TakeNotes(), "A.OnKey7 A.OnKey7");
}

TEST_F(Callbacks, WhatCantBeDestroyedDoesntKeepOthersAlive) {
  auto object = GameObject::Create("A"), other = GameObject::Create("B");
  // A transform can't be destroyed on its own. The request ends up as an error, while the one for
  // the other object is still carried out in the same frame.
  GameObject::Destroy(&object->transform());
  GameObject::Destroy(other);
  bench.Step();
  EXPECT_TRUE(object);
  EXPECT_FALSE(other);
  EXPECT_NE(bench.TakeErrors(), "");
}

TEST_F(Callbacks, ADyingObjectTakesNothingNew) {
  auto witness = GameObject::Create("A")->AddComponent<Witness>();
  auto other = GameObject::Create("B");
  bool isRefused = false;
  witness->reactions["OnDestroy"] = [&](Witness& self) {
    EXPECT_THROW(self.gameObject().AddComponent<Witness>(), InvalidOperationError);
    EXPECT_THROW(other->transform().SetParent(&self.transform()), InvalidOperationError);
    // Proves that the reaction ran at all. Without it the test would pass even if OnDestroy never
    // came.
    isRefused = true;
  };
  GameObject::DestroyImmediate(&witness->gameObject());
  EXPECT_TRUE(isRefused);
  EXPECT_TRUE(other);
}

}  // namespace
}  // namespace zarn
