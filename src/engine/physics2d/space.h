#pragma once

#include <vector>

#include "engine/physics2d/collider2d.h"
#include "engine/scene/game_object.h"
#include "fixed/world/world.h"

namespace zarn {

// A box as the fixed-point world has it.
struct PlacedBox {
  PlacedBox(Vector2 centre, Vector2 size, float radians);

  Corvex::PolygonShape shape;
  Corvex::B2Transform transform;
  Fp angle;
};

PlacedBox PlaceOf(const Collider2D& collider);

Fp2 ToFixed(Vector2 v);
Vector2 ToFloat(Fp2 v);

// The world that all enabled colliders stand in. Floats end here: it is the fixed-point world of battles.
class Space : Corvex::Dynamics::IContactListener {
 public:
  static Space& Get();

  void Enter(Collider2D& collider);
  void Leave(Collider2D& collider);
  void Forget(Collider2D& collider);  // that is destroyed
  void AddChanged(Collider2D& collider) { changed.push_back(&collider); }

  // Only pairs of these layers hear of each other.
  void SetLayersMeet(int layer1, int layer2, bool meet);
  void Step();

  // `visit(Collider2D&, const Corvex::Body&)` for all on the layers of the mask that come near the box.
  template <class F> void Search(const Corvex::AABB& box, int layerMask, F&& visit) {
    Update();
    world.QueryAABB(box, [&](const Corvex::Body& body) {
      Collider2D& collider = Find(body.UserData);
      if (layerMask >> (collider.gameObject().layer & 31) & 1) visit(collider, body);
      return true;
    });
  }

  static uint32_t NumberOf(const Collider2D& collider) { return collider.number; }

 private:
  struct Notice {
    Ptr<Collider2D> self, other;
    bool isEnter;
  };

  Space() { world.SetContactListener(this); }

  void Update();  // all bodies follow their colliders
  std::vector<Collider2D*>::const_iterator PlaceInList(uint32_t number) const;
  Collider2D& Find(uint32_t number) const { return **PlaceInList(number); }
  Corvex::Dynamics::Filter FilterOf(const Collider2D& collider) const;

  void BeginContact(const Corvex::Dynamics::Contact& contact) override { Record(contact, true); }
  void EndContact(const Corvex::Dynamics::Contact& contact) override { Record(contact, false); }
  void PreSolve(const Corvex::Dynamics::Contact&, const Corvex::Manifold&) override {}
  void Record(const Corvex::Dynamics::Contact& contact, bool isEnter);

  Corvex::World world;
  std::vector<Collider2D*> colliders;  // by number
  std::vector<Collider2D*> changed;    // whose bodies stand elsewhere
  std::vector<Notice> notices;         // for the next step to deliver
  std::vector<Notice> spareNotices;    // an empty one, for its memory
  uint32_t meeting[32] = {};           // by layer: the layers that it meets
};

}  // namespace zarn
