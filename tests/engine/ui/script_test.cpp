/*
 * Builds a small interface from script and uses it through the pointers of a UIBench, to show that
 * script and engine share the same objects, events and layout. The script runs first, a Step lays
 * the canvas out, and only then do the taps have places to aim at.
 */
#include "engine/script_bench.h"
#include "engine/ui_bench.h"

namespace zarn {
namespace {

class ScriptedUI : public ScriptTest {
 protected:
  UIBench bench;
};

TEST_F(ScriptedUI, BuildsAndAnswers) {
  Eval(R"(
    const canvas = CS.GameObject.Find('Canvas');
    var clicks = 0, changes = '';
    function make(name, kind) {
      const object = CS.GameObject.Create(name, canvas.transform);
      object.AddComponent(CS.RectTransform).sizeDelta = new CS.Vector2(100, 40);
      object.AddComponent(CS.CanvasItem);
      return object.AddComponent(kind);
    }
    var button = make('Button', CS.Button), toggle = make('Toggle', CS.Toggle);
    const group = canvas.AddComponent(CS.VerticalLayoutGroup);
    group.childForceExpandHeight = false;
    group.spacing = 20;
    const count = () => ++clicks;
    button.onClick.add(count);
    toggle.onValueChanged.add(on => { changes += on; if (on) button.onClick.remove(count) });
  )");
  bench.Step();
  // Both children keep their height of 40 at the top: the button takes 720 to 680, the spacing
  // ends at 660, and the toggle's middle is 20 lower, at 640.
  EXPECT_EQ(UIBench::MiddleOf(GameObject::Find("Toggle")).y, 720 - 80);
  bench.Tap(GameObject::Find("Button"));
  bench.Tap(GameObject::Find("Toggle"));
  bench.Tap(GameObject::Find("Button"));
  // The toggle's listener removes count, the same function object that was added, so the second
  // tap on the button is not counted.
  EXPECT_EQ(Text("[clicks, changes, toggle.isOn, toggle.navigation.mode === CS.Navigation.Mode.Automatic]"),
            "1,true,true,true");
  EXPECT_EQ(Text("button.transform.GetWorldCorners()[0].y"), "680");
  EXPECT_EQ(Text("button.transform.ScreenToLocal(new CS.Vector2(640, 700), null).y"), "0");
}

}  // namespace
}  // namespace zarn
