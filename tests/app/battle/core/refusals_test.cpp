/*
 * Causes hits, buffs, actions and commands to be refused one by one and compares the reason each
 * actor has logged. Reasons are kept only while Reasons::AreTold is set. A hit takes two steps
 * here: Touch reports the contact of attack box and monster, and Resolve handles the contacts
 * gathered so far. Both go through the box the fixture made last, so a test that needs a fresh
 * attack calls NewBox first.
 */
#include "app/battle/action/items/hit_data.h"
#include "app/battle/actor/actor_attack_box_manager.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/bench.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/buff/hit_data_simulate.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/hits/battle_damage.h"
#include "app/battle/player/player_input.h"
#include "app/battle/scripts/actor_js_base.h"
#include "config/xlsx_fixed_point/skill_damage.h"
#include "framework/debug/reasons.h"

// Whoever asks is told why nothing happened.

namespace zarn {
namespace {

using Moxa::Debug::Reasons;

class Refusals : public testing::Test {
 protected:
  Refusals() {
    // Must come before the actors are made: one that is created while this is off has no Logger,
    // and Told would have nothing to read.
    Reasons::AreTold = true;
    hero = bench.Hero(0);
    monster = bench.Monster(1);
    hit->Victim = MakeRef<VictimData>();
    // The map shares this object with the fixture, so changes to *hit apply to boxes and forced
    // hits that use "blow".
    HitDataSimulateConfigMgr::Instance()->m_map["blow"] = hit;
    NewBox();
  }
  ~Refusals() override {
    Reasons::AreTold = false;
    // The configs live in a single instance that outlasts the test, and "blow" must not stay
    // there.
    HitDataSimulateConfigMgr::ClearCache();
  }

  void NewBox() { box = hero->AttackBoxMgr->SetCustomHitBoxByStartEndPos(0, "blow", {0, 1}, {2, 1}, 1, 1, true); }
  // Calls the trigger handler directly, so no physics step is needed for the contact.
  void Touch() { monster->BehitBoxMgr->GetFirstBehitBox()->OnTriggerEnter2D(*box->GetComponent<BoxCollider2D>()); }
  void Resolve() { monster->BehitBoxMgr->ProcBehitCollisionInFrame({}); }
  void Land() {
    Touch();
    Resolve();
  }
  // Returns the last line with this header, or an empty text if there is none. Earlier lines are
  // ignored, so a case may land a hit before the one that is refused.
  static std::string Told(const PlayerObj& player, const std::string& header) {
    std::string last;
    for (const ActorLog::Line& line : player.Logger->Lines) {
      if (line.Header == header) last = line.Content;
    }
    return last;
  }

