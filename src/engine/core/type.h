#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/core/any.h"
#include "engine/core/error.h"
#include "engine/core/type_slot.h"

// The table of types: what scripts, authored data, settings and animation know about classes, by name.
// The types of a room are in it when its CMakeLists.txt says TYPES; nobody writes them down.
//
//   const Type& type = GetType("PlayerObj");         or "Moxa.Battle.PlayerObj"
//   SetMember(actor, "Level", 5);
//   CallMember(actor, "Heal", {10, "potion"});

namespace zarn {

class Arguments;
class DataReader;
class DataWriter;

ZARN_ERROR(TypeError, Error);  // a name that the table doesn't know, or that can't be used like this

// One C++ type that a field, parameter or element has: `int`, `Ptr<Actor>`, `std::vector<Buff>`.
struct ValueType {
  enum class Kind : uint8_t {
    Unsupported,
    Bool,
    Int,
    Long,
    Float,
    Double,
    Enum,
    Text,
    Fp,
    Fp2,
    Bytes,
    Json,
    Any,
    Type,
    Record,    // a class by value
    Pointer,   // Ptr<T>, T*: refers to an object
    Shared,    // Ref<T>, std::shared_ptr<T>: may be the owner
    Owned,     // Own<T>
    List,      // every sequence and set
    Map,
    Optional,
    Function,  // Delegate<…>
    Task,
    Event,
  };

  // Fills one element; `key` is null except in maps.
  using Fill = std::function<void(void* key, void* value)>;
  using Visit = std::function<void(const void* key, const void* value)>;
  struct Container {
    const ValueType* key;  // null except in maps
    const ValueType* element;
    void (*assign)(void* container, size_t count, const Fill& fill);  // replaces all elements
    void (*walk)(const void* container, const Visit& visit);
    bool isOrdered;        // false: the order of a walk means nothing
  };
  struct Listeners {
    void (*add)(void* event, const AnyFunction& listener);
    void (*remove)(void* event, const AnyFunction& listener);
  };

  Kind kind = Kind::Unsupported;
  std::string_view name;                // as C++ spells it
  const Type* const* slot = nullptr;    // of the class or enumeration behind it
  Any (*get)(const void* value) = nullptr;
  void (*set)(void* value, const Any& from) = nullptr;
  const Container* container = nullptr;
  const Listeners* listeners = nullptr;
  bool isUnsigned = false;
  uint8_t size = 0;                     // of a whole number, in bytes
  // Of types that have a form of their own in authored data.
  void (*read)(void* value, const Json& data, DataReader& reader) = nullptr;
  Json (*write)(const void* value, DataWriter& writer) = nullptr;

  const Type* Class() const { return slot ? *slot : nullptr; }
  bool IsSupported() const;
};

// A public field, or a property made of `X()` and `SetX(v)`.
struct Field {
  std::string_view name;
  const ValueType* type;
  size_t offset = 0;                                        // of a field, in the class that declares it
  void* address = nullptr;                                  // of a static field
  Any (*getter)(const Field& field, void* self) = nullptr;  // of a property
  void (*setter)(const Field& field, void* self, const Any& value) = nullptr;
  bool isStatic = false;
  bool isReadOnly = false;
  bool isSaved = true;                                      // belongs to authored data and settings

  bool IsProperty() const { return getter != nullptr; }
  void* In(void* self) const { return isStatic ? address : static_cast<char*>(self) + offset; }
  Any Get(void* self) const;
  void Set(void* self, const Any& value) const;             // TypeError when it is read-only
};

struct Parameter {
  const ValueType* type;
  bool isOut = false;  // a reference to a plain value: comes back with the result
};

// A method or constructor. Indexers are the methods `[]` (key) and `[]=` (key, value).
struct Method {
  std::string_view name;
  std::span<const Parameter> parameters;
  const ValueType* result;  // null: none
  size_t required;          // how many parameters have no default
  Any (*call)(void* self, Arguments& arguments);
  bool isStatic = false;
  bool isExtension = false;  // static, and also a method of what its first parameter refers to

  bool IsSupported() const;
  bool Takes(size_t count) const;
  // `self` is the address as the type that declares the method. With out parameters the result is a
  // list: the result proper, unless there is none, then each of them. They may be left out at the end.
  Any Call(void* self, std::span<const Any> arguments) const;
};

struct Enumerator {
  std::string_view name;
  int64_t value;
};

struct Base {
  const Type* const* slot;
  void* (*cast)(void* self);
};

struct Type {
  // Objects and messages are referred to, records are copied.
  enum class Kind : uint8_t { Object, Record, Message, Enum };

  std::string_view fullName;  // "Moxa.Battle.PlayerObj.State": namespaces below zarn, enclosing classes
  std::string_view room;      // whose table it stands in: "app/battle"
  Kind kind = Kind::Record;
  const Type** slot = nullptr;
  const std::type_info* info = nullptr;
  std::span<const Base> bases;
  std::span<const Field> fields;              // own ones, in the order of the header
  std::span<const Method> methods;            // overloads stand side by side or apart
  std::span<const Method> constructors;
  std::span<const Enumerator> enumerators;
  std::span<const std::string_view> unreadable;  // members that the table can't take, with the reason

