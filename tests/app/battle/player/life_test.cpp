/*
 * Checks what happens to fighters over a whole life: losses, landings, death, revival, and the
 * reuse of a body by the next fighter. Further tests cover grabs, returned MP, combos and what
 * online arenas do with picks, drops and blessings. Most share a running battle with one hero and
 * one monster, set fields directly to reach a state, and then call the one method in question.
 * Several install global hooks or modes that point at locals, which makes the order of set-up and
 * cleanup matter.
 */
#include "app/battle/action/items/grab_items.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_settings.h"
#include "app/battle/actor/attr_util.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/bench.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/core/online_mode.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/drop_box_info.h"
#include "app/battle/player/player_ai.h"
#include "app/battle/player/player_combo.h"
#include "app/battle/player/player_grab.h"
#include "app/battle/player/player_input.h"
#include "app/battle/player/player_mp_revert.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/input/online_commands.h"
#include "common_struct.pb.h"
#include "framework/data/data_binding.h"
#include "host/script/js_manager.h"
#include "math/online_battle.h"

namespace zarn {
namespace {

class PlayerLife : public testing::Test {
 protected:
  // Hero and monster are members, so both exist before the battle starts here. The frames let the
  // start settle, and taking the log away leaves it empty for the test.
  PlayerLife() {
    bench.battle->BattleStart();
    bench.Frame(5);
    bench.TakeLog();
  }
  BattleBench bench;
  Ptr<PlayerObj> hero = bench.Hero(0), monster = bench.Monster(5);
};

TEST_F(PlayerLife, ShieldsTakeLossesFirst) {
  struct Case {
    // The result is what DealDamage reports, and hpLoss what is really missing from the hit
    // points. They differ as soon as a shield takes a part.
    int shield, clamp, damage, result, hpLoss;
  };
  // A shield of 10 takes 10 of 30 and leaves 20 for the hit points, yet all 30 are reported. With
  // a clamp of 5 the blow shrinks to 5, and the shield takes it whole. Without a shield the same
  // clamp does nothing, and a clamp of 0 means none.
  for (const Case& one : {Case{10, 0, 30, -30, 20}, {10, 5, 30, -5, 0}, {0, 5, 30, -30, 30}, {40, 0, 30, -30, 0}}) {
    hero->Attr->SetHPToMax();
    hero->Attr->m_Shield = one.shield;
    hero->BuffMgr->BuffAttr.BehitDamageClampMax = one.clamp;
    const Fp before = hero->Attr->HP();
    ActorHpLoss loss;
    loss.HPDelta = -one.damage;
    EXPECT_EQ(hero->DealDamage(loss), one.result) << one.shield << " " << one.clamp;
    EXPECT_EQ(before - hero->Attr->HP(), one.hpLoss) << one.shield << " " << one.clamp;
  }
}

TEST_F(PlayerLife, HardLandingsAreReported) {
  const Fp half = Fp::Point5;
  struct Case {
    Fp speed, normal, rate;
  };
  // Speed and surface normal must oppose each other. On a floor (normal 1) a fall at 12 is still
  // harmless, 14.5 gives 2.5 and 17 gives 7, which 99 does not exceed. A ceiling (normal -1) gives
  // a negative rate. Walls, and speeds away from the surface, give 0.
  for (const Case& one : {Case{-12, 1, 0},
                          {-14 - half, 1, 2 + half},
                          {-17, 1, 7},
                          {-99, 1, 7},
                          {-17, 0, 0},
                          {15, -1, -7},
                          {4, -1, 0},
                          {15, 1, 0}}) {
    // Each case needs a fresh push and a cleared flag, since a landing that counts sets the flag.
    hero->ActionMgr->ChangeAction("push_back");
    hero->m_PassiveHitGroundAlready = false;
    hero->LastFallGroundDamageRate = {};
    hero->NotifyHitWallOrGround({{}, {0, one.normal}, {}, {}}, {0, one.speed});
    EXPECT_EQ(hero->LastFallGroundDamageRate, one.rate) << one.speed.ToString();
    EXPECT_EQ(hero->m_PassiveHitGroundAlready, one.rate != 0);
  }
}

TEST_F(PlayerLife, AHeroMayComeBackWhileItsDeathIsTold) {
  bool hasRevived = false;
  // Revival happens inside the report of the death, while OnHPZero is still running, so the rest
  // of OnHPZero must not undo it. The exchange lets it happen once only.
  bench.onDeath = [&] {
    if (!std::exchange(hasRevived, true)) hero->Revive({3, Fp::Point05});
  };
  hero->Attr->OriAttr[EAttrType::RebornHpRate] = Fp::Point5;
  // The rate was written to the raw attributes; the refresh brings it into the values in force
  // before the hero dies.
  hero->Attr->RefreshWithBuffAttr(&hero->BuffMgr->BuffAttr);
  hero->Attr->SetHP({});
  hero->DieEffectBeHit = {"burnt", 1};
  hero->OnHPZero(true, true, monster);
  EXPECT_TRUE(hasRevived);
  EXPECT_FALSE(hero->DieEffectBeHit.IsValid()) << "it may die otherwise the next time";
  EXPECT_FALSE(hero->m_AlreadyNotifiedPlayerDie);
  // Rebirth at a rate of one half gives 50 hit points.
  EXPECT_EQ(hero->Attr->HP(), 50);
  EXPECT_EQ(hero->PositionFp().x, 3);
  // A second later no delayed part of the death may have retired the hero.
  bench.Frame(60);
  EXPECT_EQ(hero->ActiveState, ActorActivity::Active);
  // Reviving somebody alive is ignored: the hero stays near 3 instead of going to 9.
  hero->Revive({9, 0});
  EXPECT_LT(hero->PositionFp().x, 4) << "only the dead";
}

TEST_F(PlayerLife, WhoComesBackToATeamIsSeen) {
  const OnlineBattle online;
  PvpDefine::PvpBossLogic = Ptr<Object>(hero);
  hero->Attr->SetHP({});
  // Retirement hides the visual object, and revival has to show it again; restoring hit points
  // alone would leave an invisible fighter.
  hero->DeactivateOnDeadEnd();
  EXPECT_FALSE(hero->ActorModel->VisualTransform->gameObject().activeInHierarchy());
  hero->Revive({3, Fp::Point05});
  EXPECT_TRUE(hero->ActorModel->VisualTransform->gameObject().activeInHierarchy());
  // This is global and would outlive the hero, so later tests must find it empty.
  PvpDefine::PvpBossLogic = nullptr;
}

TEST_F(PlayerLife, WhoChangesClothesIsStillSeen) {
  const float duration = hero->Renderer()->GetCurrentAnimationDuration();
  // Without this, two durations of zero would pass as equal.
  ASSERT_GT(duration, 0);
  // A new renderer has to take over the animation that is running, since the action does not start
  // again.
  hero->ActorModel->InitRenderer(0, "3");
  EXPECT_EQ(hero->Renderer()->GetCurrentAnimationDuration(), duration);
}

TEST_F(PlayerLife, ABodyForgetsWhoItWas) {
  const Ptr<GameObject> body = monster->gameObject();
  ASSERT_TRUE(body);
  // From here on the monster is marked in as many places as possible, each of which could leak
  // into the next life: a paused AI, a log, a death effect, a combo count, a scaled shake and a
  // listener.
  body->AddComponent<PlayerAI_Treelet>()->Pausing = true;
  monster->Logger = MakeOwn<ActorLog>();
  monster->DieEffectBeHit = {"bang", 9};
  monster->ComboKill = MakeOwn<PlayerComboKill>(monster);
  monster->ActorModel->m_RendererShakeMagnitudeScaler = {};
  int heard = 0;
  monster->ActionChangeEvent.Add([&](Ptr<GameActionLogic>, Ptr<GameActionLogic>) { ++heard; });
  monster->DeactivateOnDeadEnd();
  // The second call is deliberate: retiring twice must have the same result as once.
  monster->DeactivateOnDeadEnd();
  bench.Frame(5);
  EXPECT_FALSE(body->activeInHierarchy());
  monster->ActorModel->VisualTransform->gameObject().SetActive(false);
  // Retiring may itself change the action, so counting starts anew; only calls caused by the next
  // life matter now.
  heard = 0;

  const Ptr<PlayerObj> next = bench.Monster(2, Fp::Point05, "next");
  // Everything below proves something only if the body was really used again.
  ASSERT_EQ(next->gameObject(), body);
  EXPECT_TRUE(next->ActorModel->VisualTransform->gameObject().activeInHierarchy());
  EXPECT_FALSE(body->GetComponent<PlayerAI_Treelet>()->Pausing);
  EXPECT_FALSE(next->Logger);
  EXPECT_FALSE(next->ComboKill);
  EXPECT_FALSE(next->DieEffectBeHit.IsValid());
  EXPECT_EQ(next->ActorModel->m_RendererShakeMagnitudeScaler, Vector2(1, 1));
  bench.Frame(5);
  EXPECT_EQ(heard, 0);
  EXPECT_TRUE(next->m_FinishedBornAction);
}

TEST_F(PlayerLife, BonesFitOnlyWhoHadThem) {
  constexpr int32_t leech = 900020, pike = 900010;
  // Spawns by id alone, at the same place, so that only the kind of monster decides which body it
  // gets.
  const auto spawn = [&](int32_t id) { return bench.battle->CreateNpc(id, "Monster", 3, Fp::Point05); };
  const Ptr<PlayerObj> first = spawn(leech);
  const Ptr<GameObject> body = first->gameObject();
  first->DeactivateOnDeadEnd();
  bench.Frame(5);
  // A body with bones waits for its own kind: the pike gets another one, and the leech's is still
  // there for the next leech.
  EXPECT_NE(spawn(pike)->gameObject(), body);
  EXPECT_EQ(spawn(leech)->gameObject(), body);
}

// Copies of heroes are made in the middle of fights.
TEST_F(PlayerLife, AHeroInAMonstersBodyIsNoMonster) {
  const Ptr<GameObject> body = monster->gameObject();
  // The monster gets values that no hero should inherit: hit boxes switched off, no step height, a
  // death effect and 7 in each MP slot.
  monster->BehitBoxMgr->SetEnableBoxs(false);
  monster->ActorPosition->StepUpHeightDefault = 0;
  monster->DieEffectDefault = {"burnt", 1};
  monster->Attr->m_MPs.fill(7);
  monster->DeactivateOnDeadEnd();
  bench.Frame(5);
  // The copy is described by the hero's id alone, so its values must come from the hero's
  // configuration and not from what the body held before.
  const auto settings = MakeRef<ActorSettings>();
  settings->BaseID = hero->BaseID();
  settings->InitFromHeroConfig(settings->BaseID);
  settings->Attr.InitFromHeroIdAndAttrBaseSet(settings->BaseID, nullptr);
  const auto copy = Cast<PlayerObj>(
      bench.battle->PlayerObjMgr->CreateHero("SampleMonster", settings));  // bodies with bones fit nobody else
  ASSERT_EQ(copy->gameObject(), body);
  EXPECT_TRUE(copy->BehitBoxMgr->GetFirstBehitBox()->isActiveAndEnabled()) << "it can be hit";
  EXPECT_EQ(copy->ActorPosition->StepUpHeightDefault, hero->ActorPosition->StepUpHeightDefault);
  EXPECT_FALSE(copy->DieEffectDefault.IsValid());
  EXPECT_EQ(copy->Attr->GetMP(5), hero->Attr->GetMP(5));
}

TEST_F(PlayerLife, ABodyThatNeverTurnsFacesAnewInItsNextLife) {
  const auto spawn = [&](Fp dir) {
    constexpr int32_t chest = 900003;
    return BattleUtils::SpawnMonster(chest, {3, Fp::Point05}, dir, 0, nullptr, nullptr, MakeRef<ParamSet>(), "", "", true);
  };
  const Ptr<PlayerObj> first = spawn(-1);
  // This kind ignores turns, so the direction stays -1. The same refusal must not apply when its
  // next life sets the first direction.
  first->SetDirFp(1);
  EXPECT_EQ(first->DirFp(), Fp(-1));
  first->DeactivateOnDeadEnd();
  bench.Frame(5);
  const Ptr<PlayerObj> second = spawn(1);
  // Here even the fighter object is the same, not just its body.
  ASSERT_EQ(second, first);
  EXPECT_EQ(second->DirFp(), Fp(1));
}

TEST_F(PlayerLife, EndsOfGrabsSetFree) {
  const Ptr<PlayerObj> other = bench.Monster(6);
  // A hold has two ends, the list of the holder and the back reference of the held. Both are set
  // by hand here, and both must be undone together.
  const auto hold = [](const Ptr<PlayerObj>& who, const Ptr<PlayerObj>& whom) {
    who->Grab->Grabbings.push_back(whom);
    whom->Grab->GrabbedBy = who;
  };
  // A chain: the hero holds the monster, which holds another.
  hold(hero, monster);
  hold(monster, other);
  const auto range = MakeRef<ActionGrabTimeRange>();  // it throws nobody
  // With a range and an action the hold lasts; the empty ones in the next call end it.
  hero->Grab->UpdateGrab(range, hero->ActionMgr->CurrentAction, {}, {}, true, true);
  EXPECT_TRUE(monster->Grab->IsGrabbed());
  hero->Grab->UpdateGrab({}, {}, {}, {}, true, true);
  EXPECT_FALSE(monster->Grab->IsGrabbed() || hero->Grab->IsGrabbing());
  // Only the hero's link is cut. The monster keeps its own victim until that one clears itself,
  // which must also empty the monster's list.
  EXPECT_TRUE(monster->Grab->IsGrabbing());
  other->Grab->Clear();
  EXPECT_FALSE(monster->Grab->IsGrabbing()) << "it has torn itself away";
}

// ---- MP

TEST_F(PlayerLife, MpOfASkillCanBeGivenBackForAMoment) {
  constexpr int32_t slot = 2;
  // Spent MP is given back by skill, so a skill has to be the last one before anything is spent.
  ASSERT_TRUE(hero->SkillMgr->ChangeSkillByActionName("flare", 0, 0));
  const auto spend = [&] {
    // Cleared before and after the slot is set to 50, so that neither older costs nor the setting
    // itself count, only the two costs below.
    hero->MpRevert->Clear();
    hero->Attr->SetMP(50, slot);
    hero->MpRevert->Clear();
    for (const int cost : {-10, -5}) hero->Attr->ChangeMPBy(cost, slot);
  };
  spend();
  // 50 - 10 - 5 leaves 35, and giving both costs back restores 50.
  EXPECT_EQ(hero->MpRevert->Count(), 2);
  hero->MpRevert->Revert(hero->LastSkill());
  EXPECT_EQ(hero->Attr->GetMP(slot), 50);
  spend();
  // Even the shortest update ends the chance, so the same call now leaves 35.
  hero->MpRevert->DoUpdate(Fp::Point01);
  hero->MpRevert->Revert(hero->LastSkill());
  EXPECT_EQ(hero->Attr->GetMP(slot), 35) << "too late";
}

// ---- Combos

TEST_F(PlayerLife, CombosEndAfterAPause) {
  const Ref<ActorHitResult> hit = ActorHitResult::New();
  hit->HitData = MakeRef<ActionHitData>();
  hit->HitData->Victim = MakeRef<VictimData>();
  PlayerCombo& combo = *hero->Combo;
  // Counter 7 starts at 0 with a maximum of 1. Two hits raise the maximum to 2, and the end of the
  // combo resets the count but not the maximum.
  combo.AddCounter(7, 0, 1);
  for (const int damage : {12, 13}) {
    hit->DamageDetail->PhsycalDamageTotal = damage + Fp::Point5;
    combo.ProcPlayerCombo(hit);
    // A pause of exactly 3 does not end the combo, and the next hit starts the pause anew.
    combo.Update(3);
  }
  EXPECT_EQ(combo.TotalComboDam, 12 + 14) << "halves go to the even number";
  EXPECT_EQ(combo.ComboNum, 2);
  // Such a victim adds no hit and does not extend the pause either, so the 0.01 that follows goes
  // past 3 and ends the combo.
  hit->HitData->Victim->NoCombo = true;
  combo.ProcPlayerCombo(hit);
  EXPECT_EQ(combo.ComboNum, 2);
  combo.Update(Fp::Point01);
  EXPECT_EQ(combo.ComboNum, 0);
  EXPECT_EQ(combo.LastComboBeforeReset, 2);
  EXPECT_EQ(combo.GetExtraCounterCurCount(7), 0);
  EXPECT_EQ(combo.GetExtraCounterMaxCount(7), 2);
  hit->Recycle();
}

// ---- Arenas

TEST_F(PlayerLife, PicksSendOneCommand) {
  const auto queue = GameObject::Create("Queue")->AddComponent<PVP::InputManager>();
  constexpr int32_t open = 1, revive = 3;
  // Runs one pick from beginning to end. The state is read before it is cleared, and the queue is
  // emptied on the way out, so each result holds the commands of its own run.
  const auto pick = [&](int32_t type, int frames) {
    hero->EnterPickState(monster, type);
    bench.Frame(frames);
    const bool isPicking = hero->IsPickState;
    hero->ClearPickState(true);
    std::string sent;
    for (const InputCommandData& one : std::exchange(queue->m_cacheCmd, {})) {
      // The horizontal direction carries the id of the target, not a direction.
      sent += Format("{0} {1};", one.command, one.dirX == monster->UniqueId);
    }
    return sent + (isPicking ? "" : " over");
  };
  // Five frames, but one command: a pick must not repeat itself while it lasts.
  EXPECT_EQ(pick(open, 5), "1004 True;");
  EXPECT_EQ(pick(revive, 5), "1005 True;");
  monster->ActiveState = ActorActivity::Inactive;
  EXPECT_EQ(pick(open, 5), " over") << "there is nothing to pick";
  monster->ActiveState = ActorActivity::Active;
  // Here the target disappears when the pick has already begun, unlike the case above.
  hero->EnterPickState(monster, open);
  monster->ActiveState = ActorActivity::Inactive;
  EXPECT_EQ(pick(open, 5), " over") << "somebody else was faster";
}

TEST_F(PlayerLife, DropsTheFirstThatIsNotWorn) {
  using Moxa::Core::DataBinding;
  std::string told;
  // The hook refers to a local string and is global, hence the reset at the end.
  DataBinding::TriggerEvent = [&](std::string key, AnyList) { told += key; };
  struct Arena : Object, OnlineMode {
    void DropBoxes(PlayerObj&, const List<Ref<DropBoxInfo>>& boxes) override { dropped.push_back(boxes[0]->id); }
    List<int32_t> dropped;
  };
  Arena arena;
  OnlineMode::Begin(&arena);
  for (const int32_t id : {1, 2, 3}) {
    const auto box = MakeRef<DropBoxInfo>();
    // All three share uid 5, and only the first is worn.
    box->id = id, box->uid = 5, box->equip = id == 1;
    hero->DropAccumulated.push_back(box);
  }
  // Nothing has uid 4, so nothing drops and nobody is told. With 5 the worn box 1 is passed over,
  // box 2 drops, two remain and one refresh is sent.
  hero->CreateDropItem(4);
  hero->CreateDropItem(5);
  EXPECT_EQ(arena.dropped, List<int32_t>{2});
  EXPECT_EQ(hero->DropAccumulated.Count(), 2);
  EXPECT_EQ(told, "RefreshPvpBackpack");
  DataBinding::ResetHooks();
}

TEST_F(PlayerLife, BlessingsOfMatchesReachScripts) {
  struct Arena : Object, OnlineMode {
    Ref<PlayerTriggerNode> AddBless(PlayerObj&, int32_t, int32_t) override { return PlayerTriggerPool::Take(); }
  };
  Arena arena;
  OnlineMode::Begin(&arena);
  std::string told;
  GameObject::Create("Scripts")->AddComponent<JsManager>()->OnCsEvent.Add(
      {&arena, [&](const std::string& name, const std::string& bless) { told += name + bless; }});
  hero->AddBlessPVP(7, 2);
  EXPECT_EQ(told, R"(FesActorBlessChanged{"id":7,"quality":2,"active":true})");
}

// In windows, outside any battle.
TEST_F(PlayerLife, ShownHeroesHaveTheAttributesOfTheirRecord) {
  const Ptr<PlayerObjForGUI> shown = GameObject::Create("Shown")->AddComponent<PlayerObjForGUI>();
  shown->MinimunInit();
  const auto record = std::make_shared<::STFesActor>();
  record->set_id(103501);
  ::STAttr& life = *record->add_base_attrs();
  life.set_type(::EAttrType_MaxHp);
  life.set_value(321);
  record->add_base_attrs()->set_type(static_cast<::EAttrType>(4711));  // of a later version
  // An unknown attribute costs one error but not the rest of the record: the call succeeds and the
  // 321 arrives.
  EXPECT_TRUE(ActorUtilJs::InitPlayerObjAttrFromFesActor(shown, record));
  EXPECT_EQ(shown->PlayerObj->Attr->MaxHp(), Fp(321));
  EXPECT_EQ(bench.TakeErrors(), "There is no attribute 4711\n");
}

}  // namespace
}  // namespace zarn
