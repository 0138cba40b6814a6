/*
 * Checks how key presses and scripts start skills, and how the chain of each skill group moves
 * between idle, active and cooldown. Commands enter through the hero's input, the bench runs
 * frames, and the name of the current action shows what came of it. Tests wait for the chain or
 * the action to reach a state rather than counting on fixed times. The last one also changes the
 * global tables and has to put them back.
 */
#include "app/battle/bench.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/player/player_input.h"
#include "app/battle/player/player_skill_chain.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "config/message_type.h"
#include "config/messages.h"
#include "config/table_files.h"
#include "host/values/xlsx_loader.h"

namespace zarn {
namespace {

using Status = PlayerSkillChain::ChainStatus;

class SkillTest : public testing::Test {
 protected:
  SkillTest() {
    bench.battle->BattleStart();
    bench.Frame(5);
  }

  // Looks the chain up in the hero's skill manager, where groups are indexed by number.
  PlayerSkillChain& Chain(PlayerSkillGroup group) { return *(*hero->SkillMgr)[static_cast<int32_t>(group)]; }
  void Press(InputCmd command, bool isPressed = true) {
    Cast<PlayerInput>(hero->Input)->OnInputCmdChange(0, command, isPressed, {});
  }
  // Holds the key for two frames so that the press is worked off, then lets go. The name is read
  // without another frame, so it shows what the press has started, or "stand" if it was refused.
  std::string Tap(InputCmd command) {
    Press(command);
    bench.Frame(2);
    Press(command, false);
    return hero->ActionMgr->CurrentActionName();
  }

