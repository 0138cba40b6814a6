/*
 * Gets, sets and calls members of a value by name at run time. ClassOf maps the value to its Type,
 * the field or method is looked up there, and SelfFor turns the value into the address that the
 * member works on. For calls, the Cost functions price each overload by how well the arguments
 * fit, and Best keeps the cheapest. Extensions get their turn only after no member method fits.
 * GetMember passes its result through PartOf, so that a message read out of another one can keep
 * that one alive.
 */
#include <cmath>

#include "engine/core/callables.h"
#include "engine/core/message_links.h"
#include "engine/core/type.h"

namespace zarn {
namespace {

// A value that holds a type yields that type itself, which is how static members are reached
// without an object. None and an object that is null throw a null reference; kinds without
// members, such as numbers, throw a TypeError.
const Type& ClassOf(const Any& self) {
  const Type* type = nullptr;
  switch (self.GetKind()) {
    case Any::Kind::None: ThrowNullReference();
    case Any::Kind::Object:
      if (self.ToObject() == nullptr) ThrowNullReference();
      type = TypeOf(*self.ToObject());
      break;
    case Any::Kind::Record: type = self.ToRecord().type; break;
    case Any::Kind::Type: type = self.ToType(); break;
    case Any::Kind::Fp: type = TypeSlot<Fp>::type; break;
    case Any::Kind::Fp2: type = TypeSlot<Fp2>::type; break;
    default: break;
  }
  if (type == nullptr) throw TypeError(self.Describe() + " has no members");
  return *type;
}

// The static test comes first: a static member needs no address, so it also works on a bare type,
// which is refused for the others.
void* SelfFor(const Any& self, const Type& owner, std::string_view member, bool isStatic) {
  if (isStatic) return nullptr;
  if (self.GetKind() == Any::Kind::Type) throw TypeError(std::string(member) + " needs an object");
  return AddressAs(self, owner);
}

Type::FoundField NeedField(const Any& self, std::string_view name) {
  const Type& type = ClassOf(self);
  Type::FoundField found = type.FindField(name);
  if (!found) throw TypeError(std::string(type.fullName) + " has no field " + std::string(name));
  return found;
}

// How well a value fits a parameter: 0 exactly, more for worse, -1 not at all.
constexpr int never = -1;

// Both kinds become positions counted from Int, so the two enums must list their number kinds in
// the same order. Widening costs the distance between the positions. Otherwise the value decides:
// 2.0 for an Int costs 1, while 2.5 costs 8 for a Float and 100 for an Int, so an integer overload
// takes a fraction only when nothing better fits.
int NumberCost(ValueType::Kind wanted, const Any& given) {
  if (!given.IsNumber()) return never;
  const int from = static_cast<int>(given.GetKind()) - static_cast<int>(Any::Kind::Int);
  const int to = static_cast<int>(wanted) - static_cast<int>(ValueType::Kind::Int);
  if (from == to) return 0;
  if (from < to) return to - from;
  // Scripts have only doubles; whole ones mean integers. Those with a fraction keep it wherever that is possible.
  const double number = given.ToDouble();
  if (number == std::trunc(number)) return 1;
  return wanted == ValueType::Kind::Float ? 8 : 100;
}

// Null is settled first because ClassOf would throw on it. After that the price is the number of
// steps up to the wanted class, 0 for the class itself. The flat 8 is for values that StepsTo
// doesn't connect but AddressAs can still convert.
int ClassCost(const ValueType& wanted, const Any& given) {
  const bool isObject = given.GetKind() == Any::Kind::Object;
  if (given.IsNone() || (isObject && given.ToObject() == nullptr)) {
    // Native code takes what may be missing as Ptr or Ref. A plain pointer stands for a reference here.
    return wanted.kind == ValueType::Kind::Record || wanted.name.ends_with('*') ? never : 1;
  }
  const Type* target = wanted.Class();
  if (target == nullptr || (!isObject && given.GetKind() != Any::Kind::Record)) return never;
  const int steps = ClassOf(given).StepsTo(*target);
  if (steps >= 0) return steps;
  return AddressAs(given, *target) != nullptr ? 8 : never;
}

int Cost(const ValueType& wanted, const Any& given) {
  using Kind = ValueType::Kind;
  const Any::Kind kind = given.GetKind();
  // The exact kind is free; none and similar kinds cost 3, so an overload that takes the value as
  // it is wins.
  auto only = [&](Any::Kind exact) { return kind == exact ? 0 : given.IsNone() || given.IsLike(exact) ? 3 : never; };
  switch (wanted.kind) {
    case Kind::Unsupported:
    case Kind::Event: return never;
    case Kind::Bool: return kind == Any::Kind::Bool ? 0 : never;
    case Kind::Int:
    case Kind::Long:
    case Kind::Float:
    case Kind::Double: return NumberCost(wanted.kind, given);
    // NumberCost can't return never here, since the value is known to be a number; otherwise the
    // added 1 would turn -1 into a perfect 0.
    case Kind::Enum: return kind == Any::Kind::Text ? 1 : given.IsNumber() ? 1 + NumberCost(Kind::Int, given) : never;
    case Kind::Text: return only(Any::Kind::Text);
    case Kind::Fp: return kind == Any::Kind::Fp ? 0 : given.IsNumber() ? 9 : never;
    case Kind::Fp2: return kind == Any::Kind::Fp2 ? 0 : never;
    case Kind::Bytes: return only(Any::Kind::Bytes);
    case Kind::Json: return only(Any::Kind::Json);
    // None therefore prefers an Optional (0), then a class that may be null (1), then Any (2), and
    // only then a text or list (3). Every other value pays 10, which makes Any a late choice.
    case Kind::Any: return given.IsNone() ? 2 : 10;  // elsewhere it would become an empty text or list
    case Kind::Type: return only(Any::Kind::Type);
    case Kind::Record:
    case Kind::Pointer:
    case Kind::Shared:
    case Kind::Owned: return ClassCost(wanted, given);
    case Kind::List:
    case Kind::Map: return only(Any::Kind::List);
    case Kind::Optional: return kind == Any::Kind::None ? 0 : Cost(*wanted.container->element, given);
    case Kind::Function: return only(Any::Kind::Function);
    case Kind::Task: return only(Any::Kind::Task);
  }
  return never;
}

// The sum over the arguments given; parameters left without one add nothing. A single misfit rules
// out the method, and it must be caught before adding, as -1 would make the sum cheaper. None in
// place of an out parameter is free.
int Cost(const Method& method, std::span<const Any> given) {
  if (!method.Takes(given.size()) || !method.IsSupported()) return never;
  int sum = 0;
  for (size_t i = 0; i < given.size(); ++i) {
    const Parameter& parameter = method.parameters[i];
    const int cost = parameter.isOut && given[i].IsNone() ? 0 : Cost(*parameter.type, given[i]);
    if (cost == never) return never;
    sum += cost;
  }
  return sum;
}

// Keeps the cheapest method seen so far. While nothing has fitted, `cost` is never and
// `found.method` is null, which callers test.
struct Best {
  FoundMethod found;
  int cost = never;

