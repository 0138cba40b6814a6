#pragma once

#include <optional>
#include <string>

#include "engine/core/cancellation.h"
#include "engine/core/task.h"
#include "framework/core/delegated_behaviour.h"

namespace zarn {

// Something that the client loads once from a service, and can't go online without.
class NetworkLoader : public Moxa::Core::DelegatedBehaviour {
 public:
  // Nothing when it is loaded; throws when that fails.
  virtual Task<> LoadAsync(CancellationToken token) = 0;
  // Loads in the background. When that fails the player is asked to look after the network, and then it tries again.
  void EnsureLoadAsync();
  // True once it is loaded, however long that takes.
  Task<bool> GetResultAsync() const { return serviceLoadTcs.GetTask(); }

  HIDDEN void OnDestroy() override;

 protected:
  explicit NetworkLoader(const char* name, const char* content) : name(name), content(content) {}

  Task<bool> TryLoad();
  void Complete() const { serviceLoadTcs.TrySetResult(true); }

 private:
  Task<> LoadOrAsk();

  const char *const name, *const content;  // for messages
  std::optional<CancellationSource> cancellationTokenSource;
  TaskSource<bool> serviceLoadTcs;
};

}  // namespace zarn
