/*
 * Searches the game's content for things that make no sound. The tests walk through windows, the
 * actions of heroes, monsters and bullets, and the lines of stories, and ask the audio manager
 * whether the cues they name exist. Windows and actions may be silent if the test's list gives a
 * reason: `Judge` looks it up and notes in `needed` which reasons were used. `ExpectAllNeeded` has
 * to come after the last `Judge`, since it reports the reasons that nothing has used. So both new
 * silence and an outdated excuse fail.
 */
#include <algorithm>
#include <filesystem>
#include <functional>
#include <map>
#include <set>
#include <string>

#include "app/audio/sonavox_audio_manager.h"
#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/game_action_logic.h"
#include "app/client/play.h"
#include "app/cutscene/dialogue/dialogue_tree_controller.h"
#include "config/xlsx/bullet_config.h"
#include "config/xlsx/hero_config.h"
#include "config/xlsx/monster_config.h"
#include "config/xlsx/plot_subtitle.h"
#include "framework/asset/asset_manager.h"

namespace zarn {
namespace {

namespace fs = std::filesystem;
using Moxa::Asset::AssetHelper;
using Reasons = std::map<std::string, const char*>;

// Everything that happens has a sound, or a reason to have none. Whatever is new is found by itself.
class Silence : public testing::Test {
 protected:
  Silence() {
    play.Tap("Login", "Start");
    play.Until([] { return Play::TopWindow() == "Lobby"; });
  }

  static bool HasCue(const std::string& cue) {
    return Moxa::Sonavox::SonavoxAudioManager::Instance()->GetCueInfo(cue).has_value();
  }
  // Hands over names as `LoadAsset` takes them below: relative to AssetBundle and without the
  // extension, so login.ab in ui/prefab/window becomes "ui/prefab/window/login". Subfolders are
  // searched as well.
  static void ForEachAsset(const std::string& folder, const std::function<void(const std::string&)>& see) {
    for (const auto& entry : fs::recursive_directory_iterator(fs::path(CONTENT) / "AssetBundle" / folder)) {
      if (entry.is_regular_file())
        see(folder + "/" + fs::relative(entry, fs::path(CONTENT) / "AssetBundle" / folder).replace_extension().string());
    }
  }

  // By its own name, or by that of whom it belongs to as well.
  void Judge(const std::string& owner, const std::string& name, bool isHeard, const Reasons& reasons) {
    // The owner brings its own blank along: "leiji " and "run" make "leiji run", while windows
    // have no owner and pass an empty one.
    const std::string full = owner + name;
    const auto reason =
        std::ranges::find_if(reasons, [&](const auto& one) { return one.first == full || one.first == name; });
    // Without a reason it must be heard. With one, silence marks the reason as needed, while a
    // sound marks nothing. A reason for a bare name such as "stand" therefore holds as long as a
    // single owner stands silently, even if others are heard.
    if (reason == reasons.end()) EXPECT_TRUE(isHeard) << full << " has no sound, and no reason for it";
    else if (!isHeard) needed.insert(reason->first);
  }
  // A reason for something that no longer exists fails here as well, since nobody has judged it.
  void ExpectAllNeeded(const Reasons& reasons) const {
    for (const auto& [name, why] : reasons)
      EXPECT_TRUE(needed.contains(name)) << name << " is heard, though it says: " << why;
  }

