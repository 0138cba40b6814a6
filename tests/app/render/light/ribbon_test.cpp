/*
 * Checks how a ribbon of bones lags behind the object that carries it. The first tests run
 * RibbonSimulation alone: MakeChain builds the input, Simulate gives the pose and calls Execute,
 * and LastBonePos holds the result. The others attach a SkeletonRibbon to a skeleton through Fox,
 * let frames pass and read the bones. Bone positions are measured in the skeleton's own space, so
 * the movement of the object doesn't show in them by itself.
 */
#include "app/render/ribbon/ribbon_simulation.h"
#include "app/render/ribbon/skeleton_ribbon.h"
#include "engine/anim/skeleton/skeleton_animation.h"
#include "engine/bench.h"

namespace zarn {
namespace {

// Four bones, one unit each, hanging to the right.
RibbonSimulation MakeChain() {
  RibbonSimulation chain;
  chain.Dt = 0.02f;
  chain.Ribbons = {
      {.Weight = 1, .BoneCount = 4, .WaveLength = 2.5f, .MaxBendAngle = 60, .BendingDamping = 20, .VelDamping = 5}};
  for (int i = 0; i < 4; ++i) {
    // Last, posed and simulated place are the same and the speed is zero, so the chain starts at
    // rest.
    const Vector2 place(static_cast<float>(i), 0);
    chain.Bones.push_back({.LastBonePos = place,
                           .LastBoneRot = {1, 0},
                           .BonePos = place,
                           .BoneRot = {1, 0},
                           .Pos = place,
                           .Vel = {},
                           .LocalLength = 1});
  }
  return chain;
}

void Simulate(RibbonSimulation& chain, int steps) {
  for (int step = 0; step < steps; ++step) {
    for (int i = 0; i < 4; ++i) {
      // The pose is set again before each Execute, as an animation would do it, while Pos, Vel and
      // the last place carry over. The time moves on after the step, so the first one runs at the
      // starting time.
      chain.Bones[static_cast<size_t>(i)].BonePos = {static_cast<float>(i), 0};
      chain.Bones[static_cast<size_t>(i)].BoneRot = {1, 0};
    }
    chain.Execute();
    chain.TotalTime += chain.Dt;
  }
}

TEST(RibbonSimulation, DragsItsBonesBehindTheRoot) {
  RibbonSimulation chain = MakeChain();
  chain.LwMatrix = Matrix4x4::Trs({0, 3, 0}, {}, {1, 1, 1});
  chain.WlMatrix = chain.LwMatrix.Inverse();
  Simulate(chain, 1);
  // Pos still lies at height 0 while the object is at 3, which is -3 as the object sees it. In one
  // step the last bone must not catch up by 2 or more.
  EXPECT_LT(chain.Bones[3].LastBonePos.y, -1);  // the object has jumped up by 3
  for (size_t i = 1; i < 4; ++i) {
    EXPECT_LE((chain.Bones[i].Pos - chain.Bones[i - 1].Pos).Magnitude(), 1.01f);  // its length holds
  }
  EXPECT_EQ(chain.Bones[0].LastBonePos, Vector2(0, 0));
}

TEST(RibbonSimulation, SurvivesWhatHasNoLength) {
  struct Case {
    const char* text;
    void (*change)(RibbonSimulation&);
  };
  for (const auto& [text, change] : std::initializer_list<Case>{
           {"no time", [](RibbonSimulation& chain) { chain.Dt = 0; }},
           {"bones on top of each other",
            [](RibbonSimulation& chain) {
              for (RibbonSimulation::Bone& bone : chain.Bones) bone.Pos = {}, bone.LocalLength = 0;
            }},
           {"no wave", [](RibbonSimulation& chain) { chain.Ribbons[0].WaveLength = 0, chain.Ribbons[0].WaveAmplitute = 1; }},
           {"an object without size",
            [](RibbonSimulation& chain) {
              // Scale 0 has no inverse, so just this matrix is changed and WlMatrix stays as it
              // was.
              chain.LwMatrix = Matrix4x4::Trs({}, {}, {0, 0, 0});
            }},
       }) {
    RibbonSimulation chain = MakeChain();
    change(chain);
    Simulate(chain, 3);
    const std::vector<RibbonSimulation::Bone> still = chain.Bones;
    if (chain.Dt == 0) EXPECT_EQ(still[3].LastBonePos, Vector2(3, 0));
    // Time runs again in every case, so a NaN left behind by the first three steps would show now.
    chain.Dt = 0.02f;
    Simulate(chain, 3);
    for (const RibbonSimulation::Bone& bone : chain.Bones) {
      // A NaN or an infinity in one of the four stays in their sum, so one check covers them.
      EXPECT_TRUE(std::isfinite(bone.LastBonePos.x + bone.LastBonePos.y + bone.LastBoneRot.x + bone.LastBoneRot.y)) << text;
    }
  }
}

// A figure whose ribbon hangs at its root.
struct Fox {
  Fox(const Ref<SkeletonData>& data, const RibbonAnimConfig& motion) {
    view.skeletonData = data;
    // The skeleton has to exist before the ribbon looks up its bones.
    view.Initialize(true);
    view.updateWhenInvisible = SkeletonUpdateMode::FullUpdate;
    ribbon.Config = MakeRef<SkeletonRibbonConfig>();
    // None of the skeletons here has an ear, so the ribbon must pass over a name that it can't
    // find and go on with root.
    ribbon.Config->Configs = {{{{.BoneName = "ear"}, {.BoneName = "root"}}, {motion}}};
    ribbon.RefreshAllBones();
    ribbon.UpdateRibbonCfgIndex();
  }

