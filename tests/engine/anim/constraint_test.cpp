/*
 * Checks that a constrained object takes its source's place and turn only on the axes its masks
 * name, and that a step copes with a source that is the object itself or has been destroyed.
 */
#include "animation_bench.h"
#include "engine/anim/parent_constraint.h"

namespace zarn {
namespace {

TEST(ParentConstraints, FollowOnTheirAxes) {
  AnimationBench bench;
  const Ptr<GameObject> source =
      bench.Make("{name: 'Hand', transform: {localPosition: [1, 2, 3], localEulerAngles: [0, 0, 90]}}");
  // Mask bits 1, 2 and 4 stand for x, y and z. The source's 90 degrees carry the offset (2, 0, 0)
  // to (0, 2, 0), so a full follow gives (1, 4, 3) and 90 + 30 = 120 degrees; mask 6 leaves the
  // torch its own x of 9.
  const struct {
    int translationAxes, rotationAxes;
    Vector3 position;
    float turn;
  } cases[] = {{7, 7, {1, 4, 3}, 120}, {1, 0, {1, 9, 9}, 10}, {6, 4, {9, 4, 3}, 120}, {0, 0, {9, 9, 9}, 10}};
  for (const auto& [translationAxes, rotationAxes, position, turn] : cases) {
    const Ptr<GameObject> torch =
        bench.Make("{name: 'Torch', transform: {localPosition: [9, 9, 9], localEulerAngles: [0, 0, 10]}}");
    const Ptr<ParentConstraint> constraint = torch->AddComponent<ParentConstraint>();
    constraint->source = &source->transform();
    constraint->translationOffset = {2, 0, 0};
    constraint->rotationOffset = {0, 0, 30};
    constraint->translationAxes = translationAxes;
    constraint->rotationAxes = rotationAxes;
    bench.Step();
    EXPECT_LT((torch->transform().position() - position).Magnitude(), 1e-4f) << translationAxes;
    EXPECT_NEAR(torch->transform().eulerAngles().z, turn, 1e-3f) << rotationAxes;
  }
  const Ptr<GameObject> alone = bench.Make("{name: 'Alone', components: [{$type: 'ParentConstraint', source: '@Alone'}]}");
  // The torches of the loop still have this source, so the next step runs their constraints after
  // it is gone.
  NamedObject::DestroyImmediate(source);
  bench.Step();
  EXPECT_EQ(alone->transform().position(), Vector3());
}

}  // namespace
}  // namespace zarn
