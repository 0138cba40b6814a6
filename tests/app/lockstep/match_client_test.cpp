// The program of one player in a match; match.h starts it. Its settings begin with MATCH_:
//
//   SEAT SCENE STEPS FILES TOKEN    who it is, what is played for how long, and where its files go
//   TCP RDP KCP                     the relay's address; datagrams come first
//   PICTURES=15 LANGUAGE=chs        how many it draws a second; what it speaks
//   UNSEEN=1                        it has nothing that draws, no effects and no sound
//   CHANGE="100 hp"                 after this step it changes what only it has: hp, a buff, or the random numbers
//   FALL=100                        the second player's hero falls in this step, and a new wave comes 100 steps later
//   WEAR=100                        in this step all heroes lose some of what doesn't come back by itself, and gain
//                                   another life and some hits
//   ENDS=1                          its fight ends as it does in play; it writes down what the result tells
//   LAMP=100                        in this step a lamp of the fens lights up, and 20 steps later each player takes the
//                                   first oil that he is offered, and wants to drink from a spring that is far away
//   TRAVEL=100                      in this step the first player travels to a lamp that burns; foes are near the second
//   OFFER=100                       in this step the second player may choose an oil, and both break out in a cold sweat
//   KEEP=1                          at the end it writes down the run through the fens; it waits until all have their oils
//   ANEW=1                          its steps count from where the fight begins anew because states differed, which it
//                                   writes down
//   TRACE=100                       the step at which it writes down its latest calls; usually when states differ, or at
//                                   the end
//   EXPLORES=1                      it goes through the fens to win there, in place of pressing keys by the frame
//   LEAVE=100                       it leaves after this step, and says nothing
//   PAUSE=100                       it leaves by the pause after this step, and keeps its seat
//   BACK=1                          it has been there before; when it comes too late, it writes down what it is told
//   ASKED="mode.end(true)"          what happens in its fight once somebody has come back and asks how it stands
//   REPLAY=FILE                     it only looks at a match that is over
#include <chrono>
#include <fstream>

#include "LsApi.pb.h"
#include "app/audio/sonavox_audio_manager.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_player_statistics.h"
#include "app/battle/core/battle_state.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/online_mode.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/client/play.h"
#include "app/input/online_commands.h"
#include "app/lockstep/driver/actor_manager.h"
#include "app/lockstep/driver/lock_step_manager.h"
#include "app/lockstep/host/pvp_match.h"
#include "app/root/scene_manager.h"
#include "app/vfx/vfx_manager.h"
#include "engine/core/format.h"
#include "engine/core/text.h"
#include "framework/native/host_info.h"
#include "lock_step.pb.h"
#include "math/physics/b2_collider2d.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"
#include "math/trace/log_track_file.h"
#include "net/rest/rest_manager.h"

namespace zarn {
namespace {

namespace fight = ::orvane::orvservice::fight;
using Clock = std::chrono::steady_clock;

std::string Setting(const std::string& name, const std::string& usual = "") {
  const char* value = std::getenv(("MATCH_" + name).c_str());
  return value == nullptr ? usual : value;
}
uint32_t Number(const std::string& name, const std::string& usual = "0") {
  return static_cast<uint32_t>(std::stoul(Setting(name, usual)));
}

// Hits and damage of each player since the fight began, as the result tells them; how far they have come, and with which
// oils
constexpr const char* doneByAll = R"((({mode}) => {
  const done = mode.players.map(({hero}) => Object.values(mode.deedsOf(hero)).join(' ')).join(', ');
  const oils = mode.players.map(({hero}) => require('lib/oils').pack(hero).map(({Id, Quality}) => `${Id}:${Quality}`).join(' ')).join(', ');
  return `${done}\twave ${mode.wave}\toils ${oils}\tgifts ${(mode.gifts ?? []).map(({due, choice}) => [due, ...choice.map(({Id}) => Id)].join(' ')).join(', ')}`;
})(require('lib/fight')))";

