#pragma once

#include <memory>
#include <string>

#include "engine/core/any.h"
#include "engine/core/task.h"
#include "net/rest/rest_request.h"
#include "net/services/proto_decoder.h"

namespace zarn::Engine::Network::Rest {

using Moxa::Network::Rest::RestAsyncResult;
using Moxa::Network::Rest::RestRequest;
using Moxa::Network::Rest::RestResponse;

// Calls of services that take and give messages:
//
//   const auto result = co_await RestRequestExtension::PostAsync(request, message);
//   if (result.Response) reply = RestResponseExtension::GetMessage<ApiTokenResponse>(result.Response);
//
// Exactly one of the callbacks is called; `onFailed` tells whether nobody else needs to know of the error, as
// `muteError` does.
class RestRequestExtension {
 public:
  using Message = google::protobuf::Message;
  using Succeed = RestRequest::SuccessCallback;
  using Failed = RestRequest::FailureCallback;

  EXTENSION static void Get(Ref<RestRequest> request, Succeed onSucceed = nullptr, Failed onFailed = nullptr);
  EXTENSION static Task<RestAsyncResult> GetAsync(Ref<RestRequest> request, bool muteError = false);
  EXTENSION static void Delete(Ref<RestRequest> request, Succeed onSucceed = nullptr, Failed onFailed = nullptr);
  EXTENSION static Task<RestAsyncResult> DeleteAsync(Ref<RestRequest> request, bool muteError = false);

  HIDDEN static void Post(Ref<RestRequest> request, const Message& message, Succeed onSucceed = nullptr,
                          Failed onFailed = nullptr);
  HIDDEN static Task<RestAsyncResult> PostAsync(Ref<RestRequest> request, const Message& message, bool muteError = false);
  HIDDEN static Task<RestAsyncResult> PutAsync(Ref<RestRequest> request, const Message& message, bool muteError = false);
  HIDDEN static Task<RestAsyncResult> PatchAsync(Ref<RestRequest> request, const Message& message, bool muteError = false);

  // The same with a message as scripts hold it.
  EXTENSION static void Post(Ref<RestRequest> request, const Any& message, Succeed onSucceed = nullptr,
                             Failed onFailed = nullptr);
  EXTENSION static Task<RestAsyncResult> PostAsync(Ref<RestRequest> request, Any message, bool muteError = false);
  EXTENSION static void Put(Ref<RestRequest> request, const Any& message, Succeed onSucceed = nullptr,
                            Failed onFailed = nullptr);
  EXTENSION static Task<RestAsyncResult> PutAsync(Ref<RestRequest> request, Any message, bool muteError = false);
  EXTENSION static void Patch(Ref<RestRequest> request, const Any& message, Succeed onSucceed = nullptr,
                              Failed onFailed = nullptr);
  EXTENSION static Task<RestAsyncResult> PatchAsync(Ref<RestRequest> request, Any message, bool muteError = false);

  // The body is an object of the scripts, which their codec writes; none: no body.
  EXTENSION static void PerformJs(Ref<RestRequest> request, const std::string& method, Ref<ScriptObject> body,
                                  Succeed onSucceed, Failed onFailed, const std::string& pbTypeName);
};

// What a reply holds.
class RestResponseExtension {
 public:
  // Null when there is no message in it. The reply decides on the type; InvalidCastError when it isn't T.
  template <class T> HIDDEN static std::shared_ptr<T> GetMessage(const Ref<RestResponse>& response) {
    const auto message = Proto::ProtoDecoder::DecodeMessage(*response->Easy);
    const auto typed = std::dynamic_pointer_cast<T>(message);
    if (message && !typed) ThrowOtherMessage(*message);
    return typed;
  }
  EXTENSION static Any GetMessage(Ref<RestResponse> response);
  EXTENSION static Ref<ScriptObject> GetJsObject(Ref<RestResponse> response);
  EXTENSION static std::string GetText(Ref<RestResponse> response);

 private:
  [[noreturn]] static void ThrowOtherMessage(const google::protobuf::Message& message);
};

}  // namespace zarn::Engine::Network::Rest
