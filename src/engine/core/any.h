#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/core/delegate.h"
#include "engine/core/error.h"
#include "engine/core/pointers.h"
#include "fixed/fp.h"
#include "fixed/fp_vector.h"

namespace zarn {

class Any;
class Json;
struct Type;
template <class T> class Task;

// A value can't become what is asked for. The message names both.
ZARN_ERROR(ConversionError, InvalidCastError);

using AnyList = std::vector<Any>;
using Bytes = std::vector<uint8_t>;

// A callable over any values; script functions come as these.
using AnyFunction = Delegate<Any(std::span<const Any>)>;

// A record or message in shared storage. A record is a copy of its own; a message is the message itself.
struct AnyRecord {
  std::shared_ptr<void> value;
  const Type* type = nullptr;
};

// One value of any kind. An object is referred to weakly, or held when it came from a Ref or an Own.
class Any {
 public:
  enum class Kind : uint8_t {
    None,
    Bool,
    Int,
    Long,
    Float,
    Double,
    Text,
    Fp,
    Fp2,
    Bytes,
    Json,
    Object,
    Record,
    List,
    Function,
    Task,
    Type
  };

  // Most of these are out of line: everybody includes this header, and few look inside.
  Any();
  Any(std::nullptr_t) : Any() {}
  Any(const Any& other);
  Any(Any&& other) noexcept;
  Any& operator=(const Any& other);
  Any& operator=(Any&& other) noexcept;
  ~Any();

  Any(std::same_as<bool> auto truth) : Any(Truth{truth}) {}
  Any(int32_t number);
  Any(int64_t number);
  template <std::integral T>
    requires(!std::same_as<T, bool>)
  Any(T number) : Any(static_cast<std::conditional_t<(sizeof(T) < 4), int32_t, int64_t>>(number)) {}
  Any(float number);
  Any(double number);
  Any(std::string text);
  Any(std::string_view text) : Any(std::string(text)) {}
  Any(const char* text) : Any(std::string(text)) {}
  Any(zarn::Fp number);
  Any(zarn::Fp2 vector);
  Any(zarn::Bytes bytes);
  Any(zarn::Json json);
  Any(AnyList list);
  Any(AnyFunction function);
  Any(const zarn::Task<Any>& task);
  Any(const zarn::Type* type);
  Any(AnyRecord record);
  Any(const Ptr<zarn::Object>& object);
  Any(const Ref<zarn::Object>& object);
  template <std::derived_from<zarn::Object> T> Any(T* object) : Any(Ptr<zarn::Object>(object)) {}
  template <std::derived_from<zarn::Object> T> Any(const Ptr<T>& object) : Any(Ptr<zarn::Object>(object)) {}
  template <std::derived_from<zarn::Object> T> Any(const Ref<T>& object) : Any(Ref<zarn::Object>(object)) {}

  Kind GetKind() const { return static_cast<Kind>(value.index()); }
  bool IsNone() const { return value.index() == 0; }
  bool IsNumber() const { return GetKind() >= Kind::Int && GetKind() <= Kind::Double; }

  // These convert between kinds of numbers and throw ConversionError for everything else. None becomes
  // the empty text, list, object and function, but no number.
  bool ToBool() const;
  int32_t ToInt() const;
  int64_t ToLong() const;
  float ToFloat() const { return static_cast<float>(ToDouble()); }
  double ToDouble() const;
  zarn::Fp ToFp() const;
  zarn::Fp2 ToFp2() const;
  const std::string& ToText() const;
  const zarn::Bytes& ToBytes() const;
  const zarn::Json& ToJson() const;
  const AnyList& ToList() const;
  AnyFunction ToFunction() const;
  zarn::Task<Any> ToTask() const;
  const zarn::Type* ToType() const;
  const AnyRecord& ToRecord() const;
  // Null for none and for an object whose life has ended.
  zarn::Object* ToObject() const;
  template <class T> Ptr<T> ToObject() const {
    zarn::Object* object = ToObject();
    Ptr<T> result = Cast<T>(object);
    if (object != nullptr && !result) Fail("an object of another type");
    return result;
  }
  // Whether the value is of this kind, or an object that can stand for one.
  bool IsLike(Kind kind) const { return GetKind() == kind || Foreign(kind) != nullptr; }
  // Where an Fp or Fp2 lies in here, for calls of its methods; null for other kinds.
  void* NumberAddress() const;
  // Whether the object in here is kept usable by this value.
  bool HoldsObject() const;

  // The value as Format shows it.
  std::string ToString(std::string_view code = {}) const;
  // For messages about types: `int 5`, `text "abc"`, `object PlayerObj`.
  std::string Describe() const;

 private:
  struct Truth {
    bool value;
  };
  explicit Any(Truth truth);

  struct ObjectValue {
    Ptr<zarn::Object> target;
    Ref<zarn::Object> holder;
  };

  [[noreturn]] void Fail(std::string_view wanted) const;
  const Any* Foreign(Kind kind) const;  // what the object stands for; null when it doesn't

  // In the order of Kind.
  std::variant<std::monostate, bool, int32_t, int64_t, float, double, std::string, zarn::Fp, zarn::Fp2,
               std::shared_ptr<const zarn::Bytes>, std::shared_ptr<const zarn::Json>, ObjectValue, AnyRecord,
               std::shared_ptr<const AnyList>, std::shared_ptr<const AnyFunction>, std::shared_ptr<const zarn::Task<Any>>,
               const zarn::Type*>
      value;
};

// An object that can stand for a value of another kind: a script's array, buffer, function or promise.
class ForeignValue {
 public:
  // None when it can't. What was returned stays valid as long as the object.
  virtual const Any& As(Any::Kind kind) const = 0;

 protected:
  ~ForeignValue() = default;
};

}  // namespace zarn
