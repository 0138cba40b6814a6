#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/any.h"
#include "engine/core/json.h"
#include "engine/core/ordered_map.h"
#include "framework/core/singleton_behaviour.h"
#include "net/patch/patch_records.h"
#include "net/rest/remote_fetcher.h"

namespace zarn::Moxa::Asset {

// Brings the installed content up to date, and the program's own package where the system has such. Scripts
// decide on each step; they learn of every outcome by an event that begins with "Patch/".
//
// Archives hold scripts, and content servers belong to others. So the build's `UpdateKey` decides what is installed: with
// one, each archive needs its signature beside it, and may not be older than what is there.
//
//   FetchPatchInfo → "Patch/Info" → StartDownload → "Patch/Downloaded" → StartUnzip → "Patch/Unzip"
class PatchManager : public Core::SingletonBehaviour<PatchManager> {
 public:
  using Fetcher = Ptr<Network::RemoteFetcher>;
  using Archive = Ref<ClientUpdateDataTypePatchZip>;

  std::string host;  // of the update service
  OrderedMap<std::string, Any> patchRequestParams;
  std::vector<Archive> basePatchEntry;  // to be downloaded
  int32_t m_maxDownloadThreads = 1;
  bool m_enableBackgroundDownload = true;  // downloads go on while the game isn't seen
  PatchInfoMeta LocalPatchInfo;
  Ref<PatchDownloadContext> downloadContext;
  Ref<PatchApkDiffResponse> apkDiffResponse;
  int64_t TotalBytesToDownload = 0;

  void InitFetchParameters();
  void FetchPatchInfo();
  void ProcessPatchInfo(Fetcher fetcher);

  void StartDownload();
  Ref<PatchDownloadContext> DownloadPatches(std::vector<Archive> entries);
  HIDDEN Task<Archive> DownloadSinglePatch(Ref<PatchDownloadContext> context, Archive entry, Limiter limiter);
  void NotifyDownloadProgress();
  static int64_t CalculateChecksum(const std::string& path);
  // Deletes a file that is not the wanted one.
  static Task<bool> VerifyChecksum(std::string path, int64_t target);

  void StartUnzip();
  Task<bool> UnzipPatches(Ref<PatchDownloadContext> context, std::string folder);
  static Task<bool> UnzipSinglePatch(std::string archive, std::string folder);

  static std::string ResolvePatchItemTag(const Json& item);
  bool IsPatchDownloaded(const std::string& tag) const;
  bool UpdatePatchInfoMeta(Archive entry);
  bool SavePatchInfoMeta();  // false when it can't be written, which is logged
  void CleanPatchInfoMeta();

  Fetcher AcquireRemoteFetcher();
  Task<Fetcher> StartRemoteFetcher(std::string url);

  // The program's own package.
  void FetchPackageInfo();
  void ProcessPackageInfo(Fetcher fetcher);
  void FetchApkDiffInfo();
  void DownloadApkDiff();
  Task<bool> PerformDownloadApkDiff(Ref<PatchApkDiffResponse> diff);
  void OnNativeEvent(const std::string& name, const std::string& json);
  void CleanApkDiff();

  HIDDEN void OnApplicationPause(bool paused) override;

 protected:
  void InitSingleton() override;

 private:
  class FetcherLease;

  void ReadPatchInfoMeta();
  static bool UnlockPatches();
  void ReadPatchReply(const Json& reply);
  bool IsBehindInstalled(int32_t version) const;
  Task<> RequestPatchInfo();
  int64_t LargestDownload(int64_t announced) const;  // 0: no matter how large
  Task<bool> DownloadFromServers(Archive entry);
  Task<std::string> FetchSignature(std::string address);

  OrderedMap<std::string, Any> PackageParameters() const;
  Task<> RequestPackageInfo();
  Task<> RequestApkDiff();
  Task<> BringNewPackage();
  Task<> CheckNewPackage();

  // From the update service.
  Task<Network::FetchResult> Ask(std::string path, OrderedMap<std::string, Any> parameters, Fetcher fetcher);

  std::string updateKey;        // of the build; empty: whatever the service names is installed
  std::vector<Fetcher> leased;  // taken by something that has not finished, though they may not work right now
};

}  // namespace zarn::Moxa::Asset
