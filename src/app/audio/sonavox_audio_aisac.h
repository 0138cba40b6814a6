#pragma once

#include <string>

#include "app/audio/sonavox_aisac_control.h"

namespace zarn::Moxa::Sonavox {

// Where the listener is, seen from the object.
enum class RegionType : int32_t { LeftTop = 0, RightTop = 1, LeftBottom = 2, RightBottom = 3 };

enum class SonavoxAisacType : int32_t { Distance = 0, Volume = 1 };

// Sets a control of sounds by how far away the listener is in the plane, while it is in one of some quarters.
class SonavoxAudioAisac : public Component {
 public:
  struct ControlTarget {
    SpecialTargetType Type = SpecialTargetType::None;
    std::string BindName;
    Ptr<Transform> Target;
    UNSAVED Ptr<SoundSource> Audio;
    UNSAVED Ptr<SonavoxAudioAssist> AudioAssist;
  };
  enum class ConditionType : int32_t { SonavoxMovieAssistNoAudio = 0 };
  struct Condition {  // that suspends it
    ConditionType Type = ConditionType::SonavoxMovieAssistNoAudio;
    Ptr<SonavoxMovieAssist> MovieAssist;
  };

  std::string Aisac;
  float ZeroVal = 0, OneVal = 1;  // distances
  List<RegionType> Regions;
  SonavoxAisacType ControlType = SonavoxAisacType::Distance;
  List<ControlTarget> Targets;
  List<Condition> Conditions;
  float DefaultVal = 0;           // while it isn't in effect
  UNSAVED float AisacVal = 0;     // that was last set

  void AutoBind(bool force);
  void AddAudioPlayer(ControlTarget& target);
  void UpdateAisac();
  void SetAisacValue(float value);
  bool CheckRegion() const;
  bool CheckConditionNotEffect() const;
  static bool CheckSonavoxMovieAssistNoAudio(Ptr<SonavoxMovieAssist> movie);

  HIDDEN void Awake() override;
  HIDDEN void OnDestroy() override { SetAisacValue(1); }

 private:
  void Update() override { UpdateAisac(); }

  Ptr<Transform> m_listener;
};

}  // namespace zarn::Moxa::Sonavox
