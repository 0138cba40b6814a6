#pragma once

#include <memory>
#include <string>

#include "app/account/services/network_loader.h"
#include "engine/core/ordered_map.h"

namespace orvane::orvservice::list {
class World;
}

namespace zarn {

// Learns of the world that the player belongs to: where its services are, and what is switched on there.
class ServiceLoader : public NetworkLoader {
 public:
  ServiceLoader() : NetworkLoader("ServiceLoader", "services") {}

  std::shared_ptr<::orvane::orvservice::list::World> World;  // null until it is known
  int64_t ServerOpenTime = INT64_MIN;                        // Unix seconds; closed until then

  Task<> LoadAsync(CancellationToken token) override;
  bool GetSwitch(const std::string& name) const;
  PROPERTY bool IsServerClosed() const;

 private:
  void Apply(const ::orvane::orvservice::list::World& world);

  OrderedMap<std::string, bool> switches;
};

}  // namespace zarn
