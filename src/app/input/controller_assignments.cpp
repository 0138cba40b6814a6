/*
 * Saves which player holds the keyboard, the mouse and each joystick as text in the settings, and
 * hands the devices back from it. Joysticks are matched in two passes, by exact device and then by
 * model, which share a history of what was given out. The deferred load waits for the end of the
 * frame, restores the joysticks if nobody has distributed them, and then saves the result.
 */
#include <algorithm>

#include "app/input/plexin_extensions.h"
#include "app/input/user_data_store_json.h"
#include "engine/core/text.h"
#include "engine/core/wait.h"
#include "engine/input/data_text.h"

// Who holds which controller, from one run to the next.
namespace zarn::Plexin::Data {
namespace {

using JoystickInfo = UserDataStore_Json::ControllerAssignmentSaveInfo::JoystickInfo;

// Joysticks that were given out, and which stored ones they stand for.
struct Given {
  Ref<Controller> joystick;
  int32_t oldJoystickId = 0;
};

bool IsGiven(const List<Given>& history, const Ref<Controller>& joystick) {
  return std::ranges::any_of(history, [&](const Given& one) { return one.joystick == joystick; });
}

Ref<Controller> FindJoystickPrecise(const PlexinExtensions::Controllers& joysticks, const JoystickInfo& stored) {
  // An empty id identifies nothing; comparing it could match any joystick that lacks one too.
  if (stored.instanceGuid.IsEmpty()) return nullptr;
  const auto found = std::ranges::find_if(
      joysticks, [&](const auto& one) { return one->identity.deviceInstanceGuid == stored.instanceGuid; });
  return found == joysticks.end() ? nullptr : *found;
}

// The one that stands for it already, or else a free one of the same model.
Ref<Controller> FindJoystickImprecise(const PlexinExtensions::Controllers& joysticks, const JoystickInfo& stored,
                                      List<Given>& history) {
  // The history is asked first, so a stored joystick that several players shared leads all of them
  // to the same device. With stored ids 4 and 7 of one model and free joysticks A and B, 4 takes A
  // and 7 takes B; another player who stored 4 gets A again.
  const auto known = std::ranges::find(history, stored.id, &Given::oldJoystickId);
  if (known != history.end()) return known->joystick;
  const auto found = std::ranges::find_if(joysticks, [&](const Ref<Controller>& one) {
    // An empty model name is refused, since it would equal any other empty one. Joysticks already
    // in the history are passed over, so two of the same model don't both end up as one device.
    return !stored.hardwareIdentifier.empty() &&
           EqualsIgnoreCase(one->identity.hardwareIdentifier, stored.hardwareIdentifier) && !IsGiven(history, one);
  });
  if (found == joysticks.end()) return nullptr;
  history.push_back({*found, stored.id});
  return *found;
}

}  // namespace

// The result points into the list of players, so it holds only as long as these assignments live
// and the list isn't changed.
const UserDataStore_Json::ControllerAssignmentSaveInfo::PlayerInfo* UserDataStore_Json::ControllerAssignmentSaveInfo::Find(
    int32_t playerId) const {
  const auto found = std::ranges::find(players, playerId, &PlayerInfo::id);
  return found == players.end() ? nullptr : &*found;
}

bool UserDataStore_Json::SaveControllerAssignments() {
  Assignments assignments;
  for (const Ref<Player>& player : Inputs()->AllPlayers()) {
    auto& info = assignments.players.emplace_back();
    info.id = player->id;
    info.hasKeyboard = player->hasKeyboard();
    info.hasMouse = player->hasMouse();
    for (const Ref<Controller>& joystick : PlexinExtensions::ValidJoysticks(player->controllers())) {
      info.joysticks.push_back(
          {joystick->identity.deviceInstanceGuid, joystick->identity.hardwareIdentifier, joystick->id()});
    }
  }
  // The new text replaces the old one whole; nothing of earlier assignments is merged in.
  settings->controllerAssignments = WriteText(assignments);
  WriteFile();
  return true;
}

bool UserDataStore_Json::ControllerAssignmentSaveDataExists() const {
  return settings->controllerAssignments && !settings->controllerAssignments->empty();
}

// Absent, empty or unreadable text gives nothing, and so does text without players, so callers may
// count on at least one.
std::optional<UserDataStore_Json::Assignments> UserDataStore_Json::LoadControllerAssignmentData() const {
  Assignments assignments;
  const bool isRead = ControllerAssignmentSaveDataExists() && ReadText(*settings->controllerAssignments, assignments);
  if (!isRead || assignments.players.empty()) return std::nullopt;
  return assignments;
}

// True means that stored data was read, even if the switches let none of it be applied.
bool UserDataStore_Json::LoadControllerAssignmentsNow() {
  const auto assignments = LoadControllerAssignmentData();
  if (!assignments) return false;
  if (loadKeyboardAssignments || loadMouseAssignments) LoadKeyboardAndMouseAssignmentsNow(*assignments);
  if (loadJoystickAssignments) LoadJoystickAssignmentsNow(*assignments);
  return true;
}

// Who doesn't play now gets nothing back: nobody else could use it.
void UserDataStore_Json::LoadKeyboardAndMouseAssignmentsNow(const Assignments& assignments) {
  const auto package = Inputs();
  const auto giveBack = [&](const Ref<Controller>& controller, bool Assignments::PlayerInfo::*wasHeld) {
    const auto isHolder = [&](const Ref<Player>& player) {
      const auto* info = assignments.Find(player->id);
      return player->isPlaying && info != nullptr && info->*wasHeld;
    };
    // If none of those who play held the device, the present holders keep it.
    if (std::ranges::none_of(package->players(), isHolder)) return;
    for (const Ref<Player>& player : package->players()) {
      if (isHolder(player)) package->Assign(player, controller, false);
      else if (assignments.Find(player->id) != nullptr) package->Unassign(player, controller);
    }
  };
  if (loadKeyboardAssignments) giveBack(package->keyboard(), &Assignments::PlayerInfo::hasKeyboard);
  if (loadMouseAssignments) giveBack(package->mouse(), &Assignments::PlayerInfo::hasMouse);
}

void UserDataStore_Json::LoadJoystickAssignmentsNow(const Assignments& assignments) {
  const auto package = Inputs();
  const auto joysticks = PlexinExtensions::ValidJoysticks(package->controllers());
  // With no joystick connected, the present assignments stay as they are.
  if (joysticks.empty()) return;
  for (const Ref<Player>& player : package->players()) {
    // Everyone lets go first, also players without a stored entry, so that what follows starts
    // from joysticks nobody holds.
    for (const Ref<Controller>& joystick : joysticks) package->Unassign(player, joystick);
  }
  List<Given> history;
  const auto forEachStored = [&](const auto& find) {
    for (const Ref<Player>& player : package->players()) {
      const auto* info = assignments.Find(player->id);
      if (!player->isPlaying || info == nullptr) continue;
      for (const JoystickInfo& stored : info->joysticks) {
        if (const Ref<Controller> joystick = find(stored)) package->Assign(player, joystick, false);
      }
    }
  };
  // The exact pass runs over all players before the loose one begins. Otherwise the first player's
  // search by model could take a joystick that is the very device stored for the second.
  forEachStored([&](const JoystickInfo& stored) {
    const Ref<Controller> joystick = FindJoystickPrecise(joysticks, stored);
    // A shared joystick is returned for each of its players but enters the history once.
    if (joystick && !IsGiven(history, joystick)) history.push_back({joystick, stored.id});
    return joystick;
  });
  // Stored joysticks that the first pass recorded are found again through the history and lead to
  // the same device; the others look for a free one of their model.
  forEachStored([&](const JoystickInfo& stored) { return FindJoystickImprecise(joysticks, stored, history); });
  if (package->config->autoAssignJoysticks) package->AssignFreeJoysticks();
}

// The first joystick of a run comes with others: they are given out when all are there, unless somebody has done it.
Routine UserDataStore_Json::LoadJoystickAssignmentsDeferred() {
  deferredJoystickAssignmentLoadPending = true;
  co_await WaitEndOfFrame();
  // The input package may have gone during the wait, so it is asked for again.
  if (!Inputs()) co_return;
  // The joysticks count as not yet distributed while the first player holds every one of them. A
  // single joystick that he doesn't hold is enough to leave the present distribution alone.
  const auto isNew = [first = Inputs()->players()[0]](const Ref<Controller>& joystick) { return first->Holds(joystick); };
  const bool areNew = std::ranges::all_of(PlexinExtensions::ValidJoysticks(Inputs()->controllers()), isNew);
  const auto assignments = LoadControllerAssignmentData();
  if (areNew && assignments) LoadJoystickAssignmentsNow(*assignments);
  // Saving comes after the load, because it overwrites the text from which the load reads. It also
  // happens when nothing was restored, so the store then follows the present holders.
  SaveControllerAssignments();
  deferredJoystickAssignmentLoadPending = false;
}

}  // namespace zarn::Plexin::Data
