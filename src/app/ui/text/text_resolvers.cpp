/*
 * Two resolvers that prepare a text for layout. The first runs wrapped text through the
 * localization manager's BudouXlize, with the tags taken out before and put back after. The second
 * replaces ruby tags, and does so again if the new text changes an automatic font size. Neither
 * keeps state between calls.
 */
#include "app/ui/text/text_resolvers.h"

#include <vector>

#include "engine/core/nearly_equal.h"
#include "engine/core/text.h"
#include "engine/ui/graphics/mesh_text.h"
#include "engine/ui/graphics/ruby.h"
#include "framework/locale/localization_manager.h"

namespace zarn::Moxa::UI {

namespace {

constexpr std::string_view zwspTag = "<zwsp>", zwsp = "\u200B", placeholder = "\uFFFD";

// Puts the placeholder in the place of each tag, and moves the tags to `tags`.
std::string TakeTags(std::string_view text, std::vector<std::string_view>& tags) {
  std::string rest;
  while (true) {
    // An opening bracket that is never closed ends the search, and the rest stays plain text.
    const size_t start = text.find('<'), end = text.find('>', start);
    if (start == std::string_view::npos || end == std::string_view::npos) break;
    rest += text.substr(0, start);
    if (end > start + 1) {
      tags.push_back(text.substr(start, end + 1 - start));
      rest += placeholder;
    } else {
      rest += "<>";  // no tag
    }
    text.remove_prefix(end + 1);
  }
  return rest += text;
}

std::string PutTagsBack(std::string_view text, const std::vector<std::string_view>& tags) {
  std::string whole;
  // Relies on one placeholder for each tag, in the same order. If placeholders run out, the
  // remaining tags are dropped.
  for (const std::string_view tag : tags) {
    const size_t place = text.find(placeholder);
    if (place == std::string_view::npos) break;
    whole += text.substr(0, place);
    whole += tag;
    text.remove_prefix(place + placeholder.size());
  }
  return whole += text;
}

}  // namespace

std::string TextResolverBudouX::Resolve(Ptr<MeshText> component, const std::string& text, bool) {
  if (text.empty() || !component || !component->enableWordWrapping()) return text;
  const auto locale = Localization::LocalizationManager::Instance();
  if (!locale || text.find(zwspTag) != std::string::npos || text.find(zwsp) != std::string::npos) return text;
  // A placeholder that is already in the text would be taken for a tag's place and shift all tags
  // after it. The list holds views into this string, so it must live until they are put back.
  const std::string clean = Replace(RepairUtf8(text), placeholder, "");
  std::vector<std::string_view> tags;
  const std::string words = TakeTags(clean, tags);
  return PutTagsBack(locale->BudouXlize(words), tags);
}

std::string TextResolverRuby::Resolve(Ptr<MeshText> component, const std::string& text, bool) {
  if (text.empty() || !component) return text;
  const float sizeBefore = component->fontSize();
  const std::string replaced = ReplaceRubyTags(*component, text);
  if (replaced == text || !component->enableAutoSizing()) return replaced;
  // Sets the text to learn which size auto sizing picks for it. If that differs, the tags are
  // replaced once more from the original text, with the component now at its new size.
  component->SetText(replaced);
  return AreNearlyEqual(component->fontSize(), sizeBefore) ? replaced : ReplaceRubyTags(*component, text);
}

}  // namespace zarn::Moxa::UI
