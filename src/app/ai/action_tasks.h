#pragma once

#include <string>

#include "app/ai/ai_task.h"
#include "app/battle/values.h"

namespace zarn::GamePlay::AINodes {

// Changes the actor's action and lasts as long as that does. Its cooldown bears the name of the action.
class AISwitch : public AIAction {
 public:
  BBParameter<int32_t> Force;  // also while it is thrown about or falls
  BBParameter<Fp> StopProb;    // of giving up at once
  BBParameter<Fp> CDDuration;  // 0: none

 protected:
  void Refuse(const PlayerObj& owner, const std::string& action, const char* reason);
  void ChangeTo(const Ptr<PlayerObj>& owner, const std::string& action, const char* logged);
  static void FaceTarget(const Ptr<PlayerObj>& owner);
  void EndWhenDone(bool isDone);  // also when the actor is thrown about
};

class AITimedSwitch : public AISwitch {
 public:
  BBParameter<Fp> TimeOut;  // 0: until the actor is idle
  BBParameter<bool> NoTurnToTarget;

 protected:
  void Begin(const Ptr<PlayerObj>& owner, const std::string& action);
  void OnUpdate() override;
};

class Action : public AITimedSwitch {
 public:
  BBParameter<std::string> NextAction;

 protected:
  void OnExecute() override;
};

// One of the attacks that its kind of actor has.
class DefaultAttackActionBasedOnId : public AITimedSwitch {
 public:
  BBParameter<bool> RandomSelect;  // otherwise the first

 protected:
  void OnExecute() override;
};

// Appears beside the target, as far as walls allow, and acts.
class TeleportAction : public AISwitch {
 public:
  BBParameter<std::string> NextAction;
  BBParameter<bool>
      UseCasterRefOffset;  // the offset leads on from where the actor came; otherwise to where the target looks
  BBParameter<Fp2> TargetOffset;
  BBParameter<bool> UseGroundSnap;
  BBParameter<Fp> GroundSnapHeight;  // above the ground

 protected:
  void OnExecute() override;
  void OnUpdate() override;

 private:
  void Teleport(PlayerObj& owner, const ActorBase& target) const;
};

// ---- Done at once

class AddBuff : public AIDeed {
 public:
  BBParameter<std::string> Idx;
  BBParameter<Fp> Duration, Str;
  BBParameter<int32_t> Stack;

 protected:
  bool Do(const Ptr<PlayerObj>& owner) override;
};

class RemoveBuff : public AIDeed {
 public:
  BBParameter<std::string> Idx;
  BBParameter<int32_t> Stack{9999};  // so many layers of it

 protected:
  bool Do(const Ptr<PlayerObj>& owner) override;
};

class SetCD : public AIDeed {
 public:
  BBParameter<std::string> CDName;
  BBParameter<Fp> Duration;

 protected:
  bool Do(const Ptr<PlayerObj>& owner) override;
};

// Fails while the cooldown runs.
class SetAndCheckCD : public AIDeed {
 public:
  BBParameter<std::string> CDName;
  BBParameter<Fp> Duration;

 protected:
  bool Do(const Ptr<PlayerObj>& owner) override;
};

class AIChangeFace : public AIDeed {
 public:
  BBParameter<AIChangeFaceMode> Mode;
  BBParameter<bool> Invert;

 protected:
  bool Do(const Ptr<PlayerObj>& owner) override;
};

// A function of actors, called by name.
class DoActorScript : public AIAction {
 public:
  BBParameter<std::string> Function, FuncParams;

 protected:
  void OnExecute() override;
};

// A function that the scripts offer to battles; what it answers tells whether this succeeds.
class DoBattleScript : public AIAction {
 public:
  BBParameter<std::string> Function, FuncParams;

 protected:
  void OnExecute() override;
};

// A note for authors.
class LogText : public AIDeed {
 public:
  BBParameter<std::string> log{"输出log"};

 protected:
  bool Do(const Ptr<PlayerObj>& owner) override;
};

}  // namespace zarn::GamePlay::AINodes
