/*
 * Replaces and loads whole scenes and checks what becomes of their objects, in which order
 * listeners hear of it, and what happens when a listener, a dying object or the source interferes.
 * Read turns lenient JSON into objects that are not in a scene yet, Scene::Replace or Scene::Load
 * puts them in place, and Roots shows the top objects of the active scene as one string.
 */
#include "engine/bench.h"
#include "engine/core/wait.h"
#include "engine/scene/components.h"

namespace zarn {
namespace {

class Scenes : public testing::Test {
 protected:
  std::vector<Own<GameObject>> Read(const char* text) {
    DataReader reader("scene");
    auto objects = ReadSceneObjects(Json::Parse(text, Json::Mode::Lenient), reader);
    // The reader gathers problems instead of throwing, so without this a typo in a test's text
    // would go unnoticed.
    reader.ThrowProblems();
    return objects;
  }
  std::string Roots() {
    std::string names;
    for (const Ptr<GameObject>& root : Scene::Active()->GetRootGameObjects()) names += root->name();
    return names;
  }

  Bench bench;
};

TEST_F(Scenes, ReplaceEachOther) {
  Scene::Unloaded.Add([](std::string name) { Bench::Note("Unloaded:" + name); });
  Scene::ActiveChanged.Add([](std::string before, std::string now) { Bench::Note(before + ">" + now); });
  Scene::Loaded.Add([](std::string name) { Bench::Note("Loaded:" + name); });
  Scene::Replace("One",
                 Read("[{name: 'A', components: [{$type: 'Witness'}, {$type: 'Mover', target: '@B'}]}, {name: 'B'}]"));
  EXPECT_EQ(bench.TakeNotes(), "Unloaded: >One A.Awake A.OnEnable Loaded:One");
  EXPECT_EQ(Roots(), "AB");
  // A names B before B appears in the text, so references are resolved only after both have been
  // read.
  EXPECT_EQ(GameObject::Find("A")->GetComponent<Mover>()->target, GameObject::Find("B"));

  auto kept = GameObject::Create("Kept");
  auto below = GameObject::Create("Below", &kept->transform());
  // Called on a child, yet it keeps the child along with its parent Kept. Both then stand outside
  // the active scene, so Roots shows only C until MoveToActive brings Kept in.
  GameObject::DontDestroyOnLoad(below);
  const Ptr<Scene> one = Scene::Active();
  Scene::Replace("Two", Read("[{name: 'C'}]"));
  // The old objects end first, then come Unloaded, ActiveChanged and Loaded, the last one after
  // any new objects have woken.
  EXPECT_EQ(bench.TakeNotes(), "A.OnDisable A.OnDestroy Unloaded:One One>Two Loaded:Two");
  EXPECT_FALSE(one);
  EXPECT_FALSE(GameObject::Find("A"));
  EXPECT_EQ(GameObject::Find("Below"), below);
  EXPECT_EQ(Roots(), "C");
  Scene::MoveToActive(kept);
  EXPECT_EQ(Roots(), "CKept");
}

TEST_F(Scenes, ComeAlthoughAListenerFails) {
  // The error is reported, but the change of scenes goes through.
  Scene::Unloaded.Add([](std::string) { throw NullReferenceError(); });
  Scene::Replace("Next", Read("[{name: 'A'}]"));
  EXPECT_EQ(Roots(), "A");
  EXPECT_NE(bench.TakeErrors(), "");
}

TEST_F(Scenes, WhatIsMadeWhileTheyEndEndsWithThem) {
  auto witness = GameObject::Create("A")->AddComponent<Witness>();
  Ptr<GameObject> late;
  // Late is made while the old scene is being cleared. It must neither survive nor slip into the
  // next one.
  witness->reactions["OnDestroy"] = [&](Witness&) { late = GameObject::Create("Late"); };
  Scene::Replace("Next", {});
  EXPECT_FALSE(late);
  EXPECT_EQ(Roots(), "");
}

TEST_F(Scenes, MayBeReplacedByAnObjectThatEnds) {
  auto witness = GameObject::Create("A")->AddComponent<Witness>();
  // Here the change of scenes begins inside the end of a frame, while the object that asks for it
  // is already dying.
  witness->reactions["OnDestroy"] = [&](Witness&) { Scene::Replace("Next", {}); };
  GameObject::Destroy(&witness->gameObject());
  bench.Step();
  EXPECT_EQ(Scene::Active()->name(), "Next");
  EXPECT_FALSE(witness);
}

TEST_F(Scenes, LoadFromTheirSource) {
  Scene::source = [this](std::string name, std::vector<Own<GameObject>>& objects) -> Task<> {
    co_await WaitNextFrame();
    if (name != "One") throw IoError("there is no scene " + name);
    objects = Read("[{name: 'A'}]");
  };
  const Task<> load = Scene::Load("One");
  // One step isn't enough: the source itself waits a frame, and the objects stand in the scene
  // only after the second.
  bench.Step();
  EXPECT_EQ(Roots(), "");
  bench.Step();
  EXPECT_TRUE(load.IsDone());
  EXPECT_EQ(Roots(), "A");
  const Task<> miss = Scene::Load("Two");
  bench.Step(2);
  // The error stays in the task until Result is called, and the old scene remains active.
  EXPECT_THROW(miss.Result(), IoError);
  EXPECT_EQ(Scene::Active()->name(), "One");
  Scene::source = nullptr;
  EXPECT_THROW(Scene::Load("One").Result(), InvalidOperationError);
}

}  // namespace
}  // namespace zarn
