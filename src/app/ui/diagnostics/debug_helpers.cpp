/*
 * Gives debug tools their materials, attribute values, log entries and a way to move an object by
 * hand. Materials and attributes are looked up by name in maps that fill as they are used. The
 * timer and the matrix writer report through the log, while the mover turns press and release
 * events into flags that each fixed step reads. The types don't depend on one another.
 */
#include "app/ui/diagnostics/debug_helpers.h"

#include "app/render/pipeline/shader_id.h"
#include "app/ui/binding/ui_extensions.h"
#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "engine/core/log.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/label.h"
#include "framework/data/data_binding.h"
#include "framework/locale/localization_manager.h"
#include "math/trace/fsp_debuger.h"
#include "typedef.pb.h"

namespace zarn {

// Without a localization manager the key itself is shown, so the message still appears.
void HelpButton::OnButtonClick(Ptr<GameObject>) const {
  const auto texts = Localization::LocalizationManager::Instance();
  Moxa::Core::DataBinding::TriggerEvent("ShowMessageOK", {texts ? texts->GetString(m_localiztionKey) : m_localiztionKey});
}

// ---- Materials of debug drawers

void SceneDebuggerConfig::Slots::OnMatValueChange() {
  FSP_TRACK(960);
  // Only an empty type takes the material's name, so one that has been entered by hand stays.
  if (type.empty() && mat) type = mat->name();
}

// The first lookup of a type settles its answer, the default included. Later edits to the slots or
// to the default don't reach a name that is already in the table. A null type gets the default and
// leaves no entry.
Ref<Material> SceneDebuggerConfig::GetSharedMaterial(const Type* type) {
  FSP_TRACK(961);
  if (type == nullptr) return defaultMaterial;
  const std::string name(type->Name());
  if (const Ref<Material>* known = lut.Find(name)) return *known;
  const auto slot = std::find_if(slots.begin(), slots.end(), [&](const Slots& candidate) { return candidate.type == name; });
  return lut[name] = slot != slots.end() ? slot->mat : defaultMaterial;
}

Ref<Material> SceneDebuggerConfig::GetSharedMaterial(Color color) const {
  FSP_TRACK(962);
  // The copy keeps the tint off the default material, which other callers share. Without a default
  // the result is null.
  const Ref<Material> tinted = defaultMaterial ? MakeRef<Material>(*defaultMaterial) : nullptr;
  if (tinted) tinted->SetColor(ShaderID::TintColor, color);
  return tinted;
}

Ref<Material> SceneDebuggerConfig::GetSharedMaterial(uint32_t rgba) const {
  FSP_TRACK(963, rgba);
  // The cast keeps the lowest eight bits after the shift: 0xFF8000C0 gives 255, 128, 0 and 192.
  const auto channel = [&](int shift) { return static_cast<uint8_t>(rgba >> shift); };
  return GetSharedMaterial(Color(Color32(channel(24), channel(16), channel(8), channel(0))));
}

// ---- Attributes

void DebugAttrs::OnEnable() {
  constexpr std::string_view prefix = "EAttrType_";
  const auto& kinds = *::EAttrType_descriptor();
  std::vector<const google::protobuf::EnumValueDescriptor*> members;
  for (int i = 0; i < kinds.value_count(); ++i) members.push_back(kinds.value(i));
  // Members are sorted by number rather than by their order in the descriptor; those with equal
  // numbers keep that order.
  std::ranges::stable_sort(members, {}, [](const auto* member) { return member->number(); });
  for (const auto* member : members) {
    std::string_view name = member->name();
    if (name.starts_with(prefix)) name.remove_prefix(prefix.size());
    // An entry that exists is left alone, so a kind that was switched off stays off when the
    // component is enabled again.
    display.try_emplace(std::string(name), true);
  }
}

// A value for a kind that is hidden or unknown isn't kept for later; it also removes what was
// stored under that name.
void DebugAttrs::ChangeAttr(const std::string& attrType, double value) {
  const bool* isShown = display.Find(attrType);
  if (isShown != nullptr && *isShown) attrs[attrType] = value;
  else attrs.erase(attrType);
}

void DebugAttrs::ChangeAttrDisplay(const std::string& attrType, bool flag) {
  bool* isShown = display.Find(attrType);
  if (isShown == nullptr) return;
  *isShown = flag;
  // A kind that has just been switched on reads 0 until the next ChangeAttr, as its values were
  // dropped while it was hidden.
  if (flag) attrs.try_emplace(attrType, 0.0);
  else attrs.erase(attrType);
}

// ---- For the log

ScopeTimer::ScopeTimer(std::string message) : m_message(std::move(message)), m_startTick(MachineClock::stopwatch()) {}

void ScopeTimer::Dispose() {
  // The empty message marks a timer that has reported. After an explicit Dispose the destructor
  // therefore writes nothing, and neither does a timer made without a message. 25'000 ticks are
  // written as 2.5 ms.
  if (m_message.empty()) return;
  Log(LogLevel::Debug, "App",
      Format("{0}: {1:F1} ms", m_message, static_cast<double>(MachineClock::stopwatch() - m_startTick) / 10'000));
  m_message.clear();
}

static std::string Rows(const Matrix4x4& matrix) {
  std::string text;
  for (const auto& row : matrix.m) text += Format("\n{0:F5}\t{1:F5}\t{2:F5}\t{3:F5}", row[0], row[1], row[2], row[3]);
  return text;
}

void ExploreMatrix::Update() {
  if (!cam) return;
  const Matrix4x4 projection = cam->projectionMatrix(), view = cam->worldToCameraMatrix();
  Log(LogLevel::Info, "App", "CamWorld2Local" + Rows(view));
  Log(LogLevel::Info, "App", "World2Local" + Rows(transform().worldToLocalMatrix()));
  Log(LogLevel::Info, "App", "Projection" + Rows(projection));
  Log(LogLevel::Info, "App", "VP " + Rows(projection * view));
}

// ---- Moving by hand

void TestMove::Start() {
  using Moxa::UI::UIExtensions;
  // The member pointer lets one function serve all four flags. The listeners hold copies of it and
  // of this, so they don't need the local function once Start has returned.
  const auto hold = [this](const Ptr<Button>& button, bool TestMove::*isHeld) {
    if (!button) return;
    UIExtensions::BindPressEvent(&button->transform(), {this, [this, isHeld](Ptr<UIEvent>) { this->*isHeld = true; }});
    UIExtensions::BindReleaseEvent(&button->transform(), {this, [this, isHeld](Ptr<UIEvent>) { this->*isHeld = false; }});
  };
  hold(w, &TestMove::wHold);
  hold(s, &TestMove::sHold);
  hold(a, &TestMove::aHold);
  hold(d, &TestMove::dHold);
  if (Switch) Switch->onClick.Add({this, &TestMove::Swap});
}

void TestMove::Swap() {
  // At first curObj is empty, so the first click selects obj1 and later ones alternate. The other
  // object is switched off in the same pass.
  curObj = curObj == obj1 ? obj2 : obj1;
  for (const Ptr<GameObject>& object : {obj1, obj2})
    if (object) object->SetActive(object == curObj);
  const auto label = Switch->GetComponentInChildren<Label>();
  if (label && curObj) label->SetText(curObj->name());
}

void TestMove::FixedUpdate() {
  // The difference of two flags is -1, 0 or 1, which makes a step of 0.1 either way. Opposite
  // buttons held together cancel out.
  const auto way = [](bool forwards, bool backwards) { return static_cast<float>(forwards - backwards) / 10; };
  if (actor) actor->transform().Translate({way(dHold, aHold), way(wHold, sHold)});
}

}  // namespace zarn
