/*
 * Lets scripts use native types through a global object `CS`. Namespaces resolve names step by
 * step; the first use of a type runs Expose, which builds a constructor object, a prototype and a
 * wrapper class, linked to those of its first base. The prototypes carry functions that turn
 * script arguments into Any values, find the native address through the Wrapper behind `this`, and
 * turn the result back. Wrap goes the other way and uses the table `known`, keyed by address, to
 * hand out the same script object while it lives. Wrappers take themselves out of that table when
 * they die, and ForgetEnded drops targets whose life is over.
 */
#include "engine/script/exposed_types.h"

#include <algorithm>
#include <set>
#include <utility>

#include "engine/core/message_links.h"
#include "engine/script/native_lambda.h"
#include "engine/script/script_context.h"

namespace zarn {
namespace {

// The root namespace has the empty name, so there the result is the bare name: "" and "Moxa" give
// "Moxa", "Moxa" and "Battle" give "Moxa.Battle".
std::string Join(std::string_view outer, std::string_view name) {
  return outer.empty() ? std::string(name) : std::string(outer) + "." + std::string(name);
}

// Those whose full name begins so; they stand side by side.
std::span<const Type* const> TypesBelow(const std::string& outer) {
  // Both searches are binary and need AllTypes() sorted by full name. The dot belongs to the
  // prefix: without it "Moxa.Battle" would also take in "Moxa.Battlefield". The type called
  // exactly `outer` is not part of the result.
  const std::span<const Type* const> all = AllTypes();
  const auto first = std::partition_point(all.begin(), all.end(), [&](const Type* t) { return t->fullName < outer + "."; });
  const auto last =
      std::partition_point(first, all.end(), [&](const Type* t) { return t->fullName.starts_with(outer + "."); });
  return {first, last};
}

// Null for a null object as well as for one that has no native object, or another kind than a
// wrapper, behind it. Callers that can't go on without one use NeedWrapper.
Wrapper* WrapperOf(JSObjectRef object) {
  NativeObject* behind = object != nullptr ? BehindObject(object) : nullptr;
  return behind != nullptr ? behind->AsWrapper() : nullptr;
}

Wrapper& NeedWrapper(JSObjectRef object, std::string_view member) {
  Wrapper* wrapper = WrapperOf(object);
  if (wrapper == nullptr) throw TypeError(std::string(member) + " needs an object");
  return *wrapper;
}

// Records are values: nobody sees what another one does to his.
Any CopyOfRecord(const Any& value) {
  const AnyRecord& record = value.ToRecord();
  // Messages, and records without a copy operation, come back as they are and go on sharing their
  // storage.
  if (record.type->kind != Type::Kind::Record || record.type->operations.copy == nullptr) return value;
  const Type::Operations& operations = record.type->operations;
  // The copy is made by the type's own operation, so the shared pointer must end it with the same
  // type's destroy and not with a plain delete.
  return AnyRecord{std::shared_ptr<void>(operations.copy(record.value.get()), operations.destroy), record.type};
}

// ---- Namespaces

// Stands behind the object of a namespace and adds to it what is first asked for.
class Namespace final : public NativeObject {
 public:
  Namespace(ScriptContext& context, std::string name, JSObjectRef names)
      : NativeObject(context), name(std::move(name)), names(names) {}

  // Null when there is nothing of that name.
  JSValueRef Find(const std::string& wanted) const {
    // For CS.Moxa.Battle.Hero this runs once per step: "Moxa" and "Moxa.Battle" are no types but
    // have types below them, so each becomes a namespace; "Moxa.Battle.Hero" is a type and gives
    // its object.
    const std::string fullName = Join(name, wanted);
    const Type* type = FindType(fullName);
    JSValueRef found = nullptr;
    // A type wins over a namespace of the same name; what lies below the type is then reached
    // through ExposeNestedTypes. The comparison accepts nothing but the exact full name.
    if (type != nullptr && type->fullName == fullName) found = context.types.ObjectOf(*type);
    else if (!TypesBelow(fullName).empty()) found = Make(context, fullName);
    // Becomes an own property of the script object, so the next lookup ends there and doesn't come
    // to this native code again. Names that aren't found are not remembered.
    if (found != nullptr) js::Set(context.Js(), names, wanted, found);
    return found;
  }

