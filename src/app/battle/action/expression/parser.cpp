/*
 * Turns the text of an expression into a tree of nodes and can replace its constant parts by their
 * values. The text is cut into tokens, and ranges of them are split recursively, at the loosest
 * operator, at the commas of a call or inside a pair of brackets, until single tokens remain.
 * Names are looked up while parsing, so the libraries have to be registered before. What can't be
 * parsed throws, so no half-built tree gets out.
 */
#include "app/battle/action/expression/parser.h"

#include <array>
#include <span>

#include "app/battle/action/expression/tokenizer.h"
#include "engine/core/error.h"
#include "engine/core/format.h"
#include "engine/core/number.h"
#include "framework/debug/log_tool.h"

namespace zarn {
namespace {

using Node = std::unique_ptr<ExpressionNode>;

// The only node that counts as constant, and what folding puts in place of a calculation.
class ConstNode : public ExpressionNode {
 public:
  explicit ConstNode(ExpValue value) : value(std::move(value)) {}
  void Eval(ExpValue& result) const override { result = value; }
  std::string ToString() const override { return value.ToString(); }
  bool IsConstant() const override { return true; }

 private:
  const ExpValue value;
};

class CalculateNode : public ExpressionNode {
 public:
  CalculateNode(const LibNodeFuncDesc& function, std::vector<Node> children)
      : function(function), children(std::move(children)) {}

  // All operands are evaluated, whatever comes out: random draws among them count.
  void Eval(ExpValue& result) const override {
    if (children.size() <= Few) {
      std::array<ExpValue, Few> operands;
      return EvalWith(operands, result);
    }
    std::vector<ExpValue> operands(children.size());
    EvalWith(operands, result);
  }

  std::string ToString() const override {
    std::string text = function.ToString() + "(";
    for (const Node& child : children) text += (&child == children.data() ? "" : ", ") + child->ToString();
    return text + ")";
  }

  // False even if all operands are constant; folding has to replace the node first.
  bool IsConstant() const override { return false; }

  bool Fold() {
    // Ends the descent as well: in Random(1 + 2) the sum isn't folded either.
    if (!function.IsDefinitiveFunc) return false;
    // Starts as true so that a definitive function without operands, such as Pi, can be folded.
    bool isConstant = true;
    // Doesn't stop at the first operand that varies, so the others still get folded: in GX *
    // Abs(-2) the right side becomes 2 though the product stays.
    for (Node& child : children) {
      FoldConstants(child);
      isConstant &= child->IsConstant();
    }
    return isConstant;
  }

 private:
  static constexpr size_t Few = 3;  // in the frame: a script among the operands may evaluate this very node

  void EvalWith(std::span<ExpValue> operands, ExpValue& result) const {
    for (size_t i = 0; i < children.size(); ++i) children[i]->Eval(operands[i]);
    // Cuts the fixed array down to the real number of operands, since functions go by the count to
    // pick their form or to refuse.
    function.Func(operands.first(children.size()), result);
  }

  const LibNodeFuncDesc function;
  std::vector<Node> children;
};

// Works on ranges of indexes into one fixed list of tokens, so the recursion copies no tokens and
// keeps no position of its own.
class Parser {
 public:
  explicit Parser(std::vector<ExpressionToken> tokens) : tokens(std::move(tokens)) {}

  // The tokens from `from` up to the one before `end`.
  Node Parse(size_t from, size_t end) const {
    if (end - from == 1) return Single(tokens[from]);
    // Has to come before Call: f(1) + g(2) also starts with a name and a bracket and ends with a
    // bracket, and would pass for one call of f.
    if (Node node = Operation(from, end)) return node;
    if (Node node = Call(from, end)) return node;
    // The brackets must be one pair, which (1) (2) fails. An empty range, such as the left side of
    // "* 3", gets past all attempts and ends in the failure below.
    if (end > from && IsBracket(from, "(") && CloseOf(from) == end - 1) return Parse(from + 1, end - 1);
    std::string form;
    for (size_t i = from; i < end; ++i) form += tokens[i].Content;
    Fail("Unknown form of expression: {0} at {1}", form, PositionAt(from));
  }

