#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/type.h"
#include "engine/script/native_object.h"

namespace zarn {

// An object, record or message that a script holds. It keeps its target's storage, until the target's life
// ends: what hangs on a destroyed object, such as listeners, must not live on with it.
class Wrapper final : public NativeObject {
 public:
  Wrapper(ScriptContext& context, Any target, const void* key)
      : NativeObject(context), target(std::move(target)), key(key) {}
  ~Wrapper() override;

  Any ToAny() const override;  // records are copied
  Wrapper* AsWrapper() override { return this; }
  void* AddressAs(const Type& type);
  const Any& Target() const { return target; }
  bool IsEnded() const { return target.GetKind() == Any::Kind::Object && target.ToObject() == nullptr; }
  bool Holds(const Type& message) const {
    return target.GetKind() == Any::Kind::Record && target.ToRecord().type == &message;
  }
  void LetGo() { target = Any(Ptr<Object>()); }

 private:
  Any target;
  const void* const key;
  const Type* addressType = nullptr;  // what `address` was last asked for
  void* address = nullptr;
};

// How scripts see native types: `CS.Moxa.Battle.Hero`, made when a script first names one or meets an object
// of it.
//
//   fields and properties    hero.level = 5
//   records, lists, maps     are copies: const place = hero.place; place.x = 5; hero.place = place
//   those of messages        are the message's own: team.Members.push(hero); those of table rows can't be changed
//   methods                  hero.Heal(5); overloads by the number and kinds of arguments
//   out arguments            const [found, value] = hero.TryGet('key'); a record is filled: hero.FindPlace(place)
//   events                   hero.onHit.add(listener); hero.onHit.remove(listener)
//   indexers                 hero.get_Item(0); hero.set_Item(0, 5); for (const item of hero) where it has a Count
//   static members, enumerators, nested types    CS.Moxa.Battle.Hero.Count, CS.Moxa.Battle.Mode.Run
class ExposedTypes {
 public:
  explicit ExposedTypes(ScriptContext& context) : context(context) {}

  void Start();  // puts `CS` into the global object
  void Clear();

  JSObjectRef ObjectOf(const Type& type) { return Expose(type).object; }
  // An object keeps its script object as long as scripts hold it; null when its life has ended.
  JSValueRef Wrap(const Any& value);
  // Lets go of some of those that have ended: a part of the table at each call.
  void ForgetEnded();

 private:
  friend class Wrapper;

  struct Exposed {
    JSObjectRef object = nullptr;
    JSObjectRef prototype = nullptr;
    JSClassRef wrapperClass = nullptr;  // gives the objects their name
  };
  struct Known {
    Wrapper* wrapper = nullptr;
    JSWeakRef handle = nullptr;
  };

  const Exposed& Expose(const Type& type);
  void ExposeEnumerators(const Type& type, JSObjectRef object);
  void ExposeMembers(const Type& type, const Exposed& exposed);
  void ExposeFields(const std::vector<const Type*>& sources, const Exposed& exposed);
  void ExposeElements(const Type& message, const Exposed& exposed);
  void ExposeCopies(const Type& view, const Exposed& exposed);
  void ExposeMethods(const Type& type, const std::vector<const Type*>& sources, const Exposed& exposed);
  void ExposeNestedTypes(const Type& type, JSObjectRef object);
  JSObjectRef MakeWrapper(const Any& target, const Type& type, const void* key);

  ScriptContext& context;
  std::unordered_map<const Type*, Exposed> exposed;
  std::unordered_map<const void*, Known> known;
  size_t nextBucket = 0;
};

}  // namespace zarn
