#include "framework/asset/shader_index.h"

#include <gtest/gtest.h>

namespace zarn::Moxa::Asset {
namespace {

std::string Describe(const ShaderIndex::Variants& variants) {
  std::string text;
  for (const auto& [key, list] : variants) {
    text += key + ":";
    for (const ShaderVarientInfo& variant : list) text += "[" + variant.ToString() + "]";
    text += ";";
  }
  return text;
}

TEST(ShaderIndex, ReadsVariants) {
  const struct { const char* text; const char* result; } cases[] = {
      {"", ""},
      {"s:a\nNormal K1\ns:b\n", "a:[Normal K1];b:;"},
      {"SRPUnlit X\r\ns:a\r\n2  K1", "a:[SRPUnlit X][Copy  K1];"},
      {"s:a\nWhatever K2 K3", "a:[Normal K2 K3];"}};
  for (const auto& [text, result] : cases) EXPECT_EQ(Describe(ShaderIndex::ParseVariantInfo(text)), result) << text;
  EXPECT_THROW(ShaderIndex::ParseVariantInfo("s:a\ns:a"), DuplicateKeyError);
}

TEST(ShaderIndex, OrdersVariants) {
  const ShaderVarientInfo ordered[] = {ShaderVarientInfo("Normal"), ShaderVarientInfo("Normal b"), ShaderVarientInfo("Normal c"),
                                       ShaderVarientInfo("Normal a a"), ShaderVarientInfo("SRPUnlit")};
  for (size_t i = 0; i < std::size(ordered); ++i) {
    for (size_t k = 0; k < std::size(ordered); ++k) {
      const int32_t order = ordered[i].CompareTo(ordered[k]);
      EXPECT_EQ(order < 0, i < k) << i << k;
      EXPECT_EQ(order == 0, i == k) << i << k;
    }
  }
}

TEST(ShaderIndex, BatchesFollowTheCompilersSpeed) {
  EXPECT_EQ(ShaderIndex::AdaptStep(10, 10, 5), 20);
  EXPECT_EQ(ShaderIndex::AdaptStep(20, 20, 5), 40);
  EXPECT_EQ(ShaderIndex::AdaptStep(40, 40, 100), 13);
  EXPECT_EQ(ShaderIndex::AdaptStep(40, 1, 5000), 2);
}

TEST(ShaderIndex, FindsTheLastOfAName) {
  const auto index = MakeOwn<ShaderIndex>();
  index->m_shaders = {{"Actor", "old"}, {"Actor", "new"}};
  EXPECT_EQ(index->GetShaderPath("Actor"), "new");
  EXPECT_EQ(index->GetShaderPath("Other"), "");
}

}  // namespace
}  // namespace zarn::Moxa::Asset
