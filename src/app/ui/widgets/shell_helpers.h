#pragma once

#include <string>

#include "engine/audio/audio_engine.h"
#include "engine/core/list.h"
#include "engine/gfx/camera.h"

namespace zarn {
class AxisAction;
class ButtonAction;
class Slider;
}
namespace zarn::Moxa::Sonavox {
class SonavoxAudioAssist;
}

namespace zarn {

// Puts children into one of several orders, by a number that animations move.
class AnimateChildTransformSiblings : public Component {
 public:
  struct OrderPreset {
    List<std::string> childNames;
  };
  int32_t m_orderKey = 0;
  List<OrderPreset> orderPresets;

  void ApplyCurrentOrder();
  void ProcessOrderChange(const OrderPreset& preset);  // those that it names come last

 private:
  void Update() override;

  int32_t m_lastOrderKey = -1;
};

// Shows on the slider beside it how far a cue has come. A stick moves it; the cue goes on from there.
class AudioProgressBar : public Component {
 public:
  Ptr<ButtonAction> ToggleBtn;
  std::string PauseTag = "Audio_Pause", PlayTag = "Audio_Play";
  float SeekApplyDelay = 0.5f;  // seconds after the stick rests
  float SeekSpeed = 0.1f;       // parts of the cue a second
  Ptr<Moxa::Sonavox::SonavoxAudioAssist> AudioAssist;
  Ptr<AxisAction> SeekAxis;
  int32_t CombinedId = 0;  // the cue's number
  bool IsPaused = true;

  void BindSeekAxis(Ptr<AxisAction> axis);
  void Play(const std::string& cue);
  void TsPlay(int32_t cueId);
  void Stop();
  void Goto(float normalized);
  bool Toggle() { return IsPaused = !IsPaused; }
  PROPERTY bool HasEnded() const;  // or there was none
  void ApplySeek();
  void UpdateSlider();

  HIDDEN void Awake() override;
  HIDDEN void OnDestroy() override;

 private:
  void Update() override;
  void OnSeek(float direction) { _seekDir = direction; }
  void ShowTag() const;

  float _seekDir = 0, _seekDelay = -1;
  Ptr<Slider> _progress;
  PlaybackId _playback = 0;  // 0: none
  double _totoalTime = 1;    // milliseconds
};

// Stays where an object of the world is seen.
class UIFollowTarget : public Component {
 public:
  Ptr<Transform> target;
  Ptr<Camera> gameCamera, uiCamera;  // by default the main one, and that of the windows
  Vector3 Offset;

  PROPERTY Ptr<Transform> Target() const { return target; }
  void SetTarget(Ptr<Transform> followed);
  void SetTarget(Ptr<Transform> followed, Vector3 offset);
  void TryInitCamera();
  Vector3 GetTargetPosition() const { return target ? target->position() : Vector3(); }

  HIDDEN void Start() override { TryInitCamera(); }

 private:
  void LateUpdate() override;
};

// Tells the rest of the interface what may be done with a player.
class UIPlayerOptions : public Component {
 public:
  enum class PlayerOptions : int32_t { None = 0, Friends = 1, Guild = 2, PrivateChat = 4, BlackList = 8 };
  PlayerOptions Options = PlayerOptions::Friends;

  void UpdateOptions() const;
  static bool HasOption(PlayerOptions option);
  HIDDEN void OnEnable() override { UpdateOptions(); }
};

class CameraRange : public Component {};
class NullFancyData : public Object {};

}  // namespace zarn
