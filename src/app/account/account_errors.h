#pragma once

#include "engine/core/error.h"

// Why the player isn't online. What follows depends on the kind of the error: see CommunicationManager.
namespace zarn {

#define ZARN_ACCOUNT_ERROR(Name, text) \
  class Name : public Error { \
   public: \
    explicit Name(std::string message = text) : Error(std::move(message)) {} \
    std::string_view Kind() const override { return #Name; } \
  }

// The player closed the sign-in window.
ZARN_ACCOUNT_ERROR(AuthCancelledException, "Failed to authenticate account.");
// Another player than before is signed in, and has played on this device.
ZARN_ACCOUNT_ERROR(AccountCacheFoundException, "Account cache detected, restart to load account cache.");
ZARN_ACCOUNT_ERROR(AccountAlreadyCancelledException, "Account already cancelled.");
// A minor may not play now.
ZARN_ACCOUNT_ERROR(NppaForbiddenException, "Nppa Minors forbidden.");
// The player doesn't want to prove who they are.
ZARN_ACCOUNT_ERROR(IdentificationCancelledException, "Identification cancelled.");

#undef ZARN_ACCOUNT_ERROR

}  // namespace zarn
