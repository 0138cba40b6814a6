#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/asset_kind.h"
#include "engine/core/hash.h"

namespace zarn {

// Turns a folder of authored files into bundles, one for each asset, and the manifest.
//
// An asset's reference path is that of its file without the ending; the ending tells its kind. A folder
// whose name has such an ending is one asset: its files are joined in the order of their names, lists by
// appending and objects by adding their members. Table rows below Data/Xlsx become the files of the tables,
// what stands below Audio becomes cue sheets, their waves, and the collection of all sounds, and movies below
// Movie get a list. Another tells with which variants of shaders the game draws.
//
// An asset's data may be like another's, but for what it says itself: {"$like": "Actor/LogicData/Moth", …}, see WithChanges.
//
// Every asset is also loaded once, so that unknown names, wrong types and references to nowhere are found
// here. The packer goes on after a mistake, to tell of all of them.
class ContentPacker {
 public:
  ContentPacker(std::filesystem::path content, std::filesystem::path output);
  ~ContentPacker();

  // Asked once everything is read: what else is wrong with an asset or a table's file, by its path and the line in it.
  struct Mistake {
    std::string asset;
    int line;
    std::string text;
  };
  std::function<std::vector<Mistake>()> findMore;
  std::map<std::string, std::string> made;  // texts of assets that no file holds, by their path
  std::filesystem::path waves;  // where made sounds are kept for the next time; "": nowhere

  // True when there was no mistake; then what was packed before and has no source any more is removed.
  bool Run();
  const std::vector<std::string>& Mistakes() const { return mistakes; }  // "content/Hero.json:12: …"
  size_t WrittenFiles() const { return written; }

 private:
  struct Part {
    std::filesystem::path file;
    int firstLine;  // in the joined text
  };
  struct Asset {
    std::string path;
    const AssetKind* kind;
    std::vector<std::filesystem::path> files;
    std::string text;
    Json joined;  // of several files, or of what it is like
    std::vector<Part> parts;  // what was joined
    std::vector<std::string> dependencies;
    Own<NamedObject> object;
    enum class State { New, Packing, Done } state = State::New;
  };

  void Collect();
  void CollectTables();
  void CollectSounds();
  void CollectMovies();
  std::string MediaKey() const;
  void AddAsset(std::string path, const AssetKind& kind, std::vector<std::filesystem::path> files, std::string text);
  void Join(Asset& asset);
  Json ReadJoined(Asset& asset, const std::vector<std::filesystem::path>& files, int firstLine);
  void Pack(Asset& asset);
  Any FindFor(Asset& asset, std::string_view path, const Type& wanted);
  void Report(const Asset& asset, int line, const std::string& text);
  void Write(const std::filesystem::path& file, const std::string& bytes);
  void CompareLanguages();
  void CompareTexts(const Asset& one, const Json& texts, const Asset& other, const Json& otherTexts);
  void WriteShaderVariants();
  void WriteManifest();
  void RemoveOthers();

  const std::filesystem::path content, output;
  std::map<std::string, std::unique_ptr<Asset>, std::less<>> assets;  // by lower-case path
  std::map<std::filesystem::path, bool> outputs;
  std::vector<std::string> mistakes;
  size_t written = 0;
  uint64_t digest = 0xcbf29ce484222325;  // of all that was written
};

}  // namespace zarn
