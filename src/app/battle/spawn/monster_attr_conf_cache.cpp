/*
 * Answers for an attribute id and a level with a row of the table, or with one mixed from the rows
 * around that level. The rows are grouped by id once, on construction. Instance builds the one
 * object on first use, and after ClearCache the next call reads the table again.
 */
#include "app/battle/spawn/monster_attr_conf_cache.h"

#include "config/xlsx_fixed_point/monster_attr_config.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

Own<MonsterAttrConfCache>& Held() {
  static Own<MonsterAttrConfCache> instance;
  return instance;
}

Ref<MonsterAttrConfigFixedPointWrap> Between(const MonsterAttrConfigFixedPointWrap& low,
                                             const MonsterAttrConfigFixedPointWrap& high, int32_t level) {
  // Level 13 between rows of 10 and 20 gives 0.3, so Hp of 100 and 200 becomes 130.
  const Fp part = Fp(level - low.Level()) / Fp(high.Level() - low.Level());
  const auto mix = [part](Fp a, Fp b) { return a + part * (b - a); };
  // Whatever is not mixed below keeps the value of the lower row.
  const Ref<MonsterAttrConfigFixedPointWrap> row = low.Clone();
  row->SetHp(mix(low.Hp(), high.Hp()));
  row->SetAttack(mix(low.Attack(), high.Attack()));
  row->SetDefence(mix(low.Defence(), high.Defence()));
  row->SetElementDamageAddRate(mix(low.ElementDamageAddRate(), high.ElementDamageAddRate()));
  return row;
}

}  // namespace

MonsterAttrConfCache::MonsterAttrConfCache() {
  for (const auto& row : XlsxFixedPoint::Xlsx::MonsterAttrConfigFixedPoint()) ConfigByIdx[row->Id()].push_back(row);
}

Ptr<MonsterAttrConfCache> MonsterAttrConfCache::Instance() {
  FSP_TRACK(322);
  if (!Held()) Held() = MakeOwn<MonsterAttrConfCache>();
  return Held();
}

void MonsterAttrConfCache::ClearCache() {
  FSP_TRACK(323);
  Held() = nullptr;
}

Ref<MonsterAttrConfigFixedPointWrap> MonsterAttrConfCache::GetMonsterAttr(uint32_t attrId, int32_t level) const {
  FSP_TRACK(324, attrId, level);
  const auto* rows = ConfigByIdx.Find(attrId);
  if (rows == nullptr) return {};
  // Finds the last row not above the level. Rows must come in ascending order of level for the
  // neighbours to be the nearest.
  int low = rows->Count() - 1;
  while (low >= 0 && (*rows)[low]->Level() > level) --low;
  if (low < 0) return {};
  if ((*rows)[low]->Level() == level) return (*rows)[low];
  for (int high = low + 1; high < rows->Count(); ++high) {
    if ((*rows)[high]->Level() >= level) return Between(*(*rows)[low], *(*rows)[high], level);
  }
  // Above the highest level the last row holds unchanged.
  return (*rows)[low];
}

}  // namespace zarn
