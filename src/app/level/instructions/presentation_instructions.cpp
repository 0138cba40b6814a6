// What the player sees and hears beside the fight: tips, windows, bars, sounds, effects.
#include "app/audio/sonavox_audio_assist.h"
#include "app/audio/sonavox_audio_manager.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/level_script/bll_script_manager.h"
#include "app/battle/map/map_element.h"
#include "app/battle/map/stage_map_model.h"
#include "app/battle/player/player_obj.h"
#include "app/level/instructions/level_instructions.h"
#include "app/level/instructions/line_tools.h"
#include "app/ui/window/ui_manager.h"
#include "app/vfx/vfx_effect_player.h"
#include "config/xlsx/scene_style_base.h"
#include "engine/audio/sound_source.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

using Moxa::Sonavox::AudioSourceType;
using Moxa::Sonavox::SonavoxAudioManager;
using Moxa::UI::UIManager;
using Status = BLLInstructionStatus;

// ---- Functions of the scripts that get their values as JSON

struct ScriptValue {
  const char* member;
  const char* parameter;
  // False by default, so a value goes out as a string unless its entry says otherwise.
  bool isNumber = false;
};

// Builds one JSON object, with the member names of the script function on the left and the line's
// parameter names on the right. Writing it through Json leaves the escaping of strings to that
// class, so Quoted isn't needed here.
void CallWith(Line line, const char* function, std::initializer_list<ScriptValue> values) {
  Json object = Json::Object();
  for (const ScriptValue& value : values) {
    if (value.isNumber) object.Set(value.member, line.GetParamInt(value.parameter));
    else object.Set(value.member, line.GetParamString(value.parameter));
  }
  BLLScriptManager::Call(&line, function, object.Write());
}

// ---- Tips and windows

// The seconds and the locale are expressions.
void ShowTip(Line line) {
  const std::string content = line.GetParamString("Content");
  if (content.empty()) return;
  const auto expression = [&](const char* key) {
    const std::string text = line.GetParamString(key);
    // An empty parameter has to keep its place in the argument list, or Locale would slip into the
    // position of Seconds. Content Hi, Seconds 3 and no Locale give 'Hi',3,undefined.
    return text.empty() ? "undefined" : text;
  };
  BLLScriptManager::Call(&line, "BllShowOneLineTip",
                         Quoted(content) + "," + expression("Seconds") + "," + expression("Locale"));
}

void SwitchWindow(Line line) {
  enum Action { Close = 0, Open = 1, Raise = 2 };
  const auto windows = UIManager::Instance();
  if (!windows) return;
  const std::string name = line.GetParamString("WindowName");
  const int32_t action = line.GetParamInt("Action");
  // Closing comes first and doesn't look at which window is on top.
  if (action == Close) return windows->RecycleWindow(name);
  // Open applies to a window whether or not it exists yet, Raise just to one that FindWindow
  // already knows. Other numbers do nothing.
  const bool isMeant = action == Open || (action == Raise && windows->FindWindow(name));
  const auto top = windows->TopWindow();
  // A window that is already on top isn't acquired again.
  if (isMeant && (!top || top->name() != name)) windows->AcquireWindow(name);
}

// One boss has a bar; tags go to all.
bool ShowBoss(Line line) {
  bool isDone = false;
  for (const Ptr<ActorBase>& actor : line.GetParamPlayers("ID")) {
    // Actors that aren't players are skipped and don't count towards success. If no player is
    // left, the result is false.
    const Ptr<PlayerObj> boss = actor ? actor->AsPlayer() : nullptr;
    if (!boss) continue;
    isDone = true;
    if (line.GetParamFlagUnless0("SetBossTag")) boss->TagMgr->AppendTag("FinalBoss");
    else boss->TagMgr->RemoveTag("FinalBoss");
    // Without a bar to show, the loop goes on to the next actor, so a line can set or remove the
    // tag on several players.
    if (!line.GetParamFlagUnless0("ShowBossHP")) continue;
    BLLScriptManager::CallWithPlayer("BattleUIShowBossHP", boss, nullptr, std::to_string(line.GetParamInt("HpBarIndex")));
    BuffAddConfigFp mark;
    mark.Idx = "3004";
    mark.Duration = 9999;
    boss->BuffMgr->AddBuff(BuffStartParam(mark));
    break;
  }
  return isDone;
}

// ---- Sounds

