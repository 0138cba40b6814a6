/*
 * Brings installed content up to date in three steps that the scripts start one by one.
 * RequestPatchInfo asks the service, and ReadPatchReply turns the reply into basePatchEntry,
 * leaving out what LocalPatchInfo already lists. DownloadPatches makes one task per archive, which
 * tries the content servers in turn and checks the checksum and, with a key, the signature.
 * UnzipPatches awaits those tasks in the order of the reply, installs each archive and records it
 * in the patch info file. LocalPatchInfo mirrors that file and decides what is skipped next time.
 */
#include "net/patch/patch_manager.h"

#include <cstdio>

#include "engine/core/format.h"
#include "engine/core/main_loop.h"
#include "engine/core/text.h"
#include "framework/asset/asset_hooks.h"
#include "framework/asset/asset_manager.h"
#include "framework/asset/keyed_file.h"
#include "framework/debug/log_tool.h"
#include "framework/format_constants.h"
#include "framework/native/game_files.h"
#include "framework/native/host_files.h"
#include "framework/native/host_info.h"
#include "framework/native/native_interface.h"
#include "framework/patch/checksums.h"
#include "framework/patch/folder_install.h"
#include "host/script/js_manager.h"
#include "host/script/js_util.h"
#include "net/patch/archive.h"
#include "net/patch/fetcher_lease.h"
#include "net/patch/signature.h"
#include "net/rest/http_handles.h"
#include "net/rest/secrets.h"

