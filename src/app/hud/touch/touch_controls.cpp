/*
 * Turns a control's look into a saved configuration and back: Read takes alpha, scale, style and
 * position from it, and Apply writes the same four. A configuration is looked up in two steps,
 * first the group for the screen's aspect ratio, then the control's name within that group, and
 * both steps have a fallback. The functions are static and keep no state of their own.
 */
#include "app/hud/touch/button_styles.h"
#include "app/hud/touch/touch_input.h"
#include "app/render/pipeline/render_manager.h"
#include "engine/core/number.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/rect_transform.h"

// How the player has arranged the controls.
namespace zarn {

const OrderedMap<std::string, std::string>& TouchInput::RenamedControlDict() {
  static const OrderedMap<std::string, std::string> names{{"Skill&Speech", "VirtualButtonSkill"}};
  return names;
}

// A ratio of 1.7778 becomes 177.78 and then key 178, so screens whose ratios round alike share one
// layout.
int32_t TouchControls::AspectKey() { return RoundHalfEven(RenderManager::ScreenAspectRatio() * 100.0f); }

const ControlGroup& TouchControls::GroupFor(const TouchSettings& settings) {
  const ControlGroup* group = settings.controlGroupDict.Find(AspectKey());
  return group != nullptr ? *group : settings.defaultControlGroup;
}

const ControlConfig* TouchControls::Find(const ControlGroup& group, const std::string& control) {
  const ControlConfig* config = group.controlConfigDict.Find(control);
  // The earlier name is tried only when the present one has no entry, so a newer entry wins over
  // an old one.
  const std::string* earlier = config == nullptr ? TouchInput::RenamedControlDict().Find(control) : nullptr;
  return earlier != nullptr ? group.controlConfigDict.Find(*earlier) : config;
}

void TouchControls::Apply(const ControlConfig& config, RectTransform& control) {
  control.SetAnchoredPosition(config.position);
  control.SetLocalScale({config.scale, config.scale, config.scale});
  if (const auto group = control.GetComponent<CanvasGroup>()) group->SetAlpha(config.alpha);
  for (const auto& looks : control.GetComponentsInChildren<StyleController>(true)) looks->SetStyleIndex(config.style);
}

ControlConfig TouchControls::Read(const RectTransform& control) {
  const Ptr<StyleController> looks = StylesIn(control);
  return {.alpha = AlphaOf(control),
          .scale = control.localScale().x,
          .style = looks ? looks->StyleIndex() : 0,
          .position = control.anchoredPosition()};
}

float TouchControls::AlphaOf(const RectTransform& control) {
  const auto group = control.GetComponent<CanvasGroup>();
  // Without a canvas group a control counts as fully opaque.
  return group ? group->alpha() : 1;
}

Ptr<StyleController> TouchControls::StylesIn(const RectTransform& control) {
  return control.GetComponentInChildren<StyleController>(true);
}

}  // namespace zarn
