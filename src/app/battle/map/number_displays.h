#pragma once

#include "app/battle/fwd.h"
#include "engine/anim/curve/animation_curve.h"
#include "engine/core/list.h"
#include "engine/scene/component.h"

namespace zarn {
class Material;
class MeshRenderer;
class MeshText;
class Texture2D;
}  // namespace zarn

namespace zarn::GamePlay::StagePart {

// A number in the world, shown by children that carry a digit each. It can count from one to another.
class PictureNumber : public Component {
 public:
  AnimationCurve ChangeCurve = AnimationCurve::Linear(0, 0, 1, 1);
  Ref<Material> NumberMaterial;      // each digit has a copy
  List<Ref<Texture2D>> Pictures;     // 0 to 9
  float TimeInterval = 0.2f;         // seconds between two numbers while it counts
  float Spacing = 0.2f;
  int32_t FixCount = 0;              // so many digits at least

  void SetAndPlay(int32_t from, int32_t to, float duration);
  void ShowStatic(int32_t number);
  virtual void Reset();  // it shows nothing
  virtual void SetNumber(int32_t number);

  HIDDEN void Awake() override;
  HIDDEN void Update() override;

 private:
  float m_duration = -1;
  int32_t m_from = 0, m_to = 0;
  float m_passTime = 0;  // -1 once it has counted to the end
  float m_lastUpdateTime = 0;
  List<Ptr<MeshRenderer>> m_renderers;
};

// The same as a text, unless it is told to show pictures.
class ChangeNumberShow : public PictureNumber {
 public:
  bool IsPicture = false;
  Ptr<MeshText> Text;

  void Reset() override;
  void SetNumber(int32_t number) override;

  HIDDEN void Awake() override;
};

}  // namespace zarn::GamePlay::StagePart
