#pragma once

#include "engine/core/pointers.h"
#include "fixed/fp_vector.h"

namespace zarn {

// What an online mode does with the commands of this player's devices.
class CommandReceiver {
 public:
  virtual ~CommandReceiver() = default;

  static inline Ptr<CommandReceiver> Current;  // none offline

  // Takes a command in place of the local battle. Directions come with `press` 0. Not called while the command queue
  // exists, which comes first.
  virtual void SendInputCommand(int32_t, Fp2, int32_t) {}
  // Shows at once where the player wants to go, before the battle's logic answers.
  virtual void PlayerSelfDirChanged(Fp2) {}
};

}  // namespace zarn
