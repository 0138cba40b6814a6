#pragma once

#include <cstdint>
#include <string>

#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"

namespace zarn {

// What the menus offer in the builds of one publisher.
struct PublisherConfigEntry {
  std::string PublisherName;
  int32_t PublisherId = 0;  // see NativeInterface
  bool LogoutAccount = false;
  bool DeleteAccount = false;
};

class PublisherConfig : public DataAsset {
 public:
  List<PublisherConfigEntry> Entries;

  // That of our own builds for a publisher without one; null when even that is missing.
  const PublisherConfigEntry* GetConfig(int32_t publisherId) const;
};

}  // namespace zarn
