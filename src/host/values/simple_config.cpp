/*
 * Looks up text in named sets and turns it into numbers, flags and colours. A DataSet keeps its
 * cells in one flat list, row after row, and answers a failed lookup of a single cell with a null
 * pointer. SimpleConfig chooses the set, puts DefString in place of that null, and converts the
 * text, falling back on DefInt, DefFloat or DefColor when it doesn't parse. The colour setters
 * send the converted result on to the Paint helpers.
 */
#include "host/values/simple_config.h"

#include <algorithm>
#include <regex>

#include "engine/core/error.h"
#include "engine/core/number.h"
#include "engine/gfx/html_color.h"
#include "engine/ui/graphics/graphic.h"
#include "host/utility/extension.h"

namespace zarn {

namespace {

void Paint(const Ptr<Graphic>& graphic, Color color) {
  if (graphic) graphic->SetColor(color);
}
void Paint(const Ptr<Transform>& object, Color color) {
  if (object) Paint(object->GetComponent<Graphic>(), color);
}
// Depth first through the whole subtree, beginning with the object itself, so SetChildColor
// colours its argument as well.
void PaintAll(const Ptr<Transform>& object, Color color) {
  Paint(object, color);
  // Paint accepts null, but childCount needs an object, hence the test in the loop condition.
  for (int i = 0; object && i < object->childCount(); ++i) PaintAll(object->GetChild(i), color);
}

}  // namespace

// With duplicate names the first column wins; -1 stands for no such column, and Find turns it into
// null.
int32_t DataSet::ColumnOf(std::string_view name) const {
  const auto found = std::find(Names.begin(), Names.end(), name);
  return found == Names.end() ? -1 : static_cast<int32_t>(found - Names.begin());
}

const std::string* DataSet::Find(int32_t row, int32_t column) const {
  // Without this check a column too far right would slip into the next row: with 3 columns, row 0
  // and column 3 would be place 3, the first cell of row 1.
  if (column < 0 || column >= Cols()) return nullptr;
  // Computed in 64 bits so that a large row can't overflow. A negative row ends below zero, as row
  // -1 with column 2 of 3 gives -1, and is refused by the next line.
  const int64_t place = int64_t{row} * Cols() + column;
  return place >= 0 && place < static_cast<int64_t>(Datas.size()) ? &Datas[static_cast<size_t>(place)] : nullptr;
}

// What the names mean depends on the set's type. A Map takes name1 as the name whose position is
// also that of the value; a List takes it as an index from 0 written as text; both ignore name2. A
// table takes one name as a column and the other as a cell value that picks the row, in either
// order.
const std::string* DataSet::Find(const std::string& name1, const std::string& name2) const {
  const auto at = [this](int32_t place) {
    return place >= 0 && place < static_cast<int32_t>(Datas.size()) ? &Datas[static_cast<size_t>(place)] : nullptr;
  };
  if (SetType == EDataSetType::Map) return at(ColumnOf(name1));
  if (SetType == EDataSetType::List) return at(ParseInt(name1).value_or(-1));
  // If both names are columns, name1 is the column and name2 the value to look for.
  const bool isFirstColumn = ColumnOf(name1) >= 0;
  const int32_t column = ColumnOf(isFirstColumn ? name1 : name2);
  if (column < 0) return nullptr;
  const auto cell = std::find(Datas.begin(), Datas.end(), isFirstColumn ? name2 : name1);
  // The flat position gives the row by whole division: with 3 columns a match at 7 lies in row 2.
  // Cells of every column are searched, so the first match in reading order decides the row.
  return cell == Datas.end() ? nullptr : Find(static_cast<int32_t>(cell - Datas.begin()) / Cols(), column);
}

// The first matching row wins. An unknown column makes Find return null for each row, so the
// result is -1 too.
int32_t DataSet::GetRowIndex(const std::string& column, const std::string& value) const {
  for (int32_t row = 0; row < Rows(); ++row) {
    const std::string* cell = Find(row, column);
    if (cell != nullptr && *cell == value) return row;
  }
  return -1;
}

std::vector<std::string> DataSet::GetRowAll(int32_t row) const {
  // The copy below has no bounds check of its own, so a bad row must stop here. Unlike Find, this
  // throws instead of returning null.
  if (row < 0 || row >= Rows()) throw IndexError("The table has no row " + std::to_string(row));
  const auto first = Datas.begin() + static_cast<std::ptrdiff_t>(row) * Cols();
  return {first, first + Cols()};
}

std::vector<std::string> DataSet::GetColAll(const std::string& column) const {
  std::vector<std::string> cells;
  for (int32_t row = 0; row < Rows(); ++row) {
    if (const std::string* cell = Find(row, column)) cells.push_back(*cell);
  }
  return cells;
}

// Gathers numbered columns from 1 up to the first gap: with Item1, Item2 and Item4 the prefix
// "Item" gives two cells. The length depends on the columns alone; a row outside the table yields
// `missing` for each of them.
std::vector<std::string> DataSet::GetRowList(int32_t row, const std::string& prefix, const std::string& missing) const {
  std::vector<std::string> cells;
  for (int32_t number = 1;; ++number) {
    const int32_t column = ColumnOf(prefix + std::to_string(number));
    if (column < 0) return cells;
    const std::string* cell = Find(row, column);
    cells.push_back(cell != nullptr ? *cell : missing);
  }
}

const DataSet* SimpleConfig::FindSet(const std::string& name) const {
  // An empty name means the first set. The pointers returned here lead into ListSet and hold only
  // while it isn't changed.
  if (name.empty()) return ListSet.empty() ? nullptr : &ListSet[0];
  const auto found = std::find_if(ListSet.begin(), ListSet.end(), [&](const DataSet& set) { return set.SetName == name; });
  return found == ListSet.end() ? nullptr : &*found;
}

const DataSet* SimpleConfig::FindTable(const std::string& name) const {
  const DataSet* set = FindSet(name);
  // An empty name still means the first set, so this is null if that one is no table, even if a
  // table follows.
  return set != nullptr && set->SetType == EDataSetType::Table ? set : nullptr;
}

std::vector<std::string> SimpleConfig::GetList(const std::string& setName) const {
  const DataSet* set = FindSet(setName);
  // The type isn't checked, so a table comes back as its flat cells, row after row.
  return set != nullptr ? set->Datas : std::vector<std::string>();
}

std::string SimpleConfig::GetStr(const std::string& name1, const std::string& name2, const std::string& name3) const {
  const std::string* found = nullptr;
  if (name3.empty()) {
    // Without a third name each set is asked in order, and the first that knows the pair wins.
    for (size_t i = 0; i < ListSet.size() && found == nullptr; ++i) found = ListSet[i].Find(name1, name2);
  }
  // Otherwise name1 is read as the name of a set and the other two move up. So ("Colors", "Red")
  // is first tried as a pair in each set, then as "Red" within the set "Colors".
  if (found == nullptr && !name2.empty()) {
    if (const DataSet* set = FindSet(name1)) found = set->Find(name2, name3);
  }
  // An empty cell counts as found and is returned empty; DefString is only for a failed lookup.
  return found != nullptr ? *found : DefString;
}

// A failed lookup arrives here as DefString, so that is parsed first: with DefString "5" and
// DefInt 7, a missing value gives 5.
int32_t SimpleConfig::ToInt(const std::string& text) const { return ParseInt(text).value_or(DefInt); }
float SimpleConfig::ToFloat(const std::string& text) const { return ParseFloat(text).value_or(DefFloat); }
Color SimpleConfig::ToColor(const std::string& text) const { return ParseHtmlColor(text).value_or(DefColor); }

int32_t SimpleConfig::GetInt(const std::string& name1, const std::string& name2, const std::string& name3) const {
  return ToInt(GetStr(name1, name2, name3));
}
float SimpleConfig::GetFloat(const std::string& name1, const std::string& name2, const std::string& name3) const {
  return ToFloat(GetStr(name1, name2, name3));
}
bool SimpleConfig::GetBool(const std::string& name1, const std::string& name2, const std::string& name3) const {
  // Tests for presence of text, not its meaning: "0" and "false" are true, and a missing value is
  // true when DefString isn't empty.
  return !GetStr(name1, name2, name3).empty();
}
Color SimpleConfig::GetColor(const std::string& name1, const std::string& name2, const std::string& name3) const {
  return ToColor(GetStr(name1, name2, name3));
}

uint32_t SimpleConfig::GetColor32(const std::string& name1, const std::string& name2, const std::string& name3) const {
  return Extension::ColorToInt(GetColor(name1, name2, name3));
}

void SimpleConfig::SetColor(Ptr<Graphic> graphic, const std::string& name1, const std::string& name2,
                            const std::string& name3) const {
  Paint(graphic, GetColor(name1, name2, name3));
}
void SimpleConfig::SetColor(Ptr<Transform> object, const std::string& name1, const std::string& name2,
                            const std::string& name3) const {
  Paint(object, GetColor(name1, name2, name3));
}
void SimpleConfig::SetChildColor(Ptr<Transform> object, const std::string& name1, const std::string& name2,
                                 const std::string& name3) const {
  PaintAll(object, GetColor(name1, name2, name3));
}

int32_t SimpleConfig::RowCount(const std::string& table) const {
  const DataSet* set = FindTable(table);
  return set != nullptr ? set->Rows() : 0;
}

int32_t SimpleConfig::GetRowIndex(const std::string& table, const std::string& column, const std::string& value) const {
  const DataSet* set = FindTable(table);
  return set != nullptr ? set->GetRowIndex(column, value) : -1;
}

// A missing table gives an empty list, but a row outside an existing table throws IndexError.
std::vector<std::string> SimpleConfig::GetRowAll(const std::string& table, int32_t row) const {
  const DataSet* set = FindTable(table);
  return set != nullptr ? set->GetRowAll(row) : std::vector<std::string>();
}

std::vector<std::string> SimpleConfig::GetRowList(const std::string& table, int32_t row, const std::string& prefix) const {
  const DataSet* set = FindTable(table);
  return set != nullptr ? set->GetRowList(row, prefix, DefString) : std::vector<std::string>();
}

std::vector<std::string> SimpleConfig::GetRowAll(const std::string& table, const std::string& column,
                                                 const std::string& value) const {
  const int32_t row = GetRowIndex(table, column, value);
  // The value may be in no row, and -1 must not reach the overload above, which would throw.
  return row >= 0 ? GetRowAll(table, row) : std::vector<std::string>();
}

std::vector<std::string> SimpleConfig::GetRowList(const std::string& table, const std::string& column,
                                                  const std::string& value, const std::string& prefix) const {
  const int32_t row = GetRowIndex(table, column, value);
  // With -1 the other overload would return a list of DefString, not an empty one.
  return row >= 0 ? GetRowList(table, row, prefix) : std::vector<std::string>();
}

std::vector<std::string> SimpleConfig::GetColNames(const std::string& table) const {
  const DataSet* set = FindTable(table);
  return set != nullptr ? set->Names : std::vector<std::string>();
}

std::vector<std::string> SimpleConfig::GetColAll(const std::string& table, const std::string& column) const {
  const DataSet* set = FindTable(table);
  return set != nullptr ? set->GetColAll(column) : std::vector<std::string>();
}

std::vector<std::string> SimpleConfig::GetColAll(const std::string& table, int32_t column) const {
  const std::vector<std::string> names = GetColNames(table);
  // The number is turned into a name and looked up again, so among columns of the same name the
  // first one's cells are returned.
  return column >= 0 && column < static_cast<int32_t>(names.size()) ? GetColAll(table, names[static_cast<size_t>(column)])
                                                                    : std::vector<std::string>();
}

int32_t SimpleConfig::GetColArrayCount(const std::string& table, const std::string& prefix) const {
  const DataSet* set = FindTable(table);
  if (set == nullptr) return 0;
  // The prefix is part of the regular expression, so special characters in it act as such. Names
  // need only contain the match, and gaps don't end the count: Item1, Item2 and Item4 give 3,
  // where GetRowList returns two cells.
  const std::regex pattern(prefix + "\\d+");
  return static_cast<int32_t>(std::count_if(set->Names.begin(), set->Names.end(),
                                            [&](const std::string& name) { return std::regex_search(name, pattern); }));
}

std::string SimpleConfig::GetCellStr(const std::string& table, int32_t row, const std::string& column) const {
  const DataSet* set = FindTable(table);
  const std::string* cell = set != nullptr ? set->Find(row, column) : nullptr;
  // A missing table, row or column all end here as DefString, which the typed getters below then
  // convert.
  return cell != nullptr ? *cell : DefString;
}

int32_t SimpleConfig::GetCellInt(const std::string& table, int32_t row, const std::string& column) const {
  return ToInt(GetCellStr(table, row, column));
}
float SimpleConfig::GetCellFloat(const std::string& table, int32_t row, const std::string& column) const {
  return ToFloat(GetCellStr(table, row, column));
}
bool SimpleConfig::GetCellBool(const std::string& table, int32_t row, const std::string& column) const {
  return !GetCellStr(table, row, column).empty();
}
Color SimpleConfig::GetCellColor(const std::string& table, int32_t row, const std::string& column) const {
  return ToColor(GetCellStr(table, row, column));
}
uint32_t SimpleConfig::GetCellColor32(const std::string& table, int32_t row, const std::string& column) const {
  return Extension::ColorToInt(GetCellColor(table, row, column));
}

void SimpleConfig::SetColor(Ptr<Graphic> graphic, const std::string& table, int32_t row, const std::string& column) const {
  Paint(graphic, GetCellColor(table, row, column));
}
void SimpleConfig::SetColor(Ptr<Transform> object, const std::string& table, int32_t row, const std::string& column) const {
  Paint(object, GetCellColor(table, row, column));
}
void SimpleConfig::SetChildColor(Ptr<Transform> object, const std::string& table, int32_t row,
                                 const std::string& column) const {
  PaintAll(object, GetCellColor(table, row, column));
}

}  // namespace zarn
