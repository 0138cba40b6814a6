/*
 * Turns the action tags of a text into sprite tags or coloured names that fit the player's device
 * and settings. Resolve leaves the source text with a TextPopulator beside the label, and
 * ResolveActions picks the combo or dynamic blocks before it replaces the tags. When the device or
 * the display setting changes, the populator hands its stored text to UIExtensions::TextAuto
 * again. Whose buttons are shown depends on static state: the provider pushed last, or else
 * PlayerSource.
 */
#include "app/ui/text/text_resolver_action.h"

#include "app/input/game_input_manager.h"
#include "app/input/plexin_extensions.h"
#include "app/ui/binding/ui_extensions.h"
#include "app/ui/binding/ui_utility.h"
#include "app/ui/groups/input_visualizer.h"
#include "app/ui/text/text_spans.h"
#include "app/ui/window/ui_manager.h"
#include "engine/core/format.h"
#include "engine/core/text.h"
#include "engine/input/package.h"
#include "framework/debug/log_tool.h"
#include "framework/locale/localization_manager.h"
#include "framework/native/criteria.h"
#include "host/settings/settings_manager.h"

namespace zarn::Moxa::UI {

namespace {

constexpr std::string_view actionTag = "<action=";
constexpr std::string_view comboBlock[] = {"<combo>", "</combo>"}, dynamicBlock[] = {"<dynamic>", "</dynamic>"};

// How the player plays, as far as texts tell it.
struct ControlScheme {
  bool isCombo = true;
  bool showsButtons = true;
  bool hasKeys = false;
};

GameInputManager::EInputSource SourceInUse(GameInputManager& input) {
  // The values below AnyPlayer serve as player ids; for any other the input source of the whole
  // game counts.
  const bool isOfOnePlayer = TextResolverAction::PlayerSource < PlayerSource::AnyPlayer;
  return isOfOnePlayer ? input.GetPlayerInputSource(static_cast<int32_t>(TextResolverAction::PlayerSource))
                       : input.InputSource();
}

ControlScheme FindScheme() {
  using enum GameInputManager::EInputSource;
  // Without an input manager the defaults hold: combo blocks, and no key combinations written out.
  ControlScheme scheme;
  const auto settings = SettingsManager::Instance();
  scheme.showsButtons =
      !settings || !settings->MiscSettings || settings->MiscSettings->actionDisplayType == ActionDisplayType::Button;
  const auto input = GameInputManager::Instance();
  if (!input) return scheme;
  const auto source = SourceInUse(*input);
  scheme.hasKeys = source == Keyboard || source == Custom;
  if (source == Joystick) {
    const Ref<Plexin::Player> player = TextResolverAction::Player();
    const Ref<Plexin::Controller> controller = TextResolverAction::Controller();
    const auto extension = player && controller && input->ControllerExtensionStore
                               ? input->ControllerExtensionStore->GetControllerExtension(player->id, controller->identity)
                               : nullptr;
    // A joystick has to prove its combo mode. If the player, the controller, the store or the
    // extension is missing, the dynamic blocks are shown.
    scheme.isCombo = extension && extension->comboMode;
  } else if (Criteria::UseMobileUI) {
    scheme.isCombo = scheme.hasKeys;
  }
  // On the mobile UI, pictures of buttons need a keyboard, custom or joystick source. With any
  // other source the actions are named in words, whatever the setting says.
  if (Criteria::UseMobileUI) scheme.showsButtons = scheme.showsButtons && (scheme.hasKeys || source == Joystick);
  return scheme;
}

// Blocks of the shown kind lose their tags and the blanks at their inner ends; blocks of the
// hidden kind go with all that is in them.
std::string ChooseBlock(const std::string& text, const std::string_view (&shown)[2], const std::string_view (&hidden)[2]) {
  const std::string chosen =
      ReplaceSpans(text, shown[0], shown[1], [](std::string_view inner) { return std::string(Trim(inner)); });
  return ReplaceSpans(chosen, hidden[0], hidden[1], [](std::string_view) { return std::string(); });
}

std::string ActionToText(std::string_view name) {
  // The whole tag, brackets included, is the key of the translation, and it stands in for the text
  // when there is no localization manager.
  const std::string key = Format("<action={0}>", name);
  const auto texts = Localization::LocalizationManager::Instance();
  return Format("<color=#3AFDFFFF>{0}</color>", texts ? texts->GetString(key) : key);
}

// An action of the input package, or half of one: "MoveX-".
struct NamedAction {
  std::string text;
  const Plexin::InputAction* action = nullptr;
  Plexin::AxisRange range = Plexin::AxisRange::Full;

