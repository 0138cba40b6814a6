#pragma once

#include <array>
#include <string_view>

#include "engine/core/any.h"
#include "engine/core/type.h"

namespace zarn {

class GameObject;

// Up to four numbers of an object, found by name: a field or property that is a number, a truth value or a
// record of such ("localPosition", "color"), or one part of a record ("color.a"). Scene objects have `active`.
class HIDDEN AnimatedMember {
 public:
  using Numbers = std::array<float, 4>;  // as many as it has; the others are 0

  AnimatedMember() = default;
  AnimatedMember(const Ptr<Object>& object, std::string_view path);

  int Count() const { return count; }  // 0: there is no such thing
  // Of an object that has gone they read 0 and write nothing.
  Numbers Read() const;
  void Write(const Numbers& numbers) const;

 private:
  void FindParts(const Type& record, std::string_view part);
  const float* PartOf(const void* record, int index) const;

  Ptr<Object> target;
  GameObject* switched = nullptr;  // whose activity it is
  const Field* field = nullptr;
  void* owner = nullptr;       // the target as the type that declares the field
  const Type* record = nullptr;
  int count = 0;
  bool isWhole = true;         // all numbers of the record
  std::array<size_t, 4> offsets{};
  Any scratch;                 // a record for setters
};

}  // namespace zarn
