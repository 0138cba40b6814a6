/*
 * Turns the address of a picture into a shared texture. LoadExternalTexture gets the bytes from a
 * file or through a RemoteFetcher, and Decode checks and unpacks them. A failed read or download
 * leaves the bytes empty, for which Decode gives null.
 */
#include <algorithm>

#include "engine/core/format.h"
#include "engine/core/text.h"
#include "engine/gfx/picture_file.h"
#include "engine/gfx/texture.h"
#include "framework/debug/log_tool.h"
#include "framework/native/game_files.h"
#include "framework/native/host_files.h"
#include "net/rest/http_handles.h"

namespace zarn::Moxa::Network {

namespace {

constexpr int64_t mostPixels = 4096 * 4096;

Ref<Texture2D> Decode(std::string_view file) {
  if (file.empty()) return nullptr;
  // Counted before decoding, since a small file can unpack into a huge picture. 8192 x 2048 still
  // passes, 4097 x 4096 doesn't.
  if (CountPixels(file) > mostPixels) {
    Debug::LogTool::LogError("TextureLoader", "The picture is too large.");
    return nullptr;
  }
  try {
    const Own<Texture2D> decoded = Texture2D::Decode(file);
    const auto shared = MakeRef<Texture2D>(decoded->width(), decoded->height());  // whoever gets it holds it
    std::ranges::copy(decoded->Data(), shared->Data().begin());
    shared->MarkChanged();
    return shared;
  } catch (const Error&) {
    return nullptr;
  }
}

}  // namespace

Task<Ref<Texture2D>> DelegatedBehaviourHttpEx::LoadExternalTexture(Core::DelegatedBehaviour& bev, std::string url,
                                                                   Delegate<void(Ref<Texture2D>)> callback) {
  const std::string scheme = ToLower(url.substr(0, url.find("://")));
  std::string file;
  // Without "://" the whole address was taken as the scheme, so equal lengths mean that it has
  // none.
  if (scheme.size() == url.size()) {
    Debug::LogTool::LogError("TextureLoader", Format("parse url {0} failed: {1}", url, "it is no absolute address"));
  } else if (scheme == "file") {
    const std::string path = Unescape(url.substr(std::min(url.size(), url.find('/', scheme.size() + 3))));
    file = Native::IO::ReadAllBytes(Native::FileToRead(path)).value_or("");
  } else if (scheme.starts_with("http")) {
    const Ref<RemoteFetcher> fetcher(AcquireRemoteFetcher(bev));
    const FetchResult result = co_await fetcher->StartFetch(url, {}, "GET", {});
    if (result == FetchResult::Succeed) file = AsText(fetcher->Data());
  }
  const Ref<Texture2D> texture = Decode(file);
  callback(texture);
  co_return texture;
}

}  // namespace zarn::Moxa::Network
