/*
 * Computes the numbers a clip shows between a start and an end value, for one number or for up to
 * four together. SetOriginal stores the present values and must come before TrySetOri2From and
 * SetOri2Cur, which read them. InitCur and UpdateCur set Current, and MergeVal puts that into the
 * values given to it. The versions for several numbers pass each call on to their axes and skip
 * the null ones.
 */
#include "app/cutscene/clip_data.h"

#include <algorithm>

#include "engine/core/format.h"
#include "host/utility/extension.h"

namespace zarn::Vantor {
namespace {

float& Part(Vector4& values, size_t axis) { return *std::array{&values.x, &values.y, &values.z, &values.w}[axis]; }

std::string DescribeWay(const std::string& from, bool isConstant, const std::string& to) {
  return isConstant ? from : Format("{0} -> {1}", from, to);
}

}  // namespace

void ClipDataFloat::Init() {
  // With both ends equal, UpdateCur yields the same number at any progress.
  if (Constant) To = From;
}

void ClipDataFloat::TrySetOri2From() {
  if (FromCurrent) From = Original;
}

void ClipDataFloat::UpdateCur(float timeProgress) {
  // From 2 to 6 with a curve value of 0.25 gives 3. A curve that overshoots to 1.2 stops at 6.
  if (Control) Current = From + (To - From) * std::clamp(Curve.Evaluate(timeProgress), 0.0f, 1.0f);
}

void ClipDataFloat::CopyFrom(const ClipDataFloat& c, bool exceptValue) {
  Control = c.Control;
  Constant = c.Constant;
  FromCurrent = c.FromCurrent;
  Curve.keys = c.Curve.keys;
  // The settings are shared by now; the caller's axis keeps its own From and To.
  if (exceptValue) return;
  From = c.From;
  To = c.To;
}

std::string ClipDataFloat::GetSimpleInfo() const {
  return Control ? DescribeWay(FromCurrent ? "*" : Format("{0}", From), Constant, Format("{0}", To)) : "[x]";
}

// ---- Several

void ClipDataAxes::Init() {
  const Axes axes = FindAxes();
  for (ClipDataFloat* axis : axes)
    if (axis != nullptr) axis->Init();
  if (Split) return;
  // Without Split the group's own Control decides, so the first axis is switched on and its
  // settings are copied to the others. Its values go along if Uniform is set.
  axes[0]->Control = true;
  for (size_t i = 1; i < axes.size(); ++i)
    if (axes[i] != nullptr) axes[i]->CopyFrom(*axes[0], !Uniform);
}

void ClipDataAxes::SetOriginal(Vector4 values) {
  const Axes axes = FindAxes();
  for (size_t i = 0; i < axes.size(); ++i)
    if (axes[i] != nullptr) axes[i]->SetOriginal(Part(values, i));
}

void ClipDataAxes::TrySetOri2From() {
  for (ClipDataFloat* axis : FindAxes())
    if (axis != nullptr) axis->TrySetOri2From();
}

void ClipDataAxes::InitCur() {
  for (ClipDataFloat* axis : FindAxes())
    if (axis != nullptr) axis->InitCur();
}

void ClipDataAxes::SetOri2Cur() {
  for (ClipDataFloat* axis : FindAxes())
    if (axis != nullptr) axis->SetOri2Cur();
}

Vector4 ClipDataAxes::MergeVal(Vector4 values) const {
  if (!Control) return values;
  // FindAxes hands out changeable pointers and so isn't const; here the axes are just read.
  const Axes axes = const_cast<ClipDataAxes*>(this)->FindAxes();
  for (size_t i = 0; i < axes.size(); ++i)
    if (axes[i] != nullptr) Part(values, i) = axes[i]->MergeVal(Part(values, i));
  return values;
}

void ClipDataAxes::UpdateCur(float timeProgress) {
  if (!Control) return;
  for (ClipDataFloat* axis : FindAxes())
    if (axis != nullptr) axis->UpdateCur(timeProgress);
}

void ClipDataAxes::SetFrom(Vector4 values, const std::string& subProp) {
  // "G" in "RGBA" gives 1, which is the y of the values. The size is checked first because find
  // returns 0 for an empty name, which would change the first axis.
  const size_t i = subProp.size() == 1 ? Names().find(subProp) : std::string_view::npos;
  if (i != std::string_view::npos) FindAxes()[i]->From = Part(values, i);
}

std::string ClipDataColor::GetSimpleInfo() const {
  if (!Control) return "[x]";
  // With settings of their own, the colour parts have no common swatch, so alpha alone is
  // described.
  if (Split) return A.Control ? A.GetSimpleInfo() : "";
  const auto swatch = [](float r, float g, float b, float a) {
    return "<color=#" + Extension::Color2StringHex({r, g, b, a}) + ">█</color>";
  };
  return DescribeWay(A.FromCurrent ? "*" : swatch(R.From, G.From, B.From, A.From), A.Constant,
                     swatch(R.To, G.To, B.To, A.To));
}

}  // namespace zarn::Vantor
