#include "app/vfx/effect_group.h"

#include <algorithm>

#include "app/vfx/vfx_effect_hub.h"

namespace zarn::Moxa::VFX {

void EffectGroup::Init(const std::string& name, Ptr<GameObject> asset) {
  m_name = m_objectName = name;
  std::ranges::replace(m_objectName, '/', '.');
  m_assetPrefab = asset;
}

Ptr<VFXEffectHub> EffectGroup::Acquire() { return {}; }
Ptr<VFXEffectHub> EffectGroup::Spawn() { return {}; }
int32_t EffectGroup::FindActive(Ptr<VFXEffectHub>) const { return -1; }
bool EffectGroup::Recycle(Ptr<VFXEffectHub>) { return false; }
bool EffectGroup::Remove(Ptr<VFXEffectHub>) { return false; }
void EffectGroup::AutoRecycleOldest() {}
void EffectGroup::CheckInactive() {}
bool EffectGroup::ReleaseCache() { return m_activeList.empty(); }
void EffectGroup::ReleaseCacheInactive() {}

}  // namespace zarn::Moxa::VFX
