#include "net/services/rest_calls.h"

#include <gmock/gmock.h>

#include "config/message_type.h"
#include "config/messages.h"
#include "engine/core/lz4.h"
#include "net/rest/rest_bench.h"
#include "orvane/orvkit/httpkit/response.pb.h"
#include "orvane/orvservice/account/account.pb.h"
#include "orvane/orvservice/connect/connect.pb.h"

namespace zarn::Engine::Network::Rest {
namespace {

using Moxa::Network::Rest::EContentType;
using orvane::orvkit::httpkit::Response;
using orvane::orvservice::account::ApiTokenRequest;
using orvane::orvservice::connect::HeartbeatResponse;
using testing::HasSubstr;
using testing::Not;

// A service that sends back what it gets: whoever sends an envelope receives it as the reply.
class RestCalls : public Moxa::Network::RestTest {
 protected:
  RestCalls() { rest->GetService("mirror")->Url = peer.Url(""); }

  Ref<RestRequest> Mirror(const std::string& replyType, int status = 200) {
    return rest->ResourceAt("mirror", "mirror")->Query("_Content-Type", replyType)->Query("status", status);
  }
  static Response Envelope(const std::string& type, const std::string& data) {
    Response response;
    response.mutable_message()->set_type(type);
    response.mutable_message()->set_data(data);
    return response;
  }
  Ref<RestResponse> Post(const Ref<RestRequest>& request, const google::protobuf::Message& message) {
    return Wait(RestRequestExtension::PostAsync(request, message)).Response;
  }
  Ref<RestResponse> PostText(const Ref<RestRequest>& request, std::string_view body) {
    return Wait(request->PerformAsync("POST", Moxa::Network::ToBytes(body))).Response;
  }
};

TEST_F(RestCalls, TakeTheMessageThatTheEnvelopeNames) {
  HeartbeatResponse sent;
  sent.set_recvunixmilli(77);
  const Response envelope = Envelope(sent.GetTypeName(), sent.SerializeAsString());
  const auto reply = Post(Mirror("application/wireformat"), envelope);
  EXPECT_EQ(RestResponseExtension::GetMessage<HeartbeatResponse>(reply)->recvunixmilli(), 77);
  EXPECT_THROW(RestResponseExtension::GetMessage<ApiTokenRequest>(reply), InvalidCastError);
  EXPECT_EQ(RestResponseExtension::GetText(reply), R"({"sendUnixMilli":"0","recvUnixMilli":"77"})");

  const auto packed = Mirror("application/wireformat")->Query("_Content-Encoding", "LZ4");
  const auto unpacked = PostText(packed, CompressLz4(envelope.SerializeAsString()));
  EXPECT_EQ(RestResponseExtension::GetMessage<HeartbeatResponse>(unpacked)->recvunixmilli(), 77);

  for (const auto& [type, names] : {std::pair{"application/json", "{\"Message\":{\"Type\":"},
                                    {"Application/JSON ; charset=utf-8", "{\"message\":{\"type\":"}}) {
    const std::string body = names + std::string("\"HeartbeatResponse\",\"data\":{\"recvUnixMilli\":\"5\",\"new\":1}}}");
    const auto json = PostText(Mirror(type), body);
    EXPECT_EQ(RestResponseExtension::GetMessage<HeartbeatResponse>(json)->recvunixmilli(), 5);
    EXPECT_EQ(RestResponseExtension::GetText(json), body);
  }
}

TEST_F(RestCalls, FindNothingInOtherReplies) {
  Response refusal;
  refusal.mutable_error()->set_code(3);
  const Response unknown = Envelope("no.such.Message", "");
  const auto wire = Response(Envelope(HeartbeatResponse().GetTypeName(), ""));
  const struct {
    Response sent;
    const char* type;
  } cases[] = {{refusal, "application/wireformat"},
               {unknown, "application/wireformat"},
               {wire, "application/wireformats"},
               {wire, "application/text"}};
  for (const auto& [sent, type] : cases) {
    EXPECT_FALSE(RestResponseExtension::GetMessage<HeartbeatResponse>(Post(Mirror(type), sent))) << type;
  }
  EXPECT_THROW(RestResponseExtension::GetMessage<HeartbeatResponse>(PostText(Mirror("application/json"), "{broken")),
               FormatError);
}

TEST_F(RestCalls, SendMessagesInTheFormOfTheRequest) {
  const HeartbeatResponse empty;
  const auto json = rest->ResourceAt("mirror", "mirror")->SetContentType(EContentType::Json);
  EXPECT_EQ(AsText(Post(json, empty)->Easy->inData), R"({"sendUnixMilli":"0","recvUnixMilli":"0"})");
  HeartbeatResponse one;
  one.set_sendunixmilli(1);
  const auto text = rest->ResourceAt("mirror", "mirror")->SetContentType(EContentType::Text);
  EXPECT_EQ(AsText(Post(text, one)->Easy->inData), "\x08\x01");
  EXPECT_EQ(Wait(RestRequestExtension::GetAsync(rest->ResourceAt("test", "a"))).Response->Status, 200);
}

// The log shows messages as text, and none of a player's secrets.
TEST_F(RestCalls, AreLoggedReadably) {
  ApiTokenRequest secret;
  secret.set_token("marked");
  Post(Mirror("application/text"), secret);
  EXPECT_THAT(log, HasSubstr(R"({"token":"***"})"));
  EXPECT_THAT(log, Not(HasSubstr("marked")));
  log.clear();
  Wait(RestRequestExtension::GetAsync(rest->ResourceAt("mirror", "mirror")));
  Post(Mirror("application/wireformat"), Envelope("no.such.Message", ""));
  EXPECT_THAT(log, Not(HasSubstr("Error")));
}

// What only the player may know leaves this machine under TLS or not at all.
TEST_F(RestCalls, WithSecretsNeedTls) {
  rest->GetService("far")->Url = "http://192.0.2.1";
  const auto refused =
      Wait(RestRequestExtension::PostAsync(rest->ResourceAt("far", "a")->MaxRetry(0)->SetSecureOnly(), ApiTokenRequest()));
  EXPECT_EQ(refused.Error->Status, -1);
  EXPECT_THAT(bench.TakeErrors(), HasSubstr("http://192.0.2.1/a/ isn't asked: its address must begin with https."));
}

}  // namespace
}  // namespace zarn::Engine::Network::Rest
