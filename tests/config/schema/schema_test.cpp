/*
 * Compares the message and enum descriptors linked into the test, and the table list, with text
 * files of expectations. Lines joins continued lines, Expected turns them into a sorted map from a
 * name to its entries, and TypeOf gives each field type the short notation used there. The first
 * four tests check descriptors: two demand exact agreement, two check what is listed and allow
 * more. The last two take whole lines instead, each one a message with its bytes, and pass them
 * through the JSON and binary readers.
 */
#include <gmock/gmock.h>
#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>

#include <fstream>
#include <map>
#include <set>
#include <sstream>

#include "config/messages.h"
#include "config/table_list.h"
#include "engine/core/text.h"

// The schema against what the rest of the system expects of it, which stands in data/. A file holds lines of
// the form "Name: entry, entry"; a line that begins with a blank goes on with the one before.

namespace zarn {
namespace {

using google::protobuf::Descriptor;
using google::protobuf::DescriptorPool;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using testing::ElementsAreArray;

std::vector<std::string> Lines(const std::string& name) {
  std::ifstream file(std::string(TEST_DATA "/") + name);
  EXPECT_TRUE(file) << name;
  std::vector<std::string> lines;
  for (std::string line; std::getline(file, line);) {
    // One blank is dropped and the rest is joined as it stands: "A: x," followed by " y" becomes
    // "A: x,y". Skipped comments and empty lines don't end an entry. The first kept line must not
    // begin with a blank, as back() needs an element.
    if (line.starts_with(' ')) lines.back() += line.substr(1);
    else if (!line.empty() && !line.starts_with('#')) lines.push_back(line);
  }
  return lines;
}

using Entries = std::vector<std::string>;
std::map<std::string, Entries> Expected(const std::string& name) {
  std::map<std::string, Entries> expected;
  for (const std::string& line : Lines(name)) {
    size_t colon = line.find(':');
    // A name that occurs on several lines collects the entries of them all.
    Entries& entries = expected[line.substr(0, colon)];
    for (std::string_view entry : Split(std::string_view(line).substr(colon + 1), ",", EmptyPieces::Drop)) {
      entries.emplace_back(Trim(entry));
    }
  }
  return expected;
}

// Maps must be tested first, since protobuf also reports a map field as repeated, with a generated
// entry message. A map from uint32 to float gives "{uint32:float}", a repeated string "[string]".
// Messages and enums appear without their package. The notation has no comma, so Expected can
// split at commas.
std::string TypeOf(const FieldDescriptor& field) {
  if (field.is_map()) {
    const Descriptor& entry = *field.message_type();
    return "{" + TypeOf(*entry.map_key()) + ":" + TypeOf(*entry.map_value()) + "}";
  }
  std::string type = field.message_type() ? field.message_type()->name()
                     : field.enum_type()  ? field.enum_type()->name()
                                          : field.type_name();
  return field.is_repeated() ? "[" + type + "]" : type;
}

// The lookup may accept a name without its package, so the result must end with what was asked
// for; a different message counts as missing. Throwing ends the test, which lets callers use the
// reference unchecked.
const Descriptor& TypeNamed(const std::string& name) {
  const Descriptor* type = ProtoExtension::GetTypeByName(name);
  if (type == nullptr || !type->full_name().ends_with(name)) throw std::runtime_error("there is no message " + name);
  return *type;
}

TEST(SchemaTest, TablesHaveTheirKeys) {
  std::map<std::string, Entries> tables;
  for (const XlsxReader::TableInfo& table : XlsxReader::AllTables()) {
    const Descriptor& row = *table.row.GetDescriptor();
    // Two tables with the same row type would add their keys to one list. The order of keys counts
    // in the comparison, and so does a table that stands on one side alone.
    Entries& keys = tables[row.full_name()];
    for (std::string_view key : table.keys) {
      keys.push_back(std::string(key) + " " + TypeOf(*row.FindFieldByName(std::string(key))));
    }
  }
  EXPECT_THAT(tables, ElementsAreArray(Expected("tables.txt")));
}

TEST(SchemaTest, FixedPointMessagesHaveTheseFieldsAndNoOthers) {
  for (const auto& [name, expected] : Expected("fixed_point.txt")) {
    const Descriptor& type = TypeNamed(name);
    Entries fields;
    for (int i = 0; i < type.field_count(); ++i) {
      const FieldDescriptor& field = *type.field(i);
      fields.push_back(std::to_string(field.number()) + " " + field.name() + " " + TypeOf(field));
    }
    // The order of declaration is free, but an extra, missing, renumbered or retyped field fails.
    EXPECT_THAT(fields, testing::UnorderedElementsAreArray(expected)) << name;
  }
}

TEST(SchemaTest, FieldsAreWhereCodeExpectsThem) {
  for (const auto& [name, expected] : Expected("fields.txt")) {
    const Descriptor& type = TypeNamed(name);
    for (const std::string& entry : expected) {
      std::istringstream words(entry);
      int number;
      std::string fieldName, fieldType;
      words >> number >> fieldName >> fieldType;
      const FieldDescriptor* field = type.FindFieldByNumber(number);
      ASSERT_TRUE(field) << name << " " << entry;
      EXPECT_EQ(field->name(), fieldName) << name;
      // The type is optional in an entry: with "4 count" the third read fails, fieldType stays
      // empty and the type goes unchecked.
      if (!fieldType.empty()) EXPECT_EQ(TypeOf(*field), fieldType) << name << " " << entry;
    }
  }
}

TEST(SchemaTest, EnumerationsHaveTheirNumbers) {
  for (const auto& [name, expected] : Expected("enums.txt")) {
    const auto* type = DescriptorPool::generated_pool()->FindEnumTypeByName(name);
    ASSERT_TRUE(type) << name;
    for (const std::string& entry : expected) {
      size_t blank = entry.find(' ');
      const auto* value = type->FindValueByName(name + "_" + entry.substr(0, blank));
      // Values are looked up with the enum's name in front first: "Red 1" under Color means
      // Color_Red, and plain Red if there is no such value.
      if (value == nullptr) value = type->FindValueByName(entry.substr(0, blank));
      ASSERT_TRUE(value) << name << " " << entry;
      EXPECT_EQ(std::to_string(value->number()), entry.substr(blank + 1)) << name << " " << entry;
    }
  }
}

std::string Bytes(std::string_view hex) {
  std::string digits = Replace(hex, " ", "");
  auto bytes = FromHex(digits);
  EXPECT_TRUE(bytes) << hex;
  return std::string(AsText(bytes.value()));
}
std::string Hex(std::string_view bytes) { return ToHex(AsBytes(bytes)); }

TEST(SchemaTest, ExamplesAreWrittenAndReadToTheByte) {
  for (const std::string& line : Lines("examples.txt")) {
    // A line is "Name {json} hex". The JSON may hold blanks and nested braces, so it ends at the
    // last '}'. In `Foo {"a":1} 08 01` json is 4 and hex is 11; Bytes drops the blanks of the
    // rest.
    size_t json = line.find(' ') + 1, hex = line.rfind('}') + 1;
    std::string name = line.substr(0, json - 1), bytes = Bytes(line.substr(hex));
    // Called for its exception, so that a misspelt name fails with a clear message.
    TypeNamed(name);
    std::shared_ptr<Message> message = ProtoExtension::FromJson(name, line.substr(json, hex - json));
    EXPECT_EQ(Hex(ProtoExtension::ByteString(*message)), Hex(bytes)) << line;
    EXPECT_TRUE(AreEqual(*message, *ProtoExtension::FromData(name, bytes))) << line;
  }
}

TEST(SchemaTest, UnusualBytesAreReadLikeUsualOnes) {
  for (const std::string& line : Lines("recoded.txt")) {
    // A line is "Name bytes > bytes": what is read, then what the same message must look like when
    // written again.
    size_t read = line.find(' ') + 1, written = line.find('>');
    std::shared_ptr<Message> message =
        ProtoExtension::FromData(line.substr(0, read - 1), Bytes(line.substr(read, written - read)));
    ASSERT_TRUE(message) << line;
    EXPECT_EQ(Hex(ProtoExtension::ByteString(*message)), Hex(Bytes(line.substr(written + 1)))) << line;
  }
}

}  // namespace
}  // namespace zarn
