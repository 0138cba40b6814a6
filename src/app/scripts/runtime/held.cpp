/*
 * Stores one actor among the parameters of another. A ParamSet holds objects, so the actor is
 * wrapped in an entry whose Held compares ids, and reads as none once the actor is reused. Kept
 * never creates a parameter set, while Keep does.
 */
#include "app/scripts/runtime/held.h"

namespace zarn {
namespace {

struct KeptActor : Object {
  Held<ActorBase> actor;
};

}  // namespace

ParamSet& ParamsOf(const Ptr<ActorBase>& actor) {
  if (!actor->ExtParams) actor->ExtParams = MakeRef<ParamSet>();
  return *actor->ExtParams;
}

bool Keep(const Ptr<ActorBase>& actor, const std::string& key, const Ptr<ActorBase>& kept) {
  const Ref<KeptActor> entry = MakeRef<KeptActor>();
  // Keeping none leaves an entry under the key, but one that reads as none.
  entry->actor = kept;
  ParamsOf(actor).SetObj(key, entry);
  return true;
}

Ptr<ActorBase> Kept(const Ptr<ActorBase>& actor, const std::string& key) {
  if (!actor || !actor->ExtParams) return {};
  const Any value = actor->ExtParams->Get(key);
  const Ptr<KeptActor> entry = value.GetKind() == Any::Kind::Object ? Cast<KeptActor>(value.ToObject()) : nullptr;
  return entry ? entry->actor.Get() : nullptr;
}

}  // namespace zarn