// All that a step can change, of everybody: fields with a name, between tabs
std::string DescribeStep() {
  const LockStepManager& clock = *LockStepManager::Instance();
  std::string text = std::to_string(clock.m_logicFrame);
  for (const Ref<ActorBase>& actor : BattleBase::Cur->PlayerObjMgr->ActorList) {
    if (!actor || !actor->Attr) continue;
    const Fp2 place = actor->PositionFp();
    const auto add = [&, id = actor->UniqueId](std::string_view name, const auto&... values) {
      text += Format("\t{0}.{1}", id, name);
      ((text += Format(" {0}", values)), ...);
    };
    add("place", place.x.value, place.y.value);
    add("way", actor->DirFp().value);
    add("hp", actor->Attr->HP().value);
    add("spirit", actor->Attr->Shield().value, actor->Attr->San(), actor->Attr->GetMP(3).value, actor->Attr->RebornRemain());
    if (actor->ActionMgr) add("action", actor->ActionMgr->CurrentActionName(), actor->ActionMgr->Time.value);
    if (const auto player = actor->AsPlayer(); player && player->Statistics) {
      add("deeds", player->Statistics->HitTimes, player->Statistics->TotalDamage.value);
    }
    if (!actor->BuffMgr) continue;
    for (const Ref<Buff>& buff : actor->BuffMgr->m_BuffList) add("buff", buff->Idx(), buff->TimeRemain().value);
  }
  const auto& bodies = CorvexPhysics::Hybrid::B2Collider2D::AllB2Collider2DInWorld();
  text += Format("\tbodies {0}", bodies.size());
  for (const auto& [id, box] : bodies) {
    if (!box->GetEnabled()) text += Format("\toff {0} {1}", id, box->name());
  }
  text += "\tdone " + JsManager::Instance()->Env()->Eval<std::string>(doneByAll);
  const BattleBase& battle = *BattleBase::Cur;
  text +=
      Format("\tstage {0}{1}", battle.BattleContextBase->Stage, battle.BattleState == BattleState::End ? "\tcleared" : "");
  return text + Format("\tseconds {0}\trandom {1}", battle.AccumulatedFightTime(), clock.m_random.state);
}

// As a program would that has other content, other memory or another compiler
void ChangeWhatOnlyThisOneHas(const std::string& what) {
  PlayerObj& hero = *BattleBase::Cur->PlayerSelf;
  if (what == "hp") hero.Attr->SetHP(90);
  if (what == "buff") hero.BuffMgr->AddBuff("2102_cd", 99, 1, 1, {});
  if (what == "random") BattleUtils::RandomRangeInt(0, 10);
}

// All must do that. Whoever has fallen watches another one, until the wave brings it back.
void LetSecondHeroFall(uint32_t step) {
  if (const uint32_t falls = Number("FALL"); step == falls) {
    const Ptr<PlayerObj> hero = PVP::ActorManager::Instance()->m_actorList[1]->m_playerObj;
    hero->Attr->SetHP(0);
    hero->OnHPZero(false, true, {});
  } else if (falls != 0 && step == falls + 50) {
    std::ofstream(Setting("FILES") + ".watched") << OnlineMode::Current->MainPlayer()->UniqueId;
  } else if (falls != 0 && step == falls + 100) {
    JsManager::Instance()->Env()->Eval<void>("require('lib/fight').mode.beginWave(1, 1)");
  }
}

// Where nobody is, no foe is in the way.
constexpr const char* lightLamp = R"((({mode}) => {
  const {Normal} = CS.EExploreDungeonRoomDetailType;
  mode.lightIfFree([...mode.dark].findLast(room => mode.battle.WorldMgr.GetRoomModelById(room).RoomDetailType === Normal));
})(require('lib/fight')))";

void LightLamp(uint32_t step) {
  const uint32_t due = Number("LAMP");
  if (due == 0) return;
  if (step == due) JsManager::Instance()->Env()->Eval<void>(lightLamp);
  if (step != due + 20) return;
  for (const char* about : {"oil", "spring"})
    JsManager::Instance()->Env()->Eval<void>(Format("require('lib/fight').mode.say({{about: '{0}', choice: 0}})", about));
}

