/*
 * Runs a status effect from its setup to its end. InitWithConfig takes the parameters, sets one
 * layer of time and strength and makes the logics; Start sets them going, Update drops layers that
 * have run out, and Terminate finishes the logics and clears the layers. The strength of the
 * layers and the stack together give each logic its value. LogicList and Config->LogicArray share
 * their indices, which every step that renews a value relies on.
 */
#include "app/battle/buff/buff.h"

#include <algorithm>

#include "app/battle/actor/actor_base.h"
#include "app/battle/buff/buff_logic.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/buff/buff_tags.h"
#include "app/battle/player/player_obj.h"
#include "engine/core/format.h"
#include "framework/debug/log_tool.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

Buff::Buff() = default;
Buff::~Buff() = default;

// ---- What it is

Ptr<PlayerObj> Buff::RootCaster() const {
  const Ptr<ActorBase> caster = Caster();
  if (!caster) return {};
  const Ptr<ActorBase> root = caster->RootCaster();
  const Ptr<PlayerObj> player = root ? root->AsPlayer() : nullptr;
  // A root that is no player does not count; then the caster himself is taken, or null if he is
  // none either.
  return player ? player : caster->AsPlayer();
}

uint32_t Buff::LogicFlags() const { return Config ? Config->LogicFlags : 0; }
std::string Buff::Idx() const { return Config ? Config->Idx : std::string(); }
std::string Buff::GetTextFlyIcon() const { return Config->DisplayConf.TextFlyIcon; }

int32_t Buff::MaxStack() const { return ParamSet->GetI("OverrideMaxStack", Config->MaxStack); }

int32_t Buff::StackOrCoexistLayerCount() const {
  return Config->AddReplaceType == BuffAddReplaceType::CoExist ? CoexistLayerCount() : Stack();
}

std::string Buff::ToString() const {
  if (Destroyed) return "Buff " + Idx() + ", Destroyed";
  const auto time = static_cast<float>(TimeEllapsed), duration = static_cast<float>(Duration());
  if (Config && Config->AddReplaceType == BuffAddReplaceType::CoExist) {
    return Format("Buff {0},{1},时间{2:F2}/{3:F2},强度{4:F4},共存层数{5}", Idx(), Config->Name, time, duration,
                  static_cast<float>(Strength()), CoexistLayerCount());
  }
  return Format("Buff {0},{1},时间{2:F2}/{3:F2},强度{4},层数{5}", Idx(), Config ? Config->Name : "", time, duration,
                Strength(), Stack());
}

// ---- Its life

void Buff::InitWithConfig(Ptr<BuffMgr> owner, const Ref<BuffConfig>& config, const BuffStartParam& param) {
  Owner = owner;
  Actor = owner->Owner;
  Config = config;
  StartParam = param;
  // A pooled buff may still hold logics of its last use, and CreateLogics only appends.
  ReleaseLogics();
  Destroyed = false;
  Source.clear();
  TimeEllapsed = {};
  m_effList.clear();
  if (!Config) return;
  TagMask = Config->TagMask;
  TakeStartParams();
  // Has to come before CreateLogics, because the values of the logics are multiplied by the
  // strength that is cached here.
  ClearAndSetCoexistLayer({}, param.Duration, param.StrengthInit);
  OverrideBuffLogicDamageInterval = ParamSet->GetFp("OverrideBuffLogicDamageInterval");
  CreateLogics();
}

void Buff::TakeStartParams() {
  if (!ParamSet) ParamSet = MakeRef<zarn::ParamSet>();
  // Clearing it would empty the very set that is to be merged.
  if (StartParam.ParamSet == ParamSet) return;  // a script has added the buff anew with its own parameters
  ParamSet->Clear();
  ParamSet->MergeFrom(StartParam.ParamSet);
}

void Buff::Start() {
  FSP_TRACK(380, UniqueAutoId);
  TimeEllapsed = {};
  Destroyed = false;
  if (!Config) return;
  ForEachLogic([](BuffLogic& logic, size_t) { logic.Start(); });
  StartEffects();
  PlayCues();
}

bool Buff::Update(Fp dt) {
  TimeEllapsed = Fp::FastAdd(TimeEllapsed, dt);
  const size_t layerCount = m_Layers.size();
  // A layer that finishes at 5 still counts at exactly 5 and goes with the first update after
  // that.
  if (!Destroyed) std::erase_if(m_Layers, [&](const auto& layer) { return layer.FinishTime() < TimeEllapsed; });
  // Leaves before the strength is calculated again, which would make it 0, so the logics keep
  // their last values until they finish.
  if (m_Layers.empty()) return true;

  const bool hasChanged = m_Layers.size() < layerCount;
  if (hasChanged) {
    // The duration needs no renewal, since the layer that ends last is among those left.
    m_curStrengthCached = RecalculateStrength();
    InitLogicsAgain();
  }
  ForEachLogic([&](BuffLogic& logic, size_t) { logic.Update(dt); });
  MoveEffects();
  return hasChanged;
}

