/*
 * Describes regions that change the camera's parameters and may limit where it goes, and the
 * manager that merges those the target stands in. The manager's Update fills Params and Bounds,
 * which hold until the next one.
 */
#pragma once

#include "app/battle/camera/camera_bounds.h"
#include "app/battle/camera/camera_params.h"
#include "app/battle/map/map_element.h"

namespace zarn {

// A part of a stage in which the camera behaves differently.
class CameraRegionParam : public MapElement {
 public:
  Ref<CameraExParam> RegionParam = MakeRef<CameraExParam>();
  bool BoundsEnable = false, RegionIsBounds = false;
  Vector2 BoundsAlignRule{0.5f, 0};
  Vector2 BoundsCenterPosRelativeToSelf, BoundsSize;
  float BoundsPriority = 0;
  // Made from the settings above on Awake or on first use, and stays null while BoundsEnable is
  // off. Later changes to those settings show only after another InitBounds.
  UNSAVED Ref<CameraBoundsBase> m_bounds;
  UNSAVED Rect Region;

  PROPERTY MapElementType Type() const override { return MapElementType::CameraBoundsRegion; }
  void SetType(MapElementType) override {}
  PROPERTY bool IsElementSizeMeaningful() const override { return true; }
  PROPERTY Ref<CameraBoundsBase> Bounds();
  void InitBounds();

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;
};

class RegionParamMgr : public CameraPartMgr<CameraRegionParam> {
 public:
  Ref<CameraExParam> Params = MakeRef<CameraExParam>();
  Ref<CameraBoundsBase> Bounds;  // of the region that matters most

  void Update() override;
  void Reset() override;
};

}  // namespace zarn
