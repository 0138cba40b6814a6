/*
 * Turns actors towards or away from places, fills a hero that is only shown from its stored data,
 * and converts attributes and their points. The longest path is InitPlayerObjAttrFromFesActor:
 * stored attributes go through ActorAttrBaseSetWrapper into the player, then talents, blesses and
 * potentials become trigger nodes, and at the end these are told of the start. The icon, order and
 * id given to nodes here are what the icon display later filters and sorts by. The point helpers
 * at the end change the map or list they are given and return it for chaining.
 */
#include "app/battle/actor/attr_util.h"

#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/battle/player/trigger/player_trigger_node.h"
#include "app/battle/player/trigger/player_trigger_util.h"
#include "common_struct.pb.h"
#include "config/xlsx/base_actor_potential_conf.h"
#include "config/xlsx/base_actor_talent_quality_conf.h"
#include "config/xlsx/client_show_misc.h"
#include "config/xlsx/fes_actor_misc.h"
#include "config/xlsx/misc.h"
#include "config/xlsx/st_trigger.h"
#include "config/xlsx/talent_effect_conf.h"
#include "config/xlsx_fixed_point/base_actor_attr_conf.h"
#include "engine/core/format.h"
#include "engine/core/number.h"
#include "engine/core/type.h"
#include "fixed/fp_math.h"
#include "framework/debug/log_tool.h"
#include "framework/locale/localization_manager.h"
#include "math/support/pvp_define.h"
#include "typedef.pb.h"

