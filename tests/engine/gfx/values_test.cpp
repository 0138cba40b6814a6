/*
 * Checks computed values and parsed data: camera points, screen sizes, frustums, materials, shader
 * headers, textures, sprites, meshes, colliders, colours and assets. Camera tests share a fixture
 * with a trace bench, asset tests one with a reader that collects problems, and the rest stand
 * alone or make a bench for themselves. Fog and screen settings are shared by the program, so the
 * tests that change them set them back.
 */
#include "engine/assets/asset_kind.h"
#include "engine/core/type.h"
#include "engine/gfx/fog.h"
#include "engine/gfx/html_color.h"
#include "engine/gfx/line_renderer.h"
#include "engine/gfx/mesh_collider.h"
#include "engine/gfx/png.h"
#include "engine/gfx/projection.h"
#include "engine/gfx/sprites.h"
#include "engine/picture.h"

// What needs no device.

namespace zarn {
namespace {

// Compares the length of the difference, not each axis. A NaN fails too, since it is not less than
// the tolerance.
void ExpectNear(Vector3 a, Vector3 b, float tolerance = 1e-3f) {
  EXPECT_LT((a - b).Magnitude(), tolerance) << Format("({0}, {1}, {2}) and ({3}, {4}, {5})", a.x, a.y, a.z, b.x, b.y, b.z);
}

class Cameras : public testing::Test {
 protected:
  TraceBench bench;
  // Refers into the bench, which therefore has to be declared before it.
  Camera& camera = *bench.camera;
};

TEST_F(Cameras, OrthographicPoints) {
  ExpectNear(camera.WorldToScreenPoint({0, 0}), {240, 135, 10});
  ExpectNear(camera.WorldToViewportPoint({0, 5}), {0.5f, 1, 10});
  // Half the height is 5 units, so half the width is 5 * 480 / 270 = 80 / 9. The z of a screen
  // point is the distance from the camera, which stands at z = -10.
  ExpectNear(camera.ScreenToWorldPoint({0, 0, 10}), {-80.0f / 9, -5, 0});
  // Half of this rectangle lies off the screen. What is left is 240 wide and starts at 240, so its
  // middle is at 360.
  camera.rect = {0.5f, 0, 1, 1};  // what reaches over the edge doesn't count
  EXPECT_EQ(camera.pixelRect(), Rect(240, 0, 240, 270));
  ExpectNear(camera.WorldToScreenPoint({0, 0}), {360, 135, 10});
}

TEST_F(Cameras, PerspectivePoints) {
  camera.orthographic = false;
  camera.fieldOfView = 90;
  // At 90 degrees the view reaches as far up as it is deep, so y = 10 at distance 10 is the upper
  // edge.
  ExpectNear(camera.WorldToViewportPoint({0, 10}), {0.5f, 1, 10});
  ExpectNear(camera.ViewportToWorldPoint({0.5f, 1, 20}), {0, 20, 10});
  camera.transform().SetLocalEulerAngles({0, 90, 0});  // looks to the right
  ExpectNear(camera.WorldToViewportPoint({5, 0, -10}), {0.5f, 0.5f, 5});
  const Ray ray = camera.ScreenPointToRay({240, 135});
  ExpectNear(ray.direction, {1, 0, 0});
  // The ray starts on the near plane, 0.3 ahead of the camera, so one unit along it is 1.3.
  ExpectNear(ray.GetPoint(1), {1.3f, 0, -10});
  // There and back, wherever the camera stands.
  camera.transform().SetLocalEulerAngles({20, 35, 10});
  // The trip back works because the screen point carries the distance in z.
  for (const Vector3 point : {Vector3(3, 4, 5), Vector3(-20, 1, 60)}) {
    ExpectNear(camera.ScreenToWorldPoint(camera.WorldToScreenPoint(point)), point, 0.01f);
  }
}

TEST_F(Cameras, WrongValuesStayFinite) {
  // A size or field of view of 0 would put a zero under a division, and a far plane behind the
  // near one turns the range round. The matrix must still hold finite numbers.
  camera.orthographicSize = 0;
  camera.farClipPlane = -1;
  camera.rect = {2, 0, 1, 1};
  for (const bool orthographic : {true, false}) {
    camera.orthographic = orthographic;
    camera.fieldOfView = 0;
    for (const auto& row : camera.projectionMatrix().m)
      for (float value : row) EXPECT_TRUE(std::isfinite(value));
    EXPECT_TRUE(std::isfinite(camera.ScreenToWorldPoint({5, 5, 0}).x));
  }
  EXPECT_EQ(bench.Draw().find("cull Camera"), std::string::npos) << "it has no part of the screen";
}

TEST_F(Cameras, MainAndOrder) {
  // The bench's camera lacks the MainCamera tag, so there is no main camera yet.
  EXPECT_FALSE(Camera::main());
  Ptr<Camera> second = GameObject::Create("Second")->AddComponent<Camera>();
  second->depth = -1;
  second->gameObject().tag = "MainCamera";
  EXPECT_EQ(Camera::main(), second);
  // Sorted by depth: -1 puts the second camera first although it was created later.
  EXPECT_EQ(Camera::allCameras(), (std::vector<Ptr<Camera>>{second, bench.camera}));
  second->SetEnabled(false);
  EXPECT_FALSE(Camera::main());
}

TEST_F(Cameras, TellShadersOfTheFog) {
  // Shaders get the value only when a frame is drawn. It is put back to 300 at the end.
  Fog::linearEndDistance = 50;
  bench.Draw();
  EXPECT_EQ(Shader::Globals().GetVector("_FogRange"), Vector4(0.01f, 0, 50, 0));
  Fog::linearEndDistance = 300;
}

TEST(Screens, FactorForFewerPixels) {
  Screen::Display display;
  display.width = 1000;
  display.height = 501;
  display.dpi = 150;
  Screen::SetDisplay(display);
  EXPECT_FLOAT_EQ(Screen::fixedDpiFactor(), 0.5f);
  int changes = 0;
  const Event<>::Listener listener([&] { ++changes; });
  Screen::SizeChanged.Add(listener);
  // The factor 0.25 halves the size on this display: 1000 becomes 500, and 501 becomes 250.5,
  // rounded to 251. Larger factors stop at the full size, 0 also gives the full size, and a tiny
  // one stops at a single pixel.
  const struct {
    float factor;
    int width, height;
  } cases[] = {{0.25f, 500, 251}, {2, 1000, 501}, {0, 1000, 501}, {0.0001f, 1, 1}, {0.5f, 1000, 501}};
  for (const auto& [factor, width, height] : cases) {
    Screen::SetFixedDpiFactor(factor);
    EXPECT_EQ(Screen::width(), width) << factor;
    EXPECT_EQ(Screen::height(), height) << factor;
  }
  // Five factors but four events: going from 2 to 0 leaves the size at 1000 by 501.
  EXPECT_EQ(changes, 4);
  // The listener refers to a local variable, so it must be gone before the test returns.
  Screen::SizeChanged.Remove(listener);
  // Sizes below 1 count as 1, and a resolution of 0 is replaced by a positive one.
  Screen::SetDisplay({.width = 0, .height = -5, .dpi = 0});
  EXPECT_EQ(Screen::width(), 1);
  EXPECT_GT(Screen::dpi(), 0);
  Screen::SetDisplay({});
}

TEST(Frustums, TouchBoxes) {
  const Frustum frustum(Perspective(90, 1, 1, 100));
  EXPECT_TRUE(frustum.Touches({{0, 0, 10}, {1, 1, 1}}));
  // At z = 10 the view reaches to x = 10. This box spans 9.9 to 10.9 and crosses the edge; the one
  // at 13 begins at 12.5.
  EXPECT_TRUE(frustum.Touches({{10.4f, 0, 10}, {1, 1, 1}}));
  // The box encloses the whole frustum, so a test for corners inside the view alone would miss it.
  EXPECT_TRUE(frustum.Touches({{0, 0, 0}, {500, 500, 500}}));
  EXPECT_FALSE(frustum.Touches({{0, 0, -10}, {1, 1, 1}}));
  EXPECT_FALSE(frustum.Touches({{13, 0, 10}, {1, 1, 1}}));
  EXPECT_FALSE(frustum.Touches({{0, 0, 102}, {1, 1, 1}}));
}

TEST(Materials, ValuesOfTheirOwnBeforeThoseOfTheShader) {
  const Own<Shader> shader = Shader::Read("M", R"({queue: 2100, properties: {_Size: 2, _Color: [1, 0, 0, 1], _Map: "black"},
  passes: [{tag: "A"}]}
---
)");
  Material material{Ref<Shader>(shader)};
  EXPECT_EQ(material.GetFloat("_Size"), 2);
  EXPECT_EQ(material.color(), Color(1, 0, 0));
  EXPECT_EQ(material.GetTexture("_Map"), Texture2D::BlackTexture());
  EXPECT_FALSE(material.HasProperty("__INSTANCE"));
  // A material can hold a value that its shader doesn't declare, and the shader isn't changed by
  // it.
  material.SetFloat("__INSTANCE", 1);
  material.SetFloat("_Size", 3);
  EXPECT_TRUE(material.HasProperty("__INSTANCE"));
  EXPECT_EQ(shader->FindProperty(PropertyToID("__INSTANCE")), nullptr);
  // Properties are numbered from 0 in the order in which they are written.
  EXPECT_EQ(shader->GetPropertyName(2), "_Map");
  EXPECT_EQ(shader->GetPropertyType(2), Shader::PropertyKind::Texture);
  EXPECT_THROW(shader->GetPropertyName(3), IndexError);

