#pragma once

#include <string>

#include "app/battle/buff/replace_category.h"
#include "app/battle/values.h"

namespace zarn {

class ActionReplaceCategory : public Object, public ReplaceCategory<PlayerBulletActionReplace> {};

// Names that buffs and scripts swap for an actor. Each is asked for just before the name is used.
class PlayerReplaceMgr : public Object {
 public:
  NameReplaceCategory ActionReplace;
  IdReplaceCategory BulletIdReplace;
  ActionReplaceCategory BulletActionReplace;
  NameReplaceCategory EffReplace, AudioReplace, HitDataReplace, AnimateReplace;

  void Clear();
};

}  // namespace zarn
