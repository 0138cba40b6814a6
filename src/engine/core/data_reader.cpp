/*
 * Fills C++ objects from Json by following their type descriptions. FillMembers finds the fields,
 * ReadValue writes into their memory where it can, and Convert builds an Any where a setter or a
 * new object needs one. The conversions throw; Guard catches this around single steps and notes it
 * in `problems`, so that one bad value doesn't hide the next. Problems stay collected until
 * ThrowProblems turns them into a single error, so a caller must ask for it after reading.
 */
#include "engine/core/data_reader.h"

#include "engine/core/converters.h"
#include "engine/core/data_watch.h"
#include "engine/core/number.h"
#include "engine/core/pair_type.h"
#include "engine/core/text.h"

namespace zarn {
namespace {

using Kind = ValueType::Kind;

// The fields of a record that may stand in a list: all of them are numbers.
std::vector<const Field*> NumbersInOrder(const Type& type) {
  std::vector<const Field*> result;
  // A type with bases never qualifies, whatever its own fields are.
  if (!type.bases.empty()) return result;
  for (const Field& field : type.fields) {
    if (field.isStatic || field.IsProperty()) continue;
    const Kind kind = field.type->kind;
    // Relies on the order of the enum: the kinds from Int to Double must stay together. One other
    // field rules out the whole type.
    if ((kind < Kind::Int || kind > Kind::Double) && kind != Kind::Fp) return {};
    result.push_back(&field);
  }
  return result;
}

// From the number's own digits: a double in between would lose some of them.
Fp ToFp(const Json& data) {
  // An object with "value" gives the raw form directly and skips the conversion from digits.
  if (data.IsObject()) return Fp::RawFp(data.At("value").ToLong());
  return Fp::Convert(data.ToText());
}

Fp2 ToFp2(const Json& data) {
  if (data.IsObject()) return Fp2{ToFp(data.At("x")), ToFp(data.At("y"))};
  if (data.Size() != 2) data.Fail("a pair of numbers is missing");
  return Fp2{ToFp(data[0]), ToFp(data[1])};
}

std::string Name(const Type& type) { return std::string(type.fullName); }

// Several types may have the same short name: the first one that fits.
const Type* FindFitting(const std::string& name, const Type* expected) {
  const Type* first = FindType(name);
  // The first match is good enough when nothing is expected. Otherwise the search goes on among
  // types of the same short name.
  if (first == nullptr || expected == nullptr || first->Is(*expected)) return first;
  for (const Type* type : AllTypes()) {
    if (type->Name() == name && type->Is(*expected)) return type;
  }
  // Returns the type that doesn't fit and not null, so ChooseType can say what is wrong with it.
  return first;
}

}  // namespace

std::string DataProblem::ToString() const { return file + ":" + std::to_string(position.line) + ": " + text; }

void DataReader::Report(const Json& where, std::string text) {
  problems.push_back({file, where.Position(), std::move(text)});
}

void DataReader::Report(const Json& where, const Error& error) {
  // A JsonError knows its own position, which is closer to the fault than the value that was being
  // read.
  if (const auto* json = dynamic_cast<const JsonError*>(&error)) problems.push_back({file, json->position, json->reason});
  else Report(where, error.what());
}

void DataReader::ThrowProblems() const {
  if (problems.empty()) return;
  std::vector<std::string> lines;
  for (const DataProblem& problem : problems) lines.push_back(problem.ToString());
  throw DataError(Join(lines, "\n"));
}

// Catches Error and what derives from it; other exceptions pass through. Whatever the step did
// before it threw stays done.
template <class F> void DataReader::Guard(const Json& where, F&& step) {
  try {
    step();
  } catch (const Error& error) {
    Report(where, error);
  }
}

// Null means that the problem is already reported, so callers just stop.
const Type* DataReader::ChooseType(const Json& data, const Type* expected) {
  const Json* name = data.IsObject() ? data.Find("$type") : nullptr;
  // Without a "$type" the expected type itself is used, so data need the name just for a derived
  // type or where nothing is expected.
  if (name == nullptr) {
    if (expected == nullptr) Report(data, "a $type is missing");
    return expected;
  }
  const Type* type = FindFitting(name->ToText(), expected);
  if (type == nullptr) {
    Report(*name, "there is no type " + name->ToText());
  } else if (expected != nullptr && !type->Is(*expected)) {
    Report(*name, Name(*type) + " is no " + Name(*expected));
    return nullptr;
  }
  return type;
}

Any DataReader::Create(const Json& data, const Type* expected) {
  const Type* type = ChooseType(data, expected);
  if (type == nullptr) return {};
  if (!type->CanCreate()) {
    Report(data, Name(*type) + " can't be created by name");
    return {};
  }
  Any created = type->Create();
  // Filling comes after creation, so members that the data leave out keep the values the new
  // object started with.
  FillMembers(*type, AddressAs(created, *type), data);
  return created;
}

void DataReader::FillObject(Object& object, const Json& data) {
  const Type* type = TypeOf(object);
  if (type == nullptr) throw TypeError(std::string("not in the type table: ") + typeid(object).name());
  // FillMembers needs the address as the object's actual class, which may differ from that of its
  // Object base.
  FillMembers(*type, type->operations.fromObject(&object), data);
}

void DataReader::FillMembers(const Type& type, void* self, const Json& data) {
  // A type's own `read` goes before all other forms and gets the data as they are, list or object.
  if (type.operations.read != nullptr) {
    Guard(data, [&] { type.operations.read(self, data); });
  } else if (data.IsList()) {
    FillInOrder(type, self, data);
  } else if (data.IsObject() || data.IsNull()) {
    // Null passes here without a report, like an object.
    for (const auto& [name, member] : data.Members()) {
      // "$type" was used to choose the type and is no field.
      if (name != "$type") FillMember(type, self, name, member);
    }
  } else {
    Report(data, "the fields of a " + Name(type) + " are missing");
  }
  // Runs even when some members were reported as problems.
  if (DataWatch::onFilled) DataWatch::onFilled(*this, type, data);
}

void DataReader::FillInOrder(const Type& type, void* self, const Json& data) {
  const std::vector<const Field*> fields = NumbersInOrder(type);
  // The count must match exactly: a type with three number fields takes [1, 2, 3], but [1, 2] is
  // reported and sets nothing.
  if (fields.empty() || fields.size() != data.Size()) {
    Report(data, Name(type) + " can't be a list of " + std::to_string(data.Size()));
    return;
  }
  for (size_t i = 0; i < fields.size(); ++i) ReadValue(*fields[i]->type, fields[i]->In(self), data[i]);
}

void DataReader::FillMember(const Type& type, void* self, const std::string& name, const Json& data) {
  const Type::FoundField found = type.FindField(name);
  if (!found || found.field->isStatic || found.field->isReadOnly) {
    const std::string text = found ? "." + name + " can't be set" : " has no field " + name;
    // Points at the member's name and not at its value, because the name is what's wrong.
    problems.push_back({file, data.KeyPosition(), Name(type) + text});
    return;
  }
  const Field& field = *found.field;
  // The field may come from a base, whose part can start at another address than `self`.
  void* owner = type.Cast(self, *found.owner);
  // A property has no memory to write into, so its value is converted first and given to the
  // setter.
  if (field.IsProperty()) Guard(data, [&] { field.Set(owner, Convert(*field.type, data)); });
  else ReadValue(*field.type, field.In(owner), data);
}

// The order matters: records and containers are filled in place before `set` is considered, so
// nested members that the data omit keep their values.
void DataReader::ReadValue(const ValueType& type, void* value, const Json& data) {
  Guard(data, [&] {
    if (type.read != nullptr) type.read(value, data, *this);
    else if (type.kind == Kind::Record && type.Class() != nullptr) FillMembers(*type.Class(), value, data);
    else if (type.container != nullptr) FillContainer(type, value, data);
    else if (type.set != nullptr) type.set(value, Convert(type, data));
    else Report(data, std::string(type.name) + " can't be given by data");
  });
}

void DataReader::FillContainer(const ValueType& type, void* container, const Json& data) {
  const ValueType::Container& way = *type.container;
  if (type.kind == Kind::Optional) {
    // A count of 0 empties the optional, 1 creates the value that is then read.
    way.assign(container, data.IsNull() ? 0 : 1, [&](void*, void* value) { ReadValue(*way.element, value, data); });
    return;
  }
  if (type.kind == Kind::List) {
    // Keeps pace with `assign`, which asks for the elements one after another.
    size_t next = 0;
    way.assign(container, data.Items().size(), [&](void*, void* value) { ReadValue(*way.element, value, data[next++]); });
    return;
  }
  auto member = data.Members().begin();
  way.assign(container, data.Members().size(), [&](void* key, void* value) {
    // The key has a Guard of its own, so a bad key neither skips the element nor stops the entries
    // after it.
    Guard(member->second, [&] { way.key->set(key, ConvertKey(*way.key, member->first)); });
    ReadValue(*way.element, value, member->second);
    // Must be reached for every entry, or the following ones would read the wrong member.
    ++member;
  });
}

// Throws for what it can't convert, so the callers that fill fields run it inside Guard.
Any DataReader::Convert(const ValueType& type, const Json& data) {
  switch (type.kind) {
    case Kind::Bool: return data.ToBool();
    case Kind::Int:
    case Kind::Long:
    case Kind::Float:
    case Kind::Double: return ConvertNumber(type, data);
    // A name is passed on as text and a number as a number; the enum's `set` finds the enumerator.
    case Kind::Enum: return data.IsText() ? Any(data.ToText()) : Any(data.ToLong());
    case Kind::Text: return data.ToText();
    case Kind::Fp: return ToFp(data);
    case Kind::Fp2: return ToFp2(data);
    case Kind::Json: return data;
    case Kind::Any: return ConvertAny(data);
    case Kind::Type: return data.IsNull() ? Any() : Any(&GetType(data.ToText()));
    case Kind::Record: return Create(data, type.Class());
    case Kind::Pointer:
    case Kind::Shared:
    case Kind::Owned: return ConvertObject(type, data);
    case Kind::List:
    case Kind::Map:
    case Kind::Optional: return ConvertContainer(type, data);
    case Kind::Bytes:
    case Kind::Function:
    case Kind::Task:
    case Kind::Event:
    case Kind::Unsupported: break;
  }
  throw ConversionError(std::string(type.name) + " can't be given by data");
}

Any DataReader::ConvertNumber(const ValueType& type, const Json& data) {
  if (type.kind == Kind::Float) return data.ToFloat();
  if (type.kind == Kind::Double) return data.ToDouble();
  // Stops 2.5 from being cut to 2 for an integer. Data that aren't a number pass on to ToLong or
  // ToULong.
  if (data.IsNumber() && !data.IsInteger()) data.Fail("this must be a whole number");
  return type.isUnsigned ? Any(data.ToULong()) : Any(data.ToLong());
}

Any DataReader::ConvertObject(const ValueType& type, const Json& data) {
  if (data.IsNull()) return {};
  if (type.Class() == nullptr) throw ConversionError(std::string(type.name) + " stands in no type table");
  if (!data.IsText()) {
    // A plain pointer doesn't hold its object, so one created here would have no holder. Shared
    // and Owned pointers may have theirs written in place.
    if (type.kind == Kind::Pointer) data.Fail("the name of an object is missing");
    return Create(data, type.Class());
  }
  const std::string name = data.ToText();
  // "@door" asks findObject for "door"; "door" asks findAsset for the whole name.
  const bool isObject = name.starts_with('@');
  const auto& find = isObject ? findObject : findAsset;
  // A search function that isn't set gives none, and so fails like a name that isn't found.
  Any found = find ? find(isObject ? name.substr(1) : name, *type.Class()) : Any();
  if (found.IsNone()) data.Fail("there is no " + Name(*type.Class()) + " " + name);
  return found;
}

Any DataReader::ConvertContainer(const ValueType& type, const Json& data) {
  const ValueType& element = *type.container->element;
  // An optional has no wrapping of its own in an Any: it's either none or the element.
  if (type.kind == Kind::Optional) return data.IsNull() ? Any() : Convert(element, data);
  AnyList list;
  if (type.kind == Kind::List) {
    for (const Json& item : data.Items()) list.push_back(Convert(element, item));
  } else {
    for (const auto& [key, item] : data.Members()) {
      // An entry of a map becomes a list of two, key first.
      list.push_back(AnyList{ConvertKey(*type.container->key, key), Convert(element, item)});
    }
  }
  return list;
}

// Json keys are texts, so numbers must be parsed: "12" becomes 12. Enum keys may be numbers or
// names, which is why a failed parse isn't yet an error for them.
Any DataReader::ConvertKey(const ValueType& type, const std::string& key) {
  if (type.kind == Kind::Text) return key;
  const std::optional<int64_t> number = ParseLong(key);
  if (number) return *number;
  if (type.kind == Kind::Enum) return key;
  throw ConversionError(key + " is no " + std::string(type.name));
}

Any DataReader::ConvertAny(const Json& data) {
  switch (data.GetKind()) {
    case Json::Kind::Null: return {};
    case Json::Kind::Bool: return data.ToBool();
    // With no type to follow, the number decides: 2 is read as int64_t and 2.5 as double.
    case Json::Kind::Number: return ConvertNumber(data.IsInteger() ? valueType<int64_t> : valueType<double>, data);
    case Json::Kind::Text: return data.ToText();
    case Json::Kind::List: {
      AnyList list;
      for (const Json& item : data.Items()) list.push_back(ConvertAny(item));
      return list;
    }
    // An object that names no type stays Json, so nothing in it is lost.
    case Json::Kind::Object: return data.Has("$type") ? Create(data) : Any(data);
  }
  return {};
}

void detail::ReadPair(DataReader& reader, const Json& data, std::pair<const ValueType*, void*> first,
                      std::pair<const ValueType*, void*> second) {
  // Checked before indexing. It throws, and the Guard around the reading step turns that into a
  // report.
  if (!data.IsList() || data.Size() != 2) throw DataError("a pair needs two values");
  // ReadValue guards itself, so a bad first half doesn't keep the second from being read.
  reader.ReadValue(*first.first, first.second, data[0]);
  reader.ReadValue(*second.first, second.second, data[1]);
}

}  // namespace zarn
