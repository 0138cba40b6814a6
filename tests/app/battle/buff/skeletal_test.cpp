/*
 * Checks what skeleton buffs ask of a view while they start, run and end. The fixture makes a
 * recording view the renderer of the fighter's model, so the buff logic reaches it through the
 * fighter and each call appends a few words to one string. Asked() hands that string over and
 * empties it, so an expectation covers just the calls since the one before, in their order.
 */
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/actor_visual_skelda.h"
#include "app/battle/player/actor_target_mgr.h"
#include "buff_bench.h"
#include "engine/bench.h"
#include "engine/core/format.h"

namespace zarn {
namespace {

// What a view with a skeleton is asked for, as a line.
class SkeletalBuffTest : public BuffTest {
 protected:
  struct View : ActorVisualSkelda {
    UpdateOverrideHandle OverwriteUpdateMode(SkeletonUpdateMode mode) override {
      // The 7 is the handle's version. CancelUpdateMode prints it, so "end 7" shows that the buff
      // gave back the handle it got here.
      return asked += "full ", UpdateOverrideHandle{this, 7, mode};
    }
    void CancelUpdateMode(const UpdateOverrideHandle& handle) override { asked += Format("end {0} ", handle.Version); }
    void SetMixAnimation(int32_t track, const std::string& name, bool loops) override {
      asked += Format("{0}:{1}{2} ", track, name, loops ? " on and on" : "");
    }
    void BindFollowData(const std::string& bone, Ptr<Transform>, Vector3 offset, float, bool) override {
      asked += Format("{0} follows at {1} ", bone, offset.y);
    }
    void UnBindFollowData(const std::string& bone) override { asked += bone + " is free "; }

    std::string asked;
  };

  SkeletalBuffTest() {
    const auto object = GameObject::Create("View");
    fighter.ActorModel = object->AddComponent<ActorModel>();
    fighter.ActorModel->Renderer = view = object->AddComponent<View>();
    fighter.TargetMgr = MakeOwn<ActorTargetMgr>(&fighter);
  }
  ~SkeletalBuffTest() override { world.TakeErrors(); }
  std::string Asked() { return std::exchange(view->asked, {}); }

  Bench world;
  Fighter fighter, other;
  Ptr<View> view;
};

TEST_F(SkeletalBuffTest, AnimationsLastAsLongAsTheirBuff) {
  Configure(R"({Idx: wave, LogicArray: [{Type: SkeldaForceUpdate}, {Type: SkeldaSubAnimation, ParamSet: {ParamList: [
    {Key: 'Track Index', Value: '2'}, {Key: 'Animation Name', Value: wave}]}}]})");
  Add(fighter, "wave");
  EXPECT_EQ(Asked(), "full 2:wave on and on ");
  fighter.BuffMgr->Remove("wave");
  // The removal leaves track 2 with an empty name and no loop, which is why nothing follows the
  // colon.
  EXPECT_EQ(Asked(), "end 7 2: ");
}

TEST_F(SkeletalBuffTest, ABoneFollowsTheTargetOfTheMoment) {
  ConfigureEffects("look", Effect("SkeldaBindFollowTarget", "0", "BoneName=eye Offset=0,2"));
  Add(fighter, "look");
  Run(fighter, Fp::Point1);
  // There is no target yet, so nothing is bound and nothing has to be freed.
  EXPECT_EQ(Asked(), "");
  fighter.TargetMgr->SetTargetWithKey("", &other);
  Run(fighter, Fp::Point1, 2);
  // Two updates give one pair of calls: the bone is bound again when the target changes, not in
  // each update, and it is freed first.
  EXPECT_EQ(Asked(), "eye is free eye follows at 2 ");
  fighter.BuffMgr->Remove("look");
  EXPECT_EQ(Asked(), "eye is free ");

  Add(fighter, "look");
  // The target is known by now, so the add binds the bone without waiting for an update.
  EXPECT_EQ(Asked(), "eye follows at 2 ");
  fighter.BuffMgr->RemoveAllQuiet();  // as whoever dies loses them
  EXPECT_EQ(Asked(), "eye is free ");
}

}  // namespace
}  // namespace zarn
