/*
 * Turns the text of a shader into an object that can be looked up by name. Read splits the text
 * into a JSON head and the GLSL code, and small helpers turn the head's properties and passes into
 * typed values. One registry, shared by the whole process, holds the loaded shaders, the global
 * values and the enabled keywords. A shader enters it in its constructor and leaves it in its
 * destructor, so Find needs no separate step after Read. Find also sees to it that the built-in
 * shaders are loaded before it searches.
 */
#include "engine/gfx/shader.h"

#include <algorithm>
#include <set>

#include "engine/core/format.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/type.h"
#include "engine/gfx/builtin_shaders.h"
#include "engine/gfx/html_color.h"

namespace zarn {

// What isn't assigned here stays 0, the first enumerator: BlendTarget is Zero, BlendOperation is
// Add and StencilPass is Keep. With a source of One, a pass without settings therefore overwrites
// the target.
std::array<RenderState::Value, RenderState::settingCount> RenderState::Defaults() {
  std::array<Value, settingCount> values;
  values[Cull].number = static_cast<float>(CullMode::Off);
  values[DepthTest].number = static_cast<float>(CompareFunction::LessEqual);
  values[DepthWrite].number = 0;
  for (Setting source : {BlendSource, BlendSourceAlpha}) values[source].number = static_cast<float>(BlendMode::One);
  values[ColorMask].number = 15;
  values[StencilCompare].number = static_cast<float>(CompareFunction::Always);
  values[StencilReadMask].number = values[StencilWriteMask].number = 255;
  return values;
}

namespace {

struct SettingName {
  std::string_view name;
  // The address of the slot is kept instead of its content, so the slot may still be empty when
  // this table is built.
  const Type* const* type = nullptr;  // whose enumerators it takes; none: numbers
};

// The order must be that of RenderState::Setting: ReadState uses the position of a name here as
// the index of its value.
const SettingName settings[RenderState::settingCount] = {
    {"Cull", &TypeSlot<CullMode>::type},
    {"DepthTest", &TypeSlot<CompareFunction>::type},
    {"DepthWrite"},
    {"BlendSource", &TypeSlot<BlendMode>::type},
    {"BlendTarget", &TypeSlot<BlendMode>::type},
    {"BlendSourceAlpha", &TypeSlot<BlendMode>::type},
    {"BlendTargetAlpha", &TypeSlot<BlendMode>::type},
    {"BlendOperation", &TypeSlot<BlendOp>::type},
    {"ColorMask"},
    {"Stencil"},
    {"StencilCompare", &TypeSlot<CompareFunction>::type},
    {"StencilPass", &TypeSlot<StencilOp>::type},
    {"StencilReadMask"},
    {"StencilWriteMask"},
};

// A boolean becomes 0 or 1. Text with a leading underscore refers to a property, so "_Cull" gives
// number 0 and the id of _Cull. Other text must be an enumerator, and fails for settings that take
// only numbers.
RenderState::Value ReadSetting(const SettingName& setting, const Json& data) {
  if (!data.IsText()) return {data.IsBool() ? static_cast<float>(data.ToBool()) : data.ToFloat()};
  const std::string& text = data.ToText();
  if (text.starts_with("_")) return {0, PropertyToID(text)};
  const Enumerator* found = setting.type != nullptr ? (*setting.type)->FindEnumerator(text) : nullptr;
  if (found == nullptr) data.Fail(Format("{0} can't be {1}.", setting.name, text));
  return {static_cast<float>(found->value)};
}

// The alpha settings are filled in after the loop because the members may come in any order. With
// only BlendTarget: "OneMinusSrcAlpha" given, BlendTargetAlpha gets it too, and BlendSourceAlpha
// gets the default One.
RenderState ReadState(const Json& data) {
  RenderState state;
  for (auto& [name, value] : data.Members()) {
    const auto* setting =
        std::find_if(std::begin(settings), std::end(settings), [&](const SettingName& s) { return s.name == name; });
    if (setting == std::end(settings)) value.Fail(Format("A pass has no setting {0}.", name));
    state.values[static_cast<size_t>(setting - settings)] = ReadSetting(*setting, value);
  }
  // Alpha is blended like the colours, unless it has settings of its own.
  if (!data.Has("BlendSourceAlpha")) state.values[RenderState::BlendSourceAlpha] = state.values[RenderState::BlendSource];
  if (!data.Has("BlendTargetAlpha")) state.values[RenderState::BlendTargetAlpha] = state.values[RenderState::BlendTarget];
  return state;
}

// The form of the JSON value decides the kind: a list is a vector, text with # a colour, other
// text a texture, and the rest a number. Missing numbers of a list become 0, so [1, 1] is read as
// (1, 1, 0, 0).
Shader::Property ReadProperty(const std::string& name, const Json& data) {
  Shader::Property property{PropertyToID(name), 0.0f, Shader::PropertyKind::Float};
  if (data.IsList()) {
    if (data.Size() > 4) data.Fail("A vector has at most 4 numbers.");
    float numbers[4] = {};
    for (size_t i = 0; i < data.Size(); ++i) numbers[i] = data[i].ToFloat();
    property.kind = Shader::PropertyKind::Vector;
    property.standard = Vector4(numbers[0], numbers[1], numbers[2], numbers[3]);
  } else if (data.IsText() && data.ToText().starts_with("#")) {
    const std::optional<Color> color = ParseHtmlColor(data.ToText());
    if (!color) data.Fail("This is no colour.");
    property.kind = Shader::PropertyKind::Color;
    property.standard = color->ToVector();
  } else if (data.IsText()) {
    if (data.ToText() != "white" && data.ToText() != "black") data.Fail("A texture begins as white or black.");
    property.kind = Shader::PropertyKind::Texture;
    property.standard = Ref<Texture>(data.ToText() == "white" ? Texture2D::WhiteTexture() : Texture2D::BlackTexture());
  } else {
    property.standard = data.ToFloat();
  }
  return property;
}

struct Registry {
  std::vector<Shader*> loaded;
  std::vector<Own<Shader>> builtin;
  PropertySheet globals;
  std::set<std::string, std::less<>> keywords;
  std::set<std::string> missing;  // each is told once
};

Registry& All() {
  static auto* all = new Registry;  // shaders may end after static objects
  return *all;
}

void ReadBuiltinShaders() {
  static const bool done = [] {
    for (const BuiltinShader& shader : builtinShaders) {
      All().builtin.push_back(Shader::Read(std::string(shader.name), shader.text));
    }
    return true;
  }();
  static_cast<void>(done);
}

}  // namespace

Shader::Shader(std::string name) : NamedObject(std::move(name)) { All().loaded.push_back(this); }
Shader::~Shader() { std::erase(All().loaded, this); }

Own<Shader> Shader::Read(std::string name, std::string_view text) {
  constexpr std::string_view border = "\n---\n";
  const size_t end = text.find(border);
  if (end == std::string_view::npos) throw FormatError(Format("{0} is no shader: it has no line \"---\".", name));
  const Json head = Json::Parse(text.substr(0, end), Json::Mode::Lenient);

  Own<Shader> shader(new Shader(std::move(name)));
  shader->queue = head["queue"].ToInt(shader->queue);
  shader->isMerged = head["merge"].ToBool(true);
  for (auto& [property, value] : head["properties"].Members()) shader->properties.push_back(ReadProperty(property, value));
  for (const Json& keyword : head["keywords"].Items()) shader->keywords.push_back(keyword.ToText());
  if (shader->keywords.size() > 64) head["keywords"].Fail("A shader has at most 64 keywords.");
  for (const Json& pass : head["passes"].Items()) {
    shader->passes.push_back({pass["tag"].ToText(), ReadState(pass["state"])});
  }
  if (shader->passes.empty()) head.Fail("A shader needs at least one pass.");
  // Messages of the compiler then count lines as the file does.
  const auto lines = std::count(text.begin(), text.begin() + static_cast<ptrdiff_t>(end), '\n') + 3;
  shader->source = Format("#line {0}\n", lines) + std::string(text.substr(end + border.size()));
  return shader;
}

Ref<Shader> Shader::Find(std::string_view name) {
  ReadBuiltinShaders();
  const std::vector<Shader*>& loaded = All().loaded;
  // Searched from the back, so of several shaders with one name the latest wins. Ended ones can
  // still be in the list, as only the destructor removes them.
  auto found = std::find_if(loaded.rbegin(), loaded.rend(), [&](Shader* s) { return !s->Ended() && s->name() == name; });
  if (found != loaded.rend()) return Ref<Shader>(*found);
  Ref<Shader> other = findOther ? findOther(std::string(name)) : nullptr;
  if (!other && All().missing.emplace(name).second) Log(LogLevel::Error, "Render", Format("There is no shader {0}", name));
  return other;
}

const Shader::Property* Shader::FindProperty(PropertyId id) const {
  auto found = std::find_if(properties.begin(), properties.end(), [&](const Property& p) { return p.id == id; });
  return found != properties.end() ? &*found : nullptr;
}

std::string Shader::GetPropertyName(int index) const { return PropertyName(PropertyAt(index).id); }
Shader::PropertyKind Shader::GetPropertyType(int index) const { return PropertyAt(index).kind; }

const Shader::Property& Shader::PropertyAt(int index) const {
  // Checked before the cast, which would turn -1 into a huge index.
  if (index < 0 || index >= propertyCount()) ThrowIndex(index, properties.size());
  return properties[static_cast<size_t>(index)];
}

PropertySheet& Shader::Globals() { return All().globals; }
void Shader::EnableKeyword(std::string_view keyword) { All().keywords.emplace(keyword); }
void Shader::DisableKeyword(std::string_view keyword) {
  auto& keywords = All().keywords;
  // The lookup takes the view without making a string, thanks to std::less<>; a keyword that isn't
  // on is left alone.
  if (auto found = keywords.find(keyword); found != keywords.end()) keywords.erase(found);
}
bool Shader::IsKeywordEnabled(std::string_view keyword) { return All().keywords.contains(keyword); }

}  // namespace zarn
