#pragma once

#include <vector>

#include "engine/scene/named_object.h"

namespace zarn {

// Objects between the end of their life and the end of their storage. Whatever was destroyed in a frame
// stays in memory until the frame ends, because its own code may be running.
class Destruction {
 public:
  static void Defer(Ptr<NamedObject> object);  // until EndFrame
  static void Bury(Own<NamedObject> object);   // its life has ended

  // Must not run inside a callback.
  static void EndFrame();

 private:
  static std::vector<Ptr<NamedObject>> deferred;
  static std::vector<Own<NamedObject>> buried;
};

}  // namespace zarn
