/*
 * Puts one-line scripts through a small staged battle and compares how the line ended, its answer,
 * the script functions it called and, for many, the state it left behind. Stage builds actors,
 * regions, stories and stub functions, and its Do runs one line in a list made for it. The table's
 * cases share a single Stage, so their order matters: the hero walks back to 0 before the regions
 * around 0 are asked about, and the killing comes after the counts of the living. The other tests
 * take a fresh Stage for online play and for the ways parameters name actors and places.
 */
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_statistic.h"
#include "app/battle/level_script/get_var_util.h"
#include "app/battle/level_script/trigger_region.h"
#include "app/battle/map/fixed_twins.h"
#include "app/battle/map/follow.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_ai.h"
#include "app/cinema/aside/aside_manager.h"
#include "app/cinema/cinema_manager.h"
#include "app/level/bench.h"
#include "engine/anim/animation_frame.h"
#include "engine/anim/timeline/timeline_director.h"
#include "math/online_battle.h"

namespace zarn {
namespace {

// A hero at 0, a monster tagged "fox" at 3, and a few things to work with.
class Stage : public LevelBench {
 public:
  // Actors come first, then the stub functions, then the map elements, and the battle starts when
  // all of them are there. Names and positions given here are what the cases refer to, so moving
  // an element can change the outcome of several of them.
  Stage() {
    hero = Hero(0);
    fox = Monster(3, Fp::Point05, "fox");
    fox->TagMgr->AppendTag("fox");
    // These functions stand in for the ones a line would call by name. They write down their own
    // name and the text they got, so a case can compare the exact argument text, quotes and
    // escapes included.
    for (const char* name :
         {"BattleTeleport", "SaveAvatarSpot", "BattleUIHideBossHP", "SetHiddenUI", "ShowMessageTipWithAudioParam",
          "ChangeSkin", "BattleMorvePlayBubbleDlg", "BattleMorveAddPackageItem", "BattleMorveSetPackageItem",
          "BattleMorveSwitchScene", "BattleUIShowBossHP"}) {
      // The comma notes the call first and then returns an empty Any, which is why the cases for
      // these functions expect the answer 0. Capturing by copy is enough, since the names are
      // literals that outlive the loop.
      Function(name, [=](const std::string& text) { return Bench::Note(std::string(name) + "(" + text + ")"), Any(); });
    }
    // The fraction is there on purpose for the case with Min=2 and Max=2: 2.5 itself would lie
    // above 2, so the expected answer 1 needs it cut down to 2 before the comparison.
    Function("GetDeadCount", [](const std::string&) { return Any(2.5); });
    // A number given as text. The cases ask for 7 to 9, which holds, and for 8 to 9, which has to
    // fail, so the text must be read as the number 7.
    Function("BattleMorveGetPackageItemNum", [](const std::string&) { return Any("7"); });
    // With downAt at 0 this is true from the first question on. A test that wants nobody to press
    // anything sets downAt to a frame it doesn't reach.
    Function("AwaitInteractDown", [this](const std::string&) { return Any(frame >= downAt); });
    // The trigger is off at the start, so "opened" is noted when a case changes its status and not
    // while the stage settles. The two children are there for ActorElementSwitch, which has to
    // choose between them by name.
    door = Add("{name: 'Door', components: [{$type: 'MapElement', m_type: 'Organ'}, {$type: 'Follow'}, {$type: "
               "'BLLTrigger', StartEnable: false}, "
               "{$type: 'BLLInstructionComp', Lines: ['ScriptRun Func=note;Params=opened']}], "
               "children: [{name: 'other'}, {name: '103501'}]}")
               ->GetComponent<MapElement>();
    // Gate has no transform of its own and so lies around 0, where the hero stands when the region
    // cases run.
    Add("{name: 'Gate', components: [{$type: 'TriggerRegion', m_width: 4, m_height: 4}]}");
    // Far is 1 wide at 90, so the hero at 0 is outside: the question about it succeeds with the
    // answer 0, while an unknown name makes the line fail.
    Add("{name: 'Far', components: [{$type: 'TriggerRegion', m_width: 1, m_height: 1}], transform: {localPosition: [90, 0, "
        "0]}}");
    // The width of 20 is below the 30 that the cases compare with: move bounds narrower than 30
    // show that Hall is in force, wider ones that it has been cleared again.
    Add("{name: 'Hall', components: [{$type: 'BoundsRegion', m_width: 20, m_height: 20}]}");
    // Two fixed monsters, the first with the tag "cub" and the second with none. In batches of one
    // they come one after the other, which leaves the untagged one waiting in between. Naming
    // their group twice counts them twice: "7,7" gives 2 + 2 = 4.
    Add("{name: 'Nest', transform: {localPosition: [6, 1, 0]}, components: [{$type: 'SpawnRegion', FixedSpawnList: ["
        "{MonsterID: 900001, Tag: 'cub'}, {MonsterID: 900001}]}]}");
    // Yard provides places, and the monsters are chosen by category within the score of the line.
    // For a score of 30 the case expects three of them.
    Add("{name: 'Yard', transform: {localPosition: [12, 1, 0]}, components: [{$type: 'SpawnRegion', m_width: 4, GenPosType: "
        "'Grid', "
        "WorkMode: 'PositionProvider', MonsterCates: ['small']}]}");
    // A grid without columns has no place to offer. The line gets the same score of 30 as the one
    // for Yard, so its failure comes from the region.
    Add("{name: 'Void', components: [{$type: 'SpawnRegion', GenPosType: 'Grid', GridXCount: 0, WorkMode: "
        "'PositionProvider', MonsterCates: ['small']}]}");
    // The score for this region is written as "20 + 5" in its case, so the parameter has to be
    // worked out as a sum and not read as a plain number.
    Add("{name: 'Fen', transform: {localPosition: [-12, 1, 0]}, components: [{$type: 'SpawnRegionByPoolAndScore', m_width: "
        "8, m_height: 4, "
        "RandCates: ['big']}, {$type: 'StageSpawnPointsCache', SpawnPoints: [{Pos: [-13, 0.05], Flags: 'Ground'}]}]}");
    // One element carries the film, its control and a dialogue tree, so the cinema, movie and
    // aside cases can all use the name Story. Door has none of these parts and serves as the
    // element that exists but can't be played.
    const auto stories =
        Add("{name: 'Story', components: [{$type: 'MapElement', m_type: 'Movie'}, {$type: 'SonavoxMovieAssistScene'}, "
            "{$type: 'TimelineDirector'}, {$type: 'CinemaControl', Director: '@Story'}, {$type: "
            "'ZarnDialogueTreeController'}]}");
    // With 0.2 seconds the film is still playing after the 2 frames of the first PlayCinema case
    // and has gone after the 20 of the second.
    stories->GetComponent<TimelineDirector>()->asset = Read<Timeline>("{duration: 0.2}");
    // A single statement is enough for an aside that plays for a while and then stops by itself,
    // which the two WaitAsideStop cases watch after 3 and after 310 frames.
    stories->GetComponent<ZarnDialogue::ZarnDialogueTreeController>()->SetGraphAsset(
        Read<ZarnDialogue::ZarnDialogueTree>("{nodes: [{$type: 'ZarnStatementNode', Uid: 1}]}"));
    films = GameObject::Create("Films")->AddComponent<CustomTimeline::CinemaManager>();
    const auto narrator = GameObject::Create("Narration");
    narration = narrator->AddComponent<AsideManager>();
    narration->mainDialogController = narrator->AddComponent<ZarnDialogue::ZarnDialogueTreeController>();
    narration->Init();
    // The map, the stories and the narration are in place before the battle starts, and ten frames
    // pass before a test gets the stage.
    battle->BattleStart();
    Frame(10);
    // Drops what the setup has logged. The JumpTo case searches the log for its own message, so
    // nothing from before the cases should be in there.
    TakeLog();
  }

