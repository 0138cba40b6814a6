// The scene around the fight: bounds, camera, effects, moving parts, calls of scripts, and how the fight ends.
#include <algorithm>

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/camera/camera_effects.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/level_script/bll_container.h"
#include "app/battle/level_script/bll_defines.h"
#include "app/battle/level_script/bll_script_manager.h"
#include "app/battle/level_script/trigger_region.h"
#include "app/battle/map/stage_map_model.h"
#include "app/battle/player/player_obj.h"
#include "app/input/game_input_manager.h"
#include "app/level/instructions/level_instructions.h"
#include "app/level/instructions/line_tools.h"
#include "app/ui/window/ui_manager.h"
#include "app/vfx/vfx_effect_hub.h"
#include "engine/core/text.h"
#include "host/utility/extension.h"
#include "math/physics/layer_helper.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

using Status = BLLInstructionStatus;

// ---- Bounds, and how the fight ends

bool ChangeSceneBounds(Line line) {
  // A missing battle is the one case that gives false.
  if (!BattleBase::Cur) return false;
  const std::string place = line.GetParamString("Pos");
  const bool isRegion = place.starts_with(BLLDefines::PosRegionTypeNamePrefix);
  // The prefix marks a region and is cut off before the lookup. The cast gives null when the
  // region is of another type than BoundsRegion.
  const auto region = isRegion ? Cast<BoundsRegion>(RegionInStage(line, RegionName(place))) : nullptr;
  // A place that isn't a region with bounds changes nothing, yet the line counts as done.
  if (!region) return true;
  BattleBase::Cur->SetCamAndPlayerBoundsRegion(region->GetGlobalRectFp(), true, region->CameraBoundsOffsetXXYY);
  BattleBase::Cur->SetAirWallFXEnable(false, false, region->EnablePlayerCollisionFX, true);
  return true;
}

// Counts just main heroes that are their own root caster, so a player object that stems from
// another caster can't keep the team alive. One hero with health left is enough.
bool IsAnyHeroAlive(const BattleBase& battle) {
  return std::ranges::any_of(battle.PlayerObjMgr->ActorList, [](const Ref<ActorBase>& actor) {
    const Ptr<PlayerObj> player = actor->AsPlayer();
    return player && player->PlayerObjType == PlayerObjType::MainHero && player->RootCaster() == player &&
           !player->Attr->IsHPZero();
  });
}

// The dead don't win.
bool EndFight(Line line, bool isTeam, void (BattleBase::*win)()) {
  // Shared by EndLevel and JumpOn, which differ in the team rule and in the member function passed
  // as win. The result says that there was a battle, not that it was won: a refused win triggers
  // nothing and still returns true.
  const Ptr<BattleBase> battle = BattleBase::Cur;
  if (!battle) return false;
  // A loss needs no check of who is alive. For a win, a team needs one living hero, while a single
  // player must not be at zero health. A battle without PlayerSelf may be won in the single case.
  if (!line.GetParamFlag("Win")) {
    battle->TriggerBattleLose();
  } else if (isTeam ? IsAnyHeroAlive(*battle) : !battle->PlayerSelf || !battle->PlayerSelf->Attr->IsHPZero()) {
    ((*battle).*win)();
  }
  return true;
}

bool EndLevel(Line line) {
  // Local co-op counts as a team as well, so the level can be won while PlayerSelf is dead, as
  // long as another main hero lives.
  const bool isTeam = PvpDefine::IsOnlineMode() || (BattleBase::Cur && BattleBase::Cur->IsLocalCoopMode);
  return EndFight(line, isTeam, &BattleBase::TriggerBattleWin);
}
bool JumpOn(Line line) { return EndFight(line, PvpDefine::IsOnlineMode(), &BattleBase::TriggerBattleJump); }

// ---- Camera

Ptr<CameraDirector> Director() { return BattleBase::Cur ? BattleBase::Cur->CameraDirector() : nullptr; }

// False means that there is no battle or no director, and then nothing shakes.
bool ShakeCamera(Line line) {
  const Ptr<CameraDirector> director = Director();
  if (director)
    director->Shaker->Shake(1, line.GetParamFloat("Duration"), Extension::String2Vector2(line.GetParamString("Magnitute")));
  return static_cast<bool>(director);
}

// ---- Effects

