/*
 * Shows a small skeleton through ActorVisualSkelda and reads the result back from its bones,
 * materials and sorting orders. The fixture builds the skeleton in code and passes it to the view
 * in an ActionLogicGroup, as Init expects. The tests then set times, bind bones or ask for update
 * modes. MobileOptimize is global state that some of them switch on midway, so the fixture sets it
 * before each test and restores it afterwards.
 */
#include "app/battle/actor/view/actor_visual_skelda.h"

#include "app/battle/action/action_logic_group.h"
#include "app/battle/bench.h"
#include "app/render/ribbon/skeleton_ribbon_config.h"
#include "engine/anim/skeleton/skeleton_animation.h"
#include "framework/native/criteria.h"

namespace zarn {
namespace {

// A figure of two bones. "wave" turns the arm by 90 degrees in a second.
class SkeletalView : public testing::Test {
 protected:
  SkeletalView() {
    const auto wave = MakeRef<SkeletonMotion>();
    wave->name = "wave";
    wave->duration = 1;
    wave->bones = {{.bone = "arm", .rotation = AnimationCurve::Linear(0, 0, 1, 90)}};
    const auto rest = MakeRef<SkeletonMotion>();
    rest->name = "rest";
    data->bones = {{.name = "root"}, {.name = "arm", .parent = "root", .x = 1}};
    data->slots = {{.name = "body", .bone = "root"}, {.name = "cut", .bone = "root"}, {.name = "hand", .bone = "arm"}};
    data->animations = {wave, rest};
    // Tests begin with every frame posed. Those about left out frames turn this on themselves.
    Moxa::Criteria::MobileOptimize = false;
    Show(data);
  }
  ~SkeletalView() override {
    Moxa::Criteria::MobileOptimize = wasMobile;
    battle.TakeErrors();  // of shaders: there is no picture
  }
  void Show(Ref<SkeletonData> shown) {
    // Puts a finished skeleton straight into the reference, so the one built here needs no path.
    struct Known : Moxa::Asset::SkeletonDataAssetRef {
      explicit Known(Ref<SkeletonData> skeleton) { held->asset = skeleton; }
    };
    group->SkeletonDataAssetRefList = {Known(shown)};
    view->Init(group);
  }
  float ArmAngle() const { return view->SkeletonAnim->skeleton()->FindBone("arm")->worldRotation(); }

