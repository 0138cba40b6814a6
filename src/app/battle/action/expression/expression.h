#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "app/battle/action/expression/exp_value.h"
#include "engine/core/pointers.h"

namespace zarn {

// An operator or a function of the expression language. It reads its arguments and writes its result; what
// writes nothing gives 0.
class LibNodeFuncDesc {
 public:
  using LibFunc = void (*)(const ExpArguments& arguments, ExpValue& result);

  LibFuncType FuncType = LibFuncType::Call;
  std::string Name;
  HIDDEN LibFunc Func = nullptr;
  int32_t Prior = 0;             // a higher one binds tighter
  bool IsDefinitiveFunc = false;  // the result depends on nothing but the arguments

  std::string ToString() const { return "[" + Name + "]"; }
};

// Functions by kind and name: those that are called, f(x), and those that are bare names, Pi.
class HIDDEN ParserContext {
 public:
  static void InitAllFuncs();  // operators alone
  static void RegisterLib(const std::vector<LibNodeFuncDesc>& library);
  static const LibNodeFuncDesc* FindFunc(const std::string& name);
  static const LibNodeFuncDesc* FindGetter(const std::string& name);
  static const LibNodeFuncDesc* FindOperator(LibFuncType type, std::string_view symbol);
  static bool IsOpChar(char character);
};

class HIDDEN ExpressionNode {
 public:
  virtual ~ExpressionNode() = default;
  virtual void Eval(ExpValue& result) const = 0;
  virtual std::string ToString() const = 0;
  virtual bool IsConstant() const = 0;
};

// A text of the expression language, parsed.
class Expression : public Object {
 public:
  std::string Error;  // of the last parse or evaluation that failed

  bool Parse(const std::string& text, bool optimize);
  void Eval(ExpValue& result);  // leaves the result as it is when there is nothing to evaluate
  std::string ToString() const;

 private:
  std::unique_ptr<ExpressionNode> root;
};

// Each text is parsed once in the life of the process.
struct ExpressionCache {
  static inline bool Inited = false;

  static void ReInit();  // the first expression does so, too
  static Ref<Expression> GetExpression(const std::string& text);
};

// Where the language reports faults.
struct ExpressionLogger {
  HIDDEN static inline std::function<void(const std::string&)> InfoCallBack, ErrorCallBack;
  static void Info(const std::string& message);
  static void Error(const std::string& message);
};

HIDDEN std::vector<LibNodeFuncDesc> LibraryMath();
HIDDEN std::vector<LibNodeFuncDesc> LibraryGame();
HIDDEN std::vector<LibNodeFuncDesc> LibraryGameModes();

}  // namespace zarn
