/*
 * Checks what is drawn, in which order and in how many calls, by comparing the lines of text that
 * the trace bench records. Most tests add sprites at the same place, then let Objects cull, sort
 * and draw them with chosen settings. Others draw whole frames or run command buffers. The sorting
 * layers are shared by the whole program, so the fixture defines them for each test and resets
 * them afterwards.
 */
#include "engine/gfx/sorting_layer.h"
#include "engine/gfx/sprites.h"
#include "engine/picture.h"

namespace zarn {
namespace {

// The numbers are ids and don't sort: the place in this list does. Far has the lowest id but comes
// after Default, and layers 1-2 in a filter means Far and Mid.
const std::vector<SortingLayer> layers{{"Default", 0}, {"Far", -7}, {"Mid", 300}, {"Near", 5}};

// What is drawn by one call has a + between its names.
class Traces : public testing::Test {
 protected:
  Traces() { SortingLayer::Define(layers); }
  ~Traces() override { SortingLayer::Define({{"Default", 0}}); }

  // All use the fixture's one sprite, so they can share a call until a test makes them differ.
  Ptr<SpriteRenderer> Add(const std::string& name, std::string_view layer = "Default", int order = 0, float z = 0) {
    Ptr<SpriteRenderer> renderer = AddSprite(name, sprite, {0, 0, z});
    renderer->SetSortingLayerName(layer);
    renderer->sortingOrder = order;
    return renderer;
  }

  std::string Objects(const DrawSettings& settings, const FilterSettings& filter = {}) {
    RenderContext& context = bench.graphics.Context();
    const CullResults seen = context.Cull(*context.GetCullParameters(bench.camera));
    // Culling has written a line by now; it is thrown away so that only the draw is returned.
    bench.trace->TakeLines();
    context.Draw(seen, settings, filter);
    return bench.trace->TakeLines();
  }

  DrawSettings Sorted(uint32_t flags) { return {.tags = {"SRPUnlit"}, .sortFlags = flags, .camera = bench.camera}; }

