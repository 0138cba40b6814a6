/*
 * Turns settings into JSON and back, for single sections and for the whole file of a player. A
 * section records its defaults at its first `Update`, before saved values are laid over it, and
 * `Restore` returns to that record. `SettingsPersistence` remembers the path and text of the last
 * load or save, so `Save` writes only what differs. When the path belongs to another player, their
 * file is taken over first, and the changes not yet saved are merged into it.
 */
#include "host/settings/settings_base.h"

#include <filesystem>

#include "engine/core/data_reader.h"
#include "engine/core/data_writer.h"
#include "framework/asset/asset_manager.h"
#include "framework/asset/record_file.h"
#include "framework/debug/log_tool.h"

namespace zarn {

namespace fs = std::filesystem;
using Moxa::Asset::AssetManagerBase;
using Moxa::Asset::RecordFile;

namespace {

// What a file holds that this version doesn't know is passed over.
void Read(Object& target, const std::string& json) { DataReader("settings").Fill(target, Json::Parse(json)); }

Json Write(const Object& target) {
  DataWriter writer;
  writer.writesNumbers = true;
  Json data = writer.Write(target);
  data.Remove("$type");
  return data;
}

}  // namespace

bool SettingsBase::Update(Ptr<SettingsBase> previous) {
  // Must come before `Read`, and only once: later the object holds a player's values, which would
  // then pass for defaults.
  if (defaultJson.empty()) defaultJson = Write(*this).Write();
  const bool isSame = previous && previous->version == version;
  if (isSame) Read(*this, Write(*previous).Write());
  Init();
  return isSame;
}

// Before the first `Update` there is no record of defaults, and only `Init` runs.
void SettingsBase::Restore() {
  if (!defaultJson.empty()) Read(*this, defaultJson);
  Init();
}

void SettingsBase::RestoreField(const std::string& name) {
  const Type& type = *TypeOf(*this);
  const Type::FoundField field = type.FindField(name);
  const Ref<SettingsBase> defaults = GetDefault();
  if (!field) {
    Moxa::Debug::LogTool::LogError("GameSettings", "can't find field " + name + " in class " + std::string(type.Name()));
  } else if (defaults) {
    // A default may itself be empty, as `MiscSettings::language` can be, so `Init` has to follow
    // and fill it in.
    SetMember(Any(this), name, GetMember(Any(defaults), name));
    Init();
  }
}

Ref<SettingsBase> SettingsBase::GetDefault() const {
  if (defaultJson.empty()) return nullptr;
  // Made from the dynamic class, so a derived section gets all its fields. `Init` isn't called on
  // it.
  const Ref<SettingsBase> defaults(TypeOf(*this)->Create().ToObject<SettingsBase>());
  Read(*defaults, defaultJson);
  return defaults;
}

std::optional<std::string> SettingsPersistence::FilePath() const {
  const auto folder = AssetManagerBase::TryMakeAccountWritablePath("Settings/");
  if (!folder) return std::nullopt;
  return *folder + std::string(TypeOf(*this)->Name());
}

bool SettingsPersistence::Load() {
  const std::optional<std::string> path = FilePath();
  if (!path) return false;
  // Kept even when there is no file yet, so that `Save` knows whose settings are in memory.
  savedPath = *path;
  savedJson.clear();
  const std::optional<std::string> text = RecordFile::Read(*path, 0);
  if (!text) return false;
  Read(*this, *text);
  // Written anew from the object instead of keeping the file's text, so that another layout or
  // unknown fields don't count as a change.
  savedJson = Write(*this).Write(2);
  return true;
}

void SettingsPersistence::Save() {
  const std::optional<std::string> path = FilePath();
  if (!path) return;
  // Their folder gets another name when they sign in for the first time.
  const bool isRenamed = !savedPath.empty() && !fs::exists(fs::path(savedPath).parent_path());
  // The old folder is gone, so this is the same player under a new path, and nothing needs
  // merging.
  if (isRenamed) savedPath = *path;
  if (*path != savedPath) ChangePlayer(*path);
  const std::string text = Write(*this).Write(2);
  // `savedJson` moves on only after a successful write; a failed one is tried again at the next
  // save.
  if (text != savedJson && RecordFile::Write(*path, text, 0, savedJson, 2)) savedJson = text;
}

// Of what is in memory, only what has changed since the last save is theirs.
void SettingsPersistence::ChangePlayer(const std::string& path) {
  const std::string before = std::exchange(savedJson, ""), file = RecordFile::Read(path, 0).value_or("");
  const bool hadPlayer = !std::exchange(savedPath, path).empty();
  // Settings made before anyone signed in become those of a player who has no file.
  if (!hadPlayer && file.empty()) return;
  // Has to be taken before `TakeOver` replaces the values in memory.
  const Json now = Write(*this);
  TakeOver(file);
  const Json theirs = Write(*this), saved = before.empty() ? Json() : Json::Parse(before);
  if (hadPlayer && !file.empty()) savedJson = theirs.Write(2);
  Json merged = theirs;
  for (const auto& [section, values] : saved.Members()) {
    // A section equal to its last saved state holds nothing new, so the other player's values
    // stand.
    if (values.IsObject() && values != now[section])
      merged.Set(section, RecordFile::MergeSaved(theirs[section], values, now[section], 1));
  }
  if (merged != theirs) TakeOver(merged.Write());
}

// Sections that have an owner stay the same objects, since he holds them.
void SettingsPersistence::TakeOver(const std::string& json) {
  const Ref<SettingsPersistence> saved(TypeOf(*this)->Create().ToObject<SettingsPersistence>());
  try {
    if (!json.empty()) Read(*saved, json);
  } catch (const Error&) {
    // as if there were no file
  }
  for (const Type::FoundField& found : TypeOf(*this)->AllFields()) {
    if (found.field->IsProperty() || found.field->type->kind != ValueType::Kind::Shared) continue;
    const Ptr<SettingsBase> section = GetMember(Any(this), found.field->name).ToObject<SettingsBase>();
    const Ptr<SettingsBase> theirs = GetMember(Any(saved), found.field->name).ToObject<SettingsBase>();
    const bool hasOwner = section && !section->defaultJson.empty();
    // Without an owner the loaded object waits here until a section is supplied. An owned one is
    // updated in place, and when that fails it gets its defaults, or the previous player's values
    // would remain.
    if (!hasOwner) SetMember(Any(this), found.field->name, GetMember(Any(saved), found.field->name));
    else if (!section->Update(theirs)) section->Restore();
  }
}

}  // namespace zarn
