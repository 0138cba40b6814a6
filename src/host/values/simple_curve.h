#pragma once

#include <string>

#include "engine/anim/curve/animation_curve.h"
#include "engine/core/ordered_map.h"
#include "engine/scene/component.h"

namespace zarn {

// Curves of a template by their tags. Of two with the same tag the later one counts.
class SimpleCurve : public Component {
 public:
  static constexpr float InvalidValue = -999999;  // there is no such tag
  struct Data {
    std::string Tag;
    AnimationCurve Curve;
    float Duration = 0;  // in seconds
  };
  List<Data> Values;

  PROPERTY const OrderedMap<std::string, Data>& Map() const;  // made when it is first asked for
  float GetValue(const std::string& tag, float fraction) const;
  float GetDuration(const std::string& tag) const;
  AnimationCurve GetCurve(const std::string& tag) const;  // a straight one for no tag
  void SaveInRunTime(Ptr<Component>) {}

 private:
  mutable OrderedMap<std::string, Data> m_map;
};

}  // namespace zarn
