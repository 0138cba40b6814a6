#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/graph/tasks.h"

namespace zarn::GamePlay::AINodes {

using Treelet::BBParameter;

// What an actor does because its tree wants it. It fails when the actor is gone.
class AIAction : public Treelet::ActionTask {
 protected:
  virtual Ptr<PlayerObj> Owner() const;
  static void Log(const PlayerObj& owner, const std::string& text);
};

// Done at once.
class AIDeed : public AIAction {
 protected:
  void OnExecute() final;
  virtual bool Do(const Ptr<PlayerObj>& owner) = 0;  // false: it fails
};

// What a tree asks about its actor. When that is gone, the answer is no.
class AICheck : public Treelet::ConditionTask {
 protected:
  bool OnCheck() final;
  virtual bool Check(const Ptr<PlayerObj>& owner) = 0;
};

}  // namespace zarn::GamePlay::AINodes
