/*
 * Compares the scene's building blocks with bare C++: Ptr with a raw pointer, component updates
 * with virtual calls, and copies of a template with objects made in code. Both sides of a
 * comparison do the same work on equal data, so a change to one side needs the same change on the
 * other.
 */
#include <benchmark/benchmark.h>

#include <memory>
#include <vector>

#include "engine/core/json.h"
#include "engine/scene/components.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_frame.h"
#include "engine/scene/template.h"
#include "ratio.h"

namespace zarn {
namespace {

struct Target : Object {
  long long value = 1;
  // Kept out of line, so that a real call remains on both sides and only the way to the object
  // differs.
  [[gnu::noinline]] void Add(long long& total) { total += value; }
};

void ComparePointers() {
  // Owns the objects; the other two lists point at the very same ones, so both sides touch the
  // same memory.
  std::vector<std::unique_ptr<Target>> targets;
  std::vector<Ptr<Target>> ours;
  std::vector<Target*> bare;
  for (int i = 0; i < 1000; ++i) {
    targets.push_back(std::make_unique<Target>());
    ours.push_back(targets.back().get());
    bare.push_back(targets.back().get());
  }
  auto use = [](auto& pointers, auto&& what) {
    long long total = 0;
    // 20,000 rounds over 1,000 pointers make 20 million uses. Showing the total to the optimizer
    // after each round keeps it from merging or dropping the rounds.
    for (int round = 0; round < 20'000; ++round) {
      for (auto& pointer : pointers) what(pointer, total);
      benchmark::DoNotOptimize(total);
    }
  };
  auto call = [](auto& pointer, long long& total) { pointer->Add(total); };
  CompareRuns(
      "a call through Ptr / a bare pointer", [&] { use(ours, call); }, [&] { use(bare, call); }, 1.3);
  auto read = [](auto& pointer, long long& total) { total += pointer->value; };
  CompareRuns(
      "a field read through Ptr / a bare pointer", [&] { use(ours, read); }, [&] { use(bare, read); });
}

// A plain counterpart of a component: one virtual call per object and frame. The destructor is
// virtual because the objects are deleted through this base.
struct Callee {
  virtual ~Callee() = default;
  virtual void Call() = 0;
};
struct Adding : Callee {
  long long step = 1;
  // Adds to the same sum as Adder does, so the work inside the call is equal.
  void Call() override { Adder::sum += step; }
};

void CompareFrames() {
  constexpr int count = 10'000, frames = 1000;
  const SceneFrame scenes;
  std::vector<std::unique_ptr<Callee>> callees;
  for (int i = 0; i < count; ++i) {
    GameObject::Create()->AddComponent<Adder>();
    callees.push_back(std::make_unique<Adding>());
  }
  // One frame runs ahead of the timing, which keeps work done only in a first frame out of the
  // result.
  MainLoop::Step(0.01);
  CompareRuns(
      "a frame of 10,000 components / plain calls",
      [] {
        for (int i = 0; i < frames; ++i) MainLoop::Step(0.01);
      },
      [&] {
        for (int i = 0; i < frames; ++i) {
          for (auto& callee : callees) callee->Call();
        }
      },
      3);
}

// Makes by hand what the template in CompareCopies describes: a top, a target and 18 parts, 20
// objects in all. Layer, position and the values of Walker have to match that text, or the
// comparison is no longer fair.
Ptr<GameObject> BuildInCode() {
  auto top = GameObject::Create("Top");
  auto target = GameObject::Create("Target", &top->transform());
  for (int i = 0; i < 18; ++i) {
    auto object = GameObject::Create("Part", &top->transform());
    object->layer = 15;
    object->transform().SetLocalPosition({1, 2, 0});
    auto walker = object->AddComponent<Walker>();
    walker->speed = 2;
    walker->lives = 5;
    walker->voice = "loud";
    walker->target = target;
  }
  return top;
}

void CompareCopies() {
  const SceneFrame scenes;
  Json parts = Json::List({Json::Object({{"name", "Target"}})});
  for (int i = 0; i < 18; ++i) {
    // The reference "@Target" names the sibling added first, as BuildInCode sets the target by
    // pointer.
    parts.Add(Json::Parse(R"({"name": "Part", "layer": 15, "transform": {"localPosition": [1, 2, 0]},
        "components": [{"$type": "Walker", "speed": 2, "lives": 5, "voice": "loud", "target": "@Target"}]})"));
  }
  DataReader reader("bench");
  const Own<GameObject> original = ReadTemplate(Json::Object({{"name", "Top"}, {"children", parts}}), reader);
  // Stops here if the template has problems, before a faulty one is measured.
  reader.ThrowProblems();
  auto repeat = [](auto make) {
    // Each object tree is destroyed as soon as it is made, so only one exists at a time. The loop
    // steps at i = 0, 50 and so on up to 450, ten times for either side.
    for (int i = 0; i < 500; ++i) {
      GameObject::DestroyImmediate(make());
      if (i % 50 == 0) MainLoop::Step(0.01);
    }
  };
  CompareRuns(
      "a copy of 20 objects / made in code", [&] { repeat([&] { return GameObject::Instantiate(original); }); },
      [&] { repeat(BuildInCode); }, 2);
}

}  // namespace
}  // namespace zarn

int main() {
  zarn::ComparePointers();
  zarn::CompareFrames();
  zarn::CompareCopies();
}
