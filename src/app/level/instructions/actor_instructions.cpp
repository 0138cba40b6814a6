// What becomes of actors: their actions, AI, buffs, places and lives.
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/level_script/bll_container.h"
#include "app/battle/level_script/get_var_util.h"
#include "app/battle/map/follow.h"
#include "app/battle/map/stage_map_model.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_ai.h"
#include "app/battle/player/player_obj.h"
#include "app/level/instructions/level_instructions.h"
#include "app/level/instructions/line_tools.h"
#include "app/render/light/zarn_light.h"
#include "framework/debug/log_tool.h"
#include "host/utility/extension.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

using Status = BLLInstructionStatus;

// ---- Movement

// Walks somebody to an element. Another actor may have taken over his body meanwhile.
class BLLInstruction_MoveToTarget : public BLLInstruction_Implement {
 public:
  // Fails at once without an actor or a target. Otherwise it takes the first step right away, so
  // somebody who already stands there succeeds without waiting for an update.
  BLLInstructionStatus DoStart() override {
    m_actor = FirstOf(*m_parent, "ID");
    const Ptr<MapElement> target = ElementInStage(*m_parent, m_parent->GetParamString("TargetName"));
    if (!m_actor || !target) return Status::Fail;
    actorId = m_actor->UniqueId;
    m_targetPos = target->GetGlobalPosFp();
    // Its sign tells from which side he set out, which Step needs to notice that he went past.
    m_deltaX = m_targetPos.x - m_actor->PositionFp().x;
    return Step();
  }
  BLLInstructionStatus DoUpdate(Fp) override { return Step(); }
  void OnRecycle() override { m_actor = nullptr; }

 private:
  // Runs on the start and on each update: it keeps steering him until he has arrived, went past or
  // died. The direction is set anew each time, so he is turned towards the target even if
  // something else changed it.
  BLLInstructionStatus Step() {
    if (!m_actor || m_actor->UniqueId != actorId) return Status::Fail;
    const bool isDead = m_actor->Attr->IsHPZero();
    const Fp distance = m_targetPos.x - m_actor->PositionFp().x;
    // The product is negative once the target lies on his other side. If he started 5 away and is
    // now at -0.5, it is -2.5, and he has arrived even though a fast step carried him beyond
    // arriveDistance. A start right at the target gives 0, and then the distance decides alone.
    const bool isPast = distance * m_deltaX < Fp::Zero;
    if (!isDead && !isPast && Fp::Abs(distance) > arriveDistance) {
      m_actor->Input->ForceSetMoveDir({distance > Fp::Zero ? Fp::One : -Fp::One, Fp::Zero});
      return Status::Running;
    }
    m_actor->Input->ForceSetMoveDir({});  // the fallen may stand up again, and online `Clear` leaves it as it is
    if (isDead) return Status::Fail;
    m_actor->Input->Clear();
    // Puts him exactly on the target, which makes up for the rest of the way or for overshooting.
    // It sets the height too, while the walk only looked at x.
    m_actor->SetPositionFp(m_targetPos);
    return Status::Succ;
  }

  static inline const Fp arriveDistance = Fp::Point1 + Fp::Point02;
  Fp2 m_targetPos;
  Ptr<ActorBase> m_actor;
  int32_t actorId = 0;
  Fp m_deltaX;
};

// Puts the given actors on one and the same place. Only a missing target fails; an empty list
// still succeeds.
bool Transmit(Line line, const List<Ptr<ActorBase>>& actors) {
  const Ptr<MapElement> target = ElementInStage(line, line.GetParamString("TargetPoint"));
  if (!target) return false;
  const Fp2 place = target->GetGlobalPosFp();
  for (const Ptr<ActorBase>& actor : actors) {
    actor->SetPositionFp(line.GetParamFlag("SnapToGround") ? BattleUtils::SnapToGroundSimple(place) : place);
  }
  return true;
}

