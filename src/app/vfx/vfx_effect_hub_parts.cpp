/*
 * Switches the parts of an effect on and off, places it relative to a target, recolours it, flips
 * its materials and works out how long it lasts. A stop halts the elements, except that those
 * meant for the end may be started by it and keep their renderers; enabling starts the others from
 * the beginning. Flippable materials are gathered once and changed later, when the sign of the
 * horizontal scale turns. Durations are the longest among the parts, taken down through the
 * sub-hubs that pass the level of detail, so a change of that level calls for a new calculation.
 */
#include "app/render/animation/material_interpolators.h"
#include "app/render/pipeline/command_buffer_extensions.h"
#include "app/render/pipeline/render_manager.h"
#include "app/vfx/effect_audio.h"
#include "app/vfx/motor/transform_motor.h"
#include "app/vfx/tinter/material_collector.h"
#include "app/vfx/tinter/material_tinter.h"
#include "app/vfx/vfx_effect_hub.h"
#include "engine/anim/clip/animation.h"
#include "engine/anim/clip/animator.h"
#include "engine/anim/particles/particle_system.h"
#include "engine/anim/particles/particle_system_renderer.h"
#include "engine/anim/particles/trail_renderer.h"
#include "engine/anim/particles/ui_particle.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphics/label.h"
#include "framework/debug/log_tool.h"
#include "framework/extension/rect_ui_extension.h"
#include "math/support/pvp_define.h"

// What is seen of an effect: showing and hiding it, its place, colours and materials, and how long it lasts.

