/*
 * Binds a path to a member of an object and reads or writes it as a few floats. The constructor
 * resolves the path once; Read and Write then follow what it found: `switched` for a game object's
 * active state, `record` for a struct of floats, otherwise a single number or bool. With a count
 * of 0 or a target that is gone, Read gives zeros and Write does nothing.
 */
#include "engine/anim/clip/animated_member.h"

#include "engine/core/number.h"
#include "engine/scene/game_object.h"

namespace zarn {

using Kind = ValueType::Kind;

AnimatedMember::AnimatedMember(const Ptr<Object>& object, std::string_view path) : target(object) {
  const Type* type = object ? TypeOf(*object) : nullptr;
  if (type == nullptr) return;
  if (path == "active" && (switched = Cast<GameObject>(object).Get()) != nullptr) {
    count = 1;
    return;
  }
  // "a.b" names part b of field a; "a" alone takes all parts.
  const size_t dot = path.find('.');
  const Type::FoundField found = type->FindField(path.substr(0, dot));
  if (!found || found.field->isReadOnly || found.field->isStatic) return;
  field = found.field;
  // An inherited field is reached through the class that declares it.
  owner = type->Cast(type->operations.fromObject(object.Get()), *found.owner);
  // The range test below relies on the order of ValueType::Kind.
  const Kind kind = field->type->kind;
  if (kind == Kind::Record && field->type->Class() != nullptr) {
    FindParts(*field->type->Class(), dot == std::string_view::npos ? "" : path.substr(dot + 1));
  } else if (dot == std::string_view::npos && (kind == Kind::Bool || (kind >= Kind::Int && kind <= Kind::Enum))) {
    count = 1;
  }
}

void AnimatedMember::FindParts(const Type& type, std::string_view part) {
  size_t numbers = 0;
  for (const Field& number : type.fields) {
    if (number.isStatic || number.IsProperty()) continue;
    if (number.type->kind != Kind::Float) return;
    ++numbers;
    if (!part.empty() && part != number.name) continue;
    // A record with more numbers than `offsets` can hold isn't animated at all.
    if (count == static_cast<int>(offsets.size())) {
      count = 0;
      return;
    }
    offsets[static_cast<size_t>(count++)] = number.offset;
  }
  record = &type;
  // One part of three gives a count of 1 against 3 numbers, so not whole.
  isWhole = static_cast<size_t>(count) == numbers;
  if (field->IsProperty()) scratch = type.Create();
}

const float* AnimatedMember::PartOf(const void* values, int index) const {
  return reinterpret_cast<const float*>(static_cast<const char*>(values) + offsets[static_cast<size_t>(index)]);
}

AnimatedMember::Numbers AnimatedMember::Read() const {
  Numbers numbers{};
  if (count == 0 || !target) return numbers;
  if (switched != nullptr) return {switched->activeSelf() ? 1.0f : 0.0f};
  if (record == nullptr) {
    const Any value = field->Get(owner);
    numbers[0] = value.GetKind() == Any::Kind::Bool ? (value.ToBool() ? 1.0f : 0.0f) : value.ToFloat();
    return numbers;
  }
  // `held` must outlive `values`, which points into it.
  const Any held = field->IsProperty() ? field->Get(owner) : Any();
  const void* values = field->IsProperty() ? AddressAs(held, *record) : field->In(owner);
  for (int i = 0; i < count; ++i) numbers[static_cast<size_t>(i)] = *PartOf(values, i);
  return numbers;
}

void AnimatedMember::Write(const Numbers& numbers) const {
  if (count == 0 || !target) return;
  // Exactly 0.5 still switches off.
  if (switched != nullptr) return switched->SetActive(numbers[0] > 0.5f);
  if (record == nullptr) {
    if (field->type->kind == Kind::Bool) field->Set(owner, numbers[0] > 0.5f);
    else if (field->type->kind == Kind::Float || field->type->kind == Kind::Double) field->Set(owner, numbers[0]);
    else field->Set(owner, RoundHalfEven<int64_t>(static_cast<double>(numbers[0])));
    return;
  }
  void* values = field->IsProperty() ? AddressAs(scratch, *record) : field->In(owner);
  // The setter takes the whole record, so the parts that aren't animated are fetched first and
  // keep their values.
  if (field->IsProperty() && !isWhole) record->operations.assign(values, AddressAs(field->Get(owner), *record));
  for (int i = 0; i < count; ++i) *const_cast<float*>(PartOf(values, i)) = numbers[static_cast<size_t>(i)];
  if (field->IsProperty()) field->Set(owner, scratch);
}

}  // namespace zarn
