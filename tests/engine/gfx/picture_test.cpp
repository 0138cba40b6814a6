/*
 * Draws on a GLES device and checks the result, either as a whole named picture through
 * ExpectPicture or as single pixels read back from a render texture. The picture tests fill a
 * scene and let the bench draw it. The other tests mostly record commands in the fixture's buffer,
 * call Run, and then look at pixels with PixelOf. Shader globals and keywords, and the device's
 * poison switch, are not part of the recorded buffer, so the tests that change them put them back.
 */
#include "engine/picture.h"
#include "engine/gfx/sprites.h"

namespace zarn {
namespace {

// Each of its passes, keywords and properties can be seen.
constexpr std::string_view testShader = R"({
  queue: 3000,
  properties: {_MainTex: "white", _Color: [1, 1, 1, 1], _Strength: 1, _BlendDst: 0},
  keywords: ["STRIPES_ON", "INVERTED"],
  passes: [{tag: "SRPUnlit", state: {BlendTarget: "_BlendDst"}}, {tag: "OutLine"}]
}
---
VARYING vec2 place;
#ifdef VERTEX
void main() {
  gl_Position = ClipPosition(PASS == 1 ? position * 1.2 : position);
  place = uv.xy;
}
#else
uniform vec4 _Color;
uniform float _Strength;
void main() {
  color0 = PASS == 1 ? vec4(1.0, 0.8, 0.0, 1.0) : _Color * _Strength;
#ifdef STRIPES_ON
  if (fract(place.x * 4.0) < 0.5) color0.rgb *= 0.3;
#endif
#ifdef INVERTED
  color0.rgb = 1.0 - color0.rgb;
#endif
  color1 = vec4(1.0, 0.0, 0.0, 1.0);
  color2 = vec4(0.0, 1.0, 0.0, 1.0);
  color3 = vec4(place, 0.0, 1.0);
}
#endif
)";

// The bench is declared first, so it is built before the shader and material and destroyed after
// them. googletest builds a new fixture for each test, so changes to the material don't reach the
// next one.
class Pictures : public testing::Test {
 protected:
  PictureBench bench;
  const Own<Shader> shader = Shader::Read("Test", testShader);
  const Ref<Material> material = MakeRef<Material>(Ref<Shader>(shader));
  CommandBuffer buffer{"Test"};

  // Emptying the buffer keeps old commands from running again with the next batch. If Execute
  // throws, Reset is skipped and the commands stay recorded, so a Run that throws belongs at the
  // end of a test.
  void Run() {
    bench.graphics.Context().Execute(buffer);
    buffer.Reset();
  }
  // Reads back the whole texture and picks one pixel, row by row from the bottom: in a texture 4
  // wide, (1, 2) is index 9. The position must lie inside the texture, as nothing here checks it.
  Color32 PixelOf(const Ref<RenderTexture>& texture, int x, int y) {
    return bench.Gles().ReadPixels(texture)[static_cast<size_t>(y * texture->width() + x)];
  }
};

TEST_F(Pictures, Sprites) {
  MakeSpriteScene();
  bench.ExpectPicture("sprites");
}

TEST_F(Pictures, MaterialsWithKeywordsPassesAndStateFromProperties) {
  // 8 pixels at 2.7 per unit make about 2.96 units, so sprites placed 4 apart don't touch.
  const Ref<Sprite> sprite = MakeSprite({1, 0, 0}, 2.7f);
  auto add = [&](Vector3 position) {
    Ptr<SpriteRenderer> renderer = AddSprite("Box", sprite, position);
    renderer->SetSharedMaterial(material);
    return renderer;
  };
  // Done before material() makes the copies, so they start without the outline and only the fourth
  // box turns it on again. The name matches the shader's OutLine although the case differs.
  material->SetShaderPassEnabled("outline", false);
  add({-6, 2})->material()->SetColor(Color{0.2f, 0.4f, 1});
  add({-2, 2})->material()->EnableKeyword("STRIPES_ON");
  // Stripes darken before the inversion: a white pixel in a stripe becomes 0.3 and then 0.7, while
  // one between the stripes goes from 1 to 0.
  const Ref<Material> inverted = add({2, 2})->material();
  inverted->EnableKeyword("STRIPES_ON");
  inverted->EnableKeyword("INVERTED");
  add({6, 2})->material()->SetShaderPassEnabled("OutLine", true);
  const Ref<Material> added = add({-6, -2})->material();
  // The first pass takes its blend factor for the target from this property, so the enum value
  // travels as a float. With One the box is added to what lies behind it.
  added->SetFloat("_BlendDst", static_cast<float>(BlendMode::One));
  added->SetColor(Color{0.4f, 0, 0});
  // Set on the renderer instead of through material(), so the shared material stays as it is. The
  // factor 0.5 scales all four components of _Color, alpha included.
  add({-2, -2})->Properties().SetFloat(PropertyToID("_Strength"), 0.5f);
  bench.ExpectPicture("materials");
}

