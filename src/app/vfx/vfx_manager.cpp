#include "app/vfx/vfx_manager.h"

#include "app/vfx/vfx_effect_hub.h"
#include "engine/core/text.h"

namespace zarn::Moxa::VFX {

uint32_t VFXManager::EffectLimiter::MaxCount() const { return 0; }
float VFXManager::EffectLimiter::OverloadProbability() const { return 1; }

Ref<EffectGroup> VFXManager::AcquireEffectGroup(const std::string&, bool) { return {}; }
bool VFXManager::HasEffectGroup(const std::string& name) const { return m_groups.Find(name) != nullptr; }
Ptr<VFXEffectHub> VFXManager::PrepareEffect(const std::string&) { return {}; }
void VFXManager::AppendGroup(const OrderedMap<std::string, Ptr<GameObject>>&) {}
Task<> VFXManager::PreloadEffectAsync(std::string, OrderedMap<std::string, Ptr<GameObject>>&, Ptr<Object>) {
  return FinishedTask();
}

Ptr<VFXEffectHub> VFXManager::PlayEffect(const EffectPlayParam&, float, float, VFXHubLOD) { return {}; }
void VFXManager::PlayEffect(Ptr<VFXEffectHub>, const EffectPlayParam&, float, VFXHubLOD) {}
Ptr<VFXEffectHub> VFXManager::PlayEffectSimple(const std::string&, Vector3, Vector3, Vector3, Ptr<Transform>, bool, bool,
                                               const std::string&, LayerHelper::ESortingLayer, int32_t, int32_t, float) {
  return {};
}
void VFXManager::PlayEffectSimple(Ptr<VFXEffectHub>, Vector3, Vector3, Vector3, Ptr<Transform>, bool, bool,
                                  const std::string&, LayerHelper::ESortingLayer, int32_t, int32_t, float) {}

bool VFXManager::StopEffect(Ptr<VFXEffectHub>, bool, bool) { return false; }
void VFXManager::PauseEffect(Ptr<VFXEffectHub>, bool) {}
void VFXManager::SetEffectTimeScale(float, const std::string&) {}
void VFXManager::UnbindEffect(Ptr<VFXEffectHub>) {}
bool VFXManager::RecycleFromGroup(Ptr<VFXEffectHub>) { return false; }
bool VFXManager::DestroyFromGroup(Ptr<VFXEffectHub>) { return false; }
void VFXManager::ForceStopRecycles() {}

VFXHubLOD VFXManager::GetLOD(const std::string&) const { return VFXHubLOD::Max; }
VFXHubLOD VFXManager::GetLOD(Ptr<VFXEffectHub> hub) const { return hub ? GetLOD(hub->NameCached) : VFXHubLOD::Max; }
bool VFXManager::IsHitEffect(const std::string& path) { return StartsWithIgnoreCase(path, "hit/"); }
void VFXManager::GetLODForTeammate(const std::string&, VFXHubLOD& lod, bool& hide) const { lod = byName, hide = false; }
void VFXManager::AddLimiter(const std::string&) {}
bool VFXManager::CheckGroupLimiter(const std::string&) { return true; }
bool VFXManager::CheckAllLimiterCount() const { return true; }

void VFXManager::InitSingleton() {}
void VFXManager::UninitSingleton() {}
void VFXManager::ReleaseCache() {}

}  // namespace zarn::Moxa::VFX
