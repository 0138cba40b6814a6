#include "engine/assets/basic_assets.h"

#include "engine/assets/asset_kind.h"
#include "engine/assets/bundle.h"
#include "engine/core/type.h"
#include "engine/scene/template.h"

namespace zarn {

namespace {

// Authored data is stored without the blanks and line ends that only its writers need.
std::string PackJson(AssetSource& source) { return source.Data().Write(); }

const AssetKind textKind("Text", {".txt", ".js", ".mjs", ".csv", ".xml"}, [](AssetSource& source) {
  return Own<NamedObject>(new TextAsset(source.name, std::string(source.bytes)));
});

const AssetKind jsonTextKind("Json", {".text.json"}, textKind.read, &PackJson);

const AssetKind templateKind(
    "Template", {".template.json"},
    [](AssetSource& source) {
      Own<GameObject> made = ReadTemplate(source.Data(), source.reader);
      if (made) made->SetName(source.name);
      return Own<NamedObject>(std::move(made));
    },
    &PackJson);

const AssetKind dataKind(
    "Data", {".json"},
    [](AssetSource& source) {
      const Json data = source.Data();
      const Any made = source.reader.Create(data, &TypeOf<NamedObject>());
      NamedObject* asset = made.ToObject<NamedObject>().Get();
      if (asset == nullptr) return Own<NamedObject>();
      asset->SetName(source.name);
      Own<NamedObject> result(asset);
      if (auto* dataAsset = dynamic_cast<DataAsset*>(asset)) dataAsset->OnLoaded();
      return result;
    },
    &PackJson);

const AssetKind sceneKind(
    "Scene", {".scene.json"},
    [](AssetSource& source) { return Own<NamedObject>(new SceneAsset(source.name, source.Data())); },
    [](AssetSource& source) {
      ReadSceneObjects(source.Data(), source.reader);  // for the mistakes in it
      return PackJson(source);
    });

}  // namespace

std::vector<Own<GameObject>> SceneAsset::MakeObjects() const {
  DataReader reader(name());
  reader.findAsset = &AssetBundle::FindAsset;
  std::vector<Own<GameObject>> objects = ReadSceneObjects(data, reader);
  reader.ThrowProblems();
  return objects;
}

}  // namespace zarn
