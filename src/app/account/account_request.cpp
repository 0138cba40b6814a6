/*
 * Turns each account operation into one POST: a method fills a message, gets a request tied to its
 * owner from To, and posts it. Applying for a transfer and carrying it out go through PostOrThrow,
 * the other calls through Post. Requests that make a service send a text message pass through Sign
 * first. A transfer takes its calls in a fixed order, because the application id that
 * ApplyTransfer returns goes into the two that follow.
 */
#include "app/account/account_request.h"

#include "app/account/sdk_manager.h"
#include "app/account/service_call.h"
#include "framework/time/clocks.h"
#include "math/support/game_utility.h"
#include "net/rest/http_handles.h"
#include "orvane/orvservice/account/account.pb.h"
#include "orvane/zarn/public/world/world.pb.h"

namespace zarn::GamePlay::Account {

using namespace ::orvane::orvservice::account;
namespace world = ::orvane::zarn::world;

namespace {

// The owner is dereferenced, so it must not be null. The result is treated below as something that
// may be.
Ref<RestRequest> To(const AccountRequest::Owner& owner, const char* service, const char* resource) {
  return Moxa::Network::DelegatedBehaviourHttpEx::Request(*owner, service, resource);
}

// So that nobody else makes the services send messages to phones.
Ref<RestRequest> Sign(Ref<RestRequest> request, const std::string& phoneNumber) {
  // Null goes through as it came, so that To can be nested in Sign without a check in between.
  if (!request) return request;
  const std::string now = std::to_string(Moxa::GameTime::utc());
  // The header and the hash share one reading of the clock. Two readings could fall on different
  // times, and the signature wouldn't fit the time stamp. The order of the parts matters as well:
  // number "138" at time 17 hashes "13817" followed by the secret.
  return request->AddHeader(AccountRequest::headerTimeStamp, now)
      ->AddHeader(AccountRequest::headerSignature, GameUtility::GetMD5(phoneNumber + now + SdkManager::Instance()->secret));
}

// The error itself, so that the caller sees what the service had against it.
template <class Reply, class Message> Task<std::shared_ptr<Reply>> PostOrThrow(Ref<RestRequest> request, Message message,
                                                                               std::string failure,
                                                                               CancellationToken token) {
  // Without a request nothing is posted, and the failure text is all that the caller learns.
  if (!request) throw IoError(failure);
  // `request` and `message` are the coroutine's own copies, so they last through the wait even
  // when the method that made them has returned.
  const auto result = co_await Engine::Network::Rest::RestRequestExtension::PostAsync(request->SetSecureOnly(), message);
  // Looked at before the result, so that a cancelled call ends as cancelled and not with whatever
  // error the cancelling brought about.
  token.ThrowIfCancelled();
  if (result.Error) throw *result.Error;
  co_return ReplyIn<Reply>(result, failure);
}

}  // namespace

// ---- At the account service

Task<bool> AccountRequest::CheckAccountExistAsync(Owner behaviour, std::string provider, std::string credential,
                                                  CancellationToken token) {
  ApiExistRequest message;
  message.set_provider(provider);
  message.set_credential(credential);
  // Awaited here, unlike in the four calls that follow, because the caller gets one field and not
  // the whole reply.
  const auto reply = co_await Post<ApiExistResponse>(To(behaviour, "account", "exist"), message,
                                                     "Failed to check account existence.", token);
  co_return reply->exist();
}

AccountRequest::Reply<ApiSendSMSResponse> AccountRequest::SendSmsAsync(Owner behaviour, std::string phoneNumber,
                                                                       CancellationToken token) {
  ApiSendSMSRequest message;
  message.set_phonenum(phoneNumber);
  // The number signed is the one in the message. Change one and the other has to follow.
  return Post<ApiSendSMSResponse>(Sign(To(behaviour, "account", "send/sms"), phoneNumber), message,
                                  "Failed to send sms. {0}", token);
}

// A code is good for one try.
AccountRequest::Reply<ApiAuthSMSResponse> AccountRequest::AuthSmsAsync(Owner behaviour, std::string phoneNumber,
                                                                       std::string authCode, CancellationToken token) {
  ApiAuthSMSRequest message;
  message.set_phonenum(phoneNumber);
  message.set_code(authCode);
  const auto request = To(behaviour, "account", "auth/sms");
  // The count must be set before Post gets the request, which is why the request has a name here.
  // A null one is handed on as it is.
  if (request) request->MaxRetry(0);
  return Post<ApiAuthSMSResponse>(request, message, "Failed to auth sms. {0}", token);
}

AccountRequest::Reply<ApiProfileResponse> AccountRequest::GetAccountProfileAsync(Owner behaviour, std::string accountToken,
                                                                                 CancellationToken token) {
  ApiProfileRequest message;
  // The account token says whose profile it is; `token` only cancels the call.
  message.set_token(accountToken);
  return Post<ApiProfileResponse>(To(behaviour, "account", "profile"), message, "Failed to get account profile. {0}", token);
}

AccountRequest::Reply<ApiBindResponse> AccountRequest::BindAccountAsync(Owner behaviour, std::string provider,
                                                                        std::string credential, std::string accountToken,
                                                                        CancellationToken token) {
  ApiBindRequest message;
  // The account token names the account that exists, provider and credential what is to be tied to
  // it.
  message.set_token(accountToken);
  message.set_provider(provider);
  message.set_credential(credential);
  return Post<ApiBindResponse>(To(behaviour, "account", "bind"), message, "Failed to bind phone. {0}", token);
}

// ---- At the world service

Task<std::string> AccountRequest::ApplyTransfer(Owner behaviour, std::string phonenum, std::string name, std::string number,
                                                CancellationToken token) {
  world::ApiApplyTransferAccount_post_req message;
  message.set_phonenum(phonenum);
  message.set_name(name);
  message.set_number(number);
  const auto reply = co_await PostOrThrow<world::ApiApplyTransferAccount_post_res>(
      To(behaviour, "world", "/ApplyTransferAccount/"), message, "Failed to apply for a transfer.", token);
  // The caller has to keep this id: SendTransferSmsAsync and Transfer both ask for it.
  co_return reply->application_id();
}

Task<std::string> AccountRequest::SendTransferSmsAsync(Owner behaviour, std::string phoneNumber, std::string name,
                                                       std::string idNumber, std::string applicationId,
                                                       CancellationToken token) {
  world::ApiSendTransferAccountSMS_post_req message;
  message.set_application_id(applicationId);
  message.set_phonenum(phoneNumber);
  message.set_name(name);
  message.set_number(idNumber);
  // Signed in the same way as SendSmsAsync, though it goes to the world service.
  const auto request = Sign(To(behaviour, "world", "/SendTransferAccountSMS/"), phoneNumber);
  const auto reply =
      co_await Post<world::ApiSendTransferAccountSMS_post_res>(request, message, "Failed to send transfer sms. {0}", token);
  co_return reply->code();
}

Task<> AccountRequest::Transfer(Owner behaviour, std::string applicationId, std::string code, CancellationToken token) {
  world::ApiTransferAccount_post_req message;
  message.set_application_id(applicationId);
  message.set_code(code);
  // Nothing in the reply is used. That the wait ends without an exception is the success.
  co_await PostOrThrow<world::ApiTransferAccount_post_res>(To(behaviour, "world", "/TransferAccount/"), message,
                                                           "Failed to transfer the account.", token);
}

}  // namespace zarn::GamePlay::Account
