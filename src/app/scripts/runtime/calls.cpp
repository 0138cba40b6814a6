/*
 * Fills the records that buff and trigger functions get, and lets them act on their buff or
 * trigger node. A trigger call notes the generation of its node when it begins; Rest and GiveOwn
 * compare it before they write to the node or tie a buff to it.
 */
#include "app/scripts/runtime/calls.h"

#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {

BuffCall::BuffCall(Ptr<ActorBase> actor, Ptr<Buff> buff, Ptr<ParamSet> params, const Any& obj)
    : Context{obj},
      actor(actor),
      buff(buff),
      p(params ? *params : none),
      own(buff ? buff->ParamSet : nullptr),
      root(buff ? buff->RootCaster() : nullptr),
      by(buff ? buff->Caster() : nullptr) {}

// These read the buff at the moment of the call, so a function that may run without one must test
// it first.
Fp BuffCall::Str() const { return buff->Strength(); }
Fp BuffCall::Dur() const { return buff->Duration(); }
Fp BuffCall::Left() const { return buff->TimeRemain(); }
int BuffCall::Stack() const { return buff->Stack(); }
bool BuffCall::Early() const { return buff->TimeEllapsed < buff->Duration(); }

Fp TriggerCall::v(int i) const { return TriggerRef(node).v(i); }
int TriggerCall::n(int i) const { return TriggerRef(node).n(i); }

bool TriggerCall::Rest(Fp cd, Fp highlight) const {
  // SetCD takes the highlight first, the other way round than here.
  if (node->Generation == generation) node->SetCD(highlight, cd);
  return true;
}

bool TriggerCall::GiveOwn(const Ptr<ActorBase>& to, const BuffGrant& buff) const {
  // Copied before the buff is added, as that may end the trigger and give its node to another one.
  const std::string source = node->IdStringCached;
  const Ptr<Buff> added = AddBuff(to, buff);
  if (added && node->Generation == generation) added->Source = source;
  return true;
}

}  // namespace zarn
