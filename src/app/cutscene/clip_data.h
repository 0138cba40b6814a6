#pragma once

#include <array>
#include <string>

#include "engine/anim/curve/animation_curve.h"
#include "engine/scene/vectors.h"

namespace zarn::Vantor {

// How a clip changes up to four numbers: whether at all, from where, to where, and along which curve.
//
// It takes the present values, says what to show at the beginning and then at each moment, and goes back to them.
class ClipData : public Object {
 public:
  virtual ~ClipData() = default;
  virtual void Init() = 0;
  virtual void SetOriginal(Vector4 values) = 0;
  virtual void TrySetOri2From() = 0;
  virtual void InitCur() = 0;
  virtual void SetOri2Cur() = 0;
  virtual Vector4 MergeVal(Vector4 values) const = 0;  // what is left alone stays as it is given
  virtual void UpdateCur(float timeProgress) = 0;
};

class ClipDataFloat : public ClipData {
 public:
  bool Control = false;      // otherwise the number is left alone
  bool FromCurrent = false;  // it begins as it is
  bool Constant = false;     // and stays there
  float From = 0, To = 0;
  AnimationCurve Curve = AnimationCurve::Linear(0, 0, 1, 1);
  UNSAVED float Original = 0, Current = 0;

  ClipDataFloat() = default;
  ClipDataFloat(float from, float to) : From(from), To(to) {}

  void Init() override;
  void SetOriginal(float val) { Original = val; }
  HIDDEN void SetOriginal(Vector4 values) override { Original = values.x; }
  void TrySetOri2From() override;
  void InitCur() override { Current = Constant ? To : From; }
  void SetOri2Cur() override { Current = Original; }
  float MergeVal(float outVal) const { return Control ? Current : outVal; }
  HIDDEN Vector4 MergeVal(Vector4 values) const override { return {MergeVal(values.x), 0, 0, 0}; }
  void UpdateCur(float timeProgress) override;
  void SetFrom(float val, const std::string& /*subProp*/) { From = val; }
  void CopyFrom(const ClipDataFloat& c, bool exceptValue);
  std::string GetSimpleInfo() const;
};

// Several numbers that belong together.
class ClipDataAxes : public ClipData {
 public:
  bool Control = false;
  bool Split = false;    // each has settings of its own; otherwise those of the first count for all
  bool Uniform = false;  // and its values too

  void Init() override;
  void SetOriginal(Vector4 values) override;
  void TrySetOri2From() override;
  void InitCur() override;
  void SetOri2Cur() override;
  Vector4 MergeVal(Vector4 values) const override;
  void UpdateCur(float timeProgress) override;
  void SetFrom(Vector4 values, const std::string& subProp);  // of the axis of that name

 protected:
  using Axes = std::array<ClipDataFloat*, 4>;  // null behind the last one
  virtual Axes FindAxes() = 0;
  virtual std::string_view Names() const = 0;  // a letter for each
};

class ClipDataVector2 : public ClipDataAxes {
 public:
  ClipDataFloat X, Y;

 private:
  Axes FindAxes() override { return {&X, &Y}; }
  std::string_view Names() const override { return "XY"; }
};

class ClipDataVector3 : public ClipDataAxes {
 public:
  ClipDataFloat X, Y, Z;

 private:
  Axes FindAxes() override { return {&X, &Y, &Z}; }
  std::string_view Names() const override { return "XYZ"; }
};

class ClipDataColor : public ClipDataAxes {
 public:
  ClipDataFloat R{255, 0}, G{255, 0}, B{255, 0}, A{1, 1};
  std::string GetSimpleInfo() const;

 private:
  Axes FindAxes() override { return {&R, &G, &B, &A}; }
  std::string_view Names() const override { return "RGBA"; }
};

}  // namespace zarn::Vantor
