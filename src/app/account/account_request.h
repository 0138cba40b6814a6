/*
 * Declares the calls by which an account is looked up, signed in to by text message, bound to a
 * credential and transferred. They are static and keep nothing between them: what one returns and
 * another needs, such as an application id, the caller carries along. Results and errors both
 * arrive through the returned task, so a task that nobody awaits hides its failure.
 */
#pragma once

#include <memory>
#include <string>

#include "engine/core/cancellation.h"
#include "engine/core/task.h"
#include "framework/core/delegated_behaviour.h"

namespace orvane::orvservice::account {
// Declared only, which is enough for the shared_ptr in Reply. Whoever reads the fields of a reply
// includes account.pb.h.
class ApiAuthSMSResponse;
class ApiBindResponse;
class ApiProfileResponse;
class ApiSendSMSResponse;
}  // namespace orvane::orvservice::account

namespace zarn::GamePlay::Account {

// What concerns a player's account. Each call ends with `behaviour`, and throws when it comes to nothing.
struct HIDDEN AccountRequest {
  // These go on the requests for text messages: the time, and a hash over phone number, that time
  // and the secret.
  static constexpr const char* headerTimeStamp = "Orvane-Orvservice-Account-Timestamp";
  static constexpr const char* headerSignature = "Orvane-Orvservice-Account-Signature";

  using Owner = Ref<Moxa::Core::DelegatedBehaviour>;
  template <class T> using Reply = Task<std::shared_ptr<T>>;

  // Strings come by value. Some of these calls are coroutines, and a reference could dangle once
  // they are suspended.
  static Task<bool> CheckAccountExistAsync(Owner behaviour, std::string provider, std::string credential,
                                           CancellationToken token);
  static Reply<::orvane::orvservice::account::ApiSendSMSResponse> SendSmsAsync(Owner behaviour, std::string phoneNumber,
                                                                               CancellationToken token);
  // Posted without retries, so after a failure the caller decides what comes next.
  static Reply<::orvane::orvservice::account::ApiAuthSMSResponse> AuthSmsAsync(Owner behaviour, std::string phoneNumber,
                                                                               std::string authCode,
                                                                               CancellationToken token);
  static Reply<::orvane::orvservice::account::ApiProfileResponse> GetAccountProfileAsync(Owner behaviour,
                                                                                         std::string accountToken,
                                                                                         CancellationToken token);
  static Reply<::orvane::orvservice::account::ApiBindResponse> BindAccountAsync(Owner behaviour, std::string provider,
                                                                                std::string credential,
                                                                                std::string accountToken,
                                                                                CancellationToken token);

  // An account goes to another owner: the old one applies and gets the application's id, the new one a code.
  static Task<std::string> ApplyTransfer(Owner behaviour, std::string phonenum, std::string name, std::string number,
                                         CancellationToken token);
  // Takes the id that ApplyTransfer returned, so it can't come first.
  static Task<std::string> SendTransferSmsAsync(Owner behaviour, std::string phoneNumber, std::string name,
                                                std::string idNumber, std::string applicationId, CancellationToken token);
  // The last step, with the same id and the code.
  static Task<> Transfer(Owner behaviour, std::string applicationId, std::string code, CancellationToken token);
};

}  // namespace zarn::GamePlay::Account
