#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/account/services/network_loader.h"

namespace orvane::orvservice::locale {
class Entry;
class Locale;
}  // namespace orvane::orvservice::locale

namespace zarn {

// Learns where the services of the player's region are, from one of the addresses that the client was built with.
class LocaleLoader : public NetworkLoader {
 public:
  LocaleLoader() : NetworkLoader("LocaleLoader", "locale") {}

  static inline std::string UpdataUrl;  // of updates, as the list of services has it; it goes before the locale's
  static inline std::string CNServerId = "301";  // an entry that isn't for this build

  std::shared_ptr<::orvane::orvservice::locale::Locale> Locale;
  std::shared_ptr<::orvane::orvservice::locale::Entry> Entry;  // the chosen one; null until then
  std::string LocaleResponseHeadersJson;

  // Without any address the game is played without services.
  static std::vector<std::string> Addresses();
  static bool HasServices() { return !Addresses().empty(); }
  static void ResetUpdataUrl() { UpdataUrl.clear(); }

  Task<> LoadAsync(CancellationToken token) override;
  Task<bool> TryLoadAsync() { return TryLoad(); }

 private:
  bool Process(const std::string& body);
  void Apply(const ::orvane::orvservice::locale::Entry& entry);
};

}  // namespace zarn