  // Initialised in this order and before the constructor's body: the object first, then the two
  // components on it.
  const Ptr<GameObject> object = GameObject::Create("Fox");
  SkeletonAnimation& view = *object->AddComponent<SkeletonAnimation>();
  SkeletonRibbon& ribbon = *object->AddComponent<SkeletonRibbon>();
};

TEST(SkeletonRibbon, MovesTheBonesOfASkeleton) {
  Bench bench;
  const Ref<SkeletonData> data = MakeRef<SkeletonData>();
  data->bones = {{.name = "root"}, {.name = "tail", .parent = "root", .x = 1}, {.name = "tip", .parent = "tail", .x = 1}};
  const auto addMotion = [&](const char* name) {
    const Ref<SkeletonMotion> motion = MakeRef<SkeletonMotion>();
    motion->name = name;
    motion->duration = 1;
    data->animations.push_back(motion);
  };
  addMotion("run");
  addMotion("rest");
  Fox fox(data, {.AnimNames = {"run"}});

  // Lifts the object by 0.2 in each frame. In the pose the tip lies 1 + 1 = 2 to the right, so
  // another result comes from the ribbon.
  const auto tipAfter = [&](int frames) {
    for (int i = 0; i < frames; ++i) {
      fox.object->transform().SetPosition({0, fox.object->transform().position().y + 0.2f, 0});
      bench.Step();
    }
    return fox.view.skeleton()->FindBone("tip")->worldPosition();
  };
  // No animation asks for it.
  EXPECT_EQ(tipAfter(20), Vector2(2, 0));
  fox.view.tracks()->SetAnimation(0, data->FindAnimation("run"), true);
  EXPECT_LT(tipAfter(80).y, -0.2f);  // it hangs behind
  EXPECT_EQ(fox.view.skeleton()->FindBone("root")->worldPosition(), Vector2(0, 0));
  fox.ribbon.SetEnabled(false);
  EXPECT_EQ(tipAfter(2), Vector2(2, 0));
}

TEST(SkeletonRibbon, KeepsEachBoneAtItsDistance) {
  Bench bench;
  const Ref<SkeletonData> data = MakeRef<SkeletonData>();
  data->bones = {{.name = "root"}, {.name = "tail", .parent = "root", .x = 1}, {.name = "tip", .parent = "tail", .x = 2}};
  Fox fox(data, {});
  for (int i = 0; i < 80; ++i) {
    fox.object->transform().SetPosition({0, static_cast<float>(i) * 0.2f, 0});
    bench.Step();
  }
  const Vector2 tail = fox.view.skeleton()->FindBone("tail")->worldPosition();
  EXPECT_NEAR(tail.Magnitude(), 1, 0.05);
  EXPECT_NEAR((fox.view.skeleton()->FindBone("tip")->worldPosition() - tail).Magnitude(), 2, 0.05);
}

TEST(SkeletonRibbon, LosesNoTimeWithFramesThatItsViewLeavesOut) {
  Bench bench;
  const Ref<SkeletonData> data = MakeRef<SkeletonData>();
  data->bones = {{.name = "root", .rotation = 90}};
  Fox fox(data, {});
  // Once disabled, the view moves on when the test calls Advance. Two frames of the bench pass for
  // each call, hence 0.04 s at a time and 16 * 0.04 = 0.64 s in all.
  fox.view.SetEnabled(false);
  bench.Step(10);
  fox.view.Advance(0);
  for (int i = 0; i < 16; ++i) {
    bench.Step(2);
    fox.view.Advance(0.04f);
  }
  // In 0.64 s the bone has turned, but for what the worker hasn't done yet. Half of them would turn it by 0.6.
  EXPECT_GT(fox.view.skeleton()->FindBone("root")->a, 0.7);
}

TEST(SkeletonRibbon, KeepsStretchedBonesAsTheyAreWhileItHardlyCounts) {
  Bench bench;
  const Ref<SkeletonData> data = MakeRef<SkeletonData>();
  data->bones = {{.name = "root", .rotation = 30, .scaleX = 4}, {.name = "tail", .parent = "root", .x = 1}};
  Fox fox(data, {.Weight = 0.001f});
  const Ptr<SkeletonBone> root = fox.view.skeleton()->FindBone("root");
  const Vector2 drawn(root->a, root->c);
  bench.Step(10);
  // They must differ at all, which shows that the ribbon ran although no animation plays, and yet
  // stay within 0.02 of the pose.
  EXPECT_NE(Vector2(root->a, root->c), drawn);
  EXPECT_NEAR(root->a, drawn.x, 0.02);
  EXPECT_NEAR(root->c, drawn.y, 0.02);
}

}  // namespace
}  // namespace zarn
