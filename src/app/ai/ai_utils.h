#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/core/pointers.h"
#include "fixed/fp_math.h"
#include "fixed/fp_vector.h"

namespace zarn {

// What the nodes of behaviour trees share. All chance comes from the battle.
struct AIUtils {
  enum class AIPlayerFaceDir : int32_t { Front = 0, Backwards = 1, Left = 2, Right = 3 };

  static bool Probability(Fp prob);
  static Fp RandomRange(Fp from, Fp to);
  // As near as the actor's body gets within the bounds of the battle.
  static Fp2 ClampInsideMoveBounds(Ptr<ActorBase> actor, Fp2 position);
  static Fp ClampXInsideMoveBounds(Ptr<ActorBase> actor, Fp x);
  static Fp ActorOutsideViewportDistance(Ptr<ActorBase> actor);
  static Fp FaceDirType2DirX(Ptr<PlayerObj> owner, AIPlayerFaceDir dir);
  // Writes a variable of the actor's tree; false when it has none.
  static bool SetAIFloat(Ptr<PlayerObj> owner, const std::string& name, Fp value);
};

}  // namespace zarn
