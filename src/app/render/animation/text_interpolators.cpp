/*
 * Connects the text interpolators to MeshText: each kind gets one getter and one setter of the
 * text, and Read and Write call just these. Nothing is kept between calls, and the interpolator's
 * settings aren't consulted. The explicit instantiations at the end have to follow the
 * specializations.
 */
#include "app/render/animation/text_interpolators.h"

#include "app/render/animation/interpolator_property.h"
#include "engine/ui/graphics/mesh_text.h"

namespace zarn::Moxa::VFXInterpolator {

namespace {

// Each name passed here has to stand for a single member function, as auto can't choose between
// overloads.
template <auto get, auto set> struct TextProperty : PropertyAccess<MeshText> {
  // Plain auto returns a copy, even if the getter hands out a reference.
  static auto Read(MeshText& text, const InterpolatorBase&) { return (text.*get)(); }
  template <class V> static void Write(MeshText& text, const InterpolatorBase&, V value) { (text.*set)(value); }
};

}  // namespace

template <> struct PropertyOf<RunetextColorInterpolator> : TextProperty<&MeshText::color, &MeshText::SetColor> {};
template <> struct PropertyOf<RunetextFontSizeInterpolator> : TextProperty<&MeshText::fontSize, &MeshText::SetFontSize> {};
template <> struct PropertyOf<RunetextSpacingCharInterpolator>
    : TextProperty<&MeshText::characterSpacing, &MeshText::SetCharacterSpacing> {};
template <> struct PropertyOf<RunetextUnderlayColorInterpolator>
    : TextProperty<&MeshText::underlayColor, &MeshText::SetUnderlayColor> {};
template <> struct PropertyOf<RunetextUnderlayDilateInterpolator>
    : TextProperty<&MeshText::underlayDilate, &MeshText::SetUnderlayDilate> {};
template <> struct PropertyOf<RunetextUnderlaySoftnessInterpolator>
    : TextProperty<&MeshText::underlaySoftness, &MeshText::SetUnderlaySoftness> {};

template struct KindRuns<RunetextColorInterpolator>;
template struct KindRuns<RunetextFontSizeInterpolator>;
template struct KindRuns<RunetextSpacingCharInterpolator>;
template struct KindRuns<RunetextUnderlayColorInterpolator>;
template struct KindRuns<RunetextUnderlayDilateInterpolator>;
template struct KindRuns<RunetextUnderlaySoftnessInterpolator>;

}  // namespace zarn::Moxa::VFXInterpolator
