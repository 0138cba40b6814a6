#pragma once

#include <unordered_map>
#include <unordered_set>

#include "app/hud/touch/virtual_button_command.h"
#include "app/input/virtual_control_configs.h"

namespace zarn {

// A button whose skill and icon depend on the stick, and on whether the hero stands on the ground.
class VirtualButtonOmni : public VirtualButtonCommand {
 public:
  using TouchCriteria = ActorVirtualButtonConfig::TouchCriteria;
  using PotentialEntry = ActorVirtualButtonConfig::PotentialEntry;
  using IconEntry = ActorVirtualButtonConfig::IconEntry;

  struct SkillConfig {
    Ptr<PlayerSkillChain> skillChain;
    uint32_t potentialId = 0;  // that it needs; 0: none
  };

  PROPERTY Vector2 StickDirection() const { return stickDirection; }
  void SetStickDirection(Vector2 direction) { stickDirection = direction; }
  PROPERTY bool HasPotential() const { return hasPotential; }
  PROPERTY bool Interactable() const override { return isReady || isUnblocked; }
  virtual void Reset();  // for another hero
  void AddPotentialEntry(const PotentialEntry& entry);
  void AddUnblockedEntry(const PotentialEntry& entry) { unblockedSet.insert(entry.criteria); }
  void AddIconEntry(const IconEntry& entry) { iconMap[entry.criteria] = entry.icon; }
  void RemoveIconEntry(const IconEntry& entry) { iconMap.erase(entry.criteria); }

 protected:
  void RefreshFrame() override;
  void UpdateStatus() override;
  void UpdateProgress() override;
  void UpdateAppearance() override;
  PROPERTY virtual bool ignoreSkillOrder() const { return false; }

  HIDDEN std::unordered_map<TouchCriteria, SkillConfig> skillConfigMap;

 private:
  // The criteria that hold now, the closest first. Beyond `exact` the stick counts as centred.
  struct Candidates {
    TouchCriteria criteria[6];
    size_t count = 0;
  };
  static constexpr size_t own = 2, exact = 4;

  void UpdateCriteria();
  Candidates FindCandidates() const;
  template <class Map> size_t Find(const Map& map, typename Map::const_iterator& found) const;
  void UpdateUnblocked();

  HIDDEN std::unordered_map<TouchCriteria, Ref<Sprite>> iconMap;
  HIDDEN std::unordered_set<TouchCriteria> unblockedSet;  // when it may be pressed though it isn't ready
  Vector2 stickDirection;
  Vector2 indexDirection;  // the side to which the stick counts
  TouchCriteria criteria;
  SkillConfig nextSkillConfig;
  bool isUnblocked = false, hasPotential = false;
};

}  // namespace zarn
