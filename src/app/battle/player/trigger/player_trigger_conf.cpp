/*
 * Turns the rows of the trigger table into cached items, groups them by id and answers lookups by
 * id and level. Reload converts each row with FromProtoConf and passes the list to
 * BuildTriggerDetailMap, which fills GroupMap. GetConfByItemAndLevel picks a stored row, while
 * GetConfByItemAndLevel_Lerp can also blend two neighbours into a new item and puts the values of
 * the current game mode in use. Both count on the rows of a group standing in rising order of
 * level.
 */
#include "app/battle/player/trigger/player_trigger_conf.h"

#include <algorithm>

#include "config/live_fields_impl.h"
#include "config/xlsx_fixed_point/player_battle_trigger_detail.h"
#include "engine/core/format.h"
#include "engine/core/number.h"
#include "engine/core/text.h"
#include "engine/core/type.h"
#include "framework/debug/log_tool.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

using Item = PlayerBattleTriggerDetailCacheItem;
using Moxa::Debug::LogTool;

// Elements without a counterpart stay.
void Overwrite(List<Fp>& values, const List<Fp>& others) {
  std::copy_n(others.begin(), std::min(values.size(), others.size()), values.begin());
}

// BaseValues and PvpValues are left as loaded, so the next lookup can choose afresh when the mode
// has changed.
void UseValuesOfMode(Item& item) { Overwrite(item.Values, PvpDefine::IsPVPGameMode() ? item.PvpValues : item.BaseValues); }

void MoveTowards(List<Fp>& values, const List<Fp>& others, Fp t) {
  for (size_t i = 0; i < std::min(values.size(), others.size()); ++i) values[i] += t * (others[i] - values[i]);
}

// Needs low.Lvl <= lvl < high.Lvl, which also keeps the divisor above zero. For levels 1 and 5 and
// lvl 2, t is 0.25, so a CD of 8 and one of 4 give 7. The clone keeps the shared row unchanged;
// what is not blended here, such as HilightCD and the texts, is that of the lower row.
Ref<Item> Between(const Item& low, const Item& high, Fp lvl) {
  const Ref<Item> item = low.Clone();
  const Fp t = (lvl - low.Lvl) / (high.Lvl - low.Lvl);
  item->Lvl = lvl;
  MoveTowards(item->Values, high.Values, t);
  MoveTowards(item->BaseValues, high.BaseValues, t);
  MoveTowards(item->PvpValues, high.PvpValues, t);
  item->CD = low.CD + t * (high.CD - low.CD);
  return item;
}

}  // namespace

Ref<Item> Item::FromProtoConf(const Ref<PlayerBattleTriggerDetailFixedPointWrap>& row) {
  const Ref<Item> item = MakeRef<Item>();
  item->Idx = row->Idx();
  item->Lvl = Fp(row->Lvl());
  item->Name = row->Name();
  // Must come before the two cooldowns below, because a text like "v2" is looked up in Values.
  item->Values = item->BaseValues = row->Value();
  item->PvpValues = row->Pvpvalue();
  item->TrigType = ParseEnum<PlayerBattleTriggerType>(row->TrigType()).value_or(PlayerBattleTriggerType::None);
  const std::string& conditions = row->TrigCond();
  for (const std::string_view condition : Split(conditions, ",", EmptyPieces::Drop)) {
    item->TrigCond.emplace_back(condition);
  }
  item->OPFunc = row->OPFunc();
  item->OPParams = row->OPParams();
  for (const std::string& buff : row->OPBuff()) item->OPBuff.push_back(buff);
  item->HilightCD = item->GetConfValue_ConstOrValue(row->HilightCd());
  item->CD = item->GetConfValue_ConstOrValue(row->Cd());
  item->UIShowType =
      ParseEnum<PlayerBattleTriggerUIShowType>(row->UiShowType()).value_or(PlayerBattleTriggerUIShowType::None);
  if (row->OnlyInBattleRun() > 0) item->TimeEnableLimit = PlayerTriggerEnableLimit::OnlyBattleRun;
  item->ExtData = row->ExtData();
  return item;
}

