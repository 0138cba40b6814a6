#pragma once

#include <memory>
#include <string>

#include "engine/core/cancellation.h"
#include "engine/core/format.h"
#include "net/services/rest_calls.h"

// Calls of services without whose answer nothing goes on.
namespace zarn::GamePlay::Account {

using Moxa::Network::Rest::RestAsyncResult;
using Moxa::Network::Rest::RestRequest;

// The message that came. Otherwise it throws `failure`, which may have a place for what went wrong.
template <class Reply> std::shared_ptr<Reply> ReplyIn(const RestAsyncResult& result, const std::string& failure) {
  if (!result.Response) throw IoError(Format(failure, result.Error->ToString()));
  auto reply = Engine::Network::Rest::RestResponseExtension::GetMessage<Reply>(result.Response);
  if (!reply) throw IoError(Format(failure, "The answer holds no message."));
  return reply;
}

// What is sent here is nobody else's business, and so never goes over plain HTTP.
template <class Reply, class Request>
Task<std::shared_ptr<Reply>> Post(Ref<RestRequest> request, Request message, std::string failure, CancellationToken token) {
  if (!request) throw IoError(Format(failure, "The service has no address."));
  const auto result = co_await Engine::Network::Rest::RestRequestExtension::PostAsync(request->SetSecureOnly(), message);
  token.ThrowIfCancelled();
  co_return ReplyIn<Reply>(result, failure);
}

}  // namespace zarn::GamePlay::Account
