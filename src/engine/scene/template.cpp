/*
 * Turns Json into trees of game objects and resolves the names by which they refer to each other.
 * Building a tree only notes which Json belongs to which component; the fields are filled once the
 * last object stands. Meanwhile the DataReader's findObject searches the objects under
 * construction. A part that fails while it is built is reported and left out, and its siblings go
 * on. The list of open files is shared by the reads, so they have to nest and can't run side by
 * side.
 */
#include "engine/scene/template.h"

#include <algorithm>
#include <array>
#include <string>

#include "engine/core/data_watch.h"
#include "engine/core/type.h"
#include "engine/scene/object_copy.h"
#include "engine/scene/scene.h"

namespace zarn {

// Makes all objects and components first and fills them then, so that any of them can refer to any other.
class TemplateReader {
 public:
  // The hook holds `this`, so it must not stay in the reader after this object is gone; the
  // destructor puts the earlier one back.
  explicit TemplateReader(DataReader& reader) : reader(reader), findObjectBefore(reader.findObject) {
    reader.findObject = [this](std::string_view name, const Type& wanted) { return Find(name, wanted); };
  }
  ~TemplateReader() { reader.findObject = findObjectBefore; }

  // `unfilled` points into `objects`, which therefore has to stay in place until this returns.
  std::vector<Own<GameObject>> Read(const std::vector<Json>& objects) {
    for (const Json& data : objects) {
      if (Own<GameObject> object = Guarded(data, [&] { return Build(data); })) tops.push_back(std::move(object));
    }
    // An entry can outlast its object: when a later step of Build throws, the object is dropped,
    // but its transform and components are listed already. Hence the test.
    for (const auto& [component, data] : unfilled) {
      if (component) reader.Fill(*component, *data);
    }
    return std::move(tops);
  }

 private:
  // Gives an empty result when the step throws an Error, which the callers take as "leave it out".
  // Other exceptions pass through.
  template <class F> auto Guarded(const Json& where, F&& step) -> decltype(step()) {
    try {
      return step();
    } catch (const Error& error) {
      reader.Report(where, error);
      return {};
    }
  }

  // The values are written after Begin, so they replace those of a copied template, and what the
  // data leaves out stays as it was. Components and children are added to the ones that the copy
  // brings along.
  Own<GameObject> Build(const Json& data) {
    CheckNames(data);
    if (DataWatch::onFilled) DataWatch::onFilled(reader, TypeOf<GameObject>(), data);
    Own<GameObject> object = Begin(data);
    if (const Json* name = data.Find("name")) object->SetName(name->ToText());
    if (const Json* layer = data.Find("layer")) object->layer = layer->ToInt();
    if (const Json* tag = data.Find("tag")) object->tag = tag->ToText();
    if (const Json* active = data.Find("active")) object->isActiveSelf = active->ToBool();
    for (const Json& component : data["components"].Items()) {
      if (Own<Component> added = Guarded(component, [&] { return Create(component, TypeOf<Component>()); })) {
        object->Attach(std::move(added));
      }
    }
    for (const Json& child : data["children"].Items()) {
      // Each child is guarded by itself, so a broken one costs its own subtree and not the parent.
      if (Own<GameObject> added = Guarded(child, [&] { return Build(child); })) {
        object->AddChild(std::move(added));
      }
    }
    return object;
  }

  // An unknown name is reported without throwing; the object is still built from the names that
  // are known.
  void CheckNames(const Json& data) {
    static constexpr std::array known{"name", "layer", "tag", "active", "transform", "components", "children", "template"};
    for (const auto& [name, member] : data.Members()) {
      if (std::find(known.begin(), known.end(), name) == known.end()) reader.Report(member, "an object has no " + name);
    }
  }