void Buff::Terminate(bool finishLogic) {
  FSP_TRACK(381, UniqueAutoId, finishLogic);
  if (!Actor || Destroyed) return;
  const Ref<Buff> self(this);  // whatever ends with it may end its manager, too
  // Set before the logics finish, so that a call back into Terminate stops at the test above and
  // the buff does not end twice.
  Destroyed = true;
  if (finishLogic) ForEachLogic([](BuffLogic& logic, size_t) { logic.Finish(); });
  ReleaseLogics();
  StopEffects();
  StartFinishEffects();
  m_Layers.clear();
}

// Unlike Terminate it neither finishes the logics nor touches effects and layers, so IsEnded can
// still be false afterwards.
void Buff::ForceMarkDestroy() {
  Destroyed = true;
  ReleaseLogics();
}

// ---- Strength, stack and time

Fp Buff::RecalculateStrength() const {
  if (m_Layers.empty()) return {};
  // Strengths of 2, 3 and 5 give 10 as a sum, 5 as the maximum and 2 as the minimum.
  Fp strength = m_Layers[0].Strength;
  for (size_t i = 1; i < m_Layers.size(); ++i) {
    const Fp other = m_Layers[i].Strength;
    switch (Config->CoexistStrCalcType) {
      case BuffCoexistStrengthType::SumStrength: strength += other; break;
      case BuffCoexistStrengthType::MaxStrength: strength = other > strength ? other : strength; break;
      case BuffCoexistStrengthType::MinStrength: strength = other < strength ? other : strength; break;
    }
  }
  return strength;
}

void Buff::RefreshCachedValues() {
  m_curStrengthCached = RecalculateStrength();
  m_curDurationCached = {};
  for (const BuffLayerWithTime& layer : m_Layers) {
    if (layer.FinishTime() > m_curDurationCached) m_curDurationCached = layer.FinishTime();
  }
}

void Buff::OnRefreshOrAppending(const BuffStartParam& param, Fp timeEllapsed) {
  FSP_TRACK(382, UniqueAutoId, param.Duration, param.StrengthInit, param.Stack);
  if (Destroyed || !Actor) return;
  TimeEllapsed = timeEllapsed;
  StartParam = param;
  if (!Config) return;
  TakeStartParams();
  // The values use the cached strength, which param does not change here; a new strength has to be
  // put into the layers beforehand.
  ForEachLogic([this](BuffLogic& logic, size_t index) {
    InitLogic(logic, index);
    logic.OnChangeValue();
    logic.OnRefreshOrAppending();
  });
}

// The logics are not told of the new strength; they get it the next time their values are renewed.
void Buff::ClearAndSetCoexistLayer(Fp startTime, Fp duration, Fp strength) {
  m_Layers = {BuffLayerWithTime(startTime, duration, strength)};
  RefreshCachedValues();
}

void Buff::AppendCoexistLayer(Fp duration, Fp strength) {
  if (Destroyed) return;
  // Lets the new layer end with the buff's own duration: at 4 of 10 seconds it gets 6, whatever
  // was asked for.
  if (Config->CoexistTimeType == BuffCoexistTimeType::FixedDuration) duration = StartParam.Duration - TimeEllapsed;
  // When all places are taken, the weakest layer gives way, but only to a stronger one. With a
  // maximum of 2 and layers of 2 and 3, a new 3 replaces the 2, while a new 2 changes nothing. The
  // test for an empty list matters for a maximum of 0, where there is no weakest layer.
  if (m_Layers.Count() >= MaxStack() && !m_Layers.empty()) {
    const auto weakest = std::ranges::min_element(m_Layers, {}, &BuffLayerWithTime::Strength);
    if (!(strength > weakest->Strength)) return;
    m_Layers.erase(weakest);
  }
  m_Layers.emplace_back(TimeEllapsed, duration, strength);
  RefreshCachedValues();
  InitLogicsAgain();
}

