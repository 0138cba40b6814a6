#pragma once

#include <optional>
#include <string>

#include "engine/audio/sound_source.h"
#include "engine/core/delegate.h"
#include "engine/core/list.h"
#include "math/support/game_utility.h"

namespace zarn::Moxa::Sonavox {

class SonavoxAudioAssist;
class SonavoxMovieAssist;

using SpecialTargetType = GameUtility::SpecialTargetType;

// The sound component of an object, or the first one below it.
Ptr<SonavoxAudioAssist> FindAudioAssist(const Ptr<GameObject>& object);

// An event whose listeners answer. The last one counts.
class RefValueEvent : public Object {
 public:
  void add(Delegate<float()> listener) { listeners.push_back(std::move(listener)); }
  void remove(const Delegate<float()>& listener);
  HIDDEN std::optional<float> Ask() const;  // none: nobody listens

 private:
  List<Delegate<float()>> listeners;
};

// Sets a control of sounds by how far away the listener is: in units of the range that lies in its direction.
class SonavoxAisacControl : public Component {
 public:
  // Whose sounds are controlled. They are looked for when a value changes, until somebody is found.
  struct ControlTarget {
    SpecialTargetType Type = SpecialTargetType::None;
    std::string BindName;
    Ptr<Transform> Target;  // of kind Custom
    UNSAVED Ptr<SoundSource> Audio;
    UNSAVED List<Ptr<SonavoxAudioAssist>> AudioAssists;

    void SetAisac(const std::string& aisac, float value);
    void tryFindTarget();
    void tryAddToAudioAssistList(Ptr<GameObject> object);
    PROPERTY bool hasParam() const {
      return Type == SpecialTargetType::MapElement || Type == SpecialTargetType::TLParticipant;
    }

   private:
    bool IsBound() const;

    float m_effectAisacValue = -1;
  };

  std::string Aisac;
  float DefVal = 0;                    // without a reference value, or beyond the two below
  float ZeroRefVal = 0, OneRefVal = 1;
  List<Vector3> ListRange;  // the signs say where the listener must be; 0: anywhere, and this axis doesn't count
  List<ControlTarget> Targets;
  Ptr<SonavoxMovieAssist> InvalidateMovie;  // one with sounds of its own
  UNSAVED RefValueEvent GetRefValue;  // instead of the distance

  PROPERTY Ptr<Transform> listener();
  float getReferenceVal();
  float getAisacVal(float refVal) const;
  float getDistanceVal();  // NaN when there is none
  int32_t posInValidRangeRough(float x, float y, float z) const;  // the first range that admits it, or -1
  static bool samePlusMinus(float a, float b);

  HIDDEN void Awake() override;
  HIDDEN void OnDestroy() override;

 private:
  void Update() override;

  List<Vector3> m_listRangeParams;  // one divided by each range
  float m_refValue = 0, m_aisacValue = 0;
  Ptr<Transform> m_listener;
};

}  // namespace zarn::Moxa::Sonavox
