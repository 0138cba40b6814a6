/*
 * Small building blocks for timing frames: a mean over a sliding window, a list of fixed capacity,
 * and a record that compares by duration alone. The window carries its sum along, so reading the
 * mean costs the same however many samples it holds.
 */
#pragma once

#include <cstdint>
#include <queue>
#include <vector>

#include "engine/core/error.h"

namespace zarn::Analysis {

// The average of the latest samples.
class HIDDEN MovingAverage {
 public:
  explicit MovingAverage(int32_t windowSize) : _windowSize(static_cast<size_t>(windowSize)) {}

  void Sample(int64_t sample) {
    _samples.push(sample);
    _sampleAccumulator += sample;
    // The newest sample counts before the oldest leaves. With a window of 11, the twelfth sample
    // pushes out the first and 11 remain.
    if (_samples.size() <= _windowSize) return;
    _sampleAccumulator -= _samples.front();
    _samples.pop();
  }
  // Whole-number division drops the fraction, for the float variant too: 3 and 4 average to 3.
  int64_t GetAverage() const { return _samples.empty() ? 0 : _sampleAccumulator / static_cast<int64_t>(_samples.size()); }
  float GetAverageFloat() const { return static_cast<float>(GetAverage()); }

 private:
  const size_t _windowSize;
  std::queue<int64_t> _samples;
  int64_t _sampleAccumulator = 0;
};

// A list that never grows beyond its first size.
template <class T> class HIDDEN SimpleList {
 public:
  explicit SimpleList(uint32_t capacity) : Items(capacity) {}

  std::vector<T> Items;
  int32_t Count = 0;

  int32_t Blank() const { return static_cast<int32_t>(Items.size()) - Count; }
  void Add(T item) { AddRange({std::move(item)}, 0, 1); }
  void AddRange(const std::vector<T>& source, int32_t start, int32_t count) {
    // A negative count passes this test and is caught by the next. Both come before the copy, so a
    // refused call changes nothing.
    if (count > Blank()) throw Error("not enough space");
    if (start < 0 || count < 0 || static_cast<size_t>(start) + static_cast<size_t>(count) > source.size())
      throw IndexError("beyond the source");
    std::copy_n(source.begin() + start, count, Items.begin() + Count);
    Count += count;
  }
};

// A frame, ordered by how long it took.
struct HIDDEN LowRecord {
  int32_t OrderID = 0;
  float frameTimeMs = 0;

  auto operator<=>(const LowRecord& other) const { return frameTimeMs <=> other.frameTimeMs; }
  bool operator==(const LowRecord& other) const { return frameTimeMs == other.frameTimeMs; }
};

}  // namespace zarn::Analysis