void Buff::ChangeStrength(Fp strength) {
  FSP_TRACK(383, UniqueAutoId, strength);
  if (Destroyed) return;
  // Coexisting layers each have their own strength, which a single value would wipe out.
  if (Config->AddReplaceType == BuffAddReplaceType::CoExist) {
    Moxa::Debug::LogTool::LogError("GamePlay", "Buff.ChangeStrength on coexist type: " + Idx());
    return;
  }
  StartParam.StrengthInit = strength;
  if (!m_Layers.empty()) m_Layers = {BuffLayerWithTime(TimeEllapsed, StartParam.Duration, strength)};
  m_curStrengthCached = RecalculateStrength();
  ChangeLogicValues();
}

void Buff::ChangeStack(int32_t stack) {
  FSP_TRACK(384, UniqueAutoId, stack);
  if (Destroyed) return;
  // The stack is taken as given; MaxStack is not applied here.
  StartParam.Stack = stack;
  ChangeLogicValues();
}

// ---- Its effects

// They may end the buff, and so let go of the list.
template <class Act> void Buff::ForEachLogic(const Act& act) {
  for (size_t i = 0; i < LogicList.size(); ++i) {
    // The Ref keeps the logic alive through its own call even if the list lets go of it. The size
    // is read anew each round, so the loop stops once the list has been emptied.
    const Ref<BuffLogic> logic = LogicList[i];
    if (logic) act(*logic, i);
  }
}

Fp Buff::LogicValue(const BuffLogicConf& conf) const {
  // A constant of 10, 5 for each stack, 3 stacks and a strength of 2 give (10 + 15) * 2 = 50.
  return (conf.ValueConstFp + conf.ValueAddForStackFp * StartParam.Stack) * m_curStrengthCached;
}

void Buff::InitLogic(BuffLogic& logic, size_t index) {
  const Ref<BuffLogicConf>& conf = Config->LogicArray[index];
  logic.Init(this, LogicValue(*conf), conf);
}

void Buff::InitLogicsAgain() {
  ForEachLogic([this](BuffLogic& logic, size_t index) {
    InitLogic(logic, index);
    logic.OnChangeValue();
  });
}

void Buff::ChangeLogicValues() {
  ForEachLogic([this](BuffLogic& logic, size_t index) {
    // Only the value is replaced, whereas InitLogicsAgain runs the whole Init of each logic again.
    logic.Value = LogicValue(*Config->LogicArray[index]);
    logic.OnChangeValue();
  });
}

void Buff::CreateLogics() {
  for (size_t i = 0; i < Config->LogicArray.size(); ++i) {
    const Ref<BuffLogic> logic = BuffLogicFactory::CreateBuffLogic(Config->LogicArray[i]->Type);
    if (logic) InitLogic(*logic, i);
    // Null goes in as well, or the later logics would be paired with the wrong entries.
    LogicList.push_back(logic);
  }
}

void Buff::ReleaseLogics() {
  // The list is emptied before the first logic goes back to its pool, so a nested call finds
  // nothing to release twice.
  const List<Ref<BuffLogic>> released = std::exchange(LogicList, {});
  for (const Ref<BuffLogic>& logic : released) {
    if (logic) logic->Pool->ReleaseLogic(logic);
  }
}

// ---- Tags

uint64_t Buff::TagMaskByTagName(const std::string& names) { return BuffTagAsset::GetTagGroup()->TagMaskByTagName(names); }

List<std::string> Buff::TagNamesByTagMask(uint64_t mask) { return BuffTagAsset::GetTagGroup()->TagNamesByTagMask(mask); }

namespace {

struct ElementTag {
  const char* name;
  EAttrElementType element;
};

// In this order: the first one decides for a buff with several.
constexpr ElementTag elementTags[] = {
    {"fire", EAttrElementType::Fire},   {"elec", EAttrElementType::Thunder}, {"poison", EAttrElementType::Poison},
    {"ice", EAttrElementType::Ice},     {"dark", EAttrElementType::Dark},    {"light", EAttrElementType::Light},
    {"blade", EAttrElementType::Blade},
};

}  // namespace

EAttrElementType Buff::ElementByTagName(const std::string& name) {
  // Takes a single name in exactly this spelling: "fire" gives Fire, but "Fire" gives None.
  for (const ElementTag& tag : elementTags) {
    if (tag.name == name) return tag.element;
  }
  return EAttrElementType::None;
}

EAttrElementType Buff::ElementByTagMask(uint64_t mask) {
  for (const ElementTag& tag : elementTags) {
    // The bits belong to the tag asset and not to this table, so each name is looked up anew.
    if ((TagMaskByTagName(tag.name) & mask) != 0) return tag.element;
  }
  return EAttrElementType::None;
}

}  // namespace zarn
