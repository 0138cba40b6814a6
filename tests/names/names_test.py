import tempfile
import unittest
from pathlib import Path

from names import find_faults

CHECKOUT = Path(__file__).resolve().parents[2]

# A game with one of each
CONTENT = {
    "content/Data/Js/GamePlay/Battle/BattleJsExternCall.js": "module.exports = {\n  SendWave(wave) {},\n  IsLeft: () => true,\n};\n",
    "content/Data/Js/lib/tips.js": "exports.showTip = text => {};\n",
    "content/Data/Xlsx/HeroConfig.json": "[]",
    "content/Data/Localization/enu.strings.json": '{"Flask": "Flask"}',
    "content/Actor/Buff/Buff.json": '{"BuffList": [{"Idx": "burn"}]}',
    "content/Audio/ui.cues.json": '{"cues": [{"name": "sfx_click"}]}',
    "content/Effect/hit/blow.template.json": "{}",
    "content/UI/Board.template.json": '{"components": [{"$type": "Board", "Bar": "@Bar"}]}',
    "content/Actor/LogicData/Hero.json": '{"Function": "Strike"}',
    "src/engine/scene.h": "class Component {\n};\nclass Image : public Component {\n};\n",
}


class Names(unittest.TestCase):
    def faults(self, files, elsewhere=""):
        with tempfile.TemporaryDirectory() as folder:
            for name, text in {**CONTENT, **files, "elsewhere.txt": elsewhere}.items():
                path = Path(folder, name)
                path.parent.mkdir(parents=True, exist_ok=True)
                path.write_text(text)
            return list(find_faults(Path(folder), Path(folder, "elsewhere.txt")))

    def assert_fault(self, files, place, text, elsewhere=""):
        faults = self.faults(files, elsewhere)
        self.assertEqual(len(faults), 1, faults)
        self.assertTrue(faults[0].startswith(place + ": "), faults[0])
        self.assertIn(text, faults[0])

    def test_everybody_is_answered(self):
        faults = list(find_faults(CHECKOUT))
        if faults:
            self.fail("\n".join(["", *faults, "", "What only a larger game has stands in tests/names/elsewhere.txt."]))

    def test_what_is_there_is_no_fault(self):
        self.assertFalse(self.faults({"src/app/a.cpp": '''#include "hit/none.h"
            // "hit/none"
            BLLScriptManager::Call(&line, isLeft ? "IsLeft" : "SendWave", Quoted(text, "None"));
            Eval("require('lib/tips').showTip()");
            Play("Hit/blow"); Play("hit/bl" + rest); Play(Format("hit/{0}", name)); PlaySound("sfx_click");
            Translate("Flask"); Xlsx::HeroConfig().Get(1);
        '''}))

    def test_what_nobody_answers_to_is_told_with_its_place(self):
        for call, text in (
            ('BLLScriptManager::Call(&line, "SendTide", "1");', "no function SendTide"),
            ('BLLScriptManager::CallWithPlayer("SendTide", player, {}, "");', "no function SendTide"),
            ('''Eval("require('lib/tips').hideTip()");''', "no function hideTip"),
            ('Play("hit/none");', "no hit/none"),
            ('Play("hit/no" + rest);', "no hit/no"),
            ('PlaySound("sfx_none");', "no sound sfx_none"),
            ('Translate("None");', "text None"),
            ("Xlsx::NoneConfigFixedPoint().Get(1);", "no table NoneConfig"),
        ):
            with self.subTest(call):
                self.assert_fault({"src/app/a.cpp": "/* two\nlines */\n" + call}, "src/app/a.cpp:3", text)

    def test_templates_bind_what_their_components_expect(self):
        board = """class Board : public Component {
 public:
  Ptr<Image> Bar, Shade;
  Ptr<Image> Found;
  int Count;

 private:
  Ptr<Image> own;
};
"""
        self.assert_fault({"src/app/board.h": board, "src/app/board.cpp": "void Board::Awake() { Found = Find(); }"},
                          "src/app/board.h:3", "content/UI/Board.template.json binds no Shade of Board")

    def test_somebody_calls_what_is_there_for_scripts(self):
        offers = "src/app/scripts/runtime/battle_utils_js.h"
        self.assert_fault({
            offers: "class BattleUtilsJs {\n  static void Heal();\n  static void Show();\n  static void Bring();\n};\n",
            "src/app/scripts/a.cpp": "void Utils::Heal() {}\nvoid Utils::Show() {}\nvoid Utils::Bring() { Heal(); }\n",
            "content/Data/Js/lib/care.js": "CS.BattleUtilsJs.Bring();",
        }, f"{offers}:3", "nobody calls Show")

    def test_functions_of_scripts_count_where_data_leads_to_them(self):
        functions = '''void Flash() {
  Play("hit/flash");
}

void Add(ActorFuncs& f) {
  f["Strike"] = [](ActorCall& c) { %s };
  f("Unused", "bullet 5") = [](ActorCall& c) { Play("hit/unused"); };
}
'''
        self.assertFalse(self.faults({"src/app/scripts/a.cpp": functions % "Go();"}))
        self.assert_fault({"src/app/scripts/a.cpp": functions % "Flash();"}, "src/app/scripts/a.cpp:2", "no hit/flash")
        self.assertFalse(self.faults({"src/app/scripts/a.cpp": functions % 'Give(c.actor, {"burn", 1});'}))
        self.assert_fault({"src/app/scripts/a.cpp": functions % 'Give(c.actor, {"brun", 1});'}, "src/app/scripts/a.cpp:6", "no buff brun")

    def test_the_list_names_only_what_is_missing(self):
        asks = {"src/app/a.cpp": 'Play("hit/none");\nPlay("hit/nothing");\n'}
        self.assertFalse(self.faults(asks, "Of a larger game.\n  hit/no*\n"))
        self.assert_fault(asks, "elsewhere.txt:2", "hit/blow is there by now", "Of a larger game.\n  hit/no* hit/blow\n")


if __name__ == "__main__":
    unittest.main()
