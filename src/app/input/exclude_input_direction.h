#pragma once

#include "engine/core/flags.h"
#include "engine/scene/component.h"
#include "engine/scene/vectors.h"

namespace zarn {

enum class ExcludeDir : int32_t { None = 0, Up = 1, Right = 2, Down = 4, Left = 8 };
FLAGS(ExcludeDir)

// Keeps the selection from leaving this element in some directions.
class ExcludeInputDirection : public Component {
 public:
  ExcludeDir exlucdeDir = ExcludeDir::None;

  void LockDir(ExcludeDir directions) { exlucdeDir |= directions; }
  void ReleaseDir(ExcludeDir directions) { exlucdeDir &= ~directions; }
  void ReleaseDirALL() { exlucdeDir = ExcludeDir::None; }

  // Clears a direction that points less than 45 degrees away from the excluded one; false for a direction
  // that is zero then. Of several excluded ones only the first counts: up, left, down, right.
  bool CheckCanMove(Vector2& direction) const;
};

}  // namespace zarn
