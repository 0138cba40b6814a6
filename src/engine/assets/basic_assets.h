#pragma once

#include <string_view>
#include <vector>

#include "engine/core/json.h"
#include "engine/scene/game_object.h"

namespace zarn {

// A file as it is: texts, scripts, tables.
class TextAsset : public NamedObject {
 public:
  explicit TextAsset(std::string name = {}, std::string content = {})
      : NamedObject(std::move(name)), content(std::move(content)) {}

  PROPERTY const std::string& text() const { return content; }
  PROPERTY Bytes bytes() const { return Bytes(content.begin(), content.end()); }

 private:
  std::string content;
};

// Base of authored data: its public fields are its content.
class DataAsset : public NamedObject {
 public:
  // Once all fields are read.
  HIDDEN virtual void OnLoaded() {}
};

// The objects of a scene, made anew each time the scene is loaded.
class SceneAsset : public NamedObject {
 public:
  SceneAsset(std::string name, Json data) : NamedObject(std::move(name)), data(std::move(data)) {}
  // Throws DataError.
  HIDDEN std::vector<Own<GameObject>> MakeObjects() const;

 private:
  Json data;
};

}  // namespace zarn
