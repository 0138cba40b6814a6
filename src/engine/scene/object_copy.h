#pragma once

#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/core/type.h"
#include "engine/scene/game_object.h"

namespace zarn {

// Copies an object with everything below it: components of the same types with the same saved fields.
// References between the copied objects lead to the copies. Nothing wakes.
class ObjectCopy {
 public:
  static Own<GameObject> Make(const GameObject& original);

 private:
  // How the fields of one type are copied.
  struct Step {
    const Field* field;
    std::ptrdiff_t base;  // from the object to the part of it that declares the field
    bool mayRefer;        // to other objects, somewhere inside
  };
  using Plan = std::vector<Step>;
  static const Plan& PlanFor(const Type& type, void* example);

  Own<GameObject> CopyObject(const GameObject& original);
  Own<Component> CreateLike(const Component& original);
  void CopyFields(const Type& type, void* from, void* to);
  void CopyValue(const ValueType& type, void* from, void* to, bool mayRefer);
  void CopyContainer(const ValueType& type, void* from, void* to);
  Any CopyReference(const Any& original);
  Any CopyData(Object& original);
  Object* CopyOf(const Object* original);

  std::vector<std::pair<const Object*, Object*>> copies;
  std::unordered_map<const Object*, Object*> copyOf;  // the same, made when the first reference is met
  std::vector<Any> data;  // copied with them: a setter may let go of it before it is filled
};

}  // namespace zarn