  // Gives a plain object whose prototype is the native one. The engine looks at own properties
  // first, so getProperty runs just for names that `names` doesn't have yet.
  static JSObjectRef Make(ScriptContext& context, const std::string& name) {
    static const JSClassRef namespaceClass = [] {
      JSClassDefinition definition = NativeClass("Namespace");
      definition.getProperty = [](JSContextRef, JSObjectRef object, JSStringRef property, JSValueRef* error) {
        auto* self = static_cast<Namespace*>(BehindObject(object));
        // The engine owns `property`, but Text releases what it holds, hence the retain. A null
        // result tells the engine that the property isn't here.
        return self->context.Guard(error, [&] { return self->Find(js::Text(JSStringRetain(property)).ToString()); });
      };
      return JSClassCreate(&definition);
    }();
    JSContextRef js = context.Js();
    const JSObjectRef names = JSObjectMake(js, nullptr, nullptr);
    // The Namespace keeps this pointer on the heap, where the collector doesn't look for
    // references.
    JSValueProtect(js, names);
    JSObjectSetPrototype(js, names, MakeObject(namespaceClass, std::make_unique<Namespace>(context, name, names)));
    return names;
  }

 private:
  const std::string name;
  const JSObjectRef names;
};

// ---- Types

class TypeObject final : public NativeObject {
 public:
  TypeObject(ScriptContext& context, const Type& type) : NativeObject(context), type(type) {}
  // A type that a script passes as an argument reaches native code as a pointer to its Type.
  Any ToAny() const override { return &type; }

  static JSObjectRef Make(ScriptContext& context, const Type& type) {
    static const JSClassRef typeClass = [] {
      JSClassDefinition definition = NativeClass("Type");
      // These two callbacks make `new Hero(...)` and `hero instanceof Hero` work on the type's
      // object.
      definition.callAsConstructor = Construct;
      definition.hasInstance = HasInstance;
      return JSClassCreate(&definition);
    }();
    return MakeObject(typeClass, std::make_unique<TypeObject>(context, type));
  }

 private:
  static JSObjectRef Construct(JSContextRef, JSObjectRef object, size_t count, const JSValueRef arguments[],
                               JSValueRef* error) {
    auto* self = static_cast<TypeObject*>(BehindObject(object));
    ScriptContext& context = self->context;
    return context.Guard(error, [&] {
      const Any created = self->type.Construct(context.ToAnys({arguments, count}));
      // The engine wants an object from a constructor. The cast converts nothing; it just changes
      // the pointer's type.
      return const_cast<JSObjectRef>(context.ToScript(created));
    });
  }

  static bool HasInstance(JSContextRef js, JSObjectRef object, JSValueRef value, JSValueRef*) {
    auto* self = static_cast<TypeObject*>(BehindObject(object));
    // Numbers, texts and script objects without a wrapper are instances of no native type; they
    // give false and no error.
    Wrapper* wrapper = JSValueIsObject(js, value) ? WrapperOf(const_cast<JSObjectRef>(value)) : nullptr;
    // This is the free AddressAs, which answers null when the target isn't of the type. The
    // wrapper's own would throw, and `instanceof` has to answer false.
    return wrapper != nullptr && AddressAs(wrapper->Target(), self->type) != nullptr;
  }

  const Type& type;
};

// ---- Members

bool HasSameParameters(const Method& a, const Method& b) {
  // Types are compared by address, and lists of different length are never equal. Result types
  // don't count.
  return std::ranges::equal(a.parameters, b.parameters, [](auto& x, auto& y) { return x.type == y.type; });
}

// All methods of one name that an object has; an override hides what it replaces.
void CollectOverloads(const Type& type, std::string_view name, bool isStatic, std::vector<FoundMethod>& overloads) {
  // The type's own methods must come before those of its bases, since the first one found hides
  // later ones with the same parameters. If a type has Heal(int) and its base has Heal(int) and
  // Heal(int, int), the list gets the type's Heal(int) and the base's Heal(int, int). A base
  // reached by two paths adds its methods once for the same reason.
  for (const Method& method : type.methods) {
    if (method.name != name || method.isStatic != isStatic || !method.IsSupported()) continue;
    const bool isHidden =
        std::ranges::any_of(overloads, [&](auto& known) { return HasSameParameters(*known.method, method); });
    // The declaring type is kept beside the method, because the call needs the object's address as
    // that type and not as the derived one.
    if (!isHidden) overloads.push_back({&type, &method});
  }
  for (const Base& base : type.bases) {
    // The slot of a base can be empty; such a base adds nothing.
    if (*base.slot != nullptr) CollectOverloads(**base.slot, name, isStatic, overloads);
  }
}

class MethodFunction final : public NativeFunction {
 public:
  MethodFunction(ScriptContext& context, const Type& type, std::string_view name, bool isStatic)
      : NativeFunction(context), type(type), name(name) {
    CollectOverloads(type, name, isStatic, overloads);
    // Extensions are called on an object, so a static function has none.
    if (isStatic) return;
    for (const FoundMethod& extension : ExtensionsOf(type)) {
      if (extension.method->name == name) extensions.push_back(extension);
    }
  }

