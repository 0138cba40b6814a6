/*
 * Reads templates from JSON text, makes running objects of them, and checks what a copy takes
 * over, shares or leaves behind. Bench::Make gives a live object in one go, ReadText gives only
 * the template, and GameObject::Instantiate copies either kind. Library stands in for a store of
 * assets, so that one template can build on another by path. The data classes Walk, Step and Range
 * show how owned, shared and unsaved fields fare in a copy.
 */
#include <gmock/gmock.h>

#include "engine/bench.h"
#include "engine/core/type.h"
#include "engine/scene/components.h"

namespace zarn {
namespace {

class Templates : public testing::Test {
 protected:
  Bench bench;
};

TEST_F(Templates, BecomeRunningObjects) {
  // A reference is a name or a path after the @, with a component type after a colon where the
  // object has to be narrowed down. A field of type Mover finds the Mover of the named object by
  // itself.
  auto hero = bench.Make(R"({
      "name": "Hero", "layer": 15, "tag": "Player",
      "transform": {"localPosition": [0, 1, 0]},
      "components": [
        {"$type": "Mover", "speed": 2, "target": "@Foot", "follower": "@Leg/Foot", "part": "@Leg/Foot:Mover"},
        {"$type": "Witness"}],
      "children": [
        {"name": "Leg", "children": [{"name": "Foot", "components": [{"$type": "Mover", "way": "Up", "enabled": false}]}]}]
      })");
  EXPECT_EQ(bench.TakeNotes(), "Hero.Awake Hero.OnEnable");
  bench.Step(3);
  // It begins at (0, 1) and goes right by 2 in each of three frames, which gives (6, 1).
  EXPECT_EQ(hero->transform().position(), Vector3(6, 1));
  EXPECT_EQ(hero->layer, 15);
  EXPECT_EQ(hero->tag, "Player");
  auto mover = hero->GetComponent<Mover>();
  EXPECT_EQ(mover->target, GameObject::Find("Foot"));
  EXPECT_EQ(mover->follower->way, Mover::Way::Up);
  EXPECT_EQ(Ptr<NamedObject>(mover->follower), mover->part);  // not its object, which would do as well
  // The Mover of Foot is disabled, so Foot has not moved within Leg, though it travels along with
  // Hero.
  EXPECT_EQ(mover->follower->transform().localPosition(), Vector3());
}

TEST_F(Templates, MayStayInactive) {
  auto object = bench.Make(R"({name: "A", active: false, components: [{$type: "Witness"}]})");
  EXPECT_EQ(bench.TakeNotes(), "");
  EXPECT_FALSE(object->activeSelf());
}

TEST_F(Templates, SayWhatIsWrong) {
  // Each text stands with a part of the message it must cause. Where the message begins with
  // test:2, the text has a line break before the mistake, so the line number is checked as well.
  const std::pair<const char*, const char*> cases[] = {
      {"{components: [\n{$type: 'Movr'}]}", "test:2: there is no type Movr"},
      {"{components: [{}]}", "$type"},
      {"{components: [{$type: 'Range'}]}", "Range is no Component"},
      {"{components: [{$type: 'Mover',\n target: '@Nobody'}]}", "test:2: there is no GameObject @Nobody"},
      {"{name: 'A', components: [{$type: 'Mover', follower: '@B'}], children: [{name: 'B'}]}", "there is no Mover @B"},
      {"{name: 'A', components: [{$type: 'Mover', part: '@A:Witness'}]}", "there is no NamedObject @A:Witness"},
      {"{components: [{$type: 'Mover', sped: 2}]}", "Mover has no field sped"},
      {"{components: [{$type: 'Mover', way: 'Down'}]}", "Down"},
      {"{compnents: []}", "an object has no compnents"},
      {"{children: [{layer: 'high'}]}", "high"},
      {"{template: 'Nowhere'}", "there is no template Nowhere"},
      {"{transform: {$type: 'Mover'}}", "Mover is no Transform"},
  };
  for (const auto& [text, message] : cases) {
    SCOPED_TRACE(text);
    try {
      bench.ReadText(text);
      // Reached only if the text was read without complaint, which would otherwise pass unseen.
      ADD_FAILURE() << "no error";
    } catch (const DataError& error) {
      EXPECT_THAT(error.what(), testing::HasSubstr(message));
    }
  }
}

// Templates by path, as assets are.
class Library {
 public:
  std::map<std::string, const char*> texts;
  std::string problems;

