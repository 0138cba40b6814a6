/*
 * Walks a content folder's stage templates and sums them up in one serialized store. FindStages
 * maps names to files, and MakeStageBriefs parses the candidates and saves the cells and bounds
 * found in each. The sorted map keeps the order of saving independent of how the disk lists files.
 */
#include "pack/stage_briefs.h"

#include <fstream>
#include <iterator>
#include <map>

#include "app/worldgen/stage/stage_boundary_gen_comp.h"
#include "app/worldgen/stage/stage_info_store.h"
#include "engine/core/data_writer.h"
#include "engine/scene/template.h"

namespace zarn {
namespace {

namespace fs = std::filesystem;

constexpr std::string_view ending = ".template.json";

// By their names, in the order of these.
std::map<std::string, fs::path> FindStages(const fs::path& logics) {
  std::map<std::string, fs::path> stages;
  // Without this check the iterator would throw on a missing folder; now the result is an empty
  // map.
  if (!fs::is_directory(logics)) return stages;
  for (const auto& entry : fs::recursive_directory_iterator(logics)) {
    const std::string name = entry.path().lexically_relative(logics).generic_string();
    // The name keeps its subfolders: "a/b.template.json" becomes "a/b", so equal file names in
    // different folders don't collide.
    if (name.ends_with(ending)) stages.emplace(name.substr(0, name.size() - ending.size()), entry.path());
  }
  return stages;
}

}  // namespace

std::string MakeStageBriefs(const fs::path& content) {
  StageInfoStore store;
  for (const auto& [name, file] : FindStages(content / "GamePlay/Map/SceneLogics")) {
    std::ifstream stream(file, std::ios::binary);
    const std::string text(std::istreambuf_iterator<char>(stream), {});
    // A cheap text search spares parsing templates that never mention the cells; an unreadable
    // file gives empty text and is skipped here too.
    if (text.find("MapCellData") == std::string::npos) continue;
    try {
      DataReader reader(file.string());  // assets are missing here, and nobody needs them
      const Own<GameObject> stage = ReadTemplate(Json::Parse(text, Json::Mode::Lenient), reader);
      const auto cells = stage->GetComponentInChildren<MapCellData>(true);
      const auto bounds = stage->GetComponentInChildren<StageBoundaryGenComp>(true);
      if (cells && bounds) store.Save(name, *cells, *bounds);
    } catch (const Error&) {  // told where the stage itself is packed
    }
  }
  return DataWriter().Write(store).Write();
}

}  // namespace zarn
