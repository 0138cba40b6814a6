/*
 * Finds a transform below a root by name or path, asking Find on each level before descending, and
 * can hand back a component of it; Query tries the root's JsBinding before this search.
 */
#include "host/utility/trans_query.h"

#include "host/script/js_binding.h"

namespace zarn {

Ptr<Transform> TransQuery::QueryTransform(Ptr<Transform> root, const std::string& key) {
  if (!root) return nullptr;
  if (const Ptr<Transform> direct = root->Find(key)) return direct;
  for (int i = 0; i < root->childCount(); ++i) {
    if (const Ptr<Transform> found = QueryTransform(root->GetChild(i), key)) return found;
  }
  return nullptr;
}

Ptr<Component> TransQuery::Query(Ptr<Transform> root, const std::string& key, const Type* type) {
  if (!root) return nullptr;
  if (const auto binding = root->GetComponent<JsBinding>()) {
    const Type* wanted = type != nullptr ? type : &TypeOf<Transform>();
    if (const Ptr<Component> bound = binding->FindByKeyAndType(key, wanted)) return bound;
  }
  const Ptr<Transform> found = QueryTransform(root, key);
  // The first transform of that name decides; if it lacks the wanted component, no later one is
  // tried.
  return found && type != nullptr ? found->GetComponent(type) : Ptr<Component>(found);
}

}  // namespace zarn
