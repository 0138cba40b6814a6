#include "framework/native/host_info.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <sys/utsname.h>

#include <cstdlib>
#include <random>

#include "engine/core/error.h"
#include "engine/core/json.h"
#include "engine/core/text.h"
#include "framework/asset/io_util.h"
#include "framework/asset/keyed_file.h"
#include "framework/asset/record_file.h"
#include "framework/data/config_utility.h"
#include "framework/format_constants.h"
#include "framework/native/host_files.h"
#include "framework/text_hash.h"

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

// The key of bytes that hold this word, of 16 letters or more: that tells it.
std::optional<uint32_t> FindKey(std::string_view data, std::string_view word) {
  for (size_t place = 0; place + word.size() <= data.size(); ++place) {
    uint32_t key = 0;
    for (size_t i = place; i < place + 16; ++i) {
      const size_t turned = (i + i / 4) % 4 * 8;  // which byte of the key this one was combined with
      const uint32_t part = static_cast<uint8_t>(data[i] ^ word[i - place]);
      key = (key & ~(0xFFu << turned)) | part << turned;
    }
    std::string decoded(data);
    Asset::KeyedFile::FastObfuscateBytes(decoded, key);
    if (std::string_view(decoded).substr(place).starts_with(word)) return key;
  }
  return std::nullopt;
}

// What was copied from another machine, or is older than this one's system, keeps its key. The keyed form hides from a
// glance only: a word that is always there tells it.
uint32_t KeyOfFiles() {
  const std::string file = HostFolders::writable + "/GameData";
  const std::string word = "\"" + std::string(ConfigUtility::localAccountKey) + "\":\"";
  for (const std::string& one : {file, Asset::RecordFile::CopyOf(file)}) {
    try {
      const std::string bytes = IO::ReadAllBytes(one).value_or("");
      const size_t magic = bytes.find(Core::IOUtil::Magic);  // a copy begins with its checksum
      if (magic == bytes.npos) continue;
      if (const auto key = FindKey(std::string_view(bytes).substr(magic + Core::IOUtil::Magic.size()), word)) return *key;
    } catch (const IoError&) {
      // The other one may do.
    }
  }
  return CalculateHash(HostInfo::deviceId);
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
  Asset::RecordFile::playersKey = KeyOfFiles();
}

}  // namespace zarn::Moxa::Native
