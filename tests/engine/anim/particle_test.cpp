/*
 * Tests particle systems and trails by stepping a bench and looking at counts, places, sizes,
 * colors and notes. Make builds an object named Fire from a piece of JSON settings, and Counts
 * steps the whole bench while it watches one system. Tests that need a single particle turn the
 * emission rate off and call Emit, so that the first entry of Living is the one they mean.
 */
#include "animated.h"
#include "animation_bench.h"
#include "engine/anim/particles/particle_system.h"
#include "engine/anim/particles/particle_system_renderer.h"
#include "engine/anim/particles/trail_renderer.h"
#include "engine/core/data_writer.h"
#include "engine/physics2d/collider2d.h"

namespace zarn {
namespace {

class ParticleTest : public testing::Test {
 protected:
  AnimationBench bench;

  // The settings are pasted into the component's braces as they are. They may therefore close it
  // and open another component, whose last brace is then added here, as the collider test does
  // with its Lamp.
  Ptr<ParticleSystem> Make(std::string_view settings, std::string_view transform = "{}") {
    const std::string text = std::string("{name: 'Fire', transform: ") + std::string(transform) +
                             ", components: [{$type: 'ParticleSystem', " + std::string(settings) + "}]}";
    return bench.Make(text)->GetComponent<ParticleSystem>();
  }
  // How many there are after each frame. They are a little longer than a tenth, so that nothing hangs on the last
  // digit.
  std::vector<int> Counts(const Ptr<ParticleSystem>& system, int frames) {
    // This stays set after the call, so later steps in the same test have this length too.
    FrameTime::fixedDeltaTime = 0.1001f;
    std::vector<int> counts;
    for (int i = 0; i < frames; ++i) {
      bench.Step();
      counts.push_back(system->particleCount());
    }
    return counts;
  }
};
using Ints = std::vector<int>;

TEST_F(ParticleTest, EmitsByRateAndBursts) {
  struct Case {
    const char* settings;
    Ints counts;
  };
  // A rate of 5 gives 0.5005 a frame, so every second frame completes a particle. With a delay of
  // 0.2 at double speed the first frame of 0.2002 is used up by waiting, and each later one emits
  // 4. A cycleCount of 0 repeats without end: bursts at 0, 0.06, 0.12 and 0.18 give 2 and 4, until
  // the duration of 0.2 ends them.
  for (const auto& [settings, counts] : std::initializer_list<Case>{
           {"emission: {rateOverTime: 20}", {2, 4, 6, 8}},
           {"emission: {rateOverTime: 5}", {0, 1, 1, 2}},
           {"emission: {rateOverTime: 100}, maxParticles: 12", {10, 12, 12, 12}},
           {"emission: {rateOverTime: 20}, startLifetime: 0.15", {2, 4, 4, 4}},
           {"emission: {rateOverTime: 20}, startDelay: 0.2, simulationSpeed: 2", {0, 4, 8, 12}},
           {"emission: {rateOverTime: 0, bursts: [{count: 3}, {time: 0.15, count: 2}]}", {3, 5, 5, 5}},
           {"emission: {rateOverTime: 0, bursts: [{count: 2, cycleCount: 2, repeatInterval: 0.15}]}", {2, 4, 4, 4}},
           {"emission: {rateOverTime: 0, bursts: [{count: 1, cycleCount: 0, repeatInterval: 0.06}]}, "
            "duration: 0.2, loop: false",
            {2, 4, 4, 4}},
           {"emission: {rateOverTime: 0, bursts: [{count: 1}]}, duration: 0.2", {1, 2, 2, 3}},
           {"emission: {enabled: false}", {0, 0, 0, 0}},
       }) {
    const Ptr<ParticleSystem> system = Make(settings);
    EXPECT_EQ(Counts(system, 4), counts) << settings;
  }
}

TEST_F(ParticleTest, MayGoOnWhileTheGameIsHeld) {
  const Ptr<ParticleSystem> held = Make("emission: {rateOverTime: 20}");
  const Ptr<ParticleSystem> system = Make("emission: {rateOverTime: 20}, useUnscaledTime: true");
  FrameTime::timeScale = 0;
  // Counts steps both systems, so the held one has been through the same three frames when it is
  // checked.
  EXPECT_EQ(Counts(system, 3), (Ints{2, 4, 6}));
  EXPECT_EQ(held->particleCount(), 0);
  FrameTime::timeScale = 1;
}

TEST_F(ParticleTest, PlaysPausesAndStopsWithItsChildren) {
  // A lifetime of 0.25 outlasts two more frames but not a third, so after a stop the three
  // particles go one by one: 2, 1, 0.
  const Ptr<ParticleSystem> system = Make("playOnAwake: false, emission: {rateOverTime: 10}, startLifetime: 0.25");
  const Ptr<ParticleSystem> child = Make("playOnAwake: false, emission: {rateOverTime: 10}, startLifetime: 0.25");
  child->transform().SetParent(&system->transform());
  EXPECT_EQ(Counts(child, 1), Ints{0});
  system->Play();
  EXPECT_EQ(Counts(child, 3), (Ints{1, 2, 3}));
  system->Pause();
  // Paused particles neither age nor gain company, so the count stands at 3.
  EXPECT_EQ(Counts(child, 2), (Ints{3, 3}));
  system->Play();
  system->Stop();  // those that live go on
  // A system counts as playing while particles live, even though it emits no more.
  EXPECT_TRUE(system->isPlaying());
  EXPECT_FALSE(system->isEmitting());
  EXPECT_EQ(Counts(child, 3), (Ints{2, 1, 0}));
  EXPECT_TRUE(child->isStopped());
  EXPECT_FALSE(system->IsAlive());
  system->Play();
  bench.Step(2);
  // The false leaves the children out: the child keeps the two particles of the last two steps
  // while its parent is emptied.
  system->Stop(false, ParticleStop::StopEmittingAndClear);
  EXPECT_EQ(system->particleCount(), 0);
  EXPECT_EQ(child->particleCount(), 2);
}

TEST_F(ParticleTest, MovesThroughItsSpace) {
  const char* upwards = "emission: {rateOverTime: 0}, shape: {enabled: false}, startSpeed: 2, simulationSpace: '";
  // Emits one particle, steps once and only then moves the object, so the result tells whether the
  // particle stayed behind or came along. SpaceToWorld brings both kinds of space to world places
  // that can be compared.
  const auto placeAfterMove = [&](std::string_view space, std::string_view more = "") {
    const Ptr<ParticleSystem> system =
        Make(upwards + std::string(space) + "'" + std::string(more), "{localPosition: [1, 0, 0], localScale: [2, 2, 2]}");
    system->Emit(1);
    bench.Step();
    system->transform().SetPosition({5, 0, 0});
    return system->SpaceToWorld().MultiplyPoint(system->Living()[0].position);
  };
  // Speed 2 times scale 2 over 0.1 seconds is 0.4 upwards, and x stays at 1, where it was emitted.
  // In local space x follows the object to 5, and scaling mode Shape leaves the speed unscaled,
  // which gives 0.2.
  EXPECT_EQ(placeAfterMove("World"), Vector3(1, 0.4f, 0));
  EXPECT_EQ(placeAfterMove("Local"), Vector3(5, 0.4f, 0));
  EXPECT_EQ(placeAfterMove("Local", ", scalingMode: 'Shape'"), Vector3(5, 0.2f, 0));
  // The second startSpeed replaces the 2 from the common settings, so gravity alone moves this
  // one.
  EXPECT_EQ(placeAfterMove("World", ", gravityModifier: 1, startSpeed: 0"), Vector3(1, -0.062784f, 0));
  EXPECT_EQ(placeAfterMove("World", ", velocityOverLifetime: {enabled: true, x: 3}"), Vector3(1.3f, 0.4f, 0));
}

TEST_F(ParticleTest, IsMirroredWithItsObject) {
  // A picture of size 2 has its left edge at -1. One negative scale swaps the sides, but two
  // amount to a half turn and not to a mirror image, so the edge is at -1 again.
  for (const auto& [scale, side] :
       {std::pair("[1, 1, 1]", -1.0f), std::pair("[-1, 1, 1]", 1.0f), std::pair("[-1, -1, 1]", -1.0f)}) {
    const Ptr<ParticleSystem> system = Make("emission: {enabled: false}, shape: {enabled: false}, startSize: 2",
                                            std::string("{localScale: ") + scale + "}");
    system->Emit(1);
    Mesh drawn("Drawn");
    system->GetComponent<ParticleSystemRenderer>()->Fill(drawn, {});
    EXPECT_EQ(drawn.Vertices().front().position.x, side) << scale << ": the picture's left edge";
  }
}

TEST_F(ParticleTest, ChangesOverItsLife) {
  const Ptr<ParticleSystem> system = Make(R"(emission: {rateOverTime: 0}, startLifetime: 1, startSize: 2,
    startColor: {colorMin: [1, 0, 0, 1], colorMax: [1, 0, 0, 1]},
    sizeOverLifetime: {enabled: true, size: {curve: {keys: [[0, 1, -1], [1, 0, -1]]}, multiplier: 3}},
    colorOverLifetime: {enabled: true, color: {alphaKeys: [{alpha: 1}, {alpha: 0, time: 1}]}})");
  system->Emit(1);
  bench.Step(5);
  const Particle& particle = system->Living()[0];
  // At half its life the straight curve gives 0.5, and 2 * 0.5 * 3 = 3. The gradient's alpha is
  // also halfway, at 0.5, and is multiplied with the red start color, so green stays 0.
  EXPECT_NEAR(system->SizeOf(particle), 3, 0.01f);
  EXPECT_NEAR(system->ColorOf(particle).a, 0.5f, 0.01f);
  EXPECT_EQ(system->ColorOf(particle).g, 0);
}

TEST_F(ParticleTest, OthersReadAndWriteThem) {
  const Ptr<ParticleSystem> system = Make("emission: {rateOverTime: 0}, shape: {enabled: false}");
  system->Emit(300);
  List<Particle> some = system->GetParticles(128);
  EXPECT_EQ(some.size(), 128u);
  for (Particle& particle : some) particle.position = {7, 7, 0};
  // The list replaces all that lived: of 300 particles the 128 handed in remain.
  system->SetParticles(some);
  EXPECT_EQ(system->particleCount(), 128);
  system->Clear();
  Particle one;
  one.position = {1, 2, 3};
  system->EmitParticle(one);
  EXPECT_EQ(system->Living()[0].position, Vector3(1, 2, 3));
}

TEST_F(ParticleTest, BouncesOffColliders) {
  const Ptr<ParticleSystem> system = Make(R"(emission: {rateOverTime: 0}, shape: {enabled: false}, startSpeed: 10,
    collision: {enabled: true, bounce: 0.5}}, {$type: 'Lamp')");
  bench.Make("{name: 'Wall', transform: {localPosition: [0, 2, 0]}, components: [{$type: 'Collider2D'}]}");
  system->Emit(1);
  // Without the wall, 0.3 seconds at speed 10 would bring it to y = 3. The bounce of 0.5 turns the
  // velocity of 10 into -5.
  bench.Step(3);
  EXPECT_EQ(bench.TakeNotes(), "Fire/Wall");
  EXPECT_LT(system->Living()[0].position.y, 1.5f);
  EXPECT_EQ(system->Living()[0].velocity, Vector3(0, -5, 0));
}

TEST_F(ParticleTest, CurvesHaveFourModes) {
  struct Case {
    const char* text;
    float low, high, multiplier;
  };
  // The second argument of Evaluate chooses between the lower and the upper bound. For plain
  // numbers the multiplier is the upper one, so setting it to 8 scales both: [1,3] then starts at
  // 1 * 8 / 3.
  for (const auto& [text, low, high, multiplier] :
       std::initializer_list<Case>{{"3", 3, 3, 3},
                                   {"[1,3]", 1, 3, 3},
                                   {R"({"curve":{"keys":[[0,1]]},"multiplier":4})", 4, 4, 4},
                                   {R"({"min":{"keys":[[0,1]]},"max":{"keys":[[0,2]]},"multiplier":4})", 4, 8, 4}}) {
    MinMaxCurve curve;
    curve.ReadJson(Json::Parse(text));
    EXPECT_EQ(curve.Evaluate(0.5f, 0), low) << text;
    EXPECT_EQ(curve.Evaluate(0.5f, 1), high) << text;
    EXPECT_EQ(curve.multiplier(), multiplier) << text;
    MinMaxCurve copy;
    copy.ReadJson(curve.WriteJson());
    EXPECT_EQ(copy.Evaluate(0.5f, 0), low) << text;
    curve.SetMultiplier(8);
    EXPECT_EQ(curve.Evaluate(0.5f, 0), low * 8 / multiplier) << text;
  }
  MinMaxCurve wrong;
  // A misspelled key is an error and not an empty curve.
  EXPECT_THROW(wrong.ReadJson(Json::Parse(R"({"curve":{"keyz":[]}})")), JsonError);
}

TEST_F(ParticleTest, TrailsForgetOldPlaces) {
  const Ptr<GameObject> comet = bench.Make("{components: [{$type: 'TrailRenderer', time: 0.25}]}");
  const Ptr<TrailRenderer> trail = comet->GetComponent<TrailRenderer>();
  for (int i = 0; i < 6; ++i) {
    trail->transform().SetPosition({static_cast<float>(i), 0, 0});
    bench.Step();
  }
  // The newest place comes first. After the last step the places at 5, 4 and 3 are about 0, 0.1
  // and 0.2 seconds old, and the one at 2 has passed 0.25.
  EXPECT_EQ(trail->positions().front(), Vector3(5, 0, 0));
  EXPECT_EQ(trail->positions().back(), Vector3(3, 0, 0));
  trail->Clear();
  EXPECT_EQ(trail->positionCount(), 0);
}

}  // namespace
}  // namespace zarn
