/*
 * Packs a folder of JSON tables into binary files of protobuf rows, each row preceded by its
 * length, and collects the problems it finds with file and line. Names in the folder are checked
 * first, then each table is read, completed, converted and checked for duplicate keys. References
 * are checked last, against the keys gathered from all tables. Steps that can fail on bad JSON run
 * inside Try, so one faulty row or file doesn't hide the problems of the others.
 */
#include "config/pack_tables.h"

#include <google/protobuf/message.h>

#include <algorithm>
#include <fstream>
#include <functional>
#include <iterator>
#include <memory>
#include <set>

#include "config/messages.h"
#include "config/row_text.h"
#include "config/table_list.h"
#include "engine/core/format.h"
#include "engine/core/json.h"
#include "engine/core/json_changes.h"
#include "engine/core/text.h"
#include "options.pb.h"

namespace zarn {

namespace {

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using XlsxReader::TableInfo;
namespace fs = std::filesystem;

// The JSON is kept beside the message because the check of references walks the JSON, whose values
// know their position.
struct Row {
  fs::path file;
  uint32_t line;  // also when another row lends it the rest
  Json text;
  std::unique_ptr<Message> message;
};

// Gives a key as text. Types without a case of their own go to GetString, so such a key field has
// to hold a string or bytes.
std::string ValueText(const Message& message, const FieldDescriptor& field) {
  const google::protobuf::Reflection& reflection = *message.GetReflection();
  switch (field.cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32: return std::to_string(reflection.GetInt32(message, &field));
    case FieldDescriptor::CPPTYPE_UINT32: return std::to_string(reflection.GetUInt32(message, &field));
    case FieldDescriptor::CPPTYPE_ENUM: return std::to_string(reflection.GetEnumValue(message, &field));
    default: return reflection.GetString(message, &field);
  }
}

void AppendRecord(std::string& file, const std::string& row) {
  // The length takes four bytes, lowest first: a row of 300 bytes (0x12C) starts with 2C 01 00 00.
  for (int shift = 0; shift < 32; shift += 8) file += static_cast<char>(row.size() >> shift);
  file += row;
}

// Good for one call of Pack, which moves the result out.
class Packer {
 public:
  explicit Packer(const fs::path& folder) : folder(folder) {}

  PackedTables Pack() {
    for (const fs::path& path : SortedFolder(folder)) CheckName(path);
    for (const TableInfo& table : XlsxReader::AllTables()) PackTable(table);
    // This waits until all tables are packed, because a row may refer to a table that comes later
    // in the list.
    for (const auto& [name, tableRows] : rows) {
      for (const Row& row : tableRows) {
        Try(row.file, [&] { CheckReferences(row.text, *row.message->GetDescriptor()); });
      }
    }
    return std::move(packed);
  }

 private:
  static std::vector<fs::path> SortedFolder(const fs::path& folder) {
    std::vector<fs::path> paths;
    if (fs::exists(folder)) std::copy(fs::directory_iterator(folder), {}, std::back_inserter(paths));
    // A directory is listed in no particular order; sorting makes the order of rows, and so the
    // packed bytes, repeatable.
    std::sort(paths.begin(), paths.end());
    return paths;
  }

  void CheckName(const fs::path& path) {
    const auto& tables = XlsxReader::AllTables();
    bool isKnown = std::any_of(tables.begin(), tables.end(), [&](const TableInfo& table) {
      return table.name == path.stem().native() && (fs::is_directory(path) || path.extension() == ".json");
    });
    if (!isKnown) AddError(path, 1, "there is no such table");
  }

  void PackTable(const TableInfo& table) {
    const std::string name(table.name);
    // Creates the entry at once, so a table without rows still gets an empty file.
    std::string& file = packed.files["Data/Xlsx/" + name];
    std::string* fixedPointFile =
        table.fixedPointRow ? &packed.files["Data/XlsxFixed/" + std::string(table.fixedPointFile)] : nullptr;
    std::vector<Row> all = ReadRows(name);
    // All rows are completed before any is packed: the loop below moves rows away, and a later
    // `$like` still needs their text. Going from front to back also lets a row borrow from one
    // that has itself been completed.
    for (Row& row : all) Try(row.file, [&] { CompleteRow(table, row, all); });
    for (Row& row : all) {
      Try(row.file, [&] {
        row.message = MakeRow(row.text, table.row, RealNumbers::AsFloat);
        AppendRecord(file, ProtoExtension::ByteString(*row.message));
        if (fixedPointFile) {
          AppendRecord(*fixedPointFile,
                       ProtoExtension::ByteString(*MakeRow(row.text, *table.fixedPointRow, RealNumbers::AsRawFp)));
        }
        // Comes last because the steps above still use the row. A row that fails before this never
        // gets into `rows`, so the checks that follow find a message in each row there.
        rows[name].push_back(std::move(row));
      });
    }
    if (!table.keys.empty()) CheckKeys(table, rows[name]);
  }

