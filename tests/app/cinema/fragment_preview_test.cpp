/*
 * Asks a preview for models and checks which one it shows when requests overtake each other. Its
 * two callbacks write notes, whose order tells what was loaded and when. Loading goes on beside
 * the frames, so tests step frames until the wanted state is there.
 */
#include "app/cinema/plot/fragment_preview.h"
#include "app/battle/bench.h"

namespace zarn {
namespace {

using namespace Plot;

class Viewer : public testing::Test {
 protected:
  Viewer()
      : viewer(Bench::Make("{components: [{$type: 'FragmentPreview', RotateSensitivity: 60}]}")
                   ->GetComponent<FragmentPreview>()) {
    viewer->OnLoading = [](bool isLoading) { Bench::Note(isLoading ? "loading" : "done"); };
    viewer->OnModelLoaded = [](Ptr<Transform> model, PlotPrefabType) { Bench::Note(model->name()); };
  }
  void Show(const std::string& id) { static_cast<void>(viewer->SetPreview(PlotPrefabType::Plot, id)); }

  // Workers load what the frames wait for.
  template <class F> void Until(F&& condition) {
    // The short sleep gives the workers real time; frames alone could run through faster than a
    // model loads.
    battle.Until(condition, [] { usleep(200); });
  }

  BattleBench battle;
  const Ptr<FragmentPreview> viewer;
};

TEST_F(Viewer, ShowsWhatWasAskedForLast) {
  Show("Nothing");
  Until([&] { return !viewer->IsLoading(); });
  EXPECT_EQ(Bench::TakeNotes(), "loading done");
  EXPECT_FALSE(viewer->Root());

  // The delay keeps "Elsewhere" from loading before "Ferry" replaces it, so it leaves only a
  // "loading" behind.
  viewer->LoadDelayMs = 20;
  Show("Elsewhere");
  Show("Ferry");
  Until([&] { return !viewer->IsLoading(); });
  battle.Frame(5);
  EXPECT_TRUE(viewer->Root());
  const std::string name = viewer->Root()->name();
  EXPECT_EQ(Bench::TakeNotes(), "loading loading " + name + " done");
  Show("Ferry");
  EXPECT_EQ(Bench::TakeNotes(), name + " done") << "it is there already";
}

TEST_F(Viewer, ShowsItsModelAgainWhenTheSceneIsNotWantedAfterAll) {
  Show("Ferry");
  Until([&] { return static_cast<bool>(viewer->Root()); });
  viewer->LoadDelayMs = 20;
  // The model is hidden at once, while the request for the scene is still in its delay. Asking for
  // "Ferry" again replaces that request and shows the old model without another frame.
  static_cast<void>(viewer->SetPreview(PlotPrefabType::Scene, ""));
  EXPECT_FALSE(viewer->Root()->activeSelf());
  Show("Ferry");
  EXPECT_TRUE(viewer->Root()->activeSelf());
  Bench::TakeNotes();
}

TEST_F(Viewer, TurnsItsModelALittle) {
  Show("Ferry");
  Until([&] { return static_cast<bool>(viewer->Root()); });
  viewer->Rotate({1, 0});
  battle.Frame(60);
  // One unit at a sensitivity of 60 comes to 20 degrees here.
  EXPECT_NEAR(viewer->Root()->transform().eulerAngles().y, 20, 0.01);
  Bench::TakeNotes();
}

}  // namespace
}  // namespace zarn
