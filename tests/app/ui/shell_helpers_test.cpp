/*
 * Tests small helpers of the UI shell: one that reorders children by a number, one that publishes
 * which player options are allowed, and a mesh that cuts a texture to a polygon. The first acts
 * when a frame passes, the others when they are created or called.
 */
#include "app/ui/widgets/shell_helpers.h"

#include "app/ui/layout/clip_mesh.h"
#include "engine/ui/controls/slider.h"
#include "engine/ui_bench.h"
#include "framework/data/data_binding.h"

namespace zarn {
namespace {

TEST(ShellHelpers, OrderChildrenByAnAnimatedNumber) {
  UIBench bench;
  // The children named in the chosen preset move to the end in the order given, and names without
  // a child, such as X, are skipped. Preset 0 turns ABC into CBA, preset 1 then gives BAC, and key
  // 7 has no preset, so nothing moves.
  const auto row = bench.MakeUI(R"({components: [{$type: "AnimateChildTransformSiblings", m_orderKey: 0,
    orderPresets: [{childNames: ["B", "X", "A"]}, {childNames: ["C"]}]}], children: [{name: "A"}, {name: "B"}, {name: "C"}]})");
  const auto order = [&] {
    std::string names;
    for (int i = 0; i < 3; ++i) names += row->transform().GetChild(i)->name();
    return names;
  };
  bench.Step();
  EXPECT_EQ(order(), "CBA");
  row->GetComponent<AnimateChildTransformSiblings>()->m_orderKey = 1;
  bench.Step();
  EXPECT_EQ(order(), "BAC");
  row->GetComponent<AnimateChildTransformSiblings>()->m_orderKey = 7;
  bench.Step();
  EXPECT_EQ(order(), "BAC");
}

TEST(ShellHelpers, TellWhatMayBeDoneWithPlayers) {
  UIBench bench;
  using Moxa::Core::DataBinding;
  Any stored;
  DataBinding::SetData = [&](std::string, Any value) { stored = value; };
  DataBinding::GetData = [&](std::string) { return stored; };
  EXPECT_FALSE(UIPlayerOptions::HasOption(UIPlayerOptions::PlayerOptions::Guild));
  bench.MakeUI(R"({components: [{$type: "UIPlayerOptions", Options: "Guild"}]})");
  EXPECT_TRUE(UIPlayerOptions::HasOption(UIPlayerOptions::PlayerOptions::Guild));
  EXPECT_FALSE(UIPlayerOptions::HasOption(UIPlayerOptions::PlayerOptions::Friends));
  // These functions are static and refer to a local variable, so they must not outlast the test.
  DataBinding::SetData = nullptr;
  DataBinding::GetData = nullptr;
}

TEST(ClipMeshes, ShowTexturesThroughPolygons) {
  UIBench bench;
  const auto clip =
      bench
          .MakeUI(R"({transform: {$type: "RectTransform", sizeDelta: [200, 100]}, components: [{$type: "ClipMesh",
    m_vertices: [[-50, -50], [50, -50], [50, 50], [-50, 50]], m_triangles: [0, 1, 2, 0, 2, 3, 1]}]})")
          ->GetComponent<Moxa::UI::ClipMesh>();
  Mesh mesh;
  MeshBuilder builder(mesh);
  clip->PopulateMesh(builder);
  EXPECT_EQ(mesh.vertexCount(), 0) << "there is no texture";
  clip->SetTexture(MakeRef<Texture2D>(4, 4));
  clip->PopulateMesh(builder);
  ASSERT_EQ(mesh.vertexCount(), 4);
  // Seven indices make two whole triangles, and the one left over is dropped.
  EXPECT_EQ(builder.GetUIVertexStream().Count(), 6);
  // The position is measured within the polygon, from -50 to 50, and not within the rectangle,
  // which is twice as wide.
  EXPECT_EQ(clip->GetUVPosition({50, 0}), Vector2(1, 0.5f));
}

}  // namespace
}  // namespace zarn
