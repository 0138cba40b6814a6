/*
 * Sends the player's name and identity number to the world service and closes with true if the
 * call succeeds. OnIdentifyClick reads the fields, Identify ties the request to this opening and
 * closes the window, and IdentifyAsync makes the call itself. The last can also be used alone,
 * with a token of the caller's choice, and leaves the window open.
 */
#include "app/account/windows/identification.h"

#include "app/account/account_utility.h"
#include "app/account/service_call.h"
#include "net/rest/http_handles.h"
#include "orvane/zarn/public/world/world.pb.h"

namespace zarn::GamePlay::Account {

namespace world = ::orvane::zarn::world;

void Identification::OnSetup() {
  AccountWindow::OnSetup();
  // The fields hold plain game objects, so each must carry a Button component.
  buttonIdentify->GetComponent<Button>()->onClick.Add({this, &Identification::OnIdentifyClick});
  buttonBack->GetComponent<Button>()->onClick.Add({this, &Identification::OnBackClick});
}

void Identification::OnIdentifyClick() {
  std::string name, idNumber;
  const bool isFilled =
      AccountUtility::TryGetName(inputName, name) && AccountUtility::TryGetIdNumber(inputIdNumber, idNumber);
  if (isFilled) Run(Identify(name, idNumber));
}

Task<> Identification::Identify(std::string name, std::string idNumber) {
  const Ref<Identification> self(this);
  co_await self->IdentifyAsync(name, idNumber, Opening());
  // A failed call throws before this line, so the window stays open for another try. Run was given
  // no tip for it.
  self->Close(true);
}

Task<> Identification::IdentifyAsync(std::string name, std::string idNumber, CancellationToken token) {
  world::ApiNppaVerifyIdcard_post_req card;
  card.set_name(name);
  card.set_number(idNumber);
  const auto request = Moxa::Network::DelegatedBehaviourHttpEx::Request(*this, "world", "NppaVerifyIdcard", true);
  // The content of the reply is not used: the call counts as passed when it doesn't throw.
  co_await Post<world::ApiNppaVerifyIdcard_post_res>(request, card, "Identification Failed", token);
}

}  // namespace zarn::GamePlay::Account