bool TurnFace(Line line, ActorBase& actor) {
  Fp direction;
  const auto mode = line.GetParamEnum<AIChangeFaceMode>("Mode");
  // When no direction can be worked out from the mode, the actor keeps the one he has and the line
  // fails.
  if (!ActorUtil::ChangeFaceModeToDir(&actor, mode, line.GetParamFlag("Invert"), direction)) return false;
  // Somebody in a passive state isn't turned unless "Force" is set to something other than 0.
  if (line.GetParamInt("Force") == 0 && ActorDefine::IsPassiveState(actor.ActionMgr->CurrentActionType())) return false;
  actor.SetDirFp(direction);
  return true;
}

// ---- Bullets, summons, deaths

bool SpawnBullet(Line line) {
  const Ptr<ActorBase> caster = FirstOf(line, "CasterID");
  if (!caster) return false;
  BattleBase::Cur->BulletMgr->CreateBulletByParams(caster, line.GetParamInt("BulletID"), line.GetParamPos("Pos"),
                                                   Extension::String2Fp2(line.GetParamString("Dir")),
                                                   line.GetParamFp("DamageScale"), line.GetParamString("Action"), {}, {});
  return true;
}

void ClearBullets(Line line, ActorBase& caster) {
  // The bullets are gathered in a list of their own first, so ending them doesn't disturb the
  // loop.
  const List<Ptr<BulletObj>> bullets = BattleBase::Cur->BulletMgr->GetBulletsByCasterAndActionGroupAndTag(
      &caster, line.GetParamString("ActionGroupName"), line.GetParamString("Tag"));
  for (const Ptr<BulletObj>& bullet : bullets) {
    if (bullet) bullet->DeactivateOnDeadEnd();
  }
}

void KillSummoned(Line line, PlayerObj& caster) {
  const bool areRemoved = line.GetParamFlag("Mode");
  // A copy on purpose of safety for the loop: removing a summon may change what the manager holds,
  // but not this list.
  const PlayerObjMgr::Actors summons = BattleBase::Cur->PlayerObjMgr->FindPlayersByCaster(&caster);
  for (const Ptr<ActorBase>& summon : summons) {
    if (!summon) continue;
    // With "Mode" on they are taken away at once. With it off they only lose their HP and stay in
    // the scene for now.
    if (areRemoved) summon->DeactivateOnDeadEnd();
    else summon->Attr->SetHP(Fp::Zero);
  }
}

// Empties the HP first and then reports the death itself, so the line can decide whether the logic
// and the script of dying run. Both run unless their parameter is 0. Only an "InstantRemove" of
// exactly 1 also takes the body away.
void Kill(Line line, PlayerObj& player) {
  player.Attr->SetHP(Fp::Zero);
  player.OnHPZero(line.GetParamInt("DieLogicEnable", 1) != 0, line.GetParamInt("DieScriptEnable", 1) != 0, nullptr);
  if (line.GetParamInt("InstantRemove") == 1) player.DeactivateOnDeadEnd();
}

// ---- Buffs and AI

void AddBuff(Line line, PlayerObj& player) {
  BuffAddConfigFp buff;
  buff.Idx = line.GetParamString("BuffIdx");
  buff.Duration = line.GetParamFp("Duration");
  buff.Strength = line.GetParamFp("Strength");
  buff.Stack = line.GetParamInt("Stack");
  player.BuffMgr->AddBuff(BuffStartParam(buff));
}

bool StopAI(Line, PlayerObj& player) {
  // Fails for somebody without a working AI and leaves his action alone.
  if (!player.AI || !player.AI->IsValid()) return false;
  player.StopAI(false);
  // He would otherwise remain in the action that he was in when the AI stopped.
  player.ActionMgr->ChangeAction("stand");
  return true;
}

BattleHoldLogicLevel HoldLevel(Line line) { return line.GetParamEnum<BattleHoldLogicLevel>("Hold"); }

// ---- Elements of the scene that belong to an actor

