/*
 * Turns a folder of authored content into bundles, sounds, movies and a manifest. Run first
 * collects assets under their lower-case paths, then packs them; reading one asset packs those it
 * refers to on the way, which also yields the dependencies for the manifest. Mistakes are gathered
 * rather than thrown where possible, so that one run tells many of them, and with a single one
 * neither manifest nor version is written. Output goes through Write, which feeds the digest and
 * remembers the files that RemoveOthers must keep.
 */
#include "pack/content_packer.h"

#include <algorithm>
#include <fstream>
#include <set>
#include <sstream>

#include "config/pack_tables.h"
#include "engine/assets/basic_assets.h"
#include "engine/assets/bundle_format.h"
#include "engine/audio/pack/pack_movies.h"
#include "engine/audio/pack/pack_sounds.h"
#include "engine/core/format.h"
#include "engine/core/json_changes.h"
#include "engine/core/lz4.h"
#include "engine/core/text.h"
#include "engine/core/type.h"
#include "engine/gfx/sprite_atlas.h"
#include "framework/asset/asset_manifest.h"
#include "framework/asset/keyed_file.h"
#include "framework/asset/shader_index.h"
#include "framework/text_hash.h"

namespace zarn {

namespace fs = std::filesystem;
using Moxa::Asset::KeyedFile;

namespace {

constexpr std::string_view tableFolder = "Data/Xlsx";
constexpr std::string_view soundFolder = "Audio";
constexpr std::string_view movieFolder = "Movie";
constexpr std::string_view mediaKey = "data/moviekey";
constexpr std::string_view soundCollection = "Data/AudioCollection";
constexpr std::string_view likeKey = "$like";

// Unlike TextOf it throws when the file can't be opened, so a lost source isn't packed as an empty
// text.
std::string ReadFile(const fs::path& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) throw IoError("can't read " + path.string());
  std::ostringstream text;
  text << file.rdbuf();
  return text.str();
}

// The longest ending that fits is cut off, so if a kind had both ".json" and ".strings.json",
// "a.strings.json" would become "a". A name without a known ending stays whole.
std::string WithoutEnding(std::string name, const AssetKind& kind) {
  std::string_view best;
  for (std::string_view ending : kind.fileEndings) {
    if (name.ends_with(ending) && ending.size() > best.size()) best = ending;
  }
  name.resize(name.size() - best.size());
  return name;
}

// Lists are appended and objects joined member by member, so {"a": [1]} and {"a": [2]} give {"a":
// [1, 2]}. A plain value may stand in both files if it is equal; otherwise it fails at the
// position in the later file.
Json Joined(const Json& a, const Json& b) {
  Json all = a;
  if (a.IsList()) {
    for (const Json& element : b.Items()) all.Add(element);
    return all;
  }
  for (const auto& [name, member] : b.Members()) {
    const Json* before = all.Find(name);
    if (before == nullptr) all.Set(name, member);
    else if ((before->IsList() && member.IsList()) || (before->IsObject() && member.IsObject()))
      all.Set(name, Joined(*before, member));
    else if (!(*before == member)) member.Fail(name + " has another value in a file before");
  }
  return all;
}

// The sprites of an atlas are assets of their own. `texts` holds what stands in the bundle.
std::vector<BundleContent::Entry> SpritesOf(const Json& atlas, std::vector<std::string>& texts) {
  const Json::MemberMap& sprites = atlas["sprites"].Members();
  for (const auto& [name, sprite] : sprites) {
    Json text = sprite;
    text.Set("$type", "Sprite");
    texts.push_back(text.Write());
  }
  // This waits until all texts are there, because a growing vector moves its strings. Both loops
  // walk the same map in the same order, so the number of entries so far is the index of the
  // sprite's text.
  std::vector<BundleContent::Entry> entries;
  for (const auto& [name, sprite] : sprites) entries.push_back({"Data", name, texts[entries.size()]});
  return entries;
}

// The numbers of the gaps that a text has: of "{0:F1} of {1}" 0 and 1.
std::set<char> GapsOf(std::string_view text) {
  std::set<char> gaps;
  for (const std::string_view part : Split(text, "{")) {
    // The piece before the first brace starts where the text does and is left out: "3 of {0}" has
    // the gap 0 but not 3.
    if (part.data() != text.data() && !part.empty() && part[0] >= '0' && part[0] <= '9') gaps.insert(part[0]);
  }
  return gaps;
}

}  // namespace

