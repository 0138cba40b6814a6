/*
 * Gives each boss, helper and bullet a type of its own, so that it can be told apart although none
 * adds members here. All state and behaviour in these types comes from the base, either
 * ActorJs_kind or ActorJs_aiming, and the choice of base is the only thing that sets them apart in
 * substance.
 */
#pragma once

#include "app/scripts/actors/aiming.h"

namespace zarn {

// Bosses and what belongs to them. What they do stands in their rows; one with members has a
// header of its own, beside the source of its row.
class ActorJs_arboss2 : public ActorJs_kind {};
class ActorJs_arbossg : public ActorJs_kind {};
class ActorJs_arboss21 : public ActorJs_kind {};
class ActorJs_arboss3 : public ActorJs_kind {};
class ActorJs_arbosscs : public ActorJs_kind {};
class ActorJs_arbosscsg : public ActorJs_kind {};
class ActorJs_arbullet : public ActorJs_kind {};
class ActorJs_arbullet2 : public ActorJs_kind {};
class ActorJs_arbullet201 : public ActorJs_kind {};
class ActorJs_armonster : public ActorJs_kind {};
// Code that treats an object as ActorJs_aiming works only for classes with that base, so changing
// it here affects such code.
class ActorJs_drill : public ActorJs_aiming {};
class ActorJs_drill_boss : public ActorJs_aiming {};
class ActorJs_drill_bossbullet : public ActorJs_aiming {};
class ActorJs_leiji : public ActorJs_kind {};
class ActorJs_leijibullet : public ActorJs_kind {};
class ActorJs_mi : public ActorJs_kind {};
class ActorJs_mibullet1 : public ActorJs_kind {};
class ActorJs_nanbullet : public ActorJs_kind {};
class ActorJs_nan_newbullet : public ActorJs_kind {};
class ActorJs_su : public ActorJs_kind {};
class ActorJs_subossm : public ActorJs_kind {};
class ActorJs_tentacle : public ActorJs_kind {};
class ActorJs_ukboss : public ActorJs_aiming {};
class ActorJs_ukboss3 : public ActorJs_aiming {};
class ActorJs_ukbossmain : public ActorJs_aiming {};
class ActorJs_ukboss3main : public ActorJs_aiming {};
class ActorJs_ukboss3g : public ActorJs_aiming {};
class ActorJs_ukbossg1 : public ActorJs_aiming {};
class ActorJs_ukbossg2 : public ActorJs_aiming {};
// On the plain base, unlike its neighbours: the shared prefix doesn't mean that it has the aiming
// members.
class ActorJs_ukbossm : public ActorJs_kind {};
class ActorJs_ukboss2 : public ActorJs_aiming {};
class ActorJs_ukboss2main : public ActorJs_aiming {};
class ActorJs_sandworm_boss_back : public ActorJs_kind {};

}  // namespace zarn
