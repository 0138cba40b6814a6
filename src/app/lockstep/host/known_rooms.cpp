/*
 * Keeps one player's rooms and seats in memory and in one encoded file of that account. Load fills
 * all the fields from the file, Remember changes only the list, and Save writes everything back.
 * The path and the mark of the file decide whether Load has anything to do. An empty path turns
 * reading and saving off.
 */
#include "app/lockstep/host/known_rooms.h"

#include <algorithm>

#include "engine/core/json.h"
#include "framework/asset/asset_manager.h"
#include "framework/asset/keyed_file.h"
#include "framework/asset/record_file.h"
#include "framework/debug/log_tool.h"
#include "framework/extension/util.h"
#include "framework/native/host_files.h"

namespace zarn {

using Moxa::Asset::AssetManagerBase;
using Moxa::Asset::KeyedFile;
using Moxa::Asset::RecordFile;
using Moxa::Debug::LogTool;

KnownRooms::Seat KnownRooms::SeatAt(const std::string& roomCode) const {
  const auto seat = std::ranges::find(seats, roomCode, &Seat::code);
  return seat == seats.end() ? Seat() : *seat;
}

void KnownRooms::Remember(const Seat& seat) {
  constexpr size_t most = 20;
  // The former seat with this code goes first, so a renewed one moves to the front and isn't
  // doubled. With 20 kept, a new code makes 21 and the last one drops out.
  std::erase_if(seats, [&](const Seat& one) { return one.code == seat.code; });
  seats.insert(seats.begin(), seat);
  if (seats.size() > most) seats.pop_back();
}

void KnownRooms::Load() {
  const std::string current = AssetManagerBase::TryMakeAccountWritablePath("Rooms").value_or("");
  const std::string now = RecordFile::Mark(current);
  if (current == file && now == mark) return;
  *this = KnownRooms();
  file = current;
  mark = now;
  try {
    const auto text = file.empty() ? std::nullopt : KeyedFile::ReadString(file, Moxa::Util::Salt());
    if (!text) return;
    const Json data = Json::Parse(*text);
    port = data["port"].ToInt(0);
    if (data.Has("key")) key = data["key"].ToULong();
    code = data["code"].ToText("");
    for (const Json& seat : data["seats"].Items())
      seats.push_back({seat["code"].ToText(), seat["token"].ToText(), seat["number"].ToText("")});
  } catch (const IoError&) {  // it isn't written over, and the next match tries again
    LogTool::LogException("Lockstep", std::current_exception());
    // Without a path Save returns at once, and the next Load finds another path than this one and
    // reads again.
    file.clear();
  } catch (const std::exception&) {  // friends then need new codes
    // Path and mark stay here, so the same content isn't parsed again, and the next Save replaces
    // it.
    LogTool::LogException("Lockstep", std::current_exception());
  }
}

void KnownRooms::Save() {
  if (file.empty()) return;
  Json places = Json::List();
  for (const Seat& seat : seats)
    places.Add(Json::Object({{"code", seat.code}, {"token", seat.token}, {"number", seat.number}}));
  const std::string text = Json::Object({{"port", port}, {"key", key}, {"code", code}, {"seats", places}}).Write();
  try {
    Moxa::Native::IO::WriteSecret(file, KeyedFile::EncodeBytes(text, Moxa::Util::Salt()));
    // Taken after writing, or the next Load would read back what this object has just saved.
    mark = RecordFile::Mark(file);
  } catch (const std::exception& error) {
    RecordFile::TellUnsaved(file, error);
  }
}

}  // namespace zarn
