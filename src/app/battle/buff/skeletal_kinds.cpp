// Effects on how actors with a skeleton are shown. All others are left alone.
#include "app/battle/actor/actor_base.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/buff/buff_hooks.h"
#include "app/battle/buff/buff_kinds.h"
#include "app/battle/player/actor_target_mgr.h"
#include "engine/core/text.h"
#include "framework/debug/log_tool.h"
#include "math/support/online_hooks.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

// Calls a hook for the actor's view, if it has one.
template <class R, class... P, class... A>
R AskView(const BuffLogic& logic, const std::function<R(ActorVisualBase&, P...)>& hook, A&&... arguments) {
  const Ptr<ActorVisualBase> view = logic.Actor() ? logic.Actor()->Renderer() : nullptr;
  return view ? Ask(hook, *view, std::forward<A>(arguments)...) : R();
}

// The skeleton moves on whole, also where nobody sees it.
class BuffLogic_SkeldaForceUpdate : public BuffLogic {
 public:
  void Start() override { handle = AskView(*this, buffHooks.forceFullUpdate); }
  void Finish() override { AskView(*this, buffHooks.cancelFullUpdate, std::exchange(handle, 0)); }

 private:
  uint32_t handle = 0;
};

class BuffLogic_SkeldaSubAnimation : public BuffLogic {
 public:
  void Start() override { Play(Conf->Text("Animation Name"), true); }
  void Finish() override { Play({}, false); }

 private:
  void Play(const std::string& name, bool loops) {
    AskView(*this, buffHooks.setMixAnimation, Conf->Int("Track Index"), name, loops);
  }
};

// A track stands where a curve of the current action says.
class BuffLogic_SkeldaCustomUpdate : public BuffLogic {
 public:
  void Update(Fp) override {
    if (!Actor()) return;
    const Fp value = Actor()->ActionMgr->GetCurveValue(Conf->Text("Curve Name"), Fp::Zero);
    const float time = PvpDefine::GetFloatSafe(value * Conf->Number("Curve Value Scale"));
    AskView(*this, buffHooks.holdTrack, Conf->Int("Track Index"), time, Conf->Int("Loop") == 1);
  }
};

// A bone follows the actor's target.
class BuffLogic_SkeldaBindFollowTarget : public BuffLogic {
 public:
  void Init(Ptr<Buff> owner, Fp value, const Ref<BuffLogicConf>& conf) override {
    BuffLogic::Init(owner, value, conf);
    const std::string name = conf->Text("ActorBindPos");
    const std::optional<ActorBindPos> named = ParseEnum<ActorBindPos>(name);
    if (named || name.empty()) place = named;
    else Moxa::Debug::LogTool::LogError("BuffLogic", "ActorBindPos 参数错误，无法转换 => " + name);
  }
  void Start() override { Bind(WantedTarget()); }
  void Update(Fp) override {
    const Ptr<ActorBase> wanted = WantedTarget();
    if (wanted == target) return;
    Unbind();
    Bind(wanted);
  }
  void Finish() override { Unbind(); }
  void OnRecycle() override {
    BuffLogic::OnRecycle();
    target = nullptr;
    place.reset();
  }

 private:
  Ptr<ActorBase> WantedTarget() const {
    return Actor() && Actor()->TargetMgr ? Actor()->TargetMgr->GetDefaultTarget() : nullptr;
  }
  void Bind(const Ptr<ActorBase>& wanted) {
    if (!wanted) return;
    const BoneFollow follow{
        .Bone = Conf->Text("BoneName"),
        .Target = wanted,
        .Place = place,
        .Offset = PvpDefine::GetVec2Safe(Conf->Pair("Offset")),
        .MaxSpeed = PvpDefine::GetFloatSafe(Conf->Number("MaxSpeed", 99999999)),
        .AlsoUnseen = EqualsIgnoreCase(Conf->Text("UpdateOutofScene"), "true"),
    };
    if (AskView(*this, buffHooks.bindBone, follow)) target = wanted;
  }
  void Unbind() { AskView(*this, buffHooks.unbindBone, Conf->Text("BoneName")); }

  Ptr<ActorBase> target;
  std::optional<ActorBindPos> place;
};

}  // namespace

void AddSkeletalKinds(BuffKindTable& kinds) {
  using Type = BuffLogicType;

  kinds.Add<BuffLogic_SkeldaBindFollowTarget>(Type::SkeldaBindFollowTarget).Takes({"ActorBindPos", "BoneName", "Offset", "MaxSpeed", "UpdateOutofScene"});
  kinds.Add<BuffLogic_SkeldaForceUpdate>(Type::SkeldaForceUpdate);
  kinds.Add<BuffLogic_SkeldaSubAnimation>(Type::SkeldaSubAnimation).Takes({"Animation Name", "Track Index"});
  kinds.Add<BuffLogic_SkeldaCustomUpdate>(Type::SkeldaCustomUpdate).Takes({"Curve Name", "Curve Value Scale", "Track Index", "Loop"});
}

}  // namespace zarn
