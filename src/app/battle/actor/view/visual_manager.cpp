/*
 * Lets the picture of an actor glide after the steps of the logic. AddVisualInfo queues one state
 * for a frame, and UpdateVisualObject takes the queued states and damps a separate transform
 * towards them, below which Init has hung the model's picture. With smoothing off the logic
 * transform itself is handed out, and both the queue and the updates are skipped. InitSingleton
 * has to come before the first object, which is made below m_mainObj.
 */
#include "app/battle/actor/view/visual_manager.h"

#include <limits>

#include "app/battle/actor/view/actor_model.h"
#include "engine/anim/curve/smooth_damp.h"
#include "engine/core/frame_time.h"
#include "math/support/pvp_define.h"

namespace zarn {

namespace {

constexpr float catchUpTime = 0.06f;

bool IsSmoothed(const Ptr<VisualObject>& object) { return PvpDefine::VisualSmooth && object && object->m_transform; }

void HangBelow(Transform& child, Ptr<Transform> parent) {
  child.SetParent(parent, false);
  child.SetLocalPosition({});
  child.SetLocalRotation({});
}

float Damp(float current, float goal, float& velocity, float time, float seconds) {
  return SmoothDamp(current, goal, velocity, time, std::numeric_limits<float>::infinity(), seconds);
}

}  // namespace

VisualObject::~VisualObject() {
  // The picture goes back below the model first, because it still hangs below the object that is
  // destroyed next. With smoothing off m_transform is the model's own transform and must stay.
  if (m_model && m_model->VisualTransform) HangBelow(*m_model->VisualTransform, &m_model->transform());
  if (m_model && m_transform && m_transform != &m_model->transform()) NamedObject::Destroy(&m_transform->gameObject());
}

void VisualObject::Init(Ptr<ActorModel> model) {
  const auto manager = VisualManager::Instance();
  if (!model || !manager || !model->VisualTransform) return;
  m_model = model;
  m_transform = manager->CreateVisualObject(&model->transform(), model->VisualTransform);
}

void VisualManager::InitSingleton() { m_mainObj = GameObject::Create("VisualManager", &transform()); }

void VisualManager::SetVisualState(bool isShown) { m_mainObj->SetActive(isShown); }

Ptr<Transform> VisualManager::CreateVisualObject(Ptr<Transform> logic, Ptr<Transform> visual) {
  if (!PvpDefine::VisualSmooth) return logic;
  Transform& made = GameObject::Create(logic->gameObject().name(), &m_mainObj->transform())->transform();
  HangBelow(*visual, &made);
  made.SetPosition(logic->position());
  made.SetRotation(logic->rotation());
  return &made;
}

void VisualManager::AddVisualInfo(Ptr<VisualObject> object, Fp3 last, Fp3 blink, Fp3 pos, QuaternionFp dir, bool flash,
                                  const std::string& action) {
  if (!PvpDefine::VisualSmooth || !object) return;
  const auto frame =
      LockstepState::Current ? LockstepState::Current->m_logicFrame : static_cast<uint32_t>(FrameTime::renderedFrameCount);
  // A second state for the same frame replaces the first, so that a frame is followed only once.
  std::erase_if(object->m_visualInfo, [=](const VisualInfo& one) { return one.m_frame == frame; });
  object->m_visualInfo.push_back({frame, pos, dir, flash, last, blink, action});
}

// Takes the states that have gathered, up to one that jumps or adds something at once: that has to be seen.
void VisualObject::TakeStates() {
  while (!m_visualInfo.empty()) {
    const VisualInfo next = std::move(m_visualInfo.front());
    m_visualInfo.erase(m_visualInfo.begin());
    m_targetPos = next.m_pos;
    m_lastPos = next.m_last;
    m_blinkPos = next.m_blink;
    m_targetDir = next.m_dir;
    m_targetFlash = next.m_flash || !m_init;
    m_targetAction = next.m_action;
    m_init = true;
    if (m_targetFlash || m_blinkPos != Fp3{}) return;
  }
}

void VisualManager::UpdateVisualObject(Ptr<VisualObject> object, float deltaTime) {
  if (!IsSmoothed(object)) return;
  VisualObject& seen = *object;
  seen.TakeStates();
  if (!seen.m_init) return;
  const Vector3 target = PvpDefine::GetVector3(seen.m_targetPos);
  Transform& shown = *seen.m_transform;
  shown.SetRotation({});
  if (seen.m_targetFlash) {
    seen.m_velocity = {};
    return shown.SetPosition(target);
  }
  // At the default rate a running actor gets 0.04 * 1.5 = 0.06 seconds and follows more softly;
  // bullets and other actions keep 0.04.
  float time = m_smoothRate * (seen.m_targetAction == "run" && !seen.m_bullet ? 1.5f : 1);
  if (seen.m_preRateTime > 0) {
    time = catchUpTime;
    seen.m_preRateTime = std::max(0.0f, seen.m_preRateTime - deltaTime);
  }
  // At 0.5 the goal lies halfway between the last place and the target; without a lockstep state
  // it is the target itself.
  const float part = LockstepState::Current ? std::clamp(LockstepState::Current->m_fInterpolation, 0.0f, 1.0f) : 1;
  // The exchange empties the blink, so that it is added once and not again on each frame until the
  // next state. It has to be in place before the damping reads the position.
  shown.SetPosition(shown.position() + PvpDefine::GetVector3(std::exchange(seen.m_blinkPos, {})));
  const Vector3 start = PvpDefine::GetVector3(seen.m_lastPos), goal = start + (target - start) * part,
                now = shown.position();
  const Vector3 next = {Damp(now.x, goal.x, seen.m_velocity.x, time, deltaTime),
                        Damp(now.y, goal.y, seen.m_velocity.y, time / 1.5f, deltaTime),
                        Damp(now.z, goal.z, seen.m_velocity.z, time, deltaTime)};
  // During a pre-move the damping still renews the velocity, but its place is not used.
  if (!seen.IsPreMove()) shown.SetPosition(next);
}

void VisualManager::SetVisualObjectActive(Ptr<VisualObject> object, bool active) {
  if (!IsSmoothed(object)) return;
  object->m_transform->gameObject().SetActive(active);
  // Done on hiding and on showing alike, so that the actor does not glide in from an old place.
  object->Forget();
}

}  // namespace zarn
