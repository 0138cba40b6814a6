#pragma once

#include <optional>
#include <string>

#include "app/ai/ai_task.h"
#include "app/ai/ai_utils.h"
#include "app/battle/values.h"
#include "engine/core/list.h"

namespace zarn::GamePlay::AINodes {

class CheckBuff : public AICheck {
 public:
  BBParameter<std::string> BuffIdx;

 protected:
  bool Check(const Ptr<PlayerObj>& owner) override;
};

class CheckBuffStack : public AICheck {
 public:
  BBParameter<std::string> BuffIdx;
  BBParameter<ValueRange> Range2{{0, 9999}};
  UNSAVED int32_t m_curValue = 0;

 protected:
  bool Check(const Ptr<PlayerObj>& owner) override;
};

// Whether it is over.
class CheckCD : public AICheck {
 public:
  BBParameter<std::string> CDName;

 protected:
  bool Check(const Ptr<PlayerObj>& owner) override;
};

class CheckTag : public AICheck {
 public:
  BBParameter<std::string> Tag;

 protected:
  bool Check(const Ptr<PlayerObj>& owner) override;
};

// ---- What it does

// Whether it is its own master; or, if that isn't wanted, thrown about.
class AICheckActiveState : public AICheck {
 public:
  BBParameter<bool> isActive;

 protected:
  bool Check(const Ptr<PlayerObj>& owner) override;
};

class AICheckIdleState : public AICheck {
 protected:
  bool Check(const Ptr<PlayerObj>& owner) override;
};

// Without a list any action will do.
class AICheckAction : public AICheck {
 public:
  BBParameter<std::optional<List<std::string>>> Actions;

 protected:
  bool Check(const Ptr<PlayerObj>& owner) override;
};

class AICheckTargetAction : public AICheck {
 public:
  BBParameter<std::optional<List<std::string>>> Actions;

 protected:
  bool Check(const Ptr<PlayerObj>& owner) override;
};

// Asks for the reaction that runs, as the tree's variable "BeHit" tells it.
class AICheckBehit : public AICheck {
 public:
  enum class BehitStateType : int32_t { none = 0, hitany = 1, hitback = 2, hitfly = 3 };

  BBParameter<BehitStateType> behitState;

 protected:
  bool Check(const Ptr<PlayerObj>& owner) override;
};

// ---- What is around it

// A wall within that distance.
class AICheckCollisionHorizontal : public AICheck {
 public:
  BBParameter<AIUtils::AIPlayerFaceDir> Dir;
  BBParameter<ValueRange> Distance{{0, 5}};
  BBParameter<Fp> StepHeight{Fp::Point3};  // lower things are no wall

 protected:
  bool Check(const Ptr<PlayerObj>& owner) override;
};

class AICheckGroundExist : public AICheck {
 public:
  BBParameter<AIUtils::AIPlayerFaceDir> Dir;
  BBParameter<Fp> Distance{5};
  BBParameter<ValueRange> StepHeight{{-Fp::Point3, Fp::Point3}};
  BBParameter<bool> Consistant;  // all the way, and not only there

 protected:
  bool Check(const Ptr<PlayerObj>& owner) override;
};

class AICheckCeilingHeight : public AICheck {
 public:
  BBParameter<ValueRange> Distance{{5, 999}};
  BBParameter<CollisionFilter> ScanCollision;
  UNSAVED Fp m_curValue;

 protected:
  bool Check(const Ptr<PlayerObj>& owner) override;
};

// ---- Values

class AICheckPlayerValue : public AICheck {
 public:
  BBParameter<PlayerValueType> ValueType;
  BBParameter<ValueRange> Range2{{0, 9999}};
  UNSAVED Fp m_curValue;

 protected:
  bool Check(const Ptr<PlayerObj>& owner) override;
  bool IsWithin(const Ptr<PlayerObj>& player);  // an unknown value never is, not even of an inverted check
};

class AICheckTargetValue : public AICheckPlayerValue {
 protected:
  bool Check(const Ptr<PlayerObj>& owner) override;
};

class AICheckActorExpression : public Treelet::ConditionTask {
 public:
  BBParameter<ActionLogicParamFloat> Expression;
  BBParameter<ValueRange> Range2{{0, 9999}};
  UNSAVED Fp m_curValue;

 protected:
  bool OnCheck() override;
};

}  // namespace zarn::GamePlay::AINodes