  EXPECT_EQ(material.GetTextureScale("_Map"), Vector2(1, 1));
  material.SetTextureOffset("_Map", {0.5f, 0});
  // Scale and offset share one vector: scale in x and y, offset in z and w.
  EXPECT_EQ(material.GetVector("_Map_ST"), Vector4(1, 1, 0.5f, 0));

  Material copy(material);
  copy.SetFloat("_Size", 4);
  copy.SetRenderQueue(3000);
  EXPECT_EQ(material.GetFloat("_Size"), 3);
  EXPECT_EQ(material.renderQueue(), 2100);
  // Until here the copy and the original change independently. This brings over the queue as well
  // as the values.
  material.CopyPropertiesFrom(copy);
  EXPECT_EQ(material.GetFloat("_Size"), 4);
  EXPECT_EQ(material.renderQueue(), 3000);
  // -1 drops the material's own queue, so the shader's 2100 counts again.
  material.SetRenderQueue(-1);
  EXPECT_EQ(material.renderQueue(), 2100);
}

TEST(Materials, OfARendererAloneAreCopiedOnce) {
  Bench bench;
  Ptr<SpriteRenderer> renderer = AddSprite("A", MakeSprite({1, 0, 0}));
  // Initialised from left to right, so shared is read before material() puts the copy in its
  // place.
  const Ref<Material> shared = renderer->sharedMaterial(), own = renderer->material();
  EXPECT_NE(shared, own);
  EXPECT_EQ(renderer->material(), own);
  EXPECT_EQ(renderer->sharedMaterial(), own);
  renderer->SetSharedMaterial(shared);
  // Setting the shared material again discards the copy, so the next call makes a new one.
  EXPECT_NE(renderer->material(), shared);
}

TEST(Shaders, MissingOnesAreToldOnce) {
  Bench bench;
  // The material is made even without a shader; its shader is just empty.
  for (int i = 0; i < 2; ++i) EXPECT_FALSE(MakeRef<Material>("Nowhere")->shader);
  EXPECT_EQ(bench.TakeErrors(), "There is no shader Nowhere\n");
}

TEST(Shaders, MistakesNameTheirPlace) {
  const struct {
    std::string_view text, problem;
  } cases[] = {
      {"{passes: [{tag: \"A\"}]}", "---"},
      {"{\n}\n---\n", "at least one pass"},
      {"{\n passes: [{state: {Culling: 1}}]}\n---\n", "no setting Culling"},
      {"{passes: [{state: {Cull: \"Sideways\"}}]}\n---\n", "Cull can't be Sideways"},
      {"{properties: {_A: \"pink\"}, passes: [{}]}\n---\n", "white or black"},
  };
  for (const auto& [text, problem] : cases) {
    try {
      Shader::Read("Bad", text);
      // Reached only when Read accepts the text, which must count as a failure.
      ADD_FAILURE() << text;
    } catch (const FormatError& error) {
      EXPECT_NE(std::string_view(error.what()).find(problem), std::string_view::npos) << error.what();
    }
  }
  EXPECT_FALSE(Shader::Find("Bad"));
  EXPECT_TRUE(Shader::Find("Sprite"));
}

TEST(Textures, PngThereAndBack) {
  std::vector<Color32> pixels(6);
  pixels[0] = {1, 2, 3, 4};
  pixels[5] = {250, 251, 252, 253};
  const std::string file = EncodePng(pixels, 2);
  const Own<Texture2D> texture = Texture2D::Decode(file);
  EXPECT_EQ(texture->width(), 2);
  EXPECT_EQ(texture->height(), 3);
  EXPECT_EQ(Color32(texture->GetPixel(0, 0)), pixels[0]);
  // Six pixels in rows of 2 give 3 rows, so (1, 2) is index 2 * 2 + 1 = 5.
  EXPECT_EQ(Color32(texture->GetPixel(1, 2)), pixels[5]);
  // The last 12 bytes of a PNG are its end chunk, which holds no pixels. Each shorter cut tried
  // here loses part of what comes before it and must be refused.
  for (size_t length = 0; length < file.size() - 12; ++length) {
    EXPECT_THROW(Texture2D::Decode(std::string_view(file).substr(0, length)), FormatError) << length;
  }
}

TEST(Textures, SizesAndRawData) {
  EXPECT_THROW(Texture2D(0, 5), ArgumentError);
  EXPECT_THROW(Texture2D(5, 20000), ArgumentError);
  Texture2D texture(2, 2, TextureFormat::RG16);
  // Four pixels of two bytes need 8 bytes, so 4 are too few.
  EXPECT_THROW(texture.LoadRawTextureData(Bytes(4)), ArgumentError);
  texture.LoadRawTextureData({0, 0, 0, 0, 0, 0, 255, 51});
  // A position outside the texture comes back as pixel (1, 1), the last two bytes; the format has
  // no blue.
  EXPECT_EQ(Color32(texture.GetPixel(9, 9)), Color32(255, 51, 0));
}

TEST(Sprites, BoundsAndOutline) {
  Sprite sprite(MakeRef<Texture2D>(20, 10), 10);
  EXPECT_EQ(sprite.bounds(), Bounds({0, 0}, {2, 1}));
  // The right half of the texture, with the pivot in its lower left corner: one unit square whose
  // middle is at (0.5, 0.5).
  sprite.rect = {10, 0, 10, 10};
  sprite.pivot = {0, 0};
  EXPECT_EQ(sprite.bounds(), Bounds({0.5f, 0.5f}, {1, 1}));
  EXPECT_EQ(sprite.GetMesh()->Vertices()[2].uv, Vector4(1, 1, 0, 0));
  sprite.outline = {{0, 0}, {0, 1}, {1, 0}};
  sprite.outlineTriangles = {0, 1, 2, 0, 1, 7};  // there is no seventh point
  // The triangle with index 7 is left out whole, so three indices remain.
  EXPECT_EQ(sprite.GetMesh()->Triangles().size(), 3u);
  // The point (0, 1) is 10 pixels up from the pivot, which lies at x = 10 of 20, hence u = 0.5 and
  // v = 1.
  EXPECT_EQ(sprite.GetMesh()->Vertices()[1].uv, Vector4(0.5f, 1, 0, 0));
}

TEST(Meshes, KeepOnlyTrianglesThatTheyCanDraw) {
  Mesh mesh;
  mesh.SetVertices({{.position = {0, 0}}, {.position = {0, 2}}, {.position = {2, 0}}});
  mesh.SetTriangles({0, 1, 2});
  EXPECT_EQ(mesh.bounds(), Bounds({1, 1}, {2, 2}));
  EXPECT_THROW(mesh.SetTriangles({0, 1}), ArgumentError);
  EXPECT_THROW(mesh.SetTriangles({0, 1, 3}), IndexError);
  EXPECT_THROW(mesh.SetTriangles({0, 1, -1}), IndexError);
  // The indices are checked before anything is replaced, so the old triangles survive the three
  // refusals.
  EXPECT_EQ(mesh.GetTriangles(), (List<int>{0, 1, 2}));
  mesh.SetBounds(Bounds({0, 0}, {9, 9}));
  mesh.Clear();
  mesh.SetVertices({{.position = {0, 0}}, {.position = {0, 2}}});
  // Clear also forgets the bounds set by hand, so they follow from the vertices again.
  EXPECT_EQ(mesh.bounds(), Bounds({0, 1}, {0, 2}));
  mesh.SetVertices({{}, {}});
  EXPECT_TRUE(mesh.GetTriangles().empty());
}

TEST(MeshColliders, AreHitFromBothSides) {
  Bench bench;
  const Ptr<GameObject> object =
      bench.Make("{name: 'A', transform: {localPosition: [10, 0, 5]}, components: [{$type: 'MeshFilter'}]}");
  const Ptr<MeshCollider> collider = object->AddComponent<MeshCollider>();
  // Without a mesh there is nothing to hit, and that isn't an error.
  EXPECT_FALSE(collider->Raycast({{10, 0, 0}, {0, 0, 1}}));
  const Ref<Mesh> mesh = MakeRef<Mesh>();
  mesh->AddQuad({-1, -1, 2, 2}, {});
  mesh->AddQuad({-1, -1, 2, 2}, {}, {}, 3);
  object->GetComponent<MeshFilter>()->sharedMesh = mesh;
  // The object is at z = 5, so the quads stand at 5 and 8. From z = 0 the nearer is 5 away; from
  // 20, looking back, it is 20 - 8 = 12. An x of 11.1 passes the edge at 11, and a ray lying in
  // the plane of a quad hits nothing.
  const struct {
    Ray ray;
    std::optional<float> distance;
  } cases[] = {
      {{{10.9f, -0.9f, 0}, {0, 0, 1}}, 5}, {{{10, 0.5f, 20}, {0, 0, -1}}, 12}, {{{11.1f, 0, 0}, {0, 0, 1}}, {}},
      {{{10, 0, 0}, {0, 0, -1}}, {}},      {{{0, 0, 5}, {1, 0, 0}}, {}},
  };
  for (const auto& [ray, distance] : cases) EXPECT_EQ(collider->Raycast(ray), distance) << ray.origin.x;
}

TEST(HtmlColors, FormsAndNames) {
  EXPECT_EQ(ParseHtmlColor("#f00"), Color(1, 0, 0));
  EXPECT_EQ(ParseHtmlColor("#00ff0000"), Color(0, 1, 0, 0));
  EXPECT_EQ(ParseHtmlColor("Red"), Color(1, 0, 0));
  // Wrong lengths, digits that aren't hexadecimal and words that merely begin with a colour's name
  // give no colour.
  for (std::string_view wrong : {"", "#", "#12345", "#gg0000", "reddish"}) EXPECT_FALSE(ParseHtmlColor(wrong)) << wrong;
}

// From the text of templates and asset files.
class Authored : public testing::Test {
 protected:
  Own<NamedObject> Read(std::string_view kind, std::string_view text) {
    // Only one path is known; an empty Any stands for an asset that isn't found.
    reader.findAsset = [this](std::string_view path, const Type&) { return path == "UI/Icons" ? Any(texture) : Any(); };
    AssetSource source{"Asset", text, reader};
    return AssetKind::Find(kind)->read(source);
  }
  Bench bench;
  // Collects problems over all reads of one test, so a later count includes the earlier ones.
  DataReader reader{"test"};
  const Ref<Texture2D> texture = MakeRef<Texture2D>(4, 4);
};

TEST_F(Authored, Materials) {
  const Own<NamedObject> asset = Read("Material", R"({"shader": "Sprite", "queue": 3100, "keywords": ["A"],
    "properties": {"_Color": [1, 0, 0, 1], "_MainTex": "UI/Icons"}})");
  const Ptr<Material> material = Cast<Material>(asset);
  EXPECT_EQ(material->name(), "Asset");
  EXPECT_EQ(material->renderQueue(), 3100);
  EXPECT_EQ(material->color(), Color(1, 0, 0));
  EXPECT_EQ(material->mainTexture(), texture);
  EXPECT_TRUE(material->IsKeywordEnabled("A"));
  EXPECT_TRUE(reader.Problems().empty());
  Read("Material", R"({"shader": "Sprite", "properties": {"_Colour": 1, "_MainTex": "UI/Nothing"}})");
  Read("Material", R"({"shader": "None"})");
  // The unknown property _Colour, the texture that isn't found and the missing shader make three.
  // None of them throws.
  EXPECT_EQ(reader.Problems().size(), 3u);
  EXPECT_EQ(bench.TakeErrors(), "There is no shader None\n");
}