Vector2 ScaleOf(Line line) {
  const std::string scale = line.GetParamString("Scale");
  // An empty scale means natural size. Parsing the empty text instead would leave the size to
  // String2Vector2.
  return scale.empty() ? Vector2{1, 1} : Extension::String2Vector2(scale);
}

// Starts an effect and, if WaitEnd is set, holds the script until it is over. The effect is kept
// in efo between DoStart and the updates.
class BLLInstruction_SpawnEffect : public BLLInstruction_Implement {
 public:
  BLLInstructionStatus DoStart() override {
    efo = Play(*m_parent);
    // Covers every way in which Play comes back empty: no window manager, no battle scene, or an
    // effect that didn't start.
    if (!efo) return Status::Fail;
    return m_parent->GetParamFlag("WaitEnd") ? Status::Running : Status::Succ;
  }
  // The effect is over when its object is gone or no longer active and enabled.
  BLLInstructionStatus DoUpdate(Fp) override { return efo && efo->isActiveAndEnabled() ? Status::Running : Status::Succ; }
  // Drops the reference, so that a recycled instruction doesn't hold on to the effect of its last
  // run.
  void OnRecycle() override { efo = nullptr; }

 private:
  static Ptr<VFXEffectHub> Play(Line line) {
    const std::string effect = line.GetParamString("Res");
    // A full-screen effect belongs to the windows, so it needs no battle, and Pos, Scale, Rotate
    // and Duration aren't read for it.
    if (line.GetParamFlag("FullScreen")) {
      const auto windows = Moxa::UI::UIManager::Instance();
      return windows ? windows->PlayFullScreenEffect(effect) : nullptr;
    }
    if (!BattleBase::Cur || !BattleBase::Cur->BattleScene) return {};
    const Fp2 place = line.GetParamPos("Pos");
    const Vector2 scale = ScaleOf(line);
    return BattleBase::Cur->BattleScene->StartSceneEffect(effect, static_cast<float>(place.x), static_cast<float>(place.y),
                                                          scale.x, scale.y, line.GetParamFloat("Rotate"),
                                                          line.GetParamFloat("Duration"));
  }

  Ptr<VFXEffectHub> efo;
};

bool StartActorEffect(Line line, ActorBase& actor) {
  const Ptr<ActorEffectMgr> effects = actor.EffectMgr();
  const std::string effect = line.GetParamString("Res");
  // With CheckExistingByName an effect of the same name that is already there blocks a second one,
  // and the result is false.
  if (!effects || (line.GetParamFlag("CheckExistingByName") && effects->FindEffectByName(effect))) return false;
  const Vector2 scale = ScaleOf(line);
  // The offset is written relative to the actor, so it is turned into global directions before it
  // is added to the bind position.
  const Fp2 offset =
      actor.TransformDirToGlobal(PvpDefine::GetFp2Safe(Extension::String2Vector2(line.GetParamString("Offset"))));
  const Fp2 anchor = actor.GetGlobalPosByBindPosType(line.GetParamEnum<ActorBindPos>("Bind"));
  // The scale stretches the offset as well as the effect, so that both keep their proportions.
  // With the anchor at x 10, a turned offset of 2 and a scale of 1.5, the effect starts at 10 + 2
  // * 1.5 = 13.
  const Vector2 place{static_cast<float>(anchor.x) + static_cast<float>(offset.x) * scale.x,
                      static_cast<float>(anchor.y) + static_cast<float>(offset.y) * scale.y};
  using Layer = LayerHelper::ESortingLayer;
  // MidActor is the layer when the line gives none.
  const auto layer = static_cast<int32_t>(line.GetParamEnum<Layer>("SortingLayer", Layer::MidActor));
  return static_cast<bool>(effects->StartEffect(effect, place, scale, 0, layer, 0, true, ActorHitEffectCheck::All));
}

void Vibrate(Line line) {
  const auto input = GameInputManager::Instance();
  // Without an input manager or a vibration runner the line is passed over silently.
  if (!input || !input->VibrationRunner()) return;
  const auto channel = static_cast<IVibrationRunner::Channel>(line.GetParamInt("Channel"));
  input->VibrationRunner()->Execute(0, channel, line.GetParamString("Id"));
}

// ---- Parts of the scene