  void Consider(const Type& owner, const Method& method, std::span<const Any> given) {
    const int price = Cost(method, given);
    // An equal price doesn't replace the earlier find, so the order of the calls decides ties.
    if (price == never || (cost != never && price >= cost)) return;
    found = {&owner, &method};
    cost = price;
  }
  // The derived class first: an override costs the same as what it replaces.
  void Search(const Type& type, std::string_view name, std::span<const Any> given) {
    for (const Method& method : type.methods) {
      if (method.name == name) Consider(type, method, given);
    }
    // Bases are searched even when the class has methods of that name, so a base overload that
    // fits better wins over a derived one. A base whose slot is still null is passed over.
    for (const Base& base : type.bases) {
      if (*base.slot != nullptr) Search(**base.slot, name, given);
    }
  }
};

const ValueType::Listeners& NeedListeners(const Type::FoundField& found) {
  if (found.field->type->listeners == nullptr) throw TypeError(std::string(found.field->name) + " is no event");
  return *found.field->type->listeners;
}

}  // namespace

void ThrowNoMethod(const Type& type, std::string_view name, std::span<const Any> given) {
  std::string text = std::string(type.fullName) + " has no " + std::string(name) + " that takes (";
  for (size_t i = 0; i < given.size(); ++i) text += (i > 0 ? ", " : "") + given[i].Describe();
  throw TypeError(text + ")");
}

// Null means that the value has no part of that type; ClassCost relies on this to test for a fit.
// Numbers of kind Fp and Fp2 match only their own type.
void* AddressAs(const Any& self, const Type& type) {
  if (self.GetKind() == Any::Kind::Object) {
    Object* object = self.ToObject();
    if (object == nullptr) return nullptr;
    // A type with its own conversion from Object takes the pointer directly. Without one, the
    // object is first converted to its actual type and then cast to the wanted base.
    if (type.operations.fromObject != nullptr) return type.operations.fromObject(object);
    const Type* const own = TypeOf(*object);  // the wanted part is a plain record that it derives from
    return own != nullptr ? own->Cast(own->operations.fromObject(object), type) : nullptr;
  }
  if (self.GetKind() == Any::Kind::Fp) return &type == TypeSlot<Fp>::type ? self.NumberAddress() : nullptr;
  if (self.GetKind() == Any::Kind::Fp2) return &type == TypeSlot<Fp2>::type ? self.NumberAddress() : nullptr;
  if (self.GetKind() != Any::Kind::Record) return nullptr;
  const AnyRecord& record = self.ToRecord();
  return record.type == nullptr ? nullptr : record.type->Cast(record.value.get(), type);
}

Any GetMember(const Any& self, std::string_view name) {
  const Type::FoundField found = NeedField(self, name);
  return PartOf(self, found.field->Get(SelfFor(self, *found.owner, name, found.field->isStatic)));
}

void SetMember(const Any& self, std::string_view name, const Any& value) {
  const Type::FoundField found = NeedField(self, name);
  found.field->Set(SelfFor(self, *found.owner, name, found.field->isStatic), value);
}

void AddListener(const Any& self, std::string_view event, const AnyFunction& listener) {
  const Type::FoundField found = NeedField(self, event);
  NeedListeners(found).add(found.field->In(SelfFor(self, *found.owner, event, found.field->isStatic)), listener);
}

void RemoveListener(const Any& self, std::string_view event, const AnyFunction& listener) {
  const Type::FoundField found = NeedField(self, event);
  NeedListeners(found).remove(found.field->In(SelfFor(self, *found.owner, event, found.field->isStatic)), listener);
}

FoundMethod ChooseMethod(const Type& type, std::string_view name, std::span<const Any> arguments) {
  Best best;
  best.Search(type, name, arguments);
  if (best.found.method == nullptr) ThrowNoMethod(type, name, arguments);
  return best.found;
}

// Unlike the search by name, this doesn't throw: the method is null when no overload fits. On
// equal cost the earlier one in `overloads` wins.
FoundMethod ChooseMethod(std::span<const FoundMethod> overloads, std::span<const Any> arguments) {
  Best best;
  for (const FoundMethod& overload : overloads) best.Consider(*overload.owner, *overload.method, arguments);
  return best.found;
}

std::vector<FoundMethod> ExtensionsOf(const Type& type) {
  // Collected once, at the first call, so types that join AllTypes later are not seen. The entries
  // point into each type's `methods`, which therefore must not move afterwards.
  static const std::vector<FoundMethod> all = [] {
    std::vector<FoundMethod> found;
    for (const Type* owner : AllTypes()) {
      for (const Method& method : owner->methods) {
        if (method.isExtension) found.push_back({owner, &method});
      }
    }
    return found;
  }();
  std::vector<FoundMethod> result;
  for (const FoundMethod& extension : all) {
    const Type* target = extension.method->parameters[0].type->Class();
    if (target != nullptr && type.Is(*target)) result.push_back(extension);
  }
  return result;
}

// A fitting member always wins over an extension, even one that would cost less. `best` can be
// used again for the extensions because it is still empty at that point.
Any CallMember(const Any& self, std::string_view name, std::span<const Any> arguments) {
  const Type& type = ClassOf(self);
  Best best;
  best.Search(type, name, arguments);
  if (const Method* method = best.found.method) {
    return method->Call(SelfFor(self, *best.found.owner, name, method->isStatic), arguments);
  }
  // An extension takes the object as its first parameter, so self is priced like any argument and
  // the call gets no separate address. The error below still lists only the caller's arguments.
  AnyList withSelf{self};
  withSelf.insert(withSelf.end(), arguments.begin(), arguments.end());
  for (const FoundMethod& extension : ExtensionsOf(type)) {
    if (extension.method->name == name) best.Consider(*extension.owner, *extension.method, withSelf);
  }
  if (best.found.method == nullptr) ThrowNoMethod(type, name, arguments);
  return best.found.method->Call(nullptr, withSelf);
}

Any PartOf(const Any& owner, Any part) {
  const auto isMessage = [](const Any& value) {
    return value.GetKind() == Any::Kind::Record && value.ToRecord().type != nullptr &&
           value.ToRecord().type->kind == Type::Kind::Message;
  };
  // A use count of 0 means that the pointer owns nothing. Such an owner has no lifetime to share,
  // and a part that already owns its storage needs no help.
  if (!isMessage(owner) || owner.ToRecord().value.use_count() == 0) return part;
  if (isMessage(part) && part.ToRecord().value.use_count() == 0) {
    return AnyRecord{messageLinks.hold(owner.ToRecord().value, part.ToRecord().value.get()), part.ToRecord().type};
  }
  if (part.GetKind() != Any::Kind::List) return part;
  AnyList parts = part.ToList();
  // Elements go through the same steps, so messages in nested lists are held as well.
  for (Any& element : parts) element = PartOf(owner, std::move(element));
  return parts;
}

// Without arguments, a message is made by messageLinks once that is filled, and other types by
// Create if they can. Everything else picks among the constructors as among overloads.
Any Type::Construct(std::span<const Any> arguments) const {
  if (kind == Kind::Message && arguments.empty() && messageLinks.create != nullptr) return messageLinks.create(*this);
  if (arguments.empty() && CanCreate()) return Create();
  Best best;
  for (const Method& constructor : constructors) best.Consider(*this, constructor, arguments);
  if (best.found.method == nullptr) ThrowNoMethod(*this, "constructor", arguments);
  return best.found.method->Call(nullptr, arguments);
}

}  // namespace zarn
