/*
 * Lets scripts read configuration tables and work on protobuf messages as if they were ordinary
 * JavaScript objects. The expressions run in the manager's environment and come back as strings,
 * with errors turned into their names where a refusal is expected. Lists and maps of table data
 * can be read but not changed, while those of messages write through to the message they belong
 * to.
 */
#include "config/messages.h"
#include "config/script_table.h"
#include "config/table_files.h"
#include "host/script_host.h"

namespace zarn {
namespace {

using XlsxReader::XlsxLoaderCenter;

TEST_F(ScriptHost, ScriptsReadTables) {
  const auto hero = ProtoExtension::FromJson("HeroConfig", R"({"id": 3, "skin": ["plain", "red"]})");
  Own<TableFiles> files = MakeOwn<TableFiles>();
  files->files = {{"HeroConfig", TableOf(*hero)}};
  XlsxLoaderCenter::Initialize(std::move(files));
  XlsxReader::ExposeTables();
  const Ptr<JsManager> manager = Start();
  // Id plus 1 gives 4, which shows a number and not text, and a row that doesn't exist is null.
  EXPECT_EQ(manager->Env()->Eval<std::string>(R"(
      const heroes = CS.Xlsx.HeroConfig, hero = heroes.Get(3);
      [hero.Id + 1, hero.Skin[1], heroes.All.length, heroes.Get(4, 0) === null].join(' '))"),
            "4 red 1 true");
  // Setting Item also selects the payload case, and the JSON form must parse back to an equal
  // message.
  EXPECT_EQ(manager->Env()->Eval<std::string>(R"(
      const change = new CS.orvane.zarn.ResourceChange();
      change.Item = new CS.orvane.zarn.Item();
      const text = CS.ProtoExtension.ToJson(change);
      [change.PayloadCase, change.ToString(), CS.ProtoExtension.FromJson('ResourceChange', text).Equals(change)].join(' '))"),
            R"(10 {"item":{}} true)");
  // The first five attempts write to lists and maps, even of objects the script has just created,
  // and are refused. Reading still works: the last two are empty, so the sum is 0.
  EXPECT_EQ(manager->Env()->Eval<std::string>(R"(
      const attempt = act => { try { return String(act()); } catch (error) { return error.name; } };
      const skill = new CS.SkillAttrFixedPointWrap(), scores = new CS.FesActorMiscFixedPointWrap().AttrScoreMap;
      [() => hero.Skin.push('blue'), () => skill.Value.push(CS.Fp.ONE), () => { skill.Value[0] = CS.Fp.ONE; },
       () => scores.set(1, CS.Fp.ONE), () => scores.clear(), () => skill.Value.map(Number).length + scores.size]
          .map(attempt).join(' '))"),
            "TypeError TypeError TypeError TypeError TypeError 0");
  // The scripts end before the tables that they may still refer to.
  manager->Uninit();
  XlsxLoaderCenter::ForgetTables();
  XlsxLoaderCenter::Initialize(nullptr);
}

// What scripts do to a message's lists and maps, they do to the message. `m` is a new one each time, with the changes
// `a` and `b`.
TEST_F(ScriptHost, ListsAndMapsOfMessagesAreTheirOwn) {
  XlsxReader::ExposeTables();
  const Ptr<JsManager> manager = Start();
  // Reading a and b back from the list gives the objects that stand for its members, so a case can
  // change them and see the effect in m.
  manager->Env()->Eval(R"(
      const Change = CS.orvane.zarn.ResourceChange, counts = m => m.Changes.map(one => one.Count).join();
      const change = Count => Object.assign(new Change(), {Count});
      globalThis.run = act => {
        const m = change(0), options = new CS.STFesActor();
        m.Changes = [change(1), change(2)];
        const [a, b] = m.Changes;
        try { return String(act(m, counts, change, a, b, options)); } catch (error) { return error.name; }
      };)");
  // m pushed into its own list goes in as a copy with the two changes it had before, and a map
  // value set under a second key is a copy as well. An object already read keeps standing for the
  // same member when sort or unshift moves it, and stays usable once the member is removed. Index
  // 5 in a list of two would leave a gap and is refused.
  const std::pair<const char*, const char*> cases[] = {
      {"[m.Changes.push(change(3)), counts(m), m.Changes.length]", "3,1,2,3,3"},
      {"(m.Changes.push(m, change(3)), m.Changes.map(one => [one.Count, one.Changes.length]).join(';'))", "1,0;2,0;0,2;3,0"},
      {"(m.Changes[0] = change(7), counts(m))", "7,2"},
      {"(m.Changes[0].Count = 7, [a.Count, counts(m)])", "7,7,2"},
      {"(m.Changes.sort((x, y) => y.Count - x.Count), a.Count = 5, [counts(m), m.Changes[1] === a])", "2,5,true"},
      {"(m.Changes.splice(0, 1), a.Count = 5, b.Count = 6, [a.Count, counts(m)])", "5,6"},
      {"(m.Changes.unshift(change(9)), b.Count = 6, counts(m))", "9,1,6"},
      {"(m.Changes.length = 1, counts(m))", "1"},
      {"(m.Changes = m.Changes.filter(one => one === b), b.Count = 4, counts(m))", "4"},
      {"[Array.isArray(m.Changes), JSON.stringify(Object.keys(m.Changes)), 1 in m.Changes, m.Changes[2], m.Changes.at(-1) "
       "=== b]",
       "true,[\"0\",\"1\"],true,,true"},
      {"[...m.Changes, ...[].concat(m.Changes)].map(one => one.Count)", "1,2,1,2"},
      {"m.Changes.push(options)", "ConversionError"},
      {"m.Changes[5] = change(1)", "ConversionError"},
      {"delete m.Changes[0]", "TypeError"},
      {"m.Changes.first = a", "TypeError"},
      {"(options.InheritBlessOptions.push(7, 8), options.InheritBlessOptions[0] = 5, options.InheritBlessOptions)", "5,8"},
      {"(m.Changes = [a], m.Changes = [], a.Count = 3, a.Count)", "3"},
      {"(options.ActiveBlesses.set(3, new CS.STActiveBless()).get(3).Id = 7, [...options.ActiveBlesses.keys(), "
       "options.ActiveBlesses.get(3).Id, options.ActiveBlesses.size])",
       "3,7,1"},
      {"(() => { const map = options.ActiveBlesses; map.set(3, new CS.STActiveBless()).set(1, map.get(3)); const one = "
       "map.get(3);"
       " const had = map.delete(1); one.Id = 4; return [had, map.delete(1), map.get(3).Id, [...map].length] })()",
       "true,false,4,1"},
      {"options.ActiveBlesses.set(3, null)", "ConversionError"},
      {"(options.ActiveBlesses.set(3, new CS.STActiveBless()), options.ActiveBlesses.clear(), options.ActiveBlesses.has(3))",
       "false"},
  };
  for (const auto& [script, expected] : cases) {
    // The parameters must stand in the order in which run passes them to act.
    EXPECT_EQ(manager->Env()->Eval<std::string>("run((m, counts, change, a, b, options) => " + std::string(script) + ")"),
              expected)
        << script;
  }
  manager->Uninit();
}

}  // namespace
}  // namespace zarn
