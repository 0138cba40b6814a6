#pragma once

#include <string>

#include "engine/core/type.h"
#include "engine/scene/game_object.h"

namespace zarn {

// Finds something by name below an object. On each level the direct children come before what lies deeper;
// a name with slashes is a path.
struct TransQuery {
  static Ptr<Transform> QueryTransform(Ptr<Transform> root, const std::string& key);
  // Looks first among what the root's JsBinding names. Without a type the transform itself.
  static Ptr<Component> Query(Ptr<Transform> root, const std::string& key, const Type* type = nullptr);

  template <class T> HIDDEN static Ptr<T> Query(Ptr<Transform> root, const std::string& key) {
    const Ptr<Transform> found = QueryTransform(root, key);
    return found ? found->GetComponent<T>() : nullptr;
  }
  template <class T> HIDDEN static Ptr<T> QueryIncludeRoot(Ptr<Transform> root, const std::string& key) {
    return root && root->name() == key ? root->GetComponent<T>() : Query<T>(root, key);
  }
};

}  // namespace zarn
