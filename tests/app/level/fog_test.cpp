/*
 * Tests the fog over a map: how it lifts around a player, how it is saved and merged back, how its
 * levels are packed into bytes, and how it decides which marks the map shows. Maps are drawn as
 * rows of text, turned into a texture, and the fog's pixels are turned back into text for
 * comparison. Saving finishes over several steps of the bench, while exploring and loading show at
 * once.
 */
#include "app/level/fog/fog_update.h"
#include "app/level/fog/map_explore_arrays.h"
#include "app/level/fog/map_update.h"
#include "engine/bench.h"
#include "engine/core/lz4.h"

namespace zarn::GamePlay::Map {
namespace {

using testing::ElementsAre;

// A map from rows, the highest first: `#` is no path.
Ref<Texture2D> Picture(const std::vector<std::string>& rows, float alpha = 1) {
  const auto picture = MakeRef<Texture2D>(static_cast<int>(rows[0].size()), static_cast<int>(rows.size()));
  for (int y = 0; y < picture->height(); ++y) {
    // Pixel rows count from the bottom and text rows from the top, so y = 0 reads the last string.
    // Every row must be at least as long as the first, which sets the width.
    const std::string& row = rows[rows.size() - 1 - static_cast<size_t>(y)];
    for (int x = 0; x < picture->width(); ++x)
      picture->SetPixel(x, y, {1, 1, 1, row[static_cast<size_t>(x)] == '#' ? 0 : alpha});
  }
  return picture;
}

class Fogs : public testing::Test {
 protected:
  Ptr<FogUpdate> Make(const std::vector<std::string>& rows) {
    const Ptr<GameObject> object = GameObject::Create("Fog");
    // Kept inactive until the texture and the map's attributes are in place, so that the fog
    // starts up with both. The width equals the number of columns, which makes one unit of the map
    // one pixel.
    object->SetActive(false);
    const Ptr<FogUpdate> fog = object->AddComponent<FogUpdate>();
    fog->originMapTexture = Picture(rows);
    fog->baseMapAttr = MakeRef<BaseMapAttr>();
    fog->baseMapAttr->width = static_cast<int32_t>(rows[0].size());
    object->SetActive(true);
    return fog;
  }
  // Rows from above: `o` seen, `+` half, `.` hidden, `#` no path.
  static std::string Show(const FogUpdate& fog) {
    const int width = fog.originMapTexture->width();
    std::string text;
    for (int y = fog.originMapTexture->height() - 1; y >= 0; --y) {
      for (int x = 0; x < width; ++x) {
        const uint8_t alpha = fog.PathPixels[static_cast<size_t>(x + y * width)].a;
        // Walls are told by the original map, whatever the fog holds there. Every row ends with a
        // space, so rows lie width + 1 characters apart.
        text += fog.originMapTexture->GetPixel(x, y).a == 0 ? '#' : alpha == 255 ? 'o' : alpha > 0 ? '+' : '.';
      }
      text += ' ';
    }
    return text;
  }
  // The bytes arrive through the callback in a later step, so the bench is stepped until there are
  // some. An empty result would never end the wait.
  static Bytes Save(const FogUpdate& fog) {
    Bytes saved;
    fog.SerializeFogData([&](Bytes bytes) { saved = bytes; });
    while (saved.empty()) Bench::Step();
    return saved;
  }

