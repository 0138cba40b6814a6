/*
 * Draws skeletons, particles and trails, in the world and on a canvas, and hands each scene to
 * ExpectPicture under a name. The fixture makes its own texture and skeleton in code, so the tests
 * share one figure with known colors. Each scene is first brought to a set moment, by Advance,
 * Emit or a fixed number of steps, and random systems have a fixed seed. Without that the pictures
 * would differ from run to run.
 */
#include "engine/picture.h"
#include "engine/anim/animation_frame.h"
#include "engine/anim/particles/particle_system.h"
#include "engine/anim/particles/particle_system_renderer.h"
#include "engine/anim/particles/trail_renderer.h"
#include "engine/anim/particles/ui_particle.h"
#include "engine/anim/skeleton/skeleton_animation.h"
#include "engine/anim/skeleton/skeleton_graphic.h"
#include "engine/gfx/sprites.h"
#include "engine/ui/ui_frame.h"

namespace zarn {
namespace {

class AnimatedPicture : public testing::Test {
 protected:
  PictureBench bench;
  // Members are built in this order and destroyed in reverse, so the bench is there before the
  // animation frame and outlasts it.
  AnimationFrame animation;

  // Four squares of 8 pixels: red, green, blue and white.
  static Ref<Texture2D> Squares() {
    Ref<Texture2D> texture = MakeRef<Texture2D>(32, 8);
    texture->filterMode = FilterMode::Point;
    const Color colors[] = {{1, 0.2f, 0.2f}, {0.2f, 0.8f, 0.3f}, {0.3f, 0.4f, 1}, {1, 1, 1}};
    for (int x = 0; x < 32; ++x) {
      // Rows 4 to 7 are darker, so a picture that is turned or flipped can be told from an upright
      // one. The added alpha of 1 keeps them opaque.
      for (int y = 0; y < 8; ++y) texture->SetPixel(x, y, colors[x / 8] * (y < 4 ? 1 : 0.7f) + Color(0, 0, 0, 1));
    }
    return texture;
  }

  // Bones are numbered in their order, so the 3 in the arm's last weight is the hand. That vertex
  // lies 0.8 along the hand and follows it, while the four with empty weights belong to the slot's
  // own bone. The regions take the red, green and blue squares for body, head and arm. In "wave"
  // both tangents are 60, so the arm turns evenly and stands at 30 degrees after half a second.
  static Ref<SkeletonData> Figure() {
    DataReader reader("test");
    Ref<SkeletonData> data = reader.Create<SkeletonData>(Json::Parse(R"({$type: 'SkeletonData',
      bones: [{name: 'body'}, {name: 'head', parent: 'body', y: 1.4}, {name: 'arm', parent: 'body', x: 0.4, y: 0.8},
              {name: 'hand', parent: 'arm', x: 1.2}],
      slots: [{name: 'arm', bone: 'arm', attachment: 'arm'}, {name: 'body', bone: 'body', attachment: 'body'},
              {name: 'head', bone: 'head', attachment: 'head'}],
      skins: [{name: 'default', attachments: {
        body: {body: {width: 1, height: 2}}, head: {head: {y: 0.2, width: 0.9, height: 0.9, rotation: 10}},
        arm: {arm: {vertices: [[0, -0.2, 0, 0], [0, 0.2, 0, 1], [1, 0.2, 0.6, 1], [1, -0.2, 0.6, 0], [0, 0, 1, 0.5]],
                    weights: [[], [], [], [], [[3, 0.8, 0, 1]]],
                    triangles: [0, 1, 2, 2, 3, 0, 2, 4, 3]}}}}],
      atlases: [{regions: {body: {rect: [0, 0, 8, 8]}, head: {rect: [8, 0, 8, 8]}, arm: {rect: [16, 0, 8, 8]}}}],
      animations: [{name: 'wave', duration: 1, bones: [
        {bone: 'arm', rotation: {keys: [[0, 0, 60], [1, 60, 60]]}}, {bone: 'hand', rotation: {keys: [[0, 45]]}},
        {bone: 'head', scaleX: {keys: [[0, 1.3]]}}]}]})",
                                                                     Json::Mode::Lenient));
    reader.ThrowProblems();
    const Ref<Material> material = MakeRef<Material>("Sprite");
    material->SetMainTexture(Squares());
    // The atlas in the text names only regions, so its material has to be put in before the data
    // is drawn.
    data->atlases[0]->materials = {material};
    return data;
  }
};

