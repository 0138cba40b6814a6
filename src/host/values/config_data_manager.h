#pragma once

#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/assets/basic_assets.h"
#include "engine/core/json.h"
#include "engine/core/ordered_map.h"
#include "framework/core/singleton_behaviour.h"
#include "framework/native/criteria.h"
#include "host/values/simple_config.h"

namespace zarn {

enum class ETerminalType : int32_t {
  None = 0,
  Mobile = 10,
  MobilexiOs = 11,
  MobilexAndroid = 12,
  Pc = 100,
  PcxEngineEditor = 101,
  PcxOsx = 102,
  PcxLinux = 103,
};
enum class EOSType : int32_t { None = 0, IOs = 10, MacOs = 11, Android = 20, Windows = 30, Linux = 40 };

// One preset for each platform.
class PlatformCriteria : public DataAsset {
 public:
  struct Entry {
    Moxa::Platform Platform = Moxa::Platform::Unknown;
    bool Foo = false;
  };
  std::vector<Entry> entries;

  // Of this client's platform, or else of Android, or of none in particular; none when there is none of these.
  PROPERTY std::optional<Entry> Preset() const;
};

// What the scripts ask about the client: values that differ between phone and desktop, and its description.
class ConfigDataManager : public Moxa::Core::SingletonBehaviour<ConfigDataManager> {
 public:
  OrderedMap<std::string, std::string> MapSceneContext;  // windows that wait for a scene, by its controller
  Ptr<PlatformCriteria> platformCriteria;
  Ptr<Transform> BoxSimpleConfig;  // the tables stand below it

  PROPERTY std::optional<PlatformCriteria::Entry> PlatformPreset() const {
    return platformCriteria ? platformCriteria->Preset() : std::nullopt;
  }
  Ptr<SimpleConfig> GetSimpleConfig(const std::string& name);
  // From the table "PlatformConfig"; empty when there is no such value.
  std::string GetPlatformVal(const std::string& tag);
  std::string ReplaceToPlatformVal(const std::string& val);
  std::string ReplaceToConfigVal(const std::string& val);
  bool PlatformTagHasMember(const std::string& tag, const std::string& val);

  Json ClientBasicInfo() const;
  static ETerminalType TerminalType() { return ETerminalType::MobilexAndroid; }
  static std::string TerminalTypeStr();
  static EOSType OsType() { return EOSType::Android; }
  static std::string OsTypeStr();
  void SaveDebugGameConstConfig() const;  // without its secrets
  static int32_t GetActiveArchiveSlot();

 protected:
  void InitSingleton() override;

 private:
  std::string FindCounterpart(const std::string& val, const std::string& column);

  std::unordered_map<std::string, Ptr<SimpleConfig>> m_mapSimpleConfig;
};

// Carries the script that keeps the save slots.
class DataSaveManager : public Moxa::Core::SingletonBehaviour<DataSaveManager> {
 protected:
  void InitSingleton() override;
};

class ActivityManager : public Moxa::Core::SingletonBehaviour<ActivityManager> {};

}  // namespace zarn
