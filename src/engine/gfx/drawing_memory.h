#pragma once

#include <memory_resource>

namespace zarn {

// For what each frame needs again while it is drawn: what is given back stays here, and the heap isn't asked. On the main
// thread only.
std::pmr::memory_resource& DrawingMemory();

}  // namespace zarn