// Shows or hides elements, for good or for a while.
class BLLInstruction_SceneShowHideElement : public BLLInstruction_Implement {
 public:
  // Duration says how long the change lasts, CD how long the instruction runs at least. A duration
  // of zero or less makes the change permanent, and isLimited records that before the countdown
  // starts. With both at zero it ends right here.
  BLLInstructionStatus DoStart() override {
    cdRemain = m_parent->GetParamFp("CD");
    durRemain = m_parent->GetParamFp("Duration");
    isLimited = durRemain > Fp::Zero;
    Show(m_parent->GetParamFlag("Active"));
    return IsOver() ? Status::Succ : Status::Running;
  }
  BLLInstructionStatus DoUpdate(Fp dt) override {
    cdRemain -= dt;
    durRemain -= dt;
    // Puts the opposite state in place once; clearing isLimited keeps later updates from doing it
    // again. With Duration 2 and CD 5 the elements flip back at 2 seconds and the instruction ends
    // at 5.
    if (isLimited && durRemain <= Fp::Zero) {
      isLimited = false;
      Show(!m_parent->GetParamFlag("Active"));
    }
    return IsOver() ? Status::Succ : Status::Running;
  }

 private:
  // Both times must have run out, so the longer one decides. Ending on CD alone could skip the
  // flip back.
  bool IsOver() const { return cdRemain <= Fp::Zero && durRemain <= Fp::Zero; }
  void Show(bool isShown) {
    if (!BattleBase::Cur || !Root() || !Root()->StageMapModel) return;
    // The names are resolved anew on each call, so the flip back acts on the elements that match
    // at that moment.
    for (const Ptr<MapElement>& element : m_parent->GetParamElements("Name")) {
      if (!element) continue;
      element->gameObject().SetActive(isShown);
      element->SyncPhysicsActive(isShown);
    }
  }

  Fp cdRemain, durRemain;
  bool isLimited = false;
};

// Plays one animation on the named elements and can wait for the slowest. PlayAnimation returns a
// duration for each element, and the largest becomes the limit that DoUpdate counts towards.
class BLLInstruction_MapElementPlayAnimation : public BLLInstruction_Implement {
 public:
  BLLInstructionStatus DoStart() override {
    const BLLInstruction& line = *m_parent;
    const auto elements = m_parent->GetParamElements("Name");
    const std::string animation = line.GetParamString("Animation");
    const auto mode = static_cast<MapElementAnimationMode>(line.GetParamInt("Immediate"));
    const Fp duration = DurationOf(elements, animation);
    // Both are cleared before the loop, because std::max would otherwise keep a longer duration
    // from an earlier run.
    m_TimeCur = m_AnimationDuration = {};
    for (const Ptr<MapElement>& element : elements) {
      if (element) m_AnimationDuration = std::max(m_AnimationDuration, element->PlayAnimation(animation, mode, duration));
    }
    // A name that matches nothing fails, whether or not Wait is set.
    if (elements.empty()) return Status::Fail;
    return line.GetParamFlag("Wait") ? Status::Running : Status::Succ;
  }
  BLLInstructionStatus DoUpdate(Fp dt) override {
    m_TimeCur += dt;
    return m_TimeCur < m_AnimationDuration ? Status::Running : Status::Succ;
  }

 private:
  // That of the longest way, when they move at a given speed.
  Fp DurationOf(const List<Ptr<MapElement>>& elements, const std::string& animation) const {
    constexpr Fp slowest = Fp::Point001;
    const Fp speed = m_parent->GetParamFp("RefSpeed", Fp::One);
    // Without the flag, or with a speed too close to zero to divide by, the written Duration
    // applies.
    if (!m_parent->GetParamFlag("CalcDurationByDistance") || speed <= slowest) return m_parent->GetParamFp("Duration");
    Fp farthest;
    for (const Ptr<MapElement>& element : elements)
      farthest = std::max(farthest, element->EstimateAnimationMoveDistance(animation));
    // The result goes to the nearer elements too. A farthest way of 10 at a speed of 2 gives 5
    // seconds for the whole group.
    return farthest / speed;
  }

  Fp m_AnimationDuration, m_TimeCur;
};

// Asked on updates, since the start just returns Running. A missing region, or one that isn't a
// TriggerRegion, fails instead of waiting forever.
Status WaitForRegion(Line line) {
  const auto region = Cast<TriggerRegion>(RegionInStage(line, RegionName(line.GetParamString("Pos"))));
  if (!region) return Status::Fail;
  // Inside false turns the wait around: it ends as soon as the region isn't triggering.
  return region->IsTriggering == line.GetParamFlag("Inside") ? Status::Succ : Status::Running;
}

