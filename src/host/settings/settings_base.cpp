#include "host/settings/settings_base.h"

#include "engine/core/data_reader.h"
#include "engine/core/data_writer.h"
#include "framework/asset/asset_manager.h"
#include "framework/asset/record_file.h"
#include "framework/debug/log_tool.h"

namespace zarn {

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

// `kept` with everything that became different from `before` to `now`.
Json WithChanges(const Json& kept, const Json& before, const Json& now) {
  if (now == before) return kept;
  if (!kept.IsObject() || !now.IsObject()) return now;
  Json merged = kept;
  for (const auto& [name, value] : now.Members()) merged.Set(name, WithChanges(kept[name], before[name], value));
  return merged;
}

}  // namespace

bool SettingsBase::Update(Ptr<SettingsBase> previous) {
  if (defaultJson.empty()) defaultJson = Write(*this).Write();
  const bool isSame = previous && previous->version == version;
  if (isSame) Read(*this, Write(*previous).Write());
  Init();
  return isSame;
}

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
    SetMember(Any(this), name, GetMember(Any(defaults), name));
    Init();
  }
}

Ref<SettingsBase> SettingsBase::GetDefault() const {
  if (defaultJson.empty()) return nullptr;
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
  savedPath = *path;
  const std::optional<std::string> text = RecordFile::Read(*path, 0);
  savedJson = text.value_or("");
  if (text) Read(*this, *text);
  return text.has_value();
}

void SettingsPersistence::Save() {
  const std::optional<std::string> path = FilePath();
  if (!path) return;
  if (*path != savedPath) ChangePlayer(*path);
  const std::string text = Write(*this).Write(2);
  if (text != savedJson && RecordFile::Write(*path, text, 0)) savedJson = text;
}

// Of what is in memory, only what has changed since the last save is theirs.
void SettingsPersistence::ChangePlayer(const std::string& path) {
  const std::string before = std::exchange(savedJson, RecordFile::Read(path, 0).value_or(""));
  const bool hadPlayer = !std::exchange(savedPath, path).empty();
  if (!hadPlayer && savedJson.empty()) return;
  const Json now = Write(*this);
  TakeOver(savedJson);
  if (before.empty()) return;
  const Json theirs = Write(*this), saved = Json::Parse(before);
  Json merged = theirs;
  for (const auto& [section, values] : saved.Members()) {
    if (values.IsObject()) merged.Set(section, WithChanges(theirs[section], values, now[section]));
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
    if (!hasOwner) SetMember(Any(this), found.field->name, GetMember(Any(saved), found.field->name));
    else if (!section->Update(theirs)) section->Restore();
  }
}

}  // namespace zarn
