/*
 * Keeps the table of type descriptors and answers questions about a single descriptor.
 * RegisterTypes only appends and marks the table as not indexed; the next lookup goes through
 * Indexed(), which sorts it and fills the maps. A lookup can therefore write to the shared table,
 * and so does TypeOf when it meets a class for the first time. Descriptors reach their bases
 * through slots, so a search ends at a base whose slot is still null. Fields and methods work on
 * untyped addresses, which must already be those of the declaring class.
 */
#include "engine/core/type.h"

#include <algorithm>
#include <array>
#include <typeindex>
#include <unordered_map>

#include "engine/core/callables.h"

namespace zarn {
namespace {

// The keys are views into the full names of the descriptors, and the table holds plain pointers,
// so a registered descriptor must stay in place as long as the table is used.
struct Table {
  std::vector<const Type*> types;  // by full name
  std::unordered_map<std::string_view, const Type*> byFullName;
  std::unordered_map<std::string_view, const Type*> byName;
  std::unordered_map<std::type_index, const Type*> byInfo;
  bool isIndexed = false;

  void Index() {
    // Sorting comes first because try_emplace keeps the first entry: of A.Item and B.Item, indexed
    // together, the short name Item leads to A.Item.
    std::sort(types.begin(), types.end(), [](auto* a, auto* b) { return a->fullName < b->fullName; });
    for (const Type* type : types) {
      byFullName.try_emplace(type->fullName, type);
      // Messages and their enumerations, which have no class here, would hide others.
      if (type->info != nullptr) byName.try_emplace(type->Name(), type);
      if (type->info != nullptr) byInfo.try_emplace(*type->info, type);
    }
    isIndexed = true;
  }
};

// The root of all objects, for fields and parameters that take any of them.
constinit const Type objectType{.fullName = "Object",
                                .room = "engine/core",
                                .kind = Type::Kind::Object,
                                .slot = &TypeSlot<Object>::type,
                                .info = &typeid(Object),
                                .operations = {.toObject = [](void* self) { return static_cast<Object*>(self); },
                                               .fromObject = [](Object* object) -> void* { return object; }}};

// Made on first use: types register before main, in no particular order.
Table& Registered() {
  static Table table;
  return table;
}

const Table& Indexed() {
  Table& table = Registered();
  // Sorting waits for the first question, so a run of registrations costs one sort.
  if (!table.isIndexed) table.Index();
  return table;
}

template <class Map, class Key> const Type* Look(const Map& map, const Key& key) {
  auto found = map.find(key);
  return found == map.end() ? nullptr : found->second;
}

std::string Join(std::span<const Parameter> parameters) {
  std::string text;
  for (const Parameter& parameter : parameters) {
    if (!text.empty()) text += ", ";
    text += parameter.type->name;
    if (parameter.isOut) text += " &";
  }
  return text;
}

}  // namespace

// The variable is there for its initializer, which runs with the static objects. The array may be
// temporary because RegisterTypes copies the pointers out of it.
[[maybe_unused]] static const bool objectIsRegistered = [] {
  RegisterTypes(std::array{&objectType});
  return true;
}();

void RegisterTypes(std::span<const Type* const> types) {
  Table& table = Registered();
  table.isIndexed = false;
  for (const Type* type : types) {
    // Slots are filled at once, so TypeOf<T>() and the walks through bases work before anything is
    // indexed.
    if (type->slot != nullptr) *type->slot = type;
    table.types.push_back(type);
  }
}

// Use the span up before the next RegisterTypes, which may move the vector it looks into.
std::span<const Type* const> AllTypes() { return Indexed().types; }

const Type* FindType(std::string_view name) {
  const Type* found = Look(Indexed().byFullName, name);
  return found != nullptr ? found : Look(Indexed().byName, name);
}

const Type& GetType(std::string_view name) {
  const Type* type = FindType(name);
  if (type == nullptr) throw TypeError("there is no type " + std::string(name));
  return *type;
}

const Type* TypeOf(const Object& object) {
  const std::type_info& info = typeid(object);
  if (const Type* exact = Look(Indexed().byInfo, std::type_index(info))) return exact;
  // A class that only some source file knows: the most derived of the known ones that it is.
  const Type* nearest = nullptr;
  // Goes by full name and moves only to types derived from the best one so far. Take an unlisted
  // class derived from Player, which is an Actor: Actor fits first, Object is passed over because
  // it isn't an Actor, then Player replaces Actor. Records have no fromObject and drop out.
  for (const Type* type : AllTypes()) {
    if (type->operations.fromObject == nullptr || (nearest != nullptr && !type->Is(*nearest))) continue;
    if (type->operations.fromObject(const_cast<Object*>(&object)) != nullptr) nearest = type;
  }
  // A type found this way is stored under the unlisted class, so the walk isn't repeated for its
  // next object.
  Registered().byInfo.emplace(info, nearest);
  return nearest;
}

// An unknown room gives an empty list, just like a complete one.
std::vector<std::string> SkippedMembers(std::string_view room) {
  std::vector<std::string> lines;
  for (const Type* type : AllTypes()) {
    if (type->room != room) continue;
    for (std::string& line : type->SkippedMembers()) lines.push_back(std::move(line));
  }
  std::sort(lines.begin(), lines.end());
  return lines;
}

// Follows containers down, so a map needs both a supported key and a supported element. A class
// whose slot is null counts as unsupported, an enumeration doesn't. The answer can change while
// types are still registering.
bool ValueType::IsSupported() const {
  if (kind == Kind::Unsupported) return false;
  if (slot != nullptr && *slot == nullptr && kind != Kind::Enum) return false;
  if (container == nullptr) return true;
  return container->element->IsSupported() && (container->key == nullptr || container->key->IsSupported());
}

Any Field::Get(void* self) const {
  // A property has no address of its own; In() would give the start of the object, as its offset
  // is 0.
  if (IsProperty()) return getter(*this, self);
  if (type->get == nullptr) throw TypeError(std::string(name) + " can't be read");
  return type->get(In(self));
}

void Field::Set(void* self, const Any& value) const {
  // This also guards the calls below: the builders in type_entry.h mark a property without a
  // setter, and a field whose type has no `set`, as read-only. Owned values are refused whatever
  // the flag says.
  if (isReadOnly || type->kind == ValueType::Kind::Owned) throw TypeError(std::string(name) + " can only be read");
  if (IsProperty()) setter(*this, self, value);
  else type->set(In(self), value);
}

bool Method::IsSupported() const {
  return (result == nullptr || result->IsSupported()) &&
         std::all_of(parameters.begin(), parameters.end(), [](const Parameter& p) { return p.type->IsSupported(); });
}

// Out parameters at the end of the required ones may be left out. For (int, float &, int &) with
// three required, `needed` falls from 3 to 1, so one to three arguments are taken. For (float &,
// int) it stays 2, because the last one is no out parameter.
bool Method::Takes(size_t count) const {
  size_t needed = required;
  while (needed > 0 && parameters[needed - 1].isOut) --needed;
  return count >= needed && count <= parameters.size();
}

Any Method::Call(void* self, std::span<const Any> given) const {
  // Only the number is checked here; the values themselves are left to `call`.
  if (!Takes(given.size())) {
    throw ArgumentError(std::string(name) + " takes (" + Join(parameters) + ")");
  }
  Arguments arguments(given);
  return call(self, arguments);
}

std::string_view Type::Name() const {
  const size_t dot = fullName.rfind('.');
  return dot == fullName.npos ? fullName : fullName.substr(dot + 1);
}

std::string_view Type::Namespace() const {
  const size_t dot = fullName.rfind('.');
  return dot == fullName.npos ? std::string_view() : fullName.substr(0, dot);
}

// The shortest way counts when a base is reached by several. If C derives from B and from A, and B
// from A, the way through B gives 2 and the direct one 1, so the result is 1.
int Type::StepsTo(const Type& base) const {
  if (this == &base) return 0;
  int nearest = -1;
  for (const Base& b : bases) {
    const int steps = *b.slot != nullptr ? (*b.slot)->StepsTo(base) : -1;
    if (steps >= 0 && (nearest < 0 || steps < nearest)) nearest = steps + 1;
  }
  return nearest;
}

// Each step goes through the base's own cast, since with several bases the address can change. It
// takes the first way that arrives, not the shortest.
void* Type::Cast(void* self, const Type& base) const {
  if (this == &base) return self;
  for (const Base& b : bases) {
    if (*b.slot == nullptr) continue;
    if (void* found = (*b.slot)->Cast(b.cast(self), base)) return found;
  }
  return nullptr;
}

Any Type::Create() const {
  if (!CanCreate()) throw TypeError(std::string(fullName) + " can't be created by name");
  void* created = operations.create();
  if (kind == Kind::Object) return Any(Ref<Object>(operations.toObject(created)));
  // A void pointer doesn't know how to delete its record, so the type's destroy goes along as the
  // deleter.
  return AnyRecord{std::shared_ptr<void>(created, operations.destroy), this};
}

// Own fields come first and hide those of the same name in bases. The owner is returned too,
// because the offset counts from the class that declares the field: cast the object to the owner
// before Get or Set.
Type::FoundField Type::FindField(std::string_view wanted) const {
  for (const Field& field : fields) {
    if (field.name == wanted) return {this, &field};
  }
  for (const Base& base : bases) {
    if (*base.slot == nullptr) continue;
    if (FoundField found = (*base.slot)->FindField(wanted)) return found;
  }
  return {};
}

// Unlike FindField, this also lists a base's field that a derived one of the same name hides.
std::vector<Type::FoundField> Type::AllFields() const {
  std::vector<FoundField> all;
  for (const Base& base : bases) {
    if (*base.slot == nullptr) continue;
    for (const FoundField& field : (*base.slot)->AllFields()) all.push_back(field);
  }
  for (const Field& field : fields) all.push_back({this, &field});
  return all;
}

const Enumerator* Type::FindEnumerator(std::string_view wanted) const {
  auto found = std::find_if(enumerators.begin(), enumerators.end(), [&](auto& e) { return e.name == wanted; });
  return found == enumerators.end() ? nullptr : &*found;
}

// When several enumerators share a value, the one listed first gives the name.
const Enumerator* Type::FindEnumerator(int64_t value) const {
  auto found = std::find_if(enumerators.begin(), enumerators.end(), [&](auto& e) { return e.value == value; });
  return found == enumerators.end() ? nullptr : &*found;
}

// Covers the type's own members only; each base reports its own. The unreadable ones are already
// worded, the others are found by asking IsSupported, so call this once the types are registered.
std::vector<std::string> Type::SkippedMembers() const {
  std::vector<std::string> lines;
  const std::string start = std::string(fullName) + ".";
  for (std::string_view member : unreadable) lines.push_back(start + std::string(member));
  for (const Field& field : fields) {
    if (!field.type->IsSupported()) lines.push_back(start + std::string(field.name) + ": " + std::string(field.type->name));
  }
  for (std::span<const Method> group : {methods, constructors}) {
    for (const Method& method : group) {
      if (method.IsSupported()) continue;
      std::string line = start + std::string(method.name) + "(" + Join(method.parameters) + ")";
      if (method.result != nullptr && &method != constructors.data()) line += ": " + std::string(method.result->name);
      lines.push_back(std::move(line));
    }
  }
  return lines;
}

std::string EnumName(const Type& type, int64_t value) {
  const Enumerator* found = type.FindEnumerator(value);
  return found != nullptr ? std::string(found->name) : std::to_string(value);
}

}  // namespace zarn