  JSValueRef Call(const ScriptCall& call) override {
    // Taking `spare` out leaves an empty list behind. If the native method calls a script that
    // calls this same function again, the inner call therefore gets a list of its own and doesn't
    // overwrite these arguments.
    AnyList arguments = context.ToAnys(call.arguments, std::exchange(spare, {}));
    while (!arguments.empty() && arguments.back().IsNone() && IsLeftOut(call, arguments.size())) arguments.pop_back();
    const JSValueRef result = Run(call, arguments);
    // Cleared before it is stored, so that nothing the arguments refer to is kept alive until the
    // next call; just the memory stays. If Run throws, `spare` stays empty and the next call
    // starts with a new list.
    arguments.clear();
    spare = std::move(arguments);
    return result;
  }

 private:
  JSValueRef Run(const ScriptCall& call, AnyList& arguments) const {
    // With a single candidate there is nothing to choose, which saves ChooseMethod on the
    // commonest path. Otherwise the type's own methods are tried before the extensions.
    const bool isOnly = overloads.size() == 1 && extensions.empty();
    if (const FoundMethod found = isOnly ? overloads[0] : ChooseMethod(overloads, arguments); found.method != nullptr) {
      ShareRecords(*found.method, call.arguments, arguments);
      // Throws when `this` is no wrapper, has ended or is of another type. Static methods need no
      // `this`.
      return Run(found, found.method->isStatic ? nullptr : NeedWrapper(call.self, name).AddressAs(*found.owner), arguments);
    }
    if (!extensions.empty()) {
      // An extension takes the object as its first parameter, so from here on the arguments stand
      // one place further back than in the script's call.
      arguments.insert(arguments.begin(), NeedWrapper(call.self, name).ToAny());
      if (const FoundMethod found = ChooseMethod(extensions, arguments); found.method != nullptr) {
        // The script's argument 0 is now arguments[1] and belongs to parameter 1: subspan(1) and
        // the 1 at the end make up for the object in front.
        ShareRecords(*found.method, call.arguments, std::span(arguments).subspan(1), 1);
        return Run(found, nullptr, arguments);
      }
      // Takes the object out again, so that the error speaks of the arguments the script wrote.
      arguments.erase(arguments.begin());
    }
    ThrowNoMethod(type, name, arguments);
  }

  // What a method takes by reference it may fill, so it gets the script's own record and no copy.
  static void ShareRecords(const Method& method, std::span<const JSValueRef> given, std::span<Any> arguments,
                           size_t first = 0) {
    // `given` can be longer than `arguments`, since left-out ones were dropped at the end; it must
    // not be shorter. `first` is the parameter that arguments[0] belongs to.
    for (size_t i = 0; i < arguments.size() && first + i < method.parameters.size(); ++i) {
      if (arguments[i].GetKind() != Any::Kind::Record || method.parameters[first + i].type->kind != ValueType::Kind::Pointer)
        continue;
      // Target() shares the storage, where ToAny() has already made a copy. A record that doesn't
      // come from a wrapper stays as it was converted.
      if (const Wrapper* wrapper = WrapperOf(const_cast<JSObjectRef>(given[i]))) arguments[i] = wrapper->Target();
    }
  }

  // Whether the last of so many arguments is `undefined` and stands for a default.
  bool IsLeftOut(const ScriptCall& call, size_t count) const {
    // `count` includes the argument in question. For f(5, undefined) it is 2: the argument goes if
    // some overload can be called with 1, and stays an explicit value otherwise. An explicit null
    // is no `undefined` and stays. Extensions aren't asked.
    return JSValueIsUndefined(context.Js(), call.arguments[count - 1]) &&
           std::ranges::any_of(overloads, [&](const FoundMethod& overload) { return overload.method->Takes(count - 1); });
  }

  JSValueRef Run(const FoundMethod& found, void* self, std::span<const Any> arguments) const {
    const Method& method = *found.method;
    const Any result = method.Call(self, arguments);
    const bool hasOuts = std::ranges::any_of(method.parameters, [](auto& parameter) { return parameter.isOut; });
    // With out parameters the method's result is a list: the return value first, if there is one,
    // then the outs in the order of the parameters.
    if (hasOuts) return ResultsToScript(method, result.ToList());
    return method.result == nullptr ? context.Undefined() : context.ToScript(result, method.result);
  }

