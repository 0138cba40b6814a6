/*
 * Checks how the list of shader variants is read, ordered and split into batches, and then runs
 * the whole warm-up on bundles. The last test goes from a variant list on disk through the asset
 * manager to draw calls on a device that counts them.
 */
#include "framework/asset/shader_index.h"

#include <gtest/gtest.h>

#include "engine/picture.h"
#include "framework/asset/assets.h"

namespace zarn::Moxa::Asset {
namespace {

// Writes the parsed lists as one line, so that a case can compare shaders, variants and their
// order at once.
std::string Describe(const ShaderIndex::Variants& variants) {
  std::string text;
  for (const auto& [key, list] : variants) {
    text += key + ":";
    for (const ShaderVarientInfo& variant : list) text += "[" + variant.ToString() + "]";
    text += ";";
  }
  return text;
}

// A line "s:a" names a shader, and the lines after it are its variants. In the third case a
// variant stands before the first shader and goes to the one that follows; line ends of both kinds
// are taken, and the number 2 reads as Copy. An unknown pass such as "Whatever" becomes Normal.
TEST(ShaderIndex, ReadsVariants) {
  const struct {
    const char* text;
    const char* result;
  } cases[] = {{"", ""},
               {"s:a\nNormal K1\ns:b\n", "a:[Normal K1];b:;"},
               {"SRPUnlit X\r\ns:a\r\n2  K1", "a:[SRPUnlit X][Copy  K1];"},
               {"s:a\nWhatever K2 K3", "a:[Normal K2 K3];"}};
  for (const auto& [text, result] : cases) EXPECT_EQ(Describe(ShaderIndex::ParseVariantInfo(text)), result) << text;
  // A shader listed twice is an error, not a merge.
  EXPECT_THROW(ShaderIndex::ParseVariantInfo("s:a\ns:a"), DuplicateKeyError);
}

// The pass counts first, then the number of keywords, then their names: "Normal a a" comes after
// "Normal c" because it has two. Pairs are compared both ways and with themselves, so the signs
// have to agree.
TEST(ShaderIndex, OrdersVariants) {
  const ShaderVarientInfo ordered[] = {ShaderVarientInfo("Normal"), ShaderVarientInfo("Normal b"),
                                       ShaderVarientInfo("Normal c"), ShaderVarientInfo("Normal a a"),
                                       ShaderVarientInfo("SRPUnlit")};
  for (size_t i = 0; i < std::size(ordered); ++i) {
    for (size_t k = 0; k < std::size(ordered); ++k) {
      const int32_t order = ordered[i].CompareTo(ordered[k]);
      EXPECT_EQ(order < 0, i < k) << i << k;
      EXPECT_EQ(order == 0, i == k) << i << k;
    }
  }
}

// A low third argument doubles the step, from 10 to 20 and from 20 to 40. A high one shrinks it:
// with 100 a step of 40 falls to 13, with 5000 to 2.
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

TEST_F(Assets, ShadersAreFoundAndDrawnWithBeforeTheGameNeedsThem) {
  Write("shader/gray", "Shader", R"({keywords: ["GRAY_ON"], passes: [{tag: "SRPUnlit"}]}
---
#ifdef VERTEX
void main() { gl_Position = ClipPosition(); }
#else
void main() { color = vec4(1); }
#endif
)");
  // The index lists "Gone", but no bundle is written for it, so the warm-up has to get past a
  // shader it can't load.
  Write("rendering/shader/index", "Data", R"({"$type": "ShaderIndex", "m_shaders": [
    {"m_name": "Gray", "m_path": "Shader/Gray"}, {"m_name": "Gone", "m_path": "Shader/Gone"}]})");
  std::ofstream(folder + "/package/AssetBundle/shadervariantinfos")
      << "s:shader/gray\nSRPUnlit\nSRPUnlit GRAY_ON\ns:shader/gone\nNormal\n";
  Start();
  EXPECT_TRUE(AssetManagerBase::FindShader("Gray"));
  EXPECT_FALSE(AssetManagerBase::FindShader("Other"));

  const auto device = std::make_shared<TraceDevice>();
  const Graphics graphics(device);
  const int frameRate = Screen::targetFrameRate;
  const auto index = manager->LoadAsset<ShaderIndex>(ShaderIndex::RefPath, manager);
  std::vector<float> progress;
  const Task<> warmup = index->WarmupAsyncV2([&](float percent) { progress.push_back(percent); });
  // The two variants of Gray are drawn within the call itself, before a frame has passed.
  EXPECT_EQ(device->drawCalls, 2);
  // The frame rate is raised while the warm-up runs and has to be put back when it ends.
  EXPECT_EQ(Screen::targetFrameRate, 999);
  while (!warmup.IsCompleted()) MainLoop::Step(0.01);
  EXPECT_EQ(Screen::targetFrameRate, frameRate);
  ASSERT_EQ(progress.size(), 1u);
  // Two of the three listed variants are done: 2 / 3 is 66.67 percent.
  EXPECT_NEAR(progress[0], 66.67f, 0.01f);
  bool isFinished = false;
  manager->WarmUpAllShader(nullptr, "{0}%", [&] { isFinished = true; });
  for (int i = 0; i < 5; ++i) MainLoop::Step(0.01);
  EXPECT_TRUE(isFinished);
  bench.TakeErrors();
}

}  // namespace
}  // namespace zarn::Moxa::Asset
