/*
 * Plays random operations on 200 slots and checks that pointers agree with what the scene really
 * holds. Act changes objects through one or two slots, the loop at the end runs a frame now and
 * then, and Check compares the pointers of each slot with the ids found by walking the active
 * scene. The ids are plain numbers, so they stay readable after the objects are gone.
 */
#include <random>
#include <set>

#include "engine/bench.h"
#include "engine/scene/components.h"

namespace zarn {
namespace {

// Makes, links, moves and ends objects at random. What it remembers of them outlives them, so it can look
// whether every pointer tells the truth. Mistakes with memory show under address checks.
class Crowd {
 public:
  void Act() {
    Known& one = Any();
    // May be the same slot as the first, or one whose object is dead.
    Known& other = Any();
    // A slot without a living object is filled first, so the cases below can use one.object
    // freely.
    if (!one.object) return Make(one, other);
    switch (Random(9)) {
      case 0: return GameObject::Destroy(one.object);
      case 1: return GameObject::DestroyImmediate(one.object);
      case 2: return GameObject::DestroyImmediate(one.mover);
      case 3: return one.object->SetActive(Random(2) == 0);
      case 4: return Move(one, other);
      case 5: return Remember(one, one.object->AddComponent<Mover>());
      case 6: return Remember(one, one.object->GetComponent<Mover>());
      case 7: return Follow(one, other);
      case 8: return one.object->transform().SetSiblingIndex(Random(5));
    }
  }

  void Check() const {
    std::set<int> living;
    for (const Ptr<GameObject>& root : Scene::Active()->GetRootGameObjects()) {
      for (const Ptr<Component>& component : root->GetComponentsInChildren<Component>(true)) {
        // Objects are found through their components. The transform makes sure that one without a
        // Mover is counted as well.
        living.insert({component->InstanceId(), component->gameObject().InstanceId()});
      }
    }
    for (const Known& known : all) {
      ASSERT_EQ(static_cast<bool>(known.object), living.contains(known.objectId));
      ASSERT_EQ(static_cast<bool>(known.mover), living.contains(known.moverId));
      // A Ref keeps the memory but must still say that the Mover is dead.
      ASSERT_EQ(static_cast<bool>(known.held), living.contains(known.moverId));
    }
  }

 private:
  struct Known {
    Ptr<GameObject> object;
    Ptr<Mover> mover;
    Ref<Mover> held;
    // 0 means that there was nothing yet, which must match an empty pointer.
    int objectId = 0, moverId = 0;
  };

  int Random(int limit) { return static_cast<int>(random() % static_cast<unsigned>(limit)); }
  Known& Any() { return all[static_cast<size_t>(Random(static_cast<int>(all.size())))]; }

  void Make(Known& one, const Known& other) {
    if (one.moverId != 0) one.held->speed = 1;  // dead, but still in memory
    // Only trees of fewer than 10 transforms are copied, since copies of big ones would make the
    // scene grow without bound.
    const bool isSmall = other.object && other.object->GetComponentsInChildren<Transform>(true).size() < 10;
    if (isSmall && Random(3) == 0) one.object = GameObject::Instantiate(other.object);
    else one.object = GameObject::Create("A", other.object ? &other.object->transform() : nullptr);
    one.objectId = one.object->InstanceId();
    // A copy may have brought a Mover along, and a new object has none.
    Remember(one, one.object->GetOrAddComponent<Mover>());
  }

  void Remember(Known& one, Ptr<Mover> mover) {
    one.mover = mover;
    one.held = Ref<Mover>(mover);
    one.moverId = mover ? mover->InstanceId() : 0;
  }

  void Move(const Known& one, const Known& below) {
    Transform& transform = one.object->transform();
    if (!below.object) transform.SetParent(nullptr);
    else if (!below.object->transform().IsChildOf(&transform)) transform.SetParent(&below.object->transform());
  }

  void Follow(const Known& one, const Known& other) {
    if (!one.mover) return;
    // The follower may have died since it was set, so the pointer is asked first.
    if (one.mover->follower) one.mover->follower->transform().Translate({1, 0});
    one.mover->follower = other.mover;
  }

  // The fixed seed makes a failure come again at the same step.
  std::mt19937 random{1};
  // A count, not a list: 200 empty slots.
  std::vector<Known> all{200};
};

TEST(RandomScenes, KeepEveryPointerTrue) {
  Bench bench;
  Crowd crowd;
  for (int step = 0; step < 100'000; ++step) {
    crowd.Act();
    if (step % 100 == 0) bench.Step();
    // 500 is a multiple of 100, so a check follows right after a frame, 200 times in all. The
    // macro is needed because an ASSERT inside Check leaves only Check, not this loop.
    if (step % 500 == 0) ASSERT_NO_FATAL_FAILURE(crowd.Check());
  }
}

}  // namespace
}  // namespace zarn