 private:
  struct MainOperator {
    size_t index = 0;
    const LibNodeFuncDesc* function = nullptr;
  };

  template <class... A> [[noreturn]] static void Fail(std::string_view pattern, const A&... values) {
    throw FormatError(Format(pattern, values...));
  }

  static Node Single(const ExpressionToken& token) {
    if (token.TType == TokenType::StringValue) return std::make_unique<ConstNode>(token.Content);
    if (token.TType == TokenType::Number) return Number(token);
    if (token.TType == TokenType::Word) {
      // Only getters pass as bare names; a function without its brackets fails here.
      if (const auto* getter = ParserContext::FindGetter(token.Content)) {
        return std::make_unique<CalculateNode>(*getter, std::vector<Node>());
      }
    }
    Fail("Unknown value \"{0}\" at {1}", token.Content, token.SourcePosition);
  }

  static Node Number(const ExpressionToken& token) {
    // The dot decides the type: 2 is an Int and 2.0 a fixed-point number. What neither conversion
    // takes reaches the failure at the end.
    if (token.Content.find('.') == std::string::npos) {
      if (const auto number = ParseInt(token.Content)) return std::make_unique<ConstNode>(*number);
    } else {
      try {
        return std::make_unique<ConstNode>(Fp::Convert(token.Content));
      } catch (const Error& error) {
        Moxa::Debug::LogTool::LogError(
            {}, Format("Converting Fp value from string failed, Target string is {0}, err msg: {1}", token.Content,
                       error.what()));
      }
    }
    Fail("Invalid format {0} at {1}", token.Content, token.SourcePosition);
  }

  Node Operation(size_t from, size_t end) const {
    const MainOperator main = FindMain(from, end);
    // An empty node tells Parse that this is no operation, so it goes on to try a call and
    // brackets.
    if (main.function == nullptr) return {};
    std::vector<Node> operands;
    if (main.function->FuncType == LibFuncType::OP3) {
      if (main.function->Name != "?") return {};
      // In a > 0 ? 1 : 2 the question mark is token 3 and the colon token 5, so the three parts
      // are tokens 0 to 2, token 4 and token 6.
      const MainOperator other = FindMain(main.index + 1, end);
      if (other.function == nullptr || other.function->Name != ":") Fail("Opr not match at {0}", PositionAt(main.index));
      operands.push_back(Parse(from, main.index));
      operands.push_back(Parse(main.index + 1, other.index));
      operands.push_back(Parse(other.index + 1, end));
    } else {
      // A prefix operator skips this and has only what stands on its right.
      if (main.function->FuncType == LibFuncType::OP2) operands.push_back(Parse(from, main.index));
      operands.push_back(Parse(main.index + 1, end));
    }
    return std::make_unique<CalculateNode>(*main.function, std::move(operands));
  }

  // The last operator among those that bind loosest: so operators of one priority group from the left. Of
  // several before one operand it is the first.
  MainOperator FindMain(size_t from, size_t end) const {
    MainOperator best;
    // Stops before the last token, because an operator there would have no right operand.
    for (size_t i = from; i + 1 < end; ++i) {
      while (i + 1 < end && IsBracket(i, "(")) i = CloseOf(i) + 1;
      if (i + 1 >= end) break;
      if (tokens[i].TType != TokenType::Operator) continue;
      // In 3 - -2 the second minus follows an operator and so is a prefix. Brackets and commas
      // need no case, as what they enclose is parsed as a range of its own.
      const bool isPrefix = i == from || tokens[i - 1].TType == TokenType::Operator;
      const LibNodeFuncDesc* function = FindOperator(tokens[i], isPrefix);
      // Keeps a later prefix from replacing an earlier one of the same priority: in !-x the minus
      // counts as 7 against 6, so the split stays at the exclamation mark.
      const int32_t margin = function->FuncType == LibFuncType::OP1 ? 1 : 0;
      if (best.function == nullptr || function->Prior + margin <= best.function->Prior) best = {i, function};
    }
    return best;
  }

