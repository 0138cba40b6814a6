#pragma once

#include <gtest/gtest.h>

#include <string>
#include <string_view>
#include <utility>

#include "engine/core/frame_time.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/main_loop.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_frame.h"
#include "engine/scene/template.h"

namespace zarn {

// A world for one test, without picture, sound and clock.
//
//   Bench bench;
//   auto hero = bench.Make(R"({name: "Hero", components: [{$type: "Mover", speed: 2}]})");
//   bench.Step(3);
//   EXPECT_EQ(hero->transform().position(), Vector3(6, 0));
//
// Code under test may leave marks with `Bench::Note`; `TakeNotes` gives them, separated by blanks. Errors
// in the log fail the test, unless it takes them with `TakeErrors`.
class Bench {
 public:
  Bench() {
    notes.clear();
    logBefore = SetLogSink([this](LogLevel level, std::string_view, std::string_view message) {
      if (level == LogLevel::Error) (errors += message) += "\n";
    });
  }
  ~Bench() {
    Scene::Clear();
    MainLoop::Shutdown();
    SetLogSink(std::move(logBefore));
    EXPECT_EQ(errors, "") << "if they belong to the test: TakeErrors";
  }

  // One a line.
  std::string TakeErrors() { return std::exchange(errors, {}); }

  static void Note(std::string_view note) { (notes += notes.empty() ? "" : " ") += note; }
  static std::string TakeNotes() { return std::exchange(notes, {}); }

  // An object as templates describe it; quotes around names may be left out.
  static Ptr<GameObject> Make(std::string_view text, Ptr<Transform> parent = nullptr) {
    const Own<GameObject> read = ReadText(text);
    return NamedObject::Instantiate(read, parent);
  }
  static Own<GameObject> ReadText(std::string_view text) {
    DataReader reader("test");
    Own<GameObject> read = ReadTemplate(Json::Parse(text, Json::Mode::Lenient), reader);
    reader.ThrowProblems();
    return read;
  }

  // Frames of one fixed step each.
  static void Step(int frames = 1) {
    for (int i = 0; i < frames; ++i) MainLoop::Step(FrameTime::fixedDeltaTime);
  }

 private:
  std::string errors;
  LogSink logBefore;
  SceneFrame scenes;
  static inline std::string notes;
};

}  // namespace zarn
