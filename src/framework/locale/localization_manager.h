#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/core/any.h"
#include "engine/core/event.h"
#include "framework/locale/budoux_parser.h"

namespace zarn::Localization {

// Where the texts of a language come from.
class ILocaleSettings : public Object {
 public:
  HIDDEN virtual std::optional<std::string> RawData() const = 0;        // the string table
  HIDDEN virtual std::optional<std::string> BudouDatabase() const = 0;  // the model for phrases
  PROPERTY virtual std::string Language() const = 0;
};

// The texts of the current language by key. A table holds hashes of the keys instead of the keys themselves:
// records of a 32-bit hash, the length of the text as 32-bit number (both little-endian), and the text.
class LocalizationManager : public Object {
 public:
  HIDDEN explicit LocalizationManager(Ref<ILocaleSettings> settings) : localeSettings(std::move(settings)) {}

  // Null until there are settings with a table. When a language can't be loaded, the one before comes back.
  PROPERTY static Ref<LocalizationManager> Instance();
  static void Initialize(Ref<ILocaleSettings> settings);
  static void InitializeLazy(Ref<ILocaleSettings> settings) { SetSettings(std::move(settings)); }
  static void SetSettings(Ref<ILocaleSettings> settings);
  static inline Event<> LanguageChanged;  // texts on the screen are old now

  bool Reload();
  PROPERTY bool IsValid() const { return _isValid; }
  PROPERTY std::string Language() const { return localeSettings->Language(); }

  static uint32_t CalculateTagHash(const std::string& text);
  static bool ContainsOnlyHtmlTags(const std::string& text);  // one tag and nothing else

  std::string GetString(const std::string& key) const;  // the key itself when it has no text
  // By the hash of the key; the hash itself when the text is empty, nothing when there is none.
  std::optional<std::string> GetString(uint32_t tag, bool& found) const;
  std::string GetStringFormat(const std::string& key, const AnyList& arguments) const;
  bool IsTagExist(uint32_t tag) const { return Find(tag) != nullptr; }
  bool IsTagExist(const std::string& key) const { return IsTagExist(CalculateTagHash(key)); }
  bool IsExist(uint32_t tag) const { return IsTagExist(tag) && !Find(tag)->empty(); }
  bool IsExist(const std::string& key) const { return IsExist(CalculateTagHash(key)); }
  // Marks each phrase as unbreakable, so that lines end between phrases.
  std::string BudouXlize(const std::string& text) const;

 private:
  bool LoadLocaleData(const std::optional<std::string>& data);
  const std::string* Find(uint32_t tag) const;

  static inline Ref<ILocaleSettings> _curSettings, _prevSettings;
  static inline Ref<LocalizationManager> _instance;

  std::unordered_map<uint32_t, std::shared_ptr<const std::string>> _localeMap;  // equal texts are shared
  BudouXParser _budouXParser;
  bool _isValid = false;
  const Ref<ILocaleSettings> localeSettings;
};

}  // namespace zarn::Localization
