#include "framework/native/host_info.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <sys/utsname.h>

#include <random>

#include "engine/core/text.h"
#include "framework/native/host_files.h"
#include "framework/text_hash.h"

namespace zarn::Moxa {
namespace Native {
namespace {

// The machine's own id must not leave it: what others see is made from it for this program alone.
std::string IdFor(const std::string& machineId) {
  constexpr std::string_view program = "zarn client";
  uint8_t digest[EVP_MAX_MD_SIZE];
  unsigned length = 0;
  HMAC(EVP_sha256(), machineId.data(), static_cast<int>(machineId.size()),
       reinterpret_cast<const uint8_t*>(program.data()), program.size(), digest, &length);
  return ToHex(std::span(digest, 16));
}

std::string RandomId() {
  std::random_device random;
  std::string id;
  for (int i = 0; i < 4; ++i) id += std::to_string(random());
  return id;
}

}  // namespace

void HostInfo::ReadDevice() {
  utsname system{};
  if (uname(&system) == 0) deviceModel = std::string(system.sysname) + " " + system.machine;

  std::optional<std::string> machineId = IO::ReadAllBytes("/etc/machine-id");
  if (!machineId || Trim(*machineId).empty()) {
    const std::string file = IO::GetWritablePath() + "/DeviceId";
    machineId = IO::ReadAllBytes(file);
    if (!machineId) IO::WriteAllBytes(file, *(machineId = RandomId()));
  }
  deviceId = IdFor(std::string(Trim(*machineId)));
}

}  // namespace Native

uint32_t Util::Salt() {
  static const uint32_t salt = CalculateHash(Native::HostInfo::deviceId);
  return salt;
}

}  // namespace zarn::Moxa
