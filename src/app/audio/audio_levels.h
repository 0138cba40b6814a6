#pragma once

namespace zarn::Moxa::Sonavox {

// Takes sounds back for a while, whatever volumes the player has chosen: music while somebody talks or time stands still,
// and everything while the player looks elsewhere.
class AudioLevels {
 public:
  bool isMinimized = false, isFocused = true;

  void Update();  // in each frame

 private:
  // How far it has come from nothing to all.
  struct Fade {
    float value = 0;
    void Go(bool on, float seconds, float back);
  };

  Fade talk, pause, away, hidden;
};

}  // namespace zarn::Moxa::Sonavox
