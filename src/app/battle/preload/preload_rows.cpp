/*
 * Keeps one routine for each script function, under module and function joined by a dot, and runs
 * it on request.
 */
#include "app/battle/preload/preload_rows.h"

#include <unordered_map>

namespace zarn {
namespace {

// Built at the first call, so rows can be added during static initialisation, in whatever order
// files are initialised.
std::unordered_map<std::string, PreloadRows::Row>& Rows() {
  static std::unordered_map<std::string, PreloadRows::Row> rows;
  return rows;
}

}  // namespace

void PreloadRows::Add(const std::string& module, const std::string& function, Row row) {
  // Adding the same function again replaces its row.
  Rows()[module + "." + function] = std::move(row);
}
bool PreloadRows::Has(const std::string& module, const std::string& function) {
  return Rows().contains(module + "." + function);
}
void PreloadRows::Run(const std::string& module, const std::string& function, BattlePreloadBatch& batch, const Json& params,
                      const std::optional<SkinReplaceInfo>& skin) {
  const auto row = Rows().find(module + "." + function);
  if (row != Rows().end()) row->second(batch, params, skin);
}

}  // namespace zarn
