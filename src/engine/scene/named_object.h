#pragma once

#include <cstdint>
#include <string>

#include "engine/core/marks.h"
#include "engine/core/pointers.h"

namespace zarn {

class GameObject;
class Transform;

// Base of everything that scenes and assets are made of: scene objects, components, materials, sounds.
class NamedObject : public Object {
 public:
  explicit NamedObject(std::string name = {});
  NamedObject(const NamedObject& other);  // a copy has an id of its own
  NamedObject& operator=(const NamedObject& other);

  // Never 0, and never given to a second object.
  PROPERTY int32_t InstanceId() const { return instanceId; }
  PROPERTY virtual const std::string& name() const { return ownName; }
  virtual void SetName(std::string name) { ownName = std::move(name); }

  // Ends an object, a component or an asset when the frame ends. It works normally until then.
  static void Destroy(Ptr<NamedObject> object);
  // The same at once. Code of the object that is running right now may finish.
  static void DestroyImmediate(Ptr<NamedObject> object);

  // A copy of an object with everything below it; `original` is a template or stands in a scene.
  // References inside it lead to the copies. Its components wake inside the call.
  static Ptr<GameObject> Instantiate(Ptr<GameObject> original, Ptr<Transform> parent = nullptr, bool keepWorld = false);
  // Keeps the root that `object` belongs to when the next scene replaces this one.
  static void DontDestroyOnLoad(Ptr<NamedObject> object);

 protected:
  friend class Destruction;
  virtual void DestroyNow() { End(); }

 private:
  int32_t instanceId;
  std::string ownName;
};

}  // namespace zarn
