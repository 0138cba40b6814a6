/*
 * Draws one triangle effect twice, the second time mirrored, and checks the result as pictures.
 * The manager places both instances under the same target, then the mirrored one is turned back
 * while it plays. The shader is read by a relative path, so the test depends on the folder it is
 * run from.
 */
#include <sstream>

#include "app/vfx/effects.h"
#include "engine/picture.h"

namespace zarn::Moxa::VFX {
namespace {

Own<Shader> LoadEffectShader() {
  std::ostringstream text;
  text << std::ifstream("content/Shader/Effect.shader").rdbuf();
  return Shader::Read("Effect", text.view());
}

// Only the front of its triangle is drawn. Seen in a mirror that is the back, unless the material is turned too.
TEST(EffectPictures, MirroredOnesAreSeen) {
  PictureBench bench;
  const auto manager = GameObject::Create("Effects")->AddComponent<VFXManager>();
  const Own<Shader> shader = LoadEffectShader();
  const auto material = MakeRef<Material>(Ref<Shader>(shader));
  constexpr float back = 2;
  material->SetFloat("_Cull", back);
  const auto mesh = MakeRef<Mesh>();
  // The first corner stays at the origin. The order (0, 0), (0, 3), (4, 0) runs clockwise, and a
  // scale of -1 in x reverses it.
  List<Vertex> corners(3);
  corners[1].position = {0, 3, 0};
  corners[2].position = {4, 0, 0};
  mesh->SetVertices(corners);
  mesh->SetTriangles({0, 1, 2});

  const auto effect =
      Bench::ReadText(R"({name: "Wing", components: [{$type: "VFXEffectHub", m_isRoot: true, m_renderers: ["@Wing"]},
                                                                     {$type: "MeshFilter"}, {$type: "MeshRenderer"}]})");
  effect->GetComponent<MeshFilter>()->sharedMesh = mesh;
  effect->GetComponent<MeshRenderer>()->SetSharedMaterial(material);
  manager->AppendGroup({{"wing", Ptr<GameObject>(effect)}});

  const auto world = GameObject::Create("World");
  EffectPlayParam param;
  param.name = "wing";
  param.target = &world->transform();
  param.localPosition = {1, 0, 0};
  manager->PlayEffect(param);
  param.localPosition = {-1, 0, 0};
  param.localScale = {-1, 1, 1};
  const auto mirrored = manager->PlayEffect(param);
  bench.Step();
  bench.ExpectPicture("mirrored");

  // The scale changes without a new play, so the material has to be turned back during the steps
  // that follow, or the triangle would vanish.
  mirrored->transform().SetLocalScale({1, 1, 1});
  bench.Step(2);
  bench.ExpectPicture("turned_back");
  manager->Uninit();
}

}  // namespace
}  // namespace zarn::Moxa::VFX