  // "Succ 1 note note": how a line ended, its answer, and what it called.
  std::string Do(const std::string& line, int frames) {
    // Run already makes the first pass through the list, so a line that ends at once has its
    // result with no frame at all, and the frames below come on top of that pass.
    const Ptr<BLLInstructionComp> list = Run("List", {line});
    Frame(frames);
    // This refers into the list, so the status and the answer have to be copied into the text
    // before the list is destroyed.
    const BLLInstruction& done = *list->InstructionList[0];
    std::string result = EnumName(done.Status) + " " + std::to_string(done.ReturnValue);
    // Taking the notes also empties them, so a call shows up in the case that made it. For
    // ScriptRepeat with {Time} the result "Succ 0 0" is the answer 0 followed by the noted time 0.
    if (const std::string notes = TakeNotes(); !notes.empty()) result += " " + notes;
    // A line that is still Running goes with its list and can't act during the next case, which
    // uses the name "List" again. What it has done to the stage stays, such as a film it has
    // started.
    GameObject::DestroyImmediate(&list->gameObject());
    return result;
  }

  Ptr<PlayerObj> hero, fox;
  Ptr<MapElement> door;
  Ptr<CustomTimeline::CinemaManager> films;
  Ptr<AsideManager> narration;
  // The frame from which AwaitInteractDown finds the button pressed.
  int downAt = 0;

