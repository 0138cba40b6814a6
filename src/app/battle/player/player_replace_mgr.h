#pragma once

#include <string>

#include "app/battle/buff/replace_category.h"
#include "app/battle/values.h"

namespace zarn {

// Names that buffs and scripts swap for an actor. Each is asked for just before the name is used.
class PlayerReplaceMgr : public Object {
 public:
  ReplaceCategory<std::string> ActionReplace;
  ReplaceCategory<int32_t> BulletIdReplace;
  ReplaceCategory<PlayerBulletActionReplace> BulletActionReplace;
  ReplaceCategory<std::string> EffReplace, AudioReplace, HitDataReplace, AnimateReplace;

  void Clear();
};

}  // namespace zarn
