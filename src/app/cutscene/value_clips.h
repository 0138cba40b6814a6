#pragma once

#include "app/cutscene/action_clip.h"
#include "app/cutscene/clip_data.h"

// Clips that change one property of their actor, or of its children of a name. Going back restores what was there.
namespace zarn::Vantor::ActionClips {

// What such a clip changes, as up to four numbers.
struct HIDDEN AnimatedProperty {
  Ptr<Component> (*find)(GameObject& object);  // added when it is missing
  Vector4 (*read)(Component& target);
  void (*write)(Component& target, Vector4 values);
  std::string (*describe)(const ClipData& data) = nullptr;  // for authors; null: they see the clip's name
};

class ValueClip : public ActorActionClip {
 public:
  void SetFromOriginal(const std::string& /*name1*/, const std::string& /*name2*/) {}
  void FormatConfig() { Data().Init(); }  // for authors
  PROPERTY std::string info() const override;

 protected:
  virtual ClipData& Data() = 0;
  virtual const AnimatedProperty& Property() const = 0;
  virtual void FindTargets();
  void OnEnter() override;
  void OnUpdate(float time) override;
  void OnReverse() override;
  float Progress(float time) const { return length() == 0 ? 0 : time / length(); }

  List<Ptr<Component>> targets;  // the first one's value is read, all are written

 private:
  void Write();
};

// Changes all children of a name, and those below other children.
class ChildValueClip : public ValueClip {
 public:
  std::string ChildTargetName;

 protected:
  void FindTargets() override;
};

extern const AnimatedProperty canvasGroupAlpha, graphicColor, anchoredPosition, localRotation, localScale, rectSize,
    characterSpacing, textSize;

#define ZARN_VALUE_CLIP(Name, Base, Record, Field, property) \
  class Name : public Base { \
   public: \
    Record Field; \
\
   protected: \
    ClipData& Data() override { return Field; } \
    const AnimatedProperty& Property() const override { return property; } \
  }

ZARN_VALUE_CLIP(AlphaCanvasGroup, ValueClip, ClipDataFloat, Alpha, canvasGroupAlpha);
ZARN_VALUE_CLIP(AlphaCanvasGroupChild, ChildValueClip, ClipDataFloat, Alpha, canvasGroupAlpha);
ZARN_VALUE_CLIP(ColorGraphic, ValueClip, ClipDataColor, Color, graphicColor);
ZARN_VALUE_CLIP(ColorGraphicChild, ChildValueClip, ClipDataColor, Color, graphicColor);
ZARN_VALUE_CLIP(MoveRectTransform, ValueClip, ClipDataVector3, Pos, anchoredPosition);
ZARN_VALUE_CLIP(MoveRectTransformChild, ChildValueClip, ClipDataVector3, Pos, anchoredPosition);
ZARN_VALUE_CLIP(RotateRectTransform, ValueClip, ClipDataVector3, Rotation, localRotation);
ZARN_VALUE_CLIP(RotateRectTransformChild, ChildValueClip, ClipDataVector3, Rotation, localRotation);
ZARN_VALUE_CLIP(LocalScaleRectTransform, ValueClip, ClipDataVector3, LocalScale, localScale);
ZARN_VALUE_CLIP(LocalScaleRectTransformChild, ChildValueClip, ClipDataVector3, LocalScale, localScale);
ZARN_VALUE_CLIP(SizeTo, ValueClip, ClipDataVector2, Size, rectSize);
ZARN_VALUE_CLIP(SizeRectTransformChild, ChildValueClip, ClipDataVector2, Size, rectSize);
ZARN_VALUE_CLIP(CharSpaceRunetext, ValueClip, ClipDataFloat, CharSpace, characterSpacing);
ZARN_VALUE_CLIP(FontSizeRunetext, ValueClip, ClipDataFloat, FontSize, textSize);
ZARN_VALUE_CLIP(FontSizeTextChild, ChildValueClip, ClipDataFloat, FontSize, textSize);
#undef ZARN_VALUE_CLIP

}  // namespace zarn::Vantor::ActionClips
