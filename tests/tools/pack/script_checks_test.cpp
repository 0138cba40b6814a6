/*
 * Runs FindScriptMistakes over a small content tree and compares the whole list of mistakes, so
 * one too many fails a test as well as one too few. MistakesIn writes the tree anew for each call,
 * with a window, templates, texts, sounds and stages that the given script may name, and turns
 * each mistake into asset:line: text. One test holds what has to pass; the others hold mistakes
 * and expect the lines where they stand.
 */
#include "pack/script_checks.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <fstream>

namespace zarn {
namespace {

namespace fs = std::filesystem;

// Holds what a reader of scripts can trip over: a getter, a template text within another, and a
// quote within a regular expression that opens no string.
constexpr const char* tips = R"(const {Recipe} = CS;

module.exports = {
  last: '',
  get next() { return new Recipe(); },
  show(text) { module.exports.last = `${text}: ${[text].map(one => `<${one}>`)}`.replace(/'/g, ''); },
};
)";
constexpr const char* places = "module.exports = {\n  fight: {Stage: 'Yard/Gate'},\n";

std::vector<std::string> MistakesIn(const std::string& script, const std::string& moreOfPlaces = "") {
  const fs::path content = fs::temp_directory_path() / ("script_checks_" + std::to_string(getpid()));
  const auto write = [&](const char* name, const std::string& text) {
    fs::create_directories((content / name).parent_path());
    std::ofstream(content / name) << text;
  };
  write("Data/Js/lib/tips.js", tips);
  write("Data/Js/lib/places.js", places + moreOfPlaces + "};\n");
  write("Data/Js/UI/Menu.js", "// Don't\n" + script);
  write("Data/Localization/enu.strings.json",
        R"({"menu.open": "Open", "menu.1": "One", "place.fight.Name": "Fight", "place.fight.Goal": "Win"})");
  // The window has Panel and Panel/Title from the template Dialog, and Back as a child, which goes
  // by the name of its template as it has none of its own.
  write(
      "UI/Prefab/Window/Menu/Menu.template.json",
      R"({"template": "UI/Parts/Dialog", "components": [{"m_jsPath": "UI/Menu"}], "children": [{"template": "UI/Parts/Back"}]})");
  write("UI/Parts/Dialog.template.json", R"({"children": [{"name": "Panel", "children": [{"name": "Title"}]}]})");
  write("UI/Parts/Back.template.json", "{}");
  write("Audio/ui.cues.json", R"({"cues": [{"name": "sfx_click"}]})");
  write("GamePlay/Map/SceneLogics/Yard/Gate.template.json", "{}");
  // Shed has a scene but no row in SceneStageBase, which the last test relies on.
  write("GamePlay/Map/SceneLogics/Yard/Shed.template.json", "{}");
  write("Data/Xlsx/SceneStageBase.json", R"([{"Idx": "Yard/Gate"}])");
  std::vector<std::string> texts;
  for (const ContentPacker::Mistake& mistake : FindScriptMistakes(content))
    texts.push_back(mistake.asset + ":" + std::to_string(mistake.line) + ": " + mistake.text);
  // The next call uses the same path and must not find files of this one.
  fs::remove_all(content);
  return texts;
}

TEST(ScriptChecks, LetPassWhatWorks) {
  // All of this is right though it may look doubtful: names used before their declaration, renamed
  // and unused parameters, defaults, a getter beside a setter, and a text built from menu. and a
  // number, for which menu.1 is enough.
  EXPECT_THAT(MistakesIn(R"(const tips = require('lib/tips');
const {show, last: before} = require('lib/tips'), {GameObject} = CS;
class Menu {
  texts = {Panel: 'menu.open', 'Panel/Title': other ? 'menu.1' : 'menu.open'};
  clicks = {Back: 'close'};
  open(number) { show(translate(`menu.${number}`) + before); }
  get shown() { return this.parts.map(({name}, place) => name); }
  set shown(unused) { this.parts = [unused => {}, ...before]; }
  async choose(unused, other = before) { for (const nobody of this.parts) await other(({parts}, [left]) => AcquireWindow('Menu')); }
  close() { tips.show(GameObject.Find('Menu')?.name ?? tips.next); }
}
const other = 'sfx_click', translate = key => key, AcquireWindow = name => name;
exports.default = Menu;
)"),
              testing::ElementsAre());
}

TEST(ScriptChecks, TellWhatNothingAnswersTo) {
  const std::pair<const char*, const char*> cases[] = {
      {"const a = {;", "SyntaxError: Unexpected token ';'. Expected a property name."},
      {"require('lib/tisp').show();", "there is no script lib/tisp"},
      {"const {show, hide} = require('lib/tips');", "lib/tips exports no hide"},
      {"const tips = require('lib/tips'); tips.hide();", "lib/tips exports no hide"},
      {"require('lib/tips').hide();", "lib/tips exports no hide"},
      {"exports.open = () => opne();", "there is no opne"},
      {"exports.open = text => show(text, txet); const show = 0;", "there is no txet"},
      {"exports.open = text => { if (txet) return text; };", "there is no txet"},
      {"exports.open = text => text + txet;", "there is no txet"},
      {"exports.Menu = class { open() { this.show(); } opne() { this.shwo(); } };", "nothing has a shwo"},
      {"exports.open = manager => manager.AcquireWindow('Mneu');", "there is no window Mneu"},
      {"exports.Menu = class { clicks = {Panel: 'open', Other: 'Mneu'}; open() {} };", "there is no window Mneu"},
      {"exports.open = room => room.opne();", "nothing has a opne"},
      {"exports.Menu = class { open() { this.find('Panel/Titel').open(); } find() {} };",
       "the window Menu has no Panel/Titel"},
      {"exports.open = play => play('sfx_clikc');", "there is no sound sfx_clikc"},
      {"exports.open = fight => fight.enter('figth');", "there is no place figth"},
      {"new CS.Recipes();", "CS.Recipes isn't there"},
      {"CS.GameObject.Fnd('Menu');", "CS.GameObject.Fnd isn't there"},
      {"const {GameObject} = CS; GameObject.Fnd('Menu');", "CS.GameObject.Fnd isn't there"},
      {"const texts = {Panel: 'menu.oepn'};", "there is no text menu.oepn"},
      {"exports.name = (translate, id) => translate(`menu.${id}.name`);", "there is no text like menu.${id}.name"},
  };
  for (const auto& [script, mistake] : cases)
    EXPECT_THAT(MistakesIn(script), testing::ElementsAre(std::string("Data/Js/UI/Menu:2: ") + mistake)) << script;
}

TEST(ScriptChecks, CompareWindowsWithTheirTemplates) {
  EXPECT_THAT(MistakesIn(R"(exports.default = class Menu {
  texts = {Panel: 'open',
    'Panel/Titel': 'menu.open'};
  clicks = {Back: 'leave',
    Bakc: 'open'};
  open() {}
};)"),
              testing::ElementsAre(
                  "Data/Js/UI/Menu:3: there is no text open", "Data/Js/UI/Menu:4: the window Menu has no Panel/Titel",
                  "Data/Js/UI/Menu:5: nothing has a leave", "Data/Js/UI/Menu:6: the window Menu has no Bakc"));
}

TEST(ScriptChecks, WantAStageAndTextsForEachPlace) {
  // The later fight replaces the first, so its Stage counts, but the line told is that of the
  // first.
  EXPECT_THAT(MistakesIn("", "  fight: {Stage: 'Yard/Shed'},\n"),
              testing::ElementsAre("Data/Js/lib/places:2: SceneStageBase has no row Yard/Shed"));
  EXPECT_THAT(MistakesIn("", "  yard: {Stage: 'Yard/Gaet'},\n"),
              testing::ElementsAre("Data/Js/lib/places:3: there is no stage Yard/Gaet",
                                   "Data/Js/lib/places:3: there is no text place.yard.Name",
                                   "Data/Js/lib/places:3: there is no text place.yard.Goal"));
}

}  // namespace
}  // namespace zarn
