/*
 * Keeps the account service's reply on disk, encoded with a salt, and copies it into the Identity
 * of that service. SignIn takes a fresh reply, fills the Identity and writes the file for that
 * type of reply; Restore reads the same file at a later start and fills the Identity without a
 * call. Both go through TakeIdentity and set IsGuest. A kept reply counts only while the service
 * has the address that was saved with it. Forget drops the files and the Identity.
 */
#include "app/account/account_cache.h"

#include <openssl/rand.h>

#include <array>
#include <filesystem>

#include "app/account/communication_manager.h"
#include "app/account/sdk_manager.h"
#include "config/messages.h"
#include "engine/core/text.h"
#include "framework/asset/asset_manager.h"
#include "framework/asset/keyed_file.h"
#include "framework/asset/record_file.h"
#include "framework/data/config_utility.h"
#include "framework/data/data_binding.h"
#include "framework/debug/log_tool.h"
#include "framework/extension/util.h"
#include "framework/native/host_files.h"
#include "net/rest/rest_manager.h"
#include "orvane/orvservice/account/account.pb.h"

namespace zarn::GamePlay::Account {

using namespace ::orvane::orvservice::account;
using Moxa::Asset::AssetManagerBase;
using Moxa::Asset::KeyedFile;
using Moxa::Core::ConfigDataProxy;
using Moxa::Network::ServiceInfo;

namespace {

// The type of a reply picks its file. Without a specialisation it is null, so a further type for
// SignIn and Restore needs a file here, a place in Forget's list and its instantiations at the
// end.
template <class Reply> constexpr const char* cacheFile = nullptr;
template <> constexpr const char* cacheFile<ApiAuthSMSResponse> = SdkManager::AccountCacheFileName;
template <> constexpr const char* cacheFile<ApiGuestResponse> = SdkManager::GuestCacheFileName;
template <> constexpr const char* cacheFile<ApiOauthResponse> = SdkManager::OAuthCacheFileName;

constexpr const char* guestIdFile = "GuestID";

Ref<ServiceInfo> Service() { return Moxa::Network::Rest::RestManager::Instance()->GetService("account"); }

// An IoError is reported and then thrown on, because the callers differ: SignIn carries on without
// the file, GuestId lets the error end the call.
void WriteSecret(const std::string& file, const std::string& bytes) {
  const std::string path = AssetManagerBase::GetWritablePath(file);
  try {
    Moxa::Native::IO::WriteSecret(path, KeyedFile::EncodeBytes(bytes, Moxa::Util::Salt()));
  } catch (const IoError& error) {
    Moxa::Asset::RecordFile::TellUnsaved(path, error);
    throw;
  }
}
std::string ReadSecret(const std::string& file) {
  return KeyedFile::ReadString(AssetManagerBase::GetWritablePath(file), Moxa::Util::Salt()).value_or("");
}

void Delete(const std::string& file) {
  // With an error code remove doesn't throw, and a file that isn't there is no failure. So Forget
  // can go through its whole list, whichever files exist.
  std::error_code failure;
  std::filesystem::remove(AssetManagerBase::GetWritablePath(file), failure);
  if (failure) Moxa::Debug::LogTool::LogError("Communication", file + " can't be deleted: " + failure.message());
}

bool IsOfUse(const auto& reply) {
  // An expiry of 0 is none. Otherwise at least the renewal threshold must be left: with a
  // threshold of 600, 599 is too little and 600 will do.
  const int64_t left = reply.expire() - Moxa::GameTime::utc();
  return !reply.token().empty() && (reply.expire() == 0 || left >= CommunicationManager::Instance()->TokenRenewThreshold());
}

}  // namespace

Ref<Moxa::Network::Identity> AccountCache::Identity() { return Service()->Identity; }

template <class Reply> void AccountCache::TakeIdentity(const Reply& reply) {
  const Ref<ServiceInfo> service = Service();
  // An Identity that exists is filled in place, so whoever holds the Ref sees the new token.
  if (!service->Identity) service->Identity = MakeRef<Moxa::Network::Identity>();
  Moxa::Network::Identity& identity = *service->Identity;
  identity.AccountId = reply.accountid();
  identity.AccessToken = reply.token();
  identity.TokenExpire = reply.expire();
  if constexpr (requires { reply.oauth(); }) {
    // Provider and user id then stay as they were.
    if (!reply.has_oauth()) return;
    identity.OAuthProvider = reply.oauth().provider();
    identity.OAuthUserId = reply.oauth().userid();
  }
}

template <class Reply> void AccountCache::SignIn(const Reply& reply) {
  TakeIdentity(reply);
  SdkManager::Instance()->IsGuest = std::is_same_v<Reply, ApiGuestResponse>;
  ConfigDataProxy::SetGameData(SdkManager::AccountServiceUrlKey, Service()->Url);
  try {
    WriteSecret(cacheFile<Reply>, ProtoExtension::ByteString(reply));
  } catch (const IoError&) {
    // Then the next start asks again.
  }
}

template <class Reply> bool AccountCache::Restore() {
  std::string address;
  ConfigUtility::TryGetGameData(SdkManager::AccountServiceUrlKey, address);
  if (address.empty() || address != Service()->Url) return false;  // another service's
  const std::string bytes = ReadSecret(cacheFile<Reply>);
  if (bytes.empty()) return false;
  Reply reply;
  if (!ParseMessage(reply, bytes) || !IsOfUse(reply)) {
    SdkManager::SetLoginChannel(LoginChannel::None);
    Delete(cacheFile<Reply>);
    return false;
  }
  TakeIdentity(reply);
  SdkManager::Instance()->IsGuest = std::is_same_v<Reply, ApiGuestResponse>;
  return true;
}

void AccountCache::Forget() {
  // The guest's id isn't among them, so it outlasts this call.
  for (const char* file :
       {SdkManager::AccountCacheFileName, SdkManager::GuestCacheFileName, SdkManager::OAuthCacheFileName}) {
    Delete(file);
  }
  Service()->Identity = nullptr;
}

std::string AccountCache::GuestId() {
  std::string id = ReadSecret(guestIdFile);
  if (!id.empty()) return id;
  std::array<uint8_t, 16> random;
  if (RAND_bytes(random.data(), random.size()) != 1) throw IoError("There are no random numbers.");
  id = ToHex(random);
  // Written before it is returned: if that fails, the caller gets the error instead of an id that
  // the next start wouldn't know.
  WriteSecret(guestIdFile, id);
  return id;
}

std::string AccountCache::Mask(std::string_view text) {
  // `from` is cut to the length, since substr throws beyond it. Of eleven characters the last part
  // starts at 7. It does so for nine, too: "123456789" becomes "123****89".
  const auto part = [&](size_t from, size_t count) { return std::string(text.substr(std::min(from, text.size()), count)); };
  return part(0, 3) + "****" + part(std::max<size_t>(text.size(), 11) - 4, 4);
}

template void AccountCache::TakeIdentity(const ApiRenewResponse&);
template void AccountCache::SignIn(const ApiAuthSMSResponse&);
template void AccountCache::SignIn(const ApiGuestResponse&);
template void AccountCache::SignIn(const ApiOauthResponse&);
template bool AccountCache::Restore<ApiAuthSMSResponse>();
template bool AccountCache::Restore<ApiGuestResponse>();
template bool AccountCache::Restore<ApiOauthResponse>();

}  // namespace zarn::GamePlay::Account
