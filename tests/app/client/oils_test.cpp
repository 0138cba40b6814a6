/*
 * Plays small staged fights to see what oils do. `Begin` enters a battle and loads the helpers of
 * oils.js, which the scripts of `Fight` then call: it clears the field, places foes, pours oils,
 * lets `Act` play and returns the answer to a question as JSON. The table test fights each row
 * twice, without the oil and with it, and has a script compare the answers. Other tests look at
 * the offers and at what each hero can set off.
 */
#include <fstream>
#include <sstream>
#include <vector>

#include "play.h"

namespace zarn {
namespace {

using Plexin::KeyCode;

// A file that can't be opened gives an empty text, not an exception.
std::string ReadText(const std::string& name) {
  std::stringstream text;
  text << std::ifstream(std::string(TEST_DATA) + "/" + name).rdbuf();
  return text.str();
}

class Oils : public testing::Test {
 protected:
  Oils() { play.Tap("Login", "Start"); }

  void Begin() {
    play.Script("Math.random = () => 0.5");  // each time the same chances
    play.Enter("Menu/Fight");
    Play::Step(60);
    // Wrapped in a function, so what the script declares stays local and it can run again in the
    // same engine, as it does for each hero below. What later scripts call has to be set as a
    // global.
    play.Script("(() => {" + ReadText("oils.js") + "})()");
  }

  // In longer steps, since nobody plays
  static void Wait(double seconds) {
    // Rounded up to whole steps: 0.12 seconds take three of them.
    for (double time = 0; time < seconds; time += 0.05) MainLoop::Step(0.05);
  }

  // Acts are split at blanks, so a script call among them can't contain one. A word that ends with
  // a bracket runs as a script, and one that is no known act counts as seconds: "dash 0.6" presses
  // L, steps 20 frames and then waits 0.6 seconds.
  void Act(const std::string& acts) {
    std::istringstream words(acts);
    for (std::string word; words >> word;) {
      if (word == "blow") Play::Press(KeyCode::J), Play::Step(26);
      else if (word == "combo")
        for (int i = 0; i < 12; ++i) Play::Press(KeyCode::J);
      else if (word == "dash") Play::Press(KeyCode::L), Play::Step(20);
      else if (word == "jump") Play::Press(KeyCode::K), Play::Step(20);
      else if (word == "skill") Play::Press(KeyCode::U), Play::Step(8);
      else if (word.ends_with(')')) play.Script(word), Play::Step(2);
      else Wait(play.Script<double>(word));
    }
  }

  // The few frames after each script let it take effect before the next one builds on it. The
  // answer is JSON, so callers can paste it into another script as a literal.
  std::string Fight(const std::string& foes, const std::string& oils, const std::string& acts, const std::string& asked) {
    play.Script("clearField()");
    Play::Step(10);
    play.Script("place([" + foes + "])");
    Play::Step(3);
    play.Script("pour([" + oils + "])");
    Play::Step(2);
    Act(acts);
    return play.Script<std::string>("JSON.stringify(" + asked + ")");
  }

