/*
 * Declares an empty script class for each of a set of monsters, bullets and stage objects. The
 * classes add nothing of their own and differ only in their name and in their base, which is
 * either ActorJs_kind or ActorJs_aiming. The base matters to code that casts a script to
 * ActorJs_aiming, as the laser registration of "drill_bossbullet" does.
 */
#pragma once

#include "app/scripts/actors/aiming.h"

namespace zarn {

// Monsters, their bullets, and what stands in stages. What they do stands in their rows; one with members has a
// header of its own, beside the source of its row.
class ActorJs_cmr91bullet : public ActorJs_kind {};
class ActorJs_mstbullet : public ActorJs_kind {};
class ActorJs_st01bullet : public ActorJs_kind {};
class ActorJs_conductor : public ActorJs_kind {};
class ActorJs_enemy : public ActorJs_kind {};
class ActorJs_flyball_blue : public ActorJs_kind {};
class ActorJs_lotus_green : public ActorJs_kind {};
class ActorJs_lotus_purple : public ActorJs_kind {};
// On the aiming base, unlike its neighbours; swapping the base would change which casts succeed on
// it.
class ActorJs_mst : public ActorJs_aiming {};
class ActorJs_ore : public ActorJs_kind {};
class ActorJs_rinko : public ActorJs_kind {};
class ActorJs_searchlight_D_ice : public ActorJs_kind {};
class ActorJs_sandworm_green : public ActorJs_aiming {};
class ActorJs_mhcr1 : public ActorJs_aiming {};
class ActorJs_searchlight_ray : public ActorJs_aiming {};
class ActorJs_head_knife : public ActorJs_aiming {};
class ActorJs_head_ray : public ActorJs_aiming {};
class ActorJs_flyinsects_p_big : public ActorJs_kind {};
class ActorJs_gss : public ActorJs_kind {};
class ActorJs_mage_rb : public ActorJs_kind {};
class ActorJs_mage_v3_rb : public ActorJs_kind {};
class ActorJs_ljs : public ActorJs_kind {};
class ActorJs_rotate_hammer : public ActorJs_kind {};
class ActorJs_orebullet : public ActorJs_kind {};
class ActorJs_ore_master : public ActorJs_kind {};
class ActorJs_transfer_gate01 : public ActorJs_kind {};
// Shares the aiming base with ActorJs_searchlight_ray, while ActorJs_searchlight_D_ice has the
// plain one, so a common name prefix doesn't tell the base.
class ActorJs_searchlight_ray_red : public ActorJs_aiming {};
class ActorJs_slm : public ActorJs_kind {};
class ActorJs_unknown : public ActorJs_aiming {};
class ActorJs_unknown_fly : public ActorJs_aiming {};
class ActorJs_unknownbullet : public ActorJs_kind {};
class ActorJs_vad_treasure_box_2 : public ActorJs_kind {};
class ActorJs_zz : public ActorJs_kind {};
class ActorJs_zz_blue : public ActorJs_kind {};
class ActorJs_zz_purple : public ActorJs_kind {};
class ActorJs_zz_rainbow : public ActorJs_kind {};

}  // namespace zarn
