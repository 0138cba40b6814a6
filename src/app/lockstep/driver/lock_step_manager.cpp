// The clock itself: when a step of the logic is due, and which frame comes before it.
#include "app/lockstep/driver/lock_step_manager.h"

#include <chrono>

#include "LsApi.pb.h"
#include "app/audio/sonavox_audio_manager.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/world/world_mgr.h"
#include "app/lockstep/driver/actor_manager.h"
#include "app/lockstep/driver/fight_mode.h"
#include "app/lockstep/driver/lockstep_log.h"
#include "engine/core/frame_rate.h"
#include "engine/core/frame_time.h"
#include "lock_step.pb.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"
#include "pvp_api.pb.h"

namespace zarn {

namespace fight = ::orvane::orvservice::fight;
using Moxa::Sonavox::SonavoxAudioManager;

namespace {

constexpr uint32_t stepsToCatchUp = 40;   // for one picture
constexpr double longestCatchUp = 0.1;    // of real time, before the next picture
// Seconds without any progress, after which CatchUp gives up.
constexpr double patienceWithCatchUp = 30;

// A frame time of 10 s or more is no frame; a cast would be undefined.
Fp InTenThousandths(float seconds) { return PvpDefine::GetDeltaTime(seconds); }

}  // namespace

LockStepManager::LockStepManager()
    : m_replay(std::make_shared<fight::ReplayFile>()),
      m_sendFrame(std::make_unique<::FightPlayerFrameInstructions>()),
      m_checkPb(std::make_unique<::orvane::zarnpvp::gs::HashCheckInfo>()) {
  Current = Ptr<LockstepState>(this, this);
}
LockStepManager::~LockStepManager() = default;

void LockStepManager::InitSingleton() { InitFps(); }

void LockStepManager::InitFps() {
  m_driveToLogicFactor = 1;
  m_driveFps = m_logicFps = 30;
  m_frameLen = Fp::One / 30;
  WarnLockstep("{0}", static_cast<float>(m_frameLen));
}

// Takes the length of a relay frame in milliseconds. 33 gives 1000 / 33 = 30 frames a second, and
// with a factor of 1 a step of 1/30 s; 66 gives 15. Zero would divide by zero here, and more than
// 1000 would give 0 frames and a division by zero below, so both are refused and the old rate
// stays.
void LockStepManager::SetFps(uint32_t ms) {
  if (ms < 1 || ms > 1000) return ErrorLockstep("err fps ms:{0}", ms);
  m_driveFps = 1000 / ms;
  m_logicFps = m_driveToLogicFactor * m_driveFps;
  m_frameLen = Fp::One / static_cast<int32_t>(m_logicFps);
  WarnLockstep("SetFps = {0}", static_cast<float>(m_frameLen));
}

void LockStepManager::Reset() {
  InitFps();
  // The member is emptied before the connection is closed, so whatever runs during Exit no longer
  // finds it, and it can't be closed twice.
  if (const Ref<LockStepProc> open = std::exchange(m_lockStep, nullptr)) open->Exit();
  m_frameDic.clear();
  noticed.clear();
  m_running = m_sendLogMsg = m_isGameOver = m_isUploadLog = m_fightReconnectData = m_WaitFightReconnect = false;
  m_hashErrorState = 0;
  m_calledReplayEnd = m_shouldUpdateLastInputTime = m_reconnect = m_reconnectFailed = m_gameBegin = m_sendSceneLoadEnd =
      false;
  m_maxFrameNum = m_logicFrame = m_driveFrame = loadEndFrame = m_tickCount = replayedUpTo = reenteredAt = askedAt = 0;
  m_lastInputTimeMs = m_lastInputSendDelay = m_netDelay = m_reconnectPlayerId = 0;
  m_lastLogicTime = m_lastReceiveTime = m_accumilatedTime = m_nextGameTime = 0;
  m_runTimeCacheCount = m_loadStageIndex = 0;
  m_renderFunction = renderRecord = nullptr;
  m_logicFunction = m_logicFunctionRecord = nullptr;
  m_hashList.clear();
  m_replay_player_list.clear();
  m_LocalLogicUpdate = m_receiveMsg = true;
  m_logTrackCount = 200;
  m_endFlag = EndFlag::None;
  m_fInterpolation = 1;
  // A new object instead of clearing the old one: whoever still shares the former recording keeps
  // it whole.
  m_replay = std::make_shared<fight::ReplayFile>();
  m_checkPb->Clear();
}

// Ends the driving but, unlike Reset, leaves the frames and counters as they are; a new fight
// needs Reset.
void LockStepManager::Exit() {
  m_running = false;
  m_testIndex = 0;
  WarnLockstep("LockStepManager Exit");
  // CatchUp turns the sound back on only when it has succeeded, so leaving in the middle of it
  // must do so too.
  if (const auto audio = SonavoxAudioManager::Instance()) audio->ScriptMute = false;
  FSPDebuger::EndTrack();
  m_renderFunction = renderRecord = nullptr;
  m_logicFunction = m_logicFunctionRecord = nullptr;
  if (const Ref<LockStepProc> open = std::exchange(m_lockStep, nullptr)) open->Exit();
}

// Steps that the received frames allow but that haven't run: with frame 100 received, a factor of
// 1 and 97 steps done, 3. Before the first frame it is 0, as the unsigned difference could wrap
// around.
uint32_t LockStepManager::PendingLogicFrameCount() const {
  return m_maxFrameNum == 0 ? 0 : m_maxFrameNum * m_driveToLogicFactor - m_logicFrame;
}

// Also true without an ActorManager or with an empty list, so it says nothing about a fight whose
// heroes aren't there yet.
bool LockStepManager::AllPlayerDie() const {
  const auto actors = PVP::ActorManager::Instance();
  return !actors ||
         std::ranges::all_of(actors->m_actorList, [](const Ptr<ActorPVP>& one) { return !one || one->GetHp() <= Fp::Zero; });
}

void LockStepManager::Tick(float deltaTime) {
  const Ref<LockStepManager> self(this);  // a script may leave the scene in any of these
  if (m_lockStep) FrameRate::GoOnUnseen();  // the others do
  if (!IsAvailable()) return NetUpdate();
  // The queue goes first and the picture last: commands are handled before this round's steps, and
  // the picture shows what those steps have done.
  if (const auto queue = PVP::InputManager::Instance()) queue->Tick(deltaTime);
  if (m_lockStep) NetUpdate();
  else LocalUpdate(deltaTime);
  if (const RenderUpdate render = m_renderFunction) render(deltaTime);
}

// The function may set another one while it runs.
void LockStepManager::Step(Fp length) {
  if (const LogicUpdate step = m_logicFunction) step(length);
}

// ---- Alone, or along a replay

void LockStepManager::LocalUpdate(float deltaTime) {
  // Nothing advances, not even the accumulated time, until each running mode has finished
  // preloading.
  for (const Ptr<FightMode>& mode : FightMode::Running()) {
    if (!mode->m_preloadFinished) return;
  }
  // Leaves the loading scene at the third update after preloading. The counter then runs past 3,
  // so this happens once.
  if (m_changeEnter && ++loadEndFrame == 3 && !m_isReplay) ExitChangeScene();
  int32_t passes = 1;
  if (m_isReplay) {
    const auto end = static_cast<uint32_t>(std::max(0, m_replay->frame_end()));
    if (m_logicFrame >= end && !m_calledReplayEnd) ReplayEnd();
    // A faster replay takes several passes for one picture, but not beyond its end: with an end of
    // 1000, replayedUpTo at 998 and a speed of 4 there are 2. Past the end the inner minimum keeps
    // the unsigned difference at 0.
    passes = std::min(PvpDefine::ReplaySpeed, static_cast<int32_t>(end - std::min(end, replayedUpTo)));
  }
  for (int32_t i = 0; i < passes; ++i) Advance(deltaTime);
}

// Real time is cut into steps of equal length. With steps of 1/30 s a first picture of 0.05 s runs
// two of them, at 0 and 0.033; the third is due only after 0.067. Without m_LocalLogicUpdate there
// is one step, as long as the picture.
void LockStepManager::Advance(float deltaTime) {
  if (!m_LocalLogicUpdate) return Step(InTenThousandths(deltaTime));
  m_accumilatedTime += deltaTime;
  while (m_accumilatedTime > m_nextGameTime) {
    m_nextGameTime += static_cast<double>(static_cast<float>(m_frameLen));
    Step(m_frameLen);
  }
  m_fInterpolation = 1;
}

// ---- With a relay

void LockStepManager::NetUpdate() {
  constexpr int32_t mostFrames = 500;
  // Holds the connection while it updates, since what it delivers may end the fight and empty
  // m_lockStep.
  const Ref<LockStepProc> connection = m_lockStep;
  if (m_receiveMsg) connection->Update(mostFrames);
  if (m_lockStep.Get() != connection.Get()) return;  // something that it told has ended the fight
  UpdateLoading();
  if (m_maxFrameNum == 0) return;
  const uint32_t pending = m_maxFrameNum * m_driveToLogicFactor - m_logicFrame;
  if (pending == 0) return;
  // Steps run in whole groups, one group for each relay frame; in the middle of a group nothing
  // new is started.
  if (pending % m_driveToLogicFactor != 0) return WarnLockstep("{0}", pending);
  m_runTimeCacheCount = CountHeldBack();
  // Signed and wide, because more may be held back than is pending: 5 pending with 2 held back
  // leaves 3, but 1 with 2 gives -1 and waits.
  const int64_t ready = int64_t{pending} - m_runTimeCacheCount;
  if (ready < 1 || pending > static_cast<uint32_t>(std::numeric_limits<int32_t>::max())) return;

  const uint32_t left = static_cast<uint32_t>(ready) / m_driveToLogicFactor;
  uint32_t budget = m_maxTickCount;
  m_tickCount = 0;
  if (m_reconnect && connection->m_reconnectType == 0 && !CatchUp(left, budget)) return;
  m_tickCount = m_driveToLogicFactor * std::min(left, budget);
  const double now = FrameTime::RealTime();
  // At most one round for each step length. The tenth of slack lets a picture that comes slightly
  // early, after 30 ms instead of 33, still run its step.
  if (now - m_lastLogicTime < 0.9 * static_cast<double>(static_cast<float>(m_frameLen))) return;
  m_lastLogicTime = now;
  NetUpdateImpl();
}

// So many of the latest frames wait, the more the slower the connection is: late ones then don't stop the battle.
int32_t LockStepManager::CountHeldBack() const {
  // A configured size goes before the measured ping, but only if the connection reports a delay.
  if (FrameExecCacheSize >= 1 && m_lockStep->NetDelay()) return FrameExecCacheSize;
  const int32_t ping = m_lockStep->GetPing();
  // A ping up to 79 holds back nothing, 80 holds back 1 frame, 120 holds back 2, and from 160 on
  // it is 3.
  return ping < 41 ? 0 : std::min((ping - 40) / 40, 3);
}

// False when it has given up: frames come faster than this device can run them. What was missed in a long fight comes in
// pieces, and the end of one is not that of all.
bool LockStepManager::CatchUp(uint32_t ready, uint32_t& budget) {
  const uint32_t left = ready + m_lockStep->GetLsData().CountMissed();
  if (left > budget) {
    const double now = FrameTime::RealTime();
    // Each new low restarts the clock, so a long catch-up may take as long as it likes while the
    // rest shrinks; only 30 s without a new low make it fail.
    if (leastLeftAt == 0 || left < leastLeft) {
      leastLeft = left;
      leastLeftAt = now;
    }
    if (now - leastLeftAt > patienceWithCatchUp) {
      OnReconnectFailed();
      return false;
    }
    // Less than the usual budget may run at once here, so that pictures still appear between the
    // rounds.
    budget = stepsToCatchUp;
    m_lastLogicTime = -1;  // now
    return true;
  }
  // What is left fits into the usual budget, so the reconnect is over. Scripts are told, and
  // visibility and rooms are brought up to date before the sound returns.
  ReconnectSucceed();
  TellScripts("LoadingEnd");
  for (const Ptr<FightMode>& mode : FightMode::Running()) mode->UpdateActorVisibility();
  if (BattleBase::Cur && BattleBase::Cur->WorldMgr) BattleBase::Cur->WorldMgr->ForceRefreshRoomStatus();
  if (const auto audio = SonavoxAudioManager::Instance()) audio->ScriptMute = false;
  return true;
}

void LockStepManager::NetUpdateImpl() {
  m_fInterpolation = 1;
  const double start = FrameTime::RealTime();
  while (ApplyNextDrive() && m_tickCount > 0) {
    --m_tickCount;
    Step(m_frameLen);
    if (m_reconnect && FrameTime::RealTime() - start > longestCatchUp) m_tickCount = 0;  // the player wants to see something
  }
}

// What the coming step needs. False when it hasn't come yet.
bool LockStepManager::ApplyNextDrive() {
  // Relay frame n is due before step n * factor: with a factor of 2, frame 5 is applied once
  // m_logicFrame reaches 10, and steps 10 and 11 both run on it.
  while (m_logicFrame >= m_driveFrame * m_driveToLogicFactor) {
    const auto found = m_frameDic.find(m_driveFrame);
    if (found == m_frameDic.end()) {
      WarnLockstep("run here?{0}", m_driveFrame);
      // Frames are used strictly in order. A gap stops the logic even if later frames are there,
      // because skipping one would part this client from the others.
      return false;
    }
    // This copy keeps the frame alive after its entry is erased, and erasing first means that
    // processing may change m_frameDic freely.
    const std::shared_ptr<::FightFrameDrive> drive = found->second;
    m_frameDic.erase(found);
    ProcessFrameDrive(*drive);
    BelieveNotices();
    AskAgain();
    // The connection is checked again, as the frame just processed may have ended the fight.
    if (m_driveFrame % 1000 == 0 && m_lockStep) {
      InfoLockstep("cost frame={0}, m_maxFrameNum={1}, nowSvr={2}, nowExec={3}", m_driveFrame, m_maxFrameNum,
                   m_lockStep->GetLsData().NowServerFrameSeq(), m_lockStep->GetLsData().NowExecFrame());
    }
    ++m_driveFrame;
  }
  return true;
}

void LockStepManager::ReceiveDataCallback(std::shared_ptr<::FightFrameDrive> drive) {
  m_lastReceiveTime = FrameTime::RealTime();
  const uint32_t frame = drive->cur_frame();
  // Without this, a used frame that arrives again would lie in m_frameDic for the rest of the
  // fight, since the entries are taken out by rising number.
  if (frame < m_driveFrame) return;  // asked for twice, and used already
  // Frames may come in any order and wait here under their number; of two copies the first is
  // kept.
  m_frameDic.try_emplace(frame, std::move(drive));
  // Never goes back when an older, missed frame comes in late.
  m_maxFrameNum = std::max(m_maxFrameNum, frame);
}

}  // namespace zarn
