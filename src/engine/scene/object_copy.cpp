/*
 * Copies a tree of objects in two passes. CopyObject first builds the whole tree of new objects
 * and components and lists each original with its counterpart in `copies`; Make then walks that
 * list and fills in the saved fields. As all counterparts exist before the first field is copied,
 * a reference can lead to an object that stands later in the tree. Plain data that a field refers
 * to is copied when it is met and appended to the same list, so the same loop fills it.
 */
#include "engine/scene/object_copy.h"

#include "engine/core/json.h"

namespace zarn {
namespace {

using Kind = ValueType::Kind;

// Comparing the typeid refuses an entry that describes another class than the object's own, such
// as a base, whose fields alone would give an incomplete copy.
const Type& ExactType(const Object& object) {
  const Type* type = TypeOf(object);
  if (type == nullptr || *type->info != typeid(object)) {
    throw TypeError(std::string("can't be copied, because it is in no type table: ") + typeid(object).name());
  }
  return *type;
}

// Decides whether a value can be assigned whole or has to be searched for references: a list of
// numbers gives false, a list of pointers true. For a map only the elements count, in line with
// CopyContainer, which copies keys as plain values.
bool MayRefer(const ValueType& type, int depth = 0) {
  switch (type.kind) {
    case Kind::Pointer:
    case Kind::Shared:
    case Kind::Owned:
    case Kind::Any: return true;
    case Kind::List:
    case Kind::Map:
    case Kind::Optional: return MayRefer(*type.container->element, depth);
    case Kind::Record: {
      if (type.Class() == nullptr) return false;
      // Answering true is the cautious way out of the recursion: it costs a copy field by field,
      // while a wrong false would leave references leading to the originals.
      if (depth == 8) return true;  // it contains lists of itself
      for (const Type::FoundField& found : type.Class()->AllFields()) {
        if (found.field->isSaved && MayRefer(*found.field->type, depth + 1)) return true;
      }
      return false;
    }
    default: return false;
  }
}

bool IsCopied(const Field& field) {
  const Kind kind = field.type->kind;
  return field.isSaved && !field.isStatic && kind != Kind::Function && kind != Kind::Event;
}

// Classes whose state is copied as such.
bool IsCopiedApart(const Type& type) {
  return &type == &TypeOf<NamedObject>() || &type == &TypeOf<SceneItem>() || &type == &TypeOf<Component>() ||
         &type == &TypeOf<Transform>();
}

// Casting to void* gives the start of the whole object, from which the offsets of a plan count;
// its Object part may lie elsewhere.
void* AddressOf(const Object& object) { return dynamic_cast<void*>(const_cast<Object*>(&object)); }

void* Move(void* address, std::ptrdiff_t offset) { return static_cast<char*>(address) + offset; }

}  // namespace

Own<GameObject> ObjectCopy::Make(const GameObject& original) {
  ObjectCopy copy;
  Own<GameObject> result = copy.CopyObject(original);
  for (size_t i = 0; i < copy.copies.size(); ++i) {  // copied data is added meanwhile
    // Taken by value, since CopyFields may append to `copies` and move its elements.
    const auto [from, to] = copy.copies[i];
    // CopyObject has dealt with these two. A class derived from Transform does go on, and its plan
    // holds only the fields that it adds.
    if (typeid(*from) == typeid(GameObject) || typeid(*from) == typeid(Transform)) continue;
    copy.CopyFields(ExactType(*from), AddressOf(*from), AddressOf(*to));
  }
  return result;
}

Own<GameObject> ObjectCopy::CopyObject(const GameObject& original) {
  Own<GameObject> copy(new GameObject(original.name(), CreateLike(*original.components[0])));
  copy->layer = original.layer;
  copy->tag = original.tag;
  copy->isActiveSelf = original.isActiveSelf;
  copy->ownTransform->TakeOver(*original.ownTransform);
  copies.emplace_back(&original, copy.Get());
  copies.emplace_back(original.ownTransform, copy->ownTransform);
  // The transform at index 0 was already given to the constructor.
  for (size_t i = 1; i < original.components.size(); ++i) {
    const Component& component = *original.components[i];
    Own<Component> added = CreateLike(component);
    added->isEnabled = component.isEnabled;
    copies.emplace_back(&component, added.Get());
    copy->Attach(std::move(added));
  }
  for (const Own<GameObject>& child : original.children) copy->AddChild(CopyObject(*child));
  return copy;
}

Own<Component> ObjectCopy::CreateLike(const Component& original) {
  if (typeid(original) == typeid(Transform)) return Own<Component>(new Transform);
  const Type& type = ExactType(original);
  if (!type.CanCreate()) throw TypeError(std::string(type.fullName) + " can't be created by name");
  return Own<Component>(static_cast<Component*>(type.operations.toObject(type.operations.create())));
}

// Made once for each type and kept. `base` is measured on the example: if the declaring part
// begins 16 bytes into it, `base` is 16, and it holds for source and target alike because both are
// of the same type. Nested calls may add plans while a caller still walks its own; references to
// elements of an unordered_map stay valid then.
const ObjectCopy::Plan& ObjectCopy::PlanFor(const Type& type, void* example) {
  static std::unordered_map<const Type*, Plan> plans;
  const auto [place, isNew] = plans.try_emplace(&type);
  if (isNew) {
    for (const Type::FoundField& found : type.AllFields()) {
      if (!IsCopied(*found.field) || IsCopiedApart(*found.owner)) continue;
      const auto base = static_cast<char*>(type.Cast(example, *found.owner)) - static_cast<char*>(example);
      place->second.push_back({found.field, base, MayRefer(*found.field->type)});
    }
  }
  return place->second;
}

void ObjectCopy::CopyFields(const Type& type, void* from, void* to) {
  // A type with both functions goes through Json as a whole and needs no plan; with only one of
  // them it is copied by its fields.
  if (type.operations.read != nullptr && type.operations.write != nullptr) {
    Json data;
    type.operations.write(from, data);
    type.operations.read(to, data);
    return;
  }
  for (const Step& step : PlanFor(type, from)) {
    void* source = Move(from, step.base);
    void* target = Move(to, step.base);
    if (step.field->IsProperty()) step.field->Set(target, CopyReference(step.field->Get(source)));
    else CopyValue(*step.field->type, step.field->In(source), step.field->In(target), step.mayRefer);
  }
}

// Takes the shortest way that keeps references right. A record without references is assigned in
// one go if it can be, otherwise field by field. A container is taken apart only if it may refer
// to something; a list of numbers falls through to `set`.
void ObjectCopy::CopyValue(const ValueType& type, void* from, void* to, bool mayRefer) {
  if (type.kind == Kind::Record && type.Class() != nullptr) {
    const Type& record = *type.Class();
    if (!mayRefer && record.operations.assign != nullptr) record.operations.assign(to, from);
    else CopyFields(record, from, to);
  } else if (type.container != nullptr && mayRefer) {
    CopyContainer(type, from, to);
  } else if (type.set != nullptr) {
    type.set(to, mayRefer ? CopyReference(type.get(from)) : type.get(from));
  }
}

// The entries are gathered first because `assign` wants their number in advance. They are
// addresses within the source, which must not change until `assign` is done.
void ObjectCopy::CopyContainer(const ValueType& type, void* from, void* to) {
  const ValueType::Container& way = *type.container;
  std::vector<std::pair<void*, void*>> entries;
  way.walk(from, [&](const void* key, const void* value) {
    entries.emplace_back(const_cast<void*>(key), const_cast<void*>(value));
  });
  auto next = entries.begin();
  way.assign(to, entries.size(), [&](void* key, void* value) {
    if (key != nullptr) CopyValue(*way.key, next->first, key, false);
    CopyValue(*way.element, next->second, value, true);
    ++next;
  });
}

Any ObjectCopy::CopyReference(const Any& original) {
  if (original.GetKind() != Any::Kind::Object) return original;
  Object* object = original.ToObject();
  if (object == nullptr) return {};
  if (Object* copy = CopyOf(object)) return Any(copy);
  // Assets and objects elsewhere are referred to; data that belongs to the component is copied with it.
  const bool isData = original.HoldsObject() && dynamic_cast<NamedObject*>(object) == nullptr;
  return isData ? CopyData(*object) : original;
}

// The copy is still empty here and is registered before it is filled, so a second reference to the
// same data, even one from inside itself, finds this copy instead of making another. It goes into
// `copyOf` too, because that map is filled from `copies` only once.
Any ObjectCopy::CopyData(Object& original) {
  Any copy = ExactType(original).Create();
  copies.emplace_back(&original, copy.ToObject());
  copyOf.emplace(&original, copy.ToObject());
  data.push_back(copy);
  return copy;
}

Object* ObjectCopy::CopyOf(const Object* original) {
  if (copyOf.empty()) copyOf.insert(copies.begin(), copies.end());
  const auto found = copyOf.find(original);
  return found != copyOf.end() ? found->second : nullptr;
}

}  // namespace zarn
