/*
 * Keeps the serialized state of components and writes it back into the same components later.
 * References to other objects are stored as names made from instance ids, and a map from those ids
 * finds the objects again on Restore. A new Store replaces the states of the one before.
 */
#include "app/cutscene/object_snapshot.h"

#include "engine/core/data_reader.h"
#include "engine/core/data_writer.h"

namespace zarn::Vantor {

void ObjectSnapshot::AppendIgnoreType(const Type* type) {
  if (!ignoreTypes.Contains(type)) ignoreTypes.push_back(type);
}

void ObjectSnapshot::Store(Ptr<NamedObject> target, bool fullObjectHierarchy) {
  serialized.clear();
  if (const auto component = Cast<Component>(target)) StoreOne(*component);
  const auto object = Cast<GameObject>(target);
  if (!object) return;
  for (const auto& component :
       fullObjectHierarchy ? object->GetComponentsInChildren<Component>(true) : object->GetComponents<Component>()) {
    StoreOne(*component);
  }
}

void ObjectSnapshot::StoreOne(const Component& component) {
  // Compares the exact type, so a class derived from an ignored one is still stored.
  if (ignoreTypes.Contains(TypeOf(component))) return;
  DataWriter writer;
  writer.nameObject = [this](const Object& object) -> std::string {
    const auto* other = dynamic_cast<const NamedObject*>(&object);
    if (other == nullptr) return {};
    const std::string name = std::to_string(other->InstanceId());
    // The map is keyed by the bare id, while the written state gets it with "@" in front.
    named[name] = const_cast<NamedObject*>(other);
    return "@" + name;
  };
  serialized.push_back({const_cast<Component*>(&component), writer.Write(component)});
}

void ObjectSnapshot::Restore() const {
  for (const Stored& stored : serialized) {
    // Types are checked again, so one ignored since Store is left out as well; a component that
    // has gone is skipped.
    if (!stored.component || ignoreTypes.Contains(TypeOf(*stored.component))) continue;
    DataReader reader("snapshot");
    reader.findObject = [this](std::string_view name, const Type&) {
      const Ptr<Object>* known = named.Find(name);
      return known != nullptr && *known ? Any(known->Get()) : Any();
    };
    reader.Fill(*stored.component, stored.state);
  }
}

}  // namespace zarn::Vantor
