/*
 * Walks the object tree of a stage and logs a warning for what breaks the expected layout; callers
 * get no result, so problems show only in the log. The picture and the logic of a stage have
 * separate entry points. The picture check also switches off leftover objects and so changes the
 * stage it looks at. The logic check hands its groups to CheckGroup, which judges their children
 * by name through BelongsTo.
 */
#include <array>
#include <string_view>

#include "engine/core/log.h"
#include "engine/scene/game_object.h"
#include "math/physics/physics_utility.h"

// What authors of online stages are told.
namespace zarn {
namespace {

void Warn(const std::string& message) { Log(LogLevel::Warning, "Map", message); }

template <class F> void ForEachChild(const Transform& parent, F&& visit) {
  for (int i = 0; i < parent.childCount(); ++i) visit(*parent.GetChild(i));
}

// Finds a part anywhere in the name, so "SpawnPvp_3" passes for "SpawnPvp"; case counts.
bool HasPart(std::string_view name, std::initializer_list<std::string_view> parts) {
  for (const std::string_view part : parts) {
    if (name.find(part) != std::string_view::npos) return true;
  }
  return false;
}

// Whether an object belongs below the one of that group. Other groups stay empty.
bool BelongsTo(const std::string& group, const std::string& name) {
  if (group == "KeyPoints") return HasPart(name, {"ExitPosition"}) || name == "BornPosition";
  if (group == "SpawnRegions") return HasPart(name, {"SpawnPvp", "TreasurePoint", "csup"});
  if (group == "StartSpawnRegions") return HasPart(name, {"Tussock"});
  // CheckGroup asks only about its four known groups, so this line answers for
  // PlayerTriggerRegions.
  return PhysicsUtility::IsInTriggerConfigMap(name);
}

void CheckGroup(const Transform& group, const std::string& mapName) {
  constexpr std::string_view irregular = "逻辑地图不规范 ";
  constexpr std::array known = {"KeyPoints", "SpawnRegions", "StartSpawnRegions", "PlayerTriggerRegions"};
  const bool isKnown = std::ranges::find(known, group.name()) != known.end();
  // An unknown group gets a single warning, and only if it has children; their names are not
  // checked.
  if (!isKnown) {
    if (group.childCount() > 0) Warn(std::string(irregular) + group.name() + " " + mapName);
    return;
  }
  ForEachChild(group, [&](const Transform& child) {
    if (!BelongsTo(group.name(), child.name())) Warn(std::string(irregular) + child.name());
  });
}

}  // namespace

void PhysicsUtility::CheckScenePvpMap(const GameObject& model) {
  FSP_TRACK(768);
  for (const Ptr<BoxCollider2D>& collider : model.GetComponentsInChildren<BoxCollider2D>()) {
    Warn("渲染层不应该有碰撞 : " + collider->name());
  }
  const Transform& root = model.transform();
  // Ends the check here, as GetChild(0) below needs a child to exist.
  if (root.childCount() != 1) {
    return Warn("显示场景未编辑完成 " + model.name() + " " + std::to_string(root.childCount()));
  }
  const Transform& view = *root.GetChild(0);
  if (view.name() != "View") Warn("显示场景未编辑完成 " + view.name());
  ForEachChild(view, [](const Transform& child) {
    const bool isLeftOver = child.name() == "ExploreMapData2" || child.name() == "Back";
    // Inactive objects are skipped, so a second check stays quiet about those switched off below.
    if (!isLeftOver || !child.gameObject().activeSelf()) return;
    Warn("显示场景未编辑完成 " + child.name());
    child.gameObject().SetActive(false);
  });
}

void PhysicsUtility::CheckScenePveMap(const GameObject& model) {
  FSP_TRACK(770);
  Warn("----------------------进入PVE场景------------------- : " + model.name());
}

void PhysicsUtility::CheckLogicPveMap(const GameObject&) { FSP_TRACK(772); }

void PhysicsUtility::CheckLogicPvpMap(const GameObject& logic) {
  FSP_TRACK(771);
  const Transform& root = logic.transform();
  if (root.childCount() != 9) Warn("逻辑地图不规范 " + logic.name());
  ForEachChild(root, [&](const Transform& group) {
    const bool isInPlace = group.localPosition() == Vector3() && group.localRotation() == Quaternion() &&
                           group.localScale() == Vector3(1, 1, 1);
    if (!isInPlace) Warn(group.name());
    // Boundary may hold any children, but its own transform has been checked like the others.
    if (group.name() != "Boundary") CheckGroup(group, logic.name());
  });
}

}  // namespace zarn