bool BindTarget(Line line) {
  const Ptr<MapElement> element = line.GetParamElement("Name");
  const Ptr<Follow> follower = element ? element->GetComponent<Follow>() : nullptr;
  const Ptr<ActorBase> actor = FirstOf(line, "ID");
  // Needs a Follow component on the element and a model on the actor. If one is missing the
  // follower keeps its former target.
  if (!follower || !actor || !actor->ActorModel) return false;
  follower->SetTarget(&actor->ActorModel->transform());
  return true;
}

// The child called "103501-red" for its skin, "103501", or the first one.
Ptr<Transform> ChildFor(const ActorBase& actor, Transform& root, bool checkSkin) {
  // Tries the names from the most exact to the least and stops at the first child that exists.
  // With the skin check off, or without a renderer, it starts at the plain id. The result is null
  // only if the root has no children.
  const std::string id = std::to_string(actor.BaseID());
  Ptr<Transform> child;
  if (checkSkin && actor.Renderer()) child = root.Find(id + "-" + actor.Renderer()->Skin());
  if (!child) child = root.Find(id);
  if (!child && root.childCount() > 0) child = root.GetChild(0);
  return child;
}

bool SwitchElements(Line line) {
  const Ptr<MapElement> root = line.GetParamElement("Root");
  const Ptr<ActorBase> actor = FirstOf(line, "ID");
  const Ptr<Transform> shown =
      root && actor ? ChildFor(*actor, root->transform(), line.GetParamInt("CheckSkin") != 0) : nullptr;
  // Leaves before the loop, so a failing line doesn't switch off what is shown now.
  if (!shown) return false;
  // Goes through the direct children and leaves on only the chosen one. Online, a child without a
  // light is skipped with a warning and keeps its state, and the line succeeds all the same.
  for (int i = 0; i < root->transform().childCount(); ++i) {
    GameObject& child = root->transform().GetChild(i)->gameObject();
    if (PvpDefine::IsOnlineMode() && !child.GetComponent<ZarnLight>()) {
      Moxa::Debug::LogTool::LogWarning("GamePlay", "only lights can be switched online: " + child.name());
    } else {
      child.SetActive(&child.transform() == shown);
    }
  }
  return true;
}

}  // namespace

