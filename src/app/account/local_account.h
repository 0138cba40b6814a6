#pragma once

#include <string>

namespace zarn {

// The id under which settings and saves are kept while nobody is signed in.
struct LocalAccount {
  static std::string Id();
};

}  // namespace zarn
