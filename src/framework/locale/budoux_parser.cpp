/*
 * Decides at each gap between two UTF-16 units whether a phrase ends there. LoadModel fills the
 * weights and their sum; Parse adds up the weights of the windows around a gap and cuts where the
 * score is above zero. Without a loaded model Parse returns nothing.
 */
#include "framework/locale/budoux_parser.h"

#include <array>

#include "engine/core/json.h"
#include "engine/core/text.h"

namespace zarn::Localization {

namespace {

struct Feature {
  std::string_view name;
  int first;  // of the units it looks at, from the one behind the break
  int length;
};

// For a gap before unit 5, BW1 covers units 3 and 4, and TW4 covers units 5 to 7.
constexpr std::array<Feature, 13> features{{
    {"UW1", -3, 1},
    {"UW2", -2, 1},
    {"UW3", -1, 1},
    {"UW4", 0, 1},
    {"UW5", 1, 1},
    {"UW6", 2, 1},
    {"BW1", -2, 2},
    {"BW2", -1, 2},
    {"BW3", 0, 2},
    {"TW1", -3, 3},
    {"TW2", -2, 3},
    {"TW3", -1, 3},
    {"TW4", 0, 3},
}};

bool IsOfNumber(char16_t c) { return std::u16string_view(u"0123456789.%").find(c) != std::u16string_view::npos; }

}  // namespace

void BudouXParser::LoadModel(const std::string& modelText) {
  if (modelText.empty()) return;
  const Json model = Json::Parse(modelText);
  if (!model.IsObject()) return;
  // Filled apart and moved in at the end, so an exception halfway leaves the earlier model
  // untouched.
  BudouXParser read;
  for (const auto& [feature, weights] : model.Members()) {
    for (const auto& [window, weight] : weights.Members()) {
      read.m_model[feature][ToUtf16(window)] = weight.ToInt();
      read.total += weight.ToInt();
    }
  }
  *this = std::move(read);
}

int32_t BudouXParser::GetWeight(std::string_view feature, std::u16string_view window) const {
  const auto weights = m_model.find(feature);
  if (weights == m_model.end()) return 0;
  const auto weight = weights->second.find(std::u16string(window));
  return weight == weights->second.end() ? 0 : weight->second;
}

std::vector<std::string> BudouXParser::Parse(const std::string& sentence) const {
  if (m_model.empty() || sentence.empty()) return {};
  const std::u16string units = ToUtf16(sentence);
  const std::u16string_view all = units;
  const auto count = static_cast<int>(units.size());
  // Starting at minus half the sum means that the matching weights must outweigh the rest. A total
  // of 101 gives -51, so matches of 51 don't cut and 52 do.
  const int32_t base = -total >> 1;

  std::vector<std::string> phrases;
  size_t begin = 0;
  for (int i = 1; i < count; ++i) {
    const auto at = static_cast<size_t>(i);
    // A low surrogate is the second half of a pair; cutting before it would split one character.
    if ((units[at] & 0xFC00) == 0xDC00) continue;  // inside a character
    // Keeps a number such as 3.5% in one phrase, whatever the model says.
    if (IsOfNumber(units[at - 1]) && IsOfNumber(units[at])) continue;
    int32_t score = base;
    for (const Feature& feature : features) {
      const int first = i + feature.first;
      // Windows that reach over either end of the sentence add nothing: at i = 1, UW1 would start
      // at -2.
      if (first < 0 || first + feature.length > count) continue;
      score += GetWeight(feature.name, all.substr(static_cast<size_t>(first), static_cast<size_t>(feature.length)));
    }
    if (score <= 0) continue;
    phrases.push_back(ToUtf8(all.substr(begin, at - begin)));
    begin = at;
  }
  // What follows the last cut, or the whole sentence if there was none.
  phrases.push_back(ToUtf8(all.substr(begin)));
  return phrases;
}

}  // namespace zarn::Localization