// ---- Calls of scripts

bool RunScript(Line line) {
  const std::string function = line.GetParamString("Func");
  if (function.empty()) return false;
  // What the script returns is stored as the result of the line.
  line.SetReturnValue(BLLScriptManager::Call(&line, function, line.GetParamString("Params")));
  return true;
}

// Calls a script function Count times, Interval apart. The first call comes with the first update,
// not in DoStart.
class BLLInstruction_ScriptRepeat : public BLLInstruction_Implement {
 public:
  BLLInstructionStatus DoStart() override {
    m_curCount = 0;
    m_curTime = {};
    return Status::Running;
  }
  BLLInstructionStatus DoUpdate(Fp dt) override {
    const std::string function = m_parent->GetParamString("Func");
    if (function.empty()) return Status::Fail;
    m_curTime += dt;
    // Due times are counted from the start, so late frames don't add up. With Interval 1 and steps
    // of 0.4 the calls fall at 0.4, 1.2 and 2.0, against due times of 0, 1 and 2. One update makes
    // at most one call, so after a long frame the missed ones follow in the next updates.
    if (m_curTime < m_parent->GetParamFp("Interval") * Fp(m_curCount)) return Status::Running;
    ++m_curCount;
    // {Time} in the parameters is replaced by the time since the start, not by the time since the
    // last call.
    const std::string parameters = Replace(m_parent->GetParamString("Params"), "{Time}", m_curTime.ToString());
    m_parent->SetReturnValue(BLLScriptManager::Call(m_parent, function, parameters));
    // Tested after the call, so a Count of zero or less still gives one call.
    return m_curCount >= m_parent->GetParamInt("Count") ? Status::Succ : Status::Running;
  }

 private:
  int32_t m_curCount = 0;
  Fp m_curTime;
};

// Asks the scripts again and again whether the player has used something. Online nobody waits for what only one client
// knows.
class BLLInstruction_AwaitInteractDown : public BLLInstruction_Implement {
 public:
  BLLInstructionStatus DoStart() override {
    m_curTime = {};
    return Ask();
  }
  BLLInstructionStatus DoUpdate(Fp dt) override {
    m_curTime += dt;
    // The timer restarts from zero and the excess is dropped, so Interval 0.5 with steps of 0.2
    // asks about every 0.6 seconds.
    if (m_curTime >= m_parent->GetParamFp("Interval")) {
      m_curTime = {};
      return Ask();
    }
    // Between two questions the line's result is set to false, so it doesn't show an older answer.
    m_parent->SetReturnValue(false);
    return Status::Running;
  }

 private:
  BLLInstructionStatus Ask() {
    // Online the left side is already true, so the script isn't called and the instruction
    // succeeds at its start. Offline a whole number other than 0 means yes.
    const bool isDown =
        PvpDefine::IsOnlineMode() || WholeNumber(BLLScriptManager::Call(m_parent, "AwaitInteractDown", "")) != 0;
    m_parent->SetReturnValue(isDown);
    return isDown ? Status::Succ : Status::Running;
  }

  Fp m_curTime;
};

}  // namespace

