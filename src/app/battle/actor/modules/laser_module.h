/*
 * Declares the beam of an actor, which is drawn by effects and hits through a hit box. The public
 * settings come first, followed by the running state that the methods share. One private step
 * takes a start, an angle and a layer mask. The steps for effects and for the hit box take a
 * finished Beam instead, so both can work on the same line.
 */
#pragma once

#include "app/battle/actor/modules/battle_module.h"
#include "app/vfx/playing_effect.h"
#include "math/support/param_set.h"

namespace zarn {

// A beam that ends where it meets something, and hits along its way.
class ActorBattleModule_Laser : public ActorBattleModuleBase {
 public:
  std::string EffLineWarn, EffLineAttack, EffPoint, EffLineDissapear, EffEndNonHitPoint;
  Fp EffLineRefLen = 1, WarnEffLineRefLen = 1;  // for which the effects are drawn
  std::string HitDataId;
  Fp HitboxWidth = Fp::Point2, MaxLen = 99;
  bool HitPlatform = false, HitSolid = true, HitAirwall = true;
  Fp RotateUpdateInterval = Fp::Point02;
  // At the defaults a box lasts 0.1, as long as the interval, so boxes started an interval apart
  // would follow each other without gap or overlap.
  Fp HitboxInterval = Fp::Point1, HitboxDuration = Fp::Point1;
  Fp2 FireStartOffset;
  Fp FireStartOffsetRadius;
  bool HideDissapearFXOnRelease = true, BindEffectToActor = false;
  BindSkeldaBone BindSkeldaBoneType = BindSkeldaBone::Dont;
  int32_t HitboxIndex = 0;
  // Curves of the action that steer it
  std::string RotateValueKey = "Rotate", WarnOrAttackValueKey = "WarnOrAttack", FireOffsetXKey;
  Fp RotateAdd;
  bool UseGlobalRotate = false;

  // The flag is needed because (0, 0) is a possible place for LaserEnd and could not also mean
  // that there is none.
  bool HasLaserEnd = false;
  Fp2 LaserEnd;
  bool m_enabled = false, m_autoPlaying = false;
  std::string m_startAction;
  HIDDEN PlayingEffect m_VFXLineWarn, m_VFXLineAttack, m_VFXPoint, m_VFXNonHitPoint, m_VFXDissapear;
  Ptr<HitBox> m_hitBox;
  int32_t m_hitBoxUniqueOldId = 0;
  Fp m_lastUpdateEllaps, m_lastHitboxEllaps;

  std::string ClassName() const override { return "ActorBattleModule_Laser"; }
  PROPERTY bool Enabled() const { return m_enabled; }
  PROPERTY bool IsAutoPlaying() const { return m_autoPlaying; }
  void ParseParamSet(Ptr<ParamSet> paramSet);
  void UpdateEffect();
  void Start();
  void Stop();
  void FireOnce(Ptr<ActorBase> actor, Fp2 start, Fp2 end);
  HIDDEN static bool IsHidden(ActorBase& actor, const std::string& effect);  // as team mates' are
  void Update(Fp dt) override;
  void OnHPZero() override;
  void Release() override;

 private:
  // The angle is kept beside the ends because a beam of no length could not give its direction
  // back.
  struct Beam {
    Fp2 start, end;
    Fp angle;  // degrees
  };

  Fp GetOffsetXIfViable() const;
  void updateOnInterval(Fp interval);
  void fireByStartAndAngleWithCollision(ActorBase& actor, Fp2 start, Fp angle, int32_t layerMask, bool isAttack,
                                        bool isNewBox);
  void fireFXByStartAndEnd(ActorBase& actor, const Beam& beam, bool isWarning, bool showsHit, bool showsEnd);
  void fireHitBoxByStartAndEnd(ActorBase& actor, const Beam& beam, bool isNewBox);
  void playDisappearFX(bool onlyIfPlaying);
  void stopCurrentFX();

  void ShowPoint(PlayingEffect& point, const std::string& name, Fp2 position, bool isShown);
};

}  // namespace zarn
