#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/core/pointers.h"
#include "net/rest/curl/curl_easy.h"

namespace google::protobuf {
class Message;
}
namespace zarn {
class ScriptObject;
}

namespace zarn::Engine::Network::Proto {

// Reads what services are sent and what they answer. A reply holds its message in an envelope that names the
// message's type.
class ProtoDecoder : public Object, public CurlBind::CurlDecoder {
 public:
  // The type of the request's body; none for a request without one.
  explicit ProtoDecoder(std::string protoTypeName = "") : m_protoTypeName(std::move(protoTypeName)) {}

  // Both for the log.
  std::string DecodeOutData(const CurlBind::CurlEasy& easy) override;
  std::string DecodeInData(const CurlBind::CurlEasy& easy) override;

  // Null, or empty, for a reply that holds none. What is damaged throws.
  HIDDEN static std::shared_ptr<google::protobuf::Message> DecodeMessage(const CurlBind::CurlEasy& easy);
  static Ref<ScriptObject> DecodeJsObject(const CurlBind::CurlEasy& easy);
  static std::string DecodeText(const CurlBind::CurlEasy& easy);

 private:
  std::string OutText(const CurlBind::CurlEasy& easy) const;

  const std::string m_protoTypeName;
};

}  // namespace zarn::Engine::Network::Proto