  Ptr<GameObject> Load(const std::string& path) {
    // A path gets into loaded only once its reading is over. This saves reading a template twice,
    // but it can't stop a circle such as A > B > A, which has to be noticed during the reading.
    if (loaded.contains(path)) return loaded[path];
    if (!texts.contains(path)) return nullptr;
    DataReader reader(path);
    // Reading a template that names another comes back to Load, so the inner one is finished
    // first.
    reader.findAsset = [this](std::string_view other, const Type&) { return Any(Load(std::string(other))); };
    Own<GameObject> read = ReadTemplate(Json::Parse(texts[path], Json::Mode::Lenient), reader);
    // Problems are collected, not thrown, because the tests look at them after loading.
    for (const DataProblem& problem : reader.Problems()) problems += problem.ToString() + "\n";
    // The map owns the template, and callers get a pointer that doesn't.
    return loaded[path] = std::move(read);
  }

 private:
  std::map<std::string, Own<GameObject>> loaded;
};

TEST_F(Templates, BeginWithOthers) {
  Library library;
  library.texts = {
      {"Box", "{name: 'Box', layer: 3, components: [{$type: 'Mover', speed: 4}]}"},
      {"Room", "{children: [{template: 'Box', name: 'Left', transform: {localPosition: [1, 0, 0]}}, {template: 'Box'}]}"}};
  // Both children begin as a Box. The first replaces name and position but keeps layer 3, and the
  // second changes nothing, so it is still called Box and has speed 4.
  auto room = GameObject::Instantiate(library.Load("Room"));
  EXPECT_EQ(library.problems, "");
  EXPECT_EQ(room->transform().Find("Left")->position(), Vector3(1, 0));
  EXPECT_EQ(room->transform().Find("Left")->gameObject().layer, 3);
  EXPECT_EQ(room->transform().Find("Box")->GetComponent<Mover>()->speed, 4);
}

TEST_F(Templates, CantContainThemselves) {
  Library library;
  library.texts = {{"A", "{children: [{template: 'B'}]}"}, {"B", "{children: [{template: 'A'}]}"}};
  library.Load("A");
  EXPECT_THAT(library.problems, testing::HasSubstr("templates contain each other in a circle: A > B > A"));
}

TEST_F(Templates, ThatCopyThemselvesWhenTheyWakeAreStopped) {
  bench.Make("{name: 'A', components: [{$type: 'Breeder'}]}");
  // Each copy copies itself again as it wakes, until the engine refuses. The bounds leave the
  // exact limit open, and the single line of errors shows that the refusal is reported once, not
  // by every copy on the way back.
  const size_t made = Scene::Active()->GetRootGameObjects().size();
  EXPECT_GT(made, 10u);
  EXPECT_LT(made, 1000u);
  EXPECT_EQ(bench.TakeErrors(), "Breeder on /A: InvalidOperationError: waking copies make copies without end: /A\n");
}

TEST_F(Templates, CopiesHaveDataOfTheirOwn) {
  auto original = bench.Make(R"({name: "A", components: [{$type: "Walk",
      steps: [{length: 1, at: "@A"}, {$type: "LongStep", length: 2, reason: "far"}], first: {length: 9},
      range: {low: 3, marks: [1, 2]}, ranges: {x: {high: 7}}}]})");
  auto walk = original->GetComponent<Walk>();
  // An UNSAVED field isn't copied: the copy has 0 again and not 5.
  walk->taken = 5;
  auto copy = GameObject::Instantiate(original)->GetComponent<Walk>();
  ASSERT_EQ(copy->steps.size(), 2u);
  EXPECT_NE(copy->steps[0], walk->steps[0]);
  // The text said @A, which is the object itself, so the copy's step must point at the copy and
  // not at the original.
  EXPECT_EQ(copy->steps[0]->at, &copy->gameObject());
  // The list holds plain Steps, yet the copy keeps the derived type and its extra field.
  EXPECT_EQ(Cast<LongStep>(copy->steps[1])->reason, "far");
  EXPECT_EQ(copy->first->length, 9);
  // Even data behind a Ref is duplicated if it belongs to the component, unlike a named asset.
  EXPECT_NE(copy->first, walk->first);
  EXPECT_EQ(copy->range.low, 3);
  EXPECT_EQ(copy->range.marks, (std::vector{1, 2}));
  EXPECT_EQ(copy->ranges["x"].high, 7);
  EXPECT_EQ(copy->taken, 0);
  // Emptying the original's list must leave the two marks of the copy alone.
  walk->range.marks.clear();
  EXPECT_EQ(copy->range.marks.size(), 2u);
}

