#pragma once

#include "app/scripts/runtime/actor_js_kind.h"

namespace zarn {

// Guest heroes and their levels. What they do stands in their rows; one with members has a
// header of its own, beside the source of its row.
class ActorJs_morve : public ActorJs_kind {};
class ActorJs_morvebullet : public ActorJs_kind {};
class ActorJs_drillboss_morve1 : public ActorJs_kind {};
class ActorJs_drillboss_morve2 : public ActorJs_kind {};
class ActorJs_drillboss_morve3 : public ActorJs_kind {};
class ActorJs_drillboss_morve_body : public ActorJs_kind {};
class ActorJs_drillboss_morve_pillar_L : public ActorJs_kind {};
class ActorJs_drillboss_morve_pillar_M : public ActorJs_kind {};
class ActorJs_drillboss_morve_pillar_R : public ActorJs_kind {};
class ActorJs_drill_boss_morve : public ActorJs_kind {};
class ActorJs_selka : public ActorJs_kind {};
class ActorJs_selkabullet : public ActorJs_kind {};
class ActorJs_teacher_selkabullet : public ActorJs_kind {};
class ActorJs_destroy_002_morve : public ActorJs_kind {};
class ActorJs_unknown_morve : public ActorJs_kind {};
class ActorJs_flyinsects_p_big_morve : public ActorJs_kind {};
class ActorJs_mage_rb_morve : public ActorJs_kind {};
class ActorJs_mage_v3_rb_morve : public ActorJs_kind {};
class ActorJs_zz_morve : public ActorJs_kind {};
class ActorJs_zz_purple_morve : public ActorJs_kind {};

}  // namespace zarn