  TraceBench bench;
  const Ref<Sprite> sprite = MakeSprite({1, 0, 0});
};

TEST_F(Traces, AFrameOfTheSceneOfPictures) {
  MakeSpriteScene();
  // Eight objects are added and seven seen, as Outside is culled. Plain, Flipped and Tinted share
  // a texture and a call, while Turned uses the green one.
  EXPECT_EQ(bench.Draw(),
            "cull Camera: 7\n"
            "target Screen\n"
            "viewport 0,0 480x270\n"
            "clear color depth\n"
            "draw [OutLine,SRPUnlit]: Line Plain+Flipped+Tinted Turned Below Above\n"
            "cull overlay: 0\n"
            "submit\n");
}

TEST_F(Traces, SortKeysInTheirOrder) {
  Add("A", "Near", 0, 1);
  Add("B", "Far", 2, 1);
  // material() gives C a copy of its own, which keeps it out of the others' calls in every case
  // below. Queue 2000 also puts it first when queues count.
  Add("C", "Far", 1, 1)->material()->SetRenderQueue(2000);
  Add("D", "Far", 1, 3)->rendererPriority = 1;
  Add("E", "Far", 1, 5);
  Add("F", "Default", 9, 8);
  // With SortTransparent the layer and order come first, then the queue, then the distance.
  // Default puts F in front; within Far, order 1 holds C, E and D, where C leads by its queue and
  // E at z 5 is farther than D at 3; B follows with order 2, and Near puts A last.
  struct {
    uint32_t flags;
    std::string_view order;
  } const cases[] = {
      {0, "A+B C D+E+F"},
      {SortByLayer, "F C D+E+B+A"},
      {SortByQueue, "C A+B+D+E+F"},
      {SortByQueue | SortBackToFront, "C F+E+D+A+B"},
      {SortFrontToBack, "A+B C D+E+F"},  // the distances are 11 to 18
      {SortByPriority, "A+B C E+F+D"},
      {SortTransparent, "F C E+D+B+A"},
  };
  for (const auto& [flags, order] : cases) {
    EXPECT_EQ(Objects(Sorted(flags)), Format("draw [SRPUnlit]: {0}\n", order)) << flags;
  }
}

TEST_F(Traces, CamerasSayWhatDistanceIs) {
  Add("Ahead", "Default", 0, 2);
  Add("Aside", "Default", 0, 1)->transform().SetPosition({8, 0, 1});
  bench.camera->opaqueSortMode = OpaqueSortMode::NoDistanceSort;
  // The camera stands at z = -10. Along its view Ahead is 12 away and Aside 11, but in a straight
  // line Aside is √(64 + 121), about 13.6. So only Perspective puts Aside first from back to
  // front. Front to back follows the opaque mode, which ignores distance here and leaves the order
  // of creation.
  const struct {
    TransparencySortMode mode;
    uint32_t flags;
    std::string_view order;
  } cases[] = {
      {TransparencySortMode::Orthographic, SortBackToFront, "Ahead+Aside"},
      {TransparencySortMode::Default, SortBackToFront, "Ahead+Aside"},
      {TransparencySortMode::Perspective, SortBackToFront, "Aside+Ahead"},
      {TransparencySortMode::Default, SortFrontToBack, "Ahead+Aside"},
  };
  for (const auto& [mode, flags, order] : cases) {
    bench.camera->transparencySortMode = mode;
    EXPECT_EQ(Objects(Sorted(flags)), Format("draw [SRPUnlit]: {0}\n", order)) << flags;
  }
  bench.camera->opaqueSortMode = OpaqueSortMode::Default;
  // With distances back in use, 11 comes before 12.
  EXPECT_EQ(Objects(Sorted(SortFrontToBack)), "draw [SRPUnlit]: Aside+Ahead\n");
}

TEST_F(Traces, FiltersIncludeTheirEnds) {
  Add("Default");
  Add("Far", "Far")->gameObject().layer = 3;
  Add("Mid", "Mid")->renderingLayerMask = 6;
  Add("Near", "Near")->material()->SetRenderQueue(2500);
  // Near sits exactly on queue 2500, so it passes a maximum of 2500 and fails a minimum of 2501.
  // The masks are bits: 8 is object layer 3, and 2 is one of the two bits in Mid's 6.
  const struct {
    FilterSettings filter;
    std::string_view line;
  } cases[] = {
      {{.queueMax = 2500}, "q0-2500 [SRPUnlit]: Near"},
      {{.queueMin = 2501}, "q2501-5000 [SRPUnlit]: Default+Far+Mid"},
      {{.objectLayers = 8}, "[SRPUnlit]: Far"},
      {{.rendererMask = 2}, "[SRPUnlit]: Mid"},
      {{.layerMin = 1, .layerMax = 2}, "layers 1-2 [SRPUnlit]: Far+Mid"},
      {{.layerMin = 0, .layerMax = 0}, "layers 0-0 [SRPUnlit]: Default"},
  };
  for (const auto& [filter, line] : cases) {
    EXPECT_EQ(Objects(Sorted(SortTransparent), filter), Format("draw {0}\n", line));
  }
}

TEST_F(Traces, PassesFollowTheOrderOfTheTags) {
  const Own<Shader> shader = Shader::Read("Two", R"({passes: [{tag: "SRPUnlit"}, {tag: "Outline"}, {tag: "LightMap"}]}
---
)");
  Ptr<SpriteRenderer> two = Add("Two");
  // A renderer with two materials draws both, one after the other.
  two->sharedMaterials = {MakeRef<Material>(Ref<Shader>(shader)), SpriteRenderer::DefaultMaterial()};
  DrawSettings settings = Sorted(SortByLayer);
  settings.tags = {"OutLine", "SRPUnlit"};
  // The tags decide the order, not the shader: the outline is its second pass, marked #1, yet
  // comes first. The two plain names are the unlit passes of the two materials.
  EXPECT_EQ(Objects(settings), "draw [OutLine,SRPUnlit]: Two#1 Two Two\n");
  settings.tags = {"LightMap"};
  EXPECT_EQ(Objects(settings), "draw [LightMap]: Two#2\n");
  // Turns the pass off in the first material. The second has no such pass, so the line stays but
  // names nothing.
  two->sharedMaterial()->SetShaderPassEnabled("lightmap", false);
  EXPECT_EQ(Objects(settings), "draw [LightMap]:\n");
}

TEST_F(Traces, CanvasesStayTogetherAndKeepTheirOrder) {
  const Ref<Sprite> other = MakeSprite({0, 1, 0});
  // Added out of order: the group sorts first, then the order within it. A2 has another texture
  // and splits the calls, while A3 merges with B1 across the border of the groups.
  const struct {
    const char* name;
    int group, order;
    const Ref<Sprite>& sprite;
  } parts[] = {{"B3", 2, 3, sprite}, {"A1", 1, 1, sprite}, {"B1", 2, 1, sprite}, {"A2", 1, 2, other}, {"A3", 1, 3, sprite}};
  for (const auto& part : parts) {
    Ptr<SpriteRenderer> renderer = Add(part.name);
    renderer->SetSprite(part.sprite);
    renderer->sortingGroup = part.group;
    renderer->hierarchyOrder = part.order;
  }
  EXPECT_EQ(Objects(Sorted(SortTransparent)), "draw [SRPUnlit]: A1 A2 A3+B1+B3\n");
}

// Only neighbours that the shader can't tell apart are merged.
TEST_F(Traces, MergesWhatDiffersOnlyInPlace) {
  Add("A");
  Add("B")->color = {1, 0, 0};
  Add("C")->SetSprite(MakeSprite({0, 1, 0}));
  // D and E carry equal values of their own, so they still merge with each other.
  Add("D")->Properties().SetFloat(PropertyToID("_Own"), 1);
  Add("E")->Properties().SetFloat(PropertyToID("_Own"), 1);
  // The call alone is enough: it gives F its own copy of the material, which can't merge even with
  // equal values.
  Add("F")->material();
  EXPECT_EQ(Objects(Sorted(0)), "draw [SRPUnlit]: A+B C D+E F\n");
}

class Watcher : public Component {
 public:
  void OnWillRender() override {
    Bench::Note("will");
    // Needs a renderer on the same object. The camera's watcher has none, so disables stays false
    // there.
    if (disables) GetComponent<Renderer>()->renderingLayerMask = 0;
  }
  void OnBecameVisible() override { Bench::Note("visible"); }
  void OnBecameInvisible() override { Bench::Note("invisible"); }
  void OnCameraRendered() override { Bench::Note("rendered"); }
  bool disables = false;
};

TEST_F(Traces, CallbacksAndVisibility) {
  Ptr<SpriteRenderer> sprite = Add("Sprite");
  Ptr<Watcher> watcher = sprite->gameObject().AddComponent<Watcher>();
  bench.camera->gameObject().AddComponent<Watcher>();
  bench.Draw();
  EXPECT_EQ(bench.TakeNotes(), "visible will rendered");
  EXPECT_TRUE(sprite->isVisible());
  // What the callback changes counts for this very frame.
  watcher->disables = true;
  EXPECT_NE(bench.Draw().find("[OutLine,SRPUnlit]:\n"), std::string::npos);
  sprite->transform().SetPosition({100, 0});
  // Drops the notes of the draw before, so the check below sees one frame only.
  bench.TakeNotes();
  bench.Draw();
  // Invisibility is told after the camera has rendered, while becoming visible came before
  // OnWillRender.
  EXPECT_EQ(bench.TakeNotes(), "rendered invisible");
  EXPECT_FALSE(sprite->isVisible());
  sprite->transform().SetPosition({});
  // The mask 2 is the bit of layer 1, where the sprite's object was never put.
  bench.camera->cullingMask = 2;
  bench.Draw();
  EXPECT_FALSE(sprite->isVisible());
}

class Ender : public Component {
 public:
  void OnWillRender() override { NamedObject::DestroyImmediate(Ptr<GameObject>(&*victim)); }
  Ptr<GameObject> victim;
};

TEST_F(Traces, RenderersMayDieWhileTheFrameIsPrepared) {
  Ptr<SpriteRenderer> first = Add("First");
  Ptr<SpriteRenderer> second = Add("Second");
  // First's callback destroys Second's object while the frame is being prepared, so the draw must
  // pass over a renderer that has gone.
  first->gameObject().AddComponent<Ender>()->victim = &second->gameObject();
  EXPECT_NE(bench.Draw().find("[OutLine,SRPUnlit]: First\n"), std::string::npos);
}

TEST_F(Traces, CommandsInTheirOrder) {
  const PropertyId map = PropertyToID("_LightMap"), strength = PropertyToID("_TraceStrength");
  CommandBuffer buffer("Lights");
  buffer.BeginSample("Lights");
  buffer.GetTemporary(map, 240, 135, 24, FilterMode::Bilinear, TextureFormat::RG11B10Float);
  // DontCare shows as (new) in the trace. The depth comes from the camera's target, so the two
  // parts have different owners.
  buffer.SetTarget({map, LoadAction::DontCare}, {RenderTarget::Camera()});
  buffer.Clear(false, true, Color::Black());
  buffer.SetGlobal(strength, 0.5f);
  buffer.SetKeyword("TRACE_ON", true);
  buffer.DrawFullScreen(MakeRef<Material>("Hidden/Moxa/BlitCopy"));
  buffer.DrawRenderer(Add("Hero"), SpriteRenderer::DefaultMaterial());
  buffer.EndSample("Lights");
  buffer.Copy(map, RenderTarget::Camera());
  // Turning the keyword off and releasing the target lets the second run start from the same state
  // and write the same lines.
  buffer.SetKeyword("TRACE_ON", false);
  buffer.ReleaseTemporary(map);
  bench.trace->TakeLines();
  for (int i = 0; i < 2; ++i) {  // a buffer can run again
    bench.graphics.Context().Execute(buffer);
    EXPECT_EQ(bench.trace->TakeLines(),
              "Lights:\n"
              "  take _LightMap 240x135 RG11B10Float depth\n"
              "  target _LightMap (new) depth Screen\n"
              "  clear color\n"
              "  _TraceStrength = 0.5\n"
              "  keyword TRACE_ON on\n"
              "  draw FullScreen with Hidden/Moxa/BlitCopy\n"
              "  draw Hero with Sprite\n"
              "copy _LightMap to Screen\n"
              "keyword TRACE_ON off\n"
              "release _LightMap\n");
  }
  // The buffer leaves this global set, so it is removed here.
  Shader::Globals().Remove(strength);
}

// 2,000 sprites of four textures, a sorting layer for each.
TEST_F(Traces, TargetsComeAgainHoweverManyCamerasThereAre) {
  RenderContext& context = bench.graphics.Context();
  const PropertyId map = PropertyToID("_Map");
  CommandBuffer take, release;
  take.GetTemporary(map, 64, 32);
  release.ReleaseTemporary(map);
  context.Execute(take);
  const Ref<Texture> first = Shader::Globals().GetTexture(map);
  context.Execute(release);
  // Nine submits in one frame, as with nine cameras. The released target must still be kept for
  // reuse after them and the end of the frame.
  for (int camera = 0; camera < 9; ++camera) context.Submit();
  context.EndFrame();
  context.Execute(take);
  EXPECT_EQ(Shader::Globals().GetTexture(map).Get(), first.Get());
  context.Execute(release);
}

TEST_F(Traces, ManySpritesTakeFewCalls) {
  const Ref<Sprite> sprites[] = {MakeSprite({1, 0, 0}), MakeSprite({0, 1, 0}), MakeSprite({0, 0, 1}), MakeSprite({1, 1, 0})};
  uint32_t random = 1;
  for (int i = 0; i < 2000; ++i) {
    // Unsigned arithmetic wraps, and the fixed start makes every run the same. The top two bits
    // give 0 to 3: the first value, 1015568748, is below 2^30 and gives 0.
    random = random * 1664525 + 1013904223;
    const size_t kind = random >> 30;
    // The same number picks the texture and the layer, so sorting by layer brings equal textures
    // together and four calls are enough. Choosing them apart would mix the textures within a
    // layer. The x from -8 to 7 stays in view.
    AddSprite("Sprite", sprites[kind], {static_cast<float>(i % 16 - 8), 0})->SetSortingLayerName(layers[kind].name);
  }
  bench.trace->drawCalls = 0;
  bench.Draw();
  EXPECT_EQ(bench.trace->drawCalls, 4);
}

}  // namespace
}  // namespace zarn
