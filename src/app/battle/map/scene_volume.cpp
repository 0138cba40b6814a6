/*
 * Finds the volume of the highest priority at a point, and blends a camera offset and a weight
 * between 0 and 1 accordingly. DoUpdate does this on each call, relying on the order in which Reg
 * keeps the list.
 */
#include "app/battle/map/scene_volume.h"

#include <algorithm>

namespace zarn {

float SceneVolumeData::DampFloat(float from, float to, float timeRatio) {
  return from + (to - from) * std::clamp(timeRatio, 0.0f, 1.0f);
}

void SceneVolumeData::DampTo(const SceneVolumeData& to, float totalTime, float dt) {
  CameraTargetYOffset = DampFloat(CameraTargetYOffset, to.CameraTargetYOffset, totalTime > 0 ? dt / totalTime : 1);
}

Ref<SceneVolumeDataMgr> SceneVolumeDataMgr::Instance() {
  if (!s_instance) s_instance = MakeRef<SceneVolumeDataMgr>();
  return s_instance;
}

void SceneVolumeDataMgr::Reg(Ptr<SceneVolume> volume) {
  if (!volume || std::ranges::find(m_volumeList, volume) != m_volumeList.end()) return;
  // Volumes that are gone must leave first, since the search below reads the priority of the
  // entries.
  std::erase_if(m_volumeList, [](const Ptr<SceneVolume>& old) { return !old; });
  // Stops at the first lower priority, so equal ones stay in the order of registration: a new 5 in
  // 9, 5, 3 goes before the 3.
  const auto place =
      std::ranges::find_if(m_volumeList, [&](const auto& other) { return other->Priority < volume->Priority; });
  m_volumeList.insert(place, volume);
}

void SceneVolumeDataMgr::UnReg(Ptr<SceneVolume> volume) { std::erase(m_volumeList, volume); }

Ptr<SceneVolume> SceneVolumeDataMgr::GetCurVolume(float x, float y) const {
  for (const Ptr<SceneVolume>& volume : m_volumeList) {
    if (volume && volume->GetGlobalRect().Contains({x, y})) return volume;
  }
  return nullptr;
}

void SceneVolumeDataMgr::DoUpdate(float dt, float x, float y) {
  const Ptr<SceneVolume> old = m_curVolume, now = GetCurVolume(x, y);
  m_curVolume = now;
  if (!old && !now) {
    if (m_lerpSpeedExternal > 0) m_lerpExternal = std::max(0.0f, m_lerpExternal - dt * m_lerpSpeedExternal);
    return;
  }

  const bool goesIn = now && (!old || now->Priority > old->Priority);
  const float speed = goesIn ? now->LerpInSpeed : old->LerpOutSpeed;
  // Coming from outside, the offset is taken at once and the weight alone fades it in.
  if (now) m_volumeData.DampTo(now->Data, old && speed > 0 ? 1 / speed : 0, dt);

  m_lerpSpeedExternal = speed;
  if (speed <= 0) m_lerpExternal = now ? 1 : 0;
  else m_lerpExternal = std::clamp(m_lerpExternal + (now ? dt : -dt) * speed, 0.0f, 1.0f);
}

}  // namespace zarn
