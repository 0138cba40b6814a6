#include "framework/asset/asset_manifest.h"

#include "engine/core/access.h"
#include "engine/core/format.h"
#include "engine/core/number.h"
#include "engine/core/text.h"

namespace zarn::Moxa::Asset {

namespace {

constexpr std::string_view version = "FastManifest V3";
constexpr std::string_view countMark = "N:";
constexpr std::string_view endMark = "----";

uint32_t ParseHex(std::string_view digits) {
  if (const auto number = ParseNumber<uint32_t>(digits, 16)) return *number;
  throw FormatError("no hexadecimal number: " + std::string(digits));
}

std::string ToHexText(uint64_t number) { return Format("{0:x}", number); }

class Lines {
 public:
  explicit Lines(std::string_view text) : rest(text) {
    if (rest.starts_with("\xEF\xBB\xBF")) rest.remove_prefix(3);
  }

  std::string_view Next() {
    if (rest.empty()) throw FormatError("a manifest ends too early");
    const size_t end = std::min(rest.find_first_of("\r\n"), rest.size());
    const std::string_view line = rest.substr(0, end);
    rest.remove_prefix(end);
    if (rest.starts_with("\r\n")) rest.remove_prefix(2);
    else if (!rest.empty()) rest.remove_prefix(1);
    return line;
  }
  std::string_view NextOrNothing() { return rest.empty() ? std::string_view() : Next(); }

 private:
  std::string_view rest;
};

}  // namespace

void AssetManifest::Add(std::string path, std::vector<std::string> dependencies) {
  bundles.Add(std::move(path), std::move(dependencies));
}

void AssetManifest::Add(Guid guid, std::string path) { guids.Add(guid, std::move(path)); }

AssetManifest::AssetManifest(std::string_view text) {
  Lines lines(text);
  const std::string_view first = lines.NextOrNothing();
  if (first != version) {
    throw FormatError("invalid input with " + std::string(first) + "\n" + std::string(lines.NextOrNothing()) + "...");
  }
  const auto readCount = [&]() -> int32_t {
    const std::string_view line = lines.Next();
    if (!line.starts_with(countMark)) return 0;
    const std::optional<int32_t> count = ParseInt(line.substr(countMark.size()));
    if (!count) throw FormatError("no count: " + std::string(line));
    return *count;
  };
  std::vector<std::string> strings;
  for (auto count = readCount(); count > 0; --count) strings.emplace_back(lines.Next());
  const auto stringAt = [&](std::string_view line) -> const std::string& {
    const auto index = ParseHex(line);
    if (index >= strings.size()) ThrowIndex(index, strings.size());
    return strings[index];
  };

  readCount();  // how many bundles follow
  const std::string* open = nullptr;
  std::vector<std::string> dependencies;
  const auto close = [&] {
    if (open != nullptr) Add(*open, std::move(dependencies));
    dependencies.clear();
    open = nullptr;
  };
  for (std::string_view line = lines.Next();; line = lines.Next()) {
    if (line.starts_with(' ')) {
      dependencies.push_back(stringAt(line));
      continue;
    }
    close();
    if (line.starts_with(countMark)) break;
    if (!line.empty()) open = &stringAt(line);
  }
  for (std::string_view line = lines.Next(); line != endMark; line = lines.Next()) {
    if (!line.starts_with(' ')) open = &stringAt(line);
    else if (open == nullptr) throw FormatError("a GUID without a bundle");
    else Add(Guid::Parse(line.substr(1)), *open);
  }
}

const std::string* AssetManifest::GetLowerCase(std::string_view path) const {
  const auto bundle = bundles.find(path);
  return bundle == bundles.end() ? nullptr : &bundle->first;
}

const std::vector<std::string>* AssetManifest::GetDependencies(std::string_view path) const { return bundles.Find(path); }

const std::string* AssetManifest::GetRefPath(Guid guid) const { return guids.Find(guid); }

std::string AssetManifest::ToString() const {
  OrderedMap<std::string, size_t> numbers;  // of the strings, by first use
  const auto numberOf = [&](std::string_view path) {
    return numbers.try_emplace(ToLower(path), numbers.size()).first->second;
  };
  std::string bundleLines, guidLines;
  for (const auto& [path, dependencies] : bundles) {
    bundleLines += ToHexText(numberOf(path)) + "\n";
    for (const std::string& dependency : dependencies) bundleLines += " " + ToHexText(numberOf(dependency)) + "\n";
  }
  OrderedMap<size_t, std::string> groups;
  for (const auto& [guid, path] : guids) groups[numberOf(path)] += " " + guid.ToString() + "\n";
  for (const auto& [number, lines] : groups) guidLines += ToHexText(number) + "\n" + lines;

  const auto count = [](size_t number) { return std::string(countMark) + std::to_string(number) + "\n"; };
  std::string text = std::string(version) + "\n" + count(numbers.size());
  for (const auto& [path, number] : numbers) text += path + "\n";
  return text + count(bundles.size()) + bundleLines + count(groups.size()) + guidLines + std::string(endMark) + "\n";
}

}  // namespace zarn::Moxa::Asset
