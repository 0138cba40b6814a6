#pragma once

#include <string>

#include "net/rest/rest_manager.h"

namespace zarn::Engine::Network {

// Tells the RestManager where services are. `services` is a map from names to messages with `urls`, the first of which
// counts; a service without any stays where it was.
void SetServiceAddresses(const auto& services) {
  const auto manager = Moxa::Network::Rest::RestManager::Instance();
  if (!manager) return;
  for (const auto& [name, service] : services) {
    if (!service.urls().empty()) manager->GetService(name)->Url = service.urls(0);
  }
}

}  // namespace zarn::Engine::Network
