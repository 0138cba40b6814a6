#pragma once

#include <optional>

#include "app/battle/actor/modules/battle_module.h"
#include "fixed/rect_fp.h"

namespace zarn {

// Keeps a bullet where it has struck a body, however that turns and grows.
class ActorBattleModule_BulletKeepSnapToModel : public ActorBattleModuleBase {
 public:
  Fp2 BindPosR, BindDir2Ori;
  bool Enable = false;
  bool m_isBehitBoxVertical = true;

  std::string ClassName() const override { return "ActorBattleModule_BulletKeepSnapToModel"; }
  void StartWithCurrentStatus(Ptr<PlayerObj> target);
  void Stop();
  void Update(Fp dt) override;

 private:
  void updateBinding();
  std::optional<RectFp> getBehitBoxRect(ActorBase& target) const;  // none without a body
};

// Several companions share an ellipse beside their first caster.
class ActorBattleModule_CircleFollow : public ActorBattleModuleBase {
 public:
  int32_t Id = 0, TotalCount = 15;
  Fp2 CenterOffset{Fp(-1) - Fp::Point1, Fp::Point4};
  Fp CircleRadiusX = Fp::Point5, CircleRadiusY = Fp::Point5;
  Fp CircleMoveDuration = 2;  // of a turn
  Fp LerpStrength = 5;
  Fp2 m_followTargetPos;
  bool FollowingTarget = false;
  Fp CircleRotation;  // degrees

  std::string ClassName() const override { return "ActorBattleModule_CircleFollow"; }
  void Init(int32_t id, Fp moveDuration, Fp radiusX, Fp radiusY, Fp centerOffsetX, Fp centerOffsetY, Fp rotation);
  void ChangeSettings(int32_t id, int32_t totalCount);
  void ChangeCircleMoveDuration(Fp duration);
  void StartFollow();
  void Update(Fp dt) override;
  void Release() override;
};

// The same, on a circle that swells and shrinks.
class ActorBattleModule_SineWaveCircleFollow : public ActorBattleModuleBase {
 public:
  int32_t Id = 0, TotalCount = 15;
  Fp2 CenterOffset{Fp(-1) - Fp::Point1, Fp::Point4};
  Fp CircleRadius = Fp::Point5;
  Fp SineWaveDuration = 1, CircleMoveDuration = 2;
  Fp LerpStrength = 5;
  Fp2 m_followTargetPos;
  Fp Coefficient = 6;  // not used
  bool FollowingTarget = false;

  std::string ClassName() const override { return "ActorBattleModule_SineWaveCircleFollow"; }
  void Init(int32_t id, Fp moveDuration, Fp sineDuration, Fp coefficient, Fp radius);
  void ChangeSettings(int32_t id, int32_t totalCount);
  void StartFollow();
  void Update(Fp dt) override;
  void Release() override;
};

}  // namespace zarn