namespace zarn::Moxa::Asset {

using Debug::LogTool;
using Native::NativeInterface;
using Network::FetchResult;
using Network::RemoteFetcher;

namespace {

void Fail(const char* code) { JsManager::Broadcast("Patch/Error", code); }

// A missing file counts as "{}". A key turns on three things: the signature test, the refusal of
// older archives and the size limit on downloads.
std::string ReadUpdateKey() {
  const auto assets = AssetManagerBase::Instance();
  return Json::Parse(assets->GetString(assets->m_gameConstPath).value_or("{}"))["UpdateKey"].ToText();
}

void SayOnceThatNothingIsSigned() {
  static bool isSaid = false;
  if (std::exchange(isSaid, true)) return;
  LogTool::DoLog(Debug::LogLevel::Warning, "Patch", "This build has no UpdateKey, so anybody's updates are installed.");
}

// Deletes an archive of somebody else.
Task<bool> HasSignature(PatchManager::Archive entry, std::string signature, std::string key) {
  // The worker gets copies, so it doesn't depend on the entry while it runs. Both the program's
  // version and the archive's go into the test, so a signature made for another pair doesn't fit.
  const std::string path = entry->LocalPath, program = Native::HostInfo::appVersion;
  const int32_t version = entry->Version;
  if (co_await MainLoop::RunOnWorker([=] { return IsSigned(path, program, version, signature, key); })) co_return true;
  LogTool::LogError("Patch", entry->Url + " isn't signed with this build's UpdateKey, or for another version.");
  std::remove(path.c_str());
  co_return false;
}

}  // namespace

// ---- What is installed

void PatchManager::InitSingleton() {
  if (const auto scripts = JsManager::Instance(); scripts && scripts->Env()) {
    Js::JsUtil::AddJsBehaviourWithScript(&gameObject(), "Manager/TsPatchManager");
  }
  updateKey = ReadUpdateKey();
  ReadPatchInfoMeta();
  if (const auto system = NativeInterface::Instance()) {
    system->OnNativeBroadEvent.Add(
        {this, [this](const std::string& name, const std::string& json) { OnNativeEvent(name, json); }});
  } else {
    LogTool::LogError("HuaweiSdk", "NativeInterface.Instance is null, init failed!");
  }
  InitFetchParameters();
}

void PatchManager::OnApplicationPause(bool paused) {
  if (m_enableBackgroundDownload) NativeInterface::External_OnScenePause("ScenePatch", paused);
}

void PatchManager::ReadPatchInfoMeta() {
  // Starts empty and is replaced only once the whole record was read, so a damaged file can't
  // leave half a list behind.
  LocalPatchInfo = {};
  const auto assets = AssetManagerBase::Instance();
  if (assets->PatchLocked()) {  // what is installed doesn't count, so everything is offered again
    assets->VersionInfo.PatchVersion = 0;
    return;
  }
  try {
    const auto text = AssetManagerBase::ReadString(assets->PatchInfoPath(), FormatConstants::patchInfoKey);
    if (!text) return;
    const Json record = Json::Parse(*text);
    const auto version = record["Version"].To<uint32_t>();
    // Records without Newest fall back to Version: one of Version 5 refuses archives below 5 as
    // soon as a key is in use.
    PatchInfoMeta read{.PatchedEntries = {}, .Version = version, .Newest = version};
    if (record.Has("Newest")) read.Newest = record["Newest"].To<uint32_t>();
    for (const Json& entry : record["PatchedEntries"].Items()) read.PatchedEntries.push_back(entry.ToText());
    LocalPatchInfo = std::move(read);
    assets->VersionInfo.PatchVersion = LocalPatchInfo.Version;
  } catch (const Error&) {
    // Everything is then offered again.
    LogTool::LogError("Patch", assets->PatchInfoPath() + " can't be read: " + DescribeCurrentError());
  }
}

bool PatchManager::SavePatchInfoMeta() {
  Json entries = Json::List();
  for (const std::string& entry : LocalPatchInfo.PatchedEntries) entries.Add(entry);
  Json record = Json::Object({{"PatchedEntries", entries}, {"Version", LocalPatchInfo.Version}});
  if (!updateKey.empty()) record.Set("Newest", LocalPatchInfo.Newest);
  try {
    Native::IO::WriteAllBytes(AssetManagerBase::Instance()->PatchInfoPath(),
                              KeyedFile::EncodeBytes(record.Write(), FormatConstants::patchInfoKey));
    return true;
  } catch (const std::exception&) {
    LogTool::LogException("IO", std::current_exception());
    return false;
  }
}

void PatchManager::CleanPatchInfoMeta() {
  LocalPatchInfo = {};
  SavePatchInfoMeta();
}

bool PatchManager::UpdatePatchInfoMeta(Archive entry) {
  LocalPatchInfo.PatchedEntries.push_back(entry->Hash());
  // A negative version counts as 0; cast directly, -1 would become 4294967295 and
  // IsBehindInstalled would refuse everything after it.
  LocalPatchInfo.Newest = std::max(LocalPatchInfo.Newest, static_cast<uint32_t>(std::max(0, entry->Version)));
  return SavePatchInfoMeta();
}

// Has to give the same text as Hash(), which UpdatePatchInfoMeta records. A length of 2048 and a
// checksum of -7 give "|2048|-7".
std::string PatchManager::ResolvePatchItemTag(const Json& item) {
  return ClientUpdateDataTypePatchZip::MakeTag(item["length"].ToText(), item["checksum"].ToText());
}

bool PatchManager::IsPatchDownloaded(const std::string& tag) const {
  return std::ranges::find(LocalPatchInfo.PatchedEntries, tag) != LocalPatchInfo.PatchedEntries.end();
}

// ---- What there is

void PatchManager::InitFetchParameters() {
  const auto assets = AssetManagerBase::Instance();
  const GameConstConfig& build = assets->ConstConfig;
  patchRequestParams = {{"platform", "android"},
                        {"version", assets->FullVersion()},
                        {"tiny", build.TinyClient ? 1 : 0},
                        {"channel", build.ChannelId},
                        {"gid", build.GameId},
                        {"api_version", "2"},
                        {"lang", "chs"},
                        {"publisher_install_channel", build.InstallChannel}};
}

// Prefers a component that neither works nor is leased, and adds one if there is none. The choice
// reserves nothing by itself; FetcherLease does that, so two calls in a row without it can return
// the same fetcher.
PatchManager::Fetcher PatchManager::AcquireRemoteFetcher() {
  Fetcher idle;
  for (const Fetcher& fetcher : GetComponents<RemoteFetcher>()) {
    const bool isTaken = fetcher->IsWorking() || std::ranges::find(leased, fetcher) != leased.end();
    if (!isTaken && !idle) idle = fetcher;
  }
  if (!idle) idle = gameObject().AddComponent<RemoteFetcher>();
  idle->Reset();
  idle->m_secureOnly = true;
  return idle;
}

Task<PatchManager::Fetcher> PatchManager::StartRemoteFetcher(std::string url) {
  const FetcherLease lease{Ref(this)};
  lease->m_maxRetryCount = 0;
  co_await lease->StartFetch(url, {}, "GET", {});
  // The lease ends here, so the answer has to be read before another request takes this fetcher.
  co_return lease.Get();
}

// Returns the request's task without awaiting it, so the caller's lease has to last until that
// task ends. The host may be given with or without a slash at its end.
Task<FetchResult> PatchManager::Ask(std::string path, OrderedMap<std::string, Any> parameters, Fetcher fetcher) {
  fetcher->m_maxRetryCount = 3;
  fetcher->m_isOwnServer = true;
  return fetcher->StartFetch(std::string(TrimEnd(host, "/")) + path, std::move(parameters), "GET", {});
}

void PatchManager::FetchPatchInfo() { RequestPatchInfo().Forget(); }

Task<> PatchManager::RequestPatchInfo() {
  const Ref<PatchManager> self(this);
  const FetcherLease lease(self);
  const FetchResult result = co_await Ask("/patch/", patchRequestParams, lease.Get());
  if (!self) co_return;
  if (result == FetchResult::Succeed) self->ProcessPatchInfo(lease.Get());
  else JsManager::Broadcast("Patch/RemoteFetcherFailed", ToText(result));
}

void PatchManager::ProcessPatchInfo(Fetcher fetcher) {
  const auto text = fetcher ? fetcher->Text() : std::nullopt;
  if (!text) {
    if (AssetManagerBase::Instance()->ConstConfig.TinyClient) Fail("-p19000");
    else JsManager::Broadcast("Patch/Message", "NoUpdate");
    return;
  }
  try {
    ReadPatchReply(Json::Parse(*text));
  } catch (const Error&) {
    LogTool::LogError("Patch", "ProcessPatchInfo exception =>" + DescribeCurrentError());
    Fail("-p19006");
  }
}

void PatchManager::ReadPatchReply(const Json& reply) {
  const Json& patch = reply.At("message").At("data").At("patch");
  if (!patch.Has("normal")) return JsManager::Broadcast("Patch/Message", "NoUpdate");
  const std::vector<PatchCdnInfo> servers = ReadServers(patch.At("cdn"));
  int64_t total = 0;
  // Has to be empty before the loop, because IsBehindInstalled reads the entries accepted so far;
  // leftovers of an earlier reply would raise its limit.
  basePatchEntry.clear();
  for (const Json& item : patch.At("normal").Items()) {
    if (IsPatchDownloaded(ResolvePatchItemTag(item)) || IsBehindInstalled(item.At("version").ToInt())) continue;
    const auto entry = MakeRef<ClientUpdateDataTypePatchZip>();
    entry->Length = item.At("length").ToLong();
    entry->Checksum = item.At("checksum").ToInt();
    entry->Version = item.At("version").ToInt();
    entry->Url = item.At("url").ToText();
    entry->LocalPath = AssetManagerBase::Instance()->PatchCachePath() + "/" + FileNameOf(entry->Url);
    // Archives of one name from several folders would replace each other.
    if (std::ranges::find(basePatchEntry, entry->LocalPath, [](const Archive& other) { return other->LocalPath; }) !=
        basePatchEntry.end()) {
      entry->LocalPath += entry->Hash();
    }
    entry->cdnInfo = servers;
    basePatchEntry.push_back(entry);
    total += entry->Length;
  }
  if (basePatchEntry.empty()) return JsManager::Broadcast("Patch/Message", "NoUpdate");
  TotalBytesToDownload = total;
  JsManager::Broadcast("Patch/Info", std::to_string(total));
}

// One of this reply may follow an older one, as they are installed in their order, but not the other way round.
bool PatchManager::IsBehindInstalled(int32_t version) const {
  if (updateKey.empty()) return false;
  // 64 bits hold both the unsigned Newest and the signed versions, so a negative version compares
  // as what it is.
  int64_t newest = LocalPatchInfo.Newest;
  for (const Archive& entry : basePatchEntry) newest = std::max<int64_t>(newest, entry->Version);
  // With Newest at 5, a reply of 6, 8, 7 keeps 6 and 8 but leaves out 7, since 8 is accepted by
  // then. A second 8 passes, as equal versions do.
  if (version >= newest) return false;
  LogTool::LogError("Patch", Format("Version {0} is left out, since there is {1} already.", version, newest));
  return true;
}

// ---- Downloads

void PatchManager::StartDownload() { downloadContext = DownloadPatches(basePatchEntry); }

Ref<PatchDownloadContext> PatchManager::DownloadPatches(std::vector<Archive> entries) {
  const auto context = MakeRef<PatchDownloadContext>();
  const Limiter limiter(std::max(1, m_maxDownloadThreads));
  std::vector<Task<>> all;
  for (const Archive& entry : entries) {
    context->tasks.push_back(DownloadSinglePatch(context, entry, limiter));
    // The ended tasks carry no result or error, so "Patch/Downloaded" says only that all downloads
    // are over; a failed one shows in entry->downloaded and in cancelSource. The event is posted
    // to the main loop instead of being sent from within the last callback.
    const TaskSource<> ended;
    context->tasks.back().Then([ended](const auto&) { ended.SetResult(); });
    all.push_back(ended.GetTask());
  }
  WhenAll(std::move(all)).Then([](const Task<>&) { MainLoop::Post([] { JsManager::Broadcast("Patch/Downloaded", ""); }); });
  return context;
}

Task<PatchManager::Archive> PatchManager::DownloadSinglePatch(Ref<PatchDownloadContext> context, Archive entry,
                                                              Limiter limiter) {
  const Ref<PatchManager> self(this);
  // The place is held until this coroutine ends, so no more archives load at once than the limiter
  // has places. Cancellation is tested after the wait, since another archive may have failed
  // meanwhile.
  const Limiter::Place place = co_await limiter.Enter();
  if (context->cancelSource.IsCancelled() || !self) co_return entry;
  try {
    entry->downloaded = co_await self->DownloadFromServers(entry);
    if (entry->downloaded && self) {
      self->NotifyDownloadProgress();
      co_return entry;
    }
    if (!self) co_return entry;
    Fail("-p19001");
    LogTool::LogError("Patch", "Patch download failed: " + entry->Url);
  } catch (const std::exception&) {
    Fail("-p19002");
    LogTool::LogException("Patch", std::current_exception());
  }
  // One failure gives up the whole set: archives still waiting for a place return untouched, and
  // UnzipPatches stops at its next test.
  context->cancelSource.Cancel();
  co_return entry;
}

// Services may be wrong about lengths. But strangers that can't install anything shall not fill the device either.
int64_t PatchManager::LargestDownload(int64_t announced) const {
  // 0 means no limit, so an announced length of 0 or less becomes 1 when there is a key.
  return updateKey.empty() ? 0 : std::max<int64_t>(1, announced);
}

// Loads from the first server whose file passes. With a key, the signature is fetched first, and a
// server without one is skipped before its archive is loaded. A file that is already here isn't
// loaded again, but still needs a signature from some server.
Task<bool> PatchManager::DownloadFromServers(Archive entry) {
  const Ref<PatchManager> self(this);
  const FetcherLease lease(self);
  lease->m_timeout = 5000;
  lease->m_outputPath = entry->LocalPath;
  lease->m_largestBody = LargestDownload(entry->Length);
  lease->OnDownloadProgress.Add({this, [this, entry](const Fetcher& fetcher) {
                                   entry->DownloadedBytes = fetcher->DownloadedBytes();
                                   NotifyDownloadProgress();
                                 }});
  bool isHere = co_await VerifyChecksum(entry->LocalPath, entry->Checksum);  // from an earlier run
  const bool mustBeSigned = !updateKey.empty();
  if (!mustBeSigned) SayOnceThatNothingIsSigned();
  if (isHere && !mustBeSigned) co_return true;
  for (const PatchCdnInfo& server : entry->cdnInfo) {
    if (!self) co_return false;
    const std::string address = server.cdn + entry->Url;
    const std::string signature = mustBeSigned ? co_await self->FetchSignature(address + ".sig") : "";
    if (mustBeSigned && signature.empty()) continue;
    if (!isHere) {
      const FetchResult result = co_await lease->StartFetch(address, {}, "GET", {}, false);
      isHere = result == FetchResult::Succeed && co_await VerifyChecksum(entry->LocalPath, entry->Checksum);
    }
    if (isHere && (!mustBeSigned || co_await HasSignature(entry, signature, updateKey))) co_return true;
    // HasSignature has deleted the file, or the load failed, so the next server has to deliver it
    // anew.
    isHere = false;
  }
  co_return false;
}

// Empty when the server has none.
Task<std::string> PatchManager::FetchSignature(std::string address) {
  constexpr int64_t longest = 1000;
  // A lease of its own, because the caller's fetcher is set up to write to the archive's path. The
  // result of the fetch isn't looked at: without text the signature is empty, and the caller goes
  // on to the next server.
  const FetcherLease lease{Ref(this)};
  lease->m_largestBody = longest;
  co_await lease->StartFetch(address, {}, "GET", {});
  const std::string signature = lease->Text().value_or("");
  if (signature.empty()) LogTool::LogError("Patch", "There is no " + Network::HideSecretsInUrl(address));
  co_return signature;
}

int64_t PatchManager::CalculateChecksum(const std::string& path) { return Crc32OfFile(Native::FileToRead(path)); }

Task<bool> PatchManager::VerifyChecksum(std::string path, int64_t target) {
  if (!Native::IO::Exists(Native::FileToWrite(path))) co_return false;
  const uint32_t sum = co_await MainLoop::RunOnWorker([path] { return Crc32OfFile(path); });
  // The file's sum is unsigned, but the entry holds its checksum as int32_t: a stored -2 arrives
  // here as -2, and the cast makes it 4294967294, which is comparable.
  if (sum == static_cast<uint32_t>(target)) co_return true;
  std::remove(path.c_str());
  co_return false;
}

void PatchManager::NotifyDownloadProgress() {
  int64_t sum = 0;
  for (const Archive& entry : basePatchEntry) sum += entry->DownloadedBytes;
  // Keeps the division from a total of 0. With 250 of 1000 bytes over all entries, 0.25 is sent.
  if (TotalBytesToDownload < 1 || sum < 1) return;
  JsManager::Broadcast("Patch/DownloadProgress",
                       Format("{0}", static_cast<double>(sum) / static_cast<double>(TotalBytesToDownload)));
}

// ---- Installing

void PatchManager::StartUnzip() {
  // StartDownload has to come first, but needn't be finished, as UnzipPatches awaits each task
  // itself.
  if (!downloadContext) throw InvalidOperationError("Nothing has been downloaded.");
  UnzipPatches(downloadContext, AssetManagerBase::Instance()->PatchRoot()).Forget();
}

// Locked ones are damaged: the new ones begin from nothing.
bool PatchManager::UnlockPatches() {
  const auto assets = AssetManagerBase::Instance();
  if (!assets->PatchLocked()) return true;
  try {
    // The lock goes last: if clearing throws, it stays, and ReadPatchInfoMeta goes on treating
    // nothing as installed.
    AssetManagerBase::ClearDirectory(assets->PatchRoot() + "/AssetBundle");
    assets->SetPatchLocked(false);
    return true;
  } catch (const std::exception&) {
    LogTool::LogException("Patch", std::current_exception());
    return false;
  }
}

Task<bool> PatchManager::UnzipPatches(Ref<PatchDownloadContext> context, std::string folder) {
  const Ref<PatchManager> self(this);
  const size_t count = context->tasks.size();
  int32_t highest = 0;
  // An archive whose record is lost would be offered again and again.
  bool isFine = SavePatchInfoMeta() && UnlockPatches();
  if (!isFine) Fail("-p19004");
  for (size_t i = 0; i < count && isFine; ++i) {
    if (!self) co_return false;
    const Archive entry = co_await context->tasks[i];
    if (context->cancelSource.IsCancelled() || !entry->downloaded) {
      Fail("-p19005");
      LogTool::LogError("Patch", "Unzip was halted due to the downloaded file may be invalid");
      isFine = false;
      break;
    }
    isFine = co_await UnzipSinglePatch(entry->LocalPath, folder);
    if (!self) co_return false;
    // Each archive is recorded as soon as it is installed, so a later failure doesn't make the
    // finished ones be offered again. Its file is deleted only after that.
    isFine = isFine && self->UpdatePatchInfoMeta(entry);
    if (isFine) {
      JsManager::Broadcast("Patch/UnzipProgress", Format("{0}", static_cast<float>(i + 1) / static_cast<float>(count)));
      highest = std::max(highest, entry->Version);
      std::remove(entry->LocalPath.c_str());
    } else {
      Fail("-p19004");
      LogTool::LogError("Patch", ".UnzipPatches item failed " + entry->LocalPath);
    }
  }
  JsManager::Broadcast("Patch/Unzip", isFine ? "True" : "False");
  if (isFine && count > 0) {
    // Set only once the whole set is in. Archives 6 and 8 make it 8, while Newest has already
    // risen with each archive.
    self->LocalPatchInfo.Version = static_cast<uint32_t>(highest);
    AssetManagerBase::Instance()->VersionInfo.PatchVersion = self->LocalPatchInfo.Version;
    self->SavePatchInfoMeta();
  }
  co_return isFine;
}

Task<bool> PatchManager::UnzipSinglePatch(std::string archive, std::string folder) {
  try {
    Native::FileToWrite(archive);  // since it is deleted afterwards
    Native::FileToWrite(folder);
    co_await MainLoop::RunOnWorker([archive, folder] {
      // Unpacks to the gathering place first; if UnpackArchive throws, Commit isn't reached.
      FolderInstall install(folder);
      UnpackArchive(archive, install.Gathered());
      install.Commit();
    });
    isContentNew = true;
    co_return true;
  } catch (const std::exception&) {
    LogTool::LogException("Patch", std::current_exception());
    Fail("-p19003");
  }
  co_return false;
}

}  // namespace zarn::Moxa::Asset