 private:
  // Builds an asset from lenient JSON, which allows the unquoted names and single quotes used
  // here. Timelines and dialogue trees are made this way and then handed to the components of
  // Story.
  template <class T> static Ref<T> Read(std::string_view text) {
    DataReader reader("test");
    const auto asset = reader.Create<T>(Json::Parse(text, Json::Mode::Lenient));
    // A misspelt or unreadable entry has to stop the test here, before OnLoaded works on an asset
    // that was read in part.
    reader.ThrowProblems();
    asset->OnLoaded();
    return asset;
  }

  // As a member it exists before the constructor's body runs its first frames, and it is gone
  // before the LevelBench it works with.
  AnimationFrame animation;
};

// One script line and what is expected of it. A case may build on the ones before: CheckPlayerBuff
// finds "burn" because AddBuff has just put it there, and RecoverAside fails until an aside has
// been played by name.
struct Case {
  std::string line;
  // The full text Do returns: status, answer and notes. Many lines simply succeed without an
  // answer, hence the default.
  std::string result = "Succ 0";
  // Looks at the stage after the line's list has been destroyed, so it sees effects that outlast
  // the list. Left null, the result and the absence of errors are the whole check.
  std::function<bool(Stage&)> holds = nullptr;
  // Frames to run after the first pass. Timed lines appear twice to catch both sides of the limit:
  // a wait of 0.05 seconds is Running after 2 frames and done after 4.
  int frames = 0;
};

// What ends the fight or somebody's life stands last.
const Case cases[] = {
    {"Comment anything=goes"},
    {"Log"},
    {"SceneSlowMotion"},
    {"MobileVibrate Clip=short"},
    {"Wait Sec=0.05", "Running 0", nullptr, 2},
    {"Wait Sec=0.05", "Succ 0", nullptr, 4},

    // Actors
    {"HoldLogic Hold=1", "Succ 0",
     [](Stage& s) { return s.battle->HoldLogic == BattleHoldLogicLevel::HoldLogicExceptMove; }},
    {"HoldLogic Hold=None", "Succ 0", [](Stage& s) { return s.battle->HoldLogic == BattleHoldLogicLevel::None; }},
    {"ChangeActorZ ActorZ=1.5", "Succ 0", [](Stage& s) { return s.hero->gameObject()->transform().position().z == 1.5f; }},
    {"PlayerAct ID=tag:fox;Action=bite", "Succ 0", [](Stage& s) { return s.fox->ActionMgr->CurrentActionName() == "bite"; }},
    {"PlayerAct ID=tag:fox;Action=fly", "Fail 0"},
    {"PlayerAct ID=tag:owl;Action=bite", "Fail 0"},
    {"Move ID=tag:fox;Dir=-1", "Succ 0", [](Stage& s) { return s.fox->Input->GetMoveDirSimple().x == -1; }},
    {"Move ID=tag:fox;Dir=0"},
    {"PlayerSetPos ID=tag:fox;Pos=5,0.05", "Succ 0", [](Stage& s) { return s.fox->PositionFp().x == 5; }},
    {"PlayerSetPos ID=tag:fox;Pos=Region:Nest", "Succ 0", [](Stage& s) { return s.fox->PositionFp().x == 6; }},
    {"SetFace ID=tag:fox;Mode=GlobalRight;Force=1", "Succ 0", [](Stage& s) { return s.fox->DirFp() == 1; }},
    {"SetFace ID=tag:fox;Mode=GlobalRight;Invert=1;Force=1", "Succ 0", [](Stage& s) { return s.fox->DirFp() == -1; }},
    {"MonsterTransmitToTargetPoint Tag=fox;TargetPoint=Door", "Succ 0", [](Stage& s) { return s.fox->PositionFp().x == 0; }},
    {"MonsterTransmitToTargetPoint Tag=fox;TargetPoint=Moon", "Fail 0"},
    {"TransmitToTargetPoint TargetPoint=Nest", "Succ 0", [](Stage& s) { return s.hero->PositionFp().x == 6; }},
    {"TransmitToTargetPoint TargetPoint=Door;SnapToGround=1", "Succ 0",
     [](Stage& s) { return s.hero->PositionFp().x == 0; }},
    {"PlayerSetPos ID=tag:fox;Pos=3,0.05"},
    {"MoveToTarget TargetName=Nest", "Running 0", [](Stage& s) { return s.hero->PositionFp().x > Fp::Zero; }, 20},
    {"MoveToTarget TargetName=Moon", "Fail 0"},
    {"MoveToTarget TargetName=Door", "Succ 0", [](Stage& s) { return s.hero->PositionFp().x == 0; }, 200},
    {"AddBuff ID=tag:fox;BuffIdx=burn;Duration=5;Strength=1;Stack=1", "Succ 0",
     [](Stage& s) { return s.fox->BuffMgr->BuffExist("burn"); }},
    {"CheckPlayerBuff ID=tag:fox;Buff=burn;CheckHave=1", "Succ 1"},
    {"RemoveBuff ID=tag:fox;BuffIdx=burn", "Succ 0", [](Stage& s) { return !s.fox->BuffMgr->BuffExist("burn"); }},
    {"CheckPlayerBuff ID=tag:fox;Buff=burn;CheckHave=0", "Succ 1"},
    {"CheckPlayerBuff ID=tag:owl;Buff=burn;CheckHave=1", "Succ 0"},
    {"SetFaction ID=tag:fox;Faction=1", "Succ 0", [](Stage& s) { return s.fox->Faction == 1; }},
    {"SetFaction ID=tag:fox;Faction=2"},
    {"PlayerStartAI ID=tag:fox;AI=Mossling", "Succ 0", [](Stage& s) { return s.fox->AI && s.fox->AI->IsValid(); }},
    {"PlayerStopAI ID=tag:fox", "Succ 0", [](Stage& s) { return !s.fox->AI || !s.fox->AI->AIStarted(); }},
    {"PlayerStopAI", "Fail 0"},
    {"SpawnBullet BulletID=5001;Pos=1,1;Dir=1,0;DamageScale=1;Action=fly", "Succ 0",
     [](Stage& s) { return s.battle->BulletMgr->BulletList.Count() == 1; }},
    {"ClearBulletByCaster"},
    {"SpawnBullet CasterID=tag:owl;BulletID=5001", "Fail 0"},
    {"AddMotionById PlayerID=tag:fox;MotionID=none", "Fail 0"},
    {"BindTarget ID=tag:fox;Name=Door", "Succ 0",
     [](Stage& s) { return static_cast<bool>(s.door->GetComponent<Follow>()->Target()); }},
    {"ActorElementSwitch Root=Door", "Succ 0",
     [](Stage& s) {
       // Child 0 is "other" and child 1 is "103501", in the order the stage lists them. Both have
       // to be checked, as switching everything on or everything off would satisfy one half.
       return !s.door->transform().GetChild(0)->gameObject().activeSelf() &&
              s.door->transform().GetChild(1)->gameObject().activeSelf();
     }},
    {"PlayerSpawnEffect Res=none", "Fail 0"},
    {"PlayerRemoveEffect Res=none"},

    // Scene
    {"ChangeSceneBounds Pos=Region:Hall", "Succ 0", [](Stage& s) { return s.battle->PlayerMoveBounds.width() < 30; }},
    {"CheckEnterBoundsRegion Name=Hall", "Succ 1"},
    {"CheckEnterBoundsRegion Name=Hall;Margin=10", "Succ 0"},
    {"ClearSceneBounds", "Succ 0", [](Stage& s) { return s.battle->PlayerMoveBounds.width() > 30; }},
    {"CameraTeleportToTarget"},
    {"CameraShake Magnitute=1,1;Duration=1"},
    {"CameraCodeControl Close=1"},
    {"CameraReset"},
    {"SpawnEffect Res=none;Pos=1,1", "Fail 0"},
    {"RemoveEffect Res=none"},
    {"JoystickVibrate Channel=1;Id=short"},
    {"SceneShowHideElement Name=Door;Active=0;Duration=0.05;CD=0.1", "Running 0",
     [](Stage& s) { return !s.door->gameObject().activeSelf(); }, 1},
    {"SceneShowHideElement Name=Door;Active=0;Duration=0.05;CD=0.1", "Succ 0",
     [](Stage& s) { return s.door->gameObject().activeSelf(); }, 8},
    {"MapElementPlayAnimation Name=Door;Animation=open", "Succ 0",
     [](Stage& s) { return s.door->LastAnimationName() == "open"; }},
    {"MapElementPlayAnimation Name=Moon;Animation=open", "Fail 0"},
    {"CheckMapElementAnimationName Name=Door;Animations=shut,open", "Succ 1"},
    {"MapElementPauseAnimation Name=Door;Pause=Pause"},
    {"SetMapElementLogicalActive Name=,Door;Active=true", "Succ 0", [](Stage& s) { return !s.door->LogicActiveState; }},
    {"SetMapElementLogicalActive Name=Door;Active=1", "Succ 0", [](Stage& s) { return s.door->LogicActiveState; }},
    {"WaitPlayerInRegion Pos=Region:Gate;Inside=1", "Succ 0"},
    {"WaitPlayerInRegion Pos=Gate;Inside=0", "Running 0", nullptr, 3},
    {"WaitPlayerInRegion Pos=Moon", "Fail 0"},
    {"CheckEnterTriggerRegion Name=Gate", "Succ 1"},
    {"CheckEnterTriggerRegion Name=Far", "Succ 0"},
    {"CheckTriggerRegionTimes Name=Gate;Min=1", "Succ 1"},
    {"CheckTriggerRegionTimes Name=Moon", "Fail 0"},

    // Scripts
    {"ScriptRun Func=answer;Params=3", "Succ 3"},
    {"ScriptRun", "Fail 0"},
    {"ScriptRepeat Func=note;Params={Time};Interval=1;Count=1", "Succ 0 0"},
    {"ScriptRepeat Func=answer;Params=1;Interval=0.05;Count=3", "Succ 1", nullptr, 8},
    {"AwaitInteractDown Interval=0.05", "Succ 1"},
    {"BroadEvent Event=a;Value=b"},
    {"Teleport Scene=it's;Target=a\\nb;ResetOnGround=0",
     "Succ 0 BattleTeleport({scene: 'it\\'s', stage: '', target: 'a\\nb', playerAction: '', resetOnGround: false})"},
    {"AvatarCheckPoint Target=Door", "Succ 0 SaveAvatarSpot({target: 'Door'})"},

    // Triggers, lists, input
    {"TriggerChangeStatus Name=Door;Status=2", "Succ 0 opened"},
    {"TriggerBatchChangeStatus Name=Door;Status=2", "Succ 0 opened"},
    {"TriggerBatchChangeStatus Name=Gate;Status=2", "Fail 0"},
    {"TriggerSetRepeat Name=Door;Enable=1;Time=3", "Succ 0",
     [](Stage& s) { return s.door->GetComponent<BLLTrigger>()->EnableRepeatTrigger; }},
    {"TriggerOpen Name=Door", "Succ 0",
     [](Stage& s) { return s.door->GetComponent<BLLTrigger>()->Status == BLLTriggerStatus::WaitRepeat; }},
    {"TriggerClose Name=Door", "Succ 0",
     [](Stage& s) { return s.door->GetComponent<BLLTrigger>()->Status == BLLTriggerStatus::None; }},
    {"CheckTriggerExecuteEnd Name=Door"},
    {"InstructionListStop Name=Door"},
    {"InstructionListStop Name=Moon", "Fail 0"},
    {"DisableSelf", "Succ 0"},
    {"ToggleInput UI=2;Actor=1"},
    {"SetStopFightTimeIncrease", "Succ 0", [](Stage& s) { return s.battle->StopFightTimeIncrease; }},

    // Presentation
    {"UIFastTip"},
    {"MessageAudioTip ID=a\"b;HideSideVfx=1",
     "Succ 0 ShowMessageTipWithAudioParam({\"Message\":\"a\\\"b\",\"Pos\":\"\",\"HideVfx\":1})"},
    {"SetUIWindowDisplayStatus WindowName=Map;Action=2"},
    {"UIWindowOperation WindowName=Map;Action=7"},
    {"SetHiddenUI value=1", "Succ 0 SetHiddenUI({\"value\":1})"},
    {"SetBossAndShowUI ID=tag:fox;HpBarIndex=2", "Succ 0 BattleUIShowBossHP(2)",
     [](Stage& s) { return s.fox->TagMgr->HasTag("FinalBoss"); }},
    {"SetBossAndShowUI ID=tag:fox;SetBossTag=0;ShowBossHP=0", "Succ 0",
     [](Stage& s) { return !s.fox->TagMgr->HasTag("FinalBoss"); }},
    {"HideBossUI HpBarIndex=2", "Succ 0 BattleUIHideBossHP({HpBarIndex: 2 })"},
    {"PlayAudio"},
    {"PlayAudio Cue=a", "Fail 0"},
    {"PlayFuncCue FuncCue=a", "Fail 0"},
    {"StopBgm"},
    {"ChangeAudioSelector Label=wood;Append=1", "Fail 0"},
    {"ChangeVolume Element=Moon", "Fail 0"},
    {"VfxEffectPlayerStart Name=Door", "Fail 0"},
    {"VfxEffectPlayerStop Name=Door", "Fail 0"},
    {"MorveBubbleDlg ID=4", "Succ 0 BattleMorvePlayBubbleDlg({\"id\":4})"},
    {"MorveChangeItemNum ID=oil;Num=2;Add=1", "Succ 0 BattleMorveAddPackageItem({\"id\":\"oil\",\"num\":2,\"autosave\":0})"},
    {"MorveChangeItemNum ID=oil;AutoSave=1", "Succ 0 BattleMorveSetPackageItem({\"id\":\"oil\",\"num\":0,\"autosave\":1})"},
    {"MorveChangeScene scene=Fen;entry=West",
     "Succ 0 BattleMorveSwitchScene({\"scene\":\"Fen_Dynamic\",\"entry\":\"West\"})"},
    {"MorveChangeSkin skinid=red", "Succ 0 ChangeSkin({\"skinid\":\"red\"})"},

    // Stories
    {"PlayCinema Name=Story", "Running 0", [](Stage& s) { return s.films->IsPlaying("Story"); }, 2},
    {"PlayCinema Name=Story", "Succ 0", [](Stage& s) { return !s.films->IsCinemaExist("Story"); }, 20},
    {"PlayCinema Name=Door", "Fail 0"},
    {"PlayCinema Name=Moon", "Fail 0"},
    {"ControlMovie Element=Story;Action=2"},
    {"ControlMovie Element=Story;Action=3;WaitFinish=1"},
    {"ControlMovie Element=Moon", "Fail 0"},
    {"PlayAsideByLevel Aside=Story", "Succ 0", [](Stage& s) { return s.narration->isPlaying; }},
    {"WaitAsideStop", "Running 0", nullptr, 3},
    {"WaitAsideStop", "Succ 1", [](Stage& s) { return !s.narration->isPlaying; }, 310},
    {"PlayAsideByLevel Aside=Door", "Fail 0"},
    {"RecoverAside", "Fail 0"},
    {"PlayAsideByName AsideName=Fens", "Succ 0", [](Stage& s) { return s.narration->isPlaying; }},
    {"RecoverAside", "Succ 0", [](Stage& s) { return s.narration->isPlaying; }},
    {"PlayAsideByNameRandom Group=Fens,Fens"},
    {"PlayAsideByNameRandom", "Fail 0"},

    // Questions
    {"CheckBattleRunning", "Succ 1"},
    {"CheckBattleWin"},
    {"CheckPlayersNumber ID=id:900001;Min=1;Max=1", "Succ 1"},
    {"CheckPlayerValue ID=tag:fox;ValueType=HPR;Min=0.5;Max=1", "Succ 1"},
    {"CheckPlayerValue ID=tag:owl", "Fail 0"},
    {"CheckPlayerAction ID=tag:fox;Action=stand,sit", "Succ 1"},
    {"CheckPlayerTrigger Trigger=135;CheckHave=0", "Succ 1"},
    {"CheckPlayerTotalHPR ID=tag:fox;Min=0.9;Max=1", "Succ 1"},
    {"CheckNPCTagHPRLoss Tag=fox;Min=0.1", "Succ 0"},
    {"CheckNPCTagHPRLoss", "Fail 0"},
    {"CheckActorDeadCount Min=2;Max=2", "Succ 1"},
    {"MorveCheckItemNum ID=oil;Min=7;Max=9", "Succ 1"},
    {"MorveCheckItemNum ID=oil;Min=8;Max=9", "Fail 0"},
    {"CheckCriteria Key=UseMobileUI", "Fail 0"},
    {"CheckCriteria Key=UseMobileUI;InvertMatch=1", "Succ 1"},

    // Waves, and how the fight ends
    {"CheckNPCGroupClear Group=7", "Succ 1"},
    {"SpawnFixRegionPlayers Pos=Region:Nest;Group=7;NumPerBatch=1;Interval=0.1", "Succ 0",
     [](Stage& s) { return s.battle->PlayerObjMgr->FindByGroupId(7).Count() == 2; }, 12},
    {"SpawnFixRegionPlayers Pos=Region:Moon;Group=7", "Fail 0"},
    {"SpawnFromMonsterStageConfig RegionGroup=Nest", "Fail 0"},
    {"SpawnFromMonsterStageConfig RegionGroup=Void;TotalScore=30", "Fail 0"},
    {"SpawnFromMonsterStageConfig RegionGroup=Yard;TotalScore=30;Group=8;NumPerBatch=9", "Succ 0",
     [](Stage& s) { return s.battle->PlayerObjMgr->FindByGroupId(8).Count() == 3; }},
    {"SpawnMonstersFromPool Pos=Fen;Pool=fens;Score=20 + 5;Group=9;NumPerBatch=9", "Succ 0",
     [](Stage& s) { return s.battle->PlayerObjMgr->FindByGroupId(9).Count() == 1; }},
    {"CheckNPCGroupClear Group=7", "Succ 0"},
    {"CheckNPCGroupRemainNumber Group=7,7;Min=4;Max=4", "Succ 1"},
    {"CheckNPCGroupRangeAliveNumber Group=7;Min=2;Max=2", "Succ 1"},
    {"WaitForNPCGroupRangeAliveNumber Group=7;Min=2;Max=2", "Succ 1"},
    {"WaitForNPCGroupClearCheck Group=7", "Running 0", nullptr, 2},
    {"KillSummoned ID=tag:fox"},
    {"KillPlayers ID=id:900001;InstantRemove=1", "Succ 0", [](Stage& s) { return s.fox->Attr->IsHPZero(); }},
    {"WaitForNPCGroupClearCheck Group=7", "Succ 1", nullptr, 2},
    {"CheckStageTotalKillNumber Min=6;Max=6", "Succ 1"},
    {"JumpTo Win=1", "Succ 0", [](Stage& s) { return s.TakeLog().find("script: jump") != std::string::npos; }},
    {"LevelResult Win=1", "Succ 0", [](Stage& s) { return s.battle->BattleState == BattleState::End; }},
    {"CheckBattleWin", "Succ 1"},
    {"CheckEnterTriggerRegion Name=Gate", "Fail 0"},
};

// These come with stories, or move their list: other tests have them.
const std::set<std::string> elsewhere{"None", "If",  "Then",         "Else",       "While",
                                      "Do",   "End", "PlayerAIMove", "StartGuide", "StartSpecialCountDown"};

// Runs the whole table on one stage and then makes sure that no instruction kind was left out. A
// kind added to the enum makes this fail until it gets a case or a place among the exceptions.
TEST(Kinds, DoWhatTheySay) {
  Stage stage;
  std::set<BLLInstructionFunc> seen;
  for (const Case& one : cases) {
    // The expectations below don't stop the test, so after a failure later cases may fail just
    // because the stage isn't as they need it. The first line reported is the one to look at.
    SCOPED_TRACE(one.line);
    EXPECT_EQ(stage.Do(one.line, one.frames), one.result) << one.line;
    // This has to come after Do, whose frames and clean-up it judges. A check may also use things
    // up, as the one for JumpTo takes the log.
    if (one.holds) EXPECT_TRUE(one.holds(stage)) << one.line;
    // Cases that expect Fail go through this too: an unknown name or a missing parameter in them
    // has to end the line without an error being reported. Taking the errors in each round ties
    // them to the line that caused them.
    EXPECT_EQ(stage.TakeErrors(), "") << one.line;
    // The kind is parsed from the text once more, so a case counts for the kind its line really
    // names.
    seen.insert(BLLInstruction::Parse(one.line)->FuncType);
  }
  // The enumerators come from reflection, so this loop needs no list of kinds that somebody would
  // have to keep up to date.
  for (const Enumerator& kind : TypeOf<BLLInstructionFunc>().enumerators) {
    const bool isSeen =
        seen.contains(static_cast<BLLInstructionFunc>(kind.value)) || elsewhere.contains(std::string(kind.name));
    EXPECT_TRUE(isSeen) << kind.name;
  }
}

// Each client shows stories at its own pace, and only one knows what its player presses.
TEST(Kinds, WaitForNoStoryOnline) {
  Stage stage;
  // Far beyond the frames of this test, so AwaitInteractDown can succeed below only if it doesn't
  // wait for the button.
  stage.downAt = 9999;
  // Made after the stage and so destroyed before it: the setup above happens before the online
  // battle begins.
  const OnlineBattle online;
  // No frame is run here. Offline the same film keeps its line Running, so success at once shows
  // that the line didn't wait for it.
  for (const char* line : {"PlayCinema Name=Story", "PlayAsideByLevel Aside=Story"})
    EXPECT_EQ(stage.Do(line, 0), "Succ 0") << line;
  // Both answer 1, the same as after a wait that ended well, so a list that branches on the answer
  // takes the same way on all clients.
  for (const char* line : {"WaitAsideStop", "AwaitInteractDown"}) EXPECT_EQ(stage.Do(line, 0), "Succ 1") << line;
}

TEST(Kinds, MoveHeroesOnlineAsOnAllOtherClients) {
  Stage stage;
  AddFixedTwins(*stage.battle->CurStageModel()->Logic);
  stage.battle->PlayerSelf = nullptr;  // the next one becomes that
  // PlayerSelf was cleared just before, so this second hero becomes the local one and the stage's
  // first hero stands for another client's player.
  const Ptr<PlayerObj> other = stage.Hero(-5);
  const OnlineBattle online;
  EXPECT_EQ(stage.Do("TransmitToTargetPoint TargetPoint=Nest", 0), "Succ 0");
  // The line names no actor and has to move both heroes. The whole position is compared exactly,
  // since clients that differ by a fraction would drift apart.
  for (const Ptr<PlayerObj>& hero : {stage.hero, other}) EXPECT_EQ(hero->PositionFp(), Fp2(6, 1));

  // The horizontal direction in the hero's input: -1 is left, 0 is standing.
  const auto way = [&] { return stage.hero->Input->GetMoveDirSimple().x; };
  // The list is made but not started, because its line needs $Hero, which is set on the next line.
  const Ptr<BLLInstructionComp> walk = stage.List("Walk", {"MoveToTarget ID=$Hero;TargetName=Door"});
  walk->GetVarTable()->Set("$Hero", Any(stage.hero));
  // Puts the hero at 6 and starts the walk to Door at 0. The direction must be -1 right after the
  // first pass, so the zeros checked later can't come from a walk that hadn't begun.
  const auto begin = [&] {
    stage.hero->SetPositionFp({6, 1});
    walk->ForceExecuteImmediately(&stage.Script());
    EXPECT_EQ(way(), -1);
  };
  begin();
  // Past the door on the other side: from 6 to -1 the hero has stepped over 0 without standing on
  // it, and that has to count as arrived.
  stage.hero->SetPositionFp({-1, 1});
  // The list is updated directly and no frame of the battle runs, so the position set above is the
  // one the line looks at.
  walk->DoUpdate(Fp::Point1);
  EXPECT_EQ(way(), 0) << "who has arrived stands";
  begin();
  // The hero falls at 6, far from the goal. The line has to let go of the input here, or the
  // direction would remain set.
  stage.hero->Attr->SetHP(0);
  walk->DoUpdate(Fp::Point1);
  EXPECT_EQ(way(), 0) << "who falls doesn't go on when he stands up again";
}

TEST(Parameters, NameActorsAndPlaces) {
  using Vars = BLLInstruction_GetVarUtil;
  Stage stage;
  // A wait of 9 seconds keeps the list going while its line serves as the context for looking up
  // variables.
  const Ptr<BLLInstructionComp> list = stage.Run("List", {"Wait Sec=9"});
  const Ptr<BLLInstruction> line = list->InstructionList[0];
  // One variable holds a map element and the other an actor, while $Owl is left unset. The tables
  // below use all three to show what a parameter accepts.
  line->Parent->GetVarTable()->Set("$Nest", Any(stage.battle->CurStageModel()->FindMapElementByName("Nest")));
  line->Parent->GetVarTable()->Set("$Fox", Any(stage.fox));
  // A height that neither the start position nor a region has, so the expected (3, 2) can only
  // come from the actor itself.
  stage.fox->SetPositionFp({3, 2});
  // What can't be read as a place gives (0, 0): three numbers, an unknown name, an unset variable.
  // A bare $Fox does so too, as an actor needs "Player:" in front, while a map element in a
  // variable works without a prefix.
  const std::pair<const char*, Fp2> places[] = {{"3.5,-2", {Fp(3.5), -2}},
                                                {"1,2,3", {}},
                                                {"Region:Nest", {6, 1}},
                                                {"Region:Moon", {}},
                                                {"MapElement:Nest", {6, 1}},
                                                {"Player:tag:fox", {3, 2}},
                                                {"Player:$Fox", {3, 2}},
                                                {"Player:tag:owl", {}},
                                                {"$Nest", {6, 1}},
                                                {"$Fox", {}},
                                                {"$Owl", {}}};
  for (const auto& [text, place] : places) EXPECT_EQ(Vars::GetPosByPosParam(text, line), place) << text;
  // An empty text and "0" both find one player. A bare "fox" finds nobody, for want of a prefix,
  // and "id:fox" doesn't either, for an id has to be a number.
  const std::pair<const char*, int> players[] = {{"", 1},     {"0", 1},     {"id:fox", 0}, {"tag:fox", 1},
                                                 {"$Fox", 1}, {"$Nest", 0}, {"fox", 0}};
  for (const auto& [text, count] : players) EXPECT_EQ(Vars::GetPlayersByParam(text, line).Count(), count) << text;
  EXPECT_TRUE(Vars::GetPlayersByParam("id:900001", line).Contains(stage.fox));
  // A plain name needs no line, so null is fine for it. A name with $ is looked up in the
  // variables of the line's list.
  EXPECT_EQ(Vars::GetMapElementByNameParam("$Nest", line), Vars::GetMapElementByNameParam("Nest", nullptr));
  EXPECT_TRUE(Vars::GetMapElementsByNameParam("$Owl", line).empty());

  // Counted before the wave begins, so that the check below measures what the wave adds, whatever
  // number the stage already has.
  const int ofStage = Vars::GetUnSpawnedMonsterCountByParam("id:900001", line);
  // One monster comes at once and the other after 9 seconds, so after two frames one of the two
  // still waits.
  stage.Run("More", {"SpawnFixRegionPlayers Pos=Region:Nest;Group=7;NumPerBatch=1;Interval=9"});
  stage.Frame(2);
  // The cub has come, so its tag counts 0. The one still waiting has no tag: "tag:" finds it, and
  // its id adds 1 to the count taken before.
  const std::pair<const char*, int> waiting[] = {
      {"id:900001", ofStage + 1}, {"tag:cub", 0}, {"tag:", 1}, {"id:fox", 0}, {"$Fox", 0}, {"", 0}};
  for (const auto& [text, count] : waiting) EXPECT_EQ(Vars::GetUnSpawnedMonsterCountByParam(text, line), count) << text;
}

}  // namespace
}  // namespace zarn
