#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/cancellation.h"
#include "framework/core/singleton_behaviour.h"

namespace zarn::Moxa::Core {

// The path of a template that is loaded through the asset manager.
struct AssetReference {
  AssetReference(std::string refPath = {}) : m_refPath(std::move(refPath)) {}
  std::string m_refPath;
};

// A manager raises this when those behind it must not start either.
ZARN_ERROR(InitFailedException, Error);

// Starts the managers in their configured order, each one when the one before is ready, and stops them in
// reverse. The list is data of its template.
class SingletonOrganizer : public SingletonBehaviour<SingletonOrganizer>, public IAsyncInitSingleton {
 public:
  std::vector<Ptr<GameObject>> m_basements;  // first these
  std::vector<AssetReference> m_dynamics;    // then these, through the asset manager

  Task<> InitAsync() override;
  void UninitSingletons();
  void ReleaseCache() override;
  // Takes a manager's object in; null when it has no manager.
  Ptr<ISingletonBehaviour> RegsiterInstance(Ptr<GameObject> go);

 private:
  class Statistics;

  Task<> StartBasements(Ref<SingletonOrganizer> self, CancellationToken token, Statistics& statistics);
  Task<> StartDynamics(Ref<SingletonOrganizer> self, CancellationToken token, Statistics& statistics);

  std::vector<Ptr<ISingletonBehaviour>> m_instances;
  std::optional<CancellationSource> cancellation;
};

}  // namespace zarn::Moxa::Core