constexpr const char* travel = R"((({mode}) => {
  const [traveller, fighter] = mode.team;
  mode.hasCompany = some => some.includes(fighter);
  if (mode.hero === traveller) mode.say({about: 'lamp', choice: [...mode.lamps.keys()].find(room => !mode.dark.has(room))});
})(require('lib/fight')))";

constexpr const char* offerInTheDark = R"((({mode}) => {
  mode.battle.KillAllEnemyPlayers(true);
  mode.gifts[1].due = 1;
  mode.offerTo(1);
  for (const hero of mode.team) require('lib/buffs').addBuff(hero, 'nerves_4', 9);
})(require('lib/fight')))";

void WearOut() {
  for (const Ptr<ActorPVP>& actor : PVP::ActorManager::Instance()->m_actorList) {
    ActorAttrMgr& attributes = *actor->m_playerObj->Attr;
    attributes.SetSan(attributes.San() - 10);
    attributes.ChangeMPBy(5, 3);
    attributes.SetExtraRebornCount(1);
    attributes.ChangeHPBy(-5);
    actor->m_playerObj->Statistics->HitTimes += 3;
    actor->m_playerObj->Statistics->TotalDamage += 10;
  }
}

// What a player does, by the frame: it walks, jumps, hits, dashes and uses its skill.
void PlaySomething(uint32_t frame, uint32_t seat) {
  const auto queue = PVP::InputManager::Instance();
  const uint32_t turn = (frame + 17 * seat) % 90;
  const auto press = [&](InputCmd command, int32_t state) { queue->AddCmdToList(static_cast<int32_t>(command), {}, state); };
  if (turn == 0)
    queue->AddCmdToList(static_cast<int32_t>(InputCmd::Move), {(frame / 90 + seat) % 2 == 1 ? Fp::One : -Fp::One, 0}, 0);
  if (turn == 30) queue->AddCmdToList(static_cast<int32_t>(InputCmd::Move), {}, 0);
  if (turn % 20 == 10) press(InputCmd::Attack, 1);
  if (turn % 20 == 12) press(InputCmd::Attack, 0);
  if (turn == 70) press(InputCmd::Jump, 1);
  if (turn == 72) press(InputCmd::Jump, 0);
  if (turn == 44 || turn == 46) press(InputCmd::Dash, turn == 44);
  if (turn == 84 || turn == 86) press(InputCmd::Skill, turn == 84);
}

// Towards the next lamp, and through the windows on the way
constexpr const char* explore = R"((() => {
  const play = require('autoplay'), windows = CS.Moxa.UI.UIManager.Instance, top = windows.TopWindow.name;
  if (require('lib/fight').mode.dark.size === 0) return;
  if (windows.IsTopWindow('Fight', true)) return play.explore();
  if (!['Oils', 'Choice'].includes(top) || !play.listens(top)) return;
  const isOpen = row => windows.TopWindow.transform.Find(row).GetComponent(CS.Button).interactable;
  play.tap(top, ['Panel/First', 'Panel/Second', 'Panel/Third'].find(isOpen));
})())";

// One line for each call that was traced: its step, its id, and its numbers
void WriteTrace(const std::string& path) {
  std::ofstream file(path);
  for (const LogTrack::LogTrackFrame& frame : FSPDebuger::CreateTrackFile("test").frames) {
    size_t next = 0;
    for (const uint16_t item : frame.items) {
      file << frame.frameIndex << ": call " << item / 16;
      for (int count = item % 16; count > 0; --count) file << ' ' << frame.args[next++];
      file << '\n';
    }
  }
}

