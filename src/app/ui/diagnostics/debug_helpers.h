#pragma once

#include <string>

#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"
#include "engine/core/ordered_map.h"
#include "engine/gfx/camera.h"
#include "engine/gfx/material.h"
#include "framework/core/delegated_behaviour.h"

namespace zarn {

class Button;

// Asks the scripts to show a text.
class HelpButton : public Moxa::Core::DelegatedBehaviour {
 public:
  std::string m_localiztionKey;
  void OnButtonClick(Ptr<GameObject> button) const;
};

// What debug drawers draw with, by their types.
class SceneDebuggerConfig : public DataAsset {
 public:
  struct Slots {
    std::string type;
    Ref<Material> mat;
    void OnMatValueChange();  // for authors
  };
  List<Slots> slots;
  Ref<Material> defaultMaterial;

  Ref<Material> GetSharedMaterial(const Type* type);
  template <class T> Ref<Material> GetSharedMaterial() { return GetSharedMaterial(&TypeOf<T>()); }
  Ref<Material> GetSharedMaterial(Color color) const;   // a new one each time
  Ref<Material> GetSharedMaterial(uint32_t rgba) const;

 private:
  OrderedMap<std::string, Ref<Material>> lut;
};

// The attributes of an actor that a debug display shows, by the names of their kinds.
class DebugAttrs : public Component {
 public:
  UNSAVED OrderedMap<std::string, bool> display;
  UNSAVED OrderedMap<std::string, double> attrs;

  void ChangeAttr(const std::string& attrType, double value);
  void ChangeAttrDisplay(const std::string& attrType, bool flag);
  HIDDEN void OnEnable() override;
};

// How scripts show a resource.
class ResourceDisplayData : public Component {
 public:
  int32_t Type = 0;  // of the table of resources
  uint32_t Id = 0;
  bool ShowCost = true, ShowCount = true, MarkLack = true;
  Color LackColor{1, 0, 0, 1}, ProgressNormalColor{1, 1, 1, 1};
};

// Tells the log how long a part of the code takes.
class HIDDEN ScopeTimer {
 public:
  explicit ScopeTimer(std::string message);
  ~ScopeTimer() { Dispose(); }
  void Dispose();

 private:
  std::string m_message;
  int64_t m_startTick;
};

struct GameDump {
  static void DumpToFileOrOpen(const std::string& /*file*/, const std::string& /*content*/, bool /*open*/) {}
};

class DropDownWithInput : public Component {};
class GMPanel : public Component {};

// Writes the matrices of a camera into the log.
class ExploreMatrix : public Component {
 public:
  Ptr<Camera> cam;

 private:
  void Update() override;
};

// Moves an object with buttons on the screen.
class TestMove : public Component {
 public:
  Ptr<Button> w, s, a, d, Switch;
  Ptr<GameObject> obj1, obj2, actor;
  UNSAVED Ptr<GameObject> curObj;

  HIDDEN void Start() override;

 private:
  void FixedUpdate() override;
  void Swap();

  bool wHold = false, sHold = false, aHold = false, dHold = false;
};

}  // namespace zarn

namespace zarn::SSDCheck {

enum class DriverType : int32_t { Unknow = 0, SSD = 1, HDD = 2 };

// No system that we run on tells what kind of disk it has.
struct SSDChecker {
  static DriverType CheckSSD(const std::string& /*driver*/) { return DriverType::Unknow; }
  static bool IsGameInHDD() { return false; }
};

}  // namespace zarn::SSDCheck
