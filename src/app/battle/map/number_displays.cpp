/*
 * Shows a number as a row of pictures, one renderer for each digit, or as text, and can count from
 * one value to another over time. SetAndPlay starts the count, Update moves it along a curve, and
 * a negative time marks that it rests. Awake must have collected the renderers before pictures can
 * appear.
 */
#include "app/battle/map/number_displays.h"

#include <algorithm>

#include "engine/core/number.h"
#include "engine/gfx/material.h"
#include "engine/gfx/renderer.h"
#include "engine/gfx/texture.h"
#include "engine/ui/graphics/mesh_text.h"
#include "framework/time/clocks.h"

namespace zarn::GamePlay::StagePart {

void PictureNumber::Awake() {
  for (int i = 0; i < transform().childCount(); ++i) {
    const auto renderer = transform().GetChild(i)->GetComponent<MeshRenderer>();
    if (!renderer) continue;
    // Each digit gets its own copy; with a shared material, setting one picture would change all
    // digits.
    if (NumberMaterial) renderer->SetSharedMaterial(MakeRef<Material>(*NumberMaterial));
    m_renderers.push_back(renderer);
  }
}

void PictureNumber::SetNumber(int32_t number) {
  // Widened first, because the smallest int32 has no positive counterpart. The sign is not shown
  // in pictures.
  const std::string digits = std::to_string(std::abs(int64_t{number}));
  const int length = static_cast<int>(digits.size()), count = std::max(length, FixCount);
  // Centers the row: 3 digits with a spacing of 2 stand at -2, 0 and 2.
  float x = (1 - static_cast<float>(count)) * Spacing / 2;
  for (int i = 0; i < m_renderers.Count(); ++i, x += Spacing) {
    const Ptr<MeshRenderer>& renderer = m_renderers[i];
    if (!renderer) continue;
    renderer->gameObject().SetActive(i < count);
    if (i >= count) continue;
    const Vector3 place = renderer->transform().localPosition();
    renderer->transform().SetLocalPosition({x, place.y, place.z});
    // Shifts the digits to the right end: 42 with a FixCount of 4 gives -2, -1, 0, 1, shown as
    // 0042.
    const int at = i + length - count;
    const int digit = at < 0 ? 0 : digits[static_cast<size_t>(at)] - '0';
    const Ref<Material> material = renderer->sharedMaterial();
    if (material && digit < Pictures.Count()) material->SetMainTexture(Pictures[digit]);
  }
}

void PictureNumber::SetAndPlay(int32_t from, int32_t to, float duration) {
  m_from = from;
  m_to = to;
  m_duration = duration;
  m_passTime = m_lastUpdateTime = 0;
  SetNumber(from);
}

void PictureNumber::ShowStatic(int32_t number) {
  // Stops a running count and hides all digits, so it must come before SetNumber, which switches
  // on those it needs.
  Reset();
  SetNumber(number);
}

void PictureNumber::Reset() {
  m_duration = m_lastUpdateTime = -1;
  m_passTime = 0;
  for (const Ptr<MeshRenderer>& renderer : m_renderers) {
    if (renderer) renderer->gameObject().SetActive(false);
  }
}

void PictureNumber::Update() {
  if (m_duration <= 0 || m_passTime < 0) return;
  m_passTime += Moxa::GameTime::deltaTime();
  const bool isOver = m_passTime >= m_duration;
  // Between steps more than TimeInterval must pass, but the last value is shown without waiting.
  if (!isOver && m_passTime - m_lastUpdateTime <= TimeInterval) return;
  // The end is read at exactly 1, however far the frame overshot, so a curve that ends at 1 lands
  // on m_to.
  const float share = std::clamp(ChangeCurve.Evaluate(isOver ? 1 : m_passTime / m_duration), 0.0f, 1.0f);
  if (isOver) m_passTime = -1;
  // In double, as the distance between two int32 values may not fit into one. From 10 to 20, a
  // share of 0.55 gives 15.
  const double way = static_cast<double>(m_to) - m_from;
  SetNumber(TruncToInt32(share * way + m_from));
  m_lastUpdateTime = m_passTime;
}

void ChangeNumberShow::Awake() {
  if (IsPicture) PictureNumber::Awake();
}

void ChangeNumberShow::Reset() {
  PictureNumber::Reset();
  if (!IsPicture && Text) Text->SetText("");
}

void ChangeNumberShow::SetNumber(int32_t number) {
  if (IsPicture) return PictureNumber::SetNumber(number);
  std::string text = std::to_string(number);
  // A negative FixCount would turn into a huge size.
  const size_t wanted = static_cast<size_t>(std::max(FixCount, 0));
  // The zeros go behind the minus, which counts as a place: -5 with a FixCount of 4 becomes -005.
  if (text.size() < wanted) text.insert(number < 0 ? 1 : 0, wanted - text.size(), '0');
  if (Text) Text->SetText(text);
}

}  // namespace zarn::GamePlay::StagePart
