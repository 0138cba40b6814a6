#include "framework/native/host_info.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <sys/utsname.h>

#include <cstdlib>
#include <random>

#include "engine/core/error.h"
#include "engine/core/json.h"
#include "engine/core/text.h"
#include "framework/asset/record_file.h"
#include "framework/format_constants.h"
#include "framework/native/host_files.h"

namespace zarn::Moxa::Native {

namespace {

// The machine's own id must not leave it: what others see is made from it for this program alone.
std::string IdFor(const std::string& machineId) {
  constexpr std::string_view program = "zarn client";
  uint8_t digest[EVP_MAX_MD_SIZE];
  unsigned length = 0;
  HMAC(EVP_sha256(), machineId.data(), static_cast<int>(machineId.size()), reinterpret_cast<const uint8_t*>(program.data()),
       program.size(), digest, &length);
  return ToHex(std::span(digest, 16));
}

std::string RandomId() {
  std::random_device random;
  std::string id;
  for (int i = 0; i < 4; ++i) id += std::to_string(random());
  return id;
}

// Empty when there is none that can be read.
std::string ReadId(const std::string& file) {
  try {
    return std::string(Trim(IO::ReadAllBytes(file).value_or("")));
  } catch (const IoError&) {
    return "";
  }
}

// What players save is encoded with it, so it is kept like their saves. Where it can't be written, the next start makes
// another one.
std::string KeptId(const std::string& file) {
  constexpr uint32_t key = FormatConstants::deviceKey;
  if (const auto kept = Asset::RecordFile::Read(file, key)) return Json::Parse(*kept)["id"].ToText();
  const std::string id = RandomId();
  Asset::RecordFile::Write(file, Json::Object({{"id", id}}).Write(), key);
  return id;
}

// From settings like "zh_TW.UTF-8".
std::string LanguageOf(std::string_view locale) {
  constexpr std::pair<std::string_view, const char*> names[] = {{"zh_TW", "ChineseTraditional"},
                                                                {"zh_HK", "ChineseTraditional"},
                                                                {"zh", "ChineseSimplified"},
                                                                {"ar", "Arabic"},
                                                                {"cs", "Czech"},
                                                                {"da", "Danish"},
                                                                {"de", "German"},
                                                                {"el", "Greek"},
                                                                {"es", "Spanish"},
                                                                {"fi", "Finnish"},
                                                                {"fr", "French"},
                                                                {"hu", "Hungarian"},
                                                                {"id", "Indonesian"},
                                                                {"it", "Italian"},
                                                                {"ja", "Japanese"},
                                                                {"ko", "Korean"},
                                                                {"nb", "Norwegian"},
                                                                {"nl", "Dutch"},
                                                                {"pl", "Polish"},
                                                                {"pt", "Portuguese"},
                                                                {"ro", "Romanian"},
                                                                {"ru", "Russian"},
                                                                {"sv", "Swedish"},
                                                                {"th", "Thai"},
                                                                {"tr", "Turkish"},
                                                                {"uk", "Ukrainian"},
                                                                {"vi", "Vietnamese"}};
  for (const auto& [prefix, name] : names) {
    if (locale.starts_with(prefix)) return name;
  }
  return "English";
}

std::string ReadSystemLanguage() {
  for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    if (const char* locale = std::getenv(variable); locale != nullptr && *locale != '\0') return LanguageOf(locale);
  }
  return LanguageOf("");
}

}  // namespace

void HostInfo::ReadDevice(const std::string& machineIdFile) {
  systemLanguage = ReadSystemLanguage();
  utsname system{};
  if (uname(&system) == 0) deviceModel = std::string(system.sysname) + " " + system.machine;

  std::string machineId = ReadId(machineIdFile);
  if (machineId.empty()) machineId = KeptId(IO::GetWritablePath() + "/DeviceId");
  deviceId = IdFor(machineId);
}

}  // namespace zarn::Moxa::Native
