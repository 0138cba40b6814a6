/*
 * Emits copies of an object's meshes at intervals and animates them until they end or the trail is
 * stopped. Play stores the parameters and gathers the meshes, Update drives Advance, and Emit
 * takes each copy from ActorTrailPool into m_workingList. A copy that ends is queued by OnFinished
 * and goes back to the pool in a later Update. ActorTrailProxy finds a trail by its tag and
 * controls it only while it is the trail's last recorded driver.
 */
#include "app/vfx/trail/actor_trail.h"

#include "app/render/animation/material_interpolators.h"
#include "app/render/animation/object_interpolators.h"
#include "framework/time/clocks.h"

namespace zarn::Moxa::VFX {

void ActorTrail::Play(const PlayParam& param, const InterpolatorList& material, const InterpolatorList& transform) {
  if (!isActiveAndEnabled()) return;
  m_paused = false;
  _playParam = param;
  _materialIpp = material;
  _transformIpp = transform;
  _elapsed = _nextEmitTime = 0;
  _finished = false;
  // Only the meshes are gathered anew; copies of an earlier play stay in m_workingList and run on.
  _tuples.clear();
  _tuples.push_back({GetComponent<MeshRenderer>(), GetComponent<MeshFilter>()});
  if (const auto targets = GetComponent<TinterTargets>()) targets->GatherMeshRenderers(_tuples);
  Advance();
}

void ActorTrail::Update() {
  ReturnFinished();
  Advance();
}

// One afterimage a frame at most.
void ActorTrail::Advance() {
  if (_finished || m_paused || (_playParam.lifeTime != 0 && _elapsed >= _playParam.lifeTime)) return;
  _elapsed += GameTime::deltaTime() * m_timeScale;
  if (_elapsed <= _nextEmitTime) return;
  // With trailDeltaTime 0.1 and frames of 0.04, it emits at 0.04, sets the next time to 0.14 and
  // emits again at 0.16.
  _nextEmitTime = _elapsed + _playParam.trailDeltaTime;
  Emit();
}

void ActorTrail::Emit() {
  if (_materialIpp.empty() && _transformIpp.empty()) return;
  const Ptr<ActorTrailPool> pool = ActorTrailPool::Instance();
  for (const auto& [renderer, filter] : _tuples) {
    if (!renderer || !filter) continue;
    const auto copy = pool->Acquire(renderer, filter, _playParam.bind ? Ptr<Transform>(&renderer->transform()) : nullptr);
    if (!copy) continue;
    // Listed before Play, so that ReturnFinished would find it even if its callback came at once.
    m_workingList.push_back(copy);
    copy->Play(_materialIpp, _transformIpp, _onFinished);
    copy->SetTimeScale(m_timeScale);
  }
}

void ActorTrail::OnFinished(Ref<TrailContext> context) {
  if (context->renderer) context->renderer->gameObject().SetActive(false);
  // Only queued, because removing it here could change m_workingList while Stop walks through it.
  _waitToRemove.push_back(std::move(context));
}

void ActorTrail::ReturnFinished() {
  for (const auto& context : _waitToRemove) {
    // Remove succeeds once for each context, so one that was queued twice is still recycled once.
    if (m_workingList.Remove(context)) ActorTrailPool::Recycle(context);
  }
  _waitToRemove.clear();
}

void ActorTrail::Stop() {
  _finished = true;
  _materialIpp.clear();
  _transformIpp.clear();
  for (int i = 0; i < m_workingList.Count(); ++i) m_workingList[i]->Stop();
  _waitToRemove.clear();
  // All of them: one that was destroyed with its object never tells that it has ended.
  for (const auto& context : m_workingList) ActorTrailPool::Recycle(context);
  m_workingList.clear();
}

void ActorTrail::Pause(bool pause) {
  m_paused = pause;
  for (const auto& context : m_workingList) context->DualSet.Pause(pause);
}

void ActorTrail::UpdateTimeScale() {
  for (const auto& context : m_workingList) context->SetTimeScale(m_timeScale);
}

// ---- Of an effect

bool ActorTrailProxy::Drives() const {
  return m_trail && m_trail->GetUserData<ActorTrailProxy>() == Ptr<const ActorTrailProxy>(this);
}

void ActorTrailProxy::Restart(Ptr<IEffectContext> context) {
  if (context != m_prevPoint || !m_trail) {
    // The old trail has to be stopped before m_trail is overwritten; with the same context the
    // trail is kept without a new search.
    Stop();
    m_prevPoint = context;
    m_trail = context ? context->GetTrail(m_tag) : nullptr;
  }
  if (!m_trail) return;
  m_trail->SetUserData(this);
  // Set before Play, whose first Advance already counts time and may emit at this scale.
  m_trail->SetTimeScale(m_timeScale);
  m_trail->Play({m_lifeTime, m_trailDeltaTime, m_bind}, MaterialInterpolators, TransformInterpolators);
}

void ActorTrailProxy::Stop() {
  if (Drives()) m_trail->Stop();
}
void ActorTrailProxy::Pause(bool pause) {
  if (Drives()) m_trail->Pause(pause);
}
void ActorTrailProxy::UpdateTimeScale() {
  if (Drives()) m_trail->SetTimeScale(m_timeScale);
}

Ref<VFXInterpolator::InterpolatorBase> ActorTrailProxy::CustomAddFunctionM() {
  return MakeRef<VFXInterpolator::MaterialFloatInterpolator>();
}
Ref<VFXInterpolator::InterpolatorBase> ActorTrailProxy::CustomAddFunctionT() {
  return MakeRef<VFXInterpolator::TransformPositionInterpolator>();
}

}  // namespace zarn::Moxa::VFX
