import sys
import tempfile
import unittest
from pathlib import Path

ROOT = Path(__file__).resolve().parents[3]
sys.path.insert(0, str(ROOT / "tools"))
import trace_ids


class TraceIdsTest(unittest.TestCase):
    def setUp(self):
        folder = tempfile.TemporaryDirectory()
        self.addCleanup(folder.cleanup)
        self.root = Path(folder.name)
        (self.root / "src").mkdir()

    def calls(self, **files):
        for name, text in files.items():
            (self.root / "src" / f"{name}.cpp").write_text(text)
        return list(trace_ids.read_calls(self.root))

    def faults(self, text, owners={}):
        return list(trace_ids.find_faults(self.calls(a=text), owners))

    def test_these_sources_have_no_faults(self):
        owners = trace_ids.read_list()
        self.assertEqual([], list(trace_ids.find_faults(trace_ids.read_calls(ROOT), owners)))

    def test_names_functions(self):
        text = """
            namespace a { // {
            struct Hero { void Run() { if (x) { FSP_TRACK(1); } } };
            template <class T> int Hero::Jump(T t) const {
              auto f = [](int) { return '{'; };
              FSP_TRACK(2, f(1, 2), t);  // FSP_TRACK(9);
            }
            Hero::Hero(int x) : a{x}, b(x) { FSP_TRACK(3, x); }
            }"""
        self.assertEqual([("Hero.Run", 0, 3), ("Hero.Jump", 2, 6), ("Hero.Hero", 1, 8)],
                         [(call.function, call.value_count, call.line) for call in self.calls(a=text)])

    def test_reads_rows_of_script_classes(self):
        text = """k["gss"] = {.trace = {.map = 3109,
                                        .gone = 3108}, .gone = {ClearToKept}};
                  k["zz"] = Twin(k["gss"], {.map = 9});"""
        self.assertEqual([(3109, "ActorJs_gss.initSpecFuncMap", 1), (3108, "ActorJs_gss.OnDestroy", 2),
                          (9, "ActorJs_zz.initSpecFuncMap", 3)],
                         [(call.id, call.function, call.line) for call in self.calls(a=text)])

    def test_refuses_what_would_mix_up_traces(self):
        a = "void A::F() { FSP_TRACK(%s); }"
        self.assertEqual([], self.faults(a % 7, {7: "A.F"}))
        self.assertEqual([], self.faults(a % 7, {7: "A"}))
        self.assertEqual(["src/a.cpp:1: 7 belongs to B.F, and this is A.F"], self.faults(a % 7, {7: "B.F"}))
        self.assertIn("no id yet", self.faults(a % 0)[0])
        self.assertIn("too large", self.faults(a % 4096)[0])
        self.assertEqual(["src/a.cpp:2: 7 is the id of src/a.cpp:1"], self.faults(a % 7 + "\n" + a % 7))

        double = self.root / "list.tsv"
        double.write_text("# ids\n7\tA\n7\tB\n")
        self.assertRaisesRegex(ValueError, "list.tsv:3: 7 stands there twice", trace_ids.read_list, double)

    def test_numbers_new_calls(self):
        calls = self.calls(a="void F() { FSP_TRACK(0, 1); FSP_TRACK(2); FSP_TRACK(0); }",
                           b="void G() { FSP_TRACK(0); }")
        self.assertEqual(3, trace_ids.number(self.root, calls, {1: "H", 4: "H"}))
        self.assertEqual([3, 2, 5, 6], [call.id for call in self.calls()])

    def test_writes_the_table_as_traces_are_printed_by(self):
        table = trace_ids.make_table(self.calls(a="void F() {\n FSP_TRACK(300, 1); }"), "r1")
        self.assertEqual("0a1508ac0210011a09" + b"src/a.cpp".hex() + "20022a01" "46" "12027231", table.hex())


if __name__ == "__main__":
    unittest.main()
