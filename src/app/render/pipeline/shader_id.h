/*
 * Turns the names of shader properties into ids once, at the start of the program, so that drawing
 * code needn't handle strings. One macro makes both the field and the name from a single word,
 * which keeps them alike. Names known only at run time go through ToID.
 */
#pragma once

#include "engine/gfx/property.h"

namespace zarn {

// Names that shaders and code have in common.
struct HIDDEN ShaderID {
  static PropertyId ToID(std::string_view name) { return PropertyToID(name); }

// The word is made a string and joined to the underscore, so MainTex stands for "_MainTex".
// Renaming a field therefore also changes the name looked for in the shaders. As inline statics
// the fields exist once in the program, however many sources include them.
#define ZARN_SHADER_ID(name) static inline const PropertyId name = PropertyToID("_" #name)
  ZARN_SHADER_ID(Tick);
  ZARN_SHADER_ID(ModTick);
  ZARN_SHADER_ID(NormalTexture);
  ZARN_SHADER_ID(PositionTexture);
  ZARN_SHADER_ID(DepthTexture);
  // Written out, because the macro would make "_Stencil" of it.
  static inline const PropertyId Stencil = PropertyToID("_StencilTexture");
  ZARN_SHADER_ID(GrabTexture);
  ZARN_SHADER_ID(Cull);
  ZARN_SHADER_ID(Extra);
  ZARN_SHADER_ID(Extra2);
  ZARN_SHADER_ID(MainTex);
  ZARN_SHADER_ID(MainTex_ST);
  ZARN_SHADER_ID(SourceTex);
  ZARN_SHADER_ID(BlendSrc);
  ZARN_SHADER_ID(BlendDst);
  ZARN_SHADER_ID(PaletteTex);
  ZARN_SHADER_ID(PaletteIndex);
  ZARN_SHADER_ID(AlphaScale);
  ZARN_SHADER_ID(AddColor);
  ZARN_SHADER_ID(TintColor);
  ZARN_SHADER_ID(OutlineColor);
  ZARN_SHADER_ID(GlobalEmission);
  ZARN_SHADER_ID(Emission);
  ZARN_SHADER_ID(EmissionX);
  ZARN_SHADER_ID(EmissionY);
  ZARN_SHADER_ID(EmissionZ);
  ZARN_SHADER_ID(EmissionA);
  ZARN_SHADER_ID(AmbientScale);
  ZARN_SHADER_ID(EmissionIntensity);
  ZARN_SHADER_ID(ScreenScale);
  ZARN_SHADER_ID(LightMap2);
  ZARN_SHADER_ID(LightMap);
  ZARN_SHADER_ID(BrightMap);
  ZARN_SHADER_ID(HighlightMap);
  ZARN_SHADER_ID(AmbientMap);
  ZARN_SHADER_ID(SLightMap);
  ZARN_SHADER_ID(SBrightMap);
  ZARN_SHADER_ID(SHighlightMap);
  ZARN_SHADER_ID(SAmbientMap);
  ZARN_SHADER_ID(BrightTex);
  ZARN_SHADER_ID(LightPosition);
  ZARN_SHADER_ID(LightOffset);
  ZARN_SHADER_ID(LightRange);
  ZARN_SHADER_ID(LightColor);
  ZARN_SHADER_ID(SceneLightMask);
  ZARN_SHADER_ID(HighlightThickness);
  ZARN_SHADER_ID(Color);
  ZARN_SHADER_ID(Color0);
  ZARN_SHADER_ID(Color1);
  ZARN_SHADER_ID(Color2);
  ZARN_SHADER_ID(Color3);
  ZARN_SHADER_ID(ShadowVP);
  ZARN_SHADER_ID(ShadowMap);
  ZARN_SHADER_ID(PreTransform);
  ZARN_SHADER_ID(InnerAngle);
  ZARN_SHADER_ID(OutterAngle);
  ZARN_SHADER_ID(InnerRange);
  ZARN_SHADER_ID(VolumeColor);
  ZARN_SHADER_ID(FalloffIntensity);
  ZARN_SHADER_ID(FalloffDistance);
  ZARN_SHADER_ID(FalloffOffset);
  ZARN_SHADER_ID(ShapeType);
  ZARN_SHADER_ID(TexScale);
  ZARN_SHADER_ID(ZWrite);
#undef ZARN_SHADER_ID
};

}  // namespace zarn
