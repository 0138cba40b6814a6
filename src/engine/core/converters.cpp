/*
 * Moves values between Any and typed storage that a ValueType describes. References to objects and
 * records go through FindTarget, which yields an empty target for None or a destroyed object and
 * throws for a wrong type; FindHeldTarget and NeedTarget add stricter demands on top. Containers
 * convert element by element with the get and set of their element type, so nested ones recurse.
 * The Arguments methods at the end join a call's result with its out parameters.
 */
#include "engine/core/converters.h"

#include "engine/core/callables.h"

namespace zarn {
namespace {

[[noreturn]] void Fail(const ValueType& type, const Any& from) {
  throw ConversionError(from.Describe() + " can't become " + std::string(type.name));
}

const Type& NeedClass(const ValueType& type) {
  if (type.Class() == nullptr) throw ConversionError(std::string(type.name) + " stands in no type table");
  return *type.Class();
}

}  // namespace

namespace detail {

void ThrowUnsupported(const ValueType& type) {
  throw ConversionError("there is no conversion for " + std::string(type.name));
}

Target FindTarget(const ValueType& type, const Any& from) {
  // Looked up before the test for None, so a type without a table throws even when there is
  // nothing to convert.
  const Type& wanted = NeedClass(type);
  if (from.IsNone()) return {};
  Target target;
  if (from.GetKind() == Any::Kind::Object) {
    target.object = from.ToObject();
    if (target.object == nullptr) return {};
  }
  target.address = AddressAs(from, wanted);
  if (target.address == nullptr) Fail(type, from);
  return target;
}

Target FindHeldTarget(const ValueType& type, const Any& from) {
  Target target = FindTarget(type, from);
  // A null target passes, as there is nothing to hold.
  if (target.object != nullptr && !target.object->IsHeld()) {
    throw ConversionError(from.Describe() + " isn't shared, so " + std::string(type.name) + " can't hold it");
  }
  return target;
}

void* NeedTarget(const ValueType& type, const Any& from) {
  void* address = FindTarget(type, from).address;
  if (address == nullptr) ThrowNullReference();
  return address;
}

Any ReferenceToAny(const ValueType& valueType, void* address) {
  if (address == nullptr) return {};
  const Type& type = NeedClass(valueType);
  switch (type.kind) {
    case Type::Kind::Object: return Any(Ptr<Object>(type.operations.toObject(address)));
    // An empty owner with an address: the record points at the message without keeping it alive,
    // so the message must outlive it.
    case Type::Kind::Message: return AnyRecord{std::shared_ptr<void>(std::shared_ptr<void>(), address), &type};
    default:
      if (type.operations.copy == nullptr) throw ConversionError(std::string(type.fullName) + " can't be copied");
      // The copy belongs to the record and is released with the type's own destroy.
      return AnyRecord{std::shared_ptr<void>(type.operations.copy(address), type.operations.destroy), &type};
  }
}

Any HoldToAny(const ValueType& type, void* address) {
  if (address == nullptr) return {};
  return Any(Ref<Object>(NeedClass(type).operations.toObject(address)));
}

void AssignRecord(const ValueType& type, void* to, const Any& from) {
  const Type& record = NeedClass(type);
  if (record.operations.assign == nullptr) throw ConversionError(std::string(type.name) + " can't be replaced");
  if (from.IsNone()) Fail(type, from);  // as in a list that was only made long enough
  record.operations.assign(to, NeedTarget(type, from));
}

int64_t ToInteger(const Any& from, int bits) {
  const int64_t number = from.ToLong();
  // Returned early because the shifts below would be undefined or overflow for 64 bits.
  if (bits == 64) return number;
  // Whatever fits as signed or as unsigned number: scripts write colours and hashes both ways.
  if (number < -(int64_t{1} << (bits - 1)) || number >= (int64_t{1} << bits)) {
    throw ConversionError(from.Describe() + " doesn't fit into " + std::to_string(bits) + " bits");
  }
  return number;
}

int64_t ToEnumerator(const ValueType& type, const Any& from) {
  // Only names are looked up; a number is taken even when no enumerator has it.
  if (from.GetKind() != Any::Kind::Text) return from.ToLong();
  const Enumerator* found = NeedClass(type).FindEnumerator(from.ToText());
  if (found == nullptr) Fail(type, from);
  return found->value;
}

Any ContainerToAny(const ValueType& type, const void* container) {
  AnyList list;
  type.container->walk(container, [&](const void* key, const void* value) {
    Any element = type.container->element->get(value);
    // Containers with keys become a list of pairs, so a map of 1 to "a" gives [[1, "a"]]. A null
    // key marks a container without them.
    if (key != nullptr) element = Any(AnyList{type.container->key->get(key), std::move(element)});
    list.push_back(std::move(element));
  });
  if (type.kind == ValueType::Kind::Optional) return list.empty() ? Any() : list[0];
  return list;
}

void ContainerFromAny(const ValueType& type, void* container, const Any& from) {
  const ValueType::Container& way = *type.container;
  if (type.kind == ValueType::Kind::Optional) {
    // An optional takes the value itself, not a list around it, and None empties it.
    way.assign(container, from.IsNone() ? 0 : 1, [&](void*, void* value) { way.element->set(value, from); });
    return;
  }
  const AnyList& list = from.ToList();
  size_t next = 0;
  // The elements are taken in order and without a check, so assign must not call back more often
  // than the size it was given.
  way.assign(container, list.size(), [&](void* key, void* value) {
    const Any& element = list[next++];
    if (key == nullptr) {
      way.element->set(value, element);
      return;
    }
    const AnyList& pair = element.ToList();
    // Tested before either half is read; a shorter list would be indexed past its end.
    if (pair.size() != 2) throw ConversionError("a map takes pairs of key and value");
    way.key->set(key, pair[0]);
    way.element->set(value, pair[1]);
  });
}

}  // namespace detail

Any Arguments::Return() { return outs.empty() ? Any() : WithOuts({}); }
// Without out parameters the result stays as it is. With them it becomes a list: a function that
// returns true and sets its one out parameter to 7 gives [true, 7], and one without a result gives
// [7].
Any Arguments::AddOuts(Any result) { return outs.empty() ? result : WithOuts({std::move(result)}); }

Any Arguments::WithOuts(AnyList results) {
  // C++ leaves open in which order the arguments of a call are evaluated, so the outs may have
  // been added in any order.
  std::sort(outs.begin(), outs.end(), [](auto& a, auto& b) { return a.index < b.index; });
  for (const OutValue& out : outs) results.push_back(out.type->get(out.value.get()));
  return results;
}

}  // namespace zarn
