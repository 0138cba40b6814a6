#pragma once

#include <span>

#include "app/battle/action/expression/expression.h"

namespace zarn {

// All operators; the order decides nothing.
std::span<const LibNodeFuncDesc> ExpressionOperators();

}  // namespace zarn
