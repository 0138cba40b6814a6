#pragma once

#include "config/messages.h"
#include "net/rest/rest_bench.h"
#include "net/services/rest_calls.h"
#include "orvane/orvservice/account/account.pb.h"
#include "orvane/zarn/public/world/world.pb.h"
#include "service/service.h"

namespace zarn {

// A world with the managers of the network, and all services, which start anew for each test.
class ServiceTest : public Moxa::Network::RestTest {
 protected:
  using Calls = Engine::Network::Rest::RestRequestExtension;
  using Replies = Engine::Network::Rest::RestResponseExtension;

  TestService& service = TestService::Get();

  ServiceTest() {
    service.Control(R"({"reset": 1})");
    for (const char* name : {"account", "world", "announce"}) rest->GetService(name)->Url = service.Url(std::string("/") + name);
    rest->GetService("list")->Url = service.Url("/list");
    rest->GetService("connect")->Url = "ws" + service.Url("/connect").substr(4);
  }

  template <class Reply> std::shared_ptr<Reply> Call(const std::string& name, const std::string& resource,
                                                     const google::protobuf::Message& message, bool bearer = false) {
    const auto result = Wait(Calls::PostAsync(rest->ResourceAt(name, resource, bearer), message));
    return result.Response ? Replies::GetMessage<Reply>(result.Response) : nullptr;
  }

  // Everybody with another name is another player. Returns the player's id.
  std::string SignIn(const std::string& guest = "somebody") {
    ::orvane::orvservice::account::ApiGuestRequest request;
    request.set_guestid(guest);
    const auto account = Call<::orvane::orvservice::account::ApiGuestResponse>("account", "guest", request);
    const auto identity = MakeRef<Moxa::Network::Identity>();
    identity->AccessToken = account->token();
    rest->GetService("world")->Identity = identity;
    const auto result = Wait(Calls::GetAsync(rest->ResourceAt("world", "Auth", true)));
    const auto player = Replies::GetMessage<::orvane::zarn::world::ApiAuth_get_res>(result.Response);
    identity->AccessToken = player->accesstoken();
    identity->AccountId = player->userid();
    rest->GetService("connect")->Identity = identity;
    return player->userid();
  }
};

}  // namespace zarn
