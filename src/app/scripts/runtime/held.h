#pragma once

#include <string>

#include "app/battle/actor/actor_js_factory.h"
#include "app/battle/player/player_obj.h"

namespace zarn {

// An actor that a script keeps for later. Actors are reused: once this one serves as another, it reads as none.
template <class T> class Held {
 public:
  Held() = default;
  Held(const Ptr<T>& actor) : actor(actor), id(actor ? actor->UniqueId : 0) {}

  Ptr<T> Get() const { return actor && actor->UniqueId == id ? actor : nullptr; }
  explicit operator bool() const { return static_cast<bool>(Get()); }
  operator Ptr<T>() const { return Get(); }
  T* operator->() const { return Get().operator->(); }

 private:
  Ptr<T> actor;
  int32_t id = 0;
};

// The parameters that stay with an actor; made when it has none.
ParamSet& ParamsOf(const Ptr<ActorBase>& actor);
// Another actor among them. Keeping none forgets the last one.
bool Keep(const Ptr<ActorBase>& actor, const std::string& key, const Ptr<ActorBase>& kept);  // true
Ptr<ActorBase> Kept(const Ptr<ActorBase>& actor, const std::string& key);

// What functions remember across calls and actors. It begins anew with each battle, on all clients alike.
template <class T> class PerBattle {
 public:
  T& operator*() {
    if (generation != ActorJs_Factory::s_Generation) {
      value = T{};
      generation = ActorJs_Factory::s_Generation;
    }
    return value;
  }
  T* operator->() { return &**this; }

 private:
  T value{};
  int32_t generation = 0;
};

}  // namespace zarn
