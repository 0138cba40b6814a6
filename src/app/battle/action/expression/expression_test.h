#pragma once

#include <string>

#include "engine/core/list.h"
#include "engine/gfx/color.h"
#include "engine/scene/component.h"

namespace zarn {

struct TestPair {
  std::string Exp = "SinA(30)";
  std::string ExpectedResult;
  std::string Result;  // or what went wrong

  void Recalc(bool optimize);
  PROPERTY Color ResultColor() const;  // white when it is as expected, else red
};

// Evaluates expressions as an object starts, for authors who try the language.
class ExpressionTest : public Component {
 public:
  bool Optimize = false;
  List<TestPair> Tests;

  HIDDEN void Start() override;
};

}  // namespace zarn
