/*
 * Runs the same small function plain, with a trace call and with a test of a flag, twenty million
 * times each, and compares the times. The functions are kept from being inlined, so that the calls
 * themselves remain.
 */
#include "math/trace/fsp_debuger.h"
#include "ratio.h"

// What traced calls cost in small functions. Switched off, they are to cost one test of a flag.

namespace zarn {
namespace {

constexpr int steps = 20'000'000;
bool flag = false;
int64_t sum = 0;

[[gnu::noinline]] void Work(Fp2 v, int n) { sum += v.x.value + n; }
[[gnu::noinline]] void Plain(Fp2 v, int n) {
  Work(v, n);
  ++sum;
}
[[gnu::noinline]] void Traced(Fp2 v, int n) {
  FSP_TRACK(1, v, n);
  Work(v, n);
  ++sum;
}
[[gnu::noinline]] void Tested(Fp2 v, int n) {
  // Nothing sets the flag, so without the volatile read the compiler could drop the test.
  if (*const_cast<volatile bool*>(&flag)) [[unlikely]]
    sum = v.y.value;
  Work(v, n);
  ++sum;
}

template <auto call> void Run() {
  for (int i = 0; i < steps; ++i) call({i, 1}, i);
}

void RecordFrames() {
  FSPDebuger::EnableLogTrackInternal = true;
  // 20,000 frames of 1,000 calls make as many calls as Run does.
  for (int i = 0; i < steps / 1000; ++i) {
    FSPDebuger::EnterTrackFrame(i);
    for (int k = 0; k < 1000; ++k) Traced({k, 1}, k);
  }
  FSPDebuger::EnableLogTrackInternal = false;
}

}  // namespace
}  // namespace zarn

int main() {
  using namespace zarn;
  CompareRuns("traced call, off, beside a test of a flag", &Run<&Traced>, &Run<&Tested>, 1.15);
  CompareRuns("traced call, off, beside none", &Run<&Traced>, &Run<&Plain>);
  CompareRuns("traced call, on, beside none", &RecordFrames, &Run<&Plain>);
}
