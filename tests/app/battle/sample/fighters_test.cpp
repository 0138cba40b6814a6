/*
 * Plays whole fights with the sample's heroes and monsters and checks the actions, places and hit
 * points that come out. Input goes in as a player would give it, through Tap and the move
 * direction, or an action is started directly with BattleBench::Attack when its timing doesn't
 * matter. The tests then run a number of frames or wait with Until, and mostly judge by the name
 * of the current action. Where one test goes through several fighters, it takes each pair off the
 * stage before the next comes on.
 */
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/bench.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_input.h"

namespace zarn {
namespace {

class SampleTest : public testing::Test {
 protected:
  SampleTest() {
    bench.battle->BattleStart();
    bench.TakeLog();
  }

  // The cast is to a reference, so a player with another kind of input makes it throw instead of
  // giving null.
  PlayerInput& Keys(const Ptr<PlayerObj>& player) { return dynamic_cast<PlayerInput&>(*player->Input); }
  // Takes two frames between press and release, which tests with exact delays have to count in.
  void Tap(const Ptr<PlayerObj>& player, InputCmd command) {
    Keys(player).OnInputCmdChange(0, command, true, {});
    bench.Frame(2);
    Keys(player).OnInputCmdChange(0, command, false, {});
  }
  std::string ActionOf(const Ptr<PlayerObj>& player) { return player->ActionMgr->CurrentActionName(); }

