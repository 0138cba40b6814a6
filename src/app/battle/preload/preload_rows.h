#pragma once

#include <functional>
#include <optional>
#include <string>

#include "app/battle/fwd.h"
#include "engine/core/json.h"

namespace zarn {

struct SkinReplaceInfo;

// What functions of scripts will need once they are called. The rooms that build such functions add a row for each
// that needs something, when the program starts.
struct HIDDEN PreloadRows {
  using Row = std::function<void(BattlePreloadBatch& batch, const Json& params, const std::optional<SkinReplaceInfo>& skin)>;

  static void Add(const std::string& module, const std::string& function, Row row);
  static bool Has(const std::string& module, const std::string& function);
  static void Run(const std::string& module, const std::string& function, BattlePreloadBatch& batch, const Json& params,
                  const std::optional<SkinReplaceInfo>& skin);  // nothing for a function without a row
};

}  // namespace zarn
