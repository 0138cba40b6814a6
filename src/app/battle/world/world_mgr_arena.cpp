/*
 * Readies the rooms of the arena for a match. Each room first creates its monsters, whose ids are
 * gathered for the caller; then its trigger regions get a kind and a number from their names, and
 * its map elements are sorted into known and unknown ones. Triggers come before elements, because
 * the second pass asks the regions whether they are PVP ones.
 */
#include "app/battle/core/battle_base.h"
#include "app/battle/core/online_mode.h"
#include "app/battle/level_script/trigger_region.h"
#include "app/battle/world/world_mgr.h"
#include "app/battle/world/world_room_model_logic.h"
#include "engine/core/log.h"
#include "engine/core/number.h"
#include "engine/core/text.h"
#include "math/physics/physics_utility.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// The number behind the key in a region's name; none when something else stands there.
std::optional<int32_t> NumberBehind(const std::string& name, const std::string& key) {
  // Cuts as many characters as the key has from the front, so the key has to lead: for the key
  // "AB", "AB12" leaves "12". The minimum keeps substr from throwing when the name is shorter than
  // the key.
  const std::optional<int64_t> number = ParseLong(name.substr(std::min(name.size(), key.size())));
  return number ? std::optional(static_cast<int32_t>(*number)) : std::nullopt;
}

}  // namespace

List<int32_t> WorldMgr::InitPVPWorldRoom() {
  FSP_TRACK(568);
  List<int32_t> monsters;
  for (const Ptr<WorldRoomModelLogic>& room : m_stages) {
    const List<int32_t> own = room->CreatePvpMonster();
    monsters.insert(monsters.end(), own.begin(), own.end());
    // The monsters of a room without a model or logic still count; only its regions are skipped.
    if (!room->Model || !room->Model->Logic) continue;
    SetUpArenaTriggers(*room);
    SetUpArenaElements(*room);
  }
  return monsters;
}

// The name of a region tells its kind and its number.
void WorldMgr::SetUpArenaTriggers(WorldRoomModelLogic& room) {
  for (const auto& region : room.Model->Logic->GetComponentsInChildren<TriggerRegion>()) {
    const std::string& name = region->name();
    PVPTRType type = PVPTRType::NONE;
    for (const auto& [key, keyType] : PhysicsUtility::triggerConfigMap) {
      // A key that fits but has no number behind it is logged, and the search goes on with the
      // next key.
      if (name.find(key) == std::string::npos) continue;
      if (const std::optional<int32_t> number = NumberBehind(name, key)) {
        type = keyType;
        // Region 7 in room 2 becomes 207. Numbers have to stay below 100, or they would run into
        // those of the next room.
        region->SetPvpData(room.RoomIndex() * 100 + *number, type);
        if (OnlineMode::Current) OnlineMode::Current->AddTriggerRegion(type, region);
        break;
      }
      Log(LogLevel::Error, "World", "Invalid Name " + name + " at Stage " + room.name() + "!");
    }
    if (type == PVPTRType::NONE) Log(LogLevel::Warning, "World", name);
    if (type != PVPTRType::CS) region->SetEnabled(false);  // the arena looks at the others in each frame
  }
}

void WorldMgr::SetUpArenaElements(WorldRoomModelLogic& room) {
  room.Model->RefreshMapElementCache(false);
  const List<Ptr<MapElement>> elements = room.Model->MapElementListCached;
  for (const Ptr<MapElement>& element : elements) {
    const auto region = element->GetComponent<TriggerRegion>();
    if (!region) continue;
    const std::string& name = element->name();
    if (PhysicsUtility::IsInTriggerConfigMap(name)) {
      if (!region->IsPvpTriggerRegion()) Log(LogLevel::Warning, "World", name);
      element->SetRootPos(room.RootPos);
      continue;
    }
    // FXEnter is expected here and is switched off without a warning; other unknown names are
    // logged first.
    if (name != "FXEnter") Log(LogLevel::Warning, "World", "未知的TriggerRegion " + name);
    region->SetEnabled(false);
    region->gameObject().SetActive(false);
  }
}

}  // namespace zarn