  // Members are initialized before the constructor's body runs, so this still sees the value from
  // before the fixture changes it.
  const bool wasMobile = Moxa::Criteria::MobileOptimize;
  // Stands before the view, which is made in the world that this sets up and has to be gone before
  // it.
  BattleBench battle;
  const Ref<SkeletonData> data = MakeRef<SkeletonData>();
  const Ref<ActionLogicGroup> group = MakeRef<ActionLogicGroup>();
  const Ptr<ActorVisualSkelda> view =
      Bench::Make("{components: [{$type: 'SkeletonAnimation'}, {$type: 'ActorVisualSkelda'}]}")
          ->GetComponent<ActorVisualSkelda>();
};

TEST_F(SkeletalView, FollowsTheTimeOfTheAction) {
  // Nothing is visible here, and the usual mode then keeps only the state of the animation.
  // ArmAngle needs bones that are really posed. The mode lasts although the returned handle is
  // dropped.
  view->OverwriteUpdateMode(SkeletonUpdateMode::FullUpdate);
  view->SetCurrentAnimation("wave", false);
  EXPECT_EQ(view->GetCurrentAnimationDuration(), 1);
  EXPECT_EQ(view->GetAnimationDuration("nothing"), -1);
  view->SetAnimationTime(0.5f);
  // Half of the second is half of the 90 degrees.
  EXPECT_NEAR(ArmAngle(), 45, 0.1f);
  // Small devices leave out frames, but no time.
  Moxa::Criteria::MobileOptimize = true;
  std::string shown;
  for (const float time : {0.6f, 0.7f, 0.8f, 0.9f}) {
    const float before = ArmAngle();
    view->SetAnimationTime(time);
    shown += ArmAngle() != before ? "+" : "-";
  }
  // Every second frame is posed, and which one comes first is left open.
  EXPECT_TRUE(shown == "+-+-" || shown == "-+-+") << shown;
  // The last pose is from 0.8 or 0.9 seconds, so at least 0.8 * 90 = 72 degrees. If the time of
  // left out frames were lost, the arm would lag behind this.
  EXPECT_GE(ArmAngle(), 72 - 0.1f);
  view->SetCurrentAnimation("nothing");
  view->SetCurrentAnimation("wave");
  // After a name that isn't known, the animation begins from zero and doesn't go on at 0.9.
  EXPECT_EQ(view->SkeletonAnim->tracks()->GetCurrent(0)->trackTime, 0);
}

// Each call adds a request, and the most demanding one that is left decides.
TEST_F(SkeletalView, IsKeptUpToDateAsMuchAsAnybodyNeeds) {
  using enum SkeletonUpdateMode;
  const auto mode = [&] { return view->SkeletonAnim->updateWhenInvisible; };
  EXPECT_EQ(mode(), OnlyAnimationStatus);
  auto events = view->OverwriteUpdateMode(OnlyEventTimelines);
  EXPECT_EQ(mode(), OnlyEventTimelines);
  auto full = view->OverwriteUpdateMode(FullUpdate);
  EXPECT_EQ(mode(), FullUpdate);
  full.Cancel();
  // Cancelling twice must not take away somebody else's request: the one for events still holds.
  full.Cancel();
  EXPECT_EQ(mode(), OnlyEventTimelines);
  // Init drops the requests made before it. That is why the mode falls to the lowest after the
  // first step, though the one for events was never cancelled, and why cancelling it later changes
  // nothing.
  view->Init(group);  // another actor: whole until its first step
  EXPECT_EQ(mode(), FullUpdate);
  view->UpdateAnimation(0);
  EXPECT_EQ(mode(), OnlyAnimationStatus);
  events.Cancel();
  EXPECT_EQ(mode(), OnlyAnimationStatus);
}

// The arm starts at 1 and may move 2 each second, so 1 in each step of half a second: four steps
// lead to 5 and four more to 9. The target at 11 stays out of reach, which keeps the limit in
// effect throughout.
TEST_F(SkeletalView, ABoneFollowsNoFasterThanItMay) {
  const Ptr<GameObject> target = GameObject::Create("Target");
  target->transform().SetPosition({11, 0, 0});
  view->BindFollowData("arm", &target->transform(), {}, 2, true);
  FrameTime::deltaTime = 0.5f;
  for (const float place : {5.0f, 9.0f}) {
    for (int i = 0; i < 4; ++i) view->UpdateAnimation(0.5f);
    EXPECT_NEAR(view->SkeletonAnim->skeleton()->FindBone("arm")->worldX, place, 0.01f);
    Moxa::Criteria::MobileOptimize = true;  // frames that are left out count as well
  }
  view->UnBindFollowData("arm");
  // No bone has this name. The binding reports it as an error, which has to be taken here.
  view->BindFollowData("tail", &target->transform());
  EXPECT_NE(battle.TakeErrors().find("tail"), std::string::npos);
}

TEST_F(SkeletalView, KeepsItsPictureWhenTheOtherOneIsMissing) {
  const auto own = MakeRef<Material>("Shader/Actor");
  const Ref<Texture> picture(Texture2D::BlackTexture());
  own->SetMainTexture(picture);
  view->SkeletonAnim->customMaterials = {{own, own}};
  // A texture that can't be loaded leaves the old one in place instead of an empty material.
  view->ChangeSkeldaMainTexture("nobody/nothing");
  EXPECT_EQ(own->mainTexture(), picture);
}

TEST_F(SkeletalView, EffectsStandBetweenItsParts) {
  struct Follower : Component, ActorVisualSkelda::ILayerFollower {
    void SetLayer(int32_t, int32_t order) override { seen = order; }
    int32_t seen = -1;
  };
  // A copy, so that the separators don't get into the fixture's own skeleton.
  const auto parted = MakeRef<SkeletonData>(*data);
  const auto parts = MakeRef<SkeletonExtConfig>();
  parts->SeparatorEnabled = true;
  parts->SeparatorSlotNames = {"cut", "hand"};
  parts->SeparatorOrderIncrement = 5;
  parted->modifiers = {parts};
  Show(parted);
  view->SetSortingOrder(3, 10);
  std::string orders;
  for (const auto& part : view->Separator->partsRenderers) orders += std::to_string(part->sortingOrder) + " ";
  // Two separators make three parts. The given order of 10 goes to the middle one, with 5 less
  // before and 5 more behind it.
  EXPECT_EQ(orders, "5 10 15 ");

  const auto hand = GameObject::Create("Hand")->AddComponent<Follower>(),
             body = GameObject::Create("Body")->AddComponent<Follower>();
  view->AddLayerTracker("hand", hand);
  view->AddLayerTracker("body", body);
  view->OverwriteUpdateMode(SkeletonUpdateMode::FullUpdate);
  // Followers learn their order when the mesh is built. The body's slot lies in the first part and
  // the hand's in the last, hence 5 and 15; -1 would mean that nobody told them.
  view->SkeletonAnim->BuildMesh();
  EXPECT_EQ(body->seen, 5);
  EXPECT_EQ(hand->seen, 15);
}

}  // namespace
}  // namespace zarn