ContentPacker::ContentPacker(fs::path content, fs::path output) : content(std::move(content)), output(std::move(output)) {}

ContentPacker::~ContentPacker() = default;

bool ContentPacker::Run() {
  Collect();
  CollectTables();
  CollectSounds();
  CollectMovies();
  for (const auto& [path, text] : made) AddAsset(path, *AssetKind::Find("Data"), {}, text);
  // Many are already done here, because an asset before them referred to them; Pack returns at
  // once for those.
  for (auto& [path, asset] : assets) Pack(*asset);
  WriteShaderVariants();
  CompareLanguages();
  for (const Mistake& mistake : findMore ? findMore() : std::vector<Mistake>()) {
    const auto asset = assets.find(ToLower(mistake.asset));
    if (asset != assets.end()) Report(*asset->second, mistake.line, mistake.text);
    else mistakes.push_back(Format("{0}:{1}: {2}", (content / mistake.asset).string(), mistake.line, mistake.text));
  }
  // Bundles without problems have been written by now, but the manifest isn't replaced and old
  // files stay.
  if (!mistakes.empty()) return false;
  WriteManifest();
  RemoveOthers();
  return true;
}

void ContentPacker::Collect() {
  std::vector<fs::path> found;
  for (auto entry = fs::recursive_directory_iterator(content); entry != fs::recursive_directory_iterator(); ++entry) {
    const fs::path relative = entry->path().lexically_relative(content);
    const bool isAsset = AssetKind::OfFile(relative.filename().string()) != nullptr;
    const bool isPackedApart = relative == tableFolder || relative == soundFolder || relative == movieFolder;
    // A folder that is an asset itself is taken whole, and its files become the parts of that
    // asset. Folders with packers of their own are not entered either.
    if (entry->is_directory() && (isAsset || isPackedApart)) entry.disable_recursion_pending();
    if (isPackedApart || (entry->is_directory() && !isAsset) || relative.filename().string().starts_with('.')) continue;
    if (relative.extension() == ".md") continue;  // for those who write the rest
    found.push_back(relative);
  }
  // Directories are listed in no certain order. Sorting keeps the order of messages, and which of
  // two assets with one path stays, the same between runs.
  std::ranges::sort(found);
  for (const fs::path& relative : found) {
    const AssetKind* kind = AssetKind::OfFile(relative.filename().string());
    if (kind == nullptr) {
      mistakes.push_back((content / relative).string() + ": nobody knows files with this ending");
      continue;
    }
    std::vector<fs::path> files;
    if (fs::is_directory(content / relative)) {
      for (const auto& part : fs::directory_iterator(content / relative)) files.push_back(part.path());
      // The order decides how list elements follow each other when the parts are joined, and how
      // lines are counted.
      std::ranges::sort(files);
    } else {
      files.push_back(content / relative);
    }
    AddAsset(WithoutEnding(relative.generic_string(), *kind), *kind, std::move(files), {});
  }
}

void ContentPacker::CollectTables() {
  if (!fs::is_directory(content / tableFolder)) return;
  PackedTables tables = PackTables(content / tableFolder);
  std::ranges::move(tables.errors, std::back_inserter(mistakes));
  for (auto& [path, bytes] : tables.files) AddAsset(path, *AssetKind::Find("Text"), {}, std::move(bytes));
}

// With which sounds and movies are encrypted; empty: they aren't.
std::string ContentPacker::MediaKey() const {
  // Collect must have run before, as the key is an asset like others. Trim keeps a line break at
  // the end of its file out of the key.
  const auto found = assets.find(mediaKey);
  return found == assets.end() ? "" : std::string(Trim(ReadFile(found->second->files[0])));
}

void ContentPacker::CollectSounds() {
  if (!fs::is_directory(content / soundFolder)) return;
  PackedSounds sounds = PackSounds(content / soundFolder, std::string(soundFolder), MediaKey(), waves);
  std::ranges::move(sounds.errors, std::back_inserter(mistakes));
  // Sounds are written as files of their own and not as bundles; only their collection becomes an
  // asset.
  for (const auto& [name, bytes] : sounds.files) Write(output / soundFolder / name, bytes);
  AddAsset(std::string(soundCollection), *AssetKind::Find("Data"), {}, sounds.collection.Write());
}

