#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "app/battle/buff/buff_script_mgr.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/trigger/player_trigger_node.h"
#include "app/battle/player/trigger/player_trigger_script_mgr.h"
#include "app/battle/scripts/actor_js_base.h"
#include "app/scripts/runtime/func_table.h"
#include "engine/core/json.h"
#include "engine/core/number.h"
#include "engine/core/type.h"
#include "fixed/fp_literal.h"
#include "fixed/fp_math.h"

namespace zarn {

struct BuffGrant;

// Whom a value refers to, when it is of this type; else none.
template <class T> Ptr<T> ObjectIn(const Any& value) {
  return value.GetKind() == Any::Kind::Object ? Cast<T>(value.ToObject()) : nullptr;
}
inline Ptr<PlayerObj> AsPlayer(const Ptr<ActorBase>& actor) { return actor ? actor->AsPlayer() : nullptr; }
inline Ptr<ActorBase> RootOf(const Ptr<ActorBase>& actor) { return actor ? actor->RootCaster() : nullptr; }

// The enumerator with this name or number.
template <class E> E Named(std::string_view text, E otherwise) {
  const Type& type = TypeOf<E>();
  const Enumerator* found = type.FindEnumerator(text);
  if (found == nullptr) {
    if (const std::optional<int64_t> number = ParseLong(text)) found = type.FindEnumerator(*number);
  }
  return found != nullptr ? static_cast<E>(found->value) : otherwise;
}

// The parameters of one call. Who asks for a missing one gets the default; one that can't be read is an error,
// so read all of them before you act.
class ScriptArgs {
 public:
  const Json json;  // a copy: calls may nest, and empty the cache

  explicit ScriptArgs(const Json& json) : json(json) {}
  bool Has(std::string_view key) const { return json.Has(key); }
  const Json& Get(std::string_view key) const { return json[key]; }  // null when it is missing
  int32_t GetI(std::string_view key, int32_t missing = 0) const { return json[key].ToInt(missing); }
  bool GetB(std::string_view key, bool missing = false) const { return json[key].ToBool(missing); }
  std::string GetS(std::string_view key, std::string_view missing = {}) const { return json[key].ToText(missing); }
  Fp GetFp(std::string_view key, Fp missing = {}) const {
    const Json& value = json[key];
    return value.IsNull() ? missing : Fp::Convert(value.ToText());
  }
  template <class E> E GetEnum(std::string_view key, E otherwise) const { return Named(GetS(key), otherwise); }
};

// What came along. Each is none when something else came.
struct Context {
  const Any& obj;
  const Ptr<ActorHitResult> hit = ObjectIn<ActorHitResult>(obj);
  const Ptr<ActorBase> attacker = hit ? hit->Attacker : nullptr, target = hit ? hit->Target : nullptr;
  const Ptr<PlayerObj> foe = AsPlayer(target);           // the target as a player
  const Ptr<PlayerObj> dead = ObjectIn<PlayerObj>(obj);  // who was killed
};

// A function that an action, a skill or a level calls. It may end its own actor, whose script object then serves
// the next one: use `actor`, never `script.Actor`.
struct ActorCall : Context {
  using Func = ActorFuncJs;

  ActorJs_base& script;
  const ScriptArgs p;
  const Ptr<ActorBase> actor = script.Actor;
  const Ptr<PlayerObj> player = AsPlayer(actor);        // the actor as a player
  const Ptr<PlayerObj> root = AsPlayer(RootOf(actor));  // the player behind it

  ActorCall(ActorJs_base& script, const Json& params, const Any& obj) : Context{obj}, script(script), p(params) {}
  // The script as one of this class; none when the function runs for another one.
  template <class T> Ptr<T> As() const { return Cast<T>(&script); }
};

// A function that an effect of a buff calls. The buff may be none, and may end while the function runs.
struct BuffCall : Context {
  using Func = BuffFunc;

  const Ptr<ActorBase> actor;  // who carries the buff
  const Ref<Buff> buff;
  ParamSet& p;                 // of the effect; empty when there are none
  const Ptr<ParamSet> own;     // of the buff
  const Ptr<PlayerObj> player = AsPlayer(actor);         // the carrier as a player
  const Ptr<PlayerObj> owner = AsPlayer(RootOf(actor));  // the player behind the carrier
  const Ptr<PlayerObj> root;                             // the player behind whoever gave the buff
  const Ptr<ActorBase> by;                               // who gave it

  BuffCall(Ptr<ActorBase> actor, Ptr<Buff> buff, Ptr<ParamSet> params, const Any& obj);
  // As they are now.
  Fp Str() const;
  Fp Dur() const;
  Fp Left() const;
  int Stack() const;
  bool Early() const;  // its time isn't up

 private:
  ParamSet none;
};

// A function that a trigger calls. True when it did something.
struct TriggerCall : Context {
  using Func = TriggerFunc;

  const Ptr<PlayerObj> player;  // whose trigger it is
  const Ref<PlayerTriggerNode> node;
  ParamSet& p;
  const int32_t generation = node->Generation;

  TriggerCall(Ptr<PlayerObj> player, Ptr<PlayerTriggerNode> node, Ptr<ParamSet> params, const Any& obj)
      : Context{obj}, player(player), node(node), p(*params) {}
  Fp v(int i) const;   // its values "v0", "v1" …
  int n(int i) const;  // without their fraction, which the trigger keeps
  // Both are true. The trigger may be gone by now, and its node another one's.
  bool Rest(Fp cd, Fp highlight = 0) const;
  bool GiveOwn(const Ptr<ActorBase>& to, const BuffGrant& buff) const;  // the buff ends with the trigger
};

using ActorFuncs = FuncTable<ActorCall>;
using BuffFuncs = FuncTable<BuffCall>;
using TriggerFuncs = FuncTable<TriggerCall>;

}  // namespace zarn
