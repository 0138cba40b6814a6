/*
 * Shows the buttons or axes of an action, with icons or key names and a text, and keeps them up to
 * date when the controller, style or language changes. SetAction copies what it needs from the
 * action and calls Render, which empties the list of elements, has the derived class fill it for
 * the present player and controller, and then shows it. Derived classes therefore store their
 * action ids before they call the base SetAction. The interactable variants also send pointer
 * presses to the action and follow its hold progress.
 */
#include "app/ui/groups/input_visualizer.h"

#include "app/input/game_input_manager.h"
#include "app/input/plexin_extensions.h"
#include "app/ui/binding/ui_extensions.h"
#include "app/ui/binding/ui_utility.h"
#include "app/vfx/vfx_effect_player.h"
#include "engine/gfx/camera.h"
#include "engine/ui/canvas_group.h"
#include "framework/locale/localization_manager.h"
#include "host/settings/settings_manager.h"

namespace zarn {

// A name set directly wins over the tag. The tag is translated, or shown as it is when there is no
// localization manager; with both empty the result is empty.
std::string InputVisualizer::InputName() const {
  if (!m_inputName.empty() || m_inputTag.empty()) return m_inputName;
  const auto texts = Localization::LocalizationManager::Instance();
  return texts ? texts->GetString(m_inputTag) : m_inputTag;
}

Ref<Plexin::Player> InputVisualizer::Player() const {
  const auto input = GameInputManager::Instance();
  if (!input) return nullptr;
  // Has to come before the cast below, as AnyPlayer is no player id.
  if (m_playerSource == zarn::PlayerSource::AnyPlayer) return input->LastActivePlayer();
  return Plexin::Package::Instance()->GetPlayer(static_cast<int32_t>(m_playerSource));
}

Ref<Plexin::Controller> InputVisualizer::Controller() const {
  const auto player = Player();
  // Without a player there is no controller either, so the derived classes may pass null for both
  // to GetElementDescList.
  return player ? PlexinExtensions::GetLastActiveController(player) : nullptr;
}

void InputVisualizer::OnEnable() {
  if (const auto input = GameInputManager::Instance())
    input->OnActiveControllerChanged.Add({this, &InputVisualizer::OnControllerChanged});
  if (const auto settings = SettingsManager::Instance()) {
    settings->MiscSettings->OnStyleSettingsChanged.Add({this, &InputVisualizer::OnStyleSettingsChanged});
  }
  Localization::LocalizationManager::LanguageChanged.Add({this, &InputVisualizer::Render});
  // Catches up with changes that happened while the object was disabled and not listening.
  Render();
}

// Mirrors OnEnable. Each event needs the same object and method as in Add; one left behind would
// add another Render per change after the next enabling.
void InputVisualizer::OnDisable() {
  if (const auto input = GameInputManager::Instance())
    input->OnActiveControllerChanged.Remove({this, &InputVisualizer::OnControllerChanged});
  if (const auto settings = SettingsManager::Instance()) {
    settings->MiscSettings->OnStyleSettingsChanged.Remove({this, &InputVisualizer::OnStyleSettingsChanged});
  }
  Localization::LocalizationManager::LanguageChanged.Remove({this, &InputVisualizer::Render});
}

void InputVisualizer::OnControllerChanged(Ptr<Plexin::Player> player, Ptr<Plexin::Controller>) {
  // The source's number is the player id: with Player1, which is 0, a change for player 1 is
  // ignored.
  const bool isOwn = player && static_cast<int32_t>(m_playerSource) == player->id;
  if (m_playerSource == zarn::PlayerSource::AnyPlayer || isOwn) Render();
}

void InputVisualizer::Render() {
  // Emptied first, so that no elements of the former controller are left if nothing new is found;
  // UpdateVisual hides the name in some of these cases.
  m_elementDescList.clear();
  UpdateElementDescList();
  UpdateVisual();
}

// Takes a copy: later changes of the action show only after another call. A given source replaces
// the action's own, and a null action leaves everything as it was.
void InputVisualizer::SetAction(const Ptr<InputAction>& action, std::optional<zarn::PlayerSource> source) {
  if (!action) return;
  m_playerSource = source.value_or(action->PlayerSource());
  m_inputTag = action->InputTag();
  m_inputName = action->InputName();
  WorldAnchor = action->WorldAnchor;
  HighLight = action->HighLight();
  Render();
}

void InputVisualizer::SetInteractable(bool interactable) {
  m_interactable = interactable;
  // Dims the whole object to half, and adds the CanvasGroup if it has none.
  gameObject().GetOrAddComponent<CanvasGroup>()->SetAlpha(interactable ? 1 : 0.5f);
  if (const auto selectable = GetComponent<Selectable>()) selectable->SetInteractable(interactable);
}

void InputVisualizer::UpdateVisual() {
  const auto own = GetComponent<RectTransform>();
  if (own && WorldAnchor) {
    // Anchored to the centre, because UpdatePosition sets an anchored position, which is measured
    // from the anchors.
    own->SetAnchorMin({0.5f, 0.5f});
    own->SetAnchorMax({0.5f, 0.5f});
  }
  // Comes after the world anchor, so with both set the anchors of UIAnchor stay.
  if (const auto anchor = Cast<RectTransform>(UIAnchor); own && anchor) {
    own->SetAnchorMin(anchor->anchorMin());
    own->SetAnchorMax(anchor->anchorMax());
    own->SetPivot(anchor->pivot());
  }
  // The first child serves as the pattern for the others; without one there is nothing to copy.
  if (m_elements && m_elements->childCount() > 0) ShowElements();
  if (m_textName) {
    const std::string name = InputName();
    // No element was found for the action and no anchor gives the text a place of its own, so a
    // name alone is hidden. Without m_elements the name is shown regardless.
    const bool isWithoutButton = m_elements && m_elementDescList.empty() && !WorldAnchor && !UIAnchor;
    m_textName->gameObject().SetActive(!name.empty() && !isWithoutButton);
    m_textName->SetText(name);
  }
  if (FXHighLight && FXHighLight->isActiveAndEnabled()) {
    if (HighLight) FXHighLight->RestartEffect(1, false);
    else FXHighLight->StopEffect(true);
  }
  // Last, since it builds on the anchors and pivot set above.
  UpdatePosition();
}

void InputVisualizer::ShowElements() {
  float fontScale = 1;
  Moxa::UI::UIUtility::TryGetCurFontScale("Description", fontScale);
  // A base scale of 1.5 and a font scale of 1.2 give 1.8. A font scale of 0 or less counts as 1,
  // so the icons can't vanish or flip.
  const float scale = baseIconScale * (fontScale > 0 ? fontScale : 1);
  m_elements->SetLocalScale({scale, scale, 1});
  // The loop below needs at least one child for each description.
  Moxa::UI::UIExtensions::ReserveChildren(m_elements, &m_elements->GetChild(0)->gameObject(), m_elementDescList.Count());
  for (int i = 0; i < m_elementDescList.Count(); ++i) ShowElement(m_elements->GetChild(i), m_elementDescList[i]);
}

// An icon is shown in its native size. Without one the image is switched off and the child takes
// the size of its text, which must be set before it is measured.
void InputVisualizer::ShowElement(const Ptr<Transform>& child, const ElementDesc& desc) const {
  const Ref<Sprite> sprite = desc.Glyph();
  const auto text = child->GetComponentInChildren<Label>(true);
  if (text) text->SetText(desc.name);
  if (const auto image = child->GetComponentInChildren<Image>(true)) {
    image->SetEnabled(static_cast<bool>(sprite));
    image->SetSprite(sprite);
    if (sprite) image->SetNativeSize();
  }
  const Ptr<RectTransform> rect = Cast<RectTransform>(child);
  if (sprite || !text || !rect) return;
  rect->SetSize(0, text->preferredWidth());
  rect->SetSize(1, text->preferredHeight());
}

void InputVisualizer::UpdatePosition() {
  const auto own = GetComponent<RectTransform>();
  if (!own) return;
  if (UIAnchor) own->SetPosition(UIAnchor->position());
  // Without a main camera the world anchor is left out. With one it is applied after UIAnchor and
  // so decides the position.
  const Ptr<Camera> camera = WorldAnchor ? Camera::main() : nullptr;
  if (camera)
    own->SetAnchoredPosition(Moxa::UI::UIUtility::WorldToUIPos(camera, WorldAnchor->position(), own->parentRect()));
}

// Buttons

void ButtonVisualizer::Start() {
  if (m_target) SetAction(m_target);
}

void ButtonVisualizer::SetAction(const Ptr<InputAction>& action, std::optional<zarn::PlayerSource> source) {
  // An action of another kind leaves the id and UIAnchor as they are, yet its texts are still
  // taken over below.
  if (const auto button = dynamic_cast<ButtonAction*>(action.Get())) {
    m_actionId = button->ActionId();
    UIAnchor = button->UIAnchor;
  }
  InputVisualizer::SetAction(action, source);
}

void ButtonVisualizer::UpdateElementDescList() { GetElementDescList(Player(), Controller(), m_actionId, m_elementDescList); }

// Leaves the former action before it joins the next, so progress comes from one action at a time.
// Null just ends the following.
void ButtonVisualizerInteractable::Follow(const Ptr<ButtonAction>& next) {
  if (action) action->OnHoldProgress.Remove({this, &ButtonVisualizerInteractable::OnProgress});
  action = next;
  if (action) action->OnHoldProgress.Add({this, &ButtonVisualizerInteractable::OnProgress});
}

void ButtonVisualizerInteractable::SetAction(const Ptr<InputAction>& newAction, std::optional<zarn::PlayerSource> source) {
  const Ptr<ButtonAction> button = dynamic_cast<ButtonAction*>(newAction.Get());
  if (button) {
    // Forgets a press on the former action, so that OnPointerUp doesn't send its release to the
    // new one.
    m_hold = m_hover = false;
    Follow(button);
    // The background of the hold is shown only for a real hold time; at the default of 0 it is
    // hidden.
    if (m_holdBg) m_holdBg->gameObject().SetActive(button->HoldTime() > 0);
    if (m_holdFg) m_holdFg->SetFillAmount(0);
    SetInteractable(button->Interactable());
  }
  ButtonVisualizer::SetAction(newAction, source);
}

void ButtonVisualizerInteractable::OnPointerDown(PointerEvent&) {
  if (!m_interactable || !action) return;
  // Goes straight to the action and not through the group's list, so player and id aren't
  // compared. The action still checks for itself whether it is available and allowed.
  action->OnButton(true, false);
  OnHold(true);
}

void ButtonVisualizerInteractable::OnPointerUp(PointerEvent&) {
  // Read before OnHold clears it. A pointer that comes up without having gone down here sends no
  // release.
  const bool wasHeld = m_hold;
  OnHold(false);  // the action may end this
  if (wasHeld && action) action->OnButton(false, false);
}

void ButtonVisualizerInteractable::OnHold(bool isHeld) {
  m_hold = isHeld;
  ShowStatus();
}

void ButtonVisualizerInteractable::OnHover(bool isOver) {
  if (!m_interactable) return;
  m_hover = isOver;
  ShowStatus();
}

void ButtonVisualizerInteractable::OnProgress(float progress) {
  if (m_holdFg) m_holdFg->SetFillAmount(progress);
}

void ButtonVisualizerInteractable::UpdateElementDescList() {
  ButtonVisualizer::UpdateElementDescList();
  const auto input = GameInputManager::Instance();
  const auto config = input && input->ControllerGlyphStore ? input->ControllerGlyphStore->InteractableGlyphConfig : nullptr;
  // The first element alone decides which pictures the hold uses; without an entry for its glyph
  // the present ones stay.
  const auto* entry = config && !m_elementDescList.empty() ? config->Find(m_elementDescList[0].Glyph()) : nullptr;
  if (entry == nullptr || !m_holdBg || !m_holdFg) return;
  m_holdBg->SetSprite(entry->holdBg);
  m_holdFg->SetSprite(entry->holdFg);
  m_holdBg->SetNativeSize();
  m_holdFg->SetNativeSize();
}

void ButtonVisualizerInteractable::UpdateVisual() {
  ButtonVisualizer::UpdateVisual();
  // Needed after each update, because ShowElements has just put the plain glyphs back.
  ShowStatus();
}

void ButtonVisualizerInteractable::ShowStatus() {
  if (m_textName) {
    Color colour = m_textName->color();
    // Half transparent at rest, full while held or pointed at.
    colour.a = m_hold || m_hover ? 1 : 0.5f;
    m_textName->SetColor(colour);
  }
  const auto input = GameInputManager::Instance();
  const auto config = input && input->ControllerGlyphStore ? input->ControllerGlyphStore->InteractableGlyphConfig : nullptr;
  if (!config || !m_elements) return;
  // Stops at the shorter of both: with 3 children and 2 descriptions, the third child is left
  // alone.
  for (int i = 0; i < std::min(m_elements->childCount(), m_elementDescList.Count()); ++i) {
    const auto* entry = config->Find(m_elementDescList[static_cast<size_t>(i)].Glyph());
    const auto image = m_elements->GetChild(i)->GetComponentInChildren<Image>(true);
    // Being held goes before being pointed at. Without an entry the glyph from ShowElement stays.
    if (entry != nullptr && image) image->SetSprite(m_hold ? entry->hold : m_hover ? entry->hover : entry->glyph);
  }
}

void ButtonHoldVisualizer::SetAction(const Ptr<InputAction>& newAction, std::optional<zarn::PlayerSource> source) {
  ButtonVisualizerInteractable::SetAction(newAction, source);
  const auto button = dynamic_cast<ButtonAction*>(newAction.Get());
  if (button == nullptr) return;
  // Set after the base call, which has just copied the ordinary tag and name. The name must be
  // emptied, as InputName prefers it to the tag, and UpdateVisual then replaces the text already
  // shown.
  m_inputTag = button->HoldInputTag();
  m_inputName.clear();
  UpdateVisual();
}

void ButtonHoldVisualizer::OnProgress(float progress) {
  ButtonVisualizerInteractable::OnProgress(progress);
  // Visible only during a hold: 0.25 shows it, and the 0 raised on release or when the hold is
  // complete hides it. InputVisualizer::OnDisable leaves the subscription made in Follow alone, so
  // progress can bring the object back.
  gameObject().SetActive(progress > 0);
}

// Axes

void AxisVisualizer::SetAction(const Ptr<InputAction>& action, std::optional<zarn::PlayerSource> source) {
  if (const auto axis = dynamic_cast<AxisAction*>(action.Get())) {
    // Stored before the base call, whose Render looks up the elements by this id.
    m_actionId = axis->ActionId();
    SetInteractable(axis->Interactable());
  }
  InputVisualizer::SetAction(action, source);
}

void AxisVisualizer::UpdateElementDescList() {
  GetElementDescList(Player(), Controller(), m_actionId, m_axisRange, m_useActionGlyph, m_elementDescList);
}

void Axis2DVisualizer::SetAction(const Ptr<InputAction>& action, std::optional<zarn::PlayerSource> source) {
  if (const auto stick = dynamic_cast<Axis2DAction*>(action.Get())) {
    // Both ids are needed before the base call renders, or the elements of the former stick would
    // be shown.
    m_xAxisActionId = stick->XAxisActionId();
    m_yAxisActionId = stick->YAxisActionId();
    SetInteractable(stick->Interactable());
  }
  InputVisualizer::SetAction(action, source);
}

void Axis2DVisualizer::UpdateElementDescList() {
  GetElementDescList(Player(), Controller(), m_xAxisActionId, m_yAxisActionId, m_useActionGlyph, m_elementDescList);
}

}  // namespace zarn
