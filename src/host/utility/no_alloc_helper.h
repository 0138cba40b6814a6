#pragma once

#include <iterator>
#include <vector>

#include "engine/core/log.h"
#include "engine/scene/component.h"
#include "engine/scene/game_object.h"

namespace zarn {

template <class T> class NoAllocComponents;

// Looks at the components around an object without making a list each time, for what is done every frame:
//
//   for (const Ptr<Renderer> renderer : NoAllocHelper::GetComponentsInChildren<Renderer>(object)) …
//
// All share one list, so a loop inside another finds nothing, which is logged.
class NoAllocHelper {
 public:
  template <class T> static NoAllocComponents<T> GetComponents(const GameObject& object) {
    return {object, SearchIn::Self, true};
  }
  template <class T>
  static NoAllocComponents<T> GetComponentsInChildren(const GameObject& object, bool includeInactive = false) {
    return {object, SearchIn::Children, includeInactive};
  }
  template <class T>
  static NoAllocComponents<T> GetComponentsInParent(const GameObject& object, bool includeInactive = false) {
    return {object, SearchIn::Parents, includeInactive};
  }

 private:
  template <class T> friend class NoAllocComponents;

  static inline std::vector<Ptr<Component>> _compTempList;
  static inline bool _lock = false;
};

template <class T> class NoAllocComponents {
 public:
  NoAllocComponents(const GameObject& object, SearchIn where, bool includeInactive)
      : object(object), where(where), includeInactive(includeInactive) {}

  // Has the list as long as it exists.
  class Enumerator {
   public:
    explicit Enumerator(const NoAllocComponents& search) : hasList(!NoAllocHelper::_lock) {
      if (!hasList) {
        Log(LogLevel::Error, "App", "[NoAllocHelper] Temp Component List is in using, and will retrun an Empty Enumerator.");
        return;
      }
      NoAllocHelper::_lock = true;
      search.object.VisitComponents(search.where, search.includeInactive, [](Component& component) {
        if (dynamic_cast<T*>(&component) != nullptr) NoAllocHelper::_compTempList.emplace_back(&component);
        return false;
      });
    }
    ~Enumerator() {
      if (!hasList) return;
      NoAllocHelper::_compTempList.clear();
      NoAllocHelper::_lock = false;
    }
    Enumerator(const Enumerator&) = delete;
    Enumerator& operator=(const Enumerator&) = delete;

    // Null when it was destroyed since the loop began.
    Ptr<T> operator*() const {
      Component* component = NoAllocHelper::_compTempList[place].Get();
      return component != nullptr ? Ptr<T>(dynamic_cast<T*>(component), component) : nullptr;
    }
    void operator++() { ++place; }
    bool operator==(std::default_sentinel_t) const { return !hasList || place == NoAllocHelper::_compTempList.size(); }

   private:
    const bool hasList;
    size_t place = 0;
  };

  Enumerator begin() const { return Enumerator(*this); }
  std::default_sentinel_t end() const { return {}; }

 private:
  const GameObject& object;
  const SearchIn where;
  const bool includeInactive;
};

}  // namespace zarn