bool PlayAudio(Line line) {
  const std::string cue = line.GetParamString("Cue");
  // No cue means nothing to play, which counts as done and not as a failure, even without an audio
  // manager.
  if (cue.empty()) return true;
  const auto audio = SonavoxAudioManager::Instance();
  if (!audio) return false;
  const auto type = static_cast<AudioSourceType>(line.GetParamInt("Type"));
  // Music and UI sounds go straight to the manager and need no element. Block is read for music
  // alone.
  if (type == AudioSourceType::Bgm) {
    audio->PlaySoundBgm(cue, line.GetParamString("Block"));
    return true;
  }
  if (type == AudioSourceType::UI) {
    audio->PlaySoundUI(cue);
    return true;
  }
  // The remaining types are played by the SonavoxAudioAssist of a named element in the stage.
  // False means that the element or that component is missing.
  const Ptr<MapElement> element = ElementInStage(line, line.GetParamString("Element"));
  const auto sounds = element ? element->GetComponent<SonavoxAudioAssist>() : nullptr;
  if (sounds) sounds->PlaySound(cue, type);
  return static_cast<bool>(sounds);
}

// Sets the selector label on the local player's own sounds. With Append 1 the label comes from the
// line, otherwise from the ground label of the current stage's style.
bool ChangeSelector(Line line) {
  const Ptr<PlayerObj> player = BattleBase::Cur ? BattleBase::Cur->PlayerSelf : nullptr;
  const Ptr<SonavoxAudioAssist> sounds = player ? player->AudioAssist() : nullptr;
  if (!SonavoxAudioManager::Instance() || !sounds) return false;
  if (line.GetParamInt("Append") == 1) {
    sounds->SetSelectorLabel(line.GetParamString("Label"));
    return true;
  }
  // BattleBase::Cur can be used unchecked here, because a player was found through it above. A
  // stage that is missing or has no style leaves the label as it was and still counts as done.
  const Ptr<StageMapModel> stage = BattleBase::Cur->CurStageModel();
  if (!stage || stage->Style.empty()) return true;
  if (const SceneStyleBaseRow style = Xlsx::SceneStyleBase().Get(stage->Style))
    sounds->SetSelectorLabel(style.GroundAudioLabel());
  return true;
}

bool ChangeVolume(Line line) {
  const Ptr<MapElement> element = ElementInStage(line, line.GetParamString("Element"));
  const auto source = element ? element->GetComponent<SoundSource>() : nullptr;
  // The volume is taken from the line as it is, with no clamping here.
  if (source) source->volume = line.GetParamFloat("Volumn");
  return static_cast<bool>(source);
}

// ---- Effect players

template <class F> bool ForEffects(Line line, F&& action) {
  // Runs the action on the effect player of each named element and passes over elements without
  // one. A single hit makes the result true, so starting and stopping succeed or fail by the same
  // rule.
  bool isDone = false;
  for (const Ptr<MapElement>& element : line.GetParamElements("Name")) {
    const auto player = element ? element->GetComponent<Moxa::VFX::VFXEffectPlayer>() : nullptr;
    if (!player) continue;
    action(*player);
    isDone = true;
  }
  return isDone;
}

// ---- Dialogues in bubbles

Status StartBubble(Line line) {
  // Online the dialogue is skipped, and the instruction ends without reaching WaitForBubble.
  if (PvpDefine::IsOnlineMode()) return Status::Succ;
  CallWith(line, "BattleMorvePlayBubbleDlg", {{"id", "ID", true}});
  return Status::Running;
}
// Runs on updates after StartBubble has returned Running. Unless WaitEnd is 1, the first such
// check ends the instruction while the bubble may still be open. With WaitEnd 1 it lasts until the
// window is gone or inactive.
Status WaitForBubble(Line line) {
  const auto windows = UIManager::Instance();
  const auto bubble = windows ? windows->FindWindow("BattleMorveBubbleDlg") : nullptr;
  const bool isOpen = bubble && bubble->isActiveAndEnabled();
  return line.GetParamInt("WaitEnd") == 1 && isOpen ? Status::Running : Status::Succ;
}

void ChangeItems(Line line) {
  Json change = Json::Object();
  change.Set("id", line.GetParamString("ID"));
  change.Set("num", line.GetParamInt("Num"));
  // The script gets the flag as the number 1 or 0, not as a JSON boolean.
  change.Set("autosave", line.GetParamFlag("AutoSave") ? 1 : 0);
  // Add decides which script function gets the change; the object itself is the same for both.
  BLLScriptManager::Call(&line, line.GetParamFlag("Add") ? "BattleMorveAddPackageItem" : "BattleMorveSetPackageItem",
                         change.Write());
}