// A cube whose sides face outwards.
Ref<Mesh> MakeCube() {
  Ref<Mesh> cube = MakeRef<Mesh>("Cube");
  // The quad is made at z = -1. Four turns about y give the sides around, and the two about x
  // close the top and bottom.
  const Quaternion sides[] = {Quaternion(),
                              Quaternion::Euler({0, 90, 0}),
                              Quaternion::Euler({0, 180, 0}),
                              Quaternion::Euler({0, 270, 0}),
                              Quaternion::Euler({90, 0, 0}),
                              Quaternion::Euler({270, 0, 0})};
  for (const Quaternion& side : sides) {
    // AddQuad appends four vertices, so only those from here on are turned and the finished sides
    // stay put. A half turn about y takes (x, y, -1) to (-x, y, 1).
    const size_t first = cube->Vertices().size();
    cube->AddQuad({-1, -1, 2, 2}, {0, 0, 1, 1}, {255, 255, 255}, -1);
    for (size_t i = first; i < first + 4; ++i) {
      cube->Vertices()[i].position = side * cube->Vertices()[i].position;
      cube->Vertices()[i].normal = side * cube->Vertices()[i].normal;
    }
  }
  // The loop writes straight into Vertices(), so the mesh is told of the change once, after the
  // last write.
  cube->MarkChanged();
  return cube;
}

// Perspective, depth, culling by side; the sprite shows only where the cubes have left a stencil.
TEST_F(Pictures, MeshesInSpace) {
  // Pixels that pass the depth test write 1 to the stencil. Light runs from 0.2 to 1: a top side
  // facing (0, 1, 0) gets 0.6 + 0.4 * 0.743, about 0.9. As _ObjectToWorld has one value per draw,
  // the shader asks not to be merged.
  const Own<Shader> solid =
      Shader::Read("Solid", R"({properties: {_Color: [1, 1, 1, 1]}, merge: false, passes: [{tag: "SRPUnlit",
  state: {Cull: "Back", DepthTest: "Less", DepthWrite: true, Stencil: 1, StencilPass: "Replace"}}]}
---
VARYING float light;
#ifdef VERTEX
void main() {
  gl_Position = ClipPosition(position);
  light = 0.6 + 0.4 * dot(mat3(_ObjectToWorld) * normal, normalize(vec3(-1.0, 2.0, -1.5)));
}
#else
uniform vec4 _Color;
void main() { color0 = vec4(_Color.rgb * light, 1.0); }
#endif
)");
  // Must be drawn after the cubes, since it tests the stencil that they write. DepthTest Always
  // lets it show even where a cube is nearer.
  const Own<Shader> masked = Shader::Read("Masked", R"({queue: 3000, passes: [{tag: "SRPUnlit",
  state: {DepthTest: "Always", Stencil: 1, StencilCompare: "Equal"}}]}
