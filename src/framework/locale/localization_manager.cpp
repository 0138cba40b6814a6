/*
 * Serves the texts of one language from a table that is loaded on demand. SetSettings only swaps
 * the settings and drops the shared instance; the next call of Instance builds and loads a new
 * one, or goes back to the previous settings when the table fails. Initialize does both at once
 * and raises LanguageChanged if a table is there. Lookups hash the key and go through Find.
 */
#include "framework/locale/localization_manager.h"

#include <bit>
#include <cstring>

#include "engine/core/format.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "framework/text_hash.h"
#include "framework/utility/pools.h"

namespace zarn::Localization {

namespace {

constexpr const char* tag = "Localization";
constexpr size_t recordHead = 8;

template <class T> T ReadNumber(std::string_view bytes) {
  static_assert(std::endian::native == std::endian::little);
  T number;
  // Copied instead of cast, because texts of any length come between records and a number may lie
  // at an unaligned address.
  std::memcpy(&number, bytes.data(), sizeof number);
  return number;
}

}  // namespace

Ref<LocalizationManager> LocalizationManager::Instance() {
  // An instance that failed to load stays in place, so later calls return null without trying
  // again until SetSettings drops it.
  if (_instance) return _instance->_isValid ? _instance : nullptr;
  if (!_curSettings) return nullptr;
  _instance = MakeRef<LocalizationManager>(_curSettings);
  if (_instance->Reload()) return _instance;

  const std::string failed = _curSettings->Language();
  // Cleared so that SetSettings below doesn't keep the failed settings as the ones to fall back
  // to.
  _curSettings = nullptr;
  if (!_prevSettings) return nullptr;
  Log(LogLevel::Error, tag,
      "Current language " + failed + " initializing failed. Go to fallback " + _prevSettings->Language());
  // The exchange empties the previous settings first. If they fail too, nothing is left to try and
  // the recursion ends.
  SetSettings(std::exchange(_prevSettings, nullptr));
  return Instance();
}

void LocalizationManager::Initialize(Ref<ILocaleSettings> settings) {
  SetSettings(std::move(settings));
  if (Instance()) LanguageChanged.Raise();
}

void LocalizationManager::SetSettings(Ref<ILocaleSettings> settings) {
  if (_curSettings) _prevSettings = _curSettings;
  _curSettings = std::move(settings);
  _instance = nullptr;
}

bool LocalizationManager::Reload() {
  // Without data the table is left alone, so a manager that was valid stays so with its old texts.
  // Damaged data makes it invalid.
  if (!LoadLocaleData(localeSettings->RawData())) return _isValid;
  try {
    _budouXParser.LoadModel(localeSettings->BudouDatabase().value_or(""));
  } catch (const JsonError& error) {  // lines then break anywhere
    Log(LogLevel::Error, tag, "The phrases of " + Language() + " can't be read: " + error.what());
  }
  return _isValid;
}

bool LocalizationManager::LoadLocaleData(const std::optional<std::string>& data) {
  if (!data) {
    Log(LogLevel::Error, tag, "[Localization] localization data for language \"" + Language() + "\" not found");
    return false;
  }
  _isValid = false;
  _localeMap.clear();
  Moxa::Core::StringDeduplication texts;
  for (std::string_view rest = *data; !rest.empty();) {
    // -1 stands for a rest too short to hold a record's head; it is treated like a negative length
    // in the data.
    const int32_t length = rest.size() < recordHead ? -1 : ReadNumber<int32_t>(rest.substr(4));
    if (length < 0) {
      Log(LogLevel::Error, tag, "The string table of " + Language() + " is damaged.");
      return false;
    }
    const std::string_view bytes = rest.substr(recordHead, static_cast<size_t>(length));
    const std::string text = RepairUtf8(std::string(bytes));
    // Creates an empty place for a new hash. If it is already filled, two records share the hash,
    // and the first text is kept.
    std::shared_ptr<const std::string>& place = _localeMap[ReadNumber<uint32_t>(rest)];
    if (place) {
      Log(LogLevel::Error, tag,
          "[Localization] YOU encounter a rare hash conflict, please check locale tag. the content is: \n\n \"" + *place +
              "\" \n\n \"" + text + "\"");
    } else {
      place = texts.Shared(text);
    }
    // Counts the bytes taken from the table, not the repaired text, whose length may differ. A
    // record with 5 bytes of text moves on by 13.
    rest.remove_prefix(recordHead + bytes.size());
  }
  // Set only after the last record; until then, Find returns null for every hash.
  return _isValid = true;
}

uint32_t LocalizationManager::CalculateTagHash(const std::string& text) { return Moxa::CalculateHash(text); }

bool LocalizationManager::ContainsOnlyHtmlTags(const std::string& text) {
  // The first closing bracket must be the last character, so a tag followed by text or by a second
  // tag doesn't count.
  return text.starts_with('<') && text.find('>') == text.size() - 1;
}

const std::string* LocalizationManager::Find(uint32_t hash) const {
  const auto found = _localeMap.find(hash);
  return _isValid && found != _localeMap.end() ? found->second.get() : nullptr;
}

std::string LocalizationManager::GetString(const std::string& key) const {
  if (!_isValid) return key;
  if (const std::string* text = Find(CalculateTagHash(key))) return *text;
  Log(LogLevel::Warning, tag, "[Localization] Missing localization: " + key);
  return key;
}

std::optional<std::string> LocalizationManager::GetString(uint32_t hash, bool& found) const {
  const std::string* text = Find(hash);
  found = text != nullptr;
  if (!found) return std::nullopt;
  if (!text->empty()) return *text;
  // An empty text still counts as found; the caller gets the hash in decimal digits, which shows
  // the gap on the screen.
  Log(LogLevel::Warning, tag, Format("[Localization] empty localization for hashKey: {0}", hash));
  return std::to_string(hash);
}

std::string LocalizationManager::GetStringFormat(const std::string& key, const AnyList& arguments) const {
  const std::vector<FormatArgument> values(arguments.begin(), arguments.end());
  // A key without a text is itself used as the format.
  return FormatWith(GetString(key), values);
}

std::string LocalizationManager::BudouXlize(const std::string& text) const {
  const std::vector<std::string> phrases = _budouXParser.Parse(text);
  // Without a model, or for an empty text, there are no phrases and the text comes back unmarked.
  if (phrases.empty()) return text;
  std::string marked;
  for (const std::string& phrase : phrases) {
    // The zero-width space behind each phrase is where a line may end, as the phrase itself can't
    // be broken. A phrase that is just a tag shows nothing and gets neither.
    marked += ContainsOnlyHtmlTags(phrase) ? phrase : "<nobr>" + phrase + "</nobr>\u200B";
  }
  return marked;
}

}  // namespace zarn::Localization