// Indices start at 0: with Values 5, 6, 7 the text "v2" gives 7 and "v3" gives zero. A 'v' without
// a readable number counts as "v0".
Fp Item::GetConfValue_ConstOrValue(const std::string& text) const {
  if (text.empty()) return {};
  if (text[0] == 'v') {
    const int32_t index = ParseInt(std::string_view(text).substr(1)).value_or(0);
    return index >= 0 && index < Values.Count() ? Values[static_cast<size_t>(index)] : Fp();
  }
  try {
    return Fp::Convert(text);
  } catch (const std::exception& error) {
    // A text that is no number costs just this one value, which becomes zero; the loading goes on.
    LogTool::LogError("GamePlay", Format("ERROR converting string to Fp value, trigger is {0}, string is {1}, err msg: {2}",
                                         Idx, text, error.what()));
    return {};
  }
}

PlayerTriggerConf::PlayerTriggerConf() { Reload(); }

void PlayerTriggerConf::Reload() {
  List<Ref<Item>> rows;
  for (const Ref<PlayerBattleTriggerDetailFixedPointWrap>& row :
       XlsxFixedPoint::Xlsx::PlayerBattleTriggerDetailFixedPoint()) {
    rows.push_back(Item::FromProtoConf(row));
  }
  // Groups got earlier through GetConfGroup are dropped by this, while rows still held by a Ref
  // live on.
  BuildTriggerDetailMap(rows);
}

// The rows of an id stand together; what comes later is left out.
void PlayerTriggerConf::BuildTriggerDetailMap(const List<Ref<Item>>& rows) {
  GroupMap.clear();
  Ref<ConfGroup> current;
  for (const Ref<Item>& row : rows) {
    if (!current || current->Key != row->Idx) {
      // Without a current group the next row is looked up again, so a late run is refused row by
      // row. With the ids 5, 5, 7, 5 the last row is logged and left out.
      current = nullptr;
      if (GroupMap.contains(row->Idx)) {
        LogTool::LogError("Actor", "PlayerTriggerConf Dup Detected:" + std::to_string(row->Idx));
        continue;
      }
      current = MakeRef<ConfGroup>();
      current->Key = row->Idx;
      GroupMap[row->Idx] = current;
    }
    current->ConfList.push_back(row);
  }
}

Ptr<PlayerTriggerConf::ConfGroup> PlayerTriggerConf::GetConfGroup(int32_t idx) const {
  const Ref<ConfGroup>* group = GroupMap.Find(idx);
  return group ? Ptr<ConfGroup>(*group) : nullptr;
}

Ref<Item> PlayerTriggerConf::GetConfByItemAndLevel(int32_t idx, int32_t lvl) const {
  const Ptr<ConfGroup> group = GetConfGroup(idx);
  Ref<Item> found;
  for (size_t i = 0; group && i < group->ConfList.size(); ++i) {
    // The last row that fits wins: with levels 1, 5 and 10, lvl 7 gives the row of 5. Below the
    // first level the result is null.
    if (group->ConfList[i]->Lvl <= Fp(lvl)) found = group->ConfList[i];
  }
  return found;
}

Ref<Item> PlayerTriggerConf::GetConfByItemAndLevel_Lerp(int32_t idx, Fp lvl) const {
  const Ptr<ConfGroup> group = GetConfGroup(idx);
  // This check also guarantees that the search below stops at index 0 at the latest.
  if (!group || group->ConfList.empty() || lvl < group->ConfList[0]->Lvl) return {};
  const List<Ref<Item>>& rows = group->ConfList;
  size_t i = rows.size() - 1;
  while (rows[i]->Lvl > lvl) --i;
  // Above the last level, or less than Fp::Point001 past a row's own level, the stored row itself
  // is returned and nothing is cloned.
  const bool isBetween = i + 1 < rows.size() && lvl - rows[i]->Lvl >= Fp::Point001;
  const Ref<Item> item = isBetween ? Between(*rows[i], *rows[i + 1], lvl) : rows[i];
  UseValuesOfMode(*item);
  return item;
}

}  // namespace zarn
