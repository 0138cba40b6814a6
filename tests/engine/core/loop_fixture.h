#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <string_view>
#include <utility>

#include "engine/core/frame_time.h"
#include "engine/core/log.h"
#include "engine/core/main_loop.h"
#include "engine/core/wait.h"

namespace zarn {

// A main loop for one test, which leaves nothing behind.
class Loop : public testing::Test {
 protected:
  std::string log;
  std::string errors;
  LogSink before = SetLogSink([this](LogLevel, std::string_view, std::string_view text) { errors += text; });
  void Note(std::string_view note) { (log += log.empty() ? "" : " ") += note; }
  std::string TakeErrors() { return std::exchange(errors, {}); }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) MainLoop::Step(0.1);
  }
  ~Loop() override {
    MainLoop::Shutdown();
    EXPECT_TRUE(WaitList::IsEmpty());
    SetLogSink(before);
  }
};

// Calls something when it is destroyed.
struct Guard {
  std::function<void()> end;
  ~Guard() { end(); }
};

}  // namespace zarn
