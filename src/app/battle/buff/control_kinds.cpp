// Effects that take control away: from players and from their AI.
#include <algorithm>

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_resource_manager.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_kinds.h"
#include "app/battle/buff/player_buff_attr.h"
#include "app/battle/player/player_ai.h"
#include "app/battle/player/player_input.h"
#include "app/battle/player/player_obj.h"
#include "engine/core/number.h"
#include "engine/core/text.h"
#include "engine/graph/behaviour_tree.h"

namespace zarn {
namespace {

// Some commands are locked until one of them is pressed. A while later the buff ends, and when all of them have been
// pressed by then, a skill starts.
class BuffLogic_LockInputAttackUntilPress : public BuffLogic {
 public:
  void Init(Ptr<Buff> owner, Fp value, const Ref<BuffLogicConf>& conf) override {
    BuffLogic::Init(owner, value, conf);
    delay = conf->Number("Delay");
    // Below zero means that nothing has been pressed yet; Update tells its two phases apart by
    // this.
    pressedAt = pressStamp = -1;
    commands.clear();
    const std::string keys = owner->ParamSet->GetS("key");
    for (const std::string_view key : Split(keys, ",", EmptyPieces::Drop)) {
      // A piece that isn't a number becomes command 0.
      commands.push_back(static_cast<InputCmd>(ParseInt(key).value_or(0)));
    }
  }
  void CalcWithBuffAttributes(PlayerBuffAttr& sum) override {
    for (const InputCmd command : commands) {
      // Several buffs may lock the same command, and it is listed once.
      if (!sum.LockInputCmd.Contains(command)) sum.LockInputCmd.push_back(command);
    }
  }
  void Update(Fp time) override {
    const Ptr<PlayerObj> player = Actor() ? Actor()->AsPlayer() : nullptr;
    if (!player || !player->Input || !Cast<PlayerInput>(player->Input)) return;
    if (pressedAt < Fp::Zero) return WaitForPress(*player->Input, time);
    // After a press at 0.5 with a delay of 0.3, the first update past 0.8 goes on. Moving the
    // elapsed time to the full duration lets the manager end the buff in the usual way, and it's
    // done before the skill starts.
    if (Owner->TimeEllapsed <= pressedAt + delay) return;
    Owner->TimeEllapsed = Owner->StartParam.Duration;
    StartSkill(*player);
  }

 private:
  void WaitForPress(IInput& input, Fp time) {
    for (const InputCmd command : commands) {
      const Ptr<InputCmdState> state = input.GetCmdStatus(command);
      // Only a press within this step counts, with a small margin. With a step of 0.033, a press
      // 0.02 ago is taken and one 0.1 ago is not, so presses from before the buff don't set it
      // off.
      if (!state || input.GetTimeEllaps(state->LastPressTimeStamp) > time + Fp::Point0001) continue;
      pressedAt = Owner->TimeEllapsed;
      pressStamp = state->LastPressTimeStamp;
      return;
    }
  }
  void StartSkill(PlayerObj& player) {
    const std::string action = Owner->ParamSet->GetS("action");
    // With no commands, all_of would be true and the skill would start without a press.
    if (action.empty() || commands.empty()) return;
    const Fp sincePress = player.Input->GetTimeEllaps(pressStamp);
    const bool allPressed = std::ranges::all_of(commands, [&](InputCmd command) {
      const Ptr<InputCmdState> state = player.Input->GetCmdStatus(command);
      // Every command must have been pressed no earlier than the one that set this off. If that
      // was 0.4 ago, a press 0.1 ago counts and one 0.9 ago does not.
      return state && player.Input->GetTimeEllaps(state->LastPressTimeStamp) <= sincePress;
    });
    using enum ActionSwitchSkillCheck;
    const auto checks = static_cast<int32_t>(GroundState | MP | ActiveState);
    if (allPressed) player.ActionMgr->ChangeToSkillByActionName(action, Owner->ParamSet->GetI("skill"), checks);
  }