// Instructions that need time are classes or a pair of functions; the rest finish in one call. The
// ones that depend on a battle check BattleBase::Cur first, since a script line may run without
// one.
void AddSceneInstructions(InstructionKinds& kinds) {
  using Kind = BLLInstructionFunc;
  using Is = InstructionKinds::Is;

  kinds.Do(Kind::ChangeSceneBounds, ChangeSceneBounds).Takes({"Pos"});
  kinds.Do(Kind::ClearSceneBounds, [](Line) {
    if (BattleBase::Cur) BattleBase::Cur->ClearCamAndPlayerBoundsRegion();
    return static_cast<bool>(BattleBase::Cur);
  });
  kinds.Do(Kind::LevelResult, EndLevel).Takes({{"Win", Is::Flag}});
  kinds.Do(Kind::JumpTo, JumpOn).Takes({{"Win", Is::Flag}});

  kinds.Do(Kind::CameraTeleportToTarget, [](Line) {
    if (Director()) Director()->TeleportToTarget();
    return static_cast<bool>(Director());
  });
  kinds.Do(Kind::CameraShake, ShakeCamera).Takes({{"Magnitute", Is::Pair}, {"Duration", Is::Number}});
  kinds
      .Do(Kind::CameraCodeControl,
          [](Line line) {
            // The parameter says Close while Toggle gets the opposite, so 0 passes true and other
            // numbers pass false.
            if (Director()) Director()->Toggle(line.GetParamInt("Close") == 0);
          })
      .Takes({{"Close", Is::Whole}});
  kinds.Do(Kind::CameraReset, [](Line) {
    if (CameraDirector::Cur) CameraDirector::Cur->ResetMotorPos();
  });
  kinds.Do(Kind::SceneSlowMotion, [](Line) {}).TakesAll();

  kinds.Add<BLLInstruction_SpawnEffect>(Kind::SpawnEffect)
      .Takes({"Res",
              "Pos",
              {"Rotate", Is::Number},
              {"Scale", Is::Pair},
              {"Duration", Is::Number},
              {"WaitEnd", Is::Flag},
              {"FullScreen", Is::Flag}});
  kinds
      .Do(Kind::RemoveEffect,
          [](Line line) {
            if (!BattleBase::Cur || !BattleBase::Cur->BattleScene) return;
            BattleBase::Cur->BattleScene->StopSceneEffectByName(line.GetParamString("Res"), line.GetParamFlag("Immediate"));
          })
      .Takes({"Res", {"Immediate", Is::Flag}});
  // ForActors is given the name of the actor parameter itself, which is why ActorId isn't listed
  // in Takes. StartActorEffect gets the actor as a reference and doesn't look it up.
  kinds.ForActors(Kind::PlayerSpawnEffect, "ActorId", StartActorEffect)
      .Takes({"Res", {"Offset", Is::Pair}, {"Scale", Is::Pair}, "Bind", {"CheckExistingByName", Is::Flag}, "SortingLayer"});
  kinds
      .Do(Kind::PlayerRemoveEffect,
          [](Line line) {
            for (const Ptr<ActorBase>& actor : line.GetParamPlayers("ActorId")) {
              // One actor without effects doesn't keep the others from being handled.
              if (!actor || !actor->EffectMgr()) continue;
              actor->EffectMgr()->StopEffect(line.GetParamString("Res"), line.GetParamFlag("Immediate"));
            }
          })
      .Takes({"ActorId", "Res", {"Immediate", Is::Flag}});
  kinds.Do(Kind::JoystickVibrate, Vibrate).Takes({{"Channel", Is::Whole}, "Id"});

  kinds.Add<BLLInstruction_SceneShowHideElement>(Kind::SceneShowHideElement)
      .Takes({"Name", {"Active", Is::Flag}, {"Duration", Is::Number}, {"CD", Is::Number}});
  kinds.Add<BLLInstruction_MapElementPlayAnimation>(Kind::MapElementPlayAnimation)
      .Takes({"Name",
              "Animation",
              {"Wait", Is::Flag},
              {"CalcDurationByDistance", Is::Flag},
              {"Immediate", Is::Whole},
              {"Duration", Is::Number},
              {"RefSpeed", Is::Number}});
  kinds
      .Do(Kind::MapElementPauseAnimation,
          [](Line line) {
            const auto elements = line.GetParamElements("Name");
            // Just the exact text "Pause" pauses; other values, the empty one included, let the
            // animation go on.
            for (const Ptr<MapElement>& element : elements)
              element->SetAnimationPause(line.GetParamString("Pause") == "Pause");
            return !elements.empty();
          })
      .Takes({"Name", "Pause"});
  kinds
      .Do(
          Kind::WaitPlayerInRegion, [](Line) { return Status::Running; }, WaitForRegion)
      .Takes({"Pos", {"Inside", Is::Flag}});

  // Notes within a script: they do nothing and may carry whatever parameters their author likes.
  kinds.Do(Kind::Comment, [](Line) {}).TakesAll();
  kinds.Do(Kind::ScriptRun, RunScript).TakesAll();
  kinds.Add<BLLInstruction_ScriptRepeat>(Kind::ScriptRepeat).TakesAll();
  kinds.Add<BLLInstruction_AwaitInteractDown>(Kind::AwaitInteractDown).Takes({{"Interval", Is::Number}});
}

}  // namespace zarn