namespace zarn {
namespace {

using Localization::LocalizationManager;
using Moxa::Debug::LogTool;

// Only bullets can turn all the way round.
void Turn(ActorBase& actor, Fp2 way, bool turn360) {
  // With turn360 set, an actor that isn't a bullet still just looks left or right. If the way is
  // straight up or down, x has no sign and the facing stays as it was.
  const Ptr<BulletObj> bullet = turn360 ? actor.AsBullet() : nullptr;
  if (bullet) bullet->ChangeDir2(way);
  else if (way.x != Fp::Zero) actor.SetDirFp(MathFp::sign(way.x));
}

void Add(PlayerTriggerMgr& triggers, const Ref<PlayerTriggerNode>& node, PlayerTriggerNodeSource source,
         const std::string& icon, int32_t sortOrder, int32_t id) {
  // Lets callers hand over the result of NewTriggerNode unchecked. The fields are filled before
  // AddTriggerNode, so the manager receives a finished node.
  if (!node) return;
  node->Source = source;
  node->Icon = icon;
  node->SortOrder = sortOrder;
  node->BlessID = id;
  triggers.AddTriggerNode(node);
}

void AddTalent(PlayerTriggerMgr& triggers, const ::STTalent& talent, int32_t sortOrder) {
  // Two tables are followed: id and quality lead to an effect, and the effect to its triggers. A
  // missing row, another effect type or an empty trigger list drops the talent without a message.
  const BaseActorTalentQualityConfRow quality = Xlsx::BaseActorTalentQualityConf().Get(talent.id(), talent.quality());
  if (!quality) return;
  const TalentEffectConfRow effect = Xlsx::TalentEffectConf().Get(quality.TalentEffectId());
  if (!effect || effect.EffectType() != ::ETalentEffectType_DungeonTrigger || effect.Trigger().Count() == 0) return;
  // Just the first trigger is used; the count checked above makes this index valid.
  const auto trigger = effect.Trigger()[0];
  const Ref<PlayerTriggerNode> node = PlayerTriggerMgr::NewTriggerNode(static_cast<int32_t>(trigger.TriggerId()),
                                                                       static_cast<int32_t>(trigger.TriggerLevel()));
  // Needed although Add checks as well, because the node is written to before it gets there.
  if (!node) return;
  node->TriggerGroup = EPlayerTriggerGroup::None;
  node->Quality = static_cast<int32_t>(talent.quality());
  Add(triggers, node, PlayerTriggerNodeSource::Talent, Format("Talent_{0}", talent.id()), sortOrder,
      static_cast<int32_t>(talent.id()));
}

void AddPotential(PlayerTriggerMgr& triggers, const ::STPotential& potential) {
  const BaseActorPotentialConfRow conf = Xlsx::BaseActorPotentialConf().Get(potential.id());
  if (!conf || !conf.HasTriggerInfo()) return;
  const STTriggerRow trigger = conf.TriggerInfo();
  const Ref<PlayerTriggerNode> node =
      PlayerTriggerMgr::NewTriggerNode(static_cast<int32_t>(trigger.Id()), static_cast<int32_t>(trigger.Level()));
  // The empty icon keeps ultra skills out of the potential displays, which skip nodes without one.
  // The node itself is still added.
  const std::string icon = conf.IsUltraSkill() == 1 ? "" : Format("Potential_{0}", potential.id());
  Add(triggers, node, PlayerTriggerNodeSource::Potential, icon, static_cast<int32_t>(potential.timestamp()),
      static_cast<int32_t>(potential.id()));
}

template <class T> T Find(std::initializer_list<std::pair<EAttrType, T>> map, EAttrType key, const char* mapName) {
  // A linear search over a few pairs. A missing key is logged and yields None, so T must have such
  // a member and callers have to expect it.
  for (const auto& [from, to] : map) {
    if (from == key) return to;
  }
  LogTool::LogError("AttrUtil", Format("No such key in {0} map", mapName));
  return T::None;
}

}  // namespace

// ---- Turning

void ActorUtilJs::TurnToTarget(Ptr<ActorBase> actor, Ptr<ActorBase> target, bool turn360) {
  FSP_TRACK(2454, actor, target, turn360);
  Turn(*actor, target->PositionFp() - actor->PositionFp(), turn360);
}

void ActorUtilJs::TurnToPos(Ptr<ActorBase> actor, Fp2 pos, bool turn360) {
  FSP_TRACK(2455, actor, pos, turn360);
  Turn(*actor, pos - actor->PositionFp(), turn360);
}

void ActorUtilJs::BackToPos(Ptr<ActorBase> actor, Fp2 pos, bool turn360) {
  FSP_TRACK(2456, actor, pos, turn360);
  // The operands are swapped against TurnToPos, which makes the actor look away: at x 3 with pos
  // at 5 the way is -2, so it faces left.
  Turn(*actor, actor->PositionFp() - pos, turn360);
}

// ---- Heroes that are only shown

int32_t ActorUtilJs::GetFactorActorQuality(float score) {
  FSP_TRACK(2452, score);
  int32_t quality = 0;
  // Counts the thresholds reached, which must be in ascending order as the loop stops at the first
  // one missed. With 10, 20 and 30 a score of 25 gives 2, and exactly 30 gives 3.
  for (const int32_t threshold : Xlsx::Misc().First().FesActorMisc().QualityScoreRequire()) {
    if (score < static_cast<float>(threshold)) break;
    ++quality;
  }
  return quality;
}

void ActorAttrBaseSetWrapper::Apply(const Any& aps, const List<std::shared_ptr<const ::STAttr>>& attrs, bool resetAll) {
  FSP_TRACK(3611, resetAll);
  // Clearing first lets Apply be called again without adding to the result of the call before.
  Shared.SetToZero();
  for (const auto& one : attrs) {
    if (one) Shared.AddStored(one->type(), PvpDefine::GetFpUnknown(static_cast<float>(one->value())));
  }
  if (!aps.IsNone()) ApToAttr(aps);
  // Comes after the points, which may contribute, and before ApplyFinal, so that the final values
  // are built from a hero with at least some life.
  if (Shared[EAttrType::Hp] <= Fp::Zero) Shared[EAttrType::Hp] = 1;
  // Without resetAll, ApplyFinal starts from whatever Final already holds.
  if (resetAll) Final = {};
  ApplyFinal();
}

// Returns true on every path, so the result doesn't tell whether anything was filled in. Without a
// source or with an unknown id the player is left as it was.
bool ActorUtilJs::InitPlayerObjAttrFromFesActor(Ptr<PlayerObjForGUI> player, std::shared_ptr<const ::STFesActor> fesSrc) {
  FSP_TRACK(2453);
  if (!fesSrc) return true;
  const ::STFesActor& hero = *fesSrc;
  if (!XlsxFixedPoint::Xlsx::BaseActorAttrConfFixedPoint().Get(hero.id(), XlsxReader::ErrType::Error)) {
    LogTool::LogError("GamePlay", Format("no actor id found: ${0}", hero.id()));
    return true;
  }
  PlayerObj& shown = *player->PlayerObj;
  List<std::shared_ptr<const ::STAttr>> stored;
  // Each pointer aims at an attribute inside the hero but shares ownership of fesSrc, so nothing
  // is copied and the hero lives at least as long as the list.
  for (const ::STAttr& one : hero.base_attrs()) stored.emplace_back(fesSrc, &one);
  ActorAttrBaseSetWrapper attributes;
  attributes.Apply({}, stored, false);
  ActorCreateAttr attr;
  attr.BaseAttr = attributes.Shared;
  shown.Attr->InitAttr(&attr);

  PlayerTriggerMgr& triggers = *shown.TriggerMgr;
  // The index becomes the sort order, which records the talents' stored sequence; blesses and
  // potentials use their timestamps instead.
  for (int i = 0; i < hero.talents_size(); ++i) AddTalent(triggers, hero.talents(i), i);
  for (const ::STBless& bless : hero.blesses()) {
    const Ref<PlayerTriggerNode> node = PlayerTriggerUtilJs::NewTriggerNodeByBless(bless, true);
    if (!node) continue;
    node->SortOrder = static_cast<int32_t>(bless.timestamp());
    triggers.AddTriggerNode(node);
  }
  for (const ::STPotential& potential : hero.potentials()) AddPotential(triggers, potential);
  // Sent after all nodes have been added, since one added later wouldn't be there to receive the
  // event.
  triggers.NotifyEvent(PlayerBattleTriggerType::Start, {}, {}, nullptr);
  return true;
}

List<std::string> ActorUtilJs::PotentialAddAttrGetDescString(float addAtk, float addSkill, float addJump, float addDash) {
  FSP_TRACK(2459, addAtk, addSkill, addJump, addDash);
  List<std::string> texts;
  const auto add = [&](const char* key, float part) {
    // Parts are fractions, and halves round to the even number: 0.125 becomes 12.5 and then "12%".
    // Parts of zero or less give no text, so the list may hold fewer than four and its places
    // don't tell the kind.
    if (part > 0)
      texts.push_back(LocalizationManager::Instance()->GetStringFormat(key, {Format("{0}%", RoundHalfEven(part * 100))}));
  };
  add("PotentialAttr_Attack", addAtk);
  add("PotentialAttr_Skill", addSkill);
  add("PotentialAttr_Jump", addJump);
  add("PotentialAttr_Dash", addDash);
  return texts;
}

std::string ActorUtilJs::GetBlessUnlockCondition() {
  FSP_TRACK(2461);
  throw NotImplementedError("Unimplemented ts to cs script");
}

// ---- Attributes and their points

EAttrType AttrUtil::GetRelateAttr(EAttrType type) {
  FSP_TRACK(2862, static_cast<int32_t>(type));
  // The reverse of the map in GetScoreRelateAttr, so a new pair belongs in both. Asking with
  // HpRateEq fails here, as it is a value and not a key.
  return Find<EAttrType>({{EAttrType::MaxHp, EAttrType::HpRateEq}, {EAttrType::AtkBase, EAttrType::AtkRateEq}}, type,
                         "attr2relateattr");
}

EAttrType AttrUtil::GetScoreRelateAttr(EAttrType type) {
  FSP_TRACK(2863, static_cast<int32_t>(type));
  return Find<EAttrType>({{EAttrType::HpRateEq, EAttrType::MaxHp}, {EAttrType::AtkRateEq, EAttrType::AtkBase}}, type,
                         "scoreattr2relateattr");
}

EAttrPointType AttrUtil::GetAttr(EAttrType type) {
  FSP_TRACK(2864, static_cast<int32_t>(type));
  return Find<EAttrPointType>({{EAttrType::MaxHp, EAttrPointType::Physique}, {EAttrType::AtkBase, EAttrPointType::Power}},
                              type, "attr2pointattr");
}

std::string AttrUtil::GetName(EAttrType type) {
  FSP_TRACK(2865, static_cast<int32_t>(type));
  return LocalizationManager::Instance()->GetString("AttrName_" + EnumName(type));
}

AttrUtil::PointMap AttrUtil::ToApMap(const PointList& points) {
  PointMap map;
  AddToApMap(map, points);
  return map;
}

AttrUtil::PointMap& AttrUtil::AddToApMap(PointMap& map, const PointList& points) {
  // Points of the same type add up: 10 and 5 for Power become 15, on top of what the map already
  // held.
  for (const auto& [type, value] : points) map[type] += value;
  return map;
}

// Raises the four point types in place. The rates stay in the map, so a second call on it would
// raise the points again.
AttrUtil::PointMap& AttrUtil::AsFinal(PointMap& map, float supporterAddRate) {
  const auto rateOf = [&](EAttrPointType type) {
    const float* points = map.Find(type);
    // Rates are in ten-thousandths, so 1000 means 10 percent, and an absent rate counts as zero.
    return points ? *points / 10000 : 0;
  };
  const float all = rateOf(EAttrPointType::AllRate), supporter = supporterAddRate / 10000;
  const auto raise = [&](EAttrPointType type, EAttrPointType rateType) {
    FSP_TRACK(2866, static_cast<int32_t>(type), static_cast<int32_t>(rateType));
    float& points = map[type];
    // The type's own rate and AllRate are added together, while the supporter's rate multiplies
    // the result: 100 points with rates of 1000, 500 and 2000 give 1.2 * (100 * 1.15) = 138.
    points = (supporter + 1) * (points * ((rateOf(rateType) + all) + 1));
  };
  raise(EAttrPointType::Power, EAttrPointType::PowerRate);
  raise(EAttrPointType::Physique, EAttrPointType::PhysiqueRate);
  raise(EAttrPointType::Tenacity, EAttrPointType::TenacityRate);
  raise(EAttrPointType::Focus, EAttrPointType::FocusRate);
  return map;
}

AttrUtil::PointList& AttrUtil::SortAttrPoints(PointList& points) {
  size_t place = 0;
  for (const ::EAttrPointType shown : Xlsx::Misc().First().ClientShowMisc().Attrs()) {
    // Ends once every place is taken, as points[place] would lie outside the list.
    if (place == points.size()) break;
    for (size_t i = 0; i < points.size(); ++i) {
      // Sorts by swapping each shown type into its place: Focus, Power with Power shown first
      // swaps once and becomes Power, Focus. Both sides are cast to int because they are different
      // enum types.
      if (static_cast<int>(points[i].first) == static_cast<int>(shown)) std::swap(points[i], points[place]);
    }
    ++place;
  }
  return points;
}

}  // namespace zarn
