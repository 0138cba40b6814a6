/*
 * Answers look-ups of named styles, of the settings that all texts share and of the assets that
 * texts name. The settings sit in one slot for the whole process and are made at the first
 * request.
 */
#include "engine/text/text_style.h"

#include <algorithm>

#include "engine/assets/bundle.h"

namespace zarn {

const TextStyle* TextStyleSheet::Find(std::string_view name) const {
  // Replacements that are empty count as none, so UseStyles with an empty list brings `styles`
  // back.
  const List<TextStyle>& all = replacements.empty() ? styles : replacements;
  const auto found = std::find_if(all.begin(), all.end(), [&](const TextStyle& style) { return style.name == name; });
  return found != all.end() ? &*found : nullptr;
}

namespace {

Ref<TextSettings>& CurrentSettings() {
  static auto* settings = new Ref<TextSettings>;  // outlives every user
  return *settings;
}

}  // namespace

Ref<TextSettings> TextSettings::Current() {
  if (!CurrentSettings()) CurrentSettings() = MakeRef<TextSettings>();
  return CurrentSettings();
}

void TextSettings::SetCurrent(Ref<TextSettings> settings) { CurrentSettings() = std::move(settings); }

Any TextResources::Find(const std::string& path, const Type& wanted, Ptr<Object> owner) {
  return load ? load(path, wanted, owner) : AssetBundle::FindAsset(path, wanted);
}

}  // namespace zarn