---
#ifdef VERTEX
void main() { gl_Position = ClipPosition(position); }
#else
void main() { color0 = vec4(1.0, 1.0, 0.0, 1.0); }
#endif
)");
  bench.camera->orthographic = false;
  const Ref<Mesh> cube = MakeCube();
  const struct {
    Vector3 position, turn;
    Color color;
  } cubes[] = {{{-1, 0, 0}, {20, 30, 0}, {1, 0.3f, 0.2f}},
               {{0.5f, 0, 0.5f}, {0, 60, 20}, {0.2f, 0.5f, 1}},
               {{5, 2, 12}, {0, 0, 0}, {0.4f, 1, 0.4f}}};
  for (const auto& one : cubes) {
    Ptr<GameObject> object = GameObject::Create("Cube");
    object->transform().SetPosition(one.position);
    object->transform().SetEulerAngles(one.turn);
    object->AddComponent<MeshFilter>()->sharedMesh = cube;
    Ptr<MeshRenderer> renderer = object->AddComponent<MeshRenderer>();
    // A material for each cube, because the colour is set on the shared material and would
    // otherwise change all three.
    renderer->SetSharedMaterial(MakeRef<Material>(Ref<Shader>(solid)));
    renderer->sharedMaterial()->SetColor(one.color);
  }
  // 8 pixels at 0.8 per unit make a square of 10 units. Centred at y = -5.4 it reaches up to -0.4,
  // so it can cover only the lower part of the cubes in the middle.
  AddSprite("Band", MakeSprite({1, 0, 0}, 0.8f), {0, -5.4f})->SetSharedMaterial(MakeRef<Material>(Ref<Shader>(masked)));
  bench.ExpectPicture("meshes");
}

TEST_F(Pictures, GlobalKeywordsAndValuesReachEveryMaterial) {
  const Ref<RenderTexture> target = MakeRef<RenderTexture>(8, 8);
  const PropertyId glow = PropertyToID("_Glow");
  // _Glow isn't among the shader's properties, so there is no default and the value has to come
  // from the globals or the material.
  const Own<Shader> reader = Shader::Read("Glow", R"({keywords: ["BLUE"], passes: [{tag: "A"}]}
---
#ifdef VERTEX
void main() { gl_Position = vec4(position, 1.0); }
#else
uniform float _Glow;
void main() {
  color0 = vec4(_Glow, 0.0, 0.0, 1.0);
#ifdef BLUE
  color0.b = 1.0;
#endif
}
#endif
)");
  const Ref<Material> reading = MakeRef<Material>(Ref<Shader>(reader));
  buffer.SetTarget(target);
  buffer.SetGlobal(glow, 1.0f);
  buffer.SetKeyword("BLUE", true);
  buffer.DrawFullScreen(reading);
  // Commands run in order, so the draw before this still sees BLUE. The keyword is global and
  // would otherwise colour the second draw too.
  buffer.SetKeyword("BLUE", false);
  Run();
  EXPECT_EQ(PixelOf(target, 3, 3), Color32(255, 0, 255));
  // The material's own value counts more.
  reading->SetFloat(glow, 0);
  // No target is set here: the one from the first Run is still current.
  buffer.DrawFullScreen(reading);
  Run();
  EXPECT_EQ(PixelOf(target, 3, 3), Color32(0, 0, 0));
  // The globals outlive the fixture, so the value has to be taken out by hand.
  Shader::Globals().Remove(glow);
}

TEST_F(Pictures, FourTargetsAtOnce) {
  TargetSetup targets;
  std::vector<Ref<RenderTexture>> textures;
  const TextureFormat formats[] = {TextureFormat::RGBA32, TextureFormat::RG11B10Float, TextureFormat::RGB10A2,
                                   TextureFormat::RGBA32};
  for (TextureFormat format : formats) {
    ASSERT_TRUE(bench.Gles().Supports(format));
    textures.push_back(MakeRef<RenderTexture>(32, 16, 0, format));
    targets.colors.push_back({textures.back(), LoadAction::DontCare});
  }
  targets.depth = targets.colors.front();
  material->SetColor(Color{0, 0, 1});
  buffer.SetTargets(targets);
  // testShader places its vertices with ClipPosition, so the matrices are set here and not left to
  // whatever was current.
  buffer.SetViewProjection({}, {});
  buffer.DrawFullScreen(material);
  Run();
  // Each texture holds the output of the same number. The first is _Color * 1 from pass 0; pass 1
  // would have given yellow.
  EXPECT_EQ(PixelOf(textures[0], 5, 5), Color32(0, 0, 255));
  EXPECT_EQ(PixelOf(textures[1], 5, 5), Color32(255, 0, 0));
  EXPECT_EQ(PixelOf(textures[2], 5, 5), Color32(0, 255, 0));
  // The centre of pixel (0, 15) has uv (0.5 / 32, 15.5 / 16), which gives about 4 red and 247
  // green. Counted from the top, green would be about 8.
  EXPECT_LT(PixelOf(textures[3], 0, 15).r, 10);
  EXPECT_GT(PixelOf(textures[3], 0, 15).g, 240);  // the origin lies below
}

