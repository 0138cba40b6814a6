#pragma once

#include <string>

#include "engine/graph/tasks.h"

namespace zarn::GamePlay::AINodes {

// Goes on with another tree. The one that it stands in stops, and so it never ends well.
class AIChangeAI : public Treelet::ActionTask {
 public:
  Treelet::BBParameter<std::string> newAIName;
  Treelet::BBParameter<bool> setDefaultAI;

 protected:
  void OnExecute() override;
};

}  // namespace zarn::GamePlay::AINodes
