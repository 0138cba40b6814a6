#pragma once

namespace zarn {

// Empties what battles keep for the next one, so that nothing of a scene outlives it.
struct BattleCleaner {
  static void Init();  // from then on, after each scene
  static void ClearPool();
  static void ForgetData();  // that all battles share: the next one reads it anew
};

}  // namespace zarn
