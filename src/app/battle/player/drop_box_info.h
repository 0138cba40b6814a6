#pragma once

#include <string>

#include "engine/core/list.h"
#include "engine/core/pointers.h"
#include "fixed/fp_vector.h"

namespace zarn {

// A box of dropped items.
class DropBoxInfo : public Object {
 public:
  int32_t id = 0;  // of the item; 7001: of several
  int32_t count = 0;
  Fp2 pos;
  bool equip = false;
  int32_t contentId = 0;
  bool hide = false;     // it lies in a box of several
  int32_t uid = 0;       // of the actor to whom it belongs
  std::string dropName;  // of the player who dropped it
  List<Ref<DropBoxInfo>> list;
};

}  // namespace zarn
