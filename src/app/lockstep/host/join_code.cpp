#include "app/lockstep/host/join_code.h"

#include "engine/core/text.h"
#include "framework/asset/asset_manager.h"
#include "framework/native/host_info.h"

namespace zarn {

namespace {

constexpr std::string_view separator = "\n";

// The packer writes it: it differs as soon as any of the content does.
std::string ContentVersion() {
  const auto assets = Moxa::Asset::AssetManagerBase::Instance();
  const std::optional<Bytes> version = assets ? assets->LoadRawBytes("content.version") : std::nullopt;
  return version ? std::string(version->begin(), version->end()) : "";
}

}  // namespace

JoinCode JoinCode::OfThisProgram() {
  JoinCode code;
  code.program = Moxa::Native::HostInfo::appVersion;
  code.content = ContentVersion();
  return code;
}

std::string JoinCode::ToText() const {
  const std::string text =
      Join(std::initializer_list<std::string>{address, room, token, seat, scene, program, content}, separator);
  return ToBase64({reinterpret_cast<const uint8_t*>(text.data()), text.size()});
}

std::optional<JoinCode> JoinCode::FromText(std::string_view text) {
  const auto bytes = FromBase64(Trim(text));
  if (!bytes) return std::nullopt;
  const std::string plain(bytes->begin(), bytes->end());
  const std::vector<std::string_view> parts = Split(plain, separator);
  if (parts.size() != 7 || !IsValidUtf8(plain)) return std::nullopt;
  const auto part = [&](size_t i) { return std::string(parts[i]); };
  return JoinCode{part(0), part(1), part(2), part(3), part(4), part(5), part(6)};
}

}  // namespace zarn
