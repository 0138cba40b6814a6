/*
 * Runs an effect as a tree of hubs: each starts, pauses, scales and stops its own elements and
 * passes the call on to its pieces. Reactivate stores the parameters and starts at once or after a
 * delay, which Update counts down. Update also counts the lifetime, which ends in Finish, and the
 * wait after a gentle stop. Every stop goes through StopImpl, which either ends now or leaves the
 * last step to Update. Listeners may replay or destroy the hub during a stop, so the code checks
 * for both.
 */
#include "app/vfx/vfx_effect_hub.h"

#include "app/render/animation/comparer.h"
#include "app/vfx/effect_audio.h"
#include "app/vfx/vfx_manager.h"
#include "engine/anim/clip/animation.h"
#include "engine/anim/clip/animator.h"
#include "engine/anim/particles/particle_system.h"
#include "engine/anim/particles/particle_system_renderer.h"
#include "engine/ui/graphics/mesh_text.h"
#include "framework/debug/log_tool.h"
#include "framework/time/clocks.h"

namespace zarn::Moxa::VFX {

// ---- Level of detail

void VFXEffectHub::SetLOD(VFXHubLOD lod) {
  // A piece, or an effect without levels, just takes the value; only a root with levels has to
  // choose among its pieces.
  if (!m_isRoot || !m_lodEffect) {
    m_lod = lod;
    return;
  }
  VFXHubLOD best = VFXHubLOD::L0;  // the most detailed one that it offers and that isn't too much
  for (const Ptr<VFXEffectHub>& piece : m_subEffectHubs) {
    // With pieces at levels 0 and 2, asking for 1 gives 0 and asking for 2 gives 2. When no piece
    // fits, L0 stays.
    if (piece && piece->m_lodEffect && piece->m_lod <= lod) best = std::max(best, piece->m_lod);
  }
  if (m_lod == best) return;
  m_lod = best;
  CalculateDurationWithLOD();
}

bool VFXEffectHub::CheckLOD(Ptr<VFXEffectHub> piece) const {
  if (!piece) return false;
  // Levels count only under a root that offers them, outside canvas mode and for pieces that
  // belong to one; any other piece plays at every level.
  const bool hasLevels = m_isRoot && m_lodEffect && !m_canvasMode && piece->m_lodEffect;
  return !hasLevels || piece->m_lod == m_lod;
}

// ---- Playing

void VFXEffectHub::Reactivate(Vector3 localPosition, Vector3 localRotation, Vector3 localScale, Ptr<Transform> target,
                              bool bind, bool dontStop, const std::string& tag, int32_t face, float timeScale,
                              VFXHubLOD lod) {
  // Finish compares this number to notice that a listener has started the hub again.
  ++m_plays;
  EndPause();
  // StopImpl writes this value back.
  m_wasAlwaysUpdate = m_alwaysUpdate;
  SetLOD(lod);
  if (m_isRoot && m_canvasMode) {
    if (m_lodEffect) Debug::LogTool::LogError("VFX", "Canvas Mode 不支持LOD特效");
    SetCanvaseVisible(true);
  }
  gameObject().SetActive(true);
  SetTimeScale(timeScale);
  SetRendererVisible(true);
  if (!m_param) m_param = MakeRef<EffectPlayParam>();
  m_param->localPosition = localPosition;
  m_param->localRotation = localRotation;
  m_param->localScale = localScale;
  m_param->target = target;
  // Reactivate without arguments passes the tag of m_param itself, and then there is nothing to
  // copy.
  if (&m_param->tag != &tag) m_param->tag = tag;
  m_param->bind = bind;
  m_param->dontStop = dontStop;
  m_param->face = face;
  // A wait left from an earlier gentle stop would otherwise switch the object off in the middle of
  // this play.
  m_DelayedDeactivate.Reset();
  StopAllCoroutines();

  m_DelayedActivate.Reset();
  if (m_delay <= 0) {
    DoStart();
    return;
  }
  DisableVisualElements(m_instantStop, true);
  if (!gameObject().activeInHierarchy()) return;  // it doesn't start by itself
  for (const Ptr<VFXEffectHub>& piece : m_subEffectHubs) {
    if (piece) piece->DisableVisualElements(m_instantStop, true);
  }
  m_DelayedActivate.Enable = true;
  m_DelayedActivate.TimeRemain = m_delay;
}

void VFXEffectHub::Reactivate() {
  // The reference keeps the parameters alive while the call reads the tag from them.
  const Ref<EffectPlayParam> last = m_param;
  Reactivate(last->localPosition, last->localRotation, last->localScale, last->target, last->bind, last->dontStop, last->tag,
             last->face, m_timeScale, m_lod);
}

float VFXEffectHub::Tail() const { return std::max(m_maxParticleLifetime, m_phaseEndTime); }

void VFXEffectHub::DoStart() {
  m_lifeTime = -1;
  m_effectPlayedTime = 0;
  // A duration of 2 with a tail of 0.5 gives 2.5 seconds, or 2 with m_instantStop. An unset tail
  // of -1 counts as 0, and with dontStop the value stays -1, which is never counted down.
  if (!m_param->dontStop && m_duration > 0) m_lifeTime = m_duration + (m_instantStop ? 0 : std::max(Tail(), 0.0f));
  EnableVisualElements();
  for (int i = 0; i < m_subEffectHubs.Count(); ++i) {
    const Ptr<VFXEffectHub> piece = m_subEffectHubs[i];
    if (CheckLOD(piece)) {
      // The piece gets its own level back, so that SetLOD leaves it unchanged.
      piece->Reactivate(m_param->localPosition, m_param->localRotation, m_param->localScale, m_param->target, m_param->bind,
                        m_param->dontStop, m_param->tag, m_param->face, m_timeScale, piece->m_lod);
    } else if (piece && piece->isActiveAndEnabled()) {
      // A piece of another level may still be playing from before, so it is ended at once.
      piece->StopImpl(true, true, true);
    }
  }
}

void VFXEffectHub::Start() { InitFlippableMaterials(); }

void VFXEffectHub::Update() {
  const float passed = GameTime::deltaTime() * m_timeScale;
  if (m_DelayedActivate.Enable) {
    m_DelayedActivate.TimeRemain -= passed;
    if (m_DelayedActivate.TimeRemain > 0) return;
    m_DelayedActivate.Reset();
    // The frame that starts the effect also counts as played: with a delay of 0.1 and frames of
    // 0.04, the third frame starts it and takes 0.04 off its lifetime.
    DoStart();
  }
  UpdateFlippableMaterials();
  m_effectPlayedTime += passed;
  if (!m_paused && m_lifeTime >= 0) {
    m_lifeTime -= passed;
    // Once below zero the value means no end, so the countdown doesn't finish the same play twice.
    if (m_lifeTime < 0) {
      Finish();
      return;
    }
  }
  if (!m_DelayedDeactivate.Enable) return;
  m_DelayedDeactivate.TimeRemain -= passed;
  if (m_DelayedDeactivate.TimeRemain > 0) return;
  m_DelayedDeactivate.Reset();
  const auto manager = VFXManager::Instance();
  if (m_DelayedDeactivate.NotifyParentOnEnd && manager) manager->RecycleFromGroup(this);
  gameObject().SetActive(false);
}

void VFXEffectHub::Finish() {
  // This pointer turns null when the hub is destroyed, which a listener may do during StopImpl.
  const Ptr<VFXEffectHub> self = this;
  const uint32_t play = m_plays;
  StopImpl(true, false, false);
  // Whoever is told of the end may play it again at once.
  if (self && m_plays == play) gameObject().SetActive(false);
}

void VFXEffectHub::Stop(bool immediate, bool disableSelf, bool destroyOnlyEnd) {
  // A root is always switched off by a stop, whatever the caller passes.
  StopImpl(immediate || m_instantStop, disableSelf || m_isRoot, destroyOnlyEnd);
}

void VFXEffectHub::StopImpl(bool immediate, bool disableSelf, bool destroyOnlyEnd) {
  const Ptr<VFXEffectHub> self = this;
  EndPause();
  m_alwaysUpdate = m_wasAlwaysUpdate;
  // An inactive object gets no Update to count down its wait, so it has to end now.
  const bool endsNow = immediate || !gameObject().activeInHierarchy();
  // What still fades runs at normal speed, and Update counts the wait at the same scale.
  SetTimeScale(1);
  DisableVisualElements(endsNow, false, destroyOnlyEnd);
  if (!self) return;
  m_DelayedActivate.Reset();
  for (int i = 0; i < m_subEffectHubs.Count(); ++i) {
    const Ptr<VFXEffectHub> piece = m_subEffectHubs[i];
    // Each piece fades or ends by its own m_instantStop, not by the way its parent was stopped.
    if (piece) piece->StopImpl(piece->m_instantStop, disableSelf || piece->m_isRoot, false);
    if (!self) return;
  }

  const auto manager = VFXManager::Instance();
  if (m_isRoot || disableSelf) {
    if (!endsNow) {
      m_DelayedDeactivate.Enable = true;
      // Update switches the object off when this has run out; with a tail of -1 that is at the
      // next Update.
      m_DelayedDeactivate.TimeRemain = Tail();
      m_DelayedDeactivate.NotifyParentOnEnd = m_isRoot && manager;
      return;
    }
    gameObject().SetActive(false);
    if (m_isRoot && manager) manager->RecycleFromGroup(this);
  } else if (!endsNow) {
    return;
  }
  const auto listener = OnStopComplete;  // it may play it again, for somebody else
  listener(self);
}

void VFXEffectHub::OnDestroy() {
  const auto manager = VFXManager::Instance();
  // Only roots are known to the manager's groups, so a piece has nothing to take back.
  if (m_isRoot && manager) manager->DestroyFromGroup(this);
}

// ---- While it plays

void VFXEffectHub::SetTimeScale(float timeScale, bool force) {
  // Unless forced, nearly the same scale is skipped for the whole tree.
  if (!force && VFXInterpolator::Comparer::Approximately(timeScale, m_timeScale)) return;
  m_timeScale = timeScale;
  for (const auto& element : m_vfxEffects) {
    if (element) element->SetTimeScale(timeScale);
  }
  if (m_effectAudio) m_effectAudio->SetTimeScale(timeScale);
  for (const auto& particles : m_particles) {
    if (particles) particles->simulationSpeed = timeScale;
  }
  for (const auto& animation : m_animations) {
    if (!animation || !animation->clip) continue;
    if (const auto state = animation->GetState(animation->clip->name())) state->speed = timeScale;
  }
  for (const auto& animator : m_animators) {
    if (animator) animator->speed = timeScale;
  }
  // Pieces of other levels are left out; they get the scale when DoStart plays them.
  ForFollowers([&](VFXEffectHub& piece) { piece.SetTimeScale(timeScale); });
}

void VFXEffectHub::Pause(bool pause) {
  // A hub that always updates ignores the pause itself but still passes it on, and each piece
  // decides by its own flag.
  if (!m_alwaysUpdate) {
    if (pause == m_paused) return;
    m_paused = pause;
    for (const auto& particles : m_particles) {
      // Systems already in the wanted state are left alone, so resuming doesn't call Play on one
      // that wasn't paused.
      if (!particles || particles->isPaused() == pause) continue;
      if (pause) particles->Pause();
      else particles->Play();
    }
    for (const auto& animation : m_animations) {
      if (animation) animation->SetEnabled(!pause);
    }
    for (const auto& animator : m_animators) {
      if (animator) animator->SetEnabled(!pause);
    }
    for (const auto& element : m_vfxEffects) {
      if (element) element->Pause(pause);
    }
    if (m_effectAudio) m_effectAudio->Pause(pause);
  }
  ForFollowers([&](VFXEffectHub& piece) { piece.Pause(pause); });
}

// Everything else starts or stops as if it had never been paused.
void VFXEffectHub::EndPause() {
  // The flag is cleared and tested in one step, so a second call does nothing.
  if (!std::exchange(m_paused, false)) return;
  for (const auto& animation : m_animations) {
    if (animation) animation->SetEnabled(true);
  }
  if (m_effectAudio) m_effectAudio->Pause(false);
}

void VFXEffectHub::SetSortingLayer(int32_t sortingLayer, int32_t orderInLayer) {
  // Only a root trusts the cache; a piece writes its renderers each time it is asked.
  if (m_isRoot && _layerCache.isValid && _layerCache.layer == sortingLayer && _layerCache.order == orderInLayer) return;
  const auto sort = [&](const auto& renderers) {
    for (const auto& renderer : renderers) {
      if (!renderer) continue;
      renderer->sortingLayerID = sortingLayer;
      renderer->sortingOrder = orderInLayer;
    }
  };
  for (const auto& text : m_texts) {
    if (!text || text->GetComponentInParent<Canvas>(true)) continue;  // those of a canvas are sorted by it
    text->sortingLayerID = sortingLayer;
    text->sortingOrder = orderInLayer;
  }
  sort(m_particleRenderers);
  sort(m_renderers);
  for (const auto& piece : m_subEffectHubs) {
    if (piece) piece->SetSortingLayer(sortingLayer, orderInLayer);
  }
  _layerCache = {sortingLayer, orderInLayer, true};
}

void VFXEffectHub::SetAlwaysUpdateThatWillSwitchBackLater(bool alwaysUpdate) { m_alwaysUpdate = alwaysUpdate; }

void VFXEffectHub::SetDebugInfo(const std::string& info, Ptr<Object> object) {
  // For the object itself the text stays as given, such as "Hit"; a piece named "Sparks" turns it
  // into "Hit/Sparks".
  const std::string path = object == Ptr<Object>(this) ? info : info + "/" + name();
  for (const auto& element : m_vfxEffects) {
    if (element) element->SetDebugInfo(path, object);
  }
}

}  // namespace zarn::Moxa::VFX
