/*
 * Keeps the state of one status effect: its configuration, the parameters it was added with, its
 * layers of time and strength, and the logics that do the work. TimeEllapsed counts up from zero,
 * and the layers finish on that same clock. Duration and strength are read from cached values and
 * not from the layers. InitWithConfig has to come before Start, and Start before the updates.
 */
#pragma once

#include <string>

#include "app/battle/values.h"
#include "app/vfx/playing_effect.h"
#include "engine/core/list.h"

namespace zarn {

// A status effect that runs on an actor. Pooled: who works on one across calls to others holds a Ref.
class Buff : public Object {
 public:
  struct EffectAndConfig {
    HIDDEN PlayingEffect effect;
    Ref<BuffAddEffectConf> Conf;

    PROPERTY Ptr<VFXEffectHub> VFX() const { return effect; }
  };

  Ptr<BuffMgr> Owner;
  Ptr<ActorBase> Actor;
  Ref<BuffConfig> Config;
  List<Ref<BuffLogic>> LogicList;  // at the index of its entry; none for kinds that do nothing
  BuffStartParam StartParam;       // of the last add
  // The buff's own copy, merged from StartParam.ParamSet at each add, unless that is this very
  // set.
  Ref<zarn::ParamSet> ParamSet;
  // While it is true, refreshing, appending and changes of strength or stack do nothing.
  // InitWithConfig and Start set it back.
  bool Destroyed = false;
  std::string Source;  // the trigger that added it
  Fp TimeEllapsed;
  // As of the last renewal. Code that writes to m_Layers directly leaves them as they were, and so
  // does ClearCoexistLayer.
  Fp m_curStrengthCached, m_curDurationCached;
  List<BuffLayerWithTime> m_Layers;
  List<EffectAndConfig> m_effList;
  Fp OverrideBuffLogicDamageInterval;  // when above 0, in place of the entries' own
  int32_t UniqueAutoId = 0;
  // Taken from the configuration by InitWithConfig, which also undoes an earlier
  // ForceChangeTagMask.
  uint64_t TagMask = 0;

  Buff();
  ~Buff() override;

  PROPERTY Fp Duration() const { return m_curDurationCached; }
  PROPERTY Fp Strength() const { return m_curStrengthCached; }
  // Not held at zero: 5 seconds of duration at 5.5 give -0.5.
  PROPERTY Fp TimeRemain() const { return m_curDurationCached - TimeEllapsed; }
  PROPERTY Ptr<ActorBase> Caster() const { return StartParam.Caster; }
  PROPERTY Ptr<PlayerObj> SkillCaster() const { return StartParam.Ssss.Caster; }
  PROPERTY Ptr<PlayerObj> RootCaster() const;
  PROPERTY uint32_t LogicFlags() const;
  PROPERTY std::string Idx() const;
  PROPERTY int32_t Stack() const { return StartParam.Stack; }
  PROPERTY int32_t MaxStack() const;
  PROPERTY int32_t CoexistLayerCount() const { return m_Layers.Count(); }
  PROPERTY int32_t StackOrCoexistLayerCount() const;
  PROPERTY bool IsEnded() const { return m_Layers.empty(); }
  // The index has to lie between 0 and CoexistLayerCount() - 1. The result is a copy, so changing
  // it does not change the buff.
  BuffLayerWithTime GetCoexistLayer(int32_t index) const { return m_Layers[static_cast<size_t>(index)]; }
  HIDDEN bool HasLogicFlag(BuffLogicFlag flag) const { return (LogicFlags() & static_cast<uint32_t>(flag)) != 0; }

  void InitWithConfig(Ptr<BuffMgr> owner, const Ref<BuffConfig>& config, const BuffStartParam& param);
  void Start();
  bool Update(Fp dt);  // true when layers have run out
  void OnRefreshOrAppending(const BuffStartParam& param, Fp timeEllapsed);
  void ClearAndSetCoexistLayer(Fp startTime, Fp duration, Fp strength);
  void AppendCoexistLayer(Fp duration, Fp strength);
  // Finishes no logic and stops no effect; the next Update finds no layer and returns true.
  void ClearCoexistLayer() { m_Layers.clear(); }
  void ChangeStack(int32_t stack);
  void ChangeStrength(Fp strength);
  Fp RecalculateStrength() const;
  void ForceChangeTagMask(uint64_t mask) { TagMask = mask; }
  void Terminate(bool finishLogic);
  void ForceMarkDestroy();
  void ForceRestartEffect();
  void Release() {}

  static uint64_t TagMaskByTagName(const std::string& names);
  static List<std::string> TagNamesByTagMask(uint64_t mask);
  static EAttrElementType ElementByTagName(const std::string& name);
  static EAttrElementType ElementByTagMask(uint64_t mask);

  std::string ToString() const;
  std::string GetTextFly() const { return {}; }
  std::string GetDisplayText() const { return {}; }
  std::string GetTextFlyIcon() const;

 private:
  void TakeStartParams();
  void CreateLogics();
  void ReleaseLogics();
  void RefreshCachedValues();
  void InitLogic(BuffLogic& logic, size_t index);
  void InitLogicsAgain();
  void ChangeLogicValues();
  Fp LogicValue(const BuffLogicConf& conf) const;
  template <class Act> void ForEachLogic(const Act& act);

  void StartEffects();
  void StartFinishEffects();
  void StopEffects();
  void MoveEffects();
  void PlayCues();
};

}  // namespace zarn
