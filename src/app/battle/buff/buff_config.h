#pragma once

#include <optional>
#include <string>
#include <unordered_map>

#include "app/battle/values.h"
#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"
#include "engine/core/number.h"
#include "engine/core/type.h"
#include "math/physics/layer_helper.h"
#include "math/support/param_set_for_serialize.h"

namespace zarn {

// One thing that a buff does.
class BuffLogicConf : public Object {
 public:
  BuffLogicType Type{};
  Fp ValueConstFp, ValueAddForStackFp;
  Fp OverTimeUpdateIntervalFp = Fp::Point5;
  bool OnlyUpdateWhenBattleRun = false;
  std::string ScriptCall;
  std::optional<GamePlay::ParamSetForSerialize> ParamSet;

  PROPERTY uint32_t LogicFlags() const;  // those of its kind
  Ref<BuffLogicConf> Clone() const { return MakeRef<BuffLogicConf>(*this); }

  // Parameters of its own; a missing set has none.
  HIDDEN std::string Text(std::string_view key) const;
  HIDDEN int32_t Int(std::string_view key, int32_t otherwise = 0) const;
  HIDDEN Fp Number(std::string_view key, Fp otherwise = {}) const;
  HIDDEN List<std::string> Names(std::string_view key) const;  // between commas
  HIDDEN List<Fp> Numbers(std::string_view key) const;         // likewise, 0 for what is none
  HIDDEN Fp2 Pair(std::string_view key) const;                 // two numbers, zero for all else
  // By name or number, the first member for all other texts. A missing one is `otherwise`.
  template <class E> HIDDEN E Enum(std::string_view key, E otherwise = {}) const {
    const std::string text = Text(key);
    if (text.empty()) return otherwise;
    return ParseEnum<E>(text).value_or(static_cast<E>(ParseInt(text).value_or(0)));
  }
};

// A visual effect of a buff.
class BuffAddEffectConf : public Object {
 public:
  std::string Res;
  ActorBindPos BindPos = ActorBindPos::Origin;
  Vector2 Offset;
  float Scale = 1;
  bool FitRole = false;  // grows with the actor
  LayerHelper::ESortingLayer Layer = LayerHelper::ESortingLayer::MidActor;
  ActorEffectDirType BindDirType = ActorEffectDirType::None;
  bool BindPosEveryFrame = false;
  int32_t ValidBuffStackMin = 0, ValidBuffStackMax = 99999;
  BuffEffectPlayTime StartTimeType = BuffEffectPlayTime::Start;

  Ref<BuffAddEffectConf> Clone() const { return MakeRef<BuffAddEffectConf>(*this); }
};

// What a kind of buff is. Shared by all buffs of that kind.
class BuffConfig : public Object {
 public:
  std::string Idx, Name;
  BuffAddReplaceType AddReplaceType = BuffAddReplaceType::AddStack;
  BuffTimeOPOnReplace TimeReplaceType = BuffTimeOPOnReplace::KeepTime;
  BuffCoexistStrengthType CoexistStrCalcType = BuffCoexistStrengthType::SumStrength;
  BuffCoexistTimeType CoexistTimeType = BuffCoexistTimeType::Combine;
  int32_t MaxStack = 1;              // and of layers, when these coexist
  int32_t AllowAddToInvincipal = 2;  // the highest level of a target that lets the buff and its HP changes through
  float MaxArmorLevel = 999;         // for authoring only
  Fp MaxArmorLevelFp = 999;
  bool SkinReplaceEffect = false;
  List<Ref<BuffLogicConf>> LogicArray;
  BuffStopCond StopCond;
  List<Ref<BuffAddEffectConf>> AddEffects;
  bool StackRefreshEffect = false;
  BuffDamageNumberShowMode DamageNumberMode = BuffDamageNumberShowMode::Show;
  BuffUIDisplayConf DisplayConf;
  List<std::string> AudioCue;
  ActorDieEffectAndPrior DieEffect;
  std::string Tags;  // several with commas
  UNSAVED uint32_t LogicFlags = 0;  // those of all entries
  UNSAVED uint64_t TagMask = 0;

  void InitLogicFlags();
  void InitTagMask();
  Ref<BuffConfig> Clone() const;  // always refused
};

class BuffConfigAsset : public DataAsset {
 public:
  List<Ref<BuffConfig>> BuffList;

  static Ptr<BuffConfigAsset> LoadConfigAsset();  // none when it is missing
  Ref<BuffConfig> operator[](const std::string& idx) const;
  Ref<BuffConfig> AddNewConfig() const;  // for authoring: not in the list yet
};

// All buffs of the game by id.
class BuffConfigMgr : public Object {
 public:
  HIDDEN std::unordered_map<std::string, Ref<BuffConfig>> m_BuffConfMap;
  List<Ref<BuffConfigAsset>> m_AssetList;  // kept loaded

  PROPERTY static Ptr<BuffConfigMgr> Instance();
  static void ClearCache();
  void ReloadConf(bool force);
  Ref<BuffConfig> Find(const std::string& idx) const;

  HIDDEN void TakeConfigs(const BuffConfigAsset& asset);  // of each id the first

 private:
  static inline Ref<BuffConfigMgr> s_Instance;
};

}  // namespace zarn
