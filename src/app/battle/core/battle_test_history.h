/*
 * Declares a record of test stages and the static functions that fill, search, empty and print it.
 */
#pragma once

#include <string>

#include "engine/core/list.h"
#include "engine/core/pointers.h"

namespace zarn {

class BattleTestHistoryItem : public Object {
 public:
  std::string SceneModel;
  float Level = 0, TimeUsed = 0;
};

// How long the stages of a test took.
struct BattleTestHistory {
  // One list for the whole program; entries stay until Clear.
  static inline List<Ref<BattleTestHistoryItem>> History;

  static void Add(const std::string& sceneModel, float level, float timeUsed);
  static Ptr<BattleTestHistoryItem> Find(const std::string& sceneModel);
  static void Clear();
  static std::string Dump();
};

}  // namespace zarn
