#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/core/pointers.h"

namespace zarn {

// What scripts choose to look at while they search for a fault. Nothing is drawn for it.
struct BattleBaseDebugDrawer {
  static inline bool EnableDebugDrawMotion = false;
  static inline Ptr<ActorBase> CurPreviewActor;
  static inline std::string CurPreviewActionName;

  static void OnDrawGizmos() {}
};

}  // namespace zarn