TEST_F(Authored, SpritesAndMeshesAreData) {
  const Own<NamedObject> sprite = Read("Data", R"({"$type": "Sprite", "texture": "UI/Icons", "rect": [0, 0, 2, 2]})");
  EXPECT_EQ(Cast<Sprite>(sprite)->texture, texture);
  // 2 of 4 pixels each way is half the texture.
  EXPECT_EQ(Cast<Sprite>(sprite)->uvRect(), Rect(0, 0, 0.5f, 0.5f));
  const Own<NamedObject> mesh =
      Read("Data", R"({"$type": "Mesh", "vertices": [[0, 0], [0, 2], [1, 0]], "triangles": [[0, 1, 2], [2, 1, 0]]})");
  // A list of lists gives a submesh for each inner one.
  EXPECT_EQ(Cast<Mesh>(mesh)->subMeshCount(), 2);
  EXPECT_EQ(Cast<Mesh>(mesh)->bounds(), Bounds({0.5f, 1}, {1, 2}));
  EXPECT_TRUE(reader.Problems().empty());
  // Indices 1 and 2 have no vertex; that is reported as a problem, not thrown.
  Read("Data", R"({"$type": "Mesh", "vertices": [[0, 0]], "triangles": [0, 1, 2]})");
  EXPECT_FALSE(reader.Problems().empty());
}

TEST_F(Authored, RenderersInTemplates) {
  Ptr<GameObject> object = bench.Make(R"({name: "A", components: [
    {$type: "SpriteRenderer", color: [1, 0, 0, 1], flipX: true, sortingOrder: 3},
    {$type: "Camera", orthographic: true}, {$type: "LineRenderer", positions: [[0, 0, 0], [1, 1, 0]]}]})");
  Ptr<SpriteRenderer> renderer = object->GetComponent<SpriteRenderer>();
  EXPECT_EQ(renderer->sortingOrder, 3);
  EXPECT_EQ(renderer->color, Color(1, 0, 0));
  // The template names no material, so the renderer keeps its default.
  EXPECT_EQ(renderer->sharedMaterial(), SpriteRenderer::DefaultMaterial());
  EXPECT_EQ(object->GetComponent<LineRenderer>()->positionCount(), 2);
}

}  // namespace
}  // namespace zarn