void ContentPacker::CollectMovies() {
  if (!fs::is_directory(content / movieFolder)) return;
  PackedMovies movies = PackMovies(content / movieFolder, MediaKey());
  std::ranges::move(movies.errors, std::back_inserter(mistakes));
  for (const auto& [name, bytes] : movies.files) Write(output / movieFolder / name, bytes);
}

void ContentPacker::AddAsset(std::string path, const AssetKind& kind, std::vector<fs::path> files, std::string text) {
  auto asset = std::make_unique<Asset>();
  asset->path = std::move(path);
  asset->kind = &kind;
  asset->files = std::move(files);
  asset->text = std::move(text);
  const std::string key = ToLower(asset->path);
  // Paths that differ only in case collide here, and the first one stays. The message uses the key
  // since the asset may have been moved from already.
  if (!assets.emplace(key, std::move(asset)).second) {
    mistakes.push_back(content.string() + "/" + key + ": there are two assets of this path");
  }
}

// One file is taken as it is, unless it says what it is like.
void ContentPacker::Join(Asset& asset) {
  // Tables and made texts have no files and bring their text along.
  if (asset.files.empty()) return;
  if (asset.files.size() == 1) {
    asset.parts = {{asset.files[0], 0}};
    asset.text = ReadFile(asset.files[0]);
    // Such an asset keeps its plain text and `joined` stays null, by which CompareLanguages tells
    // it from a joined one.
    if (asset.files[0].extension() != ".json" || asset.text.find(likeKey) == std::string::npos) return;
    asset.parts.clear();
  }
  asset.joined = ReadJoined(asset, asset.files, 0);
}

// Lines count through the files, and then through those of what they are like.
Json ContentPacker::ReadJoined(Asset& asset, const std::vector<fs::path>& files, int firstLine) {
  Json all;
  for (const fs::path& file : files) {
    asset.parts.push_back({file, firstLine});
    const std::string text = ReadFile(file);
    const Json part = Json::Parse(std::string(static_cast<size_t>(firstLine), '\n') + text);
    all = all.IsNull() ? part : Joined(all, part);
    firstLine += static_cast<int>(std::ranges::count(text, '\n')) + 1;
  }
  if (!all.IsObject() || !all.Has(likeKey)) return all;
  const Json like = all[likeKey];
  const auto found = assets.find(ToLower(like.ToText()));
  if (found == assets.end() || found->second->files.empty()) like.Fail("there is no asset " + like.ToText());
  const std::vector<fs::path>& others = found->second->files;
  // The parts hold what was read along this chain so far. If A is like B and B like A, the file of
  // A is found here, where the recursion would otherwise never end.
  if (std::ranges::find(asset.parts, others[0], &Part::file) != asset.parts.end()) like.Fail("it would be like itself");
  all.Remove(likeKey);
  // The other asset is read the same way, so it may be like a third one. What this one says is
  // laid over it as changes.
  return WithChanges(ReadJoined(asset, others, firstLine), all);
}

