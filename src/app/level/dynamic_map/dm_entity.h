#pragma once

#include <string>

#include "app/battle/map/dm_storage.h"
#include "engine/core/list.h"
#include "engine/scene/game_object.h"

namespace zarn {

class BLLInstructionComp;
class BLLTrigger;

enum class DMComponentType : int32_t {
  None = 0,
  Transform = 1,
  TriggerRegion = 2,
  DMElevatorTween = 3,
  DMDataDoor = 4,
  DMEnterAddItem = 5,
  DMRegionLockDoor = 6,
  EntityRootTrans = 7,
  ZarnLight = 8,
  MeshRenderer = 9,
};

// Settings of one component of an element. `dm_component_proc.cpp` tells which values each kind has.
struct DMComponentData {
  DMComponentType CompType = DMComponentType::None;
  std::string Path;  // of its object below the element: "Door/Lamp"
  List<int32_t> IValues;
  List<float> FValues;
  List<Vector3> VValues;
  List<std::string> SValues;
  List<Color> ClValues;
};

// Where an element stands in a dynamic map, and what differs from its template.
class DMEntity : public Object, public IDMObject {
 public:
  int32_t PrefabId = 0;
  std::string EntityName;
  Vector3 CenterPos;  // a `z` above 0 lies behind the players
  Vector2 ScaledSize;
  DMComponentData TransformData;  // of its root: local position, angles and scale
  List<DMComponentData> Components;
  UNSAVED Ptr<GameObject> ObjInstantiated;  // while it is shown

  PROPERTY Rect PosRect() const { return m_posRect; }  // from where on it is seen
  Vector3 GetCenter() const override;
  Vector3 GetSize() const override { return {m_posRect.width, m_posRect.height, 0}; }
  Rect GetRect() const override { return m_posRect; }

  void OnLoad();
  void ApplyToInstance(Ptr<GameObject> root);

 private:
  Rect m_posRect;
};

// Stands on the root of each element: its box, and what it has of the level's script.
class DMEntityCollectable : public Component {
 public:
  int32_t PrefabId = 0;
  Vector2 Offset;
  float Width = 0, Height = 0;
  List<Ptr<BLLInstructionComp>> CachedBLLInstructionComps;
  List<Ptr<BLLTrigger>> CachedBLLTriggers;

  PROPERTY float ScaledWidth() const;
  PROPERTY float ScaledHeight() const;
};

// Marks a component whose settings belong to the map.
class DMComponentCollectable : public Component {};

}  // namespace zarn
