/*
 * Turns authored spawn regions into spawn attempts, each pairing an entry of a region's monster
 * list with a position worked out from the region's center, half size and a place index.
 * GetMonstersToSpawn first moves the region to what it follows and then builds the attempts, so
 * positions match the moved center. A random group picks one child region on first use and passes
 * calls on to it until Awake clears the pick. In online mode sizes, buffs and offsets come from
 * the fixed-point components beside the region. Entries, places and picks share the spawn random
 * functions of BattleUtils, so the order of calls decides which draw serves what.
 */
#include "app/battle/spawn/spawn_regions.h"

#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/map/fixed_mirrors.h"
#include "engine/core/log.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

void SpawnRegion::Awake() {
  const bool isInGroup = static_cast<bool>(GetComponentInParent<SpawnRegionRandomGroup>(true));
  m_mapElementTypeCached = isInGroup ? MapElementType::None : MapElementType::SpawnRegion;
}

// ---- Places

Fp2 SpawnRegion::HalfSize() const {
  Fp2 size{Fp(Width()), Fp(Height())};
  // Online the fixed-point size replaces the one converted from Width and Height; without that
  // component the converted size stays and a warning is given.
  if (PvpDefine::IsOnlineMode()) {
    if (const auto fixed = GetComponent<MapElementFixed>()) size = {fixed->Width, fixed->Height};
    else WarnOfMissing(*this);
  }
  return {size.x * Fp::Point5, size.y * Fp::Point5};
}

Fp2 SpawnRegion::generateSpawnPosByIndex(int32_t index) {
  FSP_TRACK(473, index);
  const Fp2 center = GetGlobalPosFp(), half = HalfSize();
  const auto draw = [](Fp reach) { return BattleUtils::RandomRangeForMonsterSpawn(-reach, reach); };
  // Spaces the places evenly from -reach to reach: with reach 3 and count 4 the step is 2, so
  // places 0 to 3 give -3, -1, 1 and 3. A single place sits at 0, as count - 1 would be a zero
  // divisor.
  const auto spread = [](Fp reach, int32_t count, int32_t place) {
    return count >= 2 ? Fp(2) * reach / Fp(count - 1) * Fp(place) - reach : Fp::Zero;
  };
  switch (GenPosType) {
    case SceneSpawnRegionGenPosType::RandomX: return {center.x + draw(half.x), center.y};
    case SceneSpawnRegionGenPosType::RandomXY: {
      // x is drawn before y; swapping the two would hand the same random values to the other axis.
      const Fp x = center.x + draw(half.x);
      return {x, center.y + draw(half.y)};
    }
    case SceneSpawnRegionGenPosType::Grid: {
      // Counts below 1 are raised in the fields themselves, since the modulo and division below
      // need divisors above zero.
      GridXCount = std::max(GridXCount, 1);
      GridYCount = std::max(GridYCount, 1);
      // The index fills a row first, then moves to the next, and wraps at the end: in a 2 by 2
      // grid index 3 is column 1, row 1, and index 4 is column 0, row 0 again.
      return {center.x + spread(half.x, GridXCount, index % GridXCount),
              center.y + spread(half.y, GridYCount, index / GridXCount % GridYCount)};
    }
    case SceneSpawnRegionGenPosType::Ring: {
      RingSegments = std::max(RingSegments, 2);
      // One segment is a full turn divided by RingSegments: index 1 of 4 gives 2 * pi / 4, a
      // quarter turn, which lands at center.y + half.y. Unequal half sizes stretch the ring into
      // an ellipse.
      const Fp angle = Fp(2 * index) * Fp::Pi / Fp(RingSegments);
      return {center.x + MathFp::cos(angle) * half.x, center.y + MathFp::sin(angle) * half.y};
    }
    case SceneSpawnRegionGenPosType::Center: break;
  }
  return center;
}

Fp2 SpawnRegion::GetPosOutsideWall(Fp2 position) const {
  const Fp2 center = GetGlobalPosFp(), way = position - center;
  const Fp length = MathFp::length(way);
  // A position on the center has no direction, and its zero length must not reach the division
  // below.
  if (length <= Fp::Zero) return position;
  const Fp2 dir = way / length;
  using Mask = LayerHelper::LayerMaskEx;
  const RaycastHit2DWarp wall =
      BattleUtils::RayCastGround(center, dir, length, static_cast<int32_t>(Mask::Solid | Mask::AirWall), false);
  // Stops one unit short of the wall, measured from the center: a wall met at distance 5 puts the
  // place at distance 4. With nothing in between the position is returned as it came.
  return wall ? center + dir * (wall.distance - Fp::One) : position;
}

