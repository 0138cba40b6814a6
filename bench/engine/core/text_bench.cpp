/*
 * Measures parsing and writing of a large JSON text and the formatting of one short line. Reading
 * and writing share a single text, which is built on first use and kept.
 */
#include <benchmark/benchmark.h>

#include "engine/core/format.h"
#include "engine/core/json.h"

using namespace zarn;

namespace {

// Like authored actions, 10 MB of them.
const std::string& Content() {
  static const std::string text = [] {
    Json list = Json::List();
    const Json action = Json::Parse(R"({"Name":"attack","ActionType":2,"TotalDuration":0.25,"HitDataList":[
        {"TickRange":{"Start":0.1,"End":0.2},"HitBox":{"Min":[0,0],"Max":[1.5,1]},"Victim":{"Action":"hurt by a fist"}}]})");
    // Counts only the actions as written on their own; the list's brackets and commas come on top,
    // so the text ends up somewhat longer than 10 MB.
    for (size_t size = 0; size < 10'000'000; size += action.Write(1).size()) list.Add(action);
    return list.Write(1);
  }();
  return text;
}

void ReadJson(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(Json::Parse(Content()));
  // Iterations times the length of the text lets the report give bytes per second.
  state.SetBytesProcessed(state.iterations() * static_cast<int64_t>(Content().size()));
}
BENCHMARK(ReadJson)->Unit(benchmark::kMillisecond);

void WriteJson(benchmark::State& state) {
  // Parsed ahead of the loop, so only writing is timed.
  const Json json = Json::Parse(Content());
  for (auto _ : state) benchmark::DoNotOptimize(json.Write());
}
BENCHMARK(WriteJson)->Unit(benchmark::kMillisecond);

void FormatLine(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(Format("{0:F2} of {1}", 12.345, 7));
}
BENCHMARK(FormatLine);

}  // namespace

BENCHMARK_MAIN();