  // The object with its transform, or the copy of another template.
  Own<GameObject> Begin(const Json& data) {
    const Json& transform = data["transform"];
    const Json* path = data.Find("template");
    if (path == nullptr) {
      return Own<GameObject>(new GameObject("GameObject", Create(transform, TypeOf<Transform>(), &TypeOf<Transform>())));
    }
    const Any found = reader.findAsset ? reader.findAsset(path->ToText(), TypeOf<GameObject>()) : Any();
    const Ptr<GameObject> original = found.ToObject<GameObject>();
    if (!original) path->Fail("there is no template " + path->ToText());
    Own<GameObject> copy = ObjectCopy::Make(*original);
    // The copy keeps the transform it has, and `$type` isn't consulted here. It is listed only
    // when the data has something for it.
    if (!transform.IsNull()) unfilled.emplace_back(copy->ownTransform, &transform);
    return copy;
  }

  // Of the type that the data names, or else of the usual one, if there is one.
  Own<Component> Create(const Json& data, const Type& expected, const Type* usual = nullptr) {
    // A transform without `$type` becomes a plain Transform, and one with "RectTransform" becomes
    // that. Components pass no usual type, so they are always looked up by `$type`.
    const Type& type = usual != nullptr && !data.Has("$type") ? *usual : GetType(data.At("$type").ToText());
    // Both checks come before anything is created. The cast below relies on this one: what passes
    // it is a Component.
    if (!type.Is(expected)) throw TypeError(std::string(type.Name()) + " is no " + std::string(expected.Name()));
    if (!type.CanCreate()) throw TypeError(std::string(type.Name()) + " can't be created by name");
    Own<Component> created(static_cast<Component*>(type.operations.toObject(type.operations.create())));
    unfilled.emplace_back(created.Get(), &data);
    return created;
  }

  // "Lamp" is the object, or its component that fits. "Lamp:Light2D" is that one, also where any object would do.
  Any Find(std::string_view name, const Type& wanted) {
    // For "Lamp:Light2D" the search starts again with "Lamp" and Light2D, and the type that the
    // field wanted no longer counts.
    const size_t colon = name.rfind(':');
    if (colon != name.npos) return Find(name.substr(0, colon), GetType(name.substr(colon + 1)));
    Any found;
    Scene::Visit(tops, [&](GameObject& object) {
      if (!object.IsCalled(name)) return false;
      // The object itself goes first wherever a GameObject would do; a component is looked for
      // only otherwise. An object with the right name but nothing that fits leaves `found` empty,
      // so that another of the same name can still match.
      if (TypeOf<GameObject>().Is(wanted)) found = &object;
      else if (&wanted == &TypeOf<Component>())
        found = object.GetComponents<Component>().back();  // its place is never meant
      else if (Ptr<Component> component = object.GetComponent(&wanted)) found = component;
      return !found.IsNone();
    });
    return found;
  }

  DataReader& reader;
  std::function<Any(std::string_view, const Type&)> findObjectBefore;
  std::vector<Own<GameObject>> tops;
  // Parents come before their children, and an object's transform before the components that its
  // data adds.
  std::vector<std::pair<Ptr<Component>, const Json*>> unfilled;
};

namespace {

// The files that are being read, each one for the one before it.
std::vector<std::string> openFiles;

std::vector<Own<GameObject>> Read(const std::vector<Json>& objects, const Json& where, DataReader& reader) {
  // With A and B open, a B that asks for A again is reported as "A > B > A" and gives no objects.
  if (std::find(openFiles.begin(), openFiles.end(), reader.file) != openFiles.end()) {
    std::string circle;
    for (const std::string& file : openFiles) circle += file + " > ";
    reader.Report(where, "templates contain each other in a circle: " + circle + reader.file);
    return {};
  }
  openFiles.push_back(reader.file);
  // Takes the file off the list on every way out, also when reading throws. It is declared after
  // the push, so the early return above removes nothing.
  struct Closing {
    ~Closing() { openFiles.pop_back(); }
  } closing;
  return TemplateReader(reader).Read(objects);
}

}  // namespace

// Null when the object couldn't be built or its file is already being read.
Own<GameObject> ReadTemplate(const Json& data, DataReader& reader) {
  std::vector<Own<GameObject>> objects = Read({data}, data, reader);
  return objects.empty() ? nullptr : std::move(objects.front());
}

std::vector<Own<GameObject>> ReadSceneObjects(const Json& data, DataReader& reader) {
  return Read(data.Items(), data, reader);
}

}  // namespace zarn