  Play play;
  std::set<std::string> needed;
};

TEST_F(Silence, OfWindowsHasReasons) {
  const Reasons reasons = {
      {"asidewindow", "its narrator speaks"},
      {"plot", "it begins with its story's own voices"},
      {"result", "victory and defeat sound different, which its script knows"},
      {"instructions", "it belongs to the window below it"},
      {"prompt", "it belongs to the window below it"},
      {"touchinput", "it belongs to the fight"},
      {"watching", "it comes with the cry of who has fallen"},
  };
  ForEachAsset("ui/prefab/window", [&](const std::string& path) {
    const auto window = AssetHelper::LoadAsset<GameObject>(path, nullptr);
    const auto base = window ? window->GetComponent<Moxa::UI::UIWindowBase>() : nullptr;
    if (!base) return;  // a part of one
    const std::string& cue = base->Config().OpenSE;
    // Judged by the cue of its opening alone; a cue that is named but that the audio manager
    // doesn't know counts as silence.
    Judge("", fs::path(path).filename(), HasCue(cue), reasons);
  });
  ExpectAllNeeded(reasons);
}

TEST_F(Silence, OfActionsHasReasons) {
  const char* const still = "hardly anything moves";
  const char* const air = "it goes through the air";
  const char* const wings = "whoever floats makes no steps";
  const char* const waits = "it waits for somebody";
  const char* const thrown = "the chain was heard when it was thrown";
  const char* const blow = "the blow itself is heard";
  const Reasons reasons = {
      {"stand", still},
      {"squat", still},
      {"sleep", still},
      {"rest", still},
      {"opened", still},
      {"stranded", still},
      {"born", still},
      {"reborn", still},
      {"knockdown_stand", still},
      {"drop", air},
      {"SPM_hang", air},
      {"leiji dropend", air},
      {"Beacon run", wings},
      {"Gloom run", wings},
      {"Mender run", wings},
      {"Moth run", wings},
      {"Pike run", wings},
      {"Watcher run", wings},
      {"leiji run", wings},
      {"Shade shadowWait", "it does as shadows do"},
      {"Chest dead", blow},
      {"SampleChest dead", blow},
      {"SampleDoor dead", blow},
      {"Puffball burst", "what it leaves bursts aloud"},
      {"trap_electric open", waits},
      {"trap_electric copyCloseLoop", waits},
      {"firebullet dilei_fall", waits},
      {"firebullet dilei", waits},
      {"firebullet dilei_dead", "it waited for nobody"},
      {"lightbullet spent", "it struck nobody"},
      {"poisonbullet poisonball", "it bursts aloud in half a second"},
      {"icebullet ice_storm", "its hail is heard"},
      {"thunderbullet shandianlian", blow},
      {"hzbullet spchainGate", thrown},
      {"hzbullet spchainStop0", thrown},
      {"hzbullet spchainStop", thrown},
      {"hzbullet spchainHit", thrown},
      {"hzbullet spchainDrag", thrown},
      {"drill_bossbullet1 orbit", "its lens is heard"},
      {"addbuffbullet fly", "nobody sees it either"},
  };
  // Several rows may share their actions; the set has each group judged once.
  std::set<std::string> groups;
  for (const auto& row : Xlsx::HeroConfig().All()) groups.insert(row.LogicRes());
  for (const auto& row : Xlsx::MonsterConfig().All()) groups.insert(row.LogicRes());
  for (const auto& row : Xlsx::BulletConfig().All()) groups.insert(row.LogicRes());
  for (const std::string& name : groups) {
    Ptr<ActionLogicGroup> group;
    // Ends the test at the first missing group, as the loop below reads its actions.
    ASSERT_TRUE(ActionLogicGroup::TryGet(name, group)) << name;
    for (const Ref<GameActionLogic>& action : group->Actions()) {
      // A sound that comes with the hit is enough. For the group "firebullet" and its action
      // "dilei", the reason is looked up as "firebullet dilei" or "dilei".
      Judge(name + " ", action->Name, !action->Audios.empty() || !action->HitAudios.empty(), reasons);
      // A cue that is named must exist too, whether or not the action has a reason to be silent.
      for (const auto* audios : {&action->Audios, &action->HitAudios}) {
        for (const auto& audio : *audios)
          EXPECT_TRUE(HasCue(audio->Cue)) << name << " " << action->Name << ": " << audio->Cue;
      }
    }
  }
  ExpectAllNeeded(reasons);
}

// One knows who was struck, and who fell.
TEST_F(Silence, IsBrokenByEachInHisOwnWay) {
  // From each cry to the actions of whoever was first found to use it.
  std::map<std::string, std::string> criers;
  for (const auto& row : Xlsx::MonsterConfig().All()) {
    Ptr<ActionLogicGroup> group;
    ASSERT_TRUE(ActionLogicGroup::TryGet(row.LogicRes(), group));
    for (const Ref<GameActionLogic>& action : group->Actions()) {
      for (const auto& audio : action->Audios) {
        EXPECT_FALSE(audio->Cue.starts_with("sfx_hero_")) << row.LogicRes() << " " << action->Name << " sounds like a hero";
        if (action->Name != "hurt" && action->Name != "dead") continue;
        // Other sounds of being struck or falling may be shared; just the cries themselves must
        // differ.
        if (!audio->Cue.ends_with("_hurt") && !audio->Cue.ends_with("_dead")) continue;
        // `emplace` leaves an entry that is already there and returns it, so this is the first
        // owner of the cry. Two monsters with the same `LogicRes` may share it, but the second of
        // two different ones fails.
        const auto& first = criers.emplace(audio->Cue, row.LogicRes()).first->second;
        EXPECT_EQ(first, row.LogicRes()) << "both cry " << audio->Cue;
      }
    }
  }
  // Keeps the test from passing because no cry was found at all, for instance after the cues were
  // named differently.
  EXPECT_GT(criers.size(), 30);
}

// A voice bears the name of its line.
TEST_F(Silence, IsNothingThatStoriesHaveToSay) {
  using namespace ZarnDialogue;
  int lines = 0;
  ForEachAsset("plot/dialoguetree", [&](const std::string& path) {
    const auto tree = AssetHelper::LoadAsset<ZarnDialogueTree>(path, nullptr);
    ASSERT_TRUE(tree) << path;
    for (const auto& node : tree->nodes) {
      if (const auto line = Cast<ZarnStatementNode>(node)) {
        // The cue is found by the name of the tree and the `Uid` of the line, so a change to
        // either may need the voice to be renamed too.
        const std::string voice = Util::GetStateNodeTag(tree->name(), line->Uid);
        EXPECT_TRUE(HasCue(voice)) << voice;
        ++lines;
      }
    }
  });
  // Without trees or statements the loop would check nothing and still pass.
  EXPECT_GT(lines, 15);
  // Subtitles don't belong to a tree; their table names the voice directly.
  for (const auto& subtitle : Xlsx::PlotSubtitle().All()) EXPECT_TRUE(HasCue(subtitle.Voice())) << subtitle.Voice();
}

}  // namespace
}  // namespace zarn