  BattleBench bench;
  Ptr<PlayerObj> hero = bench.Hero(0);
};

TEST_F(SkillTest, ASkillRestsWhenItsChainIsOver) {
  PlayerSkillChain& chain = Chain(PlayerSkillGroup::Skill1);
  EXPECT_EQ(Tap(InputCmd::Skill), "flare");
  EXPECT_EQ(chain.Status, Status::active);
  EXPECT_EQ(chain.CastTimes, 1);
  // The cooldown begins when the chain is over, not with the cast. Some of its 4 seconds may have
  // passed when the wait ends, hence the tolerance.
  bench.Until([&] { return chain.Status == Status::cd; });
  EXPECT_NEAR(static_cast<double>(chain.CoolDownRemain), 4, 0.05);
  // The hero must stand first, or the name could not tell a refused press from the old flare.
  bench.Until([&] { return hero->ActionMgr->CurrentActionName() == "stand"; });
  EXPECT_EQ(Tap(InputCmd::Skill), "stand");
  const int frames = bench.Until([&] { return chain.Status == Status::idle; });
  // The wait for "stand" has already used a part of the 4 seconds, so at 60 frames a second no
  // more than 240 are left.
  EXPECT_LE(frames, 4 * 60);
  EXPECT_EQ(Tap(InputCmd::Skill), "flare");
}

TEST_F(SkillTest, MutedAndLockedSkillsDoNotStart) {
  hero->SkillMgr->SetMute(static_cast<int32_t>(PlayerSkillGroup::Skill1), 1);
  EXPECT_EQ(Tap(InputCmd::Skill), "stand");
  bench.Frame(60);
  // Muting concerns a skill group, while this lock concerns the command itself, whatever skill it
  // would start.
  hero->BuffMgr->BuffAttr.LockInputCmd.push_back(InputCmd::Skill);
  EXPECT_EQ(Tap(InputCmd::Skill), "stand");
  bench.Frame(30);
  hero->BuffMgr->BuffAttr.LockInputCmd.clear();
  hero->SkillMgr->SetMute(static_cast<int32_t>(PlayerSkillGroup::Skill1), 9);
  hero->SkillMgr->ResetChain(static_cast<int32_t>(PlayerSkillGroup::Skill1), 0);
  EXPECT_EQ(Tap(InputCmd::Skill), "flare");
}

TEST_F(SkillTest, ABlowBreaksOffASkillButGivesNoneBack) {
  const Ptr<PlayerObj> monster = bench.Monster(-1);
  // The monster stands at -1 and the hero at 0, so it has to face right for its bite to land.
  monster->SetDirFp(1);
  const PlayerSkillChain& chain = Chain(PlayerSkillGroup::Skill1);
  Tap(InputCmd::Skill);
  // The blow comes after the skill has started its cooldown; a break earlier than that is another
  // case.
  bench.Until([&] { return chain.Status == Status::cd; });
  bench.Until([&] { return hero->Attr->HP() < hero->Attr->MaxHp(); }, [&] { BattleBench::Attack(monster, "bite"); });
  EXPECT_EQ(chain.Status, Status::cd);
  // Being hit must not clear the cooldown: more than 1 of its roughly 4 seconds has to remain.
  EXPECT_GT(chain.CoolDownRemain, 1);
}

TEST_F(SkillTest, ScriptsStartSkillsByTheirActions) {
  using enum ActionSwitchSkillCheck;
  // An action that belongs to no skill is refused even without checks.
  EXPECT_FALSE(hero->SkillMgr->ChangeSkillByActionName("moonwalk", 0, 0));
  // The last argument is a set of checks joined as bits. Zero turns them all off, so attack1 below
  // may start straight out of the flare.
  EXPECT_TRUE(hero->SkillMgr->ChangeSkillByActionName("flare", 0, static_cast<int32_t>(ActiveState | GroundState)));
  EXPECT_EQ(hero->ActionMgr->CurrentActionName(), "flare");
  EXPECT_EQ(hero->SkillMgr->LastSkill, hero->SkillMgr->FindSkillByActionName("flare"));
  // Each cast raises this number, which tells two casts apart even within one chain.
  const int32_t session = hero->SkillMgr->SkillCastSessionIdIncremented;
  EXPECT_TRUE(hero->SkillMgr->ChangeSkillByActionName("attack1", 0, 0)) << "without any check";
  EXPECT_GT(hero->SkillMgr->SkillCastSessionIdIncremented, session);
}

TEST_F(SkillTest, AChainGoesOnWhereItStands) {
  PlayerSkillChain& chain = Chain(PlayerSkillGroup::Attack);
  ASSERT_TRUE(chain.NextSkillPredict);
  EXPECT_EQ(chain.FirstSkill(), chain.NextSkillPredict);
  EXPECT_EQ(Tap(InputCmd::Attack), "attack1");
  // The prediction moves on with the cast, so a further press in time would give the second
  // attack.
  EXPECT_EQ(chain.NextSkillPredict, chain[1]);
  bench.Until([&] { return chain.Status != Status::active; });
  // As soon as the chain is no longer active it points to the beginning again.
  EXPECT_EQ(chain.NextSkillPredict, chain[0]);
  EXPECT_EQ(Tap(InputCmd::Attack), "attack1") << "too late for the second";

  // Building the skills again must not leave the chain in its middle: after a pause the first
  // attack is due.
  hero->SkillMgr->InitSkills();  // as after a new blessing
  bench.Until([&] { return hero->ActionMgr->CurrentActionName() == "stand"; });
  bench.Frame(60);
  EXPECT_EQ(Tap(InputCmd::Attack), "attack1") << "too late once more";
}

// The sample's skills, and one that needs a passive.
class TablesWithSummon : public Moxa::Asset::XlsxLoader {
 public:
  // Passes each table through and adds one row to the table of skill activations. Missing files
  // and other tables come back unchanged.
  TableFile GetBytes(std::string_view name) override {
    TableFile file = XlsxLoader::GetBytes(name);
    if (!file.bytes || !name.starts_with("SkillActivateFixedPoint")) return file;
    // The part of the name before "Wrap" is the message type of a row, which is needed to build
    // one from JSON.
    const std::string type(name.substr(0, name.find("Wrap")));
    // Repeated fields in protobuf may simply follow each other, so the new record can be put
    // behind the existing bytes without reading them.
    const auto row =
        ProtoExtension::FromJson(type, R"({"actorId": 103501, "group": 11, "order": 1, "reqTriggerId": [9200]})");
    *file.bytes += Record(row->SerializeAsString());
    return file;
  }
};

TEST_F(SkillTest, ASkillKnowsThePassiveThatHasBroughtIt) {
  using XlsxReader::XlsxLoaderCenter;
  // Tables already read would hide the added row, so they are forgotten before the new loader is
  // installed.
  XlsxLoaderCenter::ForgetTables();
  XlsxLoaderCenter::Initialize(MakeOwn<TablesWithSummon>());
  // The passive must be there before the skills are built, since that is when the requirement is
  // looked at. The row asks for 9200, and the passive with id 92001 meets it.
  hero->TriggerMgr->AddTriggerNode(PlayerTriggerMgr::NewTriggerNode(92001, 1));
  hero->SkillMgr->InitSkills();
  const Ref<PlayerSkill> summon = Chain(PlayerSkillGroup::Summon).FirstSkill();
  ASSERT_TRUE(summon);
  EXPECT_EQ(summon->SourceTriggerId, 92001);
  // A skill that needs no passive reports 0 as its source.
  EXPECT_EQ(Chain(PlayerSkillGroup::Skill1).FirstSkill()->SourceTriggerId, 0);
  // The loader is global: forgetting the tables and installing the usual one keeps the added skill
  // out of later tests.
  XlsxLoaderCenter::ForgetTables();
  Moxa::Asset::XlsxLoader::Init();
}

}  // namespace
}  // namespace zarn
