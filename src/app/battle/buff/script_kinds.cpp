// Effects that call a function by name when something happens.
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_kinds.h"
#include "app/battle/buff/buff_script_mgr.h"
#include "app/battle/buff/repeat_clock.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/player/player_obj.h"
#include "framework/debug/log_tool.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

class BuffLogic_ScriptCaller : public BuffLogic {
 public:
  void Init(Ptr<Buff> owner, Fp value, const Ref<BuffLogicConf>& conf) override {
    BuffLogic::Init(owner, value, conf);
    params->Clear();
    if (conf->ParamSet) params->MergeFrom(*conf->ParamSet);
  }

 protected:
  void CallScript(const Any& context = Any()) {
    FSP_TRACK(1836);
    const Ptr<ActorBase> actor = Actor();
    if (!actor) {
      Moxa::Debug::LogTool::LogError("Temp", "BuffLogic_ScriptCaller Owner.Actor==null: " + Owner->ToString());
      return;
    }
    if (actor->Logger) actor->Logger->Log("Temp", "BuffLogic_ScriptCaller " + Conf->ScriptCall);
    BuffScriptMgr::CallWithParams(Owner, Conf->ScriptCall, params, context);
  }
  bool IsSet(std::string_view key) const { return Conf->Text(key) == "1"; }

 private:
  Ref<ParamSet> params = MakeRef<ParamSet>();  // functions keep values there
};

class BuffLogic_ScriptCallStart : public BuffLogic_ScriptCaller {
 public:
  void Start() override { CallScript(); }
  void OnRefreshOrAppending() override {
    if (IsSet("ChangeRestartCall")) CallScript();
  }
};

class BuffLogic_ScriptCallEnd : public BuffLogic_ScriptCaller {
 public:
  void Finish() override {
    const bool isEarly = Owner->TimeRemain() >= Fp::Point1;
    if (!(isEarly && IsSet("NoCallWhenEarlyEnd"))) CallScript();
  }
};

class BuffLogic_ScriptCallRepeat : public BuffLogic_ScriptCaller {
 public:
  void Start() override { clock.Start(GetOverTimeUpdateInterval(), Conf->Number("Delay")); }
  void Update(Fp time) override {
    if (!IsHeldBack() && clock.IsDueAfter(time)) CallScript();
  }

 private:
  RepeatClock clock;
};

// One call for each of the times, at most one a frame.
class BuffLogic_ScriptCallDelayed : public BuffLogic_ScriptCaller {
 public:
  void Init(Ptr<Buff> owner, Fp value, const Ref<BuffLogicConf>& conf) override {
    BuffLogic_ScriptCaller::Init(owner, value, conf);
    delays = conf->Numbers("Delay");
    callCount = 0;
  }
  void Update(Fp) override {
    if (callCount >= delays.size() || Owner->TimeEllapsed < delays[callCount]) return;
    ++callCount;
    CallScript();
  }

 private:
  List<Fp> delays;
  size_t callCount = 0;
};

class HitScriptCaller : public BuffLogic_ScriptCaller {
 protected:
  void CallAtStage(PlayerHitResultCalcStage stage, Ptr<ActorHitResult> hit) {
    using enum PlayerHitResultCalcStage;
    const std::string wanted = Conf->Text("HitStage");
    if (stage == (wanted.empty() ? PostHit : ParseEnum<PlayerHitResultCalcStage>(wanted).value_or(None))) CallScript(hit);
  }
};

class BuffLogic_ScriptCallBehit : public HitScriptCaller {
 public:
  void OnBehitStage(PlayerHitResultCalcStage stage, Ptr<ActorHitResult> hit) override { CallAtStage(stage, hit); }
};

class BuffLogic_ScriptCallHit : public HitScriptCaller {
 public:
  void OnHitStage(PlayerHitResultCalcStage stage, Ptr<ActorHitResult> hit) override { CallAtStage(stage, hit); }
};

class BuffLogic_ScriptCallOnKill : public BuffLogic_ScriptCaller {
 public:
  void OnKill(Ptr<PlayerObj> killed) override { CallScript(killed); }
};

class BuffLogic_ScriptCallHpChange : public BuffLogic_ScriptCaller {
 public:
  void OnHpChange(Fp delta) override {
    if ((delta > Fp::Zero && IsSet("Up")) || (delta < Fp::Zero && IsSet("Down"))) CallScript();
  }
};

}  // namespace

void AddScriptKinds(BuffKindTable& kinds) {
  using Type = BuffLogicType;
  using enum BuffLogicFlag;

  kinds.Add<BuffLogic_ScriptCallStart, ScriptCall>(Type::ScriptCallStart).TakesAll();
  kinds.Add<BuffLogic_ScriptCallEnd, ScriptCall>(Type::ScriptCallEnd).TakesAll();
  kinds.Add<BuffLogic_ScriptCallRepeat, ScriptCall | Update>(Type::ScriptCallRepeat).TakesAll();
  kinds.Add<BuffLogic_ScriptCallBehit, ScriptCall | BehitProc>(Type::ScriptCallOnBehit).TakesAll();
  kinds.Add<BuffLogic_ScriptCallHit, ScriptCall | HitProc>(Type::ScriptCallOnHit).TakesAll();
  kinds.Add<BuffLogic_ScriptCallDelayed, ScriptCall>(Type::ScriptCallDelayed).TakesAll();
  kinds.Add<BuffLogic_ScriptCallOnKill, ScriptCall | KillProc>(Type::ScriptCallOnKill).TakesAll();
  kinds.Add<BuffLogic_ScriptCallHpChange, ScriptCall | HpChangeProc>(Type::ScriptCallHpChange).TakesAll();
}

}  // namespace zarn
