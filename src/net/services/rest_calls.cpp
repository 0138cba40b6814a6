/*
 * Offers requests by method, with or without a body, and reads their replies. Each request gets a
 * ProtoDecoder and its encoded body first, and is then performed either with callbacks or as a
 * task. Bodies come as protobuf messages, as messages wrapped in Any, or as script objects, and
 * the request's content type decides whether they are written as JSON or as protobuf bytes.
 * Replies are read through the same ProtoDecoder class.
 */
#include "net/services/rest_calls.h"

#include <google/protobuf/message.h>

#include "config/message_type.h"
#include "config/messages.h"
#include "engine/core/text.h"
#include "host/script/js_manager.h"

namespace zarn::Engine::Network::Rest {

using Moxa::Network::Rest::EContentType;
using Moxa::Network::Rest::Method;
using Proto::ProtoDecoder;

namespace {

Bytes ToBytes(std::string_view text) { return Bytes(text.begin(), text.end()); }

Bytes BodyOf(const Ref<RestRequest>& request, const google::protobuf::Message& message) {
  // The decoder learns the type from the message, because protobuf bytes don't name it and the log
  // couldn't read them otherwise.
  request->SetDecoder(MakeRef<ProtoDecoder>(message.GetTypeName()));
  // Read at this moment, so the content type has to be set on the request before one of the
  // methods below is called.
  const bool isJson = request->ContentType() == EContentType::Json;
  return ToBytes(isJson ? ProtoExtension::ToJson(message) : ProtoExtension::ByteString(message));
}

Bytes NoBody(const Ref<RestRequest>& request) {
  // The decoder is needed even without a body, as it also reads the reply for the log. With no
  // type name it shows nothing for the request.
  request->SetDecoder(MakeRef<ProtoDecoder>());
  return {};
}

}  // namespace

void RestRequestExtension::Get(Ref<RestRequest> request, Succeed onSucceed, Failed onFailed) {
  // NoBody runs while the arguments are evaluated, so the decoder is in place before Perform
  // begins. The same goes for BodyOf in the methods below.
  request->Perform(Method::GET, NoBody(request), onSucceed, onFailed);
}
Task<RestAsyncResult> RestRequestExtension::GetAsync(Ref<RestRequest> request, bool muteError) {
  return request->PerformAsync(Method::GET, NoBody(request), muteError);
}
void RestRequestExtension::Delete(Ref<RestRequest> request, Succeed onSucceed, Failed onFailed) {
  request->Perform(Method::DELETE, NoBody(request), onSucceed, onFailed);
}
Task<RestAsyncResult> RestRequestExtension::DeleteAsync(Ref<RestRequest> request, bool muteError) {
  return request->PerformAsync(Method::DELETE, NoBody(request), muteError);
}

void RestRequestExtension::Post(Ref<RestRequest> request, const Message& message, Succeed onSucceed, Failed onFailed) {
  request->Perform(Method::POST, BodyOf(request, message), onSucceed, onFailed);
}
Task<RestAsyncResult> RestRequestExtension::PostAsync(Ref<RestRequest> request, const Message& message, bool muteError) {
  // This is no coroutine: the message is encoded before the task is returned, so the caller
  // needn't keep it until the request is done.
  return request->PerformAsync(Method::POST, BodyOf(request, message), muteError);
}
Task<RestAsyncResult> RestRequestExtension::PutAsync(Ref<RestRequest> request, const Message& message, bool muteError) {
  return request->PerformAsync(Method::PUT, BodyOf(request, message), muteError);
}
Task<RestAsyncResult> RestRequestExtension::PatchAsync(Ref<RestRequest> request, const Message& message, bool muteError) {
  return request->PerformAsync(Method::PATCH, BodyOf(request, message), muteError);
}

void RestRequestExtension::Post(Ref<RestRequest> request, const Any& message, Succeed onSucceed, Failed onFailed) {
  Post(request, MessageOf(message), onSucceed, onFailed);
}
Task<RestAsyncResult> RestRequestExtension::PostAsync(Ref<RestRequest> request, Any message, bool muteError) {
  // Goes on to the overload for messages, which encodes at once. That `message` ends with this
  // call therefore does no harm to the running request.
  return PostAsync(request, MessageOf(message), muteError);
}
void RestRequestExtension::Put(Ref<RestRequest> request, const Any& message, Succeed onSucceed, Failed onFailed) {
  // Encodes here instead of going through another overload, as Post does above; the steps are the
  // same.
  request->Perform(Method::PUT, BodyOf(request, MessageOf(message)), onSucceed, onFailed);
}
Task<RestAsyncResult> RestRequestExtension::PutAsync(Ref<RestRequest> request, Any message, bool muteError) {
  return PutAsync(request, MessageOf(message), muteError);
}
void RestRequestExtension::Patch(Ref<RestRequest> request, const Any& message, Succeed onSucceed, Failed onFailed) {
  request->Perform(Method::PATCH, BodyOf(request, MessageOf(message)), onSucceed, onFailed);
}
Task<RestAsyncResult> RestRequestExtension::PatchAsync(Ref<RestRequest> request, Any message, bool muteError) {
  return PatchAsync(request, MessageOf(message), muteError);
}

void RestRequestExtension::PerformJs(Ref<RestRequest> request, const std::string& method, Ref<ScriptObject> body,
                                     Succeed onSucceed, Failed onFailed, const std::string& pbTypeName) {
  // The name serves the log alone. The body is encoded below without regard to it, and an empty
  // name just leaves the request's body out of the log.
  request->SetDecoder(MakeRef<ProtoDecoder>(pbTypeName));
  // Stays empty when the script gives no body, so methods such as GET can come this way, too.
  Bytes bytes;
  if (body) {
    const Ref<Js::JsBridgeEx> bridge = JsManager::Instance()->Bridge();
    const bool isJson = request->ContentType() == EContentType::Json;
    // Both encoders are the bridge's, since the body is a script object and not a protobuf
    // message.
    bytes = isJson ? ToBytes(bridge->JsonEncode(body)) : bridge->PBEncode(body);
  }
  request->Perform(method, std::move(bytes), onSucceed, onFailed);
}

void RestResponseExtension::ThrowOtherMessage(const google::protobuf::Message& message) {
  // Names the type that did come, which tells the caller more than a failed cast would.
  throw InvalidCastError("The service answered with " + message.GetTypeName());
}
Any RestResponseExtension::GetMessage(Ref<RestResponse> response) {
  const auto message = ProtoDecoder::DecodeMessage(*response->Easy);
  // A reply without a readable message gives an empty Any, so callers have to check for that.
  // Damaged data throws from DecodeMessage instead.
  return message ? MessageToAny(message) : Any();
}
Ref<ScriptObject> RestResponseExtension::GetJsObject(Ref<RestResponse> response) {
  return ProtoDecoder::DecodeJsObject(*response->Easy);
}
// An envelope that names an unknown type throws here, where GetMessage would return an empty Any.
std::string RestResponseExtension::GetText(Ref<RestResponse> response) { return ProtoDecoder::DecodeText(*response->Easy); }

}  // namespace zarn::Engine::Network::Rest
