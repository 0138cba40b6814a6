/*
 * Runs an arena match as a scene. Enter adds the PvpGameLogic component, completes a copy of the
 * battle context, creates the battle from it and only then begins the fight, whose callback
 * delivers the list of players. Logic() dereferences the PvpGameLogic singleton unchecked, so it
 * may be called only between Enter and Exit. Steps and pictures go through FightScene; around them
 * this class measures the time a step takes and refreshes every so many frames which actors are
 * active and visible.
 */
#include "app/lockstep/arena/scene_pvp.h"

#include <chrono>

#include "LsApi.pb.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/world/world_room_model_logic.h"
#include "app/lockstep/arena/pvp_game_logic.h"
#include "app/lockstep/driver/lockstep_log.h"
#include "app/lockstep/host/pvp_match.h"
#include "config/messages.h"
#include "engine/input/package.h"
#include "orvane/zarn/client/client.pb.h"

namespace zarn {

using Milliseconds = std::chrono::milliseconds;

Task<> ScenePvp::Enter() {
  constexpr int32_t monsterLevel = 6003;
  // Keeps the scene alive while the coroutine is suspended; a bare this could be gone by the time
  // it goes on.
  const Ref<ScenePvp> self(this);
  co_await SceneController::Enter();
  self->gameObject().AddComponent<PvpGameLogic>()->Init();
  BattleContextBase& context = *self->battleContext;
  context.BattleJsClass = "GamePlay/Battle/BattleRandomStagePvp";
  context.Stage = "Test/A_TestPVP";
  context.DefaultMonsterLevel = context.DefaultMonsterBossLevel = monsterLevel;
  // The world's settings go into a copy, so battleContext itself stays without them.
  const Ref<BattleContextBase> own = context.Clone();
  own->IsWorld = true;
  own->WorldName = "WorldPVP";
  self->CreateBattleBase(own);
  // So far back that the first frame, whatever its number, refreshes the visibility at once.
  self->m_lastRefreshVisibilityFrame = -9999;
  self->Begin(self->gameObject(),
              [scene = Ptr<ScenePvp>(self)](std::shared_ptr<const FieldInfo> room) { scene->InitPlayerList(room); });
}

Task<> ScenePvp::Exit() {
  const Ref<ScenePvp> self(this);
  co_await FightScene::Exit();
  // The component may already have gone along with the fight, hence the check.
  if (const auto logic = PvpGameLogic::Instance()) logic->Uninit();
}

FightMode& ScenePvp::Logic() const { return *PvpGameLogic::Instance(); }

void ScenePvp::InitPlayerList(std::shared_ptr<const FieldInfo> roomData) {
  ReadPlayerList(roomData.get());
  CreatePlayerList();
}

void ScenePvp::ReadFighter(const std::string&, const std::string& userData, PvpNetPlayerInfo& member) const {
  const auto data = ProtoExtension::FromData<::orvane::zarn::client::BossRushFightPlayerData>(userData);
  member.heroId = static_cast<int32_t>(data->actorid());
  member.skinId = static_cast<int32_t>(data->skinid());
  member.playerName = data->name();
}

void ScenePvp::Tick(float delta) {
  // Until the room runs, neither the battle's pictures nor the debug key do anything.
  if (m_roomState != PvpRoomState::Run) return;
  FightScene::Tick(delta);
  DebugTest();
}

void ScenePvp::LogicFrameUpdate(Fp dt) {
  const Ptr<LockStepManager> clock = LockStepManager::Instance();
  if (clock->m_isGameOver) return;
  const auto start = std::chrono::steady_clock::now();
  FightScene::LogicFrameUpdate(dt);
  // The interval between steps is taken from the wall clock in milliseconds, the cost of the step
  // from the steady clock, which can't jump while the step runs.
  const int64_t now = std::chrono::duration_cast<Milliseconds>(std::chrono::system_clock::now().time_since_epoch()).count();
  intervalTime = now - std::exchange(lastLogicTime, now);
  costTime = std::chrono::duration<float>(std::chrono::steady_clock::now() - start).count();
  // Nobody is there to leave the fight in an automatic test, so it ends once all players are dead.
  if (PvpMatch::AutoTestLockstep() && clock->AllPlayerDie()) Logic().QuitFight(0);
}

void ScenePvp::UpdateMode(uint32_t frame, Fp dt) {
  // Signed, because the last refresh may be negative: compared with an unsigned frame, -9999 + 20
  // would turn into a huge number and the refresh would never come due. After frame 0 the next
  // ones follow at 20 and 40.
  const auto now = static_cast<int32_t>(frame);
  if (now >= m_lastRefreshVisibilityFrame + m_RefreshVisibilityFrameInterval) {
    m_lastRefreshVisibilityFrame = now;
    PvpGameLogic::Instance()->UpdateActorLogicalActivityAndVisibility();
  }
  FightScene::UpdateMode(frame, dt);
}

void ScenePvp::DebugTest() {
  constexpr int32_t lastRoom = 25;
  if (!battle || !IsDebugKeyDown(static_cast<int32_t>(Plexin::KeyCode::Z))) return;
  // Goes from 0 to 1, on to 25 and then back to 1, so index 0 is never visited. It advances even
  // if no such room is found, and the next press tries the one after it.
  debugJumpRoomIndex = debugJumpRoomIndex >= lastRoom ? 1 : debugJumpRoomIndex + 1;
  const Ptr<WorldRoomModelLogic> room = battle->WorldMgr->GetRoomModelByIndex(debugJumpRoomIndex);
  if (!room || !battle->PlayerSelf) return;
  WarnLockstep("RoomIndex = {0} RoomId = {1}", room->RoomIndex(), room->name());
  battle->PlayerSelf->SetPositionFp(room->GlobalRectFp().center());
  if (const Ptr<CameraDirector> camera = battle->CameraDirector()) camera->TeleportToTarget();
}

}  // namespace zarn
