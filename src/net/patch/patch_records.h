#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/cancellation.h"
#include "engine/core/json.h"
#include "engine/core/marks.h"
#include "engine/core/pointers.h"
#include "engine/core/task.h"

namespace zarn::Moxa::Asset {

// Which archives are installed, in their order.
struct PatchInfoMeta {
  std::vector<std::string> PatchedEntries;
  uint32_t Version = 0;  // of the last update that was installed as a whole
  uint32_t Newest = 0;   // of all signed archives; there is no way back behind it
};

struct PatchCdnInfo {
  std::string cdn;     // what the paths of files are appended to
  int32_t weight = 0;  // higher ones are asked first
};

// One archive of new bundles, as the update service describes it.
class ClientUpdateDataTypePatchZip : public Object {
 public:
  std::string Name;
  int64_t Length = 0;
  int32_t Checksum = 0;  // CRC-32
  int32_t Version = 0;
  std::string Url;       // below a content server
  int32_t UnzipTimestamp = 0, ExpireTimestamp = 0;
  bool downloaded = false, unzipped = false;
  std::string LocalPath;
  int64_t DownloadedBytes = 0;
  std::vector<PatchCdnInfo> cdnInfo;

  std::string Hash() const { return MakeTag(std::to_string(Length), std::to_string(Checksum)); }
  PROPERTY bool shouldZip() const { return downloaded && !unzipped; }
  std::string GetLocalPath() const { return LocalPath; }
  std::string ToJson() const { return "{}"; }

  HIDDEN static std::string MakeTag(const std::string& length, const std::string& checksum) {
    return "|" + length + "|" + checksum;
  }
};

struct ClientUpdateDataTypePatch {
  std::vector<Ref<ClientUpdateDataTypePatchZip>> Normal;
  std::string version;
  std::string ToJson() const { return "{}"; }
};

struct PatchLocalInfo {
  std::string LocalPath;
  int64_t DownloadedBytes = 0;
  bool Available = false;
};

// The downloads of one set of archives, in its order.
class PatchDownloadContext : public Object {
 public:
  std::vector<Task<Ref<ClientUpdateDataTypePatchZip>>> tasks;
  HIDDEN CancellationSource cancelSource;
};

// What turns the installed package into a new one.
class PatchApkDiffResponse : public Object {
 public:
  std::string Url, Checksum;  // of the difference; checksums are MD5
  int64_t Length = 0;
  int32_t Version = 0;
  std::string PackageChecksum;  // of the new package
  std::string Scope;
  std::vector<PatchCdnInfo> cdnInfo;
  std::string DiffPath, NewApkPath;

  static std::string SharedApkDiffPath();
  HIDDEN static Ref<PatchApkDiffResponse> Read(const Json& diff);
};

// The content servers of a reply, in the order in which they are asked.
std::vector<PatchCdnInfo> ReadServers(const Json& cdn);
// The name of the file at the end of an address. FormatError for what is no name.
std::string FileNameOf(const std::string& url);

}  // namespace zarn::Moxa::Asset