TEST_F(Pictures, TemporaryTargetsAreGlobalTexturesAndOutliveTheFrame) {
  const PropertyId id = PropertyToID("_Temporary");
  buffer.GetTemporary(id, 16, 16);
  buffer.SetTarget(id);
  buffer.Clear(false, true, {0, 1, 0});
  Run();
  // A whole frame passes between the buffer that takes the target and the one that releases it.
  bench.Draw();
  const Ref<RenderTexture> copy = MakeRef<RenderTexture>(4, 4);
  const Ref<Material> copying = MakeRef<Material>("Hidden/Moxa/BlitCopy");
  // Looked up before the release, as the id stops being a global texture then.
  copying->SetTexture("_MainTex", Shader::Globals().GetTexture(id));
  buffer.SetTarget(copy);
  buffer.DrawFullScreen(copying);
  buffer.ReleaseTemporary(id);
  // The second release has nothing left to give back and must not throw.
  buffer.ReleaseTemporary(id);
  Run();
  EXPECT_EQ(PixelOf(copy, 1, 1), Color32(0, 255, 0));
  EXPECT_FALSE(Shader::Globals().HasProperty(id));
  // Recording an unknown id is fine; it fails only when the buffer runs.
  buffer.SetTarget(id);
  EXPECT_THROW(Run(), InvalidOperationError);
}

TEST_F(Pictures, CamerasShareTheScreen) {
  bench.camera->rect = {0, 0, 0.5f, 1};
  bench.camera->backgroundColor = {1, 0, 0};
  Ptr<Camera> second = GameObject::Create("Second")->AddComponent<Camera>();
  second->rect = {0.5f, 0, 0.5f, 1};
  second->backgroundColor = {0, 0, 1};
  second->depth = 1;
  Ptr<Camera> third = GameObject::Create("Third")->AddComponent<Camera>();
  // With a texture of its own the third camera leaves the screen alone, so its green covers
  // neither half.
  third->targetTexture = MakeRef<RenderTexture>(10, 10);
  third->backgroundColor = {0, 1, 0};
  bench.Draw();
  EXPECT_EQ(bench.PixelAt(10, 10), Color32(255, 0, 0));
  // The screen is 480 wide, so the halves meet between 239 and 240.
  EXPECT_EQ(bench.PixelAt(239, 10), Color32(255, 0, 0));
  EXPECT_EQ(bench.PixelAt(240, 10), Color32(0, 0, 255));
  EXPECT_EQ(PixelOf(third->targetTexture, 5, 5), Color32(0, 255, 0));
}

TEST_F(Pictures, PoisonShowsWhoReliesOnOldContent) {
  const Ref<RenderTexture> target = MakeRef<RenderTexture>(4, 4);
  buffer.SetTarget(target);
  buffer.Clear(false, true, {0, 1, 0});
  buffer.SetTarget(target, LoadAction::DontCare);
  Run();
  // DontCare allows the old content to be lost but doesn't clear it, so green is still there
  // without the poison.
  EXPECT_EQ(PixelOf(target, 1, 1), Color32(0, 255, 0));
  // Counts when the buffer runs, not when it is recorded. A target set with DontCare is then
  // filled with magenta.
  bench.Gles().poisonsTargets = true;
  buffer.SetTarget(target, LoadAction::DontCare);
  Run();
  bench.Gles().poisonsTargets = false;
  EXPECT_EQ(PixelOf(target, 1, 1), Color32(255, 0, 255));
}

