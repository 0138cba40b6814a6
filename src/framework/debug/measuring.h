#pragma once

#include <cstdint>
#include <string>

#include "engine/core/marks.h"
#include "engine/core/pointers.h"

namespace zarn::Moxa::Debug {

// Measures the steps of some work, and writes them all to the log when it ends.
class TimeSampler : public Object {
 public:
  explicit TimeSampler(const std::string& name);
  ~TimeSampler() override { Dispose(); }

  void Sample(const std::string& step);  // since the sample before
  void Dispose();

 private:
  int64_t ElapsedMilliseconds() const;

  const std::string m_name;
  const int64_t start;
  int64_t m_lastSampleTime = 0;
  std::string m_sb;
};

// Frames a second, measured anew each second.
class FpsCalc : public Object {
 public:
  void Update();  // once a frame
  PROPERTY float Fps() const { return m_fps; }

 private:
  int32_t m_frames = 0;
  int64_t m_lastTickCount = 0;
  float m_fps = 0;
};

}  // namespace zarn::Moxa::Debug
