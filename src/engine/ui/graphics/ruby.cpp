/*
 * Turns ruby tags into space, voffset and size tags that center the reading over its text.
 * ReplaceRubyTags copies what lies between the pairs and lets PlaceAbove measure both parts of
 * each pair with the label. Without a further complete pair the search ends, and the rest is kept
 * as it is.
 */
#include "engine/ui/graphics/ruby.h"

#include <algorithm>
#include <limits>

#include "engine/core/format.h"
#include "engine/core/text.h"
#include "engine/ui/graphics/label.h"

namespace zarn {

namespace {

constexpr std::string_view opening = "<ruby=", closing = "</ruby>";
constexpr float readingSize = 0.5f;

std::string PlaceAbove(const Label& label, const std::string& reading, const std::string& below) {
  const auto widthOf = [&](const std::string& text) {
    return label.GetPreferredValues(text, std::numeric_limits<float>::max()).x;
  };
  const float readingWidth = widthOf(Format("<size={0}em>{1}", readingSize, reading)), width = widthOf(below);
  const float free = (width - readingWidth) / 2;  // on each side of the reading
  // The negative space goes back to where the text begins, and the last one fills up to a wider
  // reading. Reading 20, text 40: 10 forward, 20 of reading, 30 back to 0. Reading 40, text 20: 30
  // back to 10, text up to 30, then 10 more to 40.
  return Format("<nobr><space={0}><voffset=0.95em><size={1}em>{2}</size></voffset><space={3}>{4}<space={5}></nobr>",
                std::max(free, 0.0f), readingSize, reading, -std::max(free, 0.0f) - readingWidth + std::max(-free, 0.0f),
                below, std::max(-free, 0.0f));
}

}  // namespace

std::string ReplaceRubyTags(const Label& label, std::string_view text) {
  std::string result;
  while (true) {
    const size_t start = text.find(opening), readingEnd = text.find('>', start), end = text.find(closing, readingEnd);
    if (start == std::string_view::npos || end == std::string_view::npos) break;
    const std::string_view reading = Trim(text.substr(start + opening.size(), readingEnd - start - opening.size()), "\"");
    result += text.substr(0, start);
    result += PlaceAbove(label, std::string(reading), std::string(text.substr(readingEnd + 1, end - readingEnd - 1)));
    text.remove_prefix(end + closing.size());
  }
  return result += text;
}

}  // namespace zarn