  Bench bench;
};

TEST_F(Fogs, LiftAroundThePlayerButNotBehindWalls) {
  const std::vector<std::string> rows(20, "..........#.........");
  const Ptr<FogUpdate> fog = Make(rows);
  // Rows are 20 characters and a space, so 21 * 9 skips nine of them and lands on y = 10, the row
  // the player stands in.
  const auto middle = [&] { return Show(*fog).substr(21 * 9, 20); };
  fog->fogRadius = 4;
  EXPECT_EQ(middle(), rows[0]);
  fog->ExploreUpdate({10, 10});
  EXPECT_EQ(middle(), rows[0]) << "nothing is seen from within a wall";
  fog->ExploreUpdate({8, 10});
  // From 8 with radius 4, the pixel at distance 3 is half seen and the one at distance 4 stays
  // hidden. The pixel at 11 is also 3 away but lies behind the wall.
  EXPECT_EQ(middle(), ".....+oooo#.........");
  // Half-seen pixels brighten with repeated visits, while the one at distance 4 still doesn't
  // change.
  for (int i = 0; i < 2; ++i) fog->ExploreUpdate({8, 10});
  EXPECT_EQ(middle(), ".....ooooo#.........");
  fog->ClearFog();
  EXPECT_EQ(middle(), "oooooooooo#ooooooooo");
  fog->OriginFog();
  EXPECT_EQ(middle(), rows[0]);
}

TEST_F(Fogs, ComeBackAsTheyWereSaved) {
  const std::vector<std::string> wide(30, std::string(30, '.'));
  const Ptr<FogUpdate> fog = Make(wide), other = Make(wide);
  fog->ExploreUpdate({15, 15});
  const Bytes saved = Save(*fog);
  other->DeserializeFogData(saved);
  EXPECT_EQ(Show(*other), Show(*fog));
  EXPECT_NE(Show(*fog).find('+'), std::string::npos);
  fog->ExploreUpdate({5, 5});
  const std::string more = Show(*fog);
  // The save is older than what has been explored since, so loading must not hide the surroundings
  // of {5, 5} again.
  fog->DeserializeFogData(saved);
  EXPECT_EQ(Show(*fog), more) << "it only adds";

  // What is damaged or belongs to another map changes nothing.
  other->OriginFog();
  const std::string hidden = Show(*other);
  // Tries every shorter length, from nothing up to one byte less than the whole.
  for (size_t length = 0; length < saved.size(); ++length)
    other->DeserializeFogData(Bytes(saved.begin(), saved.begin() + static_cast<ptrdiff_t>(length)));
  other->DeserializeFogData(Save(*Make({"....", "...."})));
  // These unpack without trouble, so it is their contents that must be refused. The lengths are
  // given because a string made from a literal alone would end at the first zero.
  for (const std::string& plain :
       {std::string("\0\0\0\0", 4), std::string("\xFF\xFF\xFF\x7F..", 6), std::string(1 << 20, 'x')}) {
    const std::string packed = CompressLz4(plain);
    other->DeserializeFogData(Bytes(packed.begin(), packed.end()));
  }
  EXPECT_EQ(Show(*other), hidden);
}

TEST(ExploredPixels, ArePackedInBitsAndHalfBytes) {
  MapExploreBitArray bits(5);
  bits.Set(0, ExploreBitType::HalfExplore);
  bits.Set(4, ExploreBitType::FullExplore);
  // Two bits per entry, the lowest first, so entry 4 opens the second byte. Read back from two
  // bytes the array has 8 entries, not 5, since the bytes don't tell how many were used.
  EXPECT_THAT(bits.ToByteArray(), ElementsAre(0x01, 0x03));
  const MapExploreBitArray read(bits.ToByteArray());
  EXPECT_EQ(read.Count(), 8);
  EXPECT_EQ(read.Get(4), ExploreBitType::FullExplore);
  EXPECT_EQ(read.Get(99), ExploreBitType::None);
  MapExploreAlphaArray alphas(3);
  alphas.Set(0, 96);
  alphas.Set(1, 208);
  alphas.Set(9, 255);
  // Alphas keep their upper four bits, the first in the high half: 96 gives 6 and 208 gives D.
  // Index 9 is out of range and is ignored.
  EXPECT_THAT(alphas.ToByteArray(), ElementsAre(0x6D, 0x00));
  EXPECT_EQ(alphas.Get(1), 208);
}

TEST_F(Fogs, UncoverMarksOfTheMap) {
  const Ptr<GameObject> object = Bench::Make(
      "{name: 'Map', active: false, transform: {$type: 'RectTransform'}, components: [{$type: 'RawImage'}, {$type: "
      "'GamePlay.Map.MapUpdate', TreasurePrefab: '@Mark', TreasureRoot: '@Marks'}],"
      " children: [{name: 'Marks', transform: {$type: 'RectTransform'}}, {name: 'Mark', transform: {$type: "
      "'RectTransform'}}]}");
  const Ptr<MapUpdate> map = object->GetComponent<MapUpdate>();
  const Ptr<FogUpdate> fog = Make({"......", "......"});
  map->baseMapAttr = fog->baseMapAttr;
  // One mark is where the player will look, one is too far for radius 1, and one lies outside the
  // six columns, where no fog pixel exists to ask.
  map->baseMapAttr->treasureWayPoints = {{"near", {1, 1}}, {"far", {5, 1}}, {"beyond", {50, 1}}};
  map->miniMapTexture = fog->originMapTexture;
  object->SetActive(true);
  fog->fogRadius = 1;
  fog->ExploreUpdate({1, 1});
  // Handed over after exploring, so the marks have to follow what is already uncovered.
  map->SetFogUpdate(fog);
  const Ptr<Transform> marks = object->transform().Find("Marks");
  EXPECT_TRUE(marks->Find("near")->gameObject().activeSelf());
  EXPECT_FALSE(marks->Find("far")->gameObject().activeSelf());
  EXPECT_FALSE(marks->Find("beyond")->gameObject().activeSelf());
  map->ApplyPixelsToTexture();
  EXPECT_EQ(Cast<Texture2D>(map->map->texture())->GetPixel(1, 1).a, 1);
}

}  // namespace
}  // namespace zarn::GamePlay::Map
