/*
 * Polls the players' actions once per Update and turns them into commands. ProcessInput compares
 * axes and buttons with each player's cache and passes them to ResolveActorAxis and ResolveButton.
 * Actor commands meet in ResolveActorButton, which applies the lock, stores the state and reports
 * differences through NotifyCmdChange and NotifyDirChange. These send them online if there is a
 * receiver, and otherwise raise the events. Actions whose names aren't commands go to the
 * interface instead.
 */
#include <algorithm>

#include "app/input/command_receiver.h"
#include "app/input/game_input_manager.h"
#include "app/input/input_cmd_enum_helper.h"
#include "app/input/online_commands.h"
#include "app/input/plexin_consts.h"
#include "app/input/plexin_extensions.h"
#include "app/input/virtual_control_configs.h"
#include "engine/core/nearly_equal.h"
#include "framework/debug/reasons.h"
#include "framework/time/clocks.h"
#include "math/support/math_utility.h"

// From actions of players to commands of actors.
namespace zarn {

using Moxa::GameTime;

namespace {

void SayOnce(InputCmd command) {
  static List<InputCmd> said;
  // Buttons come here again and again, so each command is logged just once per run.
  if (said.Contains(command)) return;
  said.push_back(command);
  Moxa::Debug::LogTool::LogError("Input", "Nobody can press the command " + EnumName(command));
}

}  // namespace

void GameInputManager::Update() {
  if (PlayerList.empty()) return;  // not started yet, or stopped
  ProcessInput();
  // Comes after ProcessInput, which has by then handed this frame's buttons and axes to the
  // current group.
  ProcessNavigation();
  UpdateMouseStatus();
  UpdateCursorVisibility();
  UpdateLastActivePlayer();
  UpdateInputSource();
}

void GameInputManager::ProcessInput() {
  // Has to run before the buttons are read, so that it repeats presses kept from the previous
  // frame and not those of this one.
  RepeatEarlyPresses();
  // A copy keeps the loop valid if something called from it changes PlayerList.
  for (const Ref<Plexin::Player>& player : List<Ref<Plexin::Player>>(PlayerList)) {
    PlayerInputCache& cache = m_playerInputCacheMap.at(player->id);
    if (!player->isPlaying) {
      ForgetHeld(cache);
      continue;
    }
    const bool hasStickChanged = ReadAxes(*player, cache);
    const Vector2 stick{cache.AxisValueMap[PlexinConsts::Action::MoveX], cache.AxisValueMap[PlexinConsts::Action::MoveY]};
    // The change counts as well as the value: when the stick goes from 1 back to 0, the zero has
    // to be passed on once, or the actor would keep moving.
    const bool isStickUsed = hasStickChanged || stick != Vector2();
    if (isStickUsed) ResolveActorAxis(player->id, stick, false);
    if (touchInput && player->id == PlexinConsts::Player::Player1) {
      ReadTouch(cache, stick, isStickUsed);
      if (!touchInput->IsOpen()) touchInput = nullptr;  // it has released what it held; from now on others may lead the hero
    }
    ReadButtons(player, cache);
  }
  const auto axesOf = [this](int32_t playerId) -> const OrderedMap<int32_t, float>& {
    // Static because the lambda returns a reference, which must outlive the call.
    static const OrderedMap<int32_t, float> none;
    const PlayerInputCache* cache = m_playerInputCacheMap.Find(playerId);
    return cache != nullptr ? cache->AxisValueMap : none;
  };
  ResolveUIAxis(axesOf(PlexinConsts::Player::Player1), axesOf(PlexinConsts::Player::Player2));
}

// Of what a player held who plays no longer.
void GameInputManager::ForgetHeld(PlayerInputCache& cache) {
  for (auto& [id, value] : cache.AxisValueMap) value = 0;
  if (cache.ActorDir != Vector2()) ResolveActorAxis(cache.PlayerId, {}, false);
  for (auto& [id, isHeld] : cache.ButtonStateMap) {
    // The flag is cleared along with its release, so running this in every frame in which the
    // player isn't playing sends nothing twice.
    if (std::exchange(isHeld, false)) ResolveButton(cache, id, false);
  }
}

bool GameInputManager::ReadAxes(const Plexin::Player& player, PlayerInputCache& cache) {
  bool hasStickChanged = false;
  for (const int32_t id : m_axisActionIds) {
    const float value = player.GetAxis(id);
    float& old = cache.AxisValueMap.at(id);
    // The old value is kept on a tiny difference, so slow drift adds up against it until it
    // counts.
    if (AreNearlyEqual(old, value)) continue;
    old = value;
    hasStickChanged |= id == PlexinConsts::Action::MoveX || id == PlexinConsts::Action::MoveY;
  }
  return hasStickChanged;
}

void GameInputManager::ReadTouch(PlayerInputCache& cache, Vector2 stick, bool isStickUsed) {
  touchInput->TrySyncDirection(stick);
  Vector2 direction = touchInput->Direction();
  const ITouchInput::Presses presses = touchInput->TakePresses();
  for (const ITouchInput::Press& press : presses.changes) {
    ResolveActorButton(cache.PlayerId, press.command, press.isPressed, {}, false);
  }
  // The stick wins over touch: ProcessInput has already passed its direction on, and another call
  // would overwrite it.
  if (isStickUsed) return;
  // Up and down are for jumps and attacks, unless the player wants to crouch that way.
  if (!InputSettings->CrouchByStick() && !presses.isAnyHeld && presses.changes.empty()) direction.y = 0;
  ResolveActorAxis(cache.PlayerId, direction, false);
}

void GameInputManager::ReadButtons(const Ref<Plexin::Player>& player, PlayerInputCache& cache) {
  const Ref<Plexin::Controller> controller = PlexinExtensions::GetLastActiveController(player);
  const auto extension = controller && ControllerExtensionStore
                             ? ControllerExtensionStore->GetControllerExtension(player->id, controller->identity)
                             : nullptr;
  const bool isCombo = extension && extension->comboMode;
  const bool* assist = isCombo ? cache.ButtonStateMap.Find(extension->assistActionId) : nullptr;
  // Taken from the cache before the loop, thus as the previous pass left it, so that all buttons
  // of this pass see the same assist state.
  const bool isAssistHeld = assist != nullptr && *assist;
  for (const int32_t id : m_buttonActionIds) {
    bool pressed = player->GetButton(id);
    // Say actions A and B share a button and only B is combined. With assist held, A compares
    // false with true and counts as released, while B counts as pressed; without assist it is the
    // other way round. Pressing assist while the button is down therefore releases A and presses
    // B.
    if (isCombo && extension->IsCombinable(id)) pressed = pressed && extension->GetCombined(id) == isAssistHeld;
    if (pressed != cache.ButtonStateMap.at(id)) ResolveButton(cache, id, pressed);
    cache.ButtonStateMap.at(id) = pressed;
  }
}

void GameInputManager::ResolveButton(PlayerInputCache& cache, int32_t actionId, bool pressed) {
  InputCmd command;
  // The name of the action decides: if it parses as a command it is for the actor, else for the
  // interface.
  if (!InputCmdEnumHelper::TryParse(Package()->config->FindAction(actionId)->name, command)) {
    ResolveUIButton(cache.PlayerId, actionId, pressed);
  } else if (command == InputCmd::Dynamic) {
    // Looped over as a copy, so that the loop survives if a listener has the replacements changed
    // by SetDynamicCommands.
    for (const InputCmd one : List<InputCmd>(cache.DynamicCmdReplace))
      ResolveActorButton(cache.PlayerId, one, pressed, {}, false);
  } else {
    ResolveActorButton(cache.PlayerId, command, pressed, {}, false);
  }
}

void GameInputManager::ResolveActorButton(int32_t playerId, InputCmd cmd, bool pressed, Vector2 dir, bool ignoreLock) {
  // Under the lock releases are dropped as well as presses, and the stored state stays as it is.
  // Callers that must let a command go regardless, such as ResetActorInput, pass ignoreLock.
  if (ActorActionLock() && !ignoreLock) {
    if (pressed)
      Moxa::Debug::Reasons::Tell("Command", "{0} of player {1}: input is locked by {2}", cmd, playerId, ActorActionFlag());
    return;
  }
  PlayerInputCache::CmdState* state = m_playerInputCacheMap.at(playerId).CmdStateMap.Find(cmd);
  if (state == nullptr) return SayOnce(cmd);
  // The copy is compared after the new state is stored, so listeners already see the new state,
  // and a call that changes nothing stays silent.
  const PlayerInputCache::CmdState old = *state;
  state->IsDown = pressed;
  if (pressed) state->PressTime = GameTime::unscaledTime();
  state->Dir = dir;
  if (old.IsDown != pressed) NotifyCmdChange(playerId, cmd, pressed, PvpDefine::GetFp2Safe(dir));
  if (old.Dir != dir) NotifyDirChange(playerId, cmd, PvpDefine::GetFp2Safe(dir));
}

void GameInputManager::ResolveActorAxis(int32_t playerId, Vector2 dir, bool ignoreLock) {
  if (ActorActionLock() && !ignoreLock) return;
  PlayerInputCache& cache = m_playerInputCacheMap.at(playerId);
  cache.ActorDir = dir;
  Engine::Core::MathUtility::Digitize(cache.ActorDir, xAxisDeadZone, yAxisDeadZone);
  const PlayerInputCache::CmdState* move = cache.CmdStateMap.Find(InputCmd::Move);
  if (move == nullptr) return;
  // Read before the call below, which overwrites it through the same state.
  const Vector2 oldDir = move->Dir;
  // Moving is told by direction alone, so the command is passed as not pressed and NotifyDirChange
  // reports it.
  ResolveActorButton(playerId, InputCmd::Move, false, cache.ActorDir, false);
  TryDoubleMoveToDash(playerId, oldDir, cache.ActorDir);
}

void GameInputManager::TryDoubleMoveToDash(int32_t playerId, Vector2 oldDir, Vector2 newDir) {
  // Only a push out of the neutral position counts, not a turn of a stick that is already pushed.
  if (!InputSettings->DoubleMoveToDash() || oldDir != Vector2() || newDir == Vector2()) return;
  PlayerInputCache& cache = m_playerInputCacheMap.at(playerId);
  constexpr float sameWay = 0.7f;
  // The first push to (1, 0) is only remembered. A second one to (1, 0) within the interval has a
  // dot product of 1, at least 0.7, and dashes; one to (0, 1) gives 0 and doesn't. Either way the
  // memory is then cleared, so a quick third push can't dash again.
  if (GameTime::time() - cache.LastDirTime > m_doubleMoveToDashInterval) {
    cache.LastDirVec = newDir;
  } else {
    if (newDir.Dot(cache.LastDirVec) >= sameWay) {
      ResolveActorButton(playerId, InputCmd::Dash, true, newDir, false);
      // Released at once, since no button is held whose release would end the dash.
      ResolveActorButton(playerId, InputCmd::Dash, false, {}, false);
    }
    cache.LastDirVec = {};
  }
  cache.LastDirTime = GameTime::time();
}

// Online commands go to the queue, or to the waiting room, and nowhere else.
bool GameInputManager::SendOnline(InputCmd cmd, bool pressed, Fp2 dir) {
  const auto command = static_cast<int32_t>(cmd);
  // The queue comes before the waiting room. False means that neither exists and the caller has to
  // raise its event.
  if (const auto queue = PVP::InputManager::Instance()) {
    queue->AddCmdToList(command, dir, pressed);
    return true;
  }
  if (const auto mode = CommandReceiver::Current) {
    mode->SendInputCommand(command, dir, pressed);
    return true;
  }
  return false;
}

void GameInputManager::NotifyCmdChange(int32_t playerId, InputCmd cmd, bool pressed, Fp2 dir) {
  if (SendOnline(cmd, pressed, dir)) return;
  // Any other command between two pushes breaks the pair, as the remembered direction is wiped and
  // the interval starts anew.
  if (InputSettings->DoubleMoveToDash()) {
    PlayerInputCache& cache = m_playerInputCacheMap.at(playerId);
    cache.LastDirVec = {};
    cache.LastDirTime = GameTime::time();
  }
  EventActorCmdChanged.Raise(playerId, cmd, pressed, dir);
}

void GameInputManager::NotifyDirChange(int32_t playerId, InputCmd cmd, Fp2 dir) {
  // The receiver hears of the direction even when the queue takes the command below.
  if (CommandReceiver::Current) CommandReceiver::Current->PlayerSelfDirChanged(dir);
  if (SendOnline(cmd, false, dir)) return;
  EventActorDirChanged.Raise(playerId, cmd, dir);
}

void GameInputManager::ResetActorInput() {
  for (auto& [playerId, cache] : m_playerInputCacheMap) {
    for (auto& [command, state] : cache.CmdStateMap) {
      // Ignores the lock, so that a command held when the input was locked still gets its release.
      // ButtonStateMap is left alone: a button that stays down gives no new press until it has
      // been let go.
      if (state.IsDown || state.Dir != Vector2()) ResolveActorButton(playerId, command, false, {}, true);
      state.Reset();
    }
    ResolveActorAxis(playerId, {}, true);
    cache.LastDirVec = {};  // a stick that stays where it is isn't pushed twice
  }
}

float GameInputManager::GetCommandHoldTime(InputCmd cmd) const {
  // Only the first player is asked; an unknown command counts as held for 0.
  const PlayerInputCache* cache = m_playerInputCacheMap.Find(PlexinConsts::Player::Player1);
  const PlayerInputCache::CmdState* state = cache != nullptr ? cache->CmdStateMap.Find(cmd) : nullptr;
  return state != nullptr ? state->HoldTime() : 0;
}

void GameInputManager::UpdateDynamicCmdBinding(int32_t playerId, uint32_t actorId, uint32_t style,
                                               const List<uint32_t>& potentials) {
  // Summon stays when no entry applies.
  List<InputCmd> commands{InputCmd::Summon};
  const auto entries =
      ActorVirtualButtonConfig ? ActorVirtualButtonConfig->GetVirtualButtonEntries(actorId, style) : std::nullopt;
  if (entries) {
    const auto isOwned = [&](uint32_t id) { return potentials.Contains(id); };
    for (const auto& entry : *entries) {
      const bool applies =
          entry.commands.size() >= 2 && std::ranges::any_of(entry.potentialEntries, [&](const auto& potential) {
            // All potentials of one set have to be owned, but one such set is enough. With 3 and 5
            // owned, the set {3, 5} applies and {3, 7} doesn't; an empty set always applies.
            return std::ranges::all_of(potential.potentials(), isOwned);
          });
      if (applies) commands = entry.commands;  // the last one counts
    }
  }
  SetDynamicCommands(m_playerInputCacheMap.at(playerId), std::move(commands));
}

void GameInputManager::ResetDynamicBinding(int32_t playerId) { SetDynamicCommands(m_playerInputCacheMap.at(playerId), {}); }

void GameInputManager::SetDynamicCommands(PlayerInputCache& cache, List<InputCmd> commands) {
  // The same commands again must not release what is held.
  if (commands == cache.DynamicCmdReplace) return;
  const List<InputCmd> old = std::exchange(cache.DynamicCmdReplace, std::move(commands));
  const bool* isHeld = cache.ButtonStateMap.Find(PlexinConsts::Action::Dynamic);
  // For a held button the old commands are released below, but the new ones aren't pressed; they
  // wait for its next press.
  if (isHeld == nullptr || !*isHeld) return;
  // Their release would never come: the button belongs to others now.
  for (const InputCmd command : old) ResolveActorButton(cache.PlayerId, command, false, {}, true);
}

}  // namespace zarn
