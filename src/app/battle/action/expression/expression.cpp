/*
 * Keeps the functions that expressions can name, parses texts into trees and evaluates them.
 * GetExpression first sees to it that the function tables are filled, then parses a text on its
 * first request and hands out the same object afterwards; Eval runs its tree. A zarn::Error thrown
 * while parsing or evaluating is logged and kept in Error instead of reaching the caller. Tables
 * and cache are shared by the whole program and take no lock, so they must not be used from
 * several threads at once.
 */
#include "app/battle/action/expression/expression.h"

#include "app/battle/action/expression/operators.h"
#include "app/battle/action/expression/parser.h"
#include "engine/core/error.h"
#include "engine/core/format.h"
#include "framework/debug/log_tool.h"

namespace zarn {
namespace {

struct Libraries {
  // Separate maps, so a function and a getter may have the same name.
  std::unordered_map<std::string, LibNodeFuncDesc> functions, getters;
};

Libraries& Known() {
  static Libraries known;
  return known;
}

// The key is the exact text, so "a+b" and "a + b" are two entries.
std::unordered_map<std::string, Ref<Expression>>& Cache() {
  static std::unordered_map<std::string, Ref<Expression>> cache;
  return cache;
}

// Fills the tables at first use. The steps of ReInit must go through Known instead, because Inited
// is still false during the first run and Ready would start ReInit again without end.
Libraries& Ready() {
  if (!ExpressionCache::Inited) ExpressionCache::ReInit();
  return Known();
}

// The pointer leads into the map. It survives later insertions, but not ReInit, which replaces the
// tables.
const LibNodeFuncDesc* FindIn(const std::unordered_map<std::string, LibNodeFuncDesc>& map, const std::string& name) {
  const auto found = map.find(name);
  return found == map.end() ? nullptr : &found->second;
}

}  // namespace

void ParserContext::InitAllFuncs() { Known() = {}; }

void ParserContext::RegisterLib(const std::vector<LibNodeFuncDesc>& library) {
  for (const LibNodeFuncDesc& function : library) {
    const bool isGetter = function.FuncType == LibFuncType::GetValue;
    // Operators are not kept in these tables; FindOperator searches its own list.
    if (!isGetter && function.FuncType != LibFuncType::Call) continue;
    auto& map = isGetter ? Known().getters : Known().functions;
    // emplace leaves an existing entry alone and reports false, so a name repeated within a table
    // throws, even from another library. That is why ReInit empties the tables before it
    // registers.
    if (!map.emplace(function.Name, function).second) throw DuplicateKeyError("Twice in expressions: " + function.Name);
  }
}

const LibNodeFuncDesc* ParserContext::FindFunc(const std::string& name) { return FindIn(Ready().functions, name); }

const LibNodeFuncDesc* ParserContext::FindGetter(const std::string& name) { return FindIn(Ready().getters, name); }

// Compares the kind as well as the symbol, so one symbol can stand for operators of different
// kinds.
const LibNodeFuncDesc* ParserContext::FindOperator(LibFuncType type, std::string_view symbol) {
  for (const LibNodeFuncDesc& candidate : ExpressionOperators()) {
    if (candidate.FuncType == type && candidate.Name == symbol) return &candidate;
  }
  return nullptr;
}

// Judges single characters, so both parts of ">=" pass one by one.
bool ParserContext::IsOpChar(char character) {
  return std::string_view("+-*/%^>=<!&|?:").find(character) != std::string_view::npos;
}

bool Expression::Parse(const std::string& text, bool optimize) {
  // Dropped first, so that if ParseExpression throws, the tree of an earlier text does not remain
  // in use.
  root = nullptr;
  try {
    root = ParseExpression(text);
    if (optimize) FoldConstants(root);
    Error.clear();
    return true;
  } catch (const zarn::Error& error) {
    ExpressionLogger::Error(Format("Error parsing: [ {0} ], with exception \n{1}\n", text, error.what()));
    // Inside this class Error is the message string, so the exception type needs its zarn::
    // prefix.
    Error = error.what();
    return false;
  }
}

void Expression::Eval(ExpValue& result) {
  // Without a tree, result keeps what the caller put there.
  if (!root) return;
  try {
    root->Eval(result);
  } catch (const zarn::Error& error) {
    ExpressionLogger::Error(Format("Error evaluating: [ {0} ], with exception \n{1}\n", root->ToString(), error.what()));
    // Stays set until a later Parse succeeds; a successful Eval does not clear it.
    Error = error.what();
  }
}

std::string Expression::ToString() const { return root ? root->ToString() : std::string(); }

void ExpressionCache::ReInit() {
  ParserContext::InitAllFuncs();
  ParserContext::RegisterLib(LibraryMath());
  ParserContext::RegisterLib(LibraryGame());
  ParserContext::RegisterLib(LibraryGameModes());
  // The trees were parsed against the old tables, so each text has to be parsed anew. Refs handed
  // out before keep their old object.
  Cache().clear();
  // Set last: if registering throws during the first run, the next use starts over with empty
  // tables.
  Inited = true;
  ExpressionLogger::ErrorCallBack = [](const std::string& message) { Moxa::Debug::LogTool::LogError({}, message); };
}

Ref<Expression> ExpressionCache::GetExpression(const std::string& text) {
  Ready();  // before anything stands in the cache, which this may empty
  Ref<Expression>& cached = Cache()[text];
  if (!cached) {
    cached = MakeRef<Expression>();
    // A failed parse stays in the cache too, so the same text is not parsed and logged again until
    // ReInit.
    cached->Parse(text, true);
  }
  return cached;
}

void ExpressionLogger::Info(const std::string& message) {
  if (InfoCallBack) InfoCallBack(message);
}

// Without a callback the message is dropped; ReInit installs one that writes to the log.
void ExpressionLogger::Error(const std::string& message) {
  if (ErrorCallBack) ErrorCallBack(message);
}

}  // namespace zarn
