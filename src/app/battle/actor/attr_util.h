#pragma once

#include <memory>
#include <string>
#include <utility>

#include "app/battle/actor/actor_attr.h"
#include "app/battle/fwd.h"
#include "engine/core/any.h"
#include "engine/core/list.h"
#include "engine/core/ordered_map.h"
#include "engine/core/pointers.h"
#include "fixed/fp_vector.h"

class STAttr;
class STFesActor;

namespace zarn {

// Attributes as a save holds them, and what an actor has of them.
class ActorAttrBaseSetWrapper : public Object {
 public:
  ActorAttrBaseSet Shared;
  FinalActorAttr Final;

  void Apply(const Any& aps, const List<std::shared_ptr<const ::STAttr>>& attrs, bool resetAll);
  void AddValue(EAttrType type, Fp value) { Shared[type] += value; }
  void ApToAttr(const Any&) {}  // points are worth nothing here
  void ApplyFinal() { Final.CaculateFinal(Shared); }
};

// For scripts: turning actors, and setting up those that are only shown.
struct ActorUtilJs {
  static void TurnToTarget(Ptr<ActorBase> actor, Ptr<ActorBase> target, bool turn360);
  static void TurnToPos(Ptr<ActorBase> actor, Fp2 pos, bool turn360);
  static void BackToPos(Ptr<ActorBase> actor, Fp2 pos, bool turn360);
  static int32_t GetFactorActorQuality(float score);
  static bool InitPlayerObjAttrFromFesActor(Ptr<PlayerObjForGUI> player, std::shared_ptr<const ::STFesActor> fesSrc);
  static List<std::string> PotentialAddAttrGetDescString(float addAtk, float addSkill, float addJump, float addDash);
  static std::string GetBlessUnlockCondition();  // exists in scripts only: throws
};

// How attributes, their rates and the points that are handed out belong together.
struct AttrUtil {
  using PointMap = OrderedMap<EAttrPointType, float>;
  using PointList = List<std::pair<EAttrPointType, float>>;

  static EAttrType GetRelateAttr(EAttrType type);
  static EAttrType GetScoreRelateAttr(EAttrType type);
  static EAttrPointType GetAttr(EAttrType type);
  static std::string GetName(EAttrType type);
  static PointMap ToApMap(const PointList& points);
  static PointMap& AddToApMap(PointMap& map, const PointList& points);
  static PointMap& AsFinal(PointMap& map, float supporterAddRate);
  static PointList& SortAttrPoints(PointList& points);
};

}  // namespace zarn