  List<InputCmd> commands;
  Fp delay, pressedAt, pressStamp;  // on the buff's time, and on the actor's
};

// Gives the player another AI while the buff lasts. The end starts the default AI, not the one
// that ran before, and does so even if Start changed nothing. A player without hit points gets
// none.
class BuffLogic_ChangeAI : public BuffLogic {
 public:
  void Start() override {
    const Ptr<PlayerObj> player = Actor() ? Actor()->AsPlayer() : nullptr;
    std::string name = Conf->Text("AI");
    if (name.empty() || !player) return;
    if (Conf->Text("IsSurfix") == "1") {
      if (!player->AI) return;
      // The text is added to the name of the current AI: "Boss" and "_Rage" give "Boss_Rage". Not
      // every AI has such a variant, so without a tree of that name the current one stays. A full
      // name is used without this check.
      name = player->AI->AIName() + name;
      if (!HasTree(name)) return;
    }
    player->StartAI(name, true, false);
  }
  void Finish() override {
    const Ptr<PlayerObj> player = Actor() ? Actor()->AsPlayer() : nullptr;
    if (player && !player->Attr->IsHPZero()) player->StartDefaultAI();
  }

 private:
  // Renting is the test for whether a tree exists, so a tree that was found has to go back under
  // the same name.
  static bool HasTree(const std::string& name) {
    const Ptr<ActorResourceManager> resources = ActorResourceManager::Instance();
    const Ref<BehaviourTree> tree = resources->RentBevTree(name);
    if (tree) resources->RecycleBevTree(tree, name);
    return static_cast<bool>(tree);
  }
};

// Nobody counts the pauses: the first that ends lets the AI go on.
class BuffLogic_PauseAI : public BuffLogic {
 public:
  void Start() override { Pause(true); }
  void Finish() override { Pause(false); }

 private:
  void Pause(bool on) {
    const Ptr<PlayerObj> player = Actor() ? Actor()->AsPlayer() : nullptr;
    // This reaches the AI the player has at that moment, which may be another one at the end than
    // at the start.
    if (player && player->AI) player->AI->Pausing = on;
  }
};

BattleHitPassiveTypeFilter FilterFor(const BuffLogicConf& conf) {
  using enum BattleHitPassiveTypeFilter;
  // Each kind of hit is filtered when its number is above zero: HitBack 1, HitFly 0 and HitArmor 2
  // give HitBack and HitArmor.
  return (conf.Int("HitBack") > 0 ? HitBack : None) | (conf.Int("HitFly") > 0 ? HitFly : None) |
         (conf.Int("HitArmor") > 0 ? HitArmor : None);
}

}  // namespace

// The plain kinds only switch flags on in the sums, so their order doesn't matter and several can
// overlap. A flag goes off when refreshAttr starts again from zero and no remaining buff sets it.
void AddControlKinds(BuffKindTable& kinds) {
  using Type = BuffLogicType;
  using Attr = PlayerBuffAttr&;

  kinds.AddSum(Type::Stun, [](const BuffLogic&, Attr sum) { sum.Stun = true; });
  kinds.AddSum(Type::LockInputAttack, [](const BuffLogic&, Attr sum) { sum.LockInputAttack = true; });
  kinds.AddSum(Type::LockInputMove, [](const BuffLogic&, Attr sum) { sum.LockInputMove = true; });
  kinds.AddSum(Type::StopAIBehit, [](const BuffLogic& logic, Attr sum) { sum.StopAIBehitProc |= FilterFor(*logic.Conf); })
      .Takes({"HitBack", "HitFly", "HitArmor"});
  // AttrCalc makes the manager refresh the sums when such a buff ends, which is what unlocks the
  // commands again.
  kinds
      .Add<BuffLogic_LockInputAttackUntilPress, BuffLogicFlag::AttrCalc | BuffLogicFlag::Update>(
          Type::LockInputAttackUntilPress)
      .Takes({"Delay"});
  kinds.Add<BuffLogic_ChangeAI>(Type::AI).Takes({"AI", "IsSurfix"});
  kinds.Add<BuffLogic_PauseAI>(Type::PauseAI);
}

}  // namespace zarn