  Play play;
};

// "8 || dash" gives "8", "" and "dash". Nothing after the last bar gives no field, so an empty
// last column needs a blank there.
std::vector<std::string> Fields(const std::string& line) {
  std::vector<std::string> fields;
  std::istringstream text(line);
  for (std::string field; std::getline(text, field, '|');) {
    const size_t from = field.find_first_not_of(' '), to = field.find_last_not_of(' ');
    // A field of blanks has no first character to start from, and `substr` would throw at `npos`.
    fields.push_back(from == field.npos ? "" : field.substr(from, to - from + 1));
  }
  return fields;
}

// Each fight is fought with the oil and without it. What it adds follows from the numbers that its text shows.
class OilTable : public Oils, public testing::WithParamInterface<int> {};
constexpr int parts = 4;  // played at the same time
INSTANTIATE_TEST_SUITE_P(, OilTable, testing::Range(0, parts));

TEST_P(OilTable, IsRight) {
  Begin();
  std::string tried;
  int number = 0;
  std::istringstream table(ReadText("oils.txt"));
  for (std::string line; std::getline(table, line);) {
    if (line.empty() || line.front() == '#') continue;
    const std::vector<std::string> row = Fields(line);
    ASSERT_EQ(row.size(), 6) << line;
    const std::string &oil = row[0], &others = row[1], &foes = row[2], &acts = row[3], &asked = row[4], &more = row[5];
    // Gathered before the row is given to a part, so that each part can check the whole table for
    // untried numbers at the end.
    tried += "\\n" + line;
    // Comments and empty lines don't count. Of four parts, part 1 plays rows 1, 5 and 9, and part
    // 0 plays rows 4 and 8.
    if (++number % parts != GetParam()) continue;
    play.Script("show(" + oil + ")");
    const std::string without = Fight(foes, others, acts, asked);
    const std::string with = Fight(foes, others.empty() ? oil : others + "," + oil, acts, asked);
    EXPECT_TRUE(play.Script<bool>("adds(" + without + ", " + with + ", " + more + ")"))
        << line << "\n"
        << without << " became " << with << ", with " << play.Script<std::string>("JSON.stringify(v)");
  }
  EXPECT_EQ(play.Script<std::string>("untried(`" + tried + "`).join()"), "")
      << "numbers in texts of oils that no fight has tried";
}

TEST_F(Oils, AreOfferedByWhatTheLampHoldsAndAreNewsInTheBook) {
  Begin();
  play.Script("require('lib/saves').active().set('book', {beaten: 5, fights: {}, oils: null})");  // somebody has changed it
  play.Script(
      "oils = require('lib/oils'); book = require('lib/book'); kindOf = ({Id}) => CS.Xlsx.BlessConf.Get(Id).Faction;"
      "offers = () => Array.from({length: 60}, () => oils.offer(hero));"
      "fires = all => all.flat().filter(oil => kindOf(oil) === 1).length; first = offers()");
  // The ids of each three are sorted before they are joined, so the same oils in another order
  // count as the same three.
  EXPECT_EQ(play.Script<int>("new Set(first.map(three => three.map(({Id}) => Id).sort().join())).size"), 60)
      << "the same three came again";
  play.Script("clearField(); pour([1, 17, 18])");
  EXPECT_GT(play.Script<int>("fires(offers())"), 2 * play.Script<int>("fires(first)"));
  EXPECT_TRUE(play.Script<bool>("book.isNews(17) && !book.isNews(19)"));
  play.Script("book.study(17); pour([17])");
  EXPECT_FALSE(play.Script<bool>("book.isNews(17)"));
}

// Whoever finds an oil can use it.
TEST_F(Oils, AnswerToWhatEachHeroDoes) {
  const struct {
    const char *oil, *foes, *acts, *asked;
  } deeds[] = {
      {"8", "9", "dash", "flying('duye_dimian')"},
      {"20", "9", "dash 0.6", "flying('dilei')"},
      {"35", "2.5", "dash 0.5", "lost()"},
      {"23", "9", "jump", "flying('poisonball')"},
      {"30", "9", "skill", "flying('ice_storm')"},
      {"13", "9", "skill", "flying('shengqiang')"},
      {"14", "4", "blow 0.3", "lost()"},
      {"19", "1.2", "blow", "has(foes[0],'24291')"},
      {"22", "1.2", "blow", "has(foes[0],'33551_Stack')"},
      {"32", "1.2", "blow", "chained()"},
      {"24", "1.2,6", "blow back(foes[0]) blow back(foes[0]) blow back(foes[0]) blow 0.5", "[lost()[1]]"},
      {"12", "9", "combo", "flying('Heidong_fly')"},
  };
  play.Script(
      "saves = require('lib/saves').active(); saves.set('ferry', 'told'); saves.set('fens', 'lit'); saves.set('storm', "
      "'calmed')");
  for (const char* hero : {"103501", "101401", "102901", "103801"}) {
    play.Reach("SceneLobby");
    play.Script(std::string("require('lib/heroes').choose(") + hero + ")");
    Begin();
    ASSERT_EQ(play.Script<std::string>("String(hero.BaseID)"), hero);
    for (const auto& [oil, foes, acts, asked] : deeds) {
      // `Number` turns true into 1 and a list of one number into that number, but a longer list
      // into NaN, which is never above 0. Hence the deed with two foes picks one loss and puts it
      // into a list of its own.
      EXPECT_GT(play.Script<float>("Number(" + Fight(foes, oil, acts, asked) + ")"), 0)
          << "oil " << oil << " of hero " << hero;
    }
    // The next round waits for the lobby before it chooses its hero.
    play.Script("require('lib/flow').enter('SceneLobby')");
  }
}

}  // namespace
}  // namespace zarn
