#pragma once

#include <string>

#include "app/battle/values.h"
#include "app/scripts/actors/aiming.h"
#include "app/scripts/actors/monsters/guards.h"
#include "app/scripts/runtime/held.h"
#include "engine/core/list.h"
#include "engine/core/ordered_map.h"
#include "fixed/fp_vector.h"

namespace zarn {

// Guest heroes and their levels. What they do stands in their rows; one with members has a
// header of its own, beside the source of its row.
class ActorJs_morve : public ActorJs_kind {
 public:
  static constexpr const char* WontBreakIceHitIDs = "WontBreakIce";

  // One more bullet that circles around its caster, and the attack of all that have arrived there.
  static void GenerateCircleFollowBullet(Ptr<ActorBase> caster, Fp2 pos, Fp2 dir, const std::string& action,
                                         int32_t maxCount);
  static void SendCircleFollowBulletToTarget(Ptr<ActorBase> caster, Ptr<ActorBase> target, const std::string& action,
                                             Fp timeOffset);
  // A bullet that sweeps the way from one place to the other. It counts as part of the skill with this action.
  static void GenerateMorveBulletAcrossTwoPositions(Ptr<PlayerObj> caster, Fp2 posFrom, Fp2 posTo, const std::string& action,
                                                    const std::string& fromAction);
  // Onto a ledge before it, by the action that fits its height. False where there is none.
  static bool tryClimbMount(Ptr<PlayerObj> player, Fp climbMaxHeight, Fp climbMidHeight, Fp climbShortHeight);
  static Fp CheckHoverControlEnable(Ptr<PlayerObj> pl);  // how much it may steer its height just now
  void UpdateShieldRatio(Fp ratio);                      // how full its shield looks
};
class ActorJs_morvebullet : public ActorJs_kind {};

// A boss that lets missiles fall, or come out of a wall. Where it has got to in a row, and the room that it has
// measured, stay for the next one that this object serves.
class MissileBoss : public ActorJs_aiming {
 public:
  Fp m_roomCenterX, m_roomHalfSizeX = 8;
  int32_t m_verticalMissileIndex = 0, m_horizontalMissileIndex = 0;

 protected:
  MissileBoss() = default;
};
class ActorJs_drillboss_morve1 : public MissileBoss {};
class ActorJs_drillboss_morve2 : public ActorJs_aiming {};
class ActorJs_drillboss_morve3 : public ActorJs_aiming {
 public:
  // One more drone around the boss; the weaker the boss, the more there are. And the attack of all of them.
  static void GenerateCircleFollowBullet(Ptr<ActorBase> caster, Fp2 pos, Fp2 dir, const std::string& action,
                                         int32_t maxCount);
  static void SendCircleFollowBulletToTarget(Ptr<ActorBase> caster, Ptr<ActorBase> target, const std::string& action,
                                             Fp timeOffset);
};
class ActorJs_drillboss_morve_body : public MissileBoss {
 public:
  Fp m_laserLength = 20;  // stays as well
  HIDDEN Held<BulletObj> m_laserSoundBullet;

  void Renew() override;
  static Ptr<ActorBase> FindHandL(Ptr<PlayerObj> player);
  static Ptr<ActorBase> FindHandR(Ptr<PlayerObj> player);
};
class ActorJs_drillboss_morve_pillar_L : public ActorJs_kind {};
class ActorJs_drillboss_morve_pillar_M : public ActorJs_kind {};
class ActorJs_drillboss_morve_pillar_R : public ActorJs_kind {};
class ActorJs_drill_boss_morve : public MissileBoss {};
class ActorJs_selka : public ActorJs_kind {
 public:
  // Which action follows the one that a press of the skill or attack button interrupts
  static const OrderedMap<std::string, std::string> offsetInputI, offsetInputJ;

  List<InputCmdHistory> MInputCmdHistories;  // what was pressed just now, for the buff that looks for such presses
  HIDDEN List<Held<PlayerObj>> m_Skill2Targets;

  void Renew() override;
  void Skill2ScanTargets();
  Ptr<PlayerObj> Skill2GetTargetByIndex(int32_t index);  // they take turns
  void Skill2ClearTargets();
  // The strike on a marked enemy, which uses up the mark.
  static bool CreateExcutionBullet(Ptr<PlayerObj> player, Ptr<PlayerObj> target);
};
class ActorJs_selkabullet : public ActorJs_kind {};
class ActorJs_teacher_selkabullet : public ActorJs_kind {};
class ActorJs_destroy_002_morve : public ActorJs_destroy_002 {};
class ActorJs_unknown_morve : public ActorJs_aiming {};
class ActorJs_flyinsects_p_big_morve : public ActorJs_kind {};
class ActorJs_mage_rb_morve : public ActorJs_kind {};
class ActorJs_mage_v3_rb_morve : public ActorJs_kind {};
class ActorJs_zz_morve : public ActorJs_kind {};
class ActorJs_zz_purple_morve : public ActorJs_kind {};

}  // namespace zarn
