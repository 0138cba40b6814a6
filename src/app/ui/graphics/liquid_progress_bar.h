#pragma once

#include "engine/anim/curve/animation_curve.h"
#include "engine/anim/tween/tween_sequence.h"
#include "engine/ui/graphics/image.h"

namespace zarn {
class ParticleSystem;
}

namespace zarn::Moxa::UI {

// Shows a level as a liquid, whose surface moves in waves and surges when the level changes.
class LiquidProgressBar : public Image {
 public:
  struct Grid {
    int32_t X = 1, Y = 1;
  };

  float Range = 0;  // the level, from 0 to 1
  float waveSpeed = 1, maxWaveSpeed = 0, minWaveSpeed = 0;  // while it surges, and at rest
  float flowTime = 0;    // seconds that a change takes, and each half of a surge
  float waveHeight = 0.1f, waveTime = 0;
  Grid SubdivisionSurface;  // columns and rows of the mesh; the last two rows are the surface
  float waveOffset = 0;     // between its two lines
  Color color2;             // of the upper one
  AnimationCurve moveCurve = AnimationCurve::Linear(0, 0, 1, 1);
  AnimationCurve flowCurveStart = moveCurve, flowCurveEnd = moveCurve;
  UNSAVED Ptr<ParticleSystem> Bubble;  // the first one below

  PROPERTY float fillAmount() const { return (Range - 0.5f) * 2; }
  void SetHeight(float level);

  HIDDEN void OnEnable() override;
  HIDDEN void OnDestroy() override;
  HIDDEN void PopulateMesh(MeshBuilder& mesh) override;

 private:
  void Update() override;
  void AnimateLevel(float level);
  void Surge();
  void ShowBubbles(float level) const;

  Ref<Tween> moveTween;
  Ref<TweenSequence> flowSequence;
};

}  // namespace zarn::Moxa::UI
