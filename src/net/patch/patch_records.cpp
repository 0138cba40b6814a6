/*
 * Turns the JSON of the update service into records: servers sorted by weight, and the description
 * of a package difference with the local paths derived from it. A name that can't serve as a file
 * name, or a checksum that isn't hex, ends in a FormatError.
 */
#include "net/patch/patch_records.h"

#include <algorithm>

#include "engine/core/text.h"
#include "framework/native/native_interface.h"

namespace zarn::Moxa::Asset {

std::vector<PatchCdnInfo> ReadServers(const Json& cdn) {
  std::vector<PatchCdnInfo> servers;
  for (const Json& server : cdn.At("cdnWeight").Items()) {
    servers.push_back({server.At("cdn").ToText(), server.At("weight").ToInt()});
  }
  // Stable, so servers of equal weight keep the order of the reply: weights 1, 5, 5 are asked as
  // second, third, first.
  std::ranges::stable_sort(servers, std::ranges::greater(), &PatchCdnInfo::weight);
  return servers;
}

std::string FileNameOf(const std::string& url) {
  // Without a slash, npos + 1 is 0 and the whole text is the name; "a/" leaves nothing and throws.
  const std::string name = url.substr(url.rfind('/') + 1);
  if (name.empty() || name == "." || name == "..") throw FormatError("There is no file name in " + url);
  return name;
}

std::string PatchApkDiffResponse::SharedApkDiffPath() {
  return Native::NativeInterface::External_ShareFilesDir() + "/apkdiff";
}

Ref<PatchApkDiffResponse> PatchApkDiffResponse::Read(const Json& diff) {
  const auto response = MakeRef<PatchApkDiffResponse>();
  response->Url = diff.At("url").ToText();
  response->Checksum = diff.At("checksum").ToText();
  response->Length = diff.At("size").ToLong();
  response->PackageChecksum = diff.At("packageChecksum").ToText();
  response->Scope = diff["scope"].ToText("");
  response->cdnInfo = ReadServers(diff.At("cdn"));
  // It becomes the name of a file that is written and deleted.
  if (response->PackageChecksum.empty() || !FromHex(response->PackageChecksum)) {
    throw FormatError("This is no checksum: " + response->PackageChecksum);
  }
  response->DiffPath = SharedApkDiffPath() + "/" + FileNameOf(response->Url);
  response->NewApkPath = SharedApkDiffPath() + "/" + response->PackageChecksum + ".apk";
  return response;
}

}  // namespace zarn::Moxa::Asset
