/*
 * Swaps the log sink for one that collects or throws, and checks that no line gets lost. Both
 * tests keep the sink that SetLogSink returns and put it back.
 */
#include "engine/core/log.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

namespace zarn {
namespace {

TEST(LogTest, TakesLinesFromAllThreads) {
  // No lock guards this vector, so the test relies on Log calling the sink for one thread at a
  // time.
  std::vector<std::string> lines;
  const LogSink before = SetLogSink([&](LogLevel, std::string_view tag, std::string_view message) {
    lines.push_back(std::string(tag) + ":" + std::string(message));
    if (message == "outer") Log(LogLevel::Debug, "sink", "inner");
  });
  {
    std::vector<std::jthread> threads;
    for (int i = 0; i < 4; ++i) {
      threads.emplace_back([] {
        for (int line = 0; line < 100; ++line) Log(LogLevel::Info, "thread", "line");
      });
    }
  }
  Log(LogLevel::Info, "main", "outer");
  SetLogSink(before);
  // 4 * 100 thread lines, "outer", and the "inner" that the sink logs from within itself make 402.
  EXPECT_EQ(lines.size(), 402u);
  EXPECT_EQ(lines.back(), "sink:inner");
}

TEST(LogTest, AFailingSinkLosesNoLine) {
  const LogSink before = SetLogSink([](LogLevel, std::string_view, std::string_view) { throw std::runtime_error("full"); });
  testing::internal::CaptureStderr();
  Log(LogLevel::Warning, "disk", "nearly full");
  SetLogSink(before);
  EXPECT_EQ(testing::internal::GetCapturedStderr(), "[Warning|disk] nearly full\n");
}

}  // namespace
}  // namespace zarn
