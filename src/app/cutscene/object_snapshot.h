#pragma once

#include "engine/core/json.h"
#include "engine/core/list.h"
#include "engine/core/ordered_map.h"
#include "engine/core/type.h"
#include "engine/scene/game_object.h"

namespace zarn::Vantor {

// What components are like at a moment, to make them so again.
class ObjectSnapshot {
 public:
  static inline List<const Type*> ignoreTypes;  // exactly these
  static void AppendIgnoreType(const Type* type);

  // Of a component, of those of an object, or also of everything below it.
  void Store(Ptr<NamedObject> target, bool fullObjectHierarchy = false);
  void Restore() const;

 private:
  void StoreOne(const Component& component);

  struct Stored {
    Ptr<Component> component;
    Json state;
  };
  List<Stored> serialized;
  OrderedMap<std::string, Ptr<Object>> named;  // what they refer to
};

}  // namespace zarn::Vantor
