#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <string>

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_context.h"
#include "app/battle/core/battle_js_object.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/fill_hooks.h"
#include "engine/bench.h"
#include "engine/core/format.h"
#include "engine/physics2d/physics2d.h"
#include "framework/asset/asset_manager.h"
#include "framework/native/host_files.h"
#include "math/physics/physics_utility.h"
#include "math/support/pvp_define.h"

namespace zarn {

// A battle on the packed sample, without picture, sound and scripts. What happens to those it watches, and what its
// script would be told, becomes a text of lines.
//
//   BattleBench battle;
//   const Ptr<PlayerObj> hero = battle.Hero(0), monster = battle.Monster(1.2);
//   battle.Until([&] { return monster->Attr->IsHPZero(); }, [&] { battle.Attack(hero); });
//   EXPECT_EQ(battle.TakeLog(), "hero: attack1\nmonster: -20\n…");
//
// Test programs that use it need PLAYS_CONTENT.
class BattleBench {
 public:
  // The process number keeps test programs that run side by side out of each other's folders.
  explicit BattleBench(int32_t seed = 1)
      : folder(std::filesystem::temp_directory_path() / ("battle_" + std::to_string(getpid()))) {
    using Moxa::Native::HostFolders;
    // The folders must be set before the asset manager starts, which reads the package and may
    // write to the others.
    HostFolders::package = CONTENT;
    HostFolders::writable = folder / "data";
    HostFolders::temporaryCache = folder / "cache";
    FillHooks();
    Physics2D::SetLayersMeet(14, 15);
    assets = GameObject::Create("Assets")->AddComponent<Moxa::Asset::AssetManager>();
    // The start is asynchronous and goes on only while the main loop steps.
    const Task<> start = assets->InitAsync();
    while (!start.IsCompleted()) MainLoop::Step(frameTime);
    start.Result();

    // The module is global and its lambda captures nothing, so it finds the bench through
    // `running`. Both must be set before Init and EnterStage, or the script's first lines would be
    // missing from the log. For the same reason only one bench can be in use at a time.
    BattleJsObject::SetNativeModule(scriptPath, [](BattleJsObject& script) { running->Bind(script); });
    running = this;
    PhysicsUtility::InitPhysics(0);
    // The random numbers are shared by the whole program. Seeding them here lets battles with the
    // same seed run alike, whatever ran before.
    BattleUtils::InitBattleRandom(seed);
    battle->Init(MakeRef<BattleContextBase>());
    battle->EnterStage(battle->BattleContextBase, [this] { Log("stage finished"); });
  }
  // Takes things down in the reverse order: the battle leaves while physics, script and assets are
  // still there, and its folder goes last.
  ~BattleBench() {
    battle->Exit();
    battle = nullptr;
    PhysicsUtility::UninitPhysics();
    BattleJsObject::SetNativeModule(scriptPath, nullptr);
    if (assets) assets->Uninit();
    std::filesystem::remove_all(folder);
  }

  Ptr<PlayerObj> Hero(Fp x, Fp y = Fp::Point05) {
    return Watch(battle->CreatePlayerSelf(103501, x, y, "stand", "", nullptr, true, ""), "hero");
  }
  Ptr<PlayerObj> Monster(Fp x, Fp y = Fp::Point05, const std::string& name = "monster") {
    return Watch(battle->CreateNpc(900001, "Monster", x, y), name);
  }
  // Its actions go into the log, and each change of its hit points.
  Ptr<PlayerObj> Watch(Ptr<PlayerObj> player, const std::string& name) {
    if (!player) ADD_FAILURE() << "there is no " << name;
    else watched.push_back({player, name, player->ActionMgr->CurrentActionName(), player->Attr->HP()});
    return player;
  }

  // The log is written after both updates, so it shows each frame as it ended.
  void Frame(int count = 1) {
    for (; count > 0; --count) {
      MainLoop::Step(frameTime);
      battle->Update(PvpDefine::GetDeltaTime(frameTime));
      battle->LateUpdate(frameTime);
      for (Watched& one : watched) LogChanges(one);
      ++frame;
    }
  }
  // Frames until the condition holds; before each, `act` may do something. The result is how many there were.
  template <class Condition, class Act = void (*)()> int Until(
      Condition&& condition, Act&& act = [] {}) {
    // A minute of battle at 60 frames a second.
    constexpr int minute = 3600;
    const int begin = frame;
    // The condition is asked first: if it holds already, `act` isn't called and the result is 0.
    // Reaching the limit fails the test and shows the log, even if the condition comes true in
    // that very frame.
    while (!condition() && frame - begin < minute) {
      act();
      Frame();
    }
    EXPECT_LT(frame - begin, minute) << "nothing came of it:\n" << log;
    return frame - begin;
  }
  // Attacks only from standing, so it can be called before every frame without breaking off an
  // attack that is under way.
  static void Attack(const Ptr<PlayerObj>& player, const std::string& action = "attack1") {
    if (player->ActionMgr->CurrentActionName() == "stand") player->ActionMgr->ChangeAction(action);
  }

  void Log(const std::string& line) { (log += line) += "\n"; }
  // Empties the log, so the next call returns only what came after this one.
  std::string TakeLog() { return std::exchange(log, {}); }
  std::string TakeErrors() { return world.TakeErrors(); }

  int frame = 0;

 private:
  struct Watched {
    Ptr<PlayerObj> player;
    std::string name, action;
    Fp hp;
  };

  static constexpr float frameTime = 1 / 60.0f;
  static constexpr const char* scriptPath = "GamePlay/Battle/BattleJs";
  static inline BattleBench* running = nullptr;

  // The handlers keep a pointer to this bench, which therefore has to outlive the script.
  void Bind(BattleJsObject& script) {
    script.JsBattleInit = [this] { Log("script: init"); };
    script.JsBattleExit = [] {};
    script.JsBattleExitStage = [this](const std::string& stage) { Log("script: leave for " + stage); };
    script.JsBattleEnterStage = [this](const std::string& stage) { Log("script: enter " + stage); };
    script.JsBattlePlayerSpawn = [this](Ptr<PlayerObj> player) { Log("script: spawn " + std::to_string(player->BaseID())); };
    script.JsBattleWin = [this] { Log("script: win"); };
    script.JsBattleJumpTo = [this] { Log("script: jump"); };
    script.JsPlayerDie = [this](Ptr<PlayerObj> dead, Ptr<PlayerObj>) {
      Log("script: dead " + std::to_string(dead->BaseID()));
      if (onDeath) onDeath();
    };
  }
  void LogChanges(Watched& one) {
    // Someone who has left the battle stays in the list but is passed over.
    if (!one.player || !one.player->ActionMgr) return;
    const Fp hp = one.player->Attr->HP();
    // The difference is new minus old: from 100 to 80 it says "-20 HP". In the same frame this
    // line comes before that of an action.
    if (hp != one.hp) Log(Format("{0}: {1} HP", one.name, hp - one.hp));
    const std::string action = one.player->ActionMgr->CurrentActionName();
    // Names are compared once a frame, so an action that follows itself without another in between
    // leaves no line.
    if (action != one.action) Log(one.name + ": " + action);
    one.hp = hp;
    one.action = action;
  }

  const std::filesystem::path folder;
  // Comes before everything that lives in the engine, so it is made first and destroyed last.
  Bench world;
  Ptr<Moxa::Asset::AssetManager> assets;
  std::vector<Watched> watched;
  std::string log;

 public:
  Ref<BattleBase> battle = MakeRef<BattleBase>();
  std::function<void()> onDeath;  // of anybody
};

}  // namespace zarn
