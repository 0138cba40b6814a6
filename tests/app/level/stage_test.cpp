/*
 * Checks two parts of a stage that arrange their own children: a platform put together from
 * pieces, and a background that moves along with the player. Both are built from a JSON
 * description, and the places of the children are written into one text to be compared. The
 * platform is read right after it is added, while the background needs a frame after each move of
 * the hero.
 */
#include "app/level/bench.h"
#include "app/level/stage/stage_gen_platform_comp.h"
#include "app/level/stage/stage_scroll_repeat.h"
#include "engine/physics2d/collider2d.h"

namespace zarn {
namespace {

// A stage's own picture serves for the pieces.
TEST(Platforms, ArePutTogetherFromPieces) {
  LevelBench bench;
  const auto platform = bench.Add(
      "{name: 'Bridge', components: [{$type: 'StageGenPlatformComp', MiddleCount: 3, EndLeft: false, Settings: "
      "{MidRes: 'GamePlay/Map/SceneLogics/Stage01/101001', SideRes: 'GamePlay/Map/SceneLogics/Stage01/101001', "
      "MidSize: 2, SideSize: 1}}]}");
  const Ptr<Transform> model = platform->transform().Find("model");
  std::string places;
  for (int i = 0; i < model->childCount(); ++i) {
    const Ptr<Transform> piece = model->GetChild(i);
    // `<` marks a piece that is mirrored, having a negative scale.
    places += Format("{0}{1} ", piece->localPosition().x, piece->localScale().x < 0 ? "<" : ">");
  }
  // Three middle pieces, each 2 wide, stand at -2, 0 and 2 and cover -3 to 3. The right end
  // follows at 3 and adds 1; there is no left one. The collider thus reaches from -3 to 4, which
  // is 7 wide with its middle at 0.5.
  EXPECT_EQ(places, "-2< 0< 2< 3< ");
  const auto collider = model->GetComponent<BoxCollider2D>();
  EXPECT_EQ(collider->size().x, 7);
  EXPECT_EQ(collider->offset().x, 0.5f);
}

TEST(Backgrounds, ComeAgainAroundThePlayer) {
  LevelBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  const auto hills = bench.Add(
      "{name: 'Hills', components: [{$type: 'StageScrollRepeat', WrapHorizontal: true, HorizontalRepeat: 10, "
      "HorizontalRangeMax: 25}], children: [{name: 'Hill'}]}");
  const Ptr<Transform> hill = hills->transform().GetChild(0);
  std::string places;
  // The hill repeats every 10 units. At 5 the hero is exactly half a length away and it stays at
  // 0; at 6 it moves to 10, at 18 to 20, and at 9 back to 10. The range ends at 25, so 20 is the
  // last place to the right.
  for (const Fp x : {Fp(5), Fp(6), Fp(18), Fp(9)}) {
    hero->SetPositionFp({x, Fp::Point05});
    bench.Frame();
    places += Format("{0} ", hill->position().x);
  }
  EXPECT_EQ(places, "0 10 20 10 ") << "from half its length on, and never out of its range";
}

}  // namespace
}  // namespace zarn
