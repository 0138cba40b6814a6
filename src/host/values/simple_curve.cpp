/*
 * Looks curves up by tag in a map that is copied from Values at the first lookup, so Values has to
 * be complete before that.
 */
#include "host/values/simple_curve.h"

namespace zarn {

const OrderedMap<std::string, SimpleCurve::Data>& SimpleCurve::Map() const {
  // With no Values the map stays empty, and the copy is tried again at the next call.
  if (m_map.empty()) {
    for (const Data& data : Values) m_map[data.Tag] = data;
  }
  return m_map;
}

float SimpleCurve::GetValue(const std::string& tag, float fraction) const {
  const Data* data = Map().Find(tag);
  return data != nullptr ? data->Curve.Evaluate(fraction) : InvalidValue;
}

float SimpleCurve::GetDuration(const std::string& tag) const {
  const Data* data = Map().Find(tag);
  return data != nullptr ? data->Duration : InvalidValue;
}

AnimationCurve SimpleCurve::GetCurve(const std::string& tag) const {
  const Data* data = Map().Find(tag);
  return data != nullptr ? data->Curve : AnimationCurve::Linear(0, 0, 1, 1);
}

}  // namespace zarn