void ContentPacker::Pack(Asset& asset) {
  // The state goes from New through Packing to Done, also after a failure, so an asset is packed
  // and reported once. FindFor needs Packing to notice a circle of references.
  if (asset.state != Asset::State::New) return;
  asset.state = Asset::State::Packing;
  DataReader reader(asset.path);
  // Reading calls back here for each reference, which packs the other asset before this one goes
  // on.
  reader.findAsset = [&](std::string_view path, const Type& wanted) { return FindFor(asset, path, wanted); };
  try {
    Join(asset);
    const std::string name = asset.path.substr(asset.path.rfind('/') + 1);
    AssetSource source{name, asset.text, reader, asset.joined};
    std::string stored = asset.kind->pack ? asset.kind->pack(source) : asset.text;
    asset.object = asset.kind->read(source);
    // The key comes from the bare name without folders, so renaming an asset changes its stored
    // bytes even if its text stays the same.
    if (Cast<TextAsset>(Ptr<NamedObject>(asset.object)))
      stored = KeyedFile::EncodeBytes(std::move(stored), Moxa::CalculateHash(name));
    if (reader.Problems().empty()) {
      BundleContent bundle{ToLower(asset.path), {{std::string(asset.kind->name), name, stored}}};
      std::vector<std::string> parts;
      // The bundle of an atlas holds its sprites in place of the atlas. `parts` has to live until
      // the bundle is written.
      if (Cast<SpriteAtlas>(Ptr<NamedObject>(asset.object))) bundle.entries = SpritesOf(source.Data(), parts);
      Write(output / (ToLower(asset.path) + ".ab"), bundle.Write());
    }
  } catch (const JsonError& error) {
    Report(asset, error.position.line, error.reason);
  } catch (const Error& error) {
    if (reader.Problems().empty()) Report(asset, 0, error.what());  // else it only follows from them
  }
  for (const DataProblem& problem : reader.Problems()) Report(asset, problem.position.line, problem.text);
  asset.state = Asset::State::Done;
}

Any ContentPacker::FindFor(Asset& asset, std::string_view path, const Type& wanted) {
  auto found = assets.find(ToLower(path));
  std::string part;
  if (found == assets.end()) {
    // For "UI/Icons.sword" without an asset of that name, this looks for "UI/Icons" and keeps
    // "sword" as the part. Dots in folder names don't count, and without a slash the search starts
    // at 0.
    const size_t dot = path.find('.', path.rfind('/') + 1);
    if (dot != std::string_view::npos) {
      found = assets.find(ToLower(path.substr(0, dot)));
      part = path.substr(dot + 1);
    }
  }
  if (found == assets.end()) return {};
  Asset& other = *found->second;
  if (other.state == Asset::State::Packing) throw DataError(other.path + " refers to itself");
  Pack(other);
  const std::string key = ToLower(other.path);
  // Two sprites of one atlas make one dependency.
  if (std::ranges::find(asset.dependencies, key) == asset.dependencies.end()) asset.dependencies.push_back(key);
  Ptr<NamedObject> object(other.object);
  if (const auto atlas = Cast<SpriteAtlas>(object)) {
    const Ref<Sprite>* sprite = atlas->sprites.Find(part);
    object = sprite != nullptr ? Ptr<NamedObject>(*sprite) : nullptr;
  }
  const Type* type = object ? TypeOf(*object) : nullptr;
  // An object of another type gives the same empty result as a path that nothing has.
  return type != nullptr && type->Is(wanted) ? Any(object) : Any();
}

void ContentPacker::Report(const Asset& asset, int line, const std::string& text) {
  std::string place = (content / asset.path).string();
  for (const Part& part : asset.parts) {
    if (line > part.firstLine || part.firstLine == 0)
      place = part.file.string() + ":" + std::to_string(std::max(1, line - part.firstLine));
  }
  mistakes.push_back(place + ": " + text);
}

void ContentPacker::Write(const fs::path& file, const std::string& bytes) {
  outputs[file] = true;
  // The digest takes in the relative path and the bytes even if the file is left alone below, so
  // it depends on the content and not on what an earlier run wrote. It also depends on the order
  // of the calls.
  for (const std::string& part : {file.lexically_relative(output).generic_string(), bytes}) {
    for (const char c : part) digest = (digest ^ static_cast<uint8_t>(c)) * 0x100000001b3;
  }
  // Comparing sizes first saves reading most changed files. An equal file isn't touched and
  // doesn't count as written.
  if (fs::exists(file) && fs::file_size(file) == bytes.size() && ReadFile(file) == bytes) return;
  fs::create_directories(file.parent_path());
  std::ofstream out(file, std::ios::binary);
  out << bytes;
  if (!out.flush()) throw IoError("can't write " + file.string());
  ++written;
}

