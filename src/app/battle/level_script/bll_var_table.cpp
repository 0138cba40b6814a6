/*
 * Looks values up through a chain of tables, and fills a new table with the components that an
 * object refers to.
 */
#include "app/battle/level_script/bll_var_table.h"

#include "engine/scene/game_object.h"
#include "host/utility/component_ref.h"

namespace zarn {

Any BLLVarTable::Get(const std::string& key) const {
  Any own = ParamSet.Get(key);
  // A value here hides the parent's of the same name. The chain must not form a ring, or a missing
  // key would recurse without end.
  return own.IsNone() && ParentContext ? ParentContext->Get(key) : own;
}

Own<BLLVarTable> BLLVarTable::Of(const GameObject& object) {
  Own<BLLVarTable> table = MakeOwn<BLLVarTable>(object.name());
  if (const auto references = object.GetComponent<ComponentRef>()) {
    for (const ControlRef& reference : references->GetEnumeratorWithDepth(0))
      table->Set("$" + reference.Name, reference.Comp);
  }
  return table;
}

}  // namespace zarn
