#pragma once

#include "app/scripts/actors/aiming.h"

namespace zarn {

class ActorJs_nan : public ActorJs_aiming {
 public:
  List<Fp2> squarePos;  // corners of its way up the screen and down again

  void Renew() override;
};
class ActorJs_nang : public ActorJs_nan {};

}  // namespace zarn