TEST_F(Pictures, ChangedPixelsReachTheCard) {
  Ref<Texture2D> texture = MakeRef<Texture2D>(4, 4);
  texture->filterMode = FilterMode::Point;
  const Ref<RenderTexture> target = MakeRef<RenderTexture>(4, 4);
  const Ref<Material> copying = MakeRef<Material>("Hidden/Moxa/BlitCopy");
  copying->SetTexture("_MainTex", texture);
  auto draw = [&] {
    buffer.SetTarget(target);
    buffer.DrawFullScreen(copying);
    Run();
  };
  // Gives the texture its copy on the device first, so the draw after SetPixel has to renew one
  // that already exists.
  draw();
  texture->SetPixel(1, 2, Color::White());
  texture->SetPixel(3, 3, {1, 0, 0});
  draw();
  EXPECT_EQ(PixelOf(target, 1, 2), Color32(255, 255, 255));
  EXPECT_EQ(PixelOf(target, 3, 3), Color32(255, 0, 0));
  EXPECT_EQ(PixelOf(target, 2, 2), Color32(0, 0, 0, 0));
}

TEST_F(Pictures, DrawnFilesGiveTheirPixelsAgain) {
  const std::vector<Color32> pixels = {{255, 0, 0}, {0, 255, 0}, {0, 0, 255}, {255, 255, 0}};
  const Own<Texture2D> texture = Texture2D::DecodeToDraw(EncodePng(pixels, 2));
  texture->filterMode = FilterMode::Point;
  const Ref<RenderTexture> target = MakeRef<RenderTexture>(2, 2);
  const Ref<Material> copying = MakeRef<Material>("Hidden/Moxa/BlitCopy");
  copying->SetTexture("_MainTex", Ref<Texture>(texture));
  auto draw = [&] {
    buffer.SetTarget(target);
    buffer.DrawFullScreen(copying);
    Run();
    return bench.Gles().ReadPixels(target);
  };
  EXPECT_EQ(draw(), pixels);
  EXPECT_EQ(Color32(texture->GetPixel(1, 0)), pixels[1]);
  draw();
  // The next draw must bring the pixels back from what the texture itself keeps.
  texture->deviceCopy.reset();  // as when the system takes the device away
  EXPECT_EQ(draw(), pixels);
  texture->SetPixel(1, 1, Color::White());
  const std::vector<Color32> changed = {pixels[0], pixels[1], pixels[2], {255, 255, 255}};
  EXPECT_EQ(draw(), changed);
  // After SetPixel the file alone no longer has the right pixels: rebuilding from it would turn
  // (1, 1) yellow again.
  texture->deviceCopy.reset();
  EXPECT_EQ(draw(), changed);
}

TEST_F(Pictures, ShadersThatDontCompileAreReportedOnceAndDrawNothing) {
  // The mistake is on the third line of the whole text but the first after the dashes, so the :3
  // below shows that lines are counted from the top of the file.
  const Own<Shader> broken = Shader::Read("Broken", "{passes: [{tag: \"SRPUnlit\"}]}\n---\nvoid main() { nonsense }\n");
  AddSprite("Broken", MakeSprite({1, 0, 0}))->SetSharedMaterial(MakeRef<Material>(Ref<Shader>(broken)));
  bench.Draw();
  bench.Draw();
  // The sprite would cover the middle of the screen; the background colour there means nothing was
  // drawn.
  EXPECT_EQ(bench.PixelAt(240, 135), Color32(Color{0.1f, 0.15f, 0.2f}));
  const std::string errors = bench.TakeErrors();
  EXPECT_EQ(errors.find("Broken: "), 0u) << errors;
  EXPECT_NE(errors.find(":3"), std::string::npos) << "the line within the file; " << errors;
  // The message starts with the name at 0, so a search from 1 finds only a second report.
  EXPECT_EQ(errors.find("Broken", 1), std::string::npos) << errors;
}

}  // namespace
}  // namespace zarn
