/*
 * Holds a frame's real time, its scale and their product, which only the setter updates: 0.02
 * seconds at scale 2 give a DeltaTime of 0.04.
 */
#pragma once

#include "fixed/fp.h"

namespace zarn {

// The time of one battle frame, in seconds.
struct DeltaTimeAndScale {
  Fp m_RealDeltaTime, m_TimeScale, m_DeltaTime;

  PROPERTY constexpr Fp RealDeltaTime() const { return m_RealDeltaTime; }
  PROPERTY constexpr Fp TimeScale() const { return m_TimeScale; }
  PROPERTY constexpr Fp DeltaTime() const { return m_DeltaTime; }
  constexpr void SetRealTimeAndScale(Fp realDt, Fp scale) {
    m_RealDeltaTime = realDt;
    m_TimeScale = scale;
    m_DeltaTime = Fp::FastMul(realDt, scale);
  }
};

}  // namespace zarn
