/*
 * Collects controls along the chain of `CopyRefFrom`, the farthest first.
 */
#include "host/utility/component_ref.h"

#include "framework/debug/log_tool.h"

namespace zarn {

List<ControlRef> ComponentRef::GetEnumeratorWithDepth(int32_t depth) const {
  constexpr int32_t deepest = 9;
  // Depth 10 adds nothing, yet the nearer ones still return theirs.
  if (depth > deepest) {
    Moxa::Debug::LogTool::LogError("GamePlay", "loop ref suspected:" + name());
    return {};
  }
  List<ControlRef> all;
  if (CopyRefFrom) all = CopyRefFrom->GetEnumeratorWithDepth(depth + 1);
  all.insert(all.end(), ControlRefs.begin(), ControlRefs.end());
  return all;
}

}  // namespace zarn
