#pragma once

#include "engine/scene/component.h"

namespace zarn {

class MeshText;

// Shows in a corner how long messages to the relay take, and how many frames there are in a second.
class FpsPingDisplay : public Component {
 public:
  // Frames in the latest second, by the clock on the wall.
  class FpsCalc {
   public:
    void Update();
    PROPERTY float Fps() const { return m_fps; }

   private:
    int32_t m_frames = 0;
    int64_t m_lastTickCount = 0;  // 0: none yet
    float m_fps = 0;
  };

  // Templates know the two by these names, though each shows what the other is called after.
  bool ShowFps = true, ShowPing = true;
  Ptr<MeshText> TextFps;   // the ping
  Ptr<MeshText> TextPing;  // the frame rate

 private:
  void Update() override;
  void refresh1S() const;

  FpsCalc m_FpsCalc;
  float m_refreshEllaps = 0;
};

}  // namespace zarn
