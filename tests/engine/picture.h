#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <memory>
#include <sstream>
#include <string>
#include <vector>

#include "engine/bench.h"
#include "engine/core/format.h"
#include "engine/gfx/gles_device.h"
#include "engine/gfx/graphics.h"
#include "engine/gfx/png.h"
#include "engine/gfx/screen.h"
#include "engine/gfx/trace_device.h"

// The driver sometimes leaves memory behind.
extern "C" __attribute__((used)) inline const char* __lsan_default_suppressions() { return "leak:swrast_dri.so"; }

namespace zarn {

// A world whose frames are drawn, on a screen of 480 × 270 pixels. There is a camera that sees 10 units of
// height around the origin.
class DrawingBench : public Bench {
 public:
  explicit DrawingBench(std::shared_ptr<Device> device) : graphics(UseScreen(std::move(device))) {
    Ptr<GameObject> holder = GameObject::Create("Camera");
    holder->transform().SetPosition({0, 0, -10});
    camera = holder->AddComponent<Camera>();
    camera->orthographic = true;
    camera->backgroundColor = {0.1f, 0.15f, 0.2f, 1};
  }
  ~DrawingBench() { Screen::SetDisplay({}); }

  Graphics graphics;
  Ptr<Camera> camera;

 private:
  static std::shared_ptr<Device> UseScreen(std::shared_ptr<Device> device) {
    Screen::Display display;
    display.width = 480;
    display.height = 270;
    Screen::SetDisplay(display);
    return device;
  }
};

// The picture itself.
//
//   PictureBench bench;
//   bench.Make(R"({name: "Hero", components: [{$type: "SpriteRenderer", …}]})");
//   bench.ExpectPicture("hero");     as in data/hero.png beside the test
//
// ACCEPT=1 ./test gfx writes the pictures anew. One that is wrong is left in the folder for temporary files.
class PictureBench : public DrawingBench {
 public:
  PictureBench() : DrawingBench(SharedDevice()) {}

  GlesDevice& Gles() { return *SharedDevice(); }

  // Draws a frame; row by row, the lowest first.
  std::vector<Color32> Draw() {
    Step();
    return Gles().ReadPixels(graphics.Picture());
  }
  Color32 PixelAt(int x, int y) { return Gles().ReadPixels(graphics.Picture())[static_cast<size_t>(y * 480 + x)]; }

  // Drivers round differently, and edges may fall on the next pixel.
  void ExpectPicture(const std::string& name, std::string_view folder = TEST_DATA) {
    const std::vector<Color32> drawn = Draw();
    const std::filesystem::path file = std::filesystem::path(folder) / (name + ".png");
    if (std::getenv("ACCEPT") != nullptr) {
      std::filesystem::create_directories(file.parent_path());
      std::ofstream(file, std::ios::binary) << EncodePng(drawn, 480);
      return;
    }
    std::ostringstream text;
    text << std::ifstream(file, std::ios::binary).rdbuf();
    ASSERT_FALSE(text.view().empty()) << "There is no " << file << ". If the picture is right: ACCEPT=1";
    const Own<Texture2D> wanted = Texture2D::Decode(text.view());
    int wrong = 0;
    for (int y = 0; y < 270; ++y) {
      for (int x = 0; x < 480; ++x) wrong += IsFar(wanted->GetPixel(x, y), drawn[static_cast<size_t>(y * 480 + x)]);
    }
    if (wrong <= 480 * 270 / 500) return;
    const std::filesystem::path left = std::filesystem::temp_directory_path() / (name + ".wrong.png");
    std::ofstream(left, std::ios::binary) << EncodePng(drawn, 480);
    ADD_FAILURE() << wrong << " pixels differ from " << file << "; see " << left;
  }

 private:
  // One for the whole program: making one takes longer than most tests.
  static const std::shared_ptr<GlesDevice>& SharedDevice() {
    static auto* device = new std::shared_ptr<GlesDevice>(std::make_shared<GlesDevice>());
    return *device;
  }

  static bool IsFar(Color32 a, Color32 b) {
    constexpr int tolerance = 12;
    return std::abs(a.r - b.r) > tolerance || std::abs(a.g - b.g) > tolerance || std::abs(a.b - b.b) > tolerance;
  }
};

// The same as lines of text: what is drawn, with what, in which order.
class TraceBench : public DrawingBench {
 public:
  TraceBench() : TraceBench(std::make_shared<TraceDevice>()) {}

  std::string Draw() {
    trace->TakeLines();
    Step();
    return trace->TakeLines();
  }

  const std::shared_ptr<TraceDevice> trace;

 private:
  explicit TraceBench(std::shared_ptr<TraceDevice> device) : DrawingBench(device), trace(device) {}
};

}  // namespace zarn
