/*
 * Turns the bytes of picture, shader and material files into engine objects. Each AssetKind
 * constant joins a name and file endings to a function that reads such a file; the one for
 * materials also has a function that writes the data back as text. A material needs its shader
 * first, because the shader's declaration of a property decides how the value in the file is read.
 * A missing shader, property or texture goes to the reader's Report, and the material is returned
 * without it.
 */
#include "engine/assets/asset_kind.h"
#include "engine/core/format.h"
#include "engine/gfx/material.h"
#include "engine/gfx/texture.h"

// The kinds of assets that are no plain data. Sprites and meshes are: {$type: "Sprite", texture: "UI/Icons"}.

namespace zarn {

namespace {

const AssetKind textureKind("Texture", {".png", ".jpg", ".jpeg"}, [](AssetSource& source) {
  Own<Texture2D> texture = Texture2D::DecodeToDraw(source.bytes);
  texture->SetName(source.name);
  return Own<NamedObject>(std::move(texture));
});

const AssetKind shaderKind("Shader", {".shader"},
                           [](AssetSource& source) { return Own<NamedObject>(Shader::Read(source.name, source.bytes)); });

// Needs a material with a shader; the reading function below returns early when there is none.
void ReadValue(Material& material, const std::string& name, const Json& value, DataReader& reader) {
  const Shader::Property* property = material.shader->FindProperty(PropertyToID(name));
  if (property == nullptr) {
    reader.Report(value, Format("the shader {0} has no property {1}", material.shader->name(), name));
  } else if (property->kind == Shader::PropertyKind::Texture) {
    // Without a findAsset function the texture counts as missing, and the property keeps the
    // shader's standard value.
    const Any found = reader.findAsset ? reader.findAsset(value.ToText(), TypeOf<Texture>()) : Any();
    if (found.IsNone()) reader.Report(value, Format("there is no texture {0}", value.ToText()));
    else material.SetTexture(name, Ref<Texture>(found.ToObject<Texture>()));
  } else if (property->kind != Shader::PropertyKind::Float) {
    // Parts that the list leaves out become 0, so [1, 0.5] is stored as (1, 0.5, 0, 0).
    const auto part = [&](size_t i) { return i < value.Size() ? value[i].ToFloat() : 0; };
    material.SetVector(name, {part(0), part(1), part(2), part(3)});
  } else {
    material.SetFloat(name, value.ToFloat());
  }
}

// The shader is one of the engine or the path of another.
//
// {shader: "Sprite", queue: 3100, keywords: ["GRAY_ON"], properties: {_Color: [1, 0, 0, 1], _MainTex: "UI/Icons"},
//  disabledPasses: ["OutLine"]}
const AssetKind materialKind(
    "Material", {".material.json"},
    [](AssetSource& source) {
      const Json data = source.Data();
      const std::string shader = data["shader"].ToText();
      const Any found = source.reader.findAsset ? source.reader.findAsset(shader, TypeOf<Shader>()) : Any();
      // When no asset is found, the text is taken as a shader's name, which the constructor looks
      // up with Shader::Find.
      Own<Material> material =
          found.IsNone() ? MakeOwn<Material>(shader) : MakeOwn<Material>(Ref<Shader>(found.ToObject<Shader>()));
      material->SetName(source.name);
      if (!material->shader) {
        source.reader.Report(data["shader"], Format("there is no shader {0}", shader));
        return Own<NamedObject>(std::move(material));
      }
      // The fallback -1 leaves the queue to the shader.
      material->SetRenderQueue(data["queue"].ToInt(-1));
      for (const Json& keyword : data["keywords"].Items()) material->EnableKeyword(keyword.ToText());
      for (const Json& tag : data["disabledPasses"].Items()) material->SetShaderPassEnabled(tag.ToText(), false);
      for (auto& [name, value] : data["properties"].Members()) ReadValue(*material, name, value, source.reader);
      return Own<NamedObject>(std::move(material));
    },
    [](AssetSource& source) { return source.Data().Write(); });

}  // namespace

}  // namespace zarn
