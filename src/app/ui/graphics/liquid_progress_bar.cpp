/*
 * Draws an image as a grid whose top edge is a moving sine wave at the height of the level.
 * SetHeight starts a tween of Range, a sequence that speeds the wave up and slows it down again,
 * and the bubbles. Update advances waveTime by the current speed and marks the vertices dirty, so
 * PopulateMesh picks up what the tweens have written.
 */
#include "app/ui/graphics/liquid_progress_bar.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/anim/particles/particle_system.h"
#include "engine/anim/tween/tweens.h"
#include "engine/core/frame_time.h"

namespace zarn::Moxa::UI {
namespace {

constexpr float leastLevelWithBubbles = 0.3f;

void KillTween(const Ref<Tween>& tween) {
  if (tween) tween->Kill();
}

}  // namespace

void LiquidProgressBar::OnEnable() {
  Image::OnEnable();
  waveSpeed = minWaveSpeed;
  Bubble = GetComponentInChildren<ParticleSystem>();
  if (Bubble) Bubble->Stop();
}

void LiquidProgressBar::OnDestroy() {
  // Both tweens read and write fields of this object, so they must end before it does.
  KillTween(moveTween);
  KillTween(flowSequence);
  Image::OnDestroy();
}

void LiquidProgressBar::Update() {
  waveTime += FrameTime::deltaTime * waveSpeed;
  SetVerticesDirty();
}

void LiquidProgressBar::SetHeight(float level) {
  AnimateLevel(level);
  Surge();
  ShowBubbles(level);
}

void LiquidProgressBar::AnimateLevel(float level) {
  // Two tweens must not write Range at once. The new one starts from the value that the old one
  // has reached.
  KillTween(moveTween);
  moveTween = Tweens::AnimateFloat({this, [this] { return Range; }}, {this, [this](float value) { Range = value; }}, level,
                                   flowTime);
  moveTween->SetEaseCurve(moveCurve);
}

void LiquidProgressBar::Surge() {
  KillTween(flowSequence);
  const auto changeSpeed = [this](float speed, const AnimationCurve& curve) {
    const Ref<Tween> tween = Tweens::AnimateFloat({this, [this] { return waveSpeed; }},
                                                  {this, [this](float value) { waveSpeed = value; }}, speed, flowTime);
    tween->SetEaseCurve(curve);
    return tween;
  };
  // The halves run one after the other, so a surge lasts 2 * flowTime, twice as long as the change
  // of the level.
  flowSequence = Tweens::Sequence();
  flowSequence->SetTarget(this);
  flowSequence->Append(changeSpeed(maxWaveSpeed, flowCurveStart));
  flowSequence->Append(changeSpeed(minWaveSpeed, flowCurveEnd));
}

void LiquidProgressBar::ShowBubbles(float level) const {
  if (!Bubble) return;
  if (level >= leastLevelWithBubbles) {
    Bubble->velocityOverLifetime.enabled = true;
    Bubble->velocityOverLifetime.y = MinMaxCurve(level * 10);
    if (!Bubble->isPlaying()) Bubble->Play();
  } else if (Bubble->isPlaying()) {
    Bubble->Stop();
  }
}

void LiquidProgressBar::PopulateMesh(MeshBuilder& mesh) {
  const int columns = SubdivisionSurface.X, rows = SubdivisionSurface.Y;
  if (columns < 1 || rows < 0) return;
  const Rect place = pixelAdjustedRect(), uv = sprite() ? sprite()->uvRect() : Rect(0, 0, 1, 1);
  // This counts on a pivot at half the height: with y from -50 to 50, a Range of 0.25 gives a
  // fillAmount of -0.5 and a surface at -25.
  const float surface = place.yMax() * fillAmount();
  // The wave is highest at half full, with half of waveHeight, and flat when empty or full.
  const float wave = waveHeight * (0.5f - std::abs(fillAmount() / 2));
  for (int i = 0; i <= rows; ++i) {
    const float up = rows == 0 ? 0 : static_cast<float>(i) / static_cast<float>(rows);
    for (int j = 0; j <= columns; ++j) {
      const float along = static_cast<float>(j) / static_cast<float>(columns);
      const float phase = waveTime + along * std::numbers::pi_v<float>;
      float y = place.y + (surface - place.y) * up;
      if (i == rows) y += wave * std::sin(phase);
      else if (i == rows - 1) y = surface + wave * std::sin(waveOffset + phase);
      mesh.AddVert({place.x + place.width * along, y}, i == rows ? color2 : color(),
                   {uv.x + uv.width * along, uv.y + uv.height * up, 0, 0});
    }
  }
  for (int i = 0; i < rows; ++i) {
    for (int j = 1; j <= columns; ++j) {
      // With two columns a row has three vertices, so the first cell has the triangles 0-3-1 and
      // 1-3-4.
      const int corner = i * (columns + 1) + j, above = corner + columns + 1;
      mesh.AddTriangle(corner - 1, above - 1, corner);
      mesh.AddTriangle(corner, above - 1, above);
    }
  }
}

}  // namespace zarn::Moxa::UI
