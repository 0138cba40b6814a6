#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/hash.h"
#include "engine/core/marks.h"

namespace zarn::Localization {

// Splits text without blanks into phrases. A model knows how likely a break is between characters: weights of
// the one, two and three UTF-16 units around it, learned from texts.
class BudouXParser {
 public:
  void Initialize(const std::string& modelText) { LoadModel(modelText); }
  void LoadModel(const std::string& modelText);  // JSON: feature → characters → weight. Throws JsonError
  // Joined they give the sentence back. None without a model.
  std::vector<std::string> Parse(const std::string& sentence) const;
  HIDDEN int32_t GetWeight(std::string_view feature, std::u16string_view window) const;

 private:
  using Weights = std::unordered_map<std::u16string, int32_t>;

  std::unordered_map<std::string, Weights, TextHash, std::equal_to<>> m_model;
  int32_t total = 0;
};

}  // namespace zarn::Localization