void ChangeScene(Line line) {
  const std::string ending = "_Dynamic";
  std::string scene = line.GetParamString("scene");
  // The ending is added just when it is missing, so both "Town" and "Town_Dynamic" lead to
  // "Town_Dynamic".
  if (!scene.ends_with(ending)) scene += ending;
  Json place = Json::Object();
  place.Set("scene", scene);
  place.Set("entry", line.GetParamString("entry"));
  BLLScriptManager::Call(&line, "BattleMorveSwitchScene", place.Write());
}

}  // namespace

// Functions that return bool report whether they found what they act on, while the void ones have
// no failure to report. Where Do gets two functions, the first starts the instruction and the
// second is its update.
void AddPresentationInstructions(InstructionKinds& kinds) {
  using Kind = BLLInstructionFunc;
  using Is = InstructionKinds::Is;

  kinds.Do(Kind::UIFastTip, ShowTip).Takes({"Content", "Seconds", "Locale"});
  kinds
      .Do(Kind::MessageAudioTip,
          [](Line line) {
            // Names differ between the two sides here: the line's ID becomes Message, and its
            // HideSideVfx becomes HideVfx.
            CallWith(line, "ShowMessageTipWithAudioParam",
                     {{"Message", "ID"}, {"Pos", "Pos"}, {"HideVfx", "HideSideVfx", true}});
          })
      .Takes({"ID", "Pos", {"HideSideVfx", Is::Whole}});
  kinds.Do(Kind::UIWindowOperation, SwitchWindow).Takes({"WindowName", {"Action", Is::Whole}});
  kinds.Do(Kind::SetHiddenUI,
           [](Line line) {
             CallWith(line, "SetHiddenUI", {{"value", "value", true}});
           })
      .Takes({{"value", Is::Whole}});
  kinds.Do(Kind::SetBossAndShowUI, ShowBoss)
      .Takes({"ID", {"SetBossTag", Is::Flag}, {"ShowBossHP", Is::Flag}, {"HpBarIndex", Is::Whole}});
  kinds
      .Do(Kind::HideBossUI,
          [](Line line) {
            BLLScriptManager::Call(&line, "BattleUIHideBossHP",
                                   "{HpBarIndex: " + std::to_string(line.GetParamInt("HpBarIndex")) + " }");
          })
      .Takes({{"HpBarIndex", Is::Whole}});

  kinds.Do(Kind::PlayAudio, PlayAudio).Takes({"Cue", "Block", {"Type", Is::Whole}, "Element"});
  kinds
      .Do(Kind::PlayFuncCue,
          [](Line line) {
            const auto audio = SonavoxAudioManager::Instance();
            if (audio) audio->PlayFuncCue(line.GetParamString("FuncCue"));
            return static_cast<bool>(audio);
          })
      .Takes({"FuncCue"});
  kinds.Do(Kind::StopBgm, [](Line) {
    if (const auto audio = SonavoxAudioManager::Instance()) audio->StopSoundBgm();
  });
  kinds.Do(Kind::ChangeAudioSelector, ChangeSelector).Takes({"Label", {"Append", Is::Whole}});
  kinds.Do(Kind::ChangeVolume, ChangeVolume).Takes({"Element", {"Volumn", Is::Number}});
  kinds.Do(Kind::MobileVibrate, [](Line) {}).Takes({"Clip"});

  kinds
      .Do(Kind::VfxEffectPlayerStart,
          [](Line line) { return ForEffects(line, [](Moxa::VFX::VFXEffectPlayer& effect) { effect.PlayEffect(); }); })
      .Takes({"Name"});
  kinds
      .Do(Kind::VfxEffectPlayerStop,
          [](Line line) {
            // Read once before the loop and captured by value, so the effects of one line stop in
            // the same way. Any number but 0 means immediate.
            const bool isImmediate = line.GetParamInt("Immediate") != 0;
            return ForEffects(line, [=](Moxa::VFX::VFXEffectPlayer& effect) { effect.StopEffect(isImmediate); });
          })
      .Takes({"Name", {"Immediate", Is::Whole}});

  kinds.Do(Kind::MorveBubbleDlg, StartBubble, WaitForBubble).Takes({{"ID", Is::Whole}, {"WaitEnd", Is::Whole}});
  kinds.Do(Kind::MorveChangeItemNum, ChangeItems)
      .Takes({"ID", {"Num", Is::Whole}, {"Add", Is::Flag}, {"AutoSave", Is::Flag}});
  kinds.Do(Kind::MorveChangeScene, ChangeScene).Takes({"scene", "entry"});
  kinds.Do(Kind::MorveChangeSkin, [](Line line) { CallWith(line, "ChangeSkin", {{"skinid", "skinid"}}); }).Takes({"skinid"});
}

}  // namespace zarn
