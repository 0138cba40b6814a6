#pragma once

#include <memory>
#include <string_view>

#include "app/battle/action/expression/expression.h"

namespace zarn {

// The tree of an expression; FormatError for what is none.
std::unique_ptr<ExpressionNode> ParseExpression(std::string_view text);

// Reckons out what never changes. Functions that fail do so here.
void FoldConstants(std::unique_ptr<ExpressionNode>& node);

}  // namespace zarn
