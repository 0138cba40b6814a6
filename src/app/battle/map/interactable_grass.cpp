/*
 * Simulates grass as a grid of damped springs and hands their deflection to the material as a
 * small texture. Start hooks the patch up to its BehitBox and sizes the net from the box's
 * collider. Hits and winds reported by the box are only collected; LateUpdate turns them into
 * spring speeds, advances the net and, while the patch is visible, calls UpdateTexture. Areas are
 * passed to the net relative to the lower left corner of the grass collider, which is how
 * Intersects returns them.
 */
#include "app/battle/map/interactable_grass.h"

#include <algorithm>
#include <cmath>

#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/core/actor_hit_result.h"
#include "engine/core/number.h"
#include "engine/gfx/renderer.h"
#include "engine/physics2d/collider2d.h"
#include "framework/debug/log_tool.h"
#include "framework/time/clocks.h"

namespace zarn {

// ---- Springs

void SpringNet::Init(float sizeX, float sizeY) {
  // Rounding up and then dividing makes whole cells fill the area exactly: 2.5 units at one spring
  // per unit give 3 cells of about 0.83.
  constexpr int32_t most = 1024;  // a larger net has wider meshes
  width = std::clamp(Ceil(sizeX * SringPerUnit), 1, most);
  height = std::clamp(Ceil(sizeY * SringPerUnit), 1, most);
  _step = {sizeX / static_cast<float>(width), sizeY / static_cast<float>(height)};
  _springs.assign(static_cast<size_t>(width * height * 2), Spring());
}

Vector2 SpringNet::operator[](int32_t cell) const {
  // Update limits a value before it moves it, so the result can briefly pass 1; UpdateTexture
  // clamps it again. MaxValue must not be 0.
  return {_springs[cell * 2].Value / MaxValue, _springs[cell * 2 + 1].Value / MaxValue};
}

void SpringNet::GetArea(Rect area, std::pair<int32_t, int32_t>& first, std::pair<int32_t, int32_t>& end) const {
  // Rounding outwards includes cells that are only partly covered. With a step of 0.5, an area
  // from 0.6 to 1.3 gives 1 and 3, so cells 1 and 2.
  const auto low = [](float from, float step) { return std::max(0, Floor(from / step)); };
  const auto high = [](float to, float step, int32_t count) { return std::min(count, Ceil(to / step)); };
  first = end = {};
  // A net without extent yields an empty range instead of a division by zero.
  if (_step.x <= 0 || _step.y <= 0) return;
  first = {low(area.x, _step.x), low(area.y, _step.y)};
  end = {high(area.x + area.width, _step.x, width), high(area.y + area.height, _step.y, height)};
}

template <class F> void SpringNet::ForEachCell(Rect area, F&& act) {
  std::pair<int32_t, int32_t> first, end;
  GetArea(area, first, end);
  for (int32_t y = first.second; y < end.second; ++y) {
    for (int32_t x = first.first; x < end.first; ++x) {
      // Cells lie row by row with x and y springs side by side: in a net 3 wide, cell (1, 2) is
      // number 7 and owns springs 14 and 15. UpdateTexture relies on the same order.
      const int32_t index = (x + y * width) * 2;
      act(_springs[index], _springs[index + 1]);
    }
  }
}

void SpringNet::AddSpeed(Vector2 speed, Rect area) {
  ForEachCell(area, [speed](Spring& x, Spring& y) {
    x.Velocity += speed.x;
    y.Velocity += speed.y;
  });
}

void SpringNet::OverwriteSpeed(Vector2 speed, Rect area) {
  ForEachCell(area, [this, speed](Spring& x, Spring& y) {
    // Wind acts only where its squared speed exceeds a quarter of the cell's energy. A cell with
    // value 1 and velocity 1.5 on one axis has 1 + 4.5 = 5.5, a quarter of which is 1.375, so wind
    // of speed 1 leaves it alone.
    if (speed.Dot(speed) <= (x.GetEnergy(Stiffness) + y.GetEnergy(Stiffness)) / 4) return;
    x.Velocity = speed.x / 2;
    y.Velocity = speed.y / 2;
  });
}

void SpringNet::Update(float dt) {
  for (Spring& spring : _springs) {
    // A spring beyond the limit is put back on it and loses its velocity, so strong hits cannot
    // pile up.
    if (std::abs(spring.Value) > MaxValue) spring = {.Value = std::copysign(MaxValue, spring.Value)};
    // The floor of 0 keeps a long frame from reversing the velocity through damping. The value
    // then moves by the new velocity: from 1 at rest, a dt of 0.1 with stiffness 15 gives -1.5 and
    // then 0.85.
    spring.Velocity = spring.Velocity * std::max(0.0f, 1 - damping * dt) - Stiffness * spring.Value * dt;
    spring.Value += spring.Velocity * dt;
    // Both must be small, since a swinging spring also passes through 0 at full speed.
    if (std::abs(spring.Value) < ValueThreshold && std::abs(spring.Velocity) < VelocityThreshold) spring = {};
  }
}

// ---- The patch

void InteractableGrass::Awake() {
  if (!Renderer) Renderer = GetComponent<zarn::Renderer>();
  const Ref<Material> shared = Renderer ? Renderer->sharedMaterial() : nullptr;
  // Each patch gets its own copy of the material, because UpdateTexture writes this patch's
  // texture into it.
  if (shared) Renderer->SetMaterial(MakeRef<Material>(*shared));
  else Moxa::Debug::LogTool::LogError("Scene", name() + " (InteractableGrass) 没有找到 Renderer 或 Material");
  SetEnabled(false);
}

// While it was off, nobody told it.
void InteractableGrass::OnEnable() { _visible = Renderer && Renderer->isVisible(); }

void InteractableGrass::Start() {
  _behitBox = GetComponentInChildren<BehitBox>();
  if (!_behitBox) return;
  const Ptr<InteractableGrass> self(this);
  _behitBox->OnWindTrigger.Add([self](Ptr<Component> wind, bool enters) {
    if (self) enters ? self->OnWindEnter(wind) : self->OnWindExit(wind);
  });
  // This assignment replaces an earlier handler, whereas OnWindTrigger above takes an additional
  // one.
  if (_behitBox->Owner) {
    // The record itself is given back when the hit is over.
    _behitBox->Owner->OnInteract = [self](Ptr<ActorHitResult> hit) {
      if (self && hit) self->_hitResults.push_back(hit->Clone());
    };
  }
  InitSpinr();
}

// Calling this again fits the net to the collider's current bounds, but also puts all springs back
// to rest.
void InteractableGrass::InitSpinr() {
  const Ptr<Collider2D> box = _behitBox ? _behitBox->GetComponent<Collider2D>() : nullptr;
  if (box) Springs->Init(box->bounds().size().x, box->bounds().size().y);
}

bool InteractableGrass::GetWind(Ptr<Component> collider, Ptr<WindEffect>& wind) {
  wind = collider ? collider->GetComponent<WindEffect>() : nullptr;
  return static_cast<bool>(wind);
}

void InteractableGrass::OnWindEnter(Ptr<Component> collider) {
  if (Ptr<WindEffect> wind; GetWind(collider, wind)) _windEffects.push_back(wind);
}

void InteractableGrass::OnWindExit(Ptr<Component> collider) {
  if (Ptr<WindEffect> wind; GetWind(collider, wind)) _windEffects.Remove(wind);
}

bool InteractableGrass::Intersects(const Bounds& a, const Bounds& b, Rect& overlap) {
  const Vector3 low = b.min(), high = b.max(), otherLow = a.min(), otherHigh = a.max();
  overlap = {};
  // Boxes that merely touch still count, with an overlap of zero width or height. For b from 10 to
  // 14 and a from 12 to 20, the overlap starts at 2 and is 2 wide.
  if (otherLow.x > high.x || otherHigh.x < low.x || otherLow.y > high.y || otherHigh.y < low.y) return false;
  const float left = std::max(otherLow.x, low.x), bottom = std::max(otherLow.y, low.y);
  overlap = {left - low.x, bottom - low.y, std::min(otherHigh.x, high.x) - left, std::min(otherHigh.y, high.y) - bottom};
  return true;
}

void InteractableGrass::LateUpdate() {
  const Ptr<Collider2D> box = _behitBox ? _behitBox->GetComponent<Collider2D>() : nullptr;
  if (!box) return;
  const Bounds grass = box->bounds();
  Rect overlap;
  // The list is emptied before the loop, and each clone is recycled whether or not its attack box
  // still exists.
  for (const Ref<ActorHitResult>& hit : std::exchange(_hitResults, {})) {
    const Ptr<Collider2D> attack = hit->AttackBox ? hit->AttackBox->GetComponent<Collider2D>() : nullptr;
    const Vector2 speed{static_cast<float>(hit->TargetBePushSpeed.x), static_cast<float>(hit->TargetBePushSpeed.y)};
    if (attack && Intersects(attack->bounds(), grass, overlap)) Springs->AddSpeed(speed, overlap);
    hit->Recycle();
  }
  const float dt = Moxa::GameTime::deltaTime();
  _touchCooling -= dt;
  // The cooldown is tested once before the loop, so all winds touching in this frame act together.
  // If none touches, it stays below 0 and the next wind acts at once.
  if (_touchCooling < 0) {
    for (const Ptr<WindEffect>& wind : _windEffects) {
      if (!wind || !Intersects(wind->Bounds(), grass, overlap)) continue;
      _touchCooling = TouchInterval;
      Springs->OverwriteSpeed(wind->Velocity(), overlap);
    }
  }
  Springs->Update(dt);
  if (_visible) UpdateTexture();
}

void InteractableGrass::UpdateTexture() {
  const int32_t width = Springs->Width(), height = Springs->Height();
  if (!_localWindTex || _localWindTex->width() != width || _localWindTex->height() != height) {
    _localWindTex = MakeRef<Texture2D>(width, height, TextureFormat::RG16);
    _localWindTex->SetName("_LocalWindTex");
  }
  // Maps -1 to 0, 0 to 127 and 1 to 255, so grass at rest is stored as 127 and not as 0.
  const auto byte = [](float value) { return static_cast<uint8_t>((std::clamp(value, -1.0f, 1.0f) * 0.5f + 0.5f) * 255); };
  uint8_t* pixel = _localWindTex->Data().data();
  for (int32_t i = 0; i < width * height; ++i) {
    const Vector2 value = (*Springs)[i];
    *pixel++ = byte(value.x);
    *pixel++ = byte(value.y);
  }
  _localWindTex->MarkChanged();
  const Ref<Material> material = Renderer ? Renderer->sharedMaterial() : nullptr;
  if (!material) return;
  material->SetTexture("_LocalWindTex", _localWindTex);
  // The texture holds values divided by MaxValue, so MaxValue goes along with it.
  material->SetVector("_WindParam", {Springs->MaxValue, Springs->YStrength, 0, 0});
}

}  // namespace zarn
