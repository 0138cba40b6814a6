#pragma once

#include "engine/core/list.h"
#include "engine/core/ordered_map.h"
#include "engine/scene/game_object.h"

namespace zarn {

enum class MapLOD : uint8_t { L0 = 0, L1 = 1, L2 = 2, L3 = 3, Always = 255 };
enum class MapPlatform : uint8_t { None = 0, Mobile = 1, PC = 2, All = 255 };

// Switches parts of a stage off that a device needn't show. It stands on the root of what is seen, or of the logic.
class MapLODSwitcher : public Component {
 public:
  struct ComponentLOD {
    Ptr<NamedObject> target;
    MapLOD lod = MapLOD::L0;  // the last level at which it is on
  };
  struct ComponentPlatform {
    Ptr<NamedObject> target;
    MapPlatform platform = MapPlatform::None;
  };
  struct RuntimeData {
    Ptr<NamedObject> target;
    MapLOD lod = MapLOD::Always;
    MapPlatform platform = MapPlatform::All;
  };

  static inline MapLOD LOD = MapLOD::L0;  // these two hold for all stages
  static inline MapPlatform Platform = MapPlatform::None;

  UNSAVED MapLOD CurLOD = MapLOD::L0;
  UNSAVED MapPlatform CurPlatform = MapPlatform::None;
  List<ComponentLOD> Components;
  List<ComponentPlatform> PlatformSwitch;
  HIDDEN OrderedMap<int32_t, RuntimeData> RuntimeDatas;  // by the number of the target

  void UpdateStatus(bool forceClose);
  void BuildData();
  void GatherComponents();  // from others below, for authors
  bool RootCheck();

 protected:
  void Start() override;
  void Update() override;

 private:
  void Switch(NamedObject& target, bool isOn) const;
};

// Rules of a part, for the switcher above it.
class MapLODObject : public Component {
 public:
  List<MapLODSwitcher::ComponentLOD> Components;
  List<MapLODSwitcher::ComponentPlatform> PlatformSwitch;
};

}  // namespace zarn