namespace zarn::Moxa::VFX {

namespace {

// Empty pointers are skipped. A component is spared by the transform it sits on, so one on a child
// of a spared transform is still switched.
template <class T> void SetAllEnabled(const List<Ptr<T>>& components, bool enabled, const List<Transform*>& spared = {}) {
  for (const Ptr<T>& component : components) {
    if (component && !spared.Contains(&component->transform())) component->SetEnabled(enabled);
  }
}

}  // namespace

// It may stand anywhere below the target.
Ptr<IEffectContext> VFXEffectHub::FindContext() const {
  return m_param && m_param->target ? m_param->target->GetComponentInChildren<IEffectContext>() : nullptr;
}

// Elements of the phase OnlyEnd are restarted here, since the stop is their moment, unless it is
// made for a delay or destroyOnlyEnd ends them too. Without immediate, particles that are already
// out live on and just the emission ceases.
void VFXEffectHub::DisableVisualElements(bool immediate, bool forDelay, bool destroyOnlyEnd) {
  static List<Transform*> keepVisible;  // what plays at the end; kept so that stopping takes no memory
  const Ptr<VFXEffectHub> self = this;
  try {
    // Taking the list out leaves an empty one behind, so a nested call fills a list of its own and
    // cannot disturb this one. The storage is handed back at the end.
    List<Transform*> visible = std::exchange(keepVisible, {});  // a stop may lead to another one
    visible.clear();
    const Ptr<IEffectContext> context = FindContext();
    // Going by index and holding a pointer of its own, the loop bears a list that changes while an
    // element stops or starts.
    for (int i = 0; i < m_vfxEffects.Count(); ++i) {
      const Ptr<VFXEffectBase> element = m_vfxEffects[i];
      if (!element) continue;
      if (forDelay || destroyOnlyEnd || element->Phase != VFXPhase::OnlyEnd) {
        element->Stop();
      } else {
        element->Restart(context);
        visible.push_back(&element->transform());
      }
      // Stopping or starting an element may lead to the destruction of this hub, after which no
      // member may be touched.
      if (!self) return;
    }
    if (m_effectAudio) m_effectAudio->Stop();
    // Has to follow the loop above, which finds out whose renderers must stay on.
    SetAllEnabled(m_renderers, false, visible);
    for (const auto& particles : m_particles) {
      if (particles) particles->Stop(true, immediate ? ParticleStop::StopEmittingAndClear : ParticleStop::StopEmitting);
    }
    if (m_canvasMode) {
      SetAllEnabled(m_uiParticles, false, visible);
      SetAllEnabled(m_uiMeshes, false, visible);
    }
    for (const auto& animation : m_animations) {
      if (animation) animation->Stop();
    }
    SetAllEnabled(m_animators, false);
    if (m_canvasMode) {
      // A mesh without a UIMesh gets one here; the next stop finds it in place and adds no second.
      for (const Ptr<MeshFilter>& mesh : GetComponentsInChildren<MeshFilter>(true)) {
        if (!mesh->GetComponent<UIMesh>()) mesh->gameObject().AddComponent<UIMesh>();
      }
    }
    SetAllEnabled(m_texts, false);
    keepVisible = std::move(visible);
  } catch (...) {
    // The exception is logged and goes no further, so the caller can finish its own part of the
    // stop.
    Debug::LogTool::LogException("VFX", std::current_exception());
  }
}

// Elements of the phase OnlyEnd are passed over, as DisableVisualElements starts them. Elements,
// particles and animations that are inactive are not started either.
void VFXEffectHub::EnableVisualElements() {
  SetAllEnabled(m_texts, true);
  SetAllEnabled(m_renderers, true);
  RestartTrails();
  if (m_canvasMode) {
    SetAllEnabled(m_uiParticles, true);
    SetAllEnabled(m_uiMeshes, true);
  }

  const Ptr<IEffectContext> context = FindContext();
  // Online, the camera shakes for what is seen; against a boss, for everything.
  const bool isShakeLimited = PvpDefine::IsOnlineMode() && PvpDefine::CameraShakeEnable() && !PvpDefine::IsOnlineBossMode();
  // Only a motor tagged "Camera" can be held back, and it is judged by the position of the hub,
  // not of the element. While the limit holds and there is no battle camera, such a motor does not
  // play.
  const auto mayPlay = [&](VFXEffectBase& element) {
    if (!isShakeLimited) return true;
    const auto motor = element.GetComponent<TransformMotorProxy>();
    const Ptr<Camera> camera = RenderManager::BattleCamera;
    return !motor || motor->m_tag != "Camera" || (camera && PvpDefine::IsPointInCameraView(*camera, transform().position()));
  };
  for (int i = 0; i < m_vfxEffects.Count(); ++i) {
    const Ptr<VFXEffectBase> element = m_vfxEffects[i];
    if (element && element->Phase != VFXPhase::OnlyEnd && element->isActiveAndEnabled() && mayPlay(*element)) {
      element->Restart(context);
    }
  }
  if (m_effectAudio) m_effectAudio->Restart(m_param->target);
  for (const auto& particles : m_particles) {
    if (!particles || !particles->gameObject().activeInHierarchy()) continue;
    // Set back first, so that a system halted midway begins at its start.
    particles->time = 0;
    particles->Play();
  }
  for (const auto& animation : m_animations) {
    if (!animation || !animation->isActiveAndEnabled() || !animation->clip) continue;
    animation->Play(animation->clip->name());
    // Puts the first pose on at once; the old one would otherwise show until the next animation
    // update.
    animation->Sample();
  }
  for (const auto& animator : m_animators) {
    if (!animator || !animator->gameObject().activeInHierarchy()) continue;
    animator->SetEnabled(true);
    animator->Play(animator->stateName());
    // Advancing by 0 applies the pose of the state without moving on in it.
    animator->Advance(0);
  }
}

void VFXEffectHub::SetRendererVisible(bool visible) { SetAllEnabled(m_renderers, visible); }

void VFXEffectHub::SetCanvaseVisible(bool visible) {
  // Gathered on first use and then kept, so canvases added below the hub later are not switched.
  if (!m_hasCanvases) m_canvases = GetComponentsInChildren<Canvas>(true);
  m_hasCanvases = true;
  SetAllEnabled(m_canvases, visible);
}

// Without this a streak could be drawn from where the trail was last to where the effect stands
// now.
void VFXEffectHub::RestartTrails() {
  for (const auto& renderer : m_renderers) {
    if (const auto trail = Cast<TrailRenderer>(renderer)) trail->Clear();
  }
}

// An element that is switched off can still have tweens running, so it is stopped explicitly.
// Active ones go on.
void VFXEffectHub::RemoveUnusedTweens() {
  for (const auto& element : m_vfxEffects) {
    if (element && !element->isActiveAndEnabled()) element->Stop();
  }
  for (const auto& piece : m_subEffectHubs) {
    if (piece) piece->RemoveUnusedTweens();
  }
}

// ---- Materials

namespace {

// A value of 0 means that both sides are drawn, so there is nothing to flip.
const PropertyId cullId = PropertyToID("_Cull");
bool IsFresnel(const Material& material) { return material.IsKeywordEnabled("_ENABLEFRESNEL_ON"); }

}  // namespace

// Runs once, and only if m_flipCull is set; renderers added afterwards are not taken in.
void VFXEffectHub::InitFlippableMaterials() {
  if (!m_flipCull || m_hasFlippableMats) return;
  m_hasFlippableMats = true;
  // A collector gives the renderer copies of its own, which others then find as its shared ones.
  const auto add = [&](Renderer& renderer, Component& part, bool isParticles, bool mayFlip) {
    const auto collector = part.GetComponent<MaterialCollector>();
    const bool isCollected = collector && collector->enabled();
    if (isCollected) collector->InitMaterialCache(true, m_canvasMode, false);
    // One culled material is enough to bring in the renderer's other materials that have the
    // property. Fresnel ones do not count towards this unless particles draw them.
    const bool isCulled = std::ranges::any_of(renderer.sharedMaterials, [&](const Ref<Material>& material) {
      return material && material->HasProperty(cullId) && material->GetFloat(cullId) != 0 &&
             (isParticles || !IsFresnel(*material));
    });
    if (!isCulled || !mayFlip) return;
    for (const Ref<Material>& material : RendererExtensions::GetMats(renderer, !isCollected)) {
      // An entry must not be in the list twice: flipped two times in one update, 2 would become 1
      // and then 2 again.
      const auto isSame = [&](const FlippableMaterial& known) {
        return known.material == material && known.isParticles == isParticles;
      };
      if (!material || !material->HasProperty(cullId) || std::ranges::any_of(m_flippableMats, isSame)) continue;
      m_flippableMats.push_back({material, isParticles});
    }
  };
  for (const auto& renderer : m_renderers) {
    if (renderer) add(*renderer, *renderer, false, true);
  }
  // The two lists belong together index by index; the smaller count bounds the loop if they differ
  // in length.
  for (int i = 0; i < std::min(m_particles.Count(), m_particleRenderers.Count()); ++i) {
    const auto particles = m_particles[i];
    const auto renderer = m_particleRenderers[i];
    // With hierarchy scaling the scale of the parents reaches the particles, so they are mirrored
    // along with the hub.
    if (particles && renderer) add(*renderer, *particles, true, particles->scalingMode == ParticleScaling::Hierarchy);
  }
}

// A negative scale reverses the winding of triangles, so the culled side has to change with it.
// Going from scale 1 to -1 turns a value of 2 into 1, and going back turns 1 into 2, which
// restores the material. While m_lastSign is 0 nothing is flipped, and it is not set here either.
void VFXEffectHub::UpdateFlippableMaterials() {
  if (m_flippableMats.empty()) return;
  const int32_t sign = transform().lossyScale().x >= 0 ? 1 : -1;
  if (m_lastSign == 0 || m_lastSign == sign) return;
  constexpr float front = 1, back = 2;
  for (const auto& [material, isParticles] : m_flippableMats) {
    // Fresnel materials can get into the list beside a culled one of the same renderer, so they
    // are sorted out here.
    if (!isParticles && IsFresnel(*material)) continue;
    const float cull = material->GetFloat(cullId);
    if (cull != 0) material->SetFloat(cullId, cull == back ? front : back);
  }
  m_lastSign = sign;
}

// For tinters the colour is multiplied by the intensity; particles take the colours as they are.
// Followers get the same call.
void VFXEffectHub::ChangeStartColor(Color color, Color color1, float intensity) {
  using VFXInterpolator::MaterialColorInterpolator;
  for (const auto& element : m_vfxEffects) {
    const auto tinter = Cast<MaterialTinter>(element);
    if (!tinter) continue;
    for (const auto& interpolator : tinter->MaterialInterpolators) {
      auto* tint = dynamic_cast<MaterialColorInterpolator*>(interpolator.Get());
      if (tint != nullptr) tint->startValue = color * intensity;
    }
  }
  ForFollowers([&](VFXEffectHub& piece) { piece.ChangeStartColor(color, color1, intensity); });
  const Vector4 range = color1.ToVector() - Vector4(0, 0, 0, 1);
  constexpr float nothing = 1e-10f;
  // Opaque black as color1 means that there is no second colour: (0, 0, 0, 1) gives 0 and a single
  // colour, while (0.1, 0, 0, 1) gives 0.01 and a range between both.
  const bool isOne = range.x * range.x + range.y * range.y + range.z * range.z + range.w * range.w < nothing;
  for (const auto& particles : m_particles) {
    if (particles) particles->startColor = isOne ? MinMaxColor(color) : MinMaxColor(color1, color);
  }
}

// ---- Place

void VFXEffectHub::PrepareTransform(const EffectPlayParam& param) {
  PrepareTransform(param.localPosition, param.localRotation, param.localScale, param.target, param.bind);
}

// Without a target nothing changes. Unbound, the target lends its space for the position alone: if
// it stands unrotated at (10, 0, 0) with scale 2, a localPosition of (1, 0, 0) lands at (12, 0,
// 0). Rotation and scale are set relative to the effect's own parent either way.
void VFXEffectHub::PrepareTransform(Vector3 localPosition, Vector3 localRotation, Vector3 localScale, Ptr<Transform> target,
                                    bool bind) {
  if (!target) return;
  Transform& place = transform();
  if (!bind) {
    place.SetPosition(target->TransformPoint(localPosition));
  } else {
    if (place.parent() != target) place.SetParent(target, false);
    // An anchored position is measured from the anchors to the pivot, so these are centred before
    // it is set.
    if (auto* rect = dynamic_cast<RectTransform*>(&place)) {
      const Vector2 middle{0.5f, 0.5f};
      RectUIExtension::SetPivot(*rect, middle);
      rect->SetAnchorMin(middle);
      rect->SetAnchorMax(middle);
      rect->SetAnchoredPosition3D(localPosition);
    } else {
      place.SetLocalPosition(localPosition);
    }
  }
  place.SetLocalEulerAngles(localRotation);
  place.SetLocalScale(localScale);
}

// ---- Durations

float VFXEffectHub::GetParticleCurveMax(const MinMaxCurve& curve) { return curve.multiplier(); }

// The last emission plus lifetime and start delay. With no rate and a burst at 0.5 s of 3 cycles,
// 0.2 s apart, the last one comes at 0.5 + 0.2 * 2 = 0.9 s; a lifetime of 1 s and no delay make
// 1.9 s. Bursts beyond the system's duration are cut off at it.
float VFXEffectHub::CalculateParticleDuration(const ParticleSystem& particles) {
  const ParticleEmission& emission = particles.emission;
  float duration = GetParticleCurveMax(emission.rateOverTime) != 0 ? particles.duration : 0;
  for (const ParticleBurst& burst : emission.bursts) {
    // No cycle count means repeating without end, so emission fills the whole duration and later
    // bursts cannot add to it.
    if (burst.cycleCount == 0) {
      duration = particles.duration;
      break;
    }
    const float last = burst.time + burst.repeatInterval * static_cast<float>(burst.cycleCount - 1);
    if (last >= duration) duration = std::min(last, particles.duration);
  }
  return duration + GetParticleCurveMax(particles.startLifetime) + GetParticleCurveMax(particles.startDelay);
}

// If m_overrideDuration is set, m_duration keeps its value, but the other two times are still
// worked out.
void VFXEffectHub::CalculateDurationWithLOD() {
  if (!m_overrideDuration) m_duration = CalculateDuration();
  m_phaseEndTime = CalculatePhaseEndTime();
  m_maxParticleLifetime = CalculateMaxParticleLifetime();
}

// Delays add up through the levels: own parts of 2 s beside a sub-hub of 1.5 s with a delay of 1 s
// give 2.5 s, and an own delay of 0.5 s makes it 3 s.
float VFXEffectHub::CalculateDuration() const {
  float longest = 0;
  const auto take = [&](float seconds) { longest = std::max(longest, seconds); };
  for (const auto& particles : m_particles) {
    if (particles) take(CalculateParticleDuration(*particles));
  }
  for (const auto& animation : m_animations) {
    if (animation && animation->clip) take(animation->clip->length());
  }
  for (const auto& animator : m_animators) {
    if (!animator) continue;
    const auto controller = animator->controller();
    Debug::LogTool::Assert(static_cast<bool>(controller), "invalid animation on $" + name());
    if (!controller) continue;
    // Every clip of the controller counts, whichever state is played, so the result can be longer
    // than what is seen.
    for (const auto& clip : controller->animationClips()) take(clip->length());
  }
  for (const auto& element : m_vfxEffects) {
    if (element) take(element->Duration());
  }
  for (const auto& piece : m_subEffectHubs) {
    if (CheckLOD(piece)) take(piece->CalculateDuration());
  }
  return longest + m_delay;
}

// How long the tints that start with a stop need. Other elements of that phase do not count, and
// m_delay is not added, as it lies before the start.
float VFXEffectHub::CalculatePhaseEndTime() const {
  float longest = 0;
  for (const auto& element : m_vfxEffects) {
    if (element && element->Phase == VFXPhase::OnlyEnd && Cast<MaterialTinter>(element)) {
      longest = std::max(longest, element->Duration());
    }
  }
  for (const auto& piece : m_subEffectHubs) {
    if (CheckLOD(piece)) longest = std::max(longest, piece->CalculatePhaseEndTime());
  }
  return longest;
}

// How long a particle emitted just before a stop can remain, hence without the duration or the
// start delay.
float VFXEffectHub::CalculateMaxParticleLifetime() const {
  float longest = 0;
  for (const auto& particles : m_particles) {
    if (particles) longest = std::max(longest, GetParticleCurveMax(particles->startLifetime));
  }
  for (const auto& piece : m_subEffectHubs) {
    if (CheckLOD(piece)) longest = std::max(longest, piece->CalculateMaxParticleLifetime());
  }
  return longest;
}

}  // namespace zarn::Moxa::VFX
