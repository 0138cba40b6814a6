// Effects on how actors with a skeleton are shown. All others are left alone.
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/view/actor_visual_skelda.h"
#include "app/battle/buff/buff_kinds.h"
#include "app/battle/player/actor_target_mgr.h"
#include "engine/anim/skeleton/skeleton_animation.h"
#include "engine/core/text.h"
#include "framework/debug/log_tool.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

// Yields null for a buff without an actor, so callers test the result before they use it.
Ptr<ActorVisualSkelda> ViewOf(const BuffLogic& logic) {
  return logic.Actor() ? Cast<ActorVisualSkelda>(logic.Actor()->Renderer()) : nullptr;
}

// Changes the skeleton for as long as the buff lasts. A buff that is dropped without its end leaves nothing behind
// either: the body may serve another actor next.
class SkeletalLogic : public BuffLogic {
 public:
  // The flag is set before Show and whatever Show achieves. Undo therefore also runs when there
  // was no view or target, and each Undo has to cope with nothing having been applied.
  void Start() override {
    isShown = true;
    Show();
  }
  // The flag is cleared before Undo is called, so a Finish followed by OnRecycle undoes the effect
  // once, and a buff that never started undoes nothing.
  void Finish() override {
    if (std::exchange(isShown, false)) Undo();
  }
  void OnRecycle() override {
    // Comes before the base class recycles, because Undo still reads the actor and, in some kinds,
    // Conf.
    Finish();
    BuffLogic::OnRecycle();
  }

 protected:
  virtual void Show() = 0;
  virtual void Undo() = 0;

 private:
  bool isShown = false;
};

// The skeleton moves on whole, also where nobody sees it.
class BuffLogic_SkeldaForceUpdate : public SkeletalLogic {
  void Show() override {
    if (const auto view = ViewOf(*this)) handle = view->OverwriteUpdateMode(SkeletonUpdateMode::FullUpdate);
  }
  // The exchange leaves an empty handle in the member, so a later use of this object does not
  // start with an old override.
  void Undo() override { std::exchange(handle, {}).Cancel(); }

  ActorVisualSkelda::UpdateOverrideHandle handle;
};

// Start and end go through the same Play, so both address the track that Conf names. The view is
// looked up anew each time and not kept.
class BuffLogic_SkeldaSubAnimation : public SkeletalLogic {
  void Show() override { Play(Conf->Text("Animation Name"), true); }
  void Undo() override { Play({}, false); }

  void Play(const std::string& name, bool loops) {
    if (const auto view = ViewOf(*this)) view->SetMixAnimation(Conf->Int("Track Index"), name, loops);
  }
};

// A track stands where a curve of the current action says.
class BuffLogic_SkeldaCustomUpdate : public BuffLogic {
 public:
  void Update(Fp) override {
    if (!Actor()) return;
    const Fp value = Actor()->ActionMgr->GetCurveValue(Conf->Text("Curve Name"), Fp::Zero);
    // The curve value is scaled first and turned into a float last: a value of 0.5 with a scale of
    // 2 puts the track at time 1.
    const float time = PvpDefine::GetFloatSafe(value * Conf->Number("Curve Value Scale"));
    const auto view = ViewOf(*this);
    const Ptr<SkeletonTracks> tracks = view && view->SkeletonAnim ? view->SkeletonAnim->tracks() : nullptr;
    const int32_t track = Conf->Int("Track Index");
    // The index is compared with the track count before the track is asked for, and a track with
    // nothing playing is left alone.
    const auto entry = tracks && track < tracks->trackCount() ? tracks->GetCurrent(track) : nullptr;
    if (!entry) return;
    entry->trackTime = time;
    // With a scale of 0 the track does not advance by itself, so its time comes from the curve
    // alone.
    entry->timeScale = 0;
    entry->loop = Conf->Int("Loop") == 1;
  }
};

// A bone follows the actor's target.
class BuffLogic_SkeldaBindFollowTarget : public SkeletalLogic {
 public:
  void Init(Ptr<Buff> owner, Fp value, const Ref<BuffLogicConf>& conf) override {
    BuffLogic::Init(owner, value, conf);
    const std::string name = conf->Text("ActorBindPos");
    const std::optional<ActorBindPos> named = ParseEnum<ActorBindPos>(name);
    // An empty name is allowed and leaves no place, so Bind uses the transform of the target's
    // object. An unknown name is logged and leaves place as it was, which is empty after
    // OnRecycle.
    if (named || name.empty()) place = named;
    else Moxa::Debug::LogTool::LogError("BuffLogic", "ActorBindPos 参数错误，无法转换 => " + name);
  }
  void Update(Fp) override {
    const Ptr<ActorBase> wanted = WantedTarget();
    if (wanted == target) return;
    // Bindings are removed by BoneName alone, and the old and new one share that name. Undone
    // after Bind, the new binding would go instead.
    Undo();
    Bind(wanted);
  }
  void OnRecycle() override {
    // The base goes first because its Undo may still be due. After that place must be emptied,
    // since Init does not touch it when the name is unknown.
    SkeletalLogic::OnRecycle();
    target = nullptr;
    place.reset();
  }

 private:
  Ptr<ActorBase> WantedTarget() const {
    return Actor() && Actor()->TargetMgr ? Actor()->TargetMgr->GetDefaultTarget() : nullptr;
  }
  void Bind(const Ptr<ActorBase>& wanted) {
    if (!wanted) return;
    const auto view = ViewOf(*this);
    if (!view) return;
    const std::string bone = Conf->Text("BoneName");
    const Vector3 offset = PvpDefine::GetVec2Safe(Conf->Pair("Offset"));
    const float maxSpeed = PvpDefine::GetFloatSafe(Conf->Number("MaxSpeed", 99999999));
    const bool alsoUnseen = EqualsIgnoreCase(Conf->Text("UpdateOutofScene"), "true");
    const Ptr<GameObject> object = wanted->gameObject();
    // With a place the view gets the actor itself and the place on it; otherwise it gets a plain
    // transform, or null if the target has no object.
    if (place) view->BindFollowData(bone, wanted, *place, offset, maxSpeed, alsoUnseen);
    else view->BindFollowData(bone, object ? &object->transform() : nullptr, offset, maxSpeed, alsoUnseen);
    // Set only once the binding is made. If there was no view, a new target still differs from
    // this one and the next Update tries again.
    target = wanted;
  }
  void Show() override { Bind(WantedTarget()); }
  void Undo() override {
    if (const auto view = ViewOf(*this)) view->UnBindFollowData(Conf->Text("BoneName"));
  }

  Ptr<ActorBase> target;
  std::optional<ActorBindPos> place;
};

}  // namespace

// Each list holds the keys that the class reads from Conf, spelled alike in both places.
// BuffLogic_SkeldaForceUpdate reads none and so has no list.
void AddSkeletalKinds(BuffKindTable& kinds) {
  using Type = BuffLogicType;

  kinds.Add<BuffLogic_SkeldaBindFollowTarget>(Type::SkeldaBindFollowTarget)
      .Takes({"ActorBindPos", "BoneName", "Offset", "MaxSpeed", "UpdateOutofScene"});
  kinds.Add<BuffLogic_SkeldaForceUpdate>(Type::SkeldaForceUpdate);
  kinds.Add<BuffLogic_SkeldaSubAnimation>(Type::SkeldaSubAnimation).Takes({"Animation Name", "Track Index"});
  kinds.Add<BuffLogic_SkeldaCustomUpdate>(Type::SkeldaCustomUpdate)
      .Takes({"Curve Name", "Curve Value Scale", "Track Index", "Loop"});
}

}  // namespace zarn
