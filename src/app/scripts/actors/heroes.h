#pragma once

#include "app/scripts/actors/aiming.h"

namespace zarn {

// Heroes, their bullets and companions, and the bullets that others shoot with their lent skills. What they do stands
// in their rows; one with members has a header of its own, beside the source of its row.
class ActorJs_bl : public ActorJs_kind {};
class ActorJs_blbullet : public ActorJs_kind {};
class ActorJs_bladebullet : public ActorJs_kind {};
class ActorJs_hzbullet : public ActorJs_kind {};
class ActorJs_es : public ActorJs_kind {};
class ActorJs_ha : public ActorJs_kind {};
class ActorJs_jn : public ActorJs_kind {};
class ActorJs_rc_frog : public ActorJs_kind {};
class ActorJs_rcbulletF : public ActorJs_kind {};
class ActorJs_teacher_rcbullet : public ActorJs_kind {};
class ActorJs_rm : public ActorJs_kind {};
class ActorJs_rmbullet1 : public ActorJs_kind {};
class ActorJs_teacher_rmbullet : public ActorJs_kind {};
class ActorJs_tk : public ActorJs_kind {};
class ActorJs_tk_baby : public ActorJs_tk {};
class ActorJs_teacher_tkbullet : public ActorJs_kind {};
class ActorJs_tkbullet : public ActorJs_kind {};
class ActorJs_rgbullet : public ActorJs_kind {};
class ActorJs_teacher_rgbullet : public ActorJs_kind {};
class ActorJs_ma : public ActorJs_aiming {};
class ActorJs_mabullet : public ActorJs_kind {};
class ActorJs_teacher_nobullet : public ActorJs_kind {};
class ActorJs_teacher_blbullet : public ActorJs_kind {};
class ActorJs_teacher_jnbullet : public ActorJs_kind {};
class ActorJs_teacher_kkbullet : public ActorJs_kind {};
class ActorJs_teacher_hzbullet : public ActorJs_kind {};

}  // namespace zarn
