/*
 * Keeps a stat's value as raw bits, notes when a write changes it, and judges by VType whether the
 * maximum is reached.
 */
#include "app/account/stores/achievements.h"

#include "app/render/animation/comparer.h"
#include "engine/core/log.h"

namespace zarn {

void Stats::SetIntVal(int32_t value) {
  // The mark is only ever added here, so writing the same value again doesn't drop a change that
  // is still to be sent.
  _dirty |= value != IntVal();
  _val = std::bit_cast<uint32_t>(value);
}
void Stats::SetFloatVal(float value) {
  _dirty |= value != FloatVal();
  _val = std::bit_cast<uint32_t>(value);
}

bool Stats::ReachMax() const {
  switch (VType()) {
    case ValueType::Int: return MaxVal <= IntVal();
    case ValueType::Float: return Moxa::VFXInterpolator::Comparer::Approximately(FloatVal(), static_cast<float>(MaxVal));
    default: Log(LogLevel::Error, "Store", "Unhandled Type Avg"); return false;
  }
}

}  // namespace zarn
