#pragma once

#include "app/cutscene/cutscene.h"
#include "app/cutscene/groups.h"
#include "engine/core/format.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui_bench.h"

namespace zarn {

// Notes what the play head does to it; fails when it is told to.
class NotingClip : public Vantor::ActionClips::ActorActionClip {
 public:
  bool fails = false;

 protected:
  using ActorActionClip::OnUpdate;
  void OnEnter() override {
    if (fails) throw InvalidOperationError("out of film");
    Note("+");
  }
  void OnUpdate(float time) override { Note(Format(":{0:0.##}", time)); }
  void OnExit() override { Note("-"); }
  void OnReverseEnter() override { Note("<-"); }
  void OnReverse() override { Note("<+"); }

 private:
  void Note(const std::string& what) const { Bench::Note(_name + what); }
};

class Cutscenes : public testing::Test {
 protected:
  using Cutscene = Vantor::Cutscene;

  // Of one actor group, whose clips are given as JSON, on an object with a canvas group.
  Ptr<Cutscene> Make(const std::string& clips, const std::string& settings = "_length: 1", const std::string& groups = "") {
    const auto object = bench.MakeUI(
        R"({name: "Panel", transform: {$type: "RectTransform"}, components: [{$type: "CanvasGroup"}, {$type: "Cutscene", )" +
        settings + R"(, groups: [{$type: "ActorGroup", _actor: "@Panel", tracks: [{clips: [)" + clips + "]}]}" + groups +
        "]}]}");
    return object->GetComponent<Cutscene>();
  }
  // In frames of 0.3 seconds at most: longer ones are cut.
  static void Pass(double seconds) {
    for (; seconds > 0.3; seconds -= 0.3) MainLoop::Step(0.3);
    MainLoop::Step(seconds);
  }

  UIBench bench;
};

}  // namespace zarn
