/*
 * Postpones destruction to the end of the frame: EndFrame first ends the deferred objects, then
 * frees the storage of the buried ones.
 */
#include "engine/scene/destruction.h"

#include "engine/core/log.h"

namespace zarn {

std::vector<Ptr<NamedObject>> Destruction::deferred;
std::vector<Own<NamedObject>> Destruction::buried;

void Destruction::Defer(Ptr<NamedObject> object) { deferred.push_back(object); }

void Destruction::Bury(Own<NamedObject> object) { buried.push_back(std::move(object)); }

void Destruction::EndFrame() {
  // By index, because a growing vector moves its elements.
  for (size_t i = 0; i < deferred.size(); ++i) {  // callbacks may add more
    try {
      if (NamedObject* object = deferred[i].Get()) object->DestroyNow();
    } catch (...) {
      Log(LogLevel::Error, "Scene", "not destroyed: " + DescribeCurrentError());
    }
  }
  deferred.clear();
  while (!buried.empty()) std::vector<Own<NamedObject>>().swap(buried);  // destructors may add more
}

}  // namespace zarn