// A match that lasts: heroes heal, no door leads out, and a stage begins anew when it is over.
constexpr const char* endless = R"(
  const {mode} = require('lib/fight'), {second, tick} = mode;
  let isOver = false;
  mode.second = seconds => {
    for (const {m_playerObj: hero} of CS.PVP.ActorManager.Instance.m_actorList) if (!hero.Attr.IsHPZero && CS.BattleUtils.GetFloatForTS(hero.Attr.HPR) < 0.5) hero.Attr.SetHPToMax();
    second?.call(mode, seconds);
  };
  mode.openDoor = () => {};
  Object.defineProperty(mode, 'isDecided', {value: false, configurable: true});
  mode.end = () => { isOver = true; };
  mode.tick = milliseconds => {
    if (isOver) mode.restart();
    isOver = false;
    tick.call(mode, milliseconds);
  };
)";

// In the same step for all who have been there. Then fights do end. Who has a slow device asks once more, and is one of them
// by the time that this arrives.
constexpr const char* whenAsked = R"(
  let isAsked = false;
  mode.FightReconnectData = isAwaited => {
    const {FightReconnectData: answer} = Object.getPrototypeOf(mode);
    if (isAwaited === '1' && !isAsked) {
      isAsked = true;
      delete mode.end;
      delete mode.isDecided;
      $END;
    }
    answer.call(mode, isAwaited);
  };
)";

class MatchClient : public testing::Test {
 protected:
  MatchClient() { Workers::areUsed = true; }

  void EnterRoom() {
    const auto identity = MakeRef<Moxa::Network::Identity>();
    identity->AccountId = Setting("SEAT");
    Moxa::Network::Rest::RestManager::Instance()->GetService("world")->Identity = identity;
    PvpDefine::NetProtocol = !Setting("RDP").empty() ? "Rdp" : !Setting("KCP").empty() ? "Kcp" : "Tcp";
    constexpr int tracedSteps = 250;  // a busy machine notices late what differs
    PvpMatch::SetLogTrackInfo(tracedSteps, true, true, true, true);
    PvpMatch::SetRoomInfo("room", Setting("TOKEN"), Setting("TCP"), Setting("KCP"), Setting("RDP"),
                          !Setting("BACK").empty());
    Moxa::Scene::SceneManager::LoadScene(Setting("SCENE"));
  }

  // Puts itself around each step of the scene, once the battle is there.
  void Watch() {
    if (isWatching || !clock->m_logicFunction || !BattleBase::Cur) return;
    isWatching = true;
    if (!isEnding) play.Script(endless);
    if (const std::string end = Setting("ASKED"); !end.empty()) play.Script(Replace(whenAsked, "$END", end));
    clock->m_logicFunction = LockStepManager::LogicUpdate([this, scene = clock->m_logicFunctionRecord](Fp dt) {
      const uint32_t before = clock->m_logicFrame;
      if (isUnseen) HideActors(*BattleBase::Cur);
      scene(dt);
      if (clock->m_logicFrame == before) return;  // the fight is over
      if (clock->m_WaitFightReconnect) return;  // it doesn't know yet how the others stand
      states << DescribeStep() << std::endl;
      if (anewAt == 0 && noticedAt != 0 && clock->m_hashErrorState == 0) anewAt = clock->m_logicFrame;
      KeepTrace(clock->m_logicFrame == Number("TRACE"));
      LetSecondHeroFall(clock->m_logicFrame);
      if (clock->m_logicFrame == Number("WEAR")) WearOut();
      LightLamp(clock->m_logicFrame);
      if (clock->m_logicFrame == Number("TRAVEL")) JsManager::Instance()->Env()->Eval<void>(travel);
      if (clock->m_logicFrame == Number("OFFER")) JsManager::Instance()->Env()->Eval<void>(offerInTheDark);
      if (const std::string change = Setting("CHANGE"); change.starts_with(std::to_string(clock->m_logicFrame) + " ")) {
        ChangeWhatOnlyThisOneHas(change.substr(change.find(' ') + 1));
      }
    });
    clock->m_logicFunctionRecord = clock->m_logicFunction;  // it comes back after each change of the stage
    if (clock->m_lockStep) Record();
  }

