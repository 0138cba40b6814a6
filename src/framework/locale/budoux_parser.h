#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/hash.h"

namespace zarn::Localization {

// Splits text without blanks into phrases. A model knows how likely a break is between characters: weights of
// the one, two and three characters around it, learned from texts.
class BudouXParser {
 public:
  void Initialize(const std::string& modelText) { LoadModel(modelText); }
  void LoadModel(const std::string& modelText);  // JSON: feature → characters → weight. Throws JsonError
  // Joined they give the sentence back. None without a model.
  std::vector<std::string> Parse(const std::string& sentence) const;
  int32_t GetWeight(std::string_view feature, std::string_view window) const;

 private:
  using Weights = std::unordered_map<std::string, int32_t, TextHash, std::equal_to<>>;

  std::unordered_map<std::string, Weights, TextHash, std::equal_to<>> m_model;
  int32_t total = 0;
};

}  // namespace zarn::Localization
