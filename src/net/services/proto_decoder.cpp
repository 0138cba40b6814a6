/*
 * Turns the bodies of requests and replies into text for the log, and replies into messages,
 * script objects or text for callers. The reply's content type chooses between protobuf and JSON;
 * in both, an envelope holds the type and the data of the real message. The two methods for the
 * log turn decoding errors into a placeholder or an empty text, whereas the static ones let them
 * through to the caller.
 */
#include "net/services/proto_decoder.h"

#include "config/messages.h"
#include "engine/core/json.h"
#include "engine/core/lz4.h"
#include "engine/core/text.h"
#include "host/script/js_manager.h"
#include "net/rest/rest_request.h"
#include "orvane/orvkit/httpkit/response.pb.h"

namespace zarn::Engine::Network::Proto {

using CurlBind::CurlEasy;
using Moxa::Network::Rest::ContentEncoding;
using Moxa::Network::Rest::ContentType;
using Moxa::Network::Rest::Header;
using Moxa::Network::Rest::UnpackBody;

namespace {

constexpr const char* unknownMessage = "<unknown message>";

// "Application/JSON; charset=utf-8" is JSON, too.
bool IsOfType(const CurlEasy& easy, std::string_view type) {
  // A reply without the header is treated as one with an empty type.
  const std::string header = easy.GetResponseHeader(Header::ContentType).value_or("");
  return EqualsIgnoreCase(Trim(std::string_view(header).substr(0, header.find(';'))), type);
}

std::optional<orvane::orvkit::httpkit::Message> OpenEnvelope(const CurlEasy& easy) {
  const std::optional<std::string> body = UnpackBody(easy);
  if (!body) return std::nullopt;
  const auto response = ProtoExtension::FromData<orvane::orvkit::httpkit::Response>(*body);
  // has_message tells a reply without a message from one whose message is merely empty.
  return response->has_message() ? std::optional(response->message()) : std::nullopt;
}

// Services differ in how they write the names.
const Json* FindMember(const Json& object, std::string_view name) {
  if (!object.IsObject()) return nullptr;
  // The first match wins if names differ only in case. The result points into `object`, which
  // therefore has to outlive it.
  for (const auto& [key, value] : object.Members()) {
    if (TextEqualIgnoreCase()(key, name)) return &value;
  }
  return nullptr;
}

struct JsonMessage {
  std::string type, data;
};

std::optional<JsonMessage> OpenJsonEnvelope(const CurlEasy& easy) {
  const std::optional<std::string> body = UnpackBody(easy);
  if (!body) return std::nullopt;
  const Json envelope = Json::Parse(*body);
  const Json* message = FindMember(envelope, "Message");
  if (message == nullptr || !message->IsObject()) return std::nullopt;
  const Json* type = FindMember(*message, "Type");
  const Json* data = FindMember(*message, "Data");
  // A missing or non-text type becomes "", and missing data becomes "{}", which reads as a message
  // with nothing set. So {"message":{"type":"A"}} gives "A" and "{}". Both are copies, as
  // `envelope` ends here.
  return JsonMessage{type != nullptr && type->IsText() ? type->ToText() : "", data == nullptr ? "{}" : data->Write()};
}

}  // namespace

std::string ProtoDecoder::OutText(const CurlEasy& easy) const {
  std::string body(AsText(easy.outData));
  // Decompression comes first, since the type and the parser below refer to the plain body.
  if (easy.contentEncoding == ContentEncoding::Lz4) body = DecompressLz4(body);
  if (easy.contentType != ContentType::Wireformat) return body;
  const auto message = ProtoExtension::FromData(m_protoTypeName, body);
  return message ? ProtoExtension::ToJson(*message) : "";
}

std::string ProtoDecoder::DecodeOutData(const CurlEasy& easy) {
  // Without a type name nothing is shown, not even a body that is JSON.
  if (m_protoTypeName.empty() || easy.outData.empty()) return "";
  try {
    return OutText(easy);
  } catch (const Error&) {
    return "";
  }
}

std::string ProtoDecoder::DecodeInData(const CurlEasy& easy) {
  if (easy.inData.empty()) return unknownMessage;
  // From 300 on the body is shown as it was unpacked, and no envelope is looked for.
  if (easy.status >= 300) return UnpackBody(easy).value_or("");
  try {
    return DecodeText(easy);
  } catch (const Error&) {
    return unknownMessage;
  }
}

std::shared_ptr<google::protobuf::Message> ProtoDecoder::DecodeMessage(const CurlEasy& easy) {
  if (IsOfType(easy, ContentType::Wireformat)) {
    const auto message = OpenEnvelope(easy);
    // Null has two causes here: the reply holds no message, or FromData gave none for the type
    // that the envelope names.
    return message ? ProtoExtension::FromData(message->type(), message->data()) : nullptr;
  }
  if (IsOfType(easy, ContentType::Json)) {
    const auto message = OpenJsonEnvelope(easy);
    return message ? ProtoExtension::FromJson(message->type, message->data) : nullptr;
  }
  return nullptr;
}

Ref<ScriptObject> ProtoDecoder::DecodeJsObject(const CurlEasy& easy) {
  const Ref<Js::JsBridgeEx> bridge = JsManager::Instance()->Bridge();
  if (IsOfType(easy, ContentType::Wireformat)) {
    if (const auto message = OpenEnvelope(easy)) {
      // The bridge needs the type to read protobuf data. JSON data describes itself, so below the
      // envelope's type isn't used.
      return bridge->PBDecode(message->type(), Bytes(message->data().begin(), message->data().end()));
    }
  } else if (IsOfType(easy, ContentType::Json)) {
    if (const auto message = OpenJsonEnvelope(easy)) return bridge->JsonDecode(message->data);
  }
  // Reached for other content types, and also when the envelope holds no message.
  return nullptr;
}

std::string ProtoDecoder::DecodeText(const CurlEasy& easy) {
  if (IsOfType(easy, ContentType::Wireformat)) {
    const auto envelope = OpenEnvelope(easy);
    if (!envelope) return "";
    const auto message = ProtoExtension::FromData(envelope->type(), envelope->data());
    // Unlike DecodeMessage, which returns null in this case, this throws. DecodeInData catches
    // that and shows its placeholder instead.
    if (!message) throw ArgumentError("There is no message " + envelope->type());
    return ProtoExtension::ToJson(*message);
  }
  // Text and JSON are returned whole, envelope included; only protobuf is reduced to the message
  // inside. Other types give an empty text.
  const bool isText = IsOfType(easy, ContentType::Text) || IsOfType(easy, ContentType::Json);
  return isText ? UnpackBody(easy).value_or("") : "";
}

}  // namespace zarn::Engine::Network::Proto
