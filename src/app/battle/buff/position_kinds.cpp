// Effects that lead an actor somewhere, each frame anew.
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_kinds.h"
#include "app/battle/buff/ring_buffer.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/i_input.h"
#include "engine/scene/game_object.h"
#include "engine/scene/transform.h"
#include "fixed/fp_math.h"
#include "framework/debug/log_tool.h"
#include "math/physics/transform_fixed.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

// Holds the actor at a point, or on a leash of the value's length, which lets it rise and fall.
class BuffLogic_ConstrainXZ : public BuffLogic {
 public:
  void Start() override {
    startPos = Actor()->PositionFp();
    offset = {};
    if (!Conf->ParamSet) return;
    offset.x = Draw("RandomX");
    offset.y = Draw("RandomY");
  }
  void Update(Fp) override {
    ActorBase& actor = *Actor();
    if (actor.Attr->GetResistance(ActorAttrResistance::FixPosition)) return;
    const bool followsCaster = Conf->Text("ConstrainToCaster") == "1";
    if (followsCaster && !Owner->Caster()) return;
    const Fp2 point = followsCaster ? Owner->Caster()->PositionFp() + offset : startPos;
    ActorPosition& position = *actor.ActorPosition;
    const Fp2 away = actor.PositionFp() + position.UnAppliedAccumulatedMoveInCurFrame() - point;
    if (Value <= Fp::Zero) return position.AddMove(-away);
    const Fp distance = MathFp::abs(away.x);
    if (distance > Value) position.AddMove({away.x * -((distance - Value) / distance), Fp::Zero});
  }

 private:
  Fp Draw(const char* key) const {
    const Fp2 range = Conf->Pair(key);
    return BattleUtils::RandomRange(range.x, range.y);
  }

  Fp2 startPos, offset;
};

// Carries the actor along with something in the scene.
class BuffLogic_BindToTransform : public BuffLogic {
 public:
  void Start() override {
    target = nullptr;
    fixedTarget = nullptr;
    const Any bound = Owner->ParamSet->Get("BindTarget");
    if (bound.IsLike(Any::Kind::Object)) target = Cast<Transform>(bound.ToObject());
    if (!target) return;
    const Fp2 position = Actor()->PositionFp();
    localPosition = target->InverseTransformPoint({static_cast<float>(position.x), static_cast<float>(position.y), 0});
    if (PvpDefine::IsOnlineMode()) StartOnline();
  }
  void Update(Fp) override {
    if (!target) return;
    if (PvpDefine::IsOnlineMode()) return FollowOnline();
    const Vector3 position = target->TransformPoint(localPosition);
    Actor()->SetPositionFp({Fp(position.x), Fp(position.y)});
  }

 private:
  static Fp2 Flat(Fp3 position) { return {position.x, position.y}; }

  void StartOnline() {
    fixedTarget = target->gameObject().GetComponent<TransformFixed>();
    if (!fixedTarget) return Moxa::Debug::LogTool::LogWarning("Buff", "缺少组件 " + target->gameObject().name());
    lastPosition = Flat(fixedTarget->globalPos);
  }
  void FollowOnline() {
    if (!fixedTarget) return;
    const Fp2 position = Flat(fixedTarget->globalPos);
    Actor()->SetPositionFp(Actor()->PositionFp() + position - lastPosition);
    lastPosition = position;
  }

  Ptr<Transform> target;
  Vector3 localPosition;
  Ptr<TransformFixed> fixedTarget;  // all clients of an online battle see it at the same place
  Fp2 lastPosition;
};

// The actor does what its caster did a while ago.
class BuffLogic_DelayCopyCasterActionAndPos : public BuffLogic {
 public:
  void Init(Ptr<Buff> owner, Fp value, const Ref<BuffLogicConf>& conf) override {
    BuffLogic::Init(owner, value, conf);
    delay = owner->ParamSet->GetFp("DelaySec");
    if (delay <= Fp::Zero) delay = conf->Number("DelaySec");
    lastActionId = 0;
  }
  void Start() override {
    constexpr int32_t least = 4;  // for short delays
    frames = RingBuffer<Frame>(std::max(least, 2 * static_cast<int32_t>(MathFp::ceil(delay / recordInterval))), true);
    Record();
  }
  void Update(Fp time) override {
    sinceRecord += time;
    if (sinceRecord >= recordInterval) Record();
    if (frames.Count() >= 2) Replay(frames.GetFromHead(0), frames.GetFromHead(1));
  }
  void Finish() override {
    if (Actor() && Actor()->Input) Actor()->Input->ClearSafe();
  }

 private:
  struct Frame {
    Fp time;  // of the buff
    Fp2 position;
    std::string action;
    int32_t actionId = 0;
    Fp dir, inputX;
  };

  void Record() {
    sinceRecord = {};
    const Ptr<ActorBase> caster = Owner->Caster();
    if (!caster || !caster->ActionMgr) return;
    const Fp now = Owner->TimeEllapsed;
    if (frames.Count() > 0 && frames.GetFromHead(frames.Count() - 1).time >= now) frames.Clear();  // begun anew
    frames.Put({now, caster->PositionFp(), caster->ActionMgr->CurrentActionName(), caster->ActionMgr->ActionChangeAutoId,
                caster->DirFp(), caster->Input ? caster->Input->GetMoveDirSimple().x : Fp()});
  }
  void Replay(const Frame& from, const Frame& to) {
    const Fp now = Owner->TimeEllapsed - delay;
    if (now < from.time) return;
    const Fp part = (now - from.time) / (to.time - from.time);
    ActorBase& actor = *Actor();
    if (lastActionId < from.actionId) {
      lastActionId = from.actionId;
      if (actor.ActionMgr) actor.ActionMgr->ChangeAction(from.action);
    }
    actor.SetPositionFp(from.position + (to.position - from.position) * Fp2(part, part));
    actor.SetDirFp(from.dir);
    if (actor.Input) actor.Input->ForceSetMoveDir({from.inputX, Fp::Zero});
    if (part >= Fp::One) frames.PopHead();
  }

  static constexpr Fp recordInterval = Fp::Point05;

  RingBuffer<Frame> frames;
  Fp delay, sinceRecord;
  int32_t lastActionId = 0;
};

}  // namespace

void AddPositionKinds(BuffKindTable& kinds) {
  using Type = BuffLogicType;

  kinds.Add<BuffLogic_ConstrainXZ, BuffLogicFlag::Update>(Type::ConstrainXZ)
      .Takes({"ConstrainToCaster", "RandomX", "RandomY"});
  kinds.Add<BuffLogic_BindToTransform, BuffLogicFlag::Update>(Type::BindToTransform);
  kinds.Add<BuffLogic_DelayCopyCasterActionAndPos>(Type::DelayCopyCasterActionAndPos).Takes({"DelaySec"});
}

}  // namespace zarn