  BattleBench bench;
};

TEST_F(SampleTest, TheHeroGetsAround) {
  const Ptr<PlayerObj> hero = bench.Hero(0);
  bench.Frame(5);
  hero->Input->ForceSetMoveDir({1, 0});
  bench.Frame(60);
  EXPECT_EQ(ActionOf(hero), "run");
  EXPECT_NEAR(static_cast<double>(hero->PositionFp().x), 5, 0.5);
  hero->Input->ForceSetMoveDir({});
  bench.Frame(5);

  Tap(hero, InputCmd::Jump);
  EXPECT_EQ(ActionOf(hero), "jump");
  Fp top;
  // The second callback samples the height during the wait, so top ends up as the highest point of
  // the jump.
  bench.Until([&] { return ActionOf(hero) == "dropend"; }, [&] { top = std::max(top, hero->PositionFp().y); });
  EXPECT_NEAR(static_cast<double>(top), 2.4, 0.4);
  bench.Frame(15);

  const Fp before = hero->PositionFp().x;
  Tap(hero, InputCmd::Dash);
  EXPECT_EQ(ActionOf(hero), "dash");
  bench.Frame(30);
  EXPECT_NEAR(static_cast<double>(hero->PositionFp().x - before), 3, 0.2);
  EXPECT_EQ(ActionOf(hero), "stand");
}

TEST_F(SampleTest, TheHeroJumpsOnThePlatform) {
  const Ptr<PlayerObj> hero = bench.Hero(-5);
  bench.Frame(5);
  Tap(hero, InputCmd::Jump);
  bench.Frame(60);
  EXPECT_EQ(ActionOf(hero), "stand");
  // He comes to stand 1.8 up instead of back on the ground.
  EXPECT_NEAR(static_cast<double>(hero->PositionFp().y), 1.8, 0.1);
}

TEST_F(SampleTest, AttacksFollowEachOther) {
  const Ptr<PlayerObj> hero = bench.Hero(0);
  bench.Frame(5);
  Tap(hero, InputCmd::Attack);
  EXPECT_EQ(ActionOf(hero), "attack1");
  bench.Frame(17);
  Tap(hero, InputCmd::Attack);
  bench.Frame(2);
  EXPECT_EQ(ActionOf(hero), "attack2");
}

// A press waits until the swing lets the next one begin, unless the player has thought better of it.
TEST_F(SampleTest, QuickTapsAreRemembered) {
  for (const int32_t id : {103501, 101401, 102901, 103801}) {
    const Ptr<PlayerObj> hero = bench.battle->CreatePlayerSelf(id, 0, Fp::Point05, "stand", "", nullptr, true, "");
    // Waits until the given action is over and tells which one came after it.
    const auto after = [&](const std::string& action) {
      bench.Until([&] { return ActionOf(hero) != action; });
      return ActionOf(hero);
    };
    // Standing again isn't enough: the extra second or so keeps one round's presses and movements
    // out of the next.
    const auto rest = [&] {
      bench.Until([&] { return ActionOf(hero) == "stand"; });
      bench.Frame(60);
    };
    rest();
    Tap(hero, InputCmd::Attack);
    EXPECT_EQ(after("attack1"), "stand") << id << ", one tap";
    for (const int delay : {6, 8, 10}) {
      rest();
      const Ptr<PlayerObj> monster =
          bench.Monster(hero->PositionFp().x + hero->DirFp());  // a blow that meets it takes longer
      Tap(hero, InputCmd::Attack);
      // The tap before has already used two frames, so the two presses are exactly delay frames
      // apart.
      bench.Frame(delay - 2);
      Tap(hero, InputCmd::Attack);
      EXPECT_EQ(after("attack1"), "attack2") << id << ", the second after " << delay << " frames";
      EXPECT_EQ(after("attack2"), "stand") << id;
      // Gone before the next round, which puts a new one in front of wherever the hero stands by
      // then.
      monster->DeactivateOnDeadEnd();
    }
    rest();
    Tap(hero, InputCmd::Attack);
    bench.Frame(6);
    Tap(hero, InputCmd::Attack);
    // The dash comes while the second attack is still waiting. The later press wins, and attack2
    // never begins.
    Tap(hero, InputCmd::Dash);
    EXPECT_EQ(after("attack1"), "dash") << id;
    EXPECT_EQ(after("dash"), "stand") << id;
    hero->DeactivateOnDeadEnd();
    bench.Frame(2);
  }
}

TEST_F(SampleTest, TheFlareBurns) {
  const Ptr<PlayerObj> hero = bench.Hero(0), monster = bench.Monster(2);
  bench.Frame(5);
  Tap(hero, InputCmd::Skill);
  EXPECT_EQ(ActionOf(hero), "flare");
  bench.Frame(40);
  ASSERT_TRUE(monster->BuffMgr->BuffExist("burn"));
  // Measured when the burn is already on, so what is lost after this comes on top of the hit that
  // brought it.
  const Fp left = monster->Attr->HP();
  bench.Frame(60);
  EXPECT_LT(monster->Attr->HP(), left);
}

TEST_F(SampleTest, MonstersStrikeBack) {
  const Ptr<PlayerObj> hero = bench.Hero(0), monster = bench.Monster(Fp(12) / 10);
  bench.Frame(5);
  bench.Attack(hero);
  bench.Until([&] { return hero->Attr->HP() < 100; });
  // The hero stands to the left, so the monster must face that way to bite him.
  EXPECT_EQ(monster->DirFp(), -1);
  EXPECT_EQ(ActionOf(monster), "bite");
}

// Whoever dashes out of the way of a bite has to do more than that, later in the night.
TEST_F(SampleTest, WilyMonstersSnapAtWhoOnlyDashes) {
  const Ptr<PlayerObj> hero = bench.Hero(0), monster = bench.Monster(Fp(12) / 10);
  // Target and bite are set by hand, and the dash always comes after 8 frames. Both rounds
  // therefore differ only in the tag, and the result is what the monster does right after its
  // bite.
  const auto dashAway = [&] {
    monster->TargetMgr->SetTarget(hero);
    BattleBench::Attack(monster, "bite");
    bench.Frame(8);
    Tap(hero, InputCmd::Dash);
    bench.Until([&] { return ActionOf(monster) != "bite"; });
    return ActionOf(monster);
  };
  monster->TagMgr->AppendTag("wily");
  EXPECT_EQ(dashAway(), "snap");
  // Lets the first round play out before the tag is taken away and the same is tried again.
  bench.Until([&] { return hero->Attr->HP() < 100; });
  bench.Frame(60);
  monster->TagMgr->RemoveTag("wily");
  EXPECT_NE(dashAway(), "snap");
}

TEST_F(SampleTest, WhoIsStruckJustBeforeHeBitesDropsIt) {
  // The delay counts frames from the start of the bite to the hero's press. With isExpected he has
  // already struck once just before the bite. So a blow after 12 frames makes the monster falter,
  // one at once doesn't, and one after 8 that follows an earlier blow doesn't either.
  const Ptr<PlayerObj> hero = bench.Hero(0), monster = bench.Monster(Fp(12) / 10);
  const struct {
    int delay;
    bool isExpected, drops;
  } blows[] = {{12, false, true}, {0, false, false}, {8, true, false}};
  monster->BuffMgr->AddBuff("hearty", 999, 200, 1, monster);
  for (const auto& [delay, isExpected, drops] : blows) {
    bench.Frame(120);
    // Full again in every round, so that the blows of the rounds don't add up.
    monster->Attr->SetHPToMax();
    monster->SetPositionFp(hero->PositionFp() + Fp2(Fp(12) / 10, 0));
    if (isExpected) Tap(hero, InputCmd::Attack);
    bench.Until([&] { return ActionOf(hero) == "stand"; });
    // Placed a second time because the earlier blow may have moved either of them; the distance
    // must be 1.2 when the bite begins.
    monster->SetPositionFp(hero->PositionFp() + Fp2(Fp(12) / 10, 0));
    monster->SetDirFp(-1);
    monster->ActionMgr->ChangeAction("bite");
    bench.Frame(delay);
    Tap(hero, InputCmd::Attack);
    bench.Until([&] { return ActionOf(monster) != "bite"; });
    EXPECT_EQ(ActionOf(monster) == "falter", drops) << "after " << delay << " frames";
  }
}

TEST_F(SampleTest, EachHeroHasACriticalBlowOfHisOwn) {
  // Two rows for each hero, one that is critical and one that isn't. For 103501 the foe's buff
  // decides, burn but not slow; for 101401 the distance, 2.5 but not 1. The foe stands to the
  // right, so a face of 1 turns his back: that counts for 102901, while 103801 needs his own buff
  // and gains nothing from the back.
  const struct {
    int32_t hero;
    const char *blow, *ownBuff, *foesBuff;
    Fp distance;
    int32_t foesFace;
    bool isCritical;
  } blows[] = {
      {103501, "attack2", "", "burn", 1, -1, true},
      {103501, "attack2", "", "slow", 1, -1, false},
      {101401, "attack2", "", "", Fp(25) / 10, -1, true},
      {101401, "attack2", "", "", 1, -1, false},
      {102901, "attack1", "", "", 1, 1, true},
      {102901, "attack1", "", "", 1, -1, false},
      {103801, "attack2", "roused", "", 1, -1, true},
      {103801, "attack2", "", "", 1, 1, false},
  };
  Fp place = -8;
  for (const auto& [id, blow, ownBuff, foesBuff, distance, face, isCritical] : blows) {
    const Ptr<PlayerObj> hero = bench.battle->CreatePlayerSelf(id, place, Fp::Point05, "stand", "", nullptr, true, "");
    const Ptr<PlayerObj> monster = bench.Monster(place + distance);
    // An empty name means no buff; the test looks at its first character.
    if (*ownBuff) hero->BuffMgr->AddBuff(ownBuff, 9, 1, 1, hero);
    if (*foesBuff) monster->BuffMgr->AddBuff(foesBuff, 9, 1, 1, hero);
    monster->SetDirFp(face);
    BattleBench::Attack(hero, blow);
    // There is no result before the first hit, hence the check for null ahead of the attacker.
    bench.Until([&] { return monster->LastBehitResult && monster->LastBehitResult->Attacker == hero; });
    EXPECT_EQ(monster->LastBehitResult->DamageType == ActorCriticalDamageType::Critical, isCritical) << id << " " << blow;
    monster->DeactivateOnDeadEnd();
    hero->DeactivateOnDeadEnd();
    bench.Frame(2);
    // The next pair meets 2 further on, so eight rows go from -8 to 6.
    place += 2;
  }
}

// Nothing brings a hero back to whom he has struck, and now dashes away from.
TEST_F(SampleTest, WhoDashesAwayStaysAway) {
  Fp place = -6;
  for (const int32_t id : {103501, 101401, 102901, 103801}) {
    const Ptr<PlayerObj> hero = bench.battle->CreatePlayerSelf(id, place, Fp::Point05, "stand", "", nullptr, true, "");
    const Ptr<PlayerObj> monster = bench.Monster(place - 1);
    hero->SetDirFp(-1);
    BattleBench::Attack(hero, "attack1");
    bench.Until([&] { return monster->LastBehitResult && monster->LastBehitResult->Attacker == hero; });
    bench.Until([&] { return ActionOf(hero) == "stand"; });
    // Taken after the blow is over, as striking may itself shift the hero. From here the dash to
    // the right must bring him more than 2 away.
    const Fp from = hero->PositionFp().x;
    hero->SetDirFp(1);
    BattleBench::Attack(hero, "dash");
    bench.Until([&] { return ActionOf(hero) == "stand"; });
    EXPECT_GT(hero->PositionFp().x, from + 2) << id;
    monster->DeactivateOnDeadEnd();
    hero->DeactivateOnDeadEnd();
    bench.Frame(2);
    place += 2;
  }
}

TEST_F(SampleTest, MonstersWalkPastThoseWhoStandAndWait) {
  for (const int32_t id : {900005, 900011, 900013, 900018, 900019}) {
    const Ptr<PlayerObj> waiting = bench.battle->CreateNpc(id, "Waiting", 0, Fp::Point05);
    const Ptr<PlayerObj> walking = bench.battle->CreateNpc(900002, "Walking", 3, Fp::Point05);
    walking->Input->ForceSetMoveDir({-1, 0});
    bench.Frame(300);
    // He started at 3 and the other waits at 0, so ending beyond -2 means he got past and wasn't
    // stopped.
    EXPECT_LT(walking->PositionFp().x, -2) << id;
    waiting->DeactivateOnDeadEnd();
    walking->DeactivateOnDeadEnd();
    bench.Frame(2);
  }
}

TEST_F(SampleTest, TheBruteCharges) {
  const Ptr<PlayerObj> hero = bench.Hero(0);
  bench.Watch(bench.battle->CreateNpc(900002, "Brute", Fp(15) / 10, Fp::Point05), "brute");
  bench.Frame(5);
  bench.Attack(hero);
  bench.Until([&] { return ActionOf(hero) == "push_back"; });
  EXPECT_EQ(hero->BuffMgr->FindAllByTagMask(Buff::TagMaskByTagName("debuff")).Count(), 1)
      << "who is hit is slow for a while";
  bench.Until([&] { return ActionOf(hero) == "stand"; });
  // The brute came from the right, so the push carries the hero from 0 to the left.
  EXPECT_LT(hero->PositionFp().x, Fp(-1));
}

TEST_F(SampleTest, AHardHitGuardsTheHeroForAMoment) {
  const Ptr<PlayerObj> hero = bench.Hero(0);
  const auto hit = MakeRef<ActorHitResult>();
  hit->DamageDetail->PhsycalDamageTotal = 30;
  // The hit is handed over directly, with no attacker or move behind it: 30 points of damage are
  // enough to bring the guarding buff.
  BattleUtils::SelfBehit(hero, hit);
  bench.Frame(2);
  EXPECT_TRUE(hero->BuffMgr->BuffExist("2209"));
  EXPECT_GT(hero->GetInvincipalLevel(), 0);
}

TEST_F(SampleTest, AHardHitGuardsBothWhoShareTheScreen) {
  const Ptr<PlayerObj> partner = bench.Hero(-1);
  bench.battle->PlayerSelf = nullptr;  // the next one becomes that
  bench.Hero(0);
  const auto hit = MakeRef<ActorHitResult>();
  hit->BeHitType = BattleActorBehitType::NormalHit;
  hit->DamageDetail->PhsycalDamageTotal = 30;
  // The round without sharing comes first, since a buff gained in the shared one could still be
  // there and spoil the check.
  for (const bool isShared : {false, true}) {
    bench.battle->IsLocalCoopMode = isShared;
    partner->NotifyBeHit(hit);
    EXPECT_EQ(partner->BuffMgr->BuffExist("2209"), isShared);
  }
}

}  // namespace
}  // namespace zarn
