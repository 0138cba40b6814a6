#pragma once

#include "config/messages.h"
#include "net/rest/rest_bench.h"
#include "net/services/rest_calls.h"
#include "service/service.h"

namespace zarn {

// A world with the managers of the network, and all services, which start anew for each test.
class ServiceTest : public Moxa::Network::RestTest {
 protected:
  TestService& service = TestService::Get();

  ServiceTest() {
    service.Control(R"({"reset": 1})");
    for (const char* name : {"account", "world", "announce"})
      rest->GetService(name)->Url = service.Url(std::string("/") + name);
    rest->GetService("list")->Url = service.Url("/list");
    rest->GetService("connect")->Url = "ws" + service.Url("/connect").substr(4);
  }

  // The reply as JSON; null when there is none.
  Json Reply(const Task<Moxa::Network::Rest::RestAsyncResult>& call) {
    const auto response = Wait(call).Response;
    return response ? Json::Parse(Engine::Network::Rest::RestResponseExtension::GetText(response)) : Json();
  }

  // Everybody with another name is another player. Returns the player's id.
  std::string SignIn(const std::string& guest = "somebody") {
    using Calls = Engine::Network::Rest::RestRequestExtension;
    const auto request =
        ProtoExtension::FromJson("orvane.orvservice.account.ApiGuestRequest", R"({"guestid": ")" + guest + "\"}");
    const Json account = Reply(Calls::PostAsync(rest->ResourceAt("account", "guest"), *request));
    const auto identity = MakeRef<Moxa::Network::Identity>();
    identity->AccessToken = account["token"].ToText();
    rest->GetService("world")->Identity = identity;
    const Json player = Reply(Calls::GetAsync(rest->ResourceAt("world", "Auth", true)));
    identity->AccessToken = player["accesstoken"].ToText();
    identity->AccountId = player["userid"].ToText();
    rest->GetService("connect")->Identity = identity;
    return identity->AccountId;
  }
};

}  // namespace zarn