Fp2 SpawnRegion::GetSpawnPos(int32_t index) {
  const Fp2 place = generateSpawnPosByIndex(index);
  return CollisionProcType == SceneSpawnRegionCollisionProcType::AutoPushFromGround ? GetPosOutsideWall(place) : place;
}

// Gives the places before any push away from walls, so they can differ from GetSpawnPos. In the
// random modes it holds one freshly drawn place.
List<Fp2> SpawnRegion::GetAllLocations() {
  List<Fp2> places;
  for (int32_t i = 0; i < GetLocationCount(); ++i) places.push_back(generateSpawnPosByIndex(i));
  return places;
}

int32_t SpawnRegion::GetLocationCount() const {
  if (GenPosType == SceneSpawnRegionGenPosType::Grid) return GridXCount * GridYCount;
  return GenPosType == SceneSpawnRegionGenPosType::Ring ? RingSegments : 1;
}

// ---- Monsters

SpawnMonsterAttemptItem SpawnRegion::AttemptOf(int32_t entry, int32_t place) {
  SpawnMonsterAttemptItem attempt{.Source = this, .IndexInRegion = place, .Dir = Fp(Dir), .Data = FixedSpawnList[entry]};
  if (PvpDefine::IsOnlineMode()) {
    if (const auto fixed = GetComponent<SpawnRegionFixed>()) {
      // The fixed list is matched with the authored one by entry number; an entry past its end
      // gets an empty buff list.
      const bool hasBuffs = entry < fixed->FixedSpawnList.Count();
      attempt.Buffs = hasBuffs ? fixed->FixedSpawnList[entry]->Buffs : List<BuffAddConfigFp>();
    } else {
      WarnOfMissing(*this);
    }
  }
  attempt.Pos = GetSpawnPos(place);
  return attempt;
}

// The entry is indexed right after the draw, so callers must rule out an empty list first. With a
// place, the monster stands at place 0 whichever entry was drawn; without one, no position is
// computed and no random value is spent on it.
SpawnMonsterAttemptItem SpawnRegion::Draw(bool withPlace) {
  const int32_t entry = BattleUtils::RandomRangeIntForMonsterSpawn(0, FixedSpawnList.Count());
  SpawnMonsterAttemptItem attempt = withPlace ? AttemptOf(entry, 0) : SpawnMonsterAttemptItem();
  // A drawn attempt carries a clone, whereas attempts for the whole list refer to the list's own
  // entries.
  attempt.Data = FixedSpawnList[entry]->Clone();
  return attempt;
}

SpawnRegion::Attempts SpawnRegion::GetMonstersToSpawn() {
  FSP_TRACK(474);
  // Has to come first, because the positions below are computed from the region's current center.
  UpdateRegionPosition();
  if (!IsRandom()) return GetAllPossibleMonsters();
  return FixedSpawnList.empty() ? Attempts() : Attempts{Draw(true)};
}

// Fills in the monster data without computing positions or moving the region. In random mode it
// makes a draw of its own, separate from that of GetMonstersToSpawn.
SpawnRegion::Attempts SpawnRegion::GetMonstersForPreload() {
  if (IsRandom()) return FixedSpawnList.empty() ? Attempts() : Attempts{Draw(false)};
  Attempts attempts;
  for (int32_t i = 0; i < FixedSpawnList.Count(); ++i) attempts.push_back({.IndexInRegion = i, .Data = FixedSpawnList[i]});
  return attempts;
}

// Ignores the random mode. Each entry takes the place with its own number, so entry 5 in a 2 by 2
// grid shares the place of entry 1.
SpawnRegion::Attempts SpawnRegion::GetAllPossibleMonsters() {
  Attempts attempts;
  for (int32_t i = 0; i < FixedSpawnList.Count(); ++i) attempts.push_back(AttemptOf(i, i));
  return attempts;
}

int32_t SpawnRegion::GetMonsterToSpawnCount() { return IsRandom() ? 1 : FixedSpawnList.Count(); }
void SpawnRegion::MonsterSpawnCallBack(Ptr<PlayerObj> monster) { Call(SpawnCallBack, monster); }

