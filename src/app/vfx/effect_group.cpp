/*
 * Hands out instances of one effect and takes them back for reuse. Acquire takes the instance that
 * has been idle longest or makes a new one, and enters it in the active list; Recycle and
 * CheckInactive move it to the idle list and under the manager's recycle root. An instance belongs
 * in one of the two lists at a time, which Recycle keeps by refusing what isn't active.
 */
#include "app/vfx/effect_group.h"

#include <algorithm>

#include "app/vfx/vfx_effect_hub.h"
#include "app/vfx/vfx_manager.h"
#include "framework/debug/log_tool.h"

namespace zarn::Moxa::VFX {

void EffectGroup::Init(const std::string& name, Ptr<GameObject> asset) {
  m_name = m_objectName = name;
  std::ranges::replace(m_objectName, '/', '.');
  m_assetPrefab = asset;
}

Ptr<VFXEffectHub> EffectGroup::Acquire() {
  if (!m_assetPrefab) return nullptr;
  Ptr<VFXEffectHub> hub;
  // Instances that were destroyed while idle turn up as null and are skipped.
  while (!hub && !m_inactiveList.empty()) {
    hub = m_inactiveList.front();
    m_inactiveList.RemoveAt(0);
  }
  if (!hub) {
    hub = Spawn();
  } else if (hub->gameObject().activeSelf()) {
    // It was taken back while it played. What it moves on its former target ends before it goes to another one.
    hub->StopImpl(true, true, true);
  }
  if (!hub) return nullptr;
  hub->OnStopComplete = {};  // of whoever played it before
  ++hub->timesTaken;
  m_activeList.push_back(hub);
  return hub;
}

Ptr<VFXEffectHub> EffectGroup::Spawn() {
  const Ptr<GameObject> made = NamedObject::Instantiate(m_assetPrefab);
  const auto manager = VFXManager::Instance();
  if (manager) made->transform().SetParent(manager->RecycleRoot());
  made->SetName(m_objectName);
  Ptr<VFXEffectHub> hub = made->GetComponent<VFXEffectHub>();
  if (!hub) {
    Debug::LogTool::LogError("VFX", "Effect " + m_name + " has no VFXEffectHub at its root.");
    GameObject::Destroy(made);
    // Without the template, later calls of Acquire return null before they look at the lists.
    m_assetPrefab = nullptr;  // said once
    return nullptr;
  }
  hub->NameCached = m_name;
  hub->NameCachedWithDots = m_objectName;
  return hub;
}

int32_t EffectGroup::FindActive(Ptr<VFXEffectHub> hub) const {
  for (int i = m_activeList.Count() - 1; i >= 0; --i) {
    // Destroyed entries are null too, so a null argument must not match them.
    if (hub && m_activeList[i] == hub) return i;
  }
  return -1;
}

void EffectGroup::MakeIdle(Ptr<VFXEffectHub> hub) {
  const auto manager = VFXManager::Instance();
  const Ptr<Transform> root = manager ? manager->RecycleRoot() : nullptr;
  if (hub->transform().parent() != root) hub->transform().SetParent(root);
  m_inactiveList.push_back(hub);
}

bool EffectGroup::Recycle(Ptr<VFXEffectHub> hub) {
  const int32_t index = FindActive(hub);
  if (index < 0) return false;
  m_activeList.RemoveAt(index);
  MakeIdle(hub);
  return true;
}

bool EffectGroup::Remove(Ptr<VFXEffectHub> hub) {
  const int32_t index = FindActive(hub);
  if (index < 0) return false;
  // It doesn't go to the idle list: the caller has to see to the instance from here on.
  m_activeList.RemoveAt(index);
  return true;
}

void EffectGroup::AutoRecycleOldest() {
  if (!m_activeList.empty() && m_activeList.front()) Recycle(m_activeList.front());
}

void EffectGroup::CheckInactive() {
  // Backwards, so that a removal doesn't shift entries still to be looked at.
  for (int i = m_activeList.Count() - 1; i >= 0; --i) {
    const Ptr<VFXEffectHub> hub = m_activeList[i];
    if (hub && hub->gameObject().activeSelf()) continue;
    m_activeList.RemoveAt(i);
    if (hub) MakeIdle(hub);
  }
}

bool EffectGroup::ReleaseCache() {
  ReleaseCacheInactive();
  std::erase_if(m_activeList, [](const Ptr<VFXEffectHub>& hub) { return !hub; });
  return m_activeList.empty();
}

void EffectGroup::ReleaseCacheInactive() {
  // The list is emptied before the first instance is destroyed. Idle ones that still play go as
  // well.
  for (const Ptr<VFXEffectHub>& hub : std::exchange(m_inactiveList, {})) {
    if (hub) GameObject::Destroy(&hub->gameObject());
  }
}

}  // namespace zarn::Moxa::VFX
