#pragma once

#include "app/battle/map/regions.h"
#include "engine/core/list.h"

namespace zarn {

struct SceneVolumeData {
  float CameraTargetYOffset = 0;

  void DampTo(const SceneVolumeData& to, float totalTime, float dt);
  static float DampFloat(float from, float to, float timeRatio);
};

// A region of a stage that wants the camera to look higher or lower.
class SceneVolume : public LogicRegion {
 public:
  SceneVolumeData Data{3.2f};
  int32_t Priority = 1;
  float LerpInSpeed = 1, LerpOutSpeed = 1;  // parts of the whole in a second; 0 is at once

  PROPERTY MapElementType Type() const override { return MapElementType::SceneVolume; }
  void SetType(MapElementType) override {}
};

// Blends between the volumes that somebody passes through. Whoever uses it registers the volumes and updates it.
class SceneVolumeDataMgr : public Object {
 public:
  struct Blend {
    SceneVolumeData Data;
    float Weight = 0;
  };

  PROPERTY static Ref<SceneVolumeDataMgr> Instance();
  static void ClearCache() { s_instance = nullptr; }

  void Reg(Ptr<SceneVolume> volume);
  void UnReg(Ptr<SceneVolume> volume);
  Ptr<SceneVolume> GetCurVolume(float x, float y) const;  // the one of the highest priority
  void DoUpdate(float dt, float x, float y);
  Blend GetCurVolumeData() const { return {m_volumeData, m_lerpExternal}; }

 private:
  static inline Ref<SceneVolumeDataMgr> s_instance;

  List<Ptr<SceneVolume>> m_volumeList;  // the highest priority first
  Ptr<SceneVolume> m_curVolume;
  SceneVolumeData m_volumeData;
  float m_lerpExternal = 0, m_lerpSpeedExternal = 0;
};

}  // namespace zarn