  // What the type's own source knows; null when it isn't possible.
  struct Operations {
    void* (*create)() = nullptr;                    // on the heap, with the default constructor
    void* (*copy)(const void* from) = nullptr;      // of records
    void (*assign)(void* to, const void* from) = nullptr;
    void (*destroy)(void* record) = nullptr;
    Object* (*toObject)(void* self) = nullptr;      // of objects
    void* (*fromObject)(Object* object) = nullptr;  // null result: the object is none of these
    // Of types whose data has a form of its own: `void ReadJson(const Json&)`, `Json WriteJson() const`.
    void (*read)(void* self, const Json& data) = nullptr;
    void (*write)(const void* self, Json& data) = nullptr;
  };
  Operations operations;

  std::string_view Name() const;
  std::string_view Namespace() const;         // "" or "Moxa.Battle"; of a nested type its outer type
  bool Is(const Type& base) const { return StepsTo(base) >= 0; }
  int StepsTo(const Type& base) const;        // 0 for itself, -1 when it isn't derived from it
  void* Cast(void* self, const Type& base) const;  // null when it isn't derived from it
  bool CanCreate() const { return operations.create != nullptr; }
  Any Create() const;                         // with the default constructor; the value holds the object
  Any Construct(std::span<const Any> arguments) const;

  // These look in the bases too, the nearest first; null when there is none.
  struct FoundField {
    const Type* owner = nullptr;
    const Field* field = nullptr;
    explicit operator bool() const { return field != nullptr; }
  };
  FoundField FindField(std::string_view name) const;
  // All fields with those of the bases first; for those who write or show an object.
  std::vector<FoundField> AllFields() const;

  const Enumerator* FindEnumerator(std::string_view name) const;
  const Enumerator* FindEnumerator(int64_t value) const;

  // What can't be converted, one line each: "PlayerObj.Foo(std::thread &)".
  std::vector<std::string> SkippedMembers() const;
};

// By full name, or by short name: then the first in the order of full names. Null when there is none.
const Type* FindType(std::string_view name);
const Type& GetType(std::string_view name);   // throws TypeError
const Type* TypeOf(const Object& object);     // of its run-time type, or of the nearest base in the table
template <class T> const Type& TypeOf() {
  const Type* type = TypeSlot<T>::type;
  if (type == nullptr) throw TypeError("not in the type table: " + std::string(typeid(T).name()));
  return *type;
}
std::span<const Type* const> AllTypes();      // by full name
// Everything of a room that is missing in the table, sorted.
std::vector<std::string> SkippedMembers(std::string_view room);

// Generated sources call this before `main`; descriptors of messages can add theirs later.
void RegisterTypes(std::span<const Type* const> types);

// Members of an object, record or (given a type) of the class itself, by name. They throw TypeError for
// a name that is missing and ConversionError for a value that doesn't fit.
Any GetMember(const Any& self, std::string_view name);
void SetMember(const Any& self, std::string_view name, const Any& value);
Any CallMember(const Any& self, std::string_view name, std::span<const Any> arguments);
inline Any CallMember(const Any& self, std::string_view name, std::initializer_list<Any> arguments) {
  return CallMember(self, name, std::span(arguments.begin(), arguments.size()));
}
void AddListener(const Any& self, std::string_view event, const AnyFunction& listener);
void RemoveListener(const Any& self, std::string_view event, const AnyFunction& listener);

// The address of an object or record as one of its types; null when it is none of these.
void* AddressAs(const Any& self, const Type& type);

// The overload that takes these arguments best, own and inherited; throws TypeError when none does.
struct FoundMethod {
  const Type* owner = nullptr;
  const Method* method = nullptr;
};
FoundMethod ChooseMethod(const Type& type, std::string_view name, std::span<const Any> arguments);
// The same among methods at hand, of which the first counts among equal ones; without a method when none does.
FoundMethod ChooseMethod(std::span<const FoundMethod> overloads, std::span<const Any> arguments);
[[noreturn]] void ThrowNoMethod(const Type& type, std::string_view name, std::span<const Any> arguments);
// The extensions of a type and its bases. They take the object as their first argument.
std::vector<FoundMethod> ExtensionsOf(const Type& type);

template <class E>
  requires std::is_enum_v<E>
std::string EnumName(E value) {
  return EnumName(TypeOf<E>(), static_cast<int64_t>(value));
}
template <class E>
  requires std::is_enum_v<E>
std::optional<E> ParseEnum(std::string_view name) {
  const Enumerator* found = TypeOf<E>().FindEnumerator(name);
  if (found == nullptr) return std::nullopt;
  return static_cast<E>(found->value);
}

}  // namespace zarn