  // Joined from <name>.json and the files of the folder <name>.
  std::vector<Row> ReadRows(const std::string& name) {
    std::vector<fs::path> files = SortedFolder(folder / name);
    // The single file goes before those of the folder. This order decides which rows count as
    // earlier for `$like` and which of two equal keys came first.
    if (fs::exists(folder / (name + ".json"))) files.insert(files.begin(), folder / (name + ".json"));
    std::vector<Row> all;
    for (const fs::path& file : files) {
      Try(file, [&] {
        std::ifstream stream(file, std::ios::binary);
        Json list = Json::Parse(std::string(std::istreambuf_iterator<char>(stream), {}));
        if (!list.IsList()) list.Fail("a list of rows expected");
        for (const Json& row : list.Items()) all.push_back({file, row.Position().line, row, nullptr});
      });
    }
    return all;
  }

  // {"$like": 900006, …} has what it doesn't say from the row before it that has this key.
  static void CompleteRow(const TableInfo& table, Row& row, const std::vector<Row>& all) {
    const Json like = row.text["$like"];
    if (like.IsNull()) return;
    // Removed before merging, as it is an instruction and not a field of the row.
    row.text.Remove("$like");
    // Only earlier rows are searched, so `row` must be an element of `all`. The first key field
    // alone is compared, as text, and the first match wins. A table without keys skips the search
    // and ends in the failure below.
    for (const Row* other = all.data(); other != &row && !table.keys.empty(); ++other) {
      if (other->text[table.keys[0]].ToText() != like.ToText()) continue;
      row.text = WithChanges(other->text, row.text);
      return;
    }
    like.Fail("no row before has the key " + like.ToText());
  }

  // `emptyRow` only supplies the type. The same JSON thus yields both the float row and the
  // fixed-point row.
  static std::unique_ptr<Message> MakeRow(const Json& text, const Message& emptyRow, RealNumbers realNumbers) {
    std::unique_ptr<Message> message(emptyRow.New());
    ReadRow(text, *message, realNumbers);
    return message;
  }

  void CheckKeys(const TableInfo& table, const std::vector<Row>& tableRows) {
    std::map<std::vector<std::string>, const Row*> seen;
    for (const Row& row : tableRows) {
      std::vector<std::string> key;
      for (std::string_view name : table.keys) {
        const FieldDescriptor& field = *table.row.GetDescriptor()->FindFieldByName(std::string(name));
        key.push_back(ValueText(*row.message, field));
        // Each part of a key is recorded on its own, so a reference can name one field of a key
        // that has several.
        keyTexts[field.full_name()].insert(key.back());
      }
      // Rows clash only when all parts agree: (1, 2) and (1, 3) may stand together. The first
      // holder stays in the map, so a third duplicate is also reported against it.
      auto [first, isNew] = seen.emplace(key, &row);
      if (isNew) continue;
      AddError(row.file, row.line,
               Format("the key {0} is taken by the row at {1}:{2}", Join(key, ", "), first->second->file.string(),
                      first->second->line));
    }
  }

  void CheckReferences(const Json& object, const Descriptor& type) {
    // Members are looked up by their schema names, and each must exist in the type because the
    // result is dereferenced.
    for (const auto& [name, value] : object.Members()) CheckField(value, *type.FindFieldByName(name));
  }

  void CheckField(const Json& value, const FieldDescriptor& field) {
    // Maps are handled first: in JSON they are objects, not lists. Their values are checked, their
    // keys aren't.
    if (field.is_map()) {
      for (const auto& [key, entry] : value.Members()) CheckField(entry, *field.message_type()->map_value());
    } else if (value.IsList()) {
      for (const Json& element : value.Items()) CheckValue(element, field);
    } else {
      CheckValue(value, field);
    }
  }

  void CheckValue(const Json& value, const FieldDescriptor& field) {
    if (field.message_type() != nullptr) return CheckReferences(value, *field.message_type());
    const std::string& targets = field.options().GetExtension(cfg::fk);
    if (targets.empty()) return;
    // Whole numbers are written as ValueText writes integer keys, so that the two texts can be
    // compared.
    std::string text = value.IsNumber() ? std::to_string(value.ToLong()) : value.ToText();
    if (text.empty() || text == "0") return;  // refers to nothing
    // One match is enough: with targets `A.id || B.id`, the value 7 passes when either table has
    // the key 7.
    for (std::string_view target : Split(targets, " || ")) {
      if (keyTexts[std::string(target)].contains(text)) return;
    }
    value.Fail(Format("{0} is no {1}", text, Replace(targets, "||", "or")));
  }

  // A step ends at its first JsonError, so each call adds at most one error. Other exceptions pass
  // through and end the packing.
  template <class Step> void Try(const fs::path& file, Step step) {
    try {
      step();
    } catch (const JsonError& error) {
      AddError(file, error.position.line, error.reason);
    }
  }
  void AddError(const fs::path& file, uint32_t line, const std::string& problem) {
    packed.errors.push_back(Format("{0}:{1}: {2}", file.string(), line, problem));
  }

  fs::path folder;
  PackedTables packed;
  std::map<std::string, std::vector<Row>> rows;           // by table
  // Filled by CheckKeys and read by CheckValue; the names must match those written in the `fk`
  // option.
  std::map<std::string, std::set<std::string>> keyTexts;  // by "HeroConfig.id" and the like
};

}  // namespace

PackedTables PackTables(const fs::path& folder) { return Packer(folder).Pack(); }

}  // namespace zarn