  void KeepTrace(bool isWanted) {
    if (isWanted && !std::exchange(hasTrace, true)) WriteTrace(Setting("FILES") + ".trace");
  }

  // A frame acts before the next step; a replay numbers it like that step.
  void Record() {
    auto& notice = clock->m_lockStep->m_newHashErrCallback;
    notice = [this, tell = std::move(notice)](const fight::HashErrorNty& error) {
      KeepTrace(Setting("TRACE").empty());
      noticedAt = noticedAt == 0 ? error.frame_seq() : noticedAt;
      tell(error);
    };
    auto& callback = clock->m_lockStep->m_receiveDataCallback;
    callback = [this, receive = std::move(callback)](std::shared_ptr<::FightFrameDrive> drive) {
      fight::FrameInfo& frame = *replay.add_frame_list();
      frame.set_frame_seq(drive->cur_frame() + 1);
      for (const auto& entry : drive->player_frame_ins()) {
        if (entry.fight_uid() == 0) continue;
        fight::Input& input = *frame.add_inputs();
        const auto& members = PvpDefine::ls_info->playerList;
        const auto sender = std::ranges::find(members, entry.fight_uid(), [](const auto& one) { return one->playerUid; });
        input.set_fighter_idx(static_cast<uint32_t>(sender - members.begin()));
        input.set_input(entry.ins().SerializeAsString());
      }
      receive(std::move(drive));
    };
  }

  bool IsAtLastStep() const {
    const bool isWaiting = !Setting("ANEW").empty();
    if (isWaiting && anewAt == 0) return false;
    return clock->m_logicFrame >= Number("STEPS") + (isWaiting ? anewAt : 0);
  }

  // What each picture shows to whoever comes back, until it is known where the others are
  void NoteWhatIsSeen() {
    if (!clock->m_WaitFightReconnect) return;
    const bool isDark = Play::TopWindow() == "Gathering" || play.Script<bool>(
                                                                "Boolean(CS.Moxa.UI.UIManager.Instance.FindWindow('Fight')?."
                                                                "transform.Find('Night').gameObject.activeInHierarchy)");
    std::ofstream(Setting("FILES") + ".seen", std::ios::app) << (isDark ? "nothing" : "a place") << std::endl;
  }

  // How much quicker than play it has made up for what it had missed
  void NoteCatchUp() {
    if (!clock->m_reconnect || clock->m_logicFrame == 0) return;
    if (caughtUpFrom == Clock::time_point()) caughtUpFrom = Clock::now();
    const double seconds = std::chrono::duration<double>(Clock::now() - caughtUpFrom).count();
    if (seconds > 0) std::ofstream(Setting("FILES") + ".speed") << clock->m_logicFrame / clock->m_logicFps / seconds;
  }

  void Save() {
    KeepTrace(true);
    replay.mutable_field_info()->set_random_seed(PvpDefine::ls_info->randomSeed);
    replay.set_frame_end(static_cast<int32_t>(clock->m_logicFrame));
    std::ofstream(Setting("FILES") + ".frames", std::ios::binary) << replay.SerializeAsString();
    std::ofstream(Setting("FILES") + ".noticed") << noticedAt;
    std::ofstream(Setting("FILES") + ".anew") << anewAt;
    if (!Setting("KEEP").empty())
      std::ofstream(Setting("FILES") + ".run")
          << play.Script<std::string>("JSON.stringify(require('lib/fight').mode.describeRun())");
  }

  // What a slow device chooses comes late.
  bool HasWhatItKeeps() {
    return Setting("KEEP").empty() || play.Script<bool>("require('lib/fight').mode.gifts.every(({due}) => due === 0)");
  }

  // The way for another match is open then.
  void NoteWhatIsTold() {
    play.Until([] { return Play::TopWindow() == "Together"; });
    std::ofstream(Setting("FILES") + ".told")
        << play.Script<std::string>("CS.GameObject.Find('Refusal').GetComponent(CS.Label).text");
  }

