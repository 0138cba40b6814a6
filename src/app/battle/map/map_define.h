#pragma once

#include <cstdint>

namespace zarn {

enum class MapElementType : int32_t {
  None = 0,
  Organ = 1,
  Lift = 2,
  Platform = 3,
  Movie = 4,
  Findable = 5,
  TriggerRegion = 11,
  SpawnRegion = 12,
  BoundsRegion = 13,
  CameraBoundsRegion = 13,
  AudioSelectorRegion = 14,
  SceneVolume = 15,
  SyncTrigger = 16,
  InteractObj = 17,
  SpawnPosition = 18,
};
enum class MapElementAnimationMode : int32_t { Normal = 0, Immediate = 1, ForceReplay = 2 };

struct MapDefine {
  // The numbers that authors give to the elements of a stage
  static constexpr int32_t MapElementUniqueIdModelStart = 1, MapElementUniqueIdModelEnd = 999;
  static constexpr int32_t MapElementUniqueIdLogicStart = 1001, MapElementUniqueIdLogicEnd = INT32_MAX;

  // Whether a stage finds elements of that type.
  static constexpr bool IsLogicalElementType(MapElementType type) {
    return type != MapElementType::None && type != MapElementType::AudioSelectorRegion;
  }
};

}  // namespace zarn
