/*
 * Keeps one fetcher of the patch manager reserved across waits: the constructor enters it in the
 * manager's leased list, which AcquireRemoteFetcher skips, and the destructor takes it out.
 */
#pragma once

#include <algorithm>

#include "net/patch/patch_manager.h"
#include "net/rest/rest_manager.h"

namespace zarn::Moxa::Asset {

// A fetcher that nobody else gets for as long as this lives.
class PatchManager::FetcherLease {
 public:
  // The members are set in the order of their declaration, so manager is ready before fetcher asks
  // it.
  explicit FetcherLease(Ref<PatchManager> owner) : manager(std::move(owner)), fetcher(manager->AcquireRemoteFetcher()) {
    manager->leased.push_back(fetcher);
    const auto transfers = Network::Rest::RestManager::Instance();
    if (transfers && manager->m_enableBackgroundDownload) awake = transfers->StayAwake();
  }
  ~FetcherLease() { std::erase(manager->leased, fetcher); }
  FetcherLease(const FetcherLease&) = delete;

  Network::RemoteFetcher* operator->() const { return fetcher.operator->(); }
  const Fetcher& Get() const { return fetcher; }

 private:
  const Ref<PatchManager> manager;
  const Fetcher fetcher;
  std::shared_ptr<void> awake;
};

}  // namespace zarn::Moxa::Asset
