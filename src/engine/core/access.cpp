/*
 * Throws the errors of checked container access, each with the key quoted in its message.
 */
#include "engine/core/access.h"

namespace zarn {

void ThrowKeyNotFound(std::string_view key) { throw KeyNotFoundError("There is no key '" + std::string(key) + "'"); }
void ThrowDuplicateKey(std::string_view key) {
  throw DuplicateKeyError("The key '" + std::string(key) + "' is there already");
}

}  // namespace zarn
