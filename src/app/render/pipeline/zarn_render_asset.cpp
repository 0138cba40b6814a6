/*
 * Finds, saves and switches the graphics settings that a pipeline is built from. CreatePipeline
 * takes them from LoadSettings, which tries what Apply has left in _cachedSettings, then the
 * player's file, then the asset for the device's level, and otherwise keeps the settings already
 * there. Apply goes the other way: it saves the new settings, leaves them in _cachedSettings and
 * has the pipeline rebuilt. ReadSettings and Save share savedText, the last text known to be in
 * the file.
 */
#include "app/render/pipeline/zarn_render_asset.h"

#include <algorithm>

#include "app/render/pipeline/benchmarker.h"
#include "app/render/pipeline/zarn_render_pipeline.h"
#include "engine/core/data_reader.h"
#include "engine/core/data_writer.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/gfx/screen.h"
#include "framework/asset/asset_manager.h"
#include "framework/asset/record_file.h"
#include "framework/debug/log_tool.h"

namespace zarn {

using Moxa::Asset::AssetManagerBase;
using Moxa::Asset::RecordFile;

namespace {

constexpr uint32_t plainKey = 0;

std::string savedText;  // what of the settings the player's file holds; empty when that isn't known

std::string TextOf(const ZarnRenderAsset::Settings& settings) {
  DataWriter writer;
  writer.writesNumbers = true;
  return writer.Write(settings).Write(2);
}

// Settings of another version keep what they have in common with this one. Nothing when the file can't be read.
Ref<ZarnRenderAsset::Settings> ReadSettings(const std::string& path) {
  // Cleared first, so that a failed read leaves the file's content unknown and not that of an
  // earlier read.
  savedText.clear();
  try {
    const std::optional<std::string> text = RecordFile::Read(path, plainKey);
    if (!text) return nullptr;
    Ref<ZarnRenderAsset::Settings> settings = MakeRef<ZarnRenderAsset::Settings>();
    DataReader(path).Fill(*settings, Json::Parse(*text));
    // Taken before a caller runs Init on the settings, so that it reflects what was read.
    savedText = TextOf(*settings);
    return settings;
  } catch (const Error&) {
    // An unreadable file ends here as null, and LoadSettings goes on to the settings for the
    // device's level.
    Moxa::Debug::LogTool::LogError("Render", path + " is of no use: " + DescribeCurrentError());
    return nullptr;
  }
}

}  // namespace

Ptr<ZarnRenderAsset> ZarnRenderAsset::Current() {
  return Cast<ZarnRenderAsset>(Ptr<PipelineAsset>(PipelineAsset::current()));
}

int32_t ZarnRenderAsset::MobileLevel() {
  const Ptr<ZarnRenderAsset> asset = Current();
  // 0 lies outside the levels 1 to 3 of a device, so callers can tell that another pipeline draws
  // or that no level is set.
  return asset ? asset->settings->PerformanceLevel : 0;
}

Ptr<ZarnRenderPipeline> ZarnRenderAsset::Pipeline() const { return m_pipeline; }

std::optional<std::string> ZarnRenderAsset::SettingsFilePath() const {
  const std::optional<std::string> folder = AssetManagerBase::TryMakeAccountWritablePath("Settings/");
  if (!folder) return std::nullopt;
  // Adds the slash only where it is missing, so a folder ending in "Settings" or "Settings/" gives
  // "Settings/GraphicSettings" either way.
  return *folder + (folder->ends_with('/') ? "" : "/") + "GraphicSettings";
}

Ref<Pipeline> ZarnRenderAsset::CreatePipeline() {
  // The constructor of ZarnRenderPipeline takes over the asset's settings, so they must be loaded
  // and initialised before it runs.
  settings = LoadSettings();
  settings->Init(this);
  m_pipeline = MakeRef<ZarnRenderPipeline>(*this);
  return m_pipeline;
}

Ref<ZarnRenderAsset::Settings> ZarnRenderAsset::LoadSettings() {
  // Handed over once: the next call finds nothing here and reads the file again. The player's
  // choice thus reaches the new pipeline even when Save couldn't write it.
  if (_cachedSettings) return std::exchange(_cachedSettings, nullptr);
  const auto assets = AssetManagerBase::Instance();
  if (!assets) return settings;
  if (const std::optional<std::string> path = SettingsFilePath()) {
    if (Ref<Settings> saved = ReadSettings(*path)) return saved;
  }
  const int32_t level = GetPerformanceLevel();
  // Levels other than 1 and 2 get High, so 3 does, and so would 0.
  const char* tier = level == 1 ? "Rendering/Low" : level == 2 ? "Rendering/Medium" : "Rendering/High";
  const Ptr<ZarnRenderAsset> asset = assets->LoadAsset<ZarnRenderAsset>(tier, this);
  if (!asset || !asset->settings) return settings;
  // Only the device's defaults take the size of the display; settings from the player's file keep
  // the Resolution they were saved with.
  asset->settings->Resolution = {Screen::GetDisplay().width, Screen::GetDisplay().height};
  return asset->settings;
}

bool ZarnRenderAsset::Apply(Ref<Settings> changed) {
  if (Current() != this || !changed) {
    Moxa::Debug::LogTool::LogError("Render", "Apply Settings Failed: Current assets is not this ZarnRenderAsset");
    return false;
  }
  // The order matters: Save writes the settings field, and _cachedSettings must be filled before
  // the rebuild, whose new pipeline gets its settings through LoadSettings.
  settings = changed;
  Save();
  _cachedSettings = changed;
  PipelineAsset::Rebuild();
  return true;
}

void ZarnRenderAsset::Save() {
  const std::optional<std::string> path = SettingsFilePath();
  if (!path) return;
  const std::string text = TextOf(*settings);
  // savedText moves on only when the write succeeds, so the next Save still passes the text last
  // known to be in the file.
  if (RecordFile::Write(*path, text, plainKey, savedText, 1)) savedText = text;
}

void ZarnRenderAsset::Load() {
  const Ref<Settings> loaded = LoadSettings();
  if (!loaded) return;
  // CreatePipeline runs Init again on the same object after Apply, so Init must bear being called
  // twice.
  loaded->Init(this);
  Apply(loaded);
}

float ZarnRenderAsset::GetRenderScale(int32_t level) const {
  // Must come before the clamp, whose upper bound would be -1 without tiers. With three tiers,
  // level 7 gives the last and level -1 the first.
  if (ResolutionTiers.empty()) return 1;
  return ResolutionTiers[static_cast<size_t>(std::clamp(level, 0, static_cast<int32_t>(ResolutionTiers.size()) - 1))];
}

ResolutionSize ZarnRenderAsset::GetMobileResolution(int32_t level) {
  switch (level) {
    case 0: return {1728, 972};
    case 1: return {1440, 810};
    case 2: return {1152, 648};
    // Levels above 2 and below 0 both end here, at the smallest size. Like the others it is 16:9.
    default: return {960, 540};
  }
}

// Measured once, since that takes a while and the device stays the same.
int32_t ZarnRenderAsset::GetPerformanceLevel() {
  static const int32_t level = [] {
    int32_t rank = 0, byTime = 0, byName = 0;
    return Benchmarker::GetLevel(rank, byTime, byName);
  }();
  return level;
}

void ZarnRenderAsset::PrintResolutions() {
  const auto describe = [](const Resolution& mode) {
    return Format("{0} x {1} @ {2}Hz", mode.width, mode.height, mode.refreshRate);
  };
  std::string text = "current resolutions: " + describe(Screen::currentResolution());
  for (const Resolution& mode : Screen::resolutions()) text += "\n" + describe(mode);
  Log(LogLevel::Info, "Render", text);
  Log(LogLevel::Info, "Render", Format("Main Display : {0} x {1}", Screen::GetDisplay().width, Screen::GetDisplay().height));
}

ResolutionSize ZarnRenderAsset::GetMainGameViewSize() { return {Screen::width(), Screen::height()}; }

}  // namespace zarn