// Ties each kind of instruction to the code that runs it and to the parameters it takes. Do hands
// over the bare line, so the code finds its own actors and "ID" stands among the parameters.
// ForActors and ForPlayers are told the parameter that picks the actors and hand one to the
// function, so Takes doesn't repeat it. Parameters that need a certain form carry an Is value, the
// others just a name.
void AddActorInstructions(InstructionKinds& kinds) {
  using Kind = BLLInstructionFunc;
  using Is = InstructionKinds::Is;

  kinds
      .Do(Kind::HoldLogic,
          [](Line line) {
            // Does nothing outside a battle.
            if (BattleBase::Cur) BattleBase::Cur->SetHoldLogic(HoldLevel(line));
          })
      .Takes({"Hold"});
  kinds
      .Do(Kind::ChangeActorZ,
          [](Line line) {
            for (const Ptr<ActorBase>& actor : line.GetParamPlayers("ActorId")) {
              Transform& place = actor->gameObject()->transform();
              // Only the depth changes. It goes through the transform because the actor's own
              // position has just x and y.
              place.SetPosition({place.position().x, place.position().y, line.GetParamFloat("ActorZ")});
            }
          })
      .Takes({"ActorId", {"ActorZ", Is::Number}});
  kinds.Do(Kind::SpawnBullet, SpawnBullet)
      .Takes({"CasterID", {"BulletID", Is::Bullet}, "Pos", {"Dir", Is::Pair}, {"DamageScale", Is::Number}, "Action"});
  kinds.ForActors(Kind::ClearBulletByCaster, "CasterID", ClearBullets).Takes({"ActionGroupName", "Tag"});
  kinds
      .ForActors(Kind::PlayerAct, "ID",
                 [](Line line, ActorBase& actor) { return actor.ActionMgr->ChangeAction(line.GetParamString("Action")); })
      .Takes({"Action", {"Force", Is::Whole}});

  kinds
      .ForActors(Kind::Move, "ID",
                 [](Line line, ActorBase& actor) {
                   // Sets the direction and is done, without waiting for a distance or an end. A
                   // "Dir" of 0 gives no direction.
                   actor.Input->ForceSetMoveDir({line.GetParamInt("Dir"), 0});
                 })
      .Takes({{"Dir", Is::Whole}});
  // A class instead of a function, as it goes on over many updates and has to remember its target.
  kinds.Add<BLLInstruction_MoveToTarget>(Kind::MoveToTarget).Takes({"ID", "TargetName"});
  kinds.ForActors(Kind::SetFace, "ID", TurnFace).Takes({"Mode", {"Invert", Is::Flag}, {"Force", Is::Whole}});
  kinds
      .ForActors(Kind::PlayerSetPos, "ID", [](Line line, ActorBase& actor) { actor.SetPositionFp(line.GetParamPos("Pos")); })
      .Takes({"Pos"});
  kinds
      .Do(Kind::TransmitToTargetPoint,
          [](Line line) {
            return BattleBase::Cur &&
                   Transmit(line, BLLInstruction_GetVarUtil::GetPlayersByParam("", &line));  // online all of them
          })
      .Takes({"TargetPoint", {"SnapToGround", Is::Flag}});
  kinds
      .Do(Kind::MonsterTransmitToTargetPoint,
          [](Line line) {
            if (!BattleBase::Cur) return false;
            PlayerObjMgr::Actors found = BattleBase::Cur->PlayerObjMgr->FindPlayersByTag(line.GetParamString("Tag"));
            // Only the first one with the tag is moved. The list is a copy, so cutting it short
            // doesn't touch the manager's. If nobody is found the line still succeeds, as long as
            // the target exists.
            if (!found.empty()) found.resize(1);
            return Transmit(line, found);
          })
      .Takes({"Tag", "TargetPoint", {"SnapToGround", Is::Flag}});

  kinds.ForPlayers(Kind::AddBuff, "ID", AddBuff)
      .Takes({{"BuffIdx", Is::Buff}, {"Duration", Is::Number}, {"Strength", Is::Number}, {"Stack", Is::Whole}});
  kinds
      .ForPlayers(Kind::RemoveBuff, "ID",
                  [](Line line, PlayerObj& player) { player.BuffMgr->Remove(line.GetParamString("BuffIdx")); })
      .Takes({{"BuffIdx", Is::Buff}});
  kinds
      .ForPlayers(Kind::SetFaction, "ID",
                  [](Line line, PlayerObj& player) { player.ChangeFaction(line.GetParamInt("Faction")); })
      .Takes({{"Faction", Is::Whole}});
  kinds.ForPlayers(Kind::KillSummoned, "ID", KillSummoned).Takes({"Mode"});
  // Uses Do to decide the result for the whole group: it succeeds once "ID" finds anybody, even if
  // some of them are no players and are passed over.
  kinds
      .Do(Kind::KillPlayers,
          [](Line line) {
            const auto actors = line.GetParamPlayers("ID");
            for (const Ptr<ActorBase>& actor : actors) {
              if (const Ptr<PlayerObj> player = actor ? actor->AsPlayer() : nullptr) Kill(line, *player);
            }
            return !actors.empty();
          })
      .Takes({"ID", {"InstantRemove", Is::Whole}, {"DieLogicEnable", Is::Whole}, {"DieScriptEnable", Is::Whole}});

  kinds
      .ForPlayers(Kind::PlayerStartAI, "ID",
                  [](Line line, PlayerObj& player) {
                    player.StartAI(line.GetParamString("AI"), false, line.GetParamFlag("ChangeDefaultAI"));
                  })
      .Takes({{"AI", Is::BehaviourTree}, {"ChangeDefaultAI", Is::Flag}});
  kinds.ForPlayers(Kind::PlayerStopAI, "ID", StopAI);

  kinds.Do(Kind::BindTarget, BindTarget).Takes({"ID", "Name"});
  kinds.Do(Kind::ActorElementSwitch, SwitchElements).Takes({"ID", "Root", {"CheckSkin", Is::Whole}});
}

}  // namespace zarn
