/*
 * Puts a set of child objects into one of up to 16 numbered states, from a table of texts. Each
 * row of StateList names a child by path, says which property it drives and holds one text per
 * state. A state comes in by index, by name or from the toggle beside the component, and all three
 * ways end in SetState with an index, which has Apply parse each row's text and set it on the
 * child. SetDefaultChildState goes the other way and fills a row with starting texts.
 */
#include "app/ui/widgets/ui_children_switcher.h"

#include <algorithm>

#include "app/ui/binding/ui_extensions.h"
#include "engine/core/format.h"
#include "engine/core/number.h"
#include "engine/gfx/html_color.h"
#include "engine/ui/graphics/mesh_text.h"
#include "framework/locale/localization_manager.h"
#include "host/utility/extension.h"

namespace zarn::Moxa::UI {
void UIChildrenSwitcher::Awake() {
  const auto toggle = AutoProcToggleEvent ? GetComponent<Toggle>() : nullptr;
  if (toggle) toggle->onValueChanged.Add({this, &UIChildrenSwitcher::OnToggle});
}

void UIChildrenSwitcher::OnDestroy() {
  // Does not ask AutoProcToggleEvent, which may have changed since Awake.
  if (const auto toggle = GetComponent<Toggle>()) toggle->onValueChanged.Remove({this, &UIChildrenSwitcher::OnToggle});
}

void UIChildrenSwitcher::OnCheck() {
  const auto toggle = AutoProcToggleEvent ? GetComponent<Toggle>() : nullptr;
  if (toggle) SetState(toggle->isOn() ? 1 : 0);
}

// The first equal name wins, and an unknown name changes nothing. A name in a slot past StateCount
// is found, but the index check then turns it down.
void UIChildrenSwitcher::SetState(const std::string& name) {
  const auto& names = MyStateType.Types;
  const auto found = std::find(names.begin(), names.end(), name);
  if (found != names.end()) SetState(static_cast<int32_t>(found - names.begin()));
}

void UIChildrenSwitcher::SetState(int32_t index) {
  if (index < 0 || index >= std::min(StateCount, MaxStateNum)) return;
  // m_LastState starts at -1, so the first valid state always gets through. Without the flag,
  // setting the same state again applies every row anew, which restores children that were changed
  // from elsewhere.
  if (SetStateOnlyDifferentWithLastState && index == m_LastState) return;
  m_LastState = index;
  for (size_t i = 0; i < StateList.size(); ++i)
    Apply(StateList[i], std::string(StateList[i].SData[static_cast<size_t>(index)]));
}

void UIChildrenSwitcher::Apply(ChildState& state, const std::string& value) const {
  // The path is looked up only while no child is cached, so a row whose Path changes later needs
  // ChildCached cleared. A child not found is looked for again next time.
  if (!state.ChildCached && !state.Path.empty()) state.ChildCached = transform().Find(state.Path);
  const Ptr<Transform> child = state.ChildCached;
  if (!child) return;
  const Ptr<RectTransform> rect = RectOf(*child);
  // Used by scale, height, width and alpha, which leave the child alone when the text is no
  // number.
  const std::optional<float> number = ParseFloat(Trim(value));
  switch (state.SwitchType) {
    // Only the exact text "0" hides the child.
    case SwitchType::active: child->gameObject().SetActive(value != "0"); break;
    case SwitchType::color:
      // Unlike the number cases, a text that can't be read still has an effect here: the graphic
      // turns white.
      if (const auto graphic = child->GetComponent<Graphic>()) graphic->SetColor(String2Color(value));
      break;
    case SwitchType::scale:
      if (number) child->SetLocalScale({*number, *number, *number});
      break;
    case SwitchType::pos: child->SetLocalPosition(Extension::String2Vector3(value)); break;
    case SwitchType::rectSizeDelta:
      if (rect) rect->SetSizeDelta(Extension::String2Vector2(value));
      break;
    case SwitchType::textAlignment:
      if (const auto text = child->GetComponent<MeshText>())
        text->SetAlignment(static_cast<Alignment>(String2TextAligment(value)));
      break;
    case SwitchType::height:
    case SwitchType::width:
      // Axis 0 is the width and 1 the height.
      if (rect && number) rect->SetSize(state.SwitchType == SwitchType::width ? 0 : 1, *number);
      break;
    case SwitchType::locale:
      // The text is a key, looked up when the state is applied; a later change of language needs
      // the state set again.
      if (const auto texts = Localization::LocalizationManager::Instance())
        UIExtensions::TextAuto(child->GetComponent<MeshText>(), texts->GetString(value));
      break;
    case SwitchType::alpha:
      if (!number) break;  // the other children still get their values
      // Keeps the graphic's own colour; a canvas group is used only when there is no graphic.
      if (const auto graphic = child->GetComponent<Graphic>()) graphic->SetColor(graphic->color().WithAlpha(*number));
      else if (const auto group = child->GetComponent<CanvasGroup>()) group->SetAlpha(*number);
      break;
  }
}

// The name may be any part of the path, so "Icon" also fits "Top/IconBig". The first active row
// that fits decides, even when it holds no "1".
int32_t UIChildrenSwitcher::ActiveTargetIndex(const std::string& name) const {
  for (const ChildState& state : StateList) {
    if (state.SwitchType != SwitchType::active || state.Path.find(name) == std::string::npos) continue;
    const auto found = std::find(state.SData.begin(), state.SData.end(), "1");
    return found != state.SData.end() ? static_cast<int32_t>(found - state.SData.begin()) : -1;
  }
  return -1;
}

// Writes the same text into each state in use, to be edited from there. Activity, position and
// size come from the child as it is now, while colour and scale start at white and 1. The
// remaining types return early and keep their texts.
void UIChildrenSwitcher::SetDefaultChildState(ChildState& state) const {
  const Ptr<Transform> child = state.Path.empty() ? nullptr : transform().Find(state.Path);
  const Ptr<RectTransform> rect = child ? RectOf(*child) : nullptr;
  std::string value;
  switch (state.SwitchType) {
    case SwitchType::active: value = child && child->gameObject().activeSelf() ? "1" : "0"; break;
    case SwitchType::color: value = Color2String({1, 1, 1, 1}); break;
    case SwitchType::scale: value = "1"; break;
    case SwitchType::pos: {
      const Vector3 place = child ? child->localPosition() : Vector3();
      // The commas match what Apply reads back: a child at 1, 2, 3 gives "1,2,3".
      value = child ? Format("{0},{1},{2}", place.x, place.y, place.z) : "0, 0, 0";
      break;
    }
    case SwitchType::rectSizeDelta:
      value = rect ? Format("{0},{1}", rect->sizeDelta().x, rect->sizeDelta().y) : "0, 0";
      break;
    default: return;
  }
  for (int32_t i = 0; i < std::min(StateCount, MaxStateNum); ++i) state.SData[static_cast<size_t>(i)] = value;
}

// The # makes it an HTML colour, the form that String2Color parses.
std::string UIChildrenSwitcher::Color2String(Color color) { return "#" + Extension::Color2StringHex(color); }

Color UIChildrenSwitcher::String2Color(const std::string& text) { return ParseHtmlColor(text).value_or(Color(1, 1, 1, 1)); }

int32_t UIChildrenSwitcher::String2TextAligment(const std::string& text) {
  const std::optional<int64_t> number = ParseLong(Trim(text));
  // Checked while still 64 bits wide, so that a huge number can't wrap into the range. "-1", "abc"
  // and anything above LowerRight give 0.
  return number && *number >= 0 && *number <= static_cast<int64_t>(Alignment::LowerRight) ? static_cast<int32_t>(*number)
                                                                                          : 0;
}

}  // namespace zarn::Moxa::UI
