import tempfile
import unittest
from pathlib import Path

from conventions import find_faults

CHECKOUT = Path(__file__).resolve().parents[2]


class Conventions(unittest.TestCase):
    def faults(self, files):
        with tempfile.TemporaryDirectory() as folder:
            for name, text in files.items():
                path = Path(folder, name)
                path.parent.mkdir(parents=True, exist_ok=True)
                path.write_text(text)
            return list(find_faults(Path(folder)))

    def assert_fault(self, files, place, text):
        faults = self.faults(files)
        self.assertEqual(len(faults), 1, faults)
        self.assertTrue(faults[0].startswith(place + ": "), faults[0])
        self.assertIn(text, faults[0])

    def test_the_checkout_keeps_them(self):
        faults = list(find_faults(CHECKOUT))
        if faults:
            self.fail("\n" + "\n".join(faults))

    def test_includes_never_point_up(self):
        up = '/* a\nb */\n#include "engine/core/error.h"\n  #  include "app/battle/actor.h"  // why not\n'
        self.assert_fault({"src/net/a.cpp": up}, "src/net/a.cpp:4", "floor 4")
        self.assert_fault({"tests/engine/a_test.cpp": up}, "tests/engine/a_test.cpp:4", "floor 4")
        self.assert_fault({"src/news/a.h": ""}, "src/news/a.h:1", "no floor")
        self.assertFalse(self.faults({"src/app/a.cpp": up, "src/main.cpp": up, "tests/end_to_end/a.cpp": up}))
        self.assertFalse(self.faults({"src/net/a.cpp": '// #include "app/a.h"\n#include "math/curve.h"\n#include <map>\n'}))

    def test_rooms_include_only_those_below(self):
        up = '#include "app/ui/windows.h"\n#include "app/battle/actor.h"\n'
        self.assert_fault({"src/app/root/a/b.cpp": up}, "src/app/root/a/b.cpp:2", "app/battle, above app/root")
        self.assert_fault({"tests/app/root/a_test.cpp": up}, "tests/app/root/a_test.cpp:2", "app/battle, above app/root")
        self.assert_fault({"src/app/level/a.cpp": '#include "app/client.h"\n'}, "src/app/level/a.cpp:1", "above app/level")
        self.assert_fault({"src/app/shop/a.h": ""}, "src/app/shop/a.h:1", "in no room yet")
        self.assertFalse(self.faults({name: up for name in ("src/app/a.cpp", "src/app/battle/a.h", "tests/app/client/a.cpp")}))
        self.assertFalse(self.faults({"tests/app/battle/a.h": '#include "app/fill_hooks.h"\n'}))

    def test_rooms_never_stand_on_themselves(self):
        rooms = {
            "src/engine/ui/CMakeLists.txt": "# room(USES engine/gfx)\nroom(USES engine/text\n  engine/core TYPES)",
            "src/engine/text/CMakeLists.txt": "room(TYPES_OF engine/ui USES engine/gfx LIBS engine/ui)",
            "src/app/battle/CMakeLists.txt": "room(USES app/input engine/ui)",
            "src/app/CMakeLists.txt": "room(USES ${rooms} app/battle)",
        }
        self.assertFalse(self.faults(rooms))
        circle = "stand on themselves: engine/ui > engine/text > engine/gfx > engine/ui"
        self.assert_fault({**rooms, "src/engine/gfx/CMakeLists.txt": "room(USES engine/ui)"}, "src/engine/ui/CMakeLists.txt:1", circle)
        self.assert_fault({"src/app/battle/CMakeLists.txt": "room(USES app/hud)"}, "src/app/battle/CMakeLists.txt:1", "uses app/hud")
        self.assert_fault({"src/engine/ui/CMakeLists.txt": "room(USES host)"}, "src/engine/ui/CMakeLists.txt:1", "uses host")

    def test_headers_use_no_namespace(self):
        using = "#pragma once\nusing namespace zarn;\n"
        self.assert_fault({"src/app/a.h": using, "src/app/a.cpp": using}, "src/app/a.h:2", "using namespace")

    def test_heavy_headers_stay_inside(self):
        files = {
            "src/engine/gfx/gl.h": "#include <map>\n#include <GLES3/gl3.h>\n",
            "src/engine/gfx/device.h": '#include "engine/gfx/gl.h"\n',
            "src/engine/gfx/device.cpp": '#include "engine/gfx/device.h"\n',
            "tests/engine/gfx/device_test.cpp": '#include "engine/gfx/device.h"\n#include <SDL2/SDL.h>\n',
        }
        self.assertFalse(self.faults(files))
        files["src/app/a.cpp"] = '#include "engine/gfx/device.h"\n'
        self.assert_fault(files, "src/engine/gfx/gl.h:2", "src/app/a.cpp")

    def test_few_see_headers_that_grow(self):
        files = {f"src/app/battle/{i}.cpp": '#include "app/battle/fwd.h"\n' for i in range(60)}
        files["src/app/battle/fwd.h"] = '#include "app/battle/enums/buff_logic_type.h"\n'
        files["src/app/battle/enums/buff_logic_type.h"] = ""
        self.assert_fault(files, "src/app/battle/enums/buff_logic_type.h:1", "60 sources see this header")
        del files["src/app/battle/0.cpp"]
        self.assertFalse(self.faults(files))

    def test_tables_are_read_through_config(self):
        tables = '#include "common_struct.pb.h"\n#include "xlsx.pb.h"\n'
        self.assert_fault({"src/app/battle/a.cpp": tables}, "src/app/battle/a.cpp:2", "config/xlsx")
        self.assertFalse(self.faults({"src/config/a.cpp": tables, "tests/config/a_test.cpp": tables}))

    def test_libraries_have_a_licence(self):
        files = {"tools/packages.txt": "# Packages\ncmake\nlibzip-dev\n", "LICENSES/README.md": "| libzip | BSD | `libzip` |"}
        self.assert_fault(files, "tools/packages.txt:3", "libzip-dev has no licence")
        files["LICENSES/README.md"] = "| libzip | BSD | `libzip-dev` |"
        self.assertFalse(self.faults(files))


if __name__ == "__main__":
    unittest.main()
