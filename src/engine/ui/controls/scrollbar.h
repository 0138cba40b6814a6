#pragma once

#include "engine/ui/controls/sliding_control.h"

namespace zarn {

// Shows and moves the visible part of something larger.
class Scrollbar : public SlidingControl {
 public:
  SAVED PROPERTY float value() const { return current; }  // from 0 to 1
  void SetValue(float value) { Set(value, true); }
  void SetValueWithoutNotify(float value) { Set(value, false); }
  SAVED PROPERTY float size() const { return handleSize; }  // of the handle, as a part of the line
  void SetSize(float size);

  Event<float> onValueChanged;
  List<WiredCall> wiredValueChanged;

 protected:
  void Show() override;
  void SetPortion(float start) override;
  void MoveBy(int steps) override { SetValue(current + 0.1f * static_cast<float>(steps)); }

 private:
  void Set(float value, bool notify);

  float current = 0;
  float handleSize = 0.2f;
};

}  // namespace zarn
