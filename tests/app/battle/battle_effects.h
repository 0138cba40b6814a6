#pragma once

#include "app/vfx/effect_group.h"
#include "app/vfx/vfx_effect_hub.h"
#include "app/vfx/vfx_manager.h"
#include "engine/bench.h"
#include "framework/asset/asset_manager.h"

namespace zarn {

// The effects of the sample, for a battle that has begun. Nobody sees them.
class BattleEffects {
 public:
  BattleEffects() { manager->Init(); }
  ~BattleEffects() { manager->Uninit(); }

  // One more, as templates describe it.
  void Add(const std::string& name, std::string_view text) {
    templates.push_back(Bench::ReadText(text));
    manager->AppendGroup({{name, Ptr<GameObject>(templates.back())}});
  }
  int Playing(const std::string& name) const { return manager->AcquireEffectGroup(name)->GetActiveList().Count(); }
  int Taken() const {
    int count = 0;
    for (const auto& [name, group] : manager->Groups())
      count += group->GetActiveList().Count() + group->GetInactiveList().Count();
    return count;
  }

  const Ptr<Moxa::VFX::VFXManager> manager =
      Moxa::Asset::AssetHelper::InstantiatePrefab("Singleton/VFXManager")->GetComponent<Moxa::VFX::VFXManager>();

 private:
  std::vector<Own<GameObject>> templates;
};

}  // namespace zarn
