/*
 * Measures what config tables cost in look-ups, in loading and in compile time, each against a
 * plain counterpart. Bridge makes the tables in memory, and the keys of a row follow from its
 * number, so a table and its rival map can be asked for the same row without storing any keys. The
 * bridge has to be handed over before the first table is asked for, which main does.
 */
#include <benchmark/benchmark.h>

#include <random>
#include <unordered_map>

#include "XlsxFixedPoint.pb.h"
#include "allocations.h"
#include "config/xlsx/effect_limiter_conf.h"
#include "config/xlsx/monster_attr_config.h"
#include "config/xlsx/monster_config.h"
#include "config/xlsx_fixed_point/monster_attr_config.h"
#include "config/xlsx_loader_center.h"
#include "ratio.h"
#include "xlsx.pb.h"

namespace zarn {
namespace {

constexpr int rowCount = 10'000;

// Writes each row as a length of four bytes, in the machine's own byte order, followed by the
// serialized message. A message of 50 bytes takes up 54. LoadRows walks through the same layout by
// hand, so both have to change together.
template <class Row, class Fill> std::string Table(int count, Fill fill) {
  std::string file;
  for (int i = 0; i < count; ++i) {
    Row row;
    fill(row, i);
    const std::string bytes = row.SerializeAsString();
    const auto length = static_cast<int32_t>(bytes.size());
    file.append(reinterpret_cast<const char*>(&length), 4).append(bytes);
  }
  return file;
}

// The prefix alone has 25 characters, more than common strings keep inline, so a look-up that
// copied the text would show up in the count of allocations. The names differ only at their ends,
// which makes comparisons read nearly all of them.
std::string EffectName(int i) { return "Effect/Battle/Hit/Sample_" + std::to_string(i); }

// Splits the row number into a pair of keys: row 1234 gets id 12 and level 34. Ten thousand rows
// thus fill ids 0 to 99 with levels 0 to 99, without a duplicate. The parameter is generic because
// two message types share these fields.
void FillAttributes(auto& row, int i) {
  row.set_id(i / 100);
  row.set_level(i % 100);
  row.set_hp(i);
  row.set_attack(i);
}

void FillMonster(::MonsterConfig& row, int i) {
  row.set_id(900'000 + i);
  row.set_name("Monster_" + std::to_string(i));
  row.set_logicres("Sample/Monster/Logic_" + std::to_string(i));
  row.set_scale(1);
  row.set_movespeed(2);
  row.set_monsterattr(i);
  row.set_width(1);
  row.set_height(2);
  row.add_bufflist("born_shield");
  // Asking for the mutable message marks it as present, so it is written even though it has no
  // content.
  row.mutable_renderconf();
}

class Bridge : public XlsxReader::IXlsxLoaderBridge {
 public:
  TableFile GetBytes(std::string_view name) override {
    if (name == "EffectLimiterConf") {
      return {Table<::EffectLimiterConf>(rowCount, [](auto& row, int i) { row.set_effect(EffectName(i)); }), nullptr};
    }
    if (name == "MonsterAttrConfig") {
      return {Table<::MonsterAttrConfig>(rowCount, [](auto& row, int i) { FillAttributes(row, i); }), nullptr};
    }
    if (name == "MonsterAttrConfigFixedPointWrap") {
      return {Table<::MonsterAttrConfigFixedPoint>(rowCount, [](auto& row, int i) { FillAttributes(row, i); }), nullptr};
    }
    // Any name not matched above gets monsters, so another table needs a branch of its own before
    // this line.
    return {Table<::MonsterConfig>(rowCount, FillMonster), nullptr};
  }
};

// Row numbers in no order.
const std::vector<int>& Asked() {
  static const std::vector<int> asked = [] {
    // The fixed seed gives the same rows in each run, which keeps results comparable.
    std::mt19937 random(1);
    std::vector<int> rows(1'000'000);
    for (int& row : rows) row = static_cast<int>(random() % rowCount);
    return rows;
  }();
  return asked;
}

// Looks up a million rows in the table and in a map with the same keys.
template <class Get, class Map, class KeyOf> void CompareLookUps(const char* name, Get get, const Map& map, KeyOf keyOf) {
  auto ours = [&] {
    for (int row : Asked()) benchmark::DoNotOptimize(get(row));
  };
  ours();  // views are made on the first look
  // The first pass has also built the list of asked rows, so the counter may not move at all
  // during the second one. A single allocation in a million look-ups fails the check.
  const size_t before = allocations;
  ours();
  if (allocations != before) {
    std::printf("%s allocates\n", name);
    CheckAim(false);
  }
  CompareRuns(
      name, ours,
      [&] {
        for (int row : Asked()) {
          const auto found = map.find(keyOf(row))->second;  // the table hands out copies, too, which hold views
          benchmark::DoNotOptimize(found);
        }
      },
      2);
}

void LookUpRows() {
  auto& monsters = Xlsx::MonsterConfig();
  std::unordered_map<int, MonsterConfigRow> byId;
  for (MonsterConfigRow row : monsters) byId[row.Id()] = row;
  CompareLookUps(
      "look-up by number", [&](int row) { return monsters.Get(900'000 + row); }, byId,
      [](int row) { return 900'000 + row; });

  // Static, so that the lambda for the map's keys can use it without a capture and return a
  // reference that stays valid.
  static std::vector<std::string> names;
  for (int i = 0; i < rowCount; ++i) names.push_back(EffectName(i));
  auto& effects = Xlsx::EffectLimiterConf();
  std::unordered_map<std::string, EffectLimiterConfRow> byName;
  for (EffectLimiterConfRow row : effects) byName[row.Effect()] = row;
  CompareLookUps(
      "look-up by text", [&](int row) { return effects.Get(names[row]); }, byName,
      [](int row) -> const std::string& { return names[row]; });

  // Packs both keys into one number, the id in the upper 32 bits: row 1234 becomes 12 * 2^32 + 34.
  // The cast comes before the shift, since an int is too narrow for it.
  auto pairKey = [](int row) { return static_cast<uint64_t>(row / 100) << 32 | static_cast<uint64_t>(row % 100); };
  auto& attributes = Xlsx::MonsterAttrConfig();
  std::unordered_map<uint64_t, MonsterAttrConfigRow> byPair;
  // Pairs the row at position i with the key computed from i, which relies on the table keeping
  // the order in which Table wrote the rows.
  for (int i = 0; i < rowCount; ++i) byPair[pairKey(i)] = attributes[i];
  CompareLookUps(
      "look-up by pair", [&](int row) { return attributes.Get(row / 100, row % 100); }, byPair, pairKey);

  auto& views = XlsxFixedPoint::Xlsx::MonsterAttrConfigFixedPoint();
  std::unordered_map<uint64_t, Ref<MonsterAttrConfigFixedPointWrap>> viewsByPair;
  for (int i = 0; i < rowCount; ++i) viewsByPair[pairKey(i)] = views[i];
  CompareLookUps(
      "look-up of a view by pair", [&](int row) { return views.Get(row / 100, row % 100); }, viewsByPair, pairKey);
}

void LoadRows() {
  // Built once, outside both timed parts, so only reading is compared.
  const std::string file = Table<::MonsterConfig>(100'000, FillMonster);
  CompareRuns(
      "loading 100,000 rows",
      [&] {
        Xlsx::XlsxLoader_MonsterConfig loader;
        loader.Load(file);
        benchmark::DoNotOptimize(loader.Count());
      },
      [&] {
        std::vector<std::unique_ptr<::MonsterConfig>> rows;
        // The map holds bare pointers into messages owned by rows. Each message has its own
        // allocation, so they stay valid while the vector grows.
        std::unordered_map<int, const ::MonsterConfig*> byId;
        for (size_t at = 0; at < file.size();) {
          int32_t length;
          // Copied rather than read through a cast, because a length can start at any offset,
          // aligned or not.
          std::memcpy(&length, &file[at], 4);
          auto& row = rows.emplace_back(std::make_unique<::MonsterConfig>());
          row->ParseFromArray(&file[at + 4], length);
          byId.emplace(row->id(), row.get());
          // Skips the length and the message: a message of 50 bytes at offset 0 puts the next
          // length at 54.
          at += 4 + static_cast<size_t>(length);
        }
        benchmark::DoNotOptimize(byId.size());
      },
      1.3);
}

void CompileReaders() {
  // The options are appended to the command as they are, so they have to begin with a space.
  auto compile = [](const std::string& options) {
    if (std::system((COMPILE_SAMPLE + options).c_str()) != 0) std::printf("the sample doesn't compile\n");
  };
  CompareRuns(
      "compiling a source that reads ten tables", [&] { compile(" -DTABLES"); }, [&] { compile(""); }, 1.5);
}

}  // namespace
}  // namespace zarn

int main() {
  zarn::XlsxReader::XlsxLoaderCenter::Initialize(zarn::MakeOwn<zarn::Bridge>());
  zarn::LookUpRows();
  zarn::LoadRows();
  zarn::CompileReaders();
}
