#pragma once

#include <string>

#include "app/scripts/runtime/calls.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {

// Bullets as the parameters of a call describe them. Many functions understand the same ones.

// ---- From a place of the actor: "bullet_id", "bullet_action", "pos_x", "pos_y", "dir_x", "dir_y", "damage"
BulletSpawn SpawnOf(const ActorCall& c);

// So many bullets for a hero, all that share a key together: "limit", "limitKey".
class ShotLimit {
 public:
  explicit ShotLimit(const ActorCall& c);
  bool IsSet() const { return most < none; }
  bool IsReached() const { return IsSet() && count >= most; }
  void CountOne();

 private:
  static constexpr int32_t none = 999;
  ParamSet& params;
  std::string key;
  Fp most;
  int count;
};

// The damage and size that a passive gives.
void Strengthen(const TriggerRef& passive, BulletSpawn& bullet, Fp& scale);
// On ground that is about as high as where it begins, also further ahead. False where it isn't.
bool PutOnGround(const ActorCall& c, Fp2& place, Fp radius, Fp deltaH);
// What a bullet gets once it flies: "bullet_target", "tag". It is read before that.
class Dressing {
 public:
  explicit Dressing(const ActorCall& c);
  void Give(const Ptr<BulletObj>& bullet, Fp scale) const;

 private:
  Ptr<ActorBase> target;
  std::string tag;
};

// ---- At somebody
constexpr Corners emptyBox{2, -2, 6, 4};  // nobody is found unless the parameters say where
// Who isn't behind a wall: "scan_type", "buff", "bufftag". An order that isn't known takes the first one.
Scan VisibleFrom(const ActorCall& c, const BattleTargetScanRange& range);
Fp2 MuzzleOf(const ActorCall& c);                             // "off_x", "off_y"
Fp2 FixedWay(const ActorCall& c);                             // "dir_x", "dir_y"
Fp2 AimAt(const ActorCall& c, const Ptr<ActorBase>& target);  // "pos_type"
Ptr<BulletObj> Fire(const ActorCall& c, Fp2 from, Fp2 way, const Ref<ParamSet>& params = {});
Ptr<BulletObj> FireAt(const ActorCall& c, Fp2 from, Fp2 way, const Ptr<ActorBase>& enemy);

}  // namespace zarn
