#pragma once

#include "app/cutscene/value_clips.h"

namespace zarn {
class MeshText;
}

namespace zarn::Vantor {

// Says between which numbers the clips of its object count.
class NumberTextController : public Component {
 public:
  float StartNumber = 0, EndNumber = 0;
};

namespace ActionClips {

// Counts up or down in a text that holds a number.
class NumberChangeRunetext : public ActorActionClip {
 public:
  ClipDataFloat Number;
  int32_t KeepDecimal = 0;      // digits behind the point
  bool FillLeftZero = false;    // as many characters as the longest has
  bool FixedFigures = false;    // or as many as this:
  int32_t FixedStringLength = 0;

  void FormatConfig() { Number.Init(); }

 protected:
  void OnEnter() override;
  void OnUpdate(float time) override;
  void OnExit() override { m_startPlay = false; }
  void OnReverse() override { Number.SetOri2Cur(); }

 private:
  double Rounded(double number) const;  // halves to even
  std::string ToText(float number) const;
  float TargetNumber() const;
  void Write() const;

  Ptr<MeshText> m_target;
  bool m_isNum = true, m_startPlay = false;
  size_t m_maxNumLength = 0;
};

}  // namespace ActionClips
}  // namespace zarn::Vantor
