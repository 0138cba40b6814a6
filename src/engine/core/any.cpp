/*
 * Packs values of many kinds into one variant and converts them back, strictly by kind except
 * among numbers. Bytes, json, lists, functions and tasks go behind shared pointers to const, so
 * copies of a value share them. A conversion looks at the variant's own alternative first, some
 * then ask an object to stand in through Foreign, and what remains ends in Fail, which names the
 * value with Describe. Describe and ToString call each other for some kinds, so a kind must be
 * finished by one of the two or they would recurse without end.
 */
#include "engine/core/any.h"

#include <cmath>

#include "engine/core/format.h"
#include "engine/core/json.h"
#include "engine/core/task.h"
#include "engine/core/type.h"

namespace zarn {

Any::Any() = default;
Any::Any(const Any& other) = default;
Any::Any(Any&& other) noexcept = default;
Any& Any::operator=(const Any& other) = default;
Any& Any::operator=(Any&& other) noexcept = default;
Any::~Any() = default;

Any::Any(Truth truth) : value(truth.value) {}
Any::Any(int32_t number) : value(number) {}
Any::Any(int64_t number) : value(number) {}
Any::Any(float number) : value(number) {}
Any::Any(double number) : value(number) {}
Any::Any(std::string text) : value(std::move(text)) {}
Any::Any(zarn::Fp number) : value(number) {}
Any::Any(zarn::Fp2 vector) : value(vector) {}
Any::Any(zarn::Bytes bytes) : value(std::make_shared<const zarn::Bytes>(std::move(bytes))) {}
Any::Any(zarn::Json json) : value(std::make_shared<const zarn::Json>(std::move(json))) {}
Any::Any(AnyList list) : value(std::make_shared<const AnyList>(std::move(list))) {}
// An empty function leaves the value None instead of a Function that can't be called; ToFunction
// turns None into an empty function again, so the round trip holds. Tasks below work the same way.
Any::Any(AnyFunction function) {
  if (function) value = std::make_shared<const AnyFunction>(std::move(function));
}
Any::Any(const zarn::Task<Any>& task) {
  if (task) value = std::make_shared<const zarn::Task<Any>>(task);
}
Any::Any(const zarn::Type* type) : value(type) {}
// Fixed-point numbers are kinds of their own, also those that a script has constructed.
Any::Any(AnyRecord record) {
  // A record without a type counts as having no address, so its storage is never cast and it stays
  // a record.
  const void* const address = record.type != nullptr ? record.value.get() : nullptr;
  if (address != nullptr && record.type == TypeSlot<zarn::Fp>::type) value = *static_cast<const zarn::Fp*>(address);
  else if (address != nullptr && record.type == TypeSlot<zarn::Fp2>::type) value = *static_cast<const zarn::Fp2*>(address);
  else value = std::move(record);
}
// A Ptr leaves the holder empty and a Ref fills both members, which is how HoldsObject tells them
// apart.
Any::Any(const Ptr<zarn::Object>& object) : value(ObjectValue{object, nullptr}) {}
Any::Any(const Ref<zarn::Object>& object) : value(ObjectValue{object, object}) {}

void Any::Fail(std::string_view wanted) const { throw ConversionError(Describe() + " is no " + std::string(wanted)); }

// Asks an object to stand for another kind. A destroyed object gives a null target, which
// dynamic_cast passes on as null, and the answer None becomes null too, so callers have a single
// case to test.
const Any* Any::Foreign(Kind kind) const {
  auto* found = std::get_if<ObjectValue>(&value);
  auto* foreign = found == nullptr ? nullptr : dynamic_cast<const ForeignValue*>(found->target.Get());
  if (foreign == nullptr) return nullptr;
  const Any& other = foreign->As(kind);
  return other.IsNone() ? nullptr : &other;
}

bool Any::ToBool() const {
  if (auto* found = std::get_if<bool>(&value)) return *found;
  Fail("bool");
}

int32_t Any::ToInt() const {
  if (auto* found = std::get_if<int32_t>(&value)) return *found;
  const int64_t number = ToLong();
  // Narrowing changes a number that doesn't fit: 4294967301 would become 5, differs, and fails.
  if (number != static_cast<int32_t>(number)) Fail("int");
  return static_cast<int32_t>(number);
}

int64_t Any::ToLong() const {
  if (auto* found = std::get_if<int32_t>(&value)) return *found;
  if (auto* found = std::get_if<int64_t>(&value)) return *found;
  // Fractions are cut towards zero: 2.9 becomes 2 and -2.9 becomes -2.
  const double number = std::trunc(ToDouble());
  // Written as a negation so that NaN, for which both comparisons are false, fails as well. The
  // upper bound is exclusive because 2^63 itself is no int64_t, while -2^63 is one. Casting a
  // number outside this range would be undefined.
  if (!(number >= -0x1p63 && number < 0x1p63)) Fail("whole number");
  return static_cast<int64_t>(number);
}

// Bool, Text and Fp end in Fail, and so ToInt and ToLong refuse them too.
double Any::ToDouble() const {
  switch (GetKind()) {
    case Kind::Int: return std::get<int32_t>(value);
    case Kind::Long: return static_cast<double>(std::get<int64_t>(value));
    case Kind::Float: return std::get<float>(value);
    case Kind::Double: return std::get<double>(value);
    default: Fail("number");
  }
}

zarn::Fp Any::ToFp() const {
  if (auto* found = std::get_if<zarn::Fp>(&value)) return *found;
  // An int goes in directly. Other numbers pass through double, which rounds a long beyond 2^53
  // before it becomes an Fp.
  if (auto* found = std::get_if<int32_t>(&value)) return zarn::Fp(*found);
  return zarn::Fp(ToDouble());
}

zarn::Fp2 Any::ToFp2() const {
  if (auto* found = std::get_if<zarn::Fp2>(&value)) return *found;
  Fail("Fp2");
}

const std::string& Any::ToText() const {
  // Static, because a reference is returned and None has no text to refer to. Otherwise the
  // reference points into this value and lasts only until that is changed or destroyed.
  static const std::string empty;
  if (IsNone()) return empty;
  if (auto* found = std::get_if<std::string>(&value)) return *found;
  Fail("text");
}

const zarn::Bytes& Any::ToBytes() const {
  static const zarn::Bytes empty;
  if (IsNone()) return empty;
  if (auto* found = std::get_if<std::shared_ptr<const zarn::Bytes>>(&value)) return **found;
  // The reference then belongs to what the object handed out, so it lasts no longer than the
  // object.
  if (const Any* other = Foreign(Kind::Bytes)) return other->ToBytes();
  Fail("byte array");
}

const zarn::Json& Any::ToJson() const {
  static const zarn::Json none;
  if (IsNone()) return none;
  if (auto* found = std::get_if<std::shared_ptr<const zarn::Json>>(&value)) return **found;
  if (const Any* other = Foreign(Kind::Json)) return other->ToJson();
  Fail("json");
}

const AnyList& Any::ToList() const {
  static const AnyList empty;
  if (IsNone()) return empty;
  if (auto* found = std::get_if<std::shared_ptr<const AnyList>>(&value)) return **found;
  if (const Any* other = Foreign(Kind::List)) return other->ToList();
  Fail("list");
}

AnyFunction Any::ToFunction() const {
  if (IsNone()) return {};
  if (auto* found = std::get_if<std::shared_ptr<const AnyFunction>>(&value)) return **found;
  if (const Any* other = Foreign(Kind::Function)) return other->ToFunction();
  Fail("function");
}

zarn::Task<Any> Any::ToTask() const {
  if (IsNone()) return {};
  if (auto* found = std::get_if<std::shared_ptr<const zarn::Task<Any>>>(&value)) return **found;
  if (const Any* other = Foreign(Kind::Task)) return other->ToTask();
  Fail("task");
}

const zarn::Type* Any::ToType() const {
  if (IsNone()) return nullptr;
  if (auto* found = std::get_if<const zarn::Type*>(&value)) return *found;
  Fail("type");
}

const AnyRecord& Any::ToRecord() const {
  if (auto* found = std::get_if<AnyRecord>(&value)) return *found;
  Fail("record");
}

zarn::Object* Any::ToObject() const {
  if (IsNone()) return nullptr;
  if (auto* found = std::get_if<ObjectValue>(&value)) return found->target.Get();
  Fail("object");
}

// The address lies inside the variant, so it is good only until this value is assigned or
// destroyed. The const is dropped since methods are called through a plain pointer.
void* Any::NumberAddress() const {
  if (auto* found = std::get_if<zarn::Fp>(&value)) return const_cast<zarn::Fp*>(found);
  if (auto* found = std::get_if<zarn::Fp2>(&value)) return const_cast<zarn::Fp2*>(found);
  return nullptr;
}

bool Any::HoldsObject() const {
  auto* found = std::get_if<ObjectValue>(&value);
  return found != nullptr && found->holder;
}

// Only numbers and Fp use the format code. None gives the empty text here, while Describe says
// "none".
std::string Any::ToString(std::string_view code) const {
  std::string text;
  switch (GetKind()) {
    case Kind::None: break;
    case Kind::Bool: text = ToBool() ? "True" : "False"; break;
    case Kind::Int:
    case Kind::Long: AppendFormatted(text, ToLong(), code); break;
    case Kind::Float: AppendFormatted(text, std::get<float>(value), code); break;
    case Kind::Double: AppendFormatted(text, std::get<double>(value), code); break;
    case Kind::Text: return std::get<std::string>(value);
    case Kind::Fp: Formatter<zarn::Fp>::Write(text, ToFp(), code); break;
    case Kind::Json: return ToJson().Write();
    default: return Describe();
  }
  return text;
}

std::string Any::Describe() const {
  switch (GetKind()) {
    case Kind::None: return "none";
    case Kind::Bool: return ToBool() ? "true" : "false";
    case Kind::Int: return "int " + ToString();
    case Kind::Long: return "long " + ToString();
    case Kind::Float: return "float " + ToString();
    case Kind::Double: return "double " + ToString();
    case Kind::Text: return "text \"" + std::get<std::string>(value) + "\"";
    case Kind::Fp: return "Fp " + ToString();
    case Kind::Fp2: return "Fp2 (" + Any(ToFp2().x).ToString() + ", " + Any(ToFp2().y).ToString() + ")";
    case Kind::Bytes: return "byte array";
    case Kind::Json: return "json";
    case Kind::List: return "list of " + std::to_string(ToList().size());
    case Kind::Function: return "function";
    case Kind::Task: return "task";
    case Kind::Type: return "type " + std::string(ToType()->fullName);
    case Kind::Record: return "record " + std::string(ToRecord().type ? ToRecord().type->fullName : "of no known type");
    case Kind::Object: {
      const zarn::Object* object = ToObject();
      const zarn::Type* type = object != nullptr ? zarn::TypeOf(*object) : nullptr;
      // This has to come before typeid, which throws when it is given a dereferenced null pointer.
      if (object == nullptr) return "a destroyed object";
      return "object " + std::string(type != nullptr ? type->fullName : typeid(*object).name());
    }
  }
  // Reached when no case matches, as for a variant that lost its value in an assignment that
  // threw.
  return "";
}

}  // namespace zarn
