#include "app/lockstep/host/known_rooms.h"

#include "engine/core/json.h"
#include "framework/asset/asset_manager.h"
#include "framework/asset/keyed_file.h"
#include "framework/debug/log_tool.h"
#include "framework/extension/util.h"
#include "framework/native/host_files.h"

namespace zarn {

using Moxa::Asset::AssetManagerBase;
using Moxa::Asset::KeyedFile;
using Moxa::Debug::LogTool;

void KnownRooms::Load() {
  const std::string current = AssetManagerBase::TryMakeAccountWritablePath("Rooms").value_or("");
  if (current == file) return;
  *this = KnownRooms();
  file = current;
  try {
    const auto text = file.empty() ? std::nullopt : KeyedFile::ReadString(file, Moxa::Util::Salt());
    if (!text) return;
    const Json data = Json::Parse(*text);
    port = data["port"].ToInt(0);
    friendsCode = data["friendsCode"].ToText();
    for (const auto& [scene, room] : data["own"].Members()) own[scene] = {room["id"].ToText(), room["token"].ToText()};
  } catch (const std::exception&) {  // friends then need new codes
    LogTool::LogException("Lockstep", std::current_exception());
  }
}

void KnownRooms::Save() const {
  if (file.empty()) return;
  Json rooms = Json::Object();
  for (const auto& [scene, room] : own) rooms.Set(scene, Json::Object({{"id", room.id}, {"token", room.token}}));
  const std::string text = Json::Object({{"port", port}, {"friendsCode", friendsCode}, {"own", rooms}}).Write();
  try {
    Moxa::Native::IO::WriteSecret(file, KeyedFile::EncodeBytes(text, Moxa::Util::Salt()));
  } catch (const std::exception&) {
    LogTool::LogException("Lockstep", std::current_exception());
  }
}

}  // namespace zarn
