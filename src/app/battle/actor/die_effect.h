#pragma once

#include <string>

#include "app/battle/values.h"
#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"
#include "engine/core/ordered_map.h"

namespace zarn {

// What is seen and heard when an actor dies, and how long it still lies there.
class DieEffectConfig : public Object {
 public:
  std::string Idx, Desc;
  ActorBindPos BindPos = ActorBindPos::Origin;
  Ref<EffectObjectData> Effect;
  TimeRange EffectDelay;
  Fp DeleteTimeAfterEffect = Fp::Point5;
  Fp CueDelay;
  std::string Cue;
};

class DieEffectAsset : public DataAsset {
 public:
  List<Ref<DieEffectConfig>> DieEffectList;

  static Ptr<DieEffectAsset> GetAsset();
};

class DieEffectConfigMgr : public Object {
 public:
  HIDDEN static inline Ref<DieEffectConfigMgr> s_Instance;
  HIDDEN OrderedMap<std::string, Ref<DieEffectConfig>> m_map;
  List<Ref<DieEffectAsset>> m_AssetList;  // kept loaded

  PROPERTY static Ptr<DieEffectConfigMgr> Instance();
  static void ClearCache();
  void ReloadConf();
  Ptr<DieEffectConfig> Find(const std::string& name) const;
};

}  // namespace zarn
