/*
 * Turns single targets of a stage on or off by detail level and platform. GatherComponents merges
 * the rules of switchers and parts below into the two lists of this one. BuildData folds both
 * lists into RuntimeDatas, one entry for each target, and UpdateStatus passes those entries to
 * Switch. The wanted level and platform are static, so each switcher compares them with its own
 * CurLOD and CurPlatform to notice a change.
 */
#include "app/render/map_lod.h"

#include <unordered_set>

#include "engine/anim/clip/animation.h"
#include "engine/core/format.h"
#include "framework/debug/log_tool.h"
#include "math/physics/stage_markers.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

using Moxa::Debug::LogTool;

// Of the rules for one target the last stays.
template <class Rule> void KeepLast(List<Rule>& rules) {
  // Walking from the end makes the last rule the first one seen, and a removal shifts only places
  // already visited. Rules A, B, A' for targets A and B become B, A'. Rules without a target go
  // too.
  std::unordered_set<int32_t> seen;
  for (int i = rules.Count(); i-- > 0;) {
    const Ptr<NamedObject> target = rules[i].target;
    if (!target || !seen.insert(target->InstanceId()).second) rules.RemoveAt(i);
  }
}

// Here the first rule for a target wins, and seen carries over from one call to the next. It
// doesn't know the rules that were in the list before, so KeepLast must still run afterwards.
template <class Rule> void AddUnseen(List<Rule>& rules, const List<Rule>& others, std::unordered_set<int32_t>& seen) {
  for (const Rule& rule : others) {
    if (rule.target && seen.insert(rule.target->InstanceId()).second) rules.push_back(rule);
  }
}

template <class Rule> void AddAll(List<Rule>& rules, const List<Rule>& others) {
  rules.insert(rules.end(), others.begin(), others.end());
}

}  // namespace

bool MapLODSwitcher::RootCheck() {
  if (GetComponent<MapVisualRoot>() || GetComponent<MapLogicalRoot>()) return true;
  LogTool::LogError("Map", "MapLODSwitcher 需要放置在根节点");
  SetEnabled(false);
  return false;
}

// Online, forceClose skips the comparison and turns every target off; Update then leaves them
// alone.
void MapLODSwitcher::Start() {
  if (RootCheck()) UpdateStatus(PvpDefine::IsOnlineMode());
}

void MapLODSwitcher::Update() {
  if (!PvpDefine::IsOnlineMode()) UpdateStatus(false);
}

void MapLODSwitcher::UpdateStatus(bool forceClose) {
  if (!forceClose && LOD == CurLOD && Platform == CurPlatform) return;
  BuildData();
  CurLOD = LOD;
  CurPlatform = Platform;
  for (const auto& [id, rule] : RuntimeDatas) {
    if (!rule.target) continue;
    // A rule with lod L2 is on at levels 0 to 2 and off at 3. The platforms are bits: Mobile (1)
    // and PC (2) share none, and with Platform at None even All gives 0.
    const bool isMeant = (static_cast<int>(rule.platform) & static_cast<int>(Platform)) != 0 && rule.lod >= LOD;
    Switch(*rule.target, isMeant && !forceClose);
  }
}

void MapLODSwitcher::Switch(NamedObject& target, bool isOn) const {
  // An animation is played or stopped here and still goes through the casts below.
  if (const Ptr<Animation> animation = Cast<Animation>(&target)) {
    if (isOn) animation->Play();
    else animation->Stop();
  }
  if (const Ptr<GameObject> object = Cast<GameObject>(&target)) object->SetActive(isOn);
  else if (const Ptr<Component> component = Cast<Component>(&target)) component->SetEnabled(isOn);
  else LogTool::LogError("Map", Format("unsupported Switch type {0}", target.name()));
}

void MapLODSwitcher::BuildData() {
  RuntimeDatas.clear();
  for (const ComponentLOD& rule : Components) {
    if (rule.target) RuntimeDatas[rule.target->InstanceId()] = {.target = rule.target, .lod = rule.lod};
  }
  for (const ComponentPlatform& rule : PlatformSwitch) {
    if (!rule.target) continue;
    // A target with only a platform rule gets a new entry here, whose lod stays at Always. One
    // from the loop above keeps its lod.
    RuntimeData& data = RuntimeDatas[rule.target->InstanceId()];
    data.target = rule.target;
    data.platform = rule.platform;
  }
}

void MapLODSwitcher::GatherComponents() {
  RootCheck();
  std::unordered_set<int32_t> seen, seenByPlatform;
  for (const auto& other : GetComponentsInChildren<MapLODSwitcher>()) {
    if (other == this) continue;
    other->SetEnabled(false);
    AddUnseen(Components, other->Components, seen);
    AddUnseen(PlatformSwitch, other->PlatformSwitch, seenByPlatform);
  }
  // Rules of parts come last, so KeepLast prefers them to those of other switchers, and those to
  // the rules that stood here before.
  for (const auto& part : GetComponentsInChildren<MapLODObject>(true)) {
    AddAll(Components, part->Components);
    AddAll(PlatformSwitch, part->PlatformSwitch);
  }
  KeepLast(Components);
  KeepLast(PlatformSwitch);
  // Otherwise an animation could start before Switch has decided about it.
  const auto stopByItself = [](const auto& rules) {
    for (const auto& rule : rules) {
      if (const Ptr<Animation> animation = Cast<Animation>(rule.target)) animation->playAutomatically = false;
    }
  };
  stopByItself(Components);
  stopByItself(PlatformSwitch);
}

}  // namespace zarn
