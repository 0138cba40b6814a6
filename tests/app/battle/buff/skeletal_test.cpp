#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/palette_frame_visual.h"
#include "app/battle/buff/buff_hooks.h"
#include "app/battle/player/actor_target_mgr.h"
#include "buff_bench.h"
#include "engine/bench.h"
#include "engine/core/format.h"

namespace zarn {
namespace {

// What a view with a skeleton is asked for, as a line.
class SkeletalBuffTest : public BuffTest {
 protected:
  SkeletalBuffTest() {
    const auto view = GameObject::Create("View");
    fighter.ActorModel = view->AddComponent<ActorModel>();
    fighter.ActorModel->Renderer = view->AddComponent<PaletteFrameVisual>();
    fighter.TargetMgr = MakeOwn<ActorTargetMgr>(&fighter);
    buffHooks.forceFullUpdate = [this](ActorVisualBase&) { return asked += "full ", 7u; };
    buffHooks.cancelFullUpdate = [this](ActorVisualBase&, uint32_t handle) { asked += Format("end {0} ", handle); };
    buffHooks.setMixAnimation = [this](ActorVisualBase&, int32_t track, const std::string& name, bool loops) {
      asked += Format("{0}:{1}{2} ", track, name, loops ? " on and on" : "");
    };
    buffHooks.bindBone = [this](ActorVisualBase&, const BoneFollow& follow) {
      asked += Format("{0} follows at {1} ", follow.Bone, follow.Offset.y);
      return true;
    };
    buffHooks.unbindBone = [this](ActorVisualBase&, const std::string& bone) { asked += bone + " is free "; };
  }
  ~SkeletalBuffTest() override {
    buffHooks = {};
    world.TakeErrors();
  }
  std::string Asked() { return std::exchange(asked, {}); }

  Bench world;
  Fighter fighter, other;
  std::string asked;
};

TEST_F(SkeletalBuffTest, AnimationsLastAsLongAsTheirBuff) {
  Configure(R"({Idx: wave, LogicArray: [{Type: SkeldaForceUpdate}, {Type: SkeldaSubAnimation, ParamSet: {ParamList: [
    {Key: 'Track Index', Value: '2'}, {Key: 'Animation Name', Value: wave}]}}]})");
  Add(fighter, "wave");
  EXPECT_EQ(Asked(), "full 2:wave on and on ");
  fighter.BuffMgr->Remove("wave");
  EXPECT_EQ(Asked(), "end 7 2: ");
}

TEST_F(SkeletalBuffTest, ABoneFollowsTheTargetOfTheMoment) {
  ConfigureEffects("look", Effect("SkeldaBindFollowTarget", "0", "BoneName=eye Offset=0,2"));
  Add(fighter, "look");
  Run(fighter, Fp::Point1);
  EXPECT_EQ(Asked(), "");
  fighter.TargetMgr->SetTargetWithKey("", &other);
  Run(fighter, Fp::Point1, 2);
  EXPECT_EQ(Asked(), "eye is free eye follows at 2 ");
  fighter.BuffMgr->Remove("look");
  EXPECT_EQ(Asked(), "eye is free ");
}

}  // namespace
}  // namespace zarn
