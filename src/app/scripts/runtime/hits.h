#pragma once

#include "app/scripts/runtime/buffs.h"

namespace zarn {

// What functions make of a hit. Its damage is known from the stage CalcDone on, and dealt right after it.

bool Hurts(const Ptr<ActorHitResult>& hit);   // with at least 1
bool Counts(const Ptr<ActorHitResult>& hit);  // that, or it was blocked

// These are true, so that they stand in expressions.
bool ScaleDamage(const Ptr<ActorHitResult>& hit, Fp factor);      // below 0 counts as 0
bool CancelHit(const Ptr<ActorHitResult>& hit, Fp less = 1);      // it misses: no reaction, no freeze, nothing to see
bool BlockHit(const Ptr<ActorHitResult>& hit, Fp less = 1);       // the target stands firm
// A boss staggers: beside the buff it can be grabbed and thrown for a moment.
bool MakeWeak(const Ptr<ActorBase>& boss, const BuffGrant& buff, const Ptr<ActorBase>& by);

}  // namespace zarn
