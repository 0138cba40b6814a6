/*
 * Compares a fixed-point physics world with Box2D on the same 200 boxes. Random places for 600
 * frames are prepared once, and both worlds are then moved through them to find contacts. After
 * that both answer 20,000 box casts. The casts rely on the steps before them: the bodies still
 * stand where the last frame put them, while the starting points come from all frames. The mean
 * distances printed at the end show whether both worlds found about the same.
 */
#include <box2d/b2_distance.h>
#include <box2d/box2d.h>

#include <random>

#include "fixed/world/box_cast.h"
#include "fixed/world/world.h"
#include "ratio.h"

using namespace zarn;

namespace {

constexpr int boxCount = 200, frameCount = 600, castCount = 20'000;

struct Place {
  float x, y;
};

// Fighters that crowd on a stage and move up to a fifth of their width a frame.
struct Scene {
  // The seed is fixed, so each run of the program works on the same places.
  std::mt19937 random{5};
  std::vector<std::vector<Place>> frames;

  float Pick(float from, float to) { return std::uniform_real_distribution(from, to)(random); }

  Scene() {
    std::vector<Place> places(boxCount);
    for (Place& place : places) place = {Pick(0, 60), Pick(0, 20)};
    for (int i = 0; i < frameCount; ++i) {
      // Each frame starts from the one before, so the boxes wander by small steps instead of
      // jumping.
      for (Place& place : places) place = {place.x + Pick(-0.2f, 0.2f), place.y + Pick(-0.2f, 0.2f)};
      frames.push_back(places);
    }
  }
};

struct OurWorld {
  Corvex::World world;
  std::vector<Corvex::Body*> bodies;

  OurWorld() {
    Corvex::Dynamics::BodyDef definition;
    definition.BodyType = Corvex::Dynamics::BodyType::DynamicBody;
    definition.Shape.SetAsBox(Fp::Point5, 1);
    for (int i = 0; i < boxCount; ++i) bodies.push_back(world.CreateBody(definition));
  }
  void Step(const std::vector<std::pair<Fp2, Fp>>& places) {
    for (int i = 0; i < boxCount; ++i) bodies[i]->SetB2Transform(places[i].first, places[i].second);
    world.Step();
  }
};

// Only finds out what touches, as ours does.
struct Box2DWorld {
  b2World world{{0, 0}};
  std::vector<b2Body*> bodies;

  Box2DWorld() {
    b2BodyDef definition;
    definition.type = b2_dynamicBody;
    b2PolygonShape shape;
    // These are half sizes: the box is 1 wide and 2 high.
    shape.SetAsBox(0.5f, 1);
    for (int i = 0; i < boxCount; ++i) {
      bodies.push_back(world.CreateBody(&definition));
      bodies.back()->CreateFixture(&shape, 0);
    }
  }
  void Step(const std::vector<Place>& places) {
    for (int i = 0; i < boxCount; ++i) bodies[i]->SetTransform({places[i].x, places[i].y}, 0);
    // Calls the two contact phases directly, because a full world step would also solve and move
    // the bodies. New pairs must be found before Collide updates them.
    auto& contacts = const_cast<b2ContactManager&>(world.GetContactManager());
    contacts.FindNewContacts();
    contacts.Collide();
  }
};

}  // namespace

int main() {
  Scene scene;
  // Converted ahead of time, so that the timed steps don't pay for turning floats into fixed-point
  // numbers.
  std::vector<std::vector<std::pair<Fp2, Fp>>> fixedFrames;
  for (const auto& frame : scene.frames) {
    auto& places = fixedFrames.emplace_back();
    for (const Place place : frame) places.push_back({{Fp(place.x), Fp(place.y)}, 0});
  }

  OurWorld ours;
  Box2DWorld theirs;
  CompareRuns(
      "600 steps of 200 boxes that all move",
      [&] {
        for (const auto& frame : fixedFrames) ours.Step(frame);
      },
      [&] {
        for (const auto& frame : scene.frames) theirs.Step(frame);
      },
      2);

  // Box2D calls this for each fixture whose bounds overlap the queried area, and returning true
  // keeps the search going. The caller fills in the moving box as B and resets nearest before each
  // query; each fixture then takes its turn as A.
  struct Query : b2QueryCallback {
    bool ReportFixture(b2Fixture* fixture) override {
      input.proxyA.Set(fixture->GetShape(), 0);
      input.transformA = fixture->GetBody()->GetTransform();
      b2ShapeCastOutput output;
      if (b2ShapeCast(&output, &input)) nearest = std::min(nearest, output.lambda);
      return true;
    }
    b2ShapeCastInput input;
    float nearest;
  };
  double sum = 0, theirSum = 0;
  CompareRuns(
      "20,000 casts of a box through them",
      [&] {
        const Corvex::PolygonShape box(Fp::Point5, 1);
        for (int i = 0; i < castCount; ++i) {
          // 200 divides 600, so frame and box repeat together after 600 casts, and so does the
          // direction, as 600 is even. Cast 601 takes frame 1 and box 1 again.
          const auto& [origin, angle] = fixedFrames[i % frameCount][i % boxCount];
          const Corvex::B2Transform start{{origin.x, origin.y + 3}, {}};
          const Fp2 direction = i % 2 ? Fp2(0, -1) : Fp2(1, 0);
          // Fractions are parts of the four units travelled; a cast that meets nothing counts as
          // 1.
          Fp nearest = 1;
          ours.world.QueryAABB(box.ComputeAABB(start).Swept(direction * Fp(4)), [&](const Corvex::Body& body) {
            const auto hit = Corvex::CastBox(box, start, direction, 4, body);
            // A hit at fraction zero is passed over, so a box that touches at its start doesn't
            // end the way there.
            if (hit && hit->Fraction > Fp()) nearest = MathFp::min(nearest, hit->Fraction);
            return true;
          });
          sum += static_cast<double>(nearest);
        }
      },
      [&] {
        b2PolygonShape box;
        box.SetAsBox(0.5f, 1);
        Query query;
        query.input.proxyB.Set(&box, 0);
        for (int i = 0; i < castCount; ++i) {
          const Place origin = scene.frames[i % frameCount][i % boxCount];
          query.input.transformB.Set({origin.x, origin.y + 3}, 0);
          query.input.translationB = i % 2 ? b2Vec2(0, -4) : b2Vec2(4, 0);
          b2AABB start, end;
          box.ComputeAABB(&start, query.input.transformB, 0);
          // The area must cover the whole way: the bounds at the start joined with the same bounds
          // moved by the translation.
          end = start;
          end.lowerBound += query.input.translationB;
          end.upperBound += query.input.translationB;
          start.Combine(end);
          query.nearest = 1;
          theirs.world.QueryAABB(&query, start);
          theirSum += query.nearest;
        }
      },
      2);
  // Neither sum is reset between runs, so the divisor reckons with nine runs of each side. A mean
  // of 0.75 would be three of the four units.
  std::printf("(mean free way %.4f, %.4f)\n", sum / (9 * castCount), theirSum / (9 * castCount));
}