TEST_F(Templates, CopiesLetGoOfDataAsTheirSettersWant) {
  auto original = bench.Make("{name: 'A', components: [{$type: 'Walk', way: 2, first: {length: 9}}]}");
  auto copy = GameObject::Instantiate(original)->GetComponent<Walk>();
  EXPECT_EQ(copy->way(), 2);
  // A copy gets its way through Setway, where the change from 0 to 2 drops first. The copy must
  // respect that and not end up with a first that the setter has let go.
  EXPECT_FALSE(copy->first);
}

TEST_F(Templates, CopiesReferToWhatIsOutsideAsTheOriginalDoes) {
  auto outside = GameObject::Create("Outside");
  const Ref<NamedObject> asset = MakeRef<NamedObject>("asset");
  auto original = bench.Make(R"({name: "A", components: [{$type: "Mover"}], children: [{name: "B"}]})");
  auto mover = original->GetComponent<Mover>();
  mover->target = outside;
  mover->asset = asset;
  // One stop outside the tree, one inside it and one empty. In the copy the outer one stays the
  // same, the inner one becomes the copy's own child, and the empty one keeps its place, so the
  // size is still 3.
  mover->stops = {&outside->transform(), original->transform().GetChild(0), nullptr};
  auto copy = GameObject::Instantiate(original)->GetComponent<Mover>();
  EXPECT_EQ(copy->target, outside);
  // The asset is shared, not duplicated.
  EXPECT_EQ(copy->asset, asset);
  ASSERT_EQ(copy->stops.size(), 3u);
  EXPECT_EQ(copy->stops[0], &outside->transform());
  EXPECT_EQ(copy->stops[1], copy->transform().GetChild(0));
  EXPECT_FALSE(copy->stops[2]);
}

TEST_F(Templates, CopiesStandWhereTheyAreTold) {
  auto parent = GameObject::Create("Parent");
  parent->transform().SetPosition({10, 0});
  auto original = GameObject::Create("A", &parent->transform());
  original->transform().SetLocalPosition({1, 0});
  // The original stands at 10 + 1 = 11. A copy without a parent keeps that place in the world.
  // Below the original it keeps its local 1 instead, which makes 12, unless the last argument asks
  // for the world position, which gives 11 again.
  EXPECT_EQ(GameObject::Instantiate(original)->transform().position(), Vector3(11, 0));
  EXPECT_EQ(GameObject::Instantiate(original, &original->transform())->transform().position(), Vector3(12, 0));
  EXPECT_EQ(GameObject::Instantiate(original, &original->transform(), true)->transform().position(), Vector3(11, 0));
}

TEST_F(Templates, LiveAsLongAsTheirCopies) {
  Own<GameObject> read = bench.ReadText("{name: 'A'}");
  auto copy = GameObject::Instantiate(read);
  // A template can't be destroyed like an object in a scene. It goes when its owner lets go of it,
  // as the next line does, and the copy lives on.
  EXPECT_THROW(GameObject::DestroyImmediate(read), InvalidOperationError);
  read = nullptr;
  EXPECT_TRUE(copy);
}

}  // namespace
}  // namespace zarn
