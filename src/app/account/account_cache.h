#pragma once

#include <string>
#include <string_view>

#include "net/rest/identity.h"

// How the account service knows the player: by the replies with which it lets them in. `Reply` is one of
// ApiAuthSMSResponse, ApiGuestResponse and ApiOauthResponse.
namespace zarn::GamePlay::Account {

struct AccountCache {
  static Ref<Moxa::Network::Identity> Identity();  // at the account service; null for nobody

  // Whom the next calls are for. Takes an ApiRenewResponse too.
  template <class Reply> static void TakeIdentity(const Reply& reply);
  // The same, and kept for the next start.
  template <class Reply> static void SignIn(const Reply& reply);
  // Signs in with what was kept. False when there is nothing, or when it is too old to be of use.
  template <class Reply> static bool Restore();
  // The service doesn't take the token any more.
  static void Forget();

  // Of a guest there is nothing else by which they could be known again.
  static std::string GuestId();
  // "138****5678"
  static std::string Mask(std::string_view text);
};

}  // namespace zarn::GamePlay::Account
