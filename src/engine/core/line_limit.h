#pragma once

#include <cstdint>
#include <mutex>

namespace zarn {

// For lines that others can cause, who could fill the disk: in each second so many are written, and the others only counted.
// Any thread may ask.
class LineLimit {
 public:
  explicit LineLimit(int inASecond) : most(inASecond) {}

  struct Answer {
    bool mayBeWritten;
    int leftOut;  // in the second before, told once
  };
  Answer Ask(int64_t now) {  // in seconds of any clock
    const std::lock_guard lock(mutex);
    int leftOut = 0;
    if (now != second) {
      leftOut = lines > most ? lines - most : 0;
      second = now;
      lines = 0;
    }
    return {++lines <= most, leftOut};
  }

 private:
  const int most;
  std::mutex mutex;
  int64_t second = 0;
  int lines = 0;
};

}  // namespace zarn