// One as it stands, one in the middle of its animation, and one mirrored between its own parts.
TEST_F(AnimatedPicture, Skeletons) {
  const Ref<SkeletonData> data = Figure();
  List<Ptr<SkeletonAnimation>> figures;
  for (float x : {-5.0f, 0.0f, 5.0f}) {
    const Ptr<GameObject> object = GameObject::Create("Figure");
    object->transform().SetPosition({x, 0, 0});
    figures.push_back(object->AddComponent<SkeletonAnimation>());
    figures.back()->skeletonData = data;
    // The sign of x picks the variant: the left figure has no animation, the other two wave, and
    // the right one is mirrored as well.
    figures.back()->startingAnimation = x < 0 ? "" : "wave";
    figures.back()->initialFlipX = x > 0;
    // The data, animation and flip are set before this call, and Advance then moves the fresh
    // state to 0.5.
    figures.back()->Initialize(true);
    figures.back()->Advance(0.5f);
  }
  const Ptr<SkeletonRenderSeparator> separator = figures[2]->gameObject().AddComponent<SkeletonRenderSeparator>();
  figures[2]->separatorSlotNames = {"body"};
  // One separator slot cuts the figure into two parts, and each needs a renderer of its own.
  separator->AddPartsRenderer();
  separator->AddPartsRenderer();
  const Ptr<SpriteRenderer> between = AddSprite("Between", MakeSprite({1, 0.9f, 0.4f}, 6), {4.2f, 0.9f});
  between->sortingOrder = 3;
  // With time held, frames that pass while the picture is taken leave the poses where Advance put
  // them.
  FrameTime::timeScale = 0;
  bench.ExpectPicture("skeletons");
}

TEST_F(AnimatedPicture, ParticlesAndTrails) {
  // At 60 a second with a life of 1.2 seconds, about 72 of these live at once when the system has
  // run that long.
  bench.Make(R"({transform: {localPosition: [-4, -3, 0]}, components: [{$type: 'ParticleSystem', randomSeed: 1,
    startLifetime: 1.2, startSpeed: [3, 4], startSize: [0.2, 0.5], emission: {rateOverTime: 60}, shape: {radius: 0.5},
    startColor: {colorMin: [1, 0.5, 0.1, 1], colorMax: [1, 0.9, 0.3, 1]},
    colorOverLifetime: {enabled: true, color: {alphaKeys: [{alpha: 1, time: 0.5}, {alpha: 0, time: 1}]}},
    sizeOverLifetime: {enabled: true, size: {curve: {keys: [[0, 1, -0.8], [1, 0.2, -0.8]]}}}}]})");
  const Ptr<ParticleSystem> sparks = bench
                                         .Make(R"({transform: {localPosition: [3, 1, 0]}, components: [
    {$type: 'ParticleSystem', randomSeed: 2, startLifetime: 2, startSpeed: 4, startSize: 0.3, gravityModifier: 0.5,
     emission: {rateOverTime: 0, bursts: [{count: 12}]}, shape: {shapeType: 'Circle', radius: 0.2},
     trails: {enabled: true, lifetime: 0.5, width: 0.7}}]})")
                                         ->GetComponent<ParticleSystem>();
  const Ref<Material> trail = MakeRef<Material>("Sprite");
  trail->SetColor({0.4f, 0.7f, 1, 0.8f});
  // The trail material is appended, so the materials already in the list keep their places.
  sparks->GetComponent<ParticleSystemRenderer>()->sharedMaterials.push_back(trail);
  const Ptr<GameObject> comet = bench.Make(R"({components: [{$type: 'TrailRenderer', time: 0.6,
    startWidth: 0.5, endWidth: 0, startColor: [0.5, 1, 0.6, 1], endColor: [0.5, 1, 0.6, 0]}]})");
  // The comet goes 0.1 radians a step on a circle of radius 3, about 0.3 units, and ends at 3.9
  // radians. It must move before each step, so that the trail gets a new place every time.
  for (int i = 0; i < 40; ++i) {
    const float turn = static_cast<float>(i) * 0.1f;
    comet->transform().SetPosition({std::cos(turn) * 3, std::sin(turn) * 3, 0});
    bench.Step();
  }
  bench.ExpectPicture("particles");
}

TEST_F(AnimatedPicture, SkeletonsAndParticlesOnACanvas) {
  // This lives to the end of the test, so it is still there when the picture is taken.
  UIFrame interface;
  const Ptr<GameObject> canvas = bench.Make(R"({transform: {$type: 'RectTransform'}, components: [{$type: 'Canvas'}],
    children: [{name: 'Hero', transform: {$type: 'RectTransform', localPosition: [-100, -60, 0]}, components: [
      {$type: 'SkeletonGraphic', unitsPerUnit: 60, color: [1, 1, 1, 0.8]}]},
    {name: 'Bubbles', transform: {$type: 'RectTransform', localPosition: [120, 0, 0]}, components: [
      {$type: 'ParticleSystem', randomSeed: 3, emission: {rateOverTime: 0}, startSize: [10, 30],
       startColor: {colorMin: [0.3, 0.6, 1, 1], colorMax: [1, 1, 1, 1]}, shape: {shapeType: 'Circle', radius: 80}},
      {$type: 'ParticleSystemRenderer'}, {$type: 'UIParticle'}]}]})");
  // The rate is 0, so these 20 bubbles are all there are.
  canvas->GetComponentInChildren<ParticleSystem>()->Emit(20);
  const Ptr<SkeletonGraphic> hero = canvas->GetComponentInChildren<SkeletonGraphic>();
  // The JSON gives this component no skeleton, so it is initialized by hand once the data and the
  // animation are set. At 60 units per unit the body of 1 by 2 covers 60 by 120 on the canvas.
  hero->skeletonData = Figure();
  hero->startingAnimation = "wave";
  hero->Initialize(true);
  hero->Advance(1);
  FrameTime::timeScale = 0;
  bench.ExpectPicture("canvas");
}

}  // namespace
}  // namespace zarn
