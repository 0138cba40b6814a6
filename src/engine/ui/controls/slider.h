/*
 * A number kept between two limits, changed by code, by dragging or by keys. These three ways end
 * in Set, which limits the value, rounds it if asked, and notifies only on a change.
 */
#pragma once

#include "engine/ui/controls/sliding_control.h"

namespace zarn {

// A number between two others, set by dragging.
class Slider : public SlidingControl {
 public:
  SAVED PROPERTY float minValue() const { return min; }
  void SetMinValue(float value);
  SAVED PROPERTY float maxValue() const { return max; }
  void SetMaxValue(float value);
  SAVED PROPERTY bool wholeNumbers() const { return isWhole; }
  void SetWholeNumbers(bool whole);
  SAVED PROPERTY float value() const { return current; }
  void SetValue(float value) { Set(value, true); }
  void SetValueWithoutNotify(float value) { Set(value, false); }
  PROPERTY float normalizedValue() const;  // from 0 to 1
  // From 10 to 20, a portion of 0.3 gives 13.
  void SetNormalizedValue(float portion) { SetValue(min + (max - min) * portion); }

  SAVED PROPERTY Ptr<RectTransform> fillRect() const { return fill; }  // reaches from the beginning to the value
  void SetFillRect(Ptr<RectTransform> rect);

  Event<float> onValueChanged;
  List<WiredCall> wiredValueChanged;

 protected:
  void Show() override;
  // Show gives the handle's anchors no length along the line, so where it begins is already the
  // value's portion.
  void SetPortion(float start) override { SetNormalizedValue(start); }
  void MoveBy(int steps) override;

 private:
  void Set(float value, bool notify);

  float min = 0;
  float max = 1;
  bool isWhole = false;
  float current = 0;
  Ptr<RectTransform> fill;
};

}  // namespace zarn