  // For a method that returns true and fills one out with 7, results[0] is true and results[1] is
  // 7, and the script gets [true, 7]. Without a return value the array starts with the first out,
  // and even a single out comes in an array.
  JSValueRef ResultsToScript(const Method& method, const AnyList& results) const {
    const JSObjectRef array = context.MakeArray();
    unsigned next = 0;
    const auto add = [&](const ValueType* valueType) {
      // `next` counts in both lists at once, so a value must be added for each entry of `results`,
      // in order; each is converted by its declared type.
      JSObjectSetPropertyAtIndex(context.Js(), array, next, context.ToScript(results[next], valueType), nullptr);
      ++next;
    };
    if (method.result != nullptr) add(method.result);
    for (const Parameter& parameter : method.parameters) {
      if (parameter.isOut) add(parameter.type);
    }
    return array;
  }

  const Type& type;
  // A view: the text must outlive this function, as the names in the type tables do.
  const std::string_view name;
  std::vector<FoundMethod> overloads, extensions;
  AnyList spare;  // memory for the arguments of the next call
};

// What scripts see in the place of an event: `add` and `remove`.
class EventObject final : public NativeObject {
 public:
  EventObject(ScriptContext& context, Any owner, Type::FoundField field)
      : NativeObject(context), owner(std::move(owner)), field(field) {}

  static JSObjectRef Make(ScriptContext& context, const Any& owner, Type::FoundField field) {
    static const JSClassRef eventClass = [] {
      // Static because the class definition points to it. The row of nulls ends the list.
      static const JSStaticFunction functions[] = {
          {"add", Change<&ValueType::Listeners::add>, kJSPropertyAttributeNone},
          {"remove", Change<&ValueType::Listeners::remove>, kJSPropertyAttributeNone},
          {nullptr, nullptr, 0}};
      JSClassDefinition definition = NativeClass("Event");
      definition.staticFunctions = functions;
      return JSClassCreate(&definition);
    }();
    return MakeObject(eventClass, std::make_unique<EventObject>(context, owner, field));
  }

 private:
  template <auto change> static JSValueRef Change(JSContextRef js, JSObjectRef, JSObjectRef object, size_t count,
                                                  const JSValueRef arguments[], JSValueRef* error) {
    // Scripts can take `add` off its event and call it with any `this`, so what stands behind the
    // object has to be checked and not assumed.
    auto* self = dynamic_cast<EventObject*>(BehindObject(object));
    if (self == nullptr) {
      // Without an EventObject there is no context whose Guard could turn an exception into a
      // script error, so the error is made by hand.
      const JSValueRef message = JSValueMakeString(js, js::Text("add and remove need an event"));
      *error = JSObjectMakeError(js, 1, &message, nullptr);
      return nullptr;
    }
    return self->context.Guard(error, [&] {
      // A call without arguments gives an empty function and so ends in the same error as an empty
      // listener.
      const AnyFunction listener = count > 0 ? self->context.ToAny(arguments[0]).ToFunction() : AnyFunction();
      if (!listener) throw ArgumentError("an event takes a function");
      (self->field.field->type->listeners->*change)(self->Address(), listener);
      return self->context.Undefined();
    });
  }

  // Worked out anew at each add and remove, because a script can hold the event object longer than
  // its owner lives; then this throws instead of using an old address.
  void* Address() const {
    if (field.field->isStatic) return field.field->address;
    void* self = AddressAs(owner, *field.owner);
    if (self == nullptr) ThrowNullReference();
    return field.field->In(self);
  }

  const Any owner;
  const Type::FoundField field;
};

// Reads or writes a field: takes the object, the number of the field and the new value, if there is one.
class FieldAccess final : public NativeFunction {
 public:
  FieldAccess(ScriptContext& context, std::vector<Type::FoundField> fields)
      : NativeFunction(context), fields(std::move(fields)) {}

