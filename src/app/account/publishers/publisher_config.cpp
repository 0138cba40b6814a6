/*
 * Searches the entries for the given publisher first and for Publisher_Orvane second, and returns
 * a pointer into Entries, which the asset goes on owning.
 */
#include "app/account/publishers/publisher_config.h"

#include <algorithm>

#include "framework/native/native_interface.h"

namespace zarn {

const PublisherConfigEntry* PublisherConfig::GetConfig(int32_t publisherId) const {
  for (const int32_t id : {publisherId, Moxa::Native::NativeInterface::Publisher_Orvane}) {
    const auto found = std::ranges::find(Entries, id, &PublisherConfigEntry::PublisherId);
    if (found != Entries.end()) return &*found;
  }
  return nullptr;
}

}  // namespace zarn
