#pragma once

#include "app/battle/actor/modules/battle_module.h"
#include "app/vfx/playing_effect.h"
#include "engine/scene/vectors.h"

namespace zarn {

class LineRenderer2DEx;

// Keeps the actor in the air, as a rule above the ground.
class ActorBattleModule_HoverAtHeight : public ActorBattleModuleBase {
 public:
  Fp HoverHeight = 3;
  bool UseGroundHeight = true, Enable = false;

  std::string ClassName() const override { return "ActorBattleModule_HoverAtHeight"; }
  void Start();
  void Stop();
  void Update(Fp dt) override;
  void NotifyFinishStage() override;
  static Fp timeToApproachFactor(Fp dt, Fp part);

 private:
  void updateDynamics(Fp dt);
};

// The actor swings on a rope from another one: input lengthens it and gives it momentum.
class ActorBattleModule_RopeHingeAndDynamicMove : public ActorBattleModuleBase {
 public:
  Ptr<ActorBase> BindTarget;
  Fp BindLength = 2;
  Fp InputControlLenR = 3, InputControlSpeedR = 10;
  Fp MinBindLen = 1, MaxBindLen = 5;
  Fp Ellastic = 10, ManualGravity = -30, EllasticLenBias = 1;
  std::string BreakChangeAction;  // after hanging idle for a while
  Fp NoInputBreakTime = 99, LowSpeedBreak = 1;
  bool Enable = false;
  Fp2 m_lastInpDir;
  Fp m_lastReleaseDirEllaps, m_sleepTime;

  std::string ClassName() const override { return "ActorBattleModule_RopeHingeAndDynamicMove"; }
  void Start(Ptr<ActorBase> anchor, Fp length);
  void Stop();
  void Update(Fp dt) override;
  void Release() override;

 private:
  void updateDynamics(Fp dt);
  void updateSleep(Fp dt);
};

struct SegNode {
  Vector2 Pos, Vel;
  SegNodeSt NodeSt = SegNodeSt::Fixed;
  int32_t HangStart = 0, HangEnd = 0;  // the points that carry it
  Vector2 DestPosByHang;
};

// A chain that is only seen, between an actor and its caster. It grows with their distance, sags between the points
// that carry it, and lies on walls and floors.
class ActorBattleModule_DynamicChainToCaster : public ActorBattleModuleBase {
 public:
  List<SegNode> Segs;  // from the caster
  Ptr<ActorBase> Caster;
  Vector2 CasterBindGlobal, OwnerBindLocal;
  float Gravity = -8, ChainNodeLen = 1.2f, Ellasticity = 6, VDamp = 5, HangOffsetOffsetParam = -0.1f;
  HIDDEN PlayingEffect Vfx;
  Ptr<LineRenderer2DEx> VfxLine;

  std::string ClassName() const override { return "ActorBattleModule_DynamicChainToCaster"; }
  void Start(Ptr<ActorBase> caster, const std::string& effect, float ownerX, float ownerY, float casterX, float casterY);
  void ReStretch();
  void Update(Fp dt) override;
  void Release() override;
  void DebugDraw() override;

 private:
  Vector2 OwnerEnd() const;
  Vector2 CasterEnd() const;
  void tryDragOneNodeTowards(SegNode& node, Vector2 towards);
  void updateCasterAndChainDrag();
  void updateOwnerDragAndEnlongByLastHangRegion();
  void updateSeperateHangRegionsAndDestPos();
  void updateHang(float dt);
  void updateVfxLine();
};

}  // namespace zarn
