/*
 * Hands out instance ids and passes the ending, copying and keeping of objects on to the classes
 * that do the work.
 */
#include "engine/scene/named_object.h"

#include "engine/core/error.h"
#include "engine/scene/destruction.h"
#include "engine/scene/scene.h"

namespace zarn {

static int32_t NextInstanceId() {
  static int32_t last = 0;
  // Tested before the increment, since overflow of a signed int is undefined. The first id is 1.
  if (last == INT32_MAX) throw InvalidOperationError("more objects were made than there are instance ids");
  return ++last;
}

NamedObject::NamedObject(std::string name) : instanceId(NextInstanceId()), ownName(std::move(name)) {}

NamedObject::NamedObject(const NamedObject& other) : NamedObject(other.ownName) {}

// Only the name goes over; the target keeps its instance id.
NamedObject& NamedObject::operator=(const NamedObject& other) {
  ownName = other.ownName;
  return *this;
}

void NamedObject::Destroy(Ptr<NamedObject> object) { Destruction::Defer(object); }

void NamedObject::DestroyImmediate(Ptr<NamedObject> object) {
  if (object) object->DestroyNow();
}

Ptr<GameObject> NamedObject::Instantiate(Ptr<GameObject> original, Ptr<Transform> parent, bool keepWorld) {
  return GameObject::MakeCopy(*original, parent, keepWorld);
}

void NamedObject::DontDestroyOnLoad(Ptr<NamedObject> object) {
  // An asset is no SceneItem, so nothing happens to it.
  if (Ptr<SceneItem> item = Cast<SceneItem>(object)) Scene::Kept().TakeTree(item->gameObject());
}

}  // namespace zarn