  Play play;
  Ptr<LockStepManager> clock;
  std::ofstream states{Setting("FILES") + ".states"};
  fight::ReplayFile replay;
  Clock::time_point caughtUpFrom;
  uint32_t noticedAt = 0;  // the step after which the states differed
  uint32_t anewAt = 0;  // the first step after all have begun anew for it
  const bool isUnseen = !Setting("UNSEEN").empty(), isEnding = !Setting("ENDS").empty(),
             isExploring = !Setting("EXPLORES").empty();
  bool isWatching = false, hasTrace = false;
};

TEST_F(MatchClient, DISABLED_Plays) {
  const std::string file = Setting("REPLAY");
  if (!file.empty())
    Moxa::Native::HostInfo::arguments = {"replay_file=" + file, "replay_speed=40", "mode=" + Setting("SCENE")};
  play.Tap("Login", "Start");
  if (file.empty()) play.Until([] { return Play::TopWindow() == "Lobby"; });
  if (!Setting("LANGUAGE").empty()) {
    play.Script("CS.SettingsManager.Instance.MiscSettings.Language = '" + Setting("LANGUAGE") +
                "'; CS.Moxa.Locale.LocaleInitializer.Instance.Init()");
  }
  if (isUnseen) {
    if (const auto effects = Moxa::VFX::VFXManager::Instance()) effects->Uninit();
    if (const auto sounds = Moxa::Sonavox::SonavoxAudioManager::Instance()) sounds->Uninit();
  }
  if (file.empty()) EnterRoom();
  play.Reach(Setting("SCENE"));
  clock = LockStepManager::Instance();
  const uint32_t seat = Number("SEAT");
  const double picture = 1.0 / Number("PICTURES", "60");
  uint32_t seen = 0, reached = 0;
  constexpr uint32_t mostMore = 5000;  // steps, for what is awaited at the end
  constexpr auto patience = std::chrono::seconds(100);  // a busy machine may need minutes, as long as it gets on
  auto end = Clock::now() + patience;
  while ((!IsAtLastStep() || !HasWhatItKeeps()) && !clock->m_calledReplayEnd && Clock::now() < end &&
         clock->m_logicFrame < Number("STEPS") + mostMore) {
    Watch();
    const auto next = Clock::now() + std::chrono::duration<double>(picture);
    MainLoop::Step(picture);
    NoteWhatIsSeen();
    NoteCatchUp();
    const uint32_t quits = Number("LEAVE"), pauses = Number("PAUSE");
    if (const uint32_t leaves = std::max(quits, pauses); leaves != 0 && clock->m_logicFrame >= leaves) {
      play.Script(quits != 0 ? "require('lib/fight').mode.rules.QuitFight(2)" : "require('lib/fight').mode.leave()");
      std::this_thread::sleep_for(std::chrono::milliseconds(500));  // what is being sent would end with the program
      break;
    }
    if (clock->m_isGameOver) break;  // nobody listens to its player any more
    const bool isPlaying = !clock->m_isReplay && !clock->m_reconnect && clock->m_logicFrame != 0;
    if (isPlaying && isExploring) play.Script(explore);
    for (; isPlaying && !isExploring && seen != 0 && seen < clock->m_logicFrame; ++seen) PlaySomething(seen, seat);
    seen = clock->m_logicFrame;
    if (std::exchange(reached, seen) != seen) end = Clock::now() + patience;
    if (!clock->m_isReplay && !clock->m_reconnect) std::this_thread::sleep_until(next);
  }
  Save();
  if (noticedAt != 0) play.TakeErrors();  // the one that tells it
  EXPECT_TRUE(clock->m_isGameOver || clock->m_calledReplayEnd || IsAtLastStep()) << play.log;
  if (!Setting("BACK").empty() && clock->m_isGameOver) NoteWhatIsTold();
  if (isEnding)
    std::ofstream(Setting("FILES") + ".told") << play.Script<std::string>("String(require('lib/fight').mode.record)");
  if (isWatching) return;
  ADD_FAILURE() << "the fight never began: " << play.log;
}

}  // namespace
}  // namespace zarn
