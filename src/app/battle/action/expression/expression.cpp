#include "app/battle/action/expression/expression.h"

#include "app/battle/not_built.h"

namespace zarn {

void ParserContext::InitAllFuncs() { ThrowNotBuilt("ParserContext.InitAllFuncs"); }
void ParserContext::RegisterLib(const std::vector<LibNodeFuncDesc>&) { ThrowNotBuilt("ParserContext.RegisterLib"); }
const LibNodeFuncDesc* ParserContext::FindFunc(const std::string&) {
  NOT_BUILT("ParserContext.FindFunc");
  return {};
}
const LibNodeFuncDesc* ParserContext::FindGetter(const std::string&) {
  NOT_BUILT("ParserContext.FindGetter");
  return {};
}
const LibNodeFuncDesc* ParserContext::FindOperator(LibFuncType, std::string_view) {
  NOT_BUILT("ParserContext.FindOperator");
  return {};
}
bool ParserContext::IsOpChar(char) {
  NOT_BUILT("ParserContext.IsOpChar");
  return {};
}

bool Expression::Parse(const std::string&, bool) { ThrowNotBuilt("Expression.Parse"); }
void Expression::Eval(ExpValue&) { NOT_BUILT("Expression.Eval"); }
std::string Expression::ToString() const {
  NOT_BUILT("Expression.ToString");
  return {};
}

void ExpressionCache::ReInit() { ThrowNotBuilt("ExpressionCache.ReInit"); }
Ref<Expression> ExpressionCache::GetExpression(const std::string&) {
  NOT_BUILT("ExpressionCache.GetExpression");
  return {};
}

void ExpressionLogger::Info(const std::string&) { ThrowNotBuilt("ExpressionLogger.Info"); }
void ExpressionLogger::Error(const std::string&) { ThrowNotBuilt("ExpressionLogger.Error"); }

}  // namespace zarn
