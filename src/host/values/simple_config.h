#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/gfx/color.h"
#include "engine/scene/component.h"

namespace zarn {

class Graphic;

enum class EDataSetType : int32_t { List = 1, Map = 2, Table = 3 };
enum class EDataType : int32_t { Number = 1, String = 2, Color = 3, Bool = 4 };

// Texts by position, by key, or by row and column.
struct DataSet {
  std::string SetName = "Base";
  EDataSetType SetType = EDataSetType::Map;
  std::vector<std::string> Names;  // the keys, or the columns
  std::vector<EDataType> Types;
  std::vector<std::string> Datas;  // a table row by row

  int32_t Cols() const { return static_cast<int32_t>(Names.size()); }
  int32_t Rows() const { return Names.empty() ? 0 : static_cast<int32_t>(Datas.size() / Names.size()); }

  // These find nothing when there is no such place.
  HIDDEN const std::string* Find(int32_t row, int32_t column) const;
  HIDDEN const std::string* Find(int32_t row, std::string_view column) const { return Find(row, ColumnOf(column)); }
  // Of a table the cell in the named column, of the row that has the other name in any cell.
  HIDDEN const std::string* Find(const std::string& name1, const std::string& name2) const;
  int32_t GetRowIndex(const std::string& column, const std::string& value) const;  // -1 when there is none
  std::vector<std::string> GetRowAll(int32_t row) const;                           // IndexError outside the table
  std::vector<std::string> GetColAll(const std::string& column) const;
  // The cells of the columns prefix1, prefix2, … up to the first that is missing.
  std::vector<std::string> GetRowList(int32_t row, const std::string& prefix, const std::string& missing) const;

 private:
  int32_t ColumnOf(std::string_view name) const;  // -1 when there is none
};

// Small tables that belong to a template. An empty name of a table means the first.
class SimpleConfig : public Component {
 public:
  std::string Desc;
  // What is read when nothing fits.
  int32_t DefInt = -1;
  float DefFloat = 0;
  std::string DefString;
  Color DefColor = {1, 0, 0, 1};
  std::vector<DataSet> ListSet;

  bool HasDataSet(const std::string& setName) const { return FindSet(setName) != nullptr; }
  std::vector<std::string> GetList(const std::string& setName = "") const;

  // One name: a key or position in any set. Two: a column and a key in any table, or a set and a key.
  // Three: a set, a column and a key.
  std::string GetStr(const std::string& name1, const std::string& name2 = "", const std::string& name3 = "") const;
  int32_t GetInt(const std::string& name1, const std::string& name2 = "", const std::string& name3 = "") const;
  float GetFloat(const std::string& name1, const std::string& name2 = "", const std::string& name3 = "") const;
  // Whether there is any text: "0" and "false" are true as well.
  bool GetBool(const std::string& name1, const std::string& name2 = "", const std::string& name3 = "") const;
  Color GetColor(const std::string& name1, const std::string& name2 = "", const std::string& name3 = "") const;
  uint32_t GetColor32(const std::string& name1, const std::string& name2 = "",
                      const std::string& name3 = "") const;  // 0xRRGGBBAA
  // Of an image or a text; for an object, of the first one on it, and with its children of all below it too.
  void SetColor(Ptr<Graphic> graphic, const std::string& name1, const std::string& name2 = "",
                const std::string& name3 = "") const;
  void SetColor(Ptr<Transform> object, const std::string& name1, const std::string& name2 = "",
                const std::string& name3 = "") const;
  void SetChildColor(Ptr<Transform> object, const std::string& name1, const std::string& name2 = "",
                     const std::string& name3 = "") const;

  int32_t RowCount(const std::string& table = "") const;
  int32_t GetRowIndex(const std::string& column, const std::string& value) const { return GetRowIndex("", column, value); }
  int32_t GetRowIndex(const std::string& table, const std::string& column, const std::string& value) const;
  std::vector<std::string> GetRowAll(int32_t row) const { return GetRowAll("", row); }
  std::vector<std::string> GetRowAll(const std::string& table, int32_t row) const;
  // Of the first row with that value in the column; none when there is no such row.
  std::vector<std::string> GetRowAll(const std::string& column, const std::string& value) const {
    return GetRowAll("", column, value);
  }
  std::vector<std::string> GetRowAll(const std::string& table, const std::string& column, const std::string& value) const;
  std::vector<std::string> GetRowList(int32_t row, const std::string& prefix) const { return GetRowList("", row, prefix); }
  std::vector<std::string> GetRowList(const std::string& table, int32_t row, const std::string& prefix) const;
  std::vector<std::string> GetRowList(const std::string& column, const std::string& value, const std::string& prefix) const {
    return GetRowList("", column, value, prefix);
  }
  std::vector<std::string> GetRowList(const std::string& table, const std::string& column, const std::string& value,
                                      const std::string& prefix) const;
  std::vector<std::string> GetColNames(const std::string& table = "") const;
  std::vector<std::string> GetColAll(const std::string& column) const { return GetColAll("", column); }
  std::vector<std::string> GetColAll(const std::string& table, const std::string& column) const;
  std::vector<std::string> GetColAll(int32_t column) const { return GetColAll("", column); }
  std::vector<std::string> GetColAll(const std::string& table, int32_t column) const;
  // How many columns have a name with `prefix` and digits behind it. The prefix is a pattern.
  int32_t GetColArrayCount(const std::string& table, const std::string& prefix) const;

  std::string GetCellStr(int32_t row, const std::string& column) const { return GetCellStr("", row, column); }
  std::string GetCellStr(const std::string& table, int32_t row, const std::string& column) const;
  int32_t GetCellInt(const std::string& table, int32_t row, const std::string& column) const;
  float GetCellFloat(const std::string& table, int32_t row, const std::string& column) const;
  bool GetCellBool(const std::string& table, int32_t row, const std::string& column) const;
  Color GetCellColor(const std::string& table, int32_t row, const std::string& column) const;
  uint32_t GetCellColor32(const std::string& table, int32_t row, const std::string& column) const;
  int32_t GetCellInt(int32_t row, const std::string& column) const { return GetCellInt("", row, column); }
  float GetCellFloat(int32_t row, const std::string& column) const { return GetCellFloat("", row, column); }
  bool GetCellBool(int32_t row, const std::string& column) const { return GetCellBool("", row, column); }
  Color GetCellColor(int32_t row, const std::string& column) const { return GetCellColor("", row, column); }
  uint32_t GetCellColor32(int32_t row, const std::string& column) const { return GetCellColor32("", row, column); }
  void SetColor(Ptr<Graphic> graphic, const std::string& table, int32_t row, const std::string& column) const;
  void SetColor(Ptr<Transform> object, const std::string& table, int32_t row, const std::string& column) const;
  void SetChildColor(Ptr<Transform> object, const std::string& table, int32_t row, const std::string& column) const;

 private:
  const DataSet* FindSet(const std::string& name) const;
  const DataSet* FindTable(const std::string& name) const;
  int32_t ToInt(const std::string& text) const;
  float ToFloat(const std::string& text) const;
  Color ToColor(const std::string& text) const;
};

}  // namespace zarn
