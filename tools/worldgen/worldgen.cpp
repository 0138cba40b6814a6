// Makes what the game loads of its worlds:
//
//   worldgen layout GRID.json RESULT.json   a random tree of rooms on a painted grid
//   worldgen briefs CONTENT                 what must be known of each room's stage, from its template
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>

#include "app/worldgen/stage/stage_boundary_gen_comp.h"
#include "app/worldgen/stage/stage_info_store.h"
#include "app/worldgen/worlds/painted_grid.h"
#include "app/worldgen/worlds/world_gen_controller.h"
#include "app/worldgen/worlds/world_gen_result.h"
#include "engine/core/data_writer.h"
#include "engine/scene/template.h"

using namespace zarn;
namespace fs = std::filesystem;

namespace {

Json Read(const fs::path& file) {
  std::ifstream in(file, std::ios::binary);
  if (!in) throw FormatError("there is no " + file.string());
  return Json::Parse(std::string(std::istreambuf_iterator<char>(in), {}), Json::Mode::Lenient);
}

void Write(const fs::path& file, const DataAsset& asset) {
  fs::create_directories(file.parent_path());
  std::ofstream(file, std::ios::binary) << DataWriter().Write(asset).Write() << '\n';
}

// Rows of the grid, the highest one first, as the result has filled them.
void Show(const WorldGenResult& world) {
  for (int32_t y = world.Height - 1; y >= 0; --y) {
    std::string row(static_cast<size_t>(world.Width), '.');
    for (const auto& room : world.Rooms) {
      if (room->Y == y) row[static_cast<size_t>(room->X)] = static_cast<char>('0' + room->FuncType);
    }
    std::printf("%s\n", row.c_str());
  }
}

bool MakeLayout(const fs::path& grid, const fs::path& file) {
  constexpr int attempts = 20;
  WorldGen::PaintedGrid painted;
  DataReader reader(grid.string());
  reader.Fill(painted, Read(grid));
  reader.ThrowProblems();
  WorldGen::WorldGenController maker;
  for (int attempt = 0; attempt < attempts; ++attempt) {
    if (!maker.WorldGen(painted.ToModel()) || !maker.LostEnds().empty()) continue;
    WorldGenResult world;
    world.Theme = painted.theme;
    world.ConvertFromWorldTree(*maker.start, maker.mapW, maker.mapH);
    Write(file, world);
    Show(world);
    return true;
  }
  std::fprintf(stderr, "%s leaves no room for a world with all its ends\n", grid.c_str());
  return false;
}

bool MakeBriefs(const fs::path& content) {
  const fs::path logics = content / "GamePlay/Map/SceneLogics";
  constexpr std::string_view ending = ".template.json";
  std::map<std::string, fs::path> stages;
  for (const auto& entry : fs::recursive_directory_iterator(logics)) {
    const std::string name = fs::relative(entry.path(), logics).generic_string();
    if (name.ends_with(ending)) stages.emplace(name.substr(0, name.size() - ending.size()), entry.path());
  }
  StageInfoStore store;
  for (const auto& [name, file] : stages) {
    DataReader reader(file.string());  // assets are missing here, and nobody needs them
    const Own<GameObject> stage = ReadTemplate(Read(file), reader);
    const auto cells = stage->GetComponentInChildren<MapCellData>(true);
    const auto bounds = stage->GetComponentInChildren<StageBoundaryGenComp>(true);
    if (cells && bounds) store.Save(name, *cells, *bounds);
  }
  Write(content / "GamePlay/Map/StageInfoStore/StageInfos.json", store);
  std::printf("%d stages of rooms\n", store.stageInfos.Count());
  return true;
}

}  // namespace

int main(int count, char** arguments) {
  const std::string command = count > 1 ? arguments[1] : "";
  try {
    if (command == "layout" && count == 4) return MakeLayout(arguments[2], arguments[3]) ? 0 : 1;
    if (command == "briefs" && count == 3) return MakeBriefs(arguments[2]) ? 0 : 1;
    std::fprintf(stderr, "usage: worldgen layout GRID.json RESULT.json\n       worldgen briefs CONTENT_FOLDER\n");
    return 2;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
