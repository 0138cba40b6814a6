#pragma once

#include <optional>
#include <string>

#include "engine/core/marks.h"
#include "engine/core/pointers.h"

namespace zarn {

// The settings of one area. Whoever uses them makes them, with the defaults and version that its template
// has; what the player saved is laid over these when its version is the same. All saved fields are stored.
class SettingsBase : public Object {
 public:
  uint32_t version = 0;

  // Takes over what was saved; false when there is nothing, or of another version.
  bool Update(Ptr<SettingsBase> previous);
  virtual void Init() {}   // after each change of the whole
  virtual void Restore();  // the defaults
  virtual void RestoreField(const std::string& name);
  Ref<SettingsBase> GetDefault() const;  // null before the first `Update`

 private:
  friend class SettingsPersistence;

  std::string defaultJson;  // empty until its owner has supplied it
};

// A file of settings in the folder of the player who is signed in, named after its class.
class SettingsPersistence : public Object {
 public:
  PROPERTY std::optional<std::string> FilePath() const;  // none without a player
  virtual bool Load();  // false when there is nothing to be read
  virtual void Save();

 private:
  void ChangePlayer(const std::string& path);
  void TakeOver(const std::string& json);

  std::string savedJson, savedPath;
};

}  // namespace zarn
