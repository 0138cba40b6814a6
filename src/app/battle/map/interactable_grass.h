#pragma once

#include <utility>

#include "app/battle/fwd.h"
#include "app/battle/map/wind_effect.h"
#include "engine/core/list.h"
#include "engine/gfx/texture.h"

namespace zarn {

class Renderer;

struct Spring {
  float Value = 0, Velocity = 0;

  float GetEnergy(float) const { return Value * Value + 2 * Velocity * Velocity; }
};

// Two springs for each cell of an area, one for either axis.
class SpringNet : public Object {
 public:
  float damping = 2;
  float ValueThreshold = 0.01f, VelocityThreshold = 0.01f;  // below both, a spring comes to rest
  float Stiffness = 15, MaxValue = 1, YStrength = 1;
  UNSAVED List<Spring> _springs;
  UNSAVED Vector2 _step{1, 1};  // the size of a cell
  float SringPerUnit = 1;

  void Init(float sizeX, float sizeY);
  PROPERTY int32_t Width() const { return width; }
  PROPERTY int32_t Height() const { return height; }
  PROPERTY std::pair<int32_t, int32_t> Size() const { return {width, height}; }
  Vector2 operator[](int32_t cell) const;       // from -1 to 1
  // The cells that an area touches: from the first one to before the second.
  void GetArea(Rect area, std::pair<int32_t, int32_t>& first, std::pair<int32_t, int32_t>& end) const;
  void AddSpeed(Vector2 speed, Rect area);
  void OverwriteSpeed(Vector2 speed, Rect area);  // only of cells that are calm
  void Update(float dt);

 private:
  template <class F> void ForEachCell(Rect area, F&& act);

  int32_t width = 1, height = 1;
};

// Bends where an attack sweeps through it, and in the wind.
class InteractableGrass : public Component {
 public:
  Ptr<zarn::Renderer> Renderer;
  Ref<SpringNet> Springs = MakeRef<SpringNet>();
  UNSAVED bool _visible = false;
  float TouchInterval = 0.5f;  // between two gusts
  UNSAVED List<Ptr<WindEffect>> _windEffects;
  UNSAVED List<Ref<ActorHitResult>> _hitResults;  // since the last frame
  UNSAVED Ref<Texture2D> _localWindTex;
  UNSAVED Ptr<BehitBox> _behitBox;
  UNSAVED float _touchCooling = 0;

  void InitSpinr();
  void OnWindEnter(Ptr<Component> collider);
  void OnWindExit(Ptr<Component> collider);
  static bool GetWind(Ptr<Component> collider, Ptr<WindEffect>& wind);
  HIDDEN static bool Intersects(const Bounds& a, const Bounds& b, Rect& overlap);  // seen from the lower left of b
  void UpdateTexture();

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnBecameVisible() override { _visible = true; }
  HIDDEN void OnBecameInvisible() override { _visible = false; }

 protected:
  void Start() override;
  void LateUpdate() override;
};

}  // namespace zarn
