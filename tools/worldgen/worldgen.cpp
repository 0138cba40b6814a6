// For who makes worlds:
//
//   worldgen try WORLD.json [COUNT]  shows some of the trees that runs get from painted grids
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <random>
#include <set>

#include "app/worldgen/worlds/painted_grid.h"
#include "engine/core/data_reader.h"
#include "engine/core/json.h"

using namespace zarn;
namespace fs = std::filesystem;

namespace {

Json Read(const fs::path& file) {
  std::ifstream in(file, std::ios::binary);
  if (!in) throw FormatError("there is no " + file.string());
  return Json::Parse(std::string(std::istreambuf_iterator<char>(in), {}), Json::Mode::Lenient);
}

// Rows of its grid, the highest one first, with what its rooms are.
std::string Draw(const WorldGenResult& world) {
  std::string rows;
  for (int32_t y = world.Height - 1; y >= 0; --y) {
    std::string row(static_cast<size_t>(world.Width), '.');
    for (const auto& room : world.Rooms) {
      if (room->Y == y) row[static_cast<size_t>(room->X)] = static_cast<char>('0' + room->FuncType);
    }
    rows += row + '\n';
  }
  return rows;
}

// Counts them, too: a grid that gives few kinds of trees is a dull one.
bool TryGrids(const fs::path& file, unsigned count) {
  WorldGen::PaintedWorld painted;
  DataReader reader(file.string());
  reader.Fill(painted, Read(file));
  reader.ThrowProblems();
  std::map<int32_t, int> sizes;
  std::set<std::string> different;
  for (unsigned seed = 0; seed < count; ++seed) {
    std::mt19937 random(seed);
    const auto world = painted.Generate(
        [&](int32_t min, int32_t max) { return min + static_cast<int32_t>(random() % static_cast<unsigned>(max - min)); });
    if (!world) {
      std::fprintf(stderr, "%s leaves no room for a world with all its ends\n", file.c_str());
      return false;
    }
    ++sizes[world->Rooms.Count()];
    const std::string drawn = Draw(*world);
    different.insert(drawn);
    if (seed < 10) std::printf("%s\n", drawn.c_str());
  }
  for (const auto& [rooms, worlds] : sizes) std::printf("%d rooms: %d\n", rooms, worlds);
  std::printf("%zu are different\n", different.size());
  return true;
}

}  // namespace

int main(int count, char** arguments) {
  const std::string command = count > 1 ? arguments[1] : "";
  try {
    if (command == "try" && count >= 3) return TryGrids(arguments[2], count > 3 ? std::stoul(arguments[3]) : 10) ? 0 : 1;
    std::fprintf(stderr, "usage: worldgen try WORLD.json [COUNT]\n");
    return 2;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
