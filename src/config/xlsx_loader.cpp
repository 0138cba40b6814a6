/*
 * Splits table files into records, parses them into protobuf rows, finds rows by key and reports
 * misses. Load builds rows, key index and room for views aside and swaps them in at the end;
 * Reload wraps it and turns failures into a log entry and an empty table. XlsxLoaderCenter gets
 * the bytes from its bridge, so Initialize has to come before the first Reload.
 */
#include "config/xlsx_loader.h"

#include <google/protobuf/arena.h>
#include <google/protobuf/descriptor.h>

#include "config/messages.h"
#include "config/table_schema.h"
#include "config/xlsx_loader_center.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

namespace zarn::XlsxReader {

namespace {

void Report(LogLevel level, const std::string& text) { Log(level, "Xlsx", text); }

// Takes a record's length off the front of `rest`.
int32_t TakeLength(std::string_view& rest) {
  if (rest.size() < 4) throw EndOfStreamError("the file ends inside the length of a record");
  uint32_t length = 0;
  // Starts at the highest byte: 05 01 00 00 gives 261. The cast to uint8_t keeps bytes above 127
  // from being sign-extended.
  for (int i = 3; i >= 0; --i) length = length << 8 | static_cast<uint8_t>(rest[i]);
  rest.remove_prefix(4);
  return static_cast<int32_t>(length);
}

// A last record may be shorter than it announces: it is whole when it ends between two fields.
std::string_view TakeRecord(std::string_view& rest) {
  int32_t length = TakeLength(rest);
  if (length < 0) throw ArgumentError("a record has the length " + std::to_string(length));
  std::string_view record = rest.substr(0, length);
  // Removes what was really taken: a length of 10 with 6 bytes left gives a record of 6.
  rest.remove_prefix(record.size());
  return record;
}

// Works on its own copy of the view, so Load can walk the same bytes again. A bad length throws
// here, before any row is parsed.
int CountRecords(std::string_view file) {
  int count = 0;
  for (; !file.empty(); ++count) TakeRecord(file);
  return count;
}

}  // namespace

XlsxLoaderBase::~XlsxLoaderBase() = default;

void XlsxLoaderBase::Load(std::string_view stream) {
  // The rows live in this arena and go with it, never one by one. It is shared because AddView
  // hands it to the views as well.
  auto arena = std::make_shared<google::protobuf::Arena>();
  Content read;
  read.memory = arena;
  read.messages.reserve(CountRecords(stream));
  while (!stream.empty()) {
    std::string_view record = TakeRecord(stream);
    Message* row = schema.emptyRow.New(arena.get());
    if (!row->ParseFromArray(record.data(), static_cast<int>(record.size()))) {
      throw FormatError(Format("row {0} is no {1}", read.messages.size(), row->GetDescriptor()->name()));
    }
    read.messages.push_back(row);
  }
  if (schema.makeIndex) read.index = schema.makeIndex(read.messages);
  if (schema.makeView) {
    // One empty slot for each row in both lists, as ViewAt and AddView index them without growing
    // them.
    for (auto& views : read.views) views.resize(read.messages.size());
  }
  content = std::move(read);
}

void XlsxLoaderBase::Clear() { content = {}; }

std::string_view XlsxLoaderBase::TargetType() const { return schema.targetType; }

const Message& XlsxLoaderBase::EmptyRow() const { return schema.emptyRow; }

Object* XlsxLoaderBase::AddView(int index, FoundBy foundBy) const {
  // The lists are mutable, so a const look-up can fill the slot that ViewAt found empty.
  Ref<Object>& view = content.views[static_cast<int>(foundBy)][index];
  view = schema.makeView(content.memory, *content.messages[index]);
  return view.Get();
}

std::vector<std::string_view> XlsxLoaderBase::KeyNames() const {
  return schema.keyNames.empty() ? std::vector<std::string_view>() : Split(schema.keyNames, ", ");
}

// Without an index, as after Clear, each key is a miss. With ErrType::Exception a miss throws
// instead of giving -1.
int XlsxLoaderBase::FindRow(std::span<const KeyPart> key, ErrType eType) const {
  if (key.empty()) throw ArgumentError(std::string(TargetType()) + " has no keys");
  const int row = content.index ? content.index->FindParts(key) : -1;
  if (row < 0 && static_cast<int>(eType) > 0) ReportMiss(key, eType);
  return row;
}

// Needs a part in `key` for each key name, in the same order.
void XlsxLoaderBase::ReportMiss(std::span<const KeyPart> key, ErrType type) const {
  const google::protobuf::Descriptor& row = *schema.emptyRow.GetDescriptor();
  const std::vector<std::string_view> names = KeyNames();
  std::string values;
  for (size_t i = 0; i < names.size(); ++i) {
    values += "  ";
    if (auto* text = std::get_if<std::string_view>(&key[i])) {
      values += *text;
      continue;
    }
    const auto number = std::get<int64_t>(key[i]);
    // Enum keys are shown through EnumText, other numbers in digits; enum_type() is null for
    // fields that are no enum.
    const auto* type = row.FindFieldByName(std::string(names[i]))->enum_type();
    values += type ? EnumText(type->full_name(), static_cast<int>(number)) : std::to_string(number);
  }
  // Only keys of several parts get brackets around their names.
  std::string_view form =
      names.size() > 1 ? "表格 {0} 中没有找到对应数据，{1}({2}){3} " : "表格 {0} 中没有找到对应数据，{1}{2}{3} ";
  NotFound(Format(form, row.name(), schema.keyMark, schema.keyNames, values), type);
}

void XlsxLoaderBase::NotFound(const std::string& msg, ErrType type) {
  switch (type) {
    case ErrType::Info: return Report(LogLevel::Info, msg);
    case ErrType::Warning: return Report(LogLevel::Warning, msg);
    case ErrType::Error: return Report(LogLevel::Error, msg);
    case ErrType::Exception: throw Error(msg);
    default: return;
  }
}

bool XlsxLoaderBase::Reload(const std::string* bytes) {
  std::string name(TargetType());
  try {
    if (bytes) {
      Load(*bytes);
      return true;
    }
    Report(LogLevel::Error, name + " Load with bytes == null??");
  } catch (...) {
    Report(LogLevel::Error, name + " Load Error : " + DescribeCurrentError());
  }
  // Both failures come here, so a false result means an empty loader, even if it held a table
  // before.
  Clear();
  return false;
}

void XlsxLoaderCenter::Initialize(Own<IXlsxLoaderBridge> xlsxLoaderBridge) {
  s_XlsxLoaderBridge = std::move(xlsxLoaderBridge);
}

bool XlsxLoaderCenter::Reload(XlsxLoaderBase& loader) {
  IXlsxLoaderBridge::TableFile file = s_XlsxLoaderBridge->GetBytes(loader.TargetType());
  // The loader reads straight from `file`, which therefore lives until the call ends. Parsed rows
  // have copies of their own.
  return loader.Reload(file.bytes ? &*file.bytes : nullptr);
}

// Rows live in their loader, so it stays for whoever still has some; views hold what they show.
void XlsxLoaderCenter::Forget(std::unique_ptr<XlsxLoaderBase> loader) {
  static std::vector<std::unique_ptr<XlsxLoaderBase>> kept;
  // A loader with views is destroyed on return; the others stay in `kept` until the program ends.
  if (!loader->schema.makeView) kept.push_back(std::move(loader));
}

void XlsxLoaderCenter::ForgetTables() {
  for (auto forget : forgetters) forget();
  // CreateLoader adds a new entry with each load. An old one left here would pass Forget a null
  // loader, which it dereferences.
  forgetters.clear();
}

}  // namespace zarn::XlsxReader