  bool IsAxis() const { return action != nullptr && action->type == Plexin::ElementType::Axis; }
};

NamedAction FindAction(std::string_view text) {
  NamedAction found{std::string(text)};
  // The sign counts only as the very last character. "MoveX-" looks up "MoveX" with the negative
  // half, while "MoveX" alone means the full axis.
  if (text.ends_with('+')) found.range = Plexin::AxisRange::Positive;
  if (text.ends_with('-')) found.range = Plexin::AxisRange::Negative;
  const std::string name(Trim(text, "+- "));
  const Ptr<Plexin::Package> package = Plexin::Package::Instance();
  // A missing package ends like an unknown name: the action stays null and is logged, and
  // DescribeOne shows the name in red.
  found.action = package ? package->config->FindAction(name) : nullptr;
  if (found.action == nullptr) Debug::LogTool::LogError("Text", Format("Action [{0}] not found", name));
  return found;
}

void DescribeOne(const NamedAction& named, List<ElementDesc>& elements) {
  const Ref<Plexin::Player> player = TextResolverAction::Player();
  const Ref<Plexin::Controller> controller = TextResolverAction::Controller();
  // Gathered apart and then appended, so that the second action of a pair still gets its elements
  // when the first has already filled the list.
  List<ElementDesc> own;  // lists that hold something already are left as they are
  if (named.action == nullptr)
    own.push_back({{}, nullptr, Format("<color=red>{0}</color>", UIUtility::PlainText(named.text))});
  else if (named.IsAxis()) AxisVisualizer::GetElementDescList(player, controller, named.action->id, named.range, true, own);
  else ButtonVisualizer::GetElementDescList(player, controller, named.action->id, own);
  elements.insert(elements.end(), own.begin(), own.end());
}

// One action, or two for both axes of a stick: "MoveX,MoveY".
List<ElementDesc> DescribeAction(std::string_view text) {
  List<ElementDesc> elements;
  const std::vector<std::string_view> parts = Split(text, ",");
  // An empty list makes the tag vanish from the text, so what is wrong with it can be seen only in
  // the log.
  if (parts.size() > 2) {
    Debug::LogTool::LogError("Text", Format("Action [{0}] is not valid", text));
    return elements;
  }
  const NamedAction first = FindAction(parts[0]);
  if (parts.size() == 1) {
    DescribeOne(first, elements);
    return elements;
  }
  const NamedAction second = FindAction(parts[1]);
  // If either action is unknown, each is described alone: the known one still gets its button, and
  // the unknown one shows up in red.
  if (first.action == nullptr || second.action == nullptr) {
    DescribeOne(first, elements);
    DescribeOne(second, elements);
  } else if (first.IsAxis() && second.IsAxis()) {
    // Takes both axes as one stick. Only the ids are handed over, so a sign after either name has
    // no effect here.
    Axis2DVisualizer::GetElementDescList(TextResolverAction::Player(), TextResolverAction::Controller(), first.action->id,
                                         second.action->id, true, elements);
  } else {
    Debug::LogTool::LogError("Text", Format("Action [{0}] are not both axis actions", text));
  }
  return elements;
}

}  // namespace

// ---- TextContextProvider

void TextContextProvider::SetPlayerSource(zarn::PlayerSource source) {
  playerSource = source;
  if (const auto populator = GetComponent<TextPopulator>()) populator->Populate();
}

void TextContextProvider::SetController(Ref<Plexin::Controller> newController) {
  controller = std::move(newController);
  if (const auto populator = GetComponent<TextPopulator>()) populator->Populate();
}

// ---- TextPopulator

void TextPopulator::SetContext(const std::string& sourceText, bool instant) {
  // Only stores the text. Resolve calls this halfway through its work and returns the finished
  // text to its own caller.
  m_sourceText = sourceText;
  m_instant = instant;
}

void TextPopulator::Populate() {
  // An empty source means that the text now shown has no actions, so a change of device must not
  // write over it.
  if (m_text && !m_sourceText.empty()) UIExtensions::TextAuto(m_text, m_sourceText, m_instant);
}

void TextPopulator::Awake() {
  if (!m_text) m_text = GetComponent<MeshText>();
}

void TextPopulator::OnEnable() {
  if (const auto input = GameInputManager::Instance()) {
    input->OnActiveControllerChanged.Add({this, &TextPopulator::OnControllerChanged});
    input->OnInputSourceChanged.Add({this, &TextPopulator::OnChanged<GameInputManager::EInputSource>});
  }
  if (const auto settings = SettingsManager::Instance()) {
    settings->MiscSettings->OnActionDisplayTypeChanged.Add({this, &TextPopulator::OnChanged<ActionDisplayType>});
  }
  Populate();  // nobody has told it what changed while it was hidden
}

void TextPopulator::OnDisable() {
  // Each Remove names the same object and method as its Add in OnEnable; the two lists have to be
  // kept alike.
  if (const auto input = GameInputManager::Instance()) {
    input->OnActiveControllerChanged.Remove({this, &TextPopulator::OnControllerChanged});
    input->OnInputSourceChanged.Remove({this, &TextPopulator::OnChanged<GameInputManager::EInputSource>});
  }
  if (const auto settings = SettingsManager::Instance()) {
    settings->MiscSettings->OnActionDisplayTypeChanged.Remove({this, &TextPopulator::OnChanged<ActionDisplayType>});
  }
}

std::optional<ActionGlyphEntry> ActionGlyphMap::TryGetGlyphEntry(const std::string& action) const {
  // Compares the full name, sign included, so "MoveX-" needs an entry of its own. The first match
  // wins, and the caller gets a copy.
  const auto found = std::ranges::find(glyphEntries, action, &ActionGlyphEntry::action);
  return found == glyphEntries.end() ? std::nullopt : std::optional(*found);
}

// ---- TextResolverAction

float TextResolverAction::SpriteScale() {
  float scale = 1;
  UIUtility::TryGetCurFontScale("Description", scale);
  return scale > 0 ? scale : 1;  // a style that names no size doesn't make pictures vanish
}

Ref<Plexin::Player> TextResolverAction::Player() {
  // Only the provider pushed last counts. If that entry is null, the static PlayerSource applies,
  // not the provider below it.
  const Ptr<TextContextProvider> provider = m_contextProvider.empty() ? nullptr : m_contextProvider.back();
  const zarn::PlayerSource source = provider ? provider->playerSource : PlayerSource;
  if (source == zarn::PlayerSource::AnyPlayer) {
    const auto input = GameInputManager::Instance();
    return input ? input->LastActivePlayer() : nullptr;
  }
  const Ptr<Plexin::Package> package = Plexin::Package::Instance();
  return package ? package->GetPlayer(static_cast<int>(source)) : nullptr;
}

Ref<Plexin::Controller> TextResolverAction::Controller() {
  const Ptr<TextContextProvider> provider = m_contextProvider.empty() ? nullptr : m_contextProvider.back();
  // A controller set on the provider goes before the one that the player used last.
  if (provider && provider->controller) return provider->controller;
  const Ref<Plexin::Player> player = Player();
  return player ? PlexinExtensions::GetLastActiveController(player) : nullptr;
}

std::string TextResolverAction::Resolve(Ptr<MeshText> component, const std::string& text, bool instant) {
  if (text.empty() || !component) return text;
  const bool hasActions = text.find(actionTag) != std::string::npos;
  Ptr<TextPopulator> populator = component->GetComponent<TextPopulator>();
  if (hasActions && !populator) populator = component->gameObject().AddComponent<TextPopulator>();
  // A text without actions clears what the populator remembers. Otherwise the next change of
  // device would bring back the old text with its buttons.
  if (populator) populator->SetContext(hasActions ? text : "", hasActions && instant);
  return hasActions ? ResolveActions(text) : text;
}

std::string TextResolverAction::ResolveActions(std::string text) {
  const ControlScheme scheme = FindScheme();
  // Comes before the tags are replaced, so that actions in a hidden block are neither looked up
  // nor logged as errors.
  text = scheme.isCombo ? ChooseBlock(text, comboBlock, dynamicBlock) : ChooseBlock(text, dynamicBlock, comboBlock);
  if (scheme.hasKeys) {
    // With keys these two are shown as the pair of actions to press. The new tags are resolved
    // further down like those written in the text.
    text = Replace(text, "<action=SpecialAction1>", "<action=Attack> + <action=Skill>");
    text = Replace(text, "<action=SpecialAction2>", "<action=Dash> + <action=Skill>");
  }
  if (scheme.showsButtons) return ReplaceSpans(text, actionTag, ">", ActionToButton);
  // When actions are named in words, Summon and Dynamic side by side, in either order, become
  // Summon alone. Buttons have returned above and keep both.
  text = Replace(text, "<action=Summon><action=Dynamic>", "<action=Summon>");
  text = Replace(text, "<action=Dynamic><action=Summon>", "<action=Summon>");
  return ReplaceSpans(text, actionTag, ">", ActionToText);
}

std::string TextResolverAction::ActionToButton(std::string_view name) {
  const auto windows = UIManager::Instance();
  const auto entry =
      windows && windows->actionGlyphMap ? windows->actionGlyphMap->TryGetGlyphEntry(std::string(name)) : std::nullopt;
  // A fixed picture for the action goes before the player's bindings, so it looks the same on each
  // device.
  if (entry) return SpriteTag(entry->path);
  std::string tags;
  for (const ElementDesc& element : DescribeAction(name)) {
    // A "+" joins two elements and stays bare. Other names stand in brackets, as in "[Q]", and a
    // picture is used only where there is no name.
    if (element.name == "+") tags += "+";
    else if (!element.name.empty()) tags += Format("[{0}]", element.name);
    else if (element.glyphEntry) tags += SpriteTag(element.glyphEntry->GetPath(element.axisRange));
  }
  return tags;
}

std::string TextResolverAction::SpriteTag(const std::string& path) {
  const std::string replaced = Replace(path, "Control/Control", "ControlTXT/ControlTXT");
  // The parts are views into the string they were split from, so it has to stay a named local
  // until the tag is built.
  const std::vector<std::string_view> parts = Split(replaced, ".");
  // Exactly one dot is expected: "Control/Control.A" gives the asset "ControlTXT/ControlTXT" and
  // the sprite "A". Any other number of dots is logged and yields no picture.
  if (parts.size() != 2) {
    Debug::LogTool::LogError("Text", "Invalid glyph path " + replaced);
    return "";
  }
  return Format(R"(<size={0}em><voffset=0.01em><sprite="{1}" name="{2}"/></voffset></size>)", SpriteScale(), parts[0],
                parts[1]);
}

}  // namespace zarn::Moxa::UI