  BattleBench bench;
  Ptr<PlayerObj> hero, monster;
  Ref<ActionHitData> hit = MakeRef<ActionHitData>();
  Ptr<HitBox> box;
};

TEST_F(Refusals, OfHitsHaveOneReasonEach) {
  using Act = std::function<void()>;
  const Act land = [this] { Land(); };
  // Turns the hit into none from within a hook. It is removed at the end of the test because the
  // table of functions is shared.
  ActorFuncsJs::AllFuncs()["MakeNone"] = [](ActorJs_base&, const Json&, const Any& result) {
    Cast<ActorHitResult>(result.ToObject())->BeHitType = BattleActorBehitType::NotHit;
    return true;
  };
  const auto fire = SkillDamageFixedPointWrap::Create();
  fire->SetElementType(static_cast<::EAttrElementType>(EAttrElementType::Fire));
  // Each case prepares its obstacle in arrange and then causes the refused hit in act. The lambdas
  // use the fixture's members and not copies, so they meet the monster and the box made anew for
  // their case. Where a box has already hit, landing again with it gives one reason, while a new
  // box with the same id gives another.
  const struct {
    const char* why;
    Act arrange, act;
  } cases[] = {
      {"the battle is held", [&] { bench.battle->HoldLogic = BattleHoldLogicLevel::HoldLogic; }, land},
      {"both are on one side", [&] { monster->Faction = hero->Faction; }, land},
      {"it is a treasure box", [&] { monster->PVPTreasureBox = 1; }, land},
      {"the attacker spares it", [&] { hero->ActorBlackList->HitBlackList.push_back(monster); }, land},
      {"the attack is over", [&] { Touch(), box->DisableAndUnref(); }, [&] { Resolve(); }},
      {"this attack has hit it already", land, land},
      {"the hit leaves out one of its tags", [&] { hit->ExcludeTags = {"Monster"}; }, land},
      {"it is only to be used", [&] { monster->TagMgr->SetTag("InteractOnly"); }, land},
      {"the action has landed all its hits", [&] { hero->ActorBehitHistory->HitCountInAction = 9999; }, land},
      {"hits with this id have landed often enough for now",
       [&] { hit->Id = "blow", hit->PreventHitBySameBoxIdDuration = 1, Land(), NewBox(); }, land},
      {"no player stands behind the hit", [] {},
       [&] { BattleUtils::ForceHit(MakeRef<ActorBase>(), monster, "blow", 103501, "attack1", 1, ""); }},
      {"no player stands behind the hit", [] {},
       [&] { BattleUtils::ForceHit({}, monster, "blow", 103501, "attack1", 1, ""); }},
      {"there is no such hit data", [] {}, [&] { BattleUtils::ForceHit(hero, monster, "kiss", 103501, "attack1", 1, ""); }},
      {"it has no hit points left", [&] { monster->Attr->SetHP({}); }, land},
      {"it is invincible", [&] { monster->BuffMgr->BuffAttr.Invincipal = 1; }, land},
      {"the attacker may not attack", [&] { hero->Attr->SetResistance(ActorAttrResistance::NoAttack, true); }, land},
      {"its action has answered the hit", [&] { monster->ScriptMgr = nullptr; }, land},
      {"a hook has made it none",
       [&] {
         // The call is stored in the hit data, which is reset before the next case, so the hook
         // affects this one alone.
         hit->AttackerCalls = {{.CalcStage = PlayerHitResultCalcStage::CalcDone, .FuncCall = {.Function = "MakeNone"}}};
       },
       land},
      {"it resists the element", [&] { monster->BuffMgr->BuffAttr.ElementBeHitMissProb.fill(1); },
       [&] { BattleDamage::ActorHitActor(hero, monster, hit, nullptr, nullptr, nullptr, fire, 1); }},
      {"the damage is none", [&] { hit->Victim->DamageMultiply = 0; }, land},
      {"its shield has taken the damage",
       [&] { monster->Attr->FinalAttr[EAttrType::MaxShield] = 999, monster->Attr->SetShieldToMax(); }, land},
      {"it keeps its hit points",
       [&] {
         // Both limits equal the monster's full 40 hit points, so damage can't lower them.
         monster->Attr->HPClamp = {40, 40};
       },
       land},
  };
  // Undoes what the previous case changed before arranging the next. The monster is replaced as a
  // whole, which clears its faction, tags, buffs and missing script manager together. The hero
  // stays, so his lists, history and resistance are reset one by one, and a case that changes
  // something else about him needs its own line here.
  for (const auto& c : cases) {
    SCOPED_TRACE(c.why);
    bench.battle->HoldLogic = BattleHoldLogicLevel::None;
    bench.battle->RemoveNpc(monster);
    *hit = {};
    // The hit data was cleared in place, which keeps the entry in the config map valid but leaves
    // it without victim data.
    hit->Victim = MakeRef<VictimData>();
    hero->ActorBlackList->ClearAll();
    hero->ActorBehitHistory->Clear();
    hero->Attr->SetResistance(ActorAttrResistance::NoAttack, false);
    monster = bench.Monster(1);
    // Made after the hit data is reset and before arrange, since some cases use up or disable the
    // box.
    NewBox();
    c.arrange();
    c.act();
    // Only the end of the line is compared, so the text before the reason may change freely.
    EXPECT_THAT(Told(*monster, "Hit"), testing::EndsWith(std::string(": ") + c.why));
  }
  ActorFuncsJs::AllFuncs().erase("MakeNone");
}

TEST_F(Refusals, OfBuffsActionsAndCommandsAreToldToo) {
  hero->BuffMgr->AddBuff("brun", 1, 1, 1, {});
  // The message repeats the name as it was given, which makes a misspelt one easy to find.
  EXPECT_EQ(Told(*hero, "Buff"), "Add buff failed: conf not found:brun");
  hero->ActionMgr->ChangeAction("atack1");
  EXPECT_THAT(Told(*hero, ""), testing::HasSubstr("Cant find new action: atack1"));

  // A cast to a reference throws if the hero has another kind of input, so the test fails here and
  // not later.
  auto& input = dynamic_cast<PlayerInput&>(*hero->Input);
  hero->BuffMgr->BuffAttr.Stun = true;
  input.OnInputCmdChange(0, InputCmd::Attack, true, {});
  EXPECT_THAT(Told(*hero, "Command"), testing::EndsWith("starts nothing: a buff locks it"));
  // The stun is still on, yet the block is the reason told: it is looked at before the locks of
  // buffs.
  input.AddInputCmdBlock(InputCmd::Attack, InputCmdBlockSource::Script);
  input.OnInputCmdChange(0, InputCmd::Attack, true, {});
  EXPECT_THAT(Told(*hero, "Command"), testing::EndsWith("starts nothing: it is blocked"));
}

TEST_F(Refusals, AreNotKeptWhileNobodyAsks) {
  Reasons::AreTold = false;
  // The monster of the fixture was made while reasons were told and has a Logger, so a new one is
  // needed.
  monster = bench.Monster(1);
  monster->BuffMgr->BuffAttr.Invincipal = 1;
  Land();
  // Being refused must not create the Logger later on either.
  EXPECT_FALSE(monster->Logger);
}

}  // namespace
}  // namespace zarn
