/*
 * Asks the update service for a new package, or for a difference to the installed one, and reports
 * outcomes to the scripts as events. For a difference, RequestApkDiff keeps the answer in
 * apkDiffResponse, and BringNewPackage, started by a separate call, downloads it and hands it to
 * the native side. The native result comes back through OnNativeEvent, and CheckNewPackage
 * compares the built file with the announced checksum before an install is requested. The steps
 * share apkDiffResponse, so the answer has to be there first.
 */
#include <cstdio>
#include <filesystem>

#include "engine/core/format.h"
#include "engine/core/main_loop.h"
#include "engine/core/text.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"
#include "framework/native/game_files.h"
#include "framework/native/native_interface.h"
#include "framework/patch/checksums.h"
#include "host/script/js_manager.h"
#include "net/patch/fetcher_lease.h"

// The part of the patch manager that replaces the program's own package.
namespace zarn::Moxa::Asset {

namespace fs = std::filesystem;
using Debug::LogTool;
using Native::NativeInterface;
using Network::FetchResult;

namespace {

void Fail(const std::string& message) { JsManager::Broadcast("Patch/ApkDiff/Error", message); }

// Both strings are taken by value, as the coroutine can outlive the caller's arguments while the
// worker reads the file. The sums are compared as text, so letter case counts, and an empty sum
// never matches, not even an empty wanted one.
Task<bool> HasMd5(std::string path, std::string wanted) {
  const std::string sum = co_await MainLoop::RunOnWorker([path] { return Md5OfFile(path); });
  co_return !sum.empty() && sum == wanted;
}

// Nothing for what is no object, or has no such member on the way.
std::optional<Json> FindData(const std::optional<std::string>& text, std::string_view member) {
  try {
    const Json reply = Json::Parse(text.value_or(""));
    // The member is copied out, because found points into reply, which ends with this block.
    if (const Json* found = reply["message"]["data"].Find(member)) return *found;
  } catch (const JsonError&) {
    // It offers nothing.
  }
  return std::nullopt;
}

}  // namespace

OrderedMap<std::string, Any> PatchManager::PackageParameters() const {
  OrderedMap<std::string, Any> parameters = patchRequestParams;
  // Replaces the build's channel in the copy; patchRequestParams keeps its own for the content
  // requests.
  parameters.insert_or_assign("channel", NativeInterface::Publisher());
  return parameters;
}

void PatchManager::FetchPackageInfo() { RequestPackageInfo().Forget(); }

Task<> PatchManager::RequestPackageInfo() {
  const Ref<PatchManager> self(this);
  const FetcherLease lease(self);
  const FetchResult result = co_await Ask("/package/", PackageParameters(), lease.Get());
  if (!self) co_return;
  if (result == FetchResult::Succeed) self->ProcessPackageInfo(lease.Get());
  else JsManager::Broadcast("Patch/PackageRemoteFetcherFailed", ToText(result));
}

void PatchManager::ProcessPackageInfo(Fetcher fetcher) {
  if (const auto package = FindData(fetcher->Text(), "package")) JsManager::Broadcast("Patch/Package", package->Write());
  else JsManager::Broadcast("Patch/Message", "NoPackage");
}

void PatchManager::FetchApkDiffInfo() { RequestApkDiff().Forget(); }

Task<> PatchManager::RequestApkDiff() {
  const Ref<PatchManager> self(this);
  const FetcherLease lease(self);
  const FetchResult result = co_await Ask("/diff/", PackageParameters(), lease.Get());
  if (!self) co_return;
  if (result != FetchResult::Succeed) {
    JsManager::Broadcast("Patch/ApkDiff/RemoteFetcherFailed", ToText(result));
    co_return;
  }
  const auto diff = FindData(lease->Text(), "diff");
  if (!diff) {
    JsManager::Broadcast("Patch/ApkDiff/Message", "NoUpdate");
    self->CleanApkDiff();
    co_return;
  }
  try {
    self->apkDiffResponse = PatchApkDiffResponse::Read(*diff);
  } catch (const Error&) {
    LogTool::LogException("Patch", std::current_exception());
    Fail("apkDiffResponse parsed error");
    co_return;
  }
  // A Ref of its own, so that a later answer may replace apkDiffResponse during the wait without
  // changing what is compared and reported here.
  const Ref<PatchApkDiffResponse> response = self->apkDiffResponse;
  fs::create_directories(PatchApkDiffResponse::SharedApkDiffPath());
  if (co_await HasMd5(response->NewApkPath, response->PackageChecksum)) {
    JsManager::Broadcast("Patch/ApkDiff/InstallRequest", response->NewApkPath);
  } else {
    JsManager::Broadcast("Patch/ApkDiff/Package", diff->Write());
  }
}

void PatchManager::DownloadApkDiff() { BringNewPackage().Forget(); }

// Does only the work that is left: a finished package goes straight to the install request, and a
// complete difference skips the download.
Task<> PatchManager::BringNewPackage() {
  const Ref<PatchManager> self(this);
  const Ref<PatchApkDiffResponse> diff = apkDiffResponse;
  if (!diff) {
    Fail("apkDiffResponse parsed error");
    co_return;
  }
  if (co_await HasMd5(diff->NewApkPath, diff->PackageChecksum)) {
    JsManager::Broadcast("Patch/ApkDiff/InstallRequest", diff->NewApkPath);
    co_return;
  }
  if (!co_await HasMd5(diff->DiffPath, diff->Checksum)) {
    std::remove(Native::FileToWrite(diff->DiffPath).c_str());
    if (!co_await self->PerformDownloadApkDiff(diff)) {
      Fail("apkdiff download failed");
      co_return;
    }
  }
  // Whatever lies here has failed the checksum above, so the native side begins without it.
  std::remove(Native::FileToWrite(diff->NewApkPath).c_str());
  JsManager::Broadcast("Patch/ApkDiff/Message", "Unzipping");
  NativeInterface::Instance()->External_PatchDiffFile(NativeInterface::External_GetSourcePath(), diff->DiffPath,
                                                      diff->NewApkPath);
}

// Tries the servers in their order until one delivers a file with the right MD5. An exception ends
// the search without asking the rest and gives false, so BringNewPackage sends its own error after
// the one from here.
Task<bool> PatchManager::PerformDownloadApkDiff(Ref<PatchApkDiffResponse> diff) {
  const Ref<PatchManager> self(this);
  TotalBytesToDownload = diff->Length;
  try {
    const FetcherLease lease(self);
    lease->m_timeout = 15'000;
    lease->m_outputPath = diff->DiffPath;
    lease->m_largestBody = LargestDownload(diff->Length);
    lease->OnDownloadProgress.Add([diff](const Fetcher& fetcher) {
      // 100 of 400 bytes give 0.25. The lower bound of 1 keeps an announced length of 0 from
      // becoming the divisor.
      const double part =
          static_cast<double>(fetcher->DownloadedBytes()) / static_cast<double>(std::max<int64_t>(1, diff->Length));
      JsManager::Broadcast("Patch/ApkDiff/DownloadProgress", Format("{0}", part));
    });
    for (const PatchCdnInfo& server : diff->cdnInfo) {
      const FetchResult result = co_await lease->StartFetch(server.cdn + diff->Url, {}, "GET", {}, false);
      if (result == FetchResult::Succeed && co_await HasMd5(diff->DiffPath, diff->Checksum)) co_return true;
    }
  } catch (const std::exception& error) {
    Fail(Format("Patch download Exception: {0}", error.what()));
    LogTool::LogException("PatchDownloadApkDiff", std::current_exception());
  }
  co_return false;
}

void PatchManager::OnNativeEvent(const std::string& name, const std::string& json) {
  if (name != "ApkDiff/PatchDone") return;
  if (!apkDiffResponse) return Fail("apkDiffResponse parsed error");
  const int32_t error = Json::Parse(json).At("error").ToInt();
  // An error of 0 isn't enough for an install request; the file still has to pass its MD5.
  if (error == 0) CheckNewPackage().Forget();
  else Fail(Format("Patch error:{0}", error));
}

Task<> PatchManager::CheckNewPackage() {
  const Ref<PatchApkDiffResponse> diff = apkDiffResponse;
  JsManager::Broadcast("Patch/ApkDiff/Message", "Validate");
  if (co_await HasMd5(diff->NewApkPath, diff->PackageChecksum)) {
    JsManager::Broadcast("Patch/ApkDiff/InstallRequest", diff->NewApkPath);
  } else {
    Fail("apkdiff patch checksum failed");
  }
}

// Packages that are not newer than the installed one are of no use any more.
void PatchManager::CleanApkDiff() {
  const std::string folder = PatchApkDiffResponse::SharedApkDiffPath();
  if (!fs::exists(folder)) return;
  try {
    const std::string version = AssetManagerBase::Instance()->VersionInfo.AppVersion.value_or("");
    const int32_t installed = Json::Number(version.substr(version.rfind('.') + 1)).ToInt();
    // The listing is finished before the first removal, as a directory iterator need not cope with
    // files that vanish under it.
    const std::vector<fs::directory_entry> files(fs::directory_iterator(folder), fs::directory_iterator{});
    for (const fs::directory_entry& file : files) {
      if (NativeInterface::External_GetVersionCodeFromFile(file.path()) <= installed) fs::remove(file);
    }
  } catch (const std::exception&) {
    LogTool::LogException("PatchCleanApkDiff", std::current_exception());
  }
}

}  // namespace zarn::Moxa::Asset
