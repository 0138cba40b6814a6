#include "app/vfx/vfx_effect_hub.h"

namespace zarn::Moxa::VFX {

void VFXEffectHub::Reactivate(Vector3, Vector3, Vector3, Ptr<Transform>, bool, bool, const std::string&, int32_t, float,
                              VFXHubLOD) {}
void VFXEffectHub::Reactivate() {}
void VFXEffectHub::Stop(bool, bool, bool) {}
void VFXEffectHub::StopImpl(bool, bool, bool) {}
void VFXEffectHub::Pause(bool) {}
void VFXEffectHub::SetTimeScale(float, bool) {}
void VFXEffectHub::SetSortingLayer(int32_t, int32_t) {}
void VFXEffectHub::SetAlwaysUpdateThatWillSwitchBackLater(bool) {}
void VFXEffectHub::SetDebugInfo(const std::string&, Ptr<Object>) {}
void VFXEffectHub::SetLOD(VFXHubLOD lod) { m_lod = lod; }
bool VFXEffectHub::CheckLOD(Ptr<VFXEffectHub> piece) const { return static_cast<bool>(piece); }

void VFXEffectHub::DisableVisualElements(bool, bool, bool) {}
void VFXEffectHub::EnableVisualElements() {}
void VFXEffectHub::SetRendererVisible(bool) {}
void VFXEffectHub::SetCanvaseVisible(bool) {}
void VFXEffectHub::RestartTrails() {}
void VFXEffectHub::RemoveUnusedTweens() {}
void VFXEffectHub::ChangeStartColor(Color, Color, float) {}
void VFXEffectHub::PrepareTransform(Vector3, Vector3, Vector3, Ptr<Transform>, bool) {}
void VFXEffectHub::PrepareTransform(const EffectPlayParam&) {}
void VFXEffectHub::CalculateDurationWithLOD() {}
float VFXEffectHub::CalculateDuration() const { return 0; }
float VFXEffectHub::CalculatePhaseEndTime() const { return 0; }
float VFXEffectHub::CalculateMaxParticleLifetime() const { return 0; }

void VFXEffectHub::Start() {}
void VFXEffectHub::Update() {}
void VFXEffectHub::OnDestroy() {}
void VFXEffectHub::DoStart() {}

}  // namespace zarn::Moxa::VFX
