/*
 * Gives film tests a battle, a cinema manager and a way to start a film from a timeline in JSON.
 * Play builds the film's object, reads the timeline into its director, then registers, prepares
 * and, if wanted, shows it. The end of a film is noted as "end:" and its name.
 */
#pragma once

#include "app/battle/bench.h"
#include "app/cinema/cinema_manager.h"
#include "engine/anim/animation_frame.h"
#include "engine/anim/timeline/timeline_director.h"

namespace zarn {

class Films : public testing::Test {
 protected:
  using CinemaControl = CustomTimeline::CinemaControl;
  using CinemaManager = CustomTimeline::CinemaManager;

  Films() : manager(GameObject::Create("Manager")->AddComponent<CinemaManager>()) {
    manager->FinishCallback.Add([](std::string name) { Bench::Note("end:" + name); });
  }

  // A film of this timeline, prepared and running.
  Ptr<CinemaControl> Play(const std::string& timeline, const std::string& settings = "", bool isShown = true) {
    // The settings land inside the CinemaControl, behind its last field, so they must be empty or
    // begin with a comma.
    const auto film = Bench::Make(R"({name: "Film", components: [{$type: "TimelineDirector"},
      {$type: "WaitReceiver", director: "@Film"}, {$type: "CinemaControl", Director: "@Film", WaitReceiver: "@Film")" +
                                  settings + "}]}");
    DataReader reader("test");
    film->GetComponent<TimelineDirector>()->asset = reader.Create<Timeline>(Json::Parse(timeline, Json::Mode::Lenient));
    reader.ThrowProblems();
    const auto control = film->GetComponent<CinemaControl>();
    // Fails while another film has the name, so a test must end one film before it plays the next.
    EXPECT_TRUE(manager->RegisterCinema("film", control));
    manager->InitCinemaControl("film");
    manager->InitCinemaDirector("film");
    EXPECT_FALSE(film->activeSelf());
    if (isShown) manager->PlayCinema("film");
    return control;
  }

  AnimationFrame animation;
  BattleBench battle;
  Ptr<CinemaManager> manager;
};

}  // namespace zarn