// ---- Whom it follows

Ptr<Transform> SpawnRegion::FollowTarget() {
  // The check also applies to a target given through SetFollowTarget.
  if (m_followTarget && !m_followTarget->gameObject().activeInHierarchy()) m_followTarget = nullptr;
  if (m_followTarget) return m_followTarget;
  const bool isMissed = BindTarget != GameUtility::SpecialTargetType::Player;
  const Ptr<GameObject> target = GameUtility::GetSpecialTarget(BindTarget, BindTargetName, isMissed);
  // A failed search is stored as null, so the next call searches again; a found target is kept.
  return m_followTarget = target ? Ptr<Transform>(&target->transform()) : nullptr;
}

void SpawnRegion::UpdateRegionPosition() {
  FSP_TRACK(475);
  const Ptr<Transform> target = FollowTarget();
  // With nothing to follow the region stays where it is.
  if (!target) return;
  transform().SetPosition(target->position() + PosOffset);
  // Online the fixed-point position must move as well, because the fixed-point results are
  // computed from it. Its x and y come from the owner's fixed-point position, not from the floats
  // set above.
  if (!PvpDefine::IsOnlineMode()) return;
  const auto model = target->GetComponent<ActorModel>();
  const auto place = GetComponent<TransformFixed>();
  const auto fixed = GetComponent<SpawnRegionFixed>();
  if (!model || !model->Owner() || !place || !fixed) return Log(LogLevel::Warning, "GamePlay", "run here? 待处理");
  const Fp2 owner = model->Owner()->PositionFp();
  place->globalPos = {owner.x + fixed->PosOffset.x, owner.y + fixed->PosOffset.y, place->globalPos.z + fixed->PosOffset.z};
}

// ---- Groups

void SpawnRegionRandomGroup::Awake() {
  m_subCached.clear();
  for (const auto& region : GetComponentsInChildren<SpawnRegion>(true)) m_subCached.push_back(region);
  m_RandCached = -1;
}

// The first caller makes the pick and later callers get the same region, so the count, the
// positions and the callback all concern the region whose monsters were spawned. Null when the
// group has no regions.
Ptr<SpawnRegion> SpawnRegionRandomGroup::getRandomSpawnRegion() {
  if (m_subCached.empty()) return {};
  if (m_RandCached < 0) m_RandCached = BattleUtils::RandomRangeIntForMonsterSpawn(0, m_subCached.Count());
  return m_subCached[m_RandCached];
}

SpawnRegionRandomGroup::Attempts SpawnRegionRandomGroup::GetMonstersToSpawn() {
  const Ptr<SpawnRegion> chosen = getRandomSpawnRegion();
  return chosen ? chosen->GetMonstersToSpawn() : Attempts();
}

int32_t SpawnRegionRandomGroup::GetMonsterToSpawnCount() {
  const Ptr<SpawnRegion> chosen = getRandomSpawnRegion();
  return chosen ? chosen->GetMonsterToSpawnCount() : 0;
}

// Goes through all children rather than the picked one, and leaves the pick unmade if there is
// none yet.
SpawnRegionRandomGroup::Attempts SpawnRegionRandomGroup::GetAllPossibleMonsters() {
  Attempts attempts;
  for (const Ptr<SpawnRegion>& region : m_subCached) {
    const Attempts more = region->GetAllPossibleMonsters();
    attempts.insert(attempts.end(), more.begin(), more.end());
  }
  return attempts;
}

void SpawnRegionRandomGroup::MonsterSpawnCallBack(Ptr<PlayerObj> monster) {
  if (const Ptr<SpawnRegion> chosen = getRandomSpawnRegion()) chosen->MonsterSpawnCallBack(monster);
}

Fp2 SpawnRegionRandomGroup::GetSpawnPos(int32_t index) {
  const Ptr<SpawnRegion> chosen = getRandomSpawnRegion();
  // A group without regions answers with a default position.
  return chosen ? chosen->GetSpawnPos(index) : Fp2();
}

void SpawnRegionRandomGroup::UpdateRegionPosition() {
  if (const Ptr<SpawnRegion> chosen = getRandomSpawnRegion()) chosen->UpdateRegionPosition();
}

}  // namespace zarn