  JSValueRef Call(const ScriptCall& call) override {
    JSContextRef js = context.Js();
    // The number is the field's place in `fields`, which ExposeFields gave out; at() throws for
    // one outside the list.
    const Type::FoundField& found = fields.at(static_cast<size_t>(JSValueToNumber(js, call.arguments[1], nullptr)));
    const Field& field = *found.field;
    Wrapper* wrapper = field.isStatic ? nullptr : &NeedWrapper(JSValueToObject(js, call.arguments[0], nullptr), field.name);
    void* self = field.isStatic ? nullptr : wrapper->AddressAs(*found.owner);
    // The count decides, not the value: two arguments read, three write, even if the third is
    // `undefined`.
    if (call.arguments.size() > 2) {
      field.Set(self, context.ToAny(call.arguments[2]));
      return context.Undefined();
    }
    if (field.type->kind == ValueType::Kind::Event) {
      // Each such read makes a new event object, with the owner's target or, for a static event,
      // an empty owner.
      return EventObject::Make(context, wrapper != nullptr ? wrapper->Target() : Any(), found);
    }
    return context.ToScript(wrapper != nullptr ? PartOf(wrapper->Target(), field.Get(self)) : field.Get(self), field.type);
  }

 private:
  const std::vector<Type::FoundField> fields;
};

// A type with those of its bases that its prototype doesn't inherit from: all but the first.
std::vector<const Type*> SourcesOfMembers(const Type& type) {
  // The first base is left out because the prototype chain already leads there. For C with bases A
  // and B, where B has bases D and E, the result is C, B, E, D.
  std::vector<const Type*> sources{&type};
  for (size_t i = 1; i < type.bases.size(); ++i) {
    if (*type.bases[i].slot == nullptr) continue;
    // The first bases of a further base need this walk: that base's prototype isn't in the chain
    // of `type`, so nothing else would bring in their members.
    for (const Type* next = *type.bases[i].slot; next != nullptr;) {
      const std::vector<const Type*> further = SourcesOfMembers(*next);
      sources.insert(sources.end(), further.begin(), further.end());
      next = next->bases.empty() ? nullptr : *next->bases[0].slot;
    }
  }
  return sources;
}

// Changes just the name of the property; MethodFunction goes on searching the tables for "[]" and
// "[]=".
std::string ScriptName(std::string_view method) {
  return method == "[]" ? "get_Item" : method == "[]=" ? "set_Item" : std::string(method);
}

}  // namespace

// ---- Wrappers

Wrapper::~Wrapper() {
  // Wrappers can be destroyed after the context has ended, and then its table must not be touched.
  if (!context.IsAlive()) return;
  auto& known = context.types.known;
  const auto found = known.find(key);
  // MakeWrapper may have given the entry to a newer wrapper for the same address; that one must
  // stay. Since each wrapper removes its own entry here, the pointers in `known` stay valid.
  if (found == known.end() || found->second.wrapper != this) return;
  JSWeakRelease(context.Group(), found->second.handle);
  known.erase(found);
}

Any Wrapper::ToAny() const { return target.GetKind() == Any::Kind::Record ? CopyOfRecord(target) : target; }

void* Wrapper::AddressAs(const Type& type) {
  // Checked before the cached address is used, which would still point to where the object was.
  if (IsEnded()) throw NullReferenceError("The object has been destroyed.");
  // Remembers one type, enough for a run of accesses through the same one. A null address is
  // remembered too and throws again below.
  if (addressType != &type) {
    address = zarn::AddressAs(target, type);
    addressType = &type;
  }
  if (address == nullptr) throw TypeError(target.Describe() + " is no " + std::string(type.fullName));
  return address;
}

JSObjectRef ExposedTypes::MakeWrapper(const Any& target, const Type& type, const void* key) {
  // The first object of a type that a script meets thus builds the type's prototype.
  const Exposed& seen = Expose(type);
  auto wrapper = std::make_unique<Wrapper>(context, target, key);
  Wrapper* const made = wrapper.get();
  const JSObjectRef object = MakeObject(seen.wrapperClass, std::move(wrapper));
  JSObjectSetPrototype(context.Js(), object, seen.prototype);
  // Values have no key and are never found again: each wrapping makes a new script object. With a
  // key, an older handle is released before it is overwritten. The new handle is weak, so the
  // table doesn't keep the script object alive.
  if (key != nullptr) {
    Known& entry = known[key];
    if (entry.handle != nullptr) JSWeakRelease(context.Group(), entry.handle);
    entry = {made, JSWeakCreate(context.Group(), object)};
  }
  return object;
}

JSValueRef ExposedTypes::Wrap(const Any& value) {
  switch (value.GetKind()) {
    case Any::Kind::Fp: return MakeWrapper(value, TypeOf<Fp>(), nullptr);
    case Any::Kind::Fp2: return MakeWrapper(value, TypeOf<Fp2>(), nullptr);
    case Any::Kind::Record: {
      const AnyRecord& record = value.ToRecord();
      if (record.type == nullptr) throw TypeError("a value whose type stands in no table");
      if (record.type->kind == Type::Kind::Record) {
        // Copied on the way to the script, so that a change to `hero.place` in the script doesn't
        // reach the native record until it is assigned back.
        return MakeWrapper(CopyOfRecord(value), *record.type, nullptr);
      }
      const auto found = known.find(record.value.get());
      // Its place may have been that of an object which has ended, and which scripts still hold.
      const bool isKnown = found != known.end() && found->second.wrapper->Holds(*record.type);
      // The entry can outlast its script object, which may be garbage whose wrapper isn't
      // destroyed yet. Then Living gives null and a new wrapper takes over the entry.
      const JSObjectRef present = isKnown ? js::Living(context.Js(), found->second.handle) : nullptr;
      return present != nullptr ? present : MakeWrapper(value, *record.type, record.value.get());
    }
    default: break;
  }
  Object* const object = value.ToObject();
  if (object == nullptr) return JSValueMakeNull(context.Js());
  // A new object can stand at the address of one that has ended, so an entry whose wrapper has
  // ended doesn't count as a match.
  if (const auto found = known.find(object); found != known.end() && !found->second.wrapper->IsEnded()) {
    if (const JSObjectRef present = js::Living(context.Js(), found->second.handle)) return present;
  }
  const Type* type = TypeOf(*object);
  if (type == nullptr) throw TypeError("an object whose type stands in no table");
  // If the object is held, the wrapper takes a Ref of its own; otherwise it keeps the kind of
  // reference that `value` came with.
  return MakeWrapper(object->IsHeld() ? Any(Ref<Object>(object)) : value, *type, object);
}

void ExposedTypes::ForgetEnded() {
  constexpr size_t bucketsAtOnce = 512;
  std::vector<Any> ended;  // let go after the walk: that may run code which changes the table
  // Each call goes on where the last one stopped: with 1280 buckets, three calls see the whole
  // table. A smaller table is walked once per call, and an empty bucket list skips the loop and so
  // the division by zero.
  for (size_t i = 0; i < std::min(bucketsAtOnce, known.bucket_count()); ++i) {
    nextBucket = (nextBucket + 1) % known.bucket_count();
    for (auto entry = known.begin(nextBucket); entry != known.end(nextBucket); ++entry) {
      Wrapper& wrapper = *entry->second.wrapper;
      if (!wrapper.IsEnded()) continue;
      // The copy must come before LetGo, so that the last reference falls with `ended` and not
      // inside the loop. The entry itself stays until the wrapper dies or Wrap replaces it.
      ended.push_back(wrapper.Target());
      wrapper.LetGo();
    }
  }
}

// ---- Types

void ExposedTypes::Start() {
  js::Set(context.Js(), JSContextGetGlobalObject(context.Js()), "CS", Namespace::Make(context, ""));
}

void ExposedTypes::Clear() {
  // Handles go first, as the table is the one place that knows them. Wrappers destroyed later find
  // no entry and do nothing.
  for (const auto& [key, entry] : known) JSWeakRelease(context.Group(), entry.handle);
  known.clear();
  for (const auto& [type, seen] : exposed) JSClassRelease(seen.wrapperClass);
  exposed.clear();
}

const ExposedTypes::Exposed& ExposedTypes::Expose(const Type& type) {
  const auto found = exposed.find(&type);
  if (found != exposed.end()) return found->second;
  JSContextRef js = context.Js();
  const Type* base = type.bases.empty() ? nullptr : *type.bases[0].slot;
  // The base comes first, since its object and prototype are linked below. This is a copy of its
  // three handles.
  const Exposed inherited = base != nullptr ? Expose(*base) : Exposed();
  // The entry must exist before the members are exposed: a nested type may derive from this one
  // and ask for it again, and would otherwise start over without end. References into an
  // unordered_map survive the insertions made meanwhile.
  Exposed& made = exposed[&type];
  const std::string name(type.Name());
  const JSClassDefinition wrapperClass = NativeClass(name.c_str());
  // Each is protected before anything else: here they stand on the heap, where the engine doesn't see them.
  JSValueProtect(js, made.object = TypeObject::Make(context, type));
  JSValueProtect(js, made.prototype = JSObjectMake(js, nullptr, nullptr));
  made.wrapperClass = JSClassCreate(&wrapperClass);
  // Enumerations get neither members nor a link to a base; the constants on the object are all
  // that scripts need.
  if (type.kind == Type::Kind::Enum) {
    ExposeEnumerators(type, made.object);
    return made;
  }
  if (base != nullptr) {
    // Through this chain a type's object also finds the static members of its first base; the next
    // line does the same for members of instances.
    JSObjectSetPrototype(js, made.object, inherited.object);
    JSObjectSetPrototype(js, made.prototype, inherited.prototype);
  }
  js::Set(js, made.object, "prototype", made.prototype, kJSPropertyAttributeDontEnum);
  js::Set(js, made.prototype, "constructor", made.object, kJSPropertyAttributeDontEnum);
  ExposeMembers(type, made);
  ExposeNestedTypes(type, made.object);
  return made;
}

// Both ways, as scripts know it from their own enumerations: Mode.Run is 5, Mode[5] is 'Run'.
void ExposedTypes::ExposeEnumerators(const Type& type, JSObjectRef object) {
  JSContextRef js = context.Js();
  for (const Enumerator& enumerator : type.enumerators) {
    const std::string name(enumerator.name);
    js::Set(js, object, name, JSValueMakeNumber(js, static_cast<double>(enumerator.value)));
    // If two enumerators share a value, the later one in the table gives the name.
    js::Set(js, object, std::to_string(enumerator.value), context.TextToScript(name));
  }
}

void ExposedTypes::ExposeMembers(const Type& type, const Exposed& made) {
  const std::vector<const Type*> sources = SourcesOfMembers(type);
  ExposeFields(sources, made);
  if (type.kind == Type::Kind::Message) ExposeElements(type, made);
  if (messageLinks.isView && messageLinks.isView(type)) ExposeCopies(type, made);
  ExposeMethods(type, sources, made);
  // Has to come after ExposeMethods, which puts ToString there; one inherited from the base's
  // prototype is found as well.
  const JSValueRef write = js::Get(context.Js(), made.prototype, "ToString");  // numbers and places: `${hero.PositionFp}`
  const bool isValue = type.kind == Type::Kind::Record;
  if (isValue && JSValueIsObject(context.Js(), write))
    js::Set(context.Js(), made.prototype, "toString", write, kJSPropertyAttributeDontEnum);
  if (&type != TypeSlot<Fp>::type) return;
  // Lets scripts calculate and compare with such a value, as in `a < b`. The result of the
  // arithmetic is an ordinary script number.
  js::Set(context.Js(), made.prototype, "valueOf",
          MakeLambda(context,
                     [this](const ScriptCall& call) {
                       const Fp number = NeedWrapper(call.self, "valueOf").Target().ToFp();
                       return JSValueMakeNumber(context.Js(), static_cast<double>(number));
                     }),
          kJSPropertyAttributeDontEnum);
}

void ExposedTypes::ExposeFields(const std::vector<const Type*>& sources, const Exposed& made) {
  JSContextRef js = context.Js();
  // Instance fields go to the prototype and static ones to the type's object, each pass with a
  // numbering of its own. With level, static Count and place, level is 0 and place is 1 in the
  // first pass, and Count is 0 in the second.
  for (const bool isStatic : {false, true}) {
    std::vector<Type::FoundField> fields;
    const JSObjectRef names = context.MakeArray();
    for (const Type* source : sources) {
      for (const Field& field : source->fields) {
        if (field.isStatic != isStatic || !field.type->IsSupported()) continue;
        // The size before push_back is the index the field is about to get, so a name and its
        // field have the same number. FieldAccess depends on that.
        JSObjectSetPropertyAtIndex(js, names, static_cast<unsigned>(fields.size()), context.TextToScript(field.name),
                                   nullptr);
        fields.push_back({source, &field});
      }
    }
    if (fields.empty()) continue;
    const JSValueRef arguments[] = {isStatic ? made.object : made.prototype, names,
                                    MakeFunction(std::make_unique<FieldAccess>(context, std::move(fields)))};
    context.Call(context.Helper("exposeFields"), arguments);
  }
}

void ExposedTypes::ExposeElements(const Type& message, const Exposed& made) {
  JSContextRef js = context.Js();
  // Here the number is the place in message.fields, not the numbering of ExposeFields. The
  // functions outlive this call, so `message` must be a Type that stays where it is.
  const auto fieldOf = [js, &message](const ScriptCall& call) -> const Field& {
    return message.fields[static_cast<size_t>(JSValueToNumber(js, call.arguments[1], nullptr))];
  };
  const auto wrapperOf = [js](const ScriptCall& call) -> Wrapper& {
    return NeedWrapper(JSValueToObject(js, call.arguments[0], nullptr), "a list");
  };
  const JSObjectRef read = MakeLambda(context, [=, this, &message](const ScriptCall& call) {
    const Field& field = fieldOf(call);
    Wrapper& wrapper = wrapperOf(call);
    void* const self = wrapper.AddressAs(message);
    const size_t count = messageLinks.count(field, self);
    // Without an index the call asks for the length.
    if (call.arguments.size() == 2) return JSValueMakeNumber(js, static_cast<double>(count));
    const double index = JSValueToNumber(js, call.arguments[2], nullptr);
    // Written with a negation so that NaN, for which every comparison is false, gives `undefined`
    // too. With 3 elements, index 3 does as well.
    if (!(index < static_cast<double>(count))) return context.Undefined();
    return context.ToScript(PartOf(wrapper.Target(), messageLinks.at(field, self, static_cast<size_t>(index))));
  });
  const JSObjectRef put = MakeLambda(context, [=, this, &message](const ScriptCall& call) {
    // What follows the object and the field's number is passed on as it stands.
    messageLinks.put(fieldOf(call), wrapperOf(call).AddressAs(message), context.ToAnys(call.arguments.subspan(2)));
    return context.Undefined();
  });
  for (size_t i = 0; i < message.fields.size(); ++i) {
    const Field& field = message.fields[i];
    // One pair of functions serves all containers of the message; `i` tells them which field is
    // meant, so skipped fields must still be counted.
    if (field.type->container == nullptr) continue;
    const JSValueRef arguments[] = {made.prototype,
                                    context.TextToScript(field.name),
                                    JSValueMakeNumber(js, static_cast<double>(i)),
                                    JSValueMakeBoolean(js, field.type->kind == ValueType::Kind::Map),
                                    JSValueMakeBoolean(js, field.isReadOnly),
                                    read,
                                    put};
    context.Call(context.Helper("exposeElements"), arguments);
  }
}

void ExposedTypes::ExposeCopies(const Type& view, const Exposed& made) {
  for (const Field& field : view.fields) {
    // Fields that can be written are left as ExposeFields and ExposeElements made them.
    if (!field.isReadOnly) continue;
    const JSValueRef arguments[] = {made.prototype, context.TextToScript(field.name)};
    context.Call(context.Helper("exposeCopies"), arguments);
  }
}

void ExposedTypes::ExposeMethods(const Type& type, const std::vector<const Type*>& sources, const Exposed& made) {
  // A set, so that overloads share one function. The flag is part of the key: a static and an
  // instance method of the same name become two functions on two objects.
  std::set<std::pair<std::string_view, bool>> names;
  for (const Type* source : sources) {
    for (const Method& method : source->methods) names.emplace(method.name, method.isStatic);
  }
  for (const FoundMethod& extension : ExtensionsOf(type)) {
    const Type* target = extension.method->parameters[0].type->Class();
    // Extensions of types outside `sources` are reached through the prototype of the first base.
    if (std::ranges::find(sources, target) != sources.end()) names.emplace(extension.method->name, false);
  }
  for (const auto& [name, isStatic] : names) {
    js::Set(context.Js(), isStatic ? made.object : made.prototype, ScriptName(name),
            MakeFunction(std::make_unique<MethodFunction>(context, type, name, isStatic)));
  }
  // An indexer that takes anything but one integer, such as a text key, can't be walked by
  // position. Nor can one without a Count, which tells where to stop.
  const auto isList = [](const Method& method) {
    return method.name == "[]" && method.parameters.size() == 1 && method.parameters[0].type->kind == ValueType::Kind::Int;
  };
  const JSValueRef prototype = made.prototype;
  if (std::ranges::any_of(type.methods, isList) && type.FindField("Count")) {
    context.Call(context.Helper("exposeItems"), {&prototype, 1});
  }
}

void ExposedTypes::ExposeNestedTypes(const Type& type, JSObjectRef object) {
  for (const Type* nested : TypesBelow(std::string(type.fullName))) {
    // TypesBelow also gives deeper types. For "Moxa.Battle.Hero", "Moxa.Battle.Hero.Mode" is set
    // here, while a type inside Mode is left to the call for Mode. Unlike the contents of
    // namespaces, nested types are made at once.
    if (nested->Namespace() == type.fullName) js::Set(context.Js(), object, std::string(nested->Name()), ObjectOf(*nested));
  }
}

}  // namespace zarn