  static const LibNodeFuncDesc* FindOperator(const ExpressionToken& token, bool isPrefix) {
    // Tried first for a prefix, since the minus exists in both kinds.
    const LibNodeFuncDesc* found = isPrefix ? ParserContext::FindOperator(LibFuncType::OP1, token.Content) : nullptr;
    if (!found) found = ParserContext::FindOperator(LibFuncType::OP2, token.Content);
    if (!found) found = ParserContext::FindOperator(LibFuncType::OP3, token.Content);
    if (!found) Fail("Unknown token \"{0}\" at {1} ", token.Content, token.SourcePosition);
    return found;
  }

  Node Call(size_t from, size_t end) const {
    const bool isCall = end - from >= 3 && end > from && tokens[from].TType == TokenType::Word && IsBracket(from + 1, "(") &&
                        IsBracket(end - 1, ")");
    if (!isCall) return {};
    const std::string& name = tokens[from].Content;
    const LibNodeFuncDesc* function = ParserContext::FindFunc(name);
    // Lets a getter be called with arguments, though it also works as a bare name.
    if (!function) function = ParserContext::FindGetter(name);
    if (!function) Fail("Unknown function \"{0}\" at {1}", name, PositionAt(from));

    std::vector<Node> arguments;
    size_t start = from + 2;
    const size_t close = end - 1;
    for (size_t i = start; i < close; ++i) {
      if (IsBracket(i, "(")) {
        // Jumps over nested brackets so that their commas don't count: f(g(1, 2), 3) has two
        // arguments.
        i = CloseOf(i);
      } else if (tokens[i].TType == TokenType::Comma) {
        if (i == start) Fail("Unexpected comma at {0}", PositionAt(i));
        arguments.push_back(Parse(start, i));
        start = i + 1;
      }
    }
    // With f() nothing lies between the brackets, and the function gets no arguments.
    if (start < close) arguments.push_back(Parse(start, close));
    return std::make_unique<CalculateNode>(*function, std::move(arguments));
  }

  bool IsBracket(size_t index, std::string_view which) const {
    // The bounds test lets callers ask about the token after the current one without checking
    // first.
    return index < tokens.size() && tokens[index].TType == TokenType::Brancket && tokens[index].Content == which;
  }

  size_t CloseOf(size_t open) const {
    int depth = 0;
    for (size_t i = open; i < tokens.size(); ++i) {
      if (IsBracket(i, "(")) ++depth;
      // For ((1)) the depth goes 1, 2, 1, 0, so the bracket at index 0 closes at index 4.
      if (IsBracket(i, ")") && --depth == 0) return i;
    }
    Fail("Cant close brancket at {0}", PositionAt(open));
  }

  // Behind the last token when an operator has nothing on its right.
  size_t PositionAt(size_t index) const { return index < tokens.size() ? tokens[index].SourcePosition : 0; }

  const std::vector<ExpressionToken> tokens;
};

}  // namespace

std::unique_ptr<ExpressionNode> ParseExpression(std::string_view text) {
  std::vector<ExpressionToken> tokens = Tokenize(text);
  // Taken before the tokens are moved into the parser, after which the list can't be relied on.
  const size_t count = tokens.size();
  if (count == 0) return std::make_unique<ConstNode>(0);
  return Parser(std::move(tokens)).Parse(0, count);
}

void FoldConstants(std::unique_ptr<ExpressionNode>& node) {
  auto* calculation = dynamic_cast<CalculateNode*>(node.get());
  // Fold has already folded the operands in place when it returns, even if this node itself has to
  // stay.
  if (calculation == nullptr || !calculation->Fold()) return;
  ExpValue value;
  node->Eval(value);
  // Destroys the calculation, so its pointer is invalid from here on. Should the evaluation above
  // throw, the old node is still in place.
  node = std::make_unique<ConstNode>(value);
}

}  // namespace zarn