// Each shader as it is, and with the keywords that its head names: variants: ["_BLOOM", "_BLOOM _COLOR_CONTROL"].
void ContentPacker::WriteShaderVariants() {
  std::string lines;
  for (const auto& [path, asset] : assets) {
    const auto shader = Cast<Shader>(Ptr<NamedObject>(asset->object));
    if (!shader) continue;
    lines += "s:" + path + "\nNormal\n";
    // The head ends at the line of dashes; the shader code after it isn't JSON.
    const Json head = Json::Parse(asset->text.substr(0, asset->text.find("\n---\n")), Json::Mode::Lenient);
    for (const Json& variant : head["variants"].Items()) {
      for (const std::string_view keyword : Split(variant.ToText(), " ")) {
        if (!shader->Keywords().Contains(std::string(keyword)))
          Report(*asset, variant.Position().line, Format("The shader has no keyword {0}.", keyword));
      }
      // A shader "fx/glow" with the variant "_BLOOM" gives the lines "s:fx/glow", "Normal" and
      // "Normal _BLOOM".
      lines += "Normal " + variant.ToText() + "\n";
    }
  }
  if (!lines.empty()) Write(output / Moxa::Asset::ShaderIndex::ShaderVarientInfoPath, lines);
}

// Tables of texts are one for each language. A text that one lacks would be seen as its key, and a gap that one lacks
// would keep what is filled into the others.
void ContentPacker::CompareLanguages() {
  std::vector<std::pair<const Asset*, Json>> languages;
  for (const auto& [path, asset] : assets) {
    // What failed to pack has been reported already, and parsing its text again could throw.
    if (asset->kind->name != "Strings" || !asset->object) continue;
    languages.emplace_back(asset.get(), asset->joined.IsNull() ? Json::Parse(asset->text) : asset->joined);
  }
  for (const auto& [one, texts] : languages) {
    // Each pair is compared in both directions, because CompareTexts only looks for what the first
    // has and the second lacks.
    for (const auto& [other, otherTexts] : languages) CompareTexts(*one, texts, *other, otherTexts);
  }
}

void ContentPacker::CompareTexts(const Asset& one, const Json& texts, const Asset& other, const Json& otherTexts) {
  constexpr size_t most = 20;  // to name each; else it has only begun
  std::vector<const std::string*> missing;
  const auto nameOf = [](const Asset& asset) { return asset.path.substr(asset.path.rfind('/') + 1); };
  for (const auto& [key, text] : texts.Members()) {
    const Json* otherText = otherTexts.Find(key);
    if (otherText == nullptr) {
      missing.push_back(&key);
      continue;
    }
    const std::set<char> otherGaps = GapsOf(otherText->ToText());
    for (const char gap : GapsOf(text.ToText())) {
      // A lost gap is told at the translated text, but a missing text at the line of the one that
      // has it, as the other has no line for it.
      if (!otherGaps.contains(gap)) Report(other, otherText->Position().line, Format("{0} lacks {{{1}}}", key, gap));
    }
  }
  // 20 missing texts are named one by one; from 21 on a single message stands for them all.
  if (missing.size() > most) {
    return Report(other, 1,
                  Format("{0} texts of {1} are missing. With \"$like\": \"{2}\" they come from there", missing.size(),
                         nameOf(one), one.path));
  }
  for (const std::string* key : missing) Report(one, texts[*key].Position().line, nameOf(other) + " has no " + *key);
}

void ContentPacker::WriteManifest() {
  using Moxa::Asset::AssetManifest;
  using Moxa::Asset::Guid;
  AssetManifest manifest;
  // Only direct references stand here; what those need in turn is under their own paths.
  for (const auto& [path, asset] : assets) manifest.Add(path, asset->dependencies);
  for (const auto& [path, asset] : assets) manifest.Add(Guid::OfPath(path), path);
  Write(output / "manifest", CompressLz4(manifest.ToString()));
  // This is written last, when the digest has taken in the other outputs including the manifest.
  Write(output / "content.version", Format("{0:x16}", digest));  // programs with equal ones can play together
}

void ContentPacker::RemoveOthers() {
  // Files are gathered first, since removing them during the walk could disturb the iterator.
  // Whatever this run didn't pass to Write goes, so the output folder must not hold files from
  // elsewhere, and no Write may come after this. Emptied folders stay.
  std::vector<fs::path> old;
  for (const auto& entry : fs::recursive_directory_iterator(output)) {
    if (entry.is_regular_file() && !outputs.contains(entry.path())) old.push_back(entry.path());
  }
  for (const fs::path& path : old) fs::remove(path);
}

}  // namespace zarn
