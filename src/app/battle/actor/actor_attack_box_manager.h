/*
 * Declares the holder of an actor's hit boxes and the asset that maps actor ids to attack action
 * names. UpdateHitBoxs drives the action boxes and also ends outdated custom ones, the three
 * setters fill the custom list by slot, and Clear empties both. Between these steps a box's
 * position travels as a Placement in world space.
 */
#pragma once

#include <string>

#include "app/battle/values.h"
#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"

namespace zarn {

// The boxes in which an actor hits: those of its action, and those that scripts have set.
class ActorAttackBoxManager : public Object {
 public:
  Ptr<ActorBase> Owner;
  List<Ptr<HitBox>> ActionHitBoxs;  // at most one for each hit definition
  // An entry becomes null when its box ends, so check before use.
  List<Ptr<HitBox>> CustomHitBoxs;  // by slot, with gaps

  explicit ActorAttackBoxManager(Ptr<ActorBase> owner);
  void UpdateHitBoxs(Ptr<GameActionLogic> action, Fp actionTime);
  void Clear();
  void SetLocalCustomHitBox(int32_t slot, const std::string& hitId, Fp2 min, Fp2 max, Fp rotation, Fp duration,
                            bool restart);
  void SetGlobalCustomHitBox(int32_t slot, const std::string& hitId, Fp2 center, Fp2 size, Fp rotation, Fp duration,
                             bool restart);
  Ptr<HitBox> SetCustomHitBoxByStartEndPos(int32_t slot, const std::string& hitId, Fp2 start, Fp2 end, Fp width, Fp duration,
                                           bool restart);

 private:
  // The size is measured along the box's own axes, before the angle turns it.
  struct Placement {
    Fp2 center, size;
    Fp angle;  // degrees
  };

  void validateOrCreateHitBoxs(const GameActionLogic& action, Fp time);
  void updateExistingHitBoxs(const GameActionLogic& action);
  Placement getBoxPosition(const GameActionLogic& action, const ActionHitData& hit) const;
  // Works out which repeat of the hit `time` falls in, so that each repeat gets a box of its own.
  static HitBoxConfigAndIndex getHitDataByTime(const Ref<ActionHitData>& hit, Fp time);
  // Shared end of the three public setters; returns null for a negative slot, for an unknown
  // `hitId` on a restart, and for an empty slot without one.
  Ptr<HitBox> setCustomHitBox(int32_t slot, const std::string& hitId, const Placement& place, Fp duration, bool restart);
};

class ActorIdToAttackActionNamesPair : public Object {
 public:
  int32_t actorBaseId = 0;
  List<std::string> attackActionNames;
};

class ActorIdAttackActionNamesAsset : public DataAsset {
 public:
  List<ActorIdToAttackActionNamesPair> idToAttackActionNamesPairs;

  static Ptr<ActorIdAttackActionNamesAsset> GetAsset();
  HIDDEN const List<std::string>* GetAttackActionNames(int32_t actorId) const;  // null when there are none
};

}  // namespace zarn
