/*
 * Copies the state of components on a map object into plain lists of numbers, vectors, colors and
 * strings, and back again. The kind of component picks a handler, and a path relative to the root
 * tells which object it belongs to. The shared base fetches the component; the handler's Write
 * fills the lists and its Read takes them apart by position. The two must therefore agree on order
 * and count. Read checks the counts first, so data that is too short leaves the fields concerned
 * unchanged.
 */
#include "app/level/dynamic_map/dm_component_proc.h"

#include <memory>
#include <vector>

#include "app/battle/level_script/trigger_region.h"
#include "app/battle/map/battle_time_animation.h"
#include "app/level/dynamic_map/dm_doors.h"
#include "app/level/dynamic_map/dm_pickups.h"
#include "app/render/light/zarn_light.h"
#include "host/utility/extension.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// How a kind of component is written down.
class IDMCompProcFunc {
 public:
  virtual ~IDMCompProcFunc() = default;
  virtual void CompToData(const GameObject& object, DMComponentData& data) const = 0;
  virtual void DataToComp(const DMComponentData& data, const GameObject& object) const = 0;
};

// Finds the component so that a handler deals only with its fields. An object without such a
// component is passed over silently in both directions.
template <class Component> class DMCompProcFunc : public IDMCompProcFunc {
  void CompToData(const GameObject& object, DMComponentData& data) const final {
    if (const Ptr<Component> component = object.GetComponent<Component>()) Write(*component, data);
  }
  void DataToComp(const DMComponentData& data, const GameObject& object) const final {
    if (const Ptr<Component> component = object.GetComponent<Component>()) Read(data, *component);
  }
  // The order in which values are written is the format. Whoever changes it must change Read as
  // well, and data stored before will then be read differently.
  virtual void Write(Component& component, DMComponentData& data) const = 0;
  virtual void Read(const DMComponentData& data, Component& component) const = 0;
};

// Fixed-point places are stored as float vectors with z 0; the way back drops z.
Vector3 Flat(Fp2 place) { return {static_cast<float>(place.x), static_cast<float>(place.y), 0}; }
Fp2 Flat(Vector3 place) { return PvpDefine::GetFp2Safe(place.XY()); }

class DMCompProcFunc_Transform : public DMCompProcFunc<Transform> {
  void Write(Transform& place, DMComponentData& data) const override {
    data.VValues = {place.localPosition(), place.localEulerAngles(), place.localScale()};
  }
  void Read(const DMComponentData& data, Transform& place) const override {
    // Position, angles and scale are taken together or not at all.
    if (data.VValues.Count() < 3) return;
    place.SetLocalPosition(data.VValues[0]);
    place.SetLocalEulerAngles(data.VValues[1]);
    place.SetLocalScale(data.VValues[2]);
    // It stands there now, wherever it was going when it was seen last.
    if (const auto lift = place.GetComponent<DMElevatorTween>()) lift->SetEnabled(false);
    if (const auto element = place.GetComponent<MapElement>()) element->m_RefillData = {};
  }
};

class DMCompProcFunc_TriggerRegion : public DMCompProcFunc<TriggerRegion> {
  void Write(TriggerRegion& region, DMComponentData& data) const override {
    // Width comes first: a region of 4 by 3 is stored as 4, 3.
    data.FValues = {region.Width(), region.Height()};
  }
  void Read(const DMComponentData& data, TriggerRegion& region) const override {
    if (data.FValues.Count() < 2) return;
    region.SetWidth(data.FValues[0]);
    region.SetHeight(data.FValues[1]);
  }
};

class DMCompProcFunc_DMElevatorTween : public DMCompProcFunc<DMElevatorTween> {
  void Write(DMElevatorTween& lift, DMComponentData& data) const override {
    data.FValues = {static_cast<float>(lift.DefaultDuration)};
    data.VValues = {Flat(lift.LocalPosDown), Flat(lift.LocalPosUp)};
  }
  // Works in two steps: the duration needs one number, the two ends need two vectors. Data with a
  // number but fewer vectors changes just the duration and keeps the ends.
  void Read(const DMComponentData& data, DMElevatorTween& lift) const override {
    if (data.FValues.empty()) return;
    lift.DefaultDuration = Fp(data.FValues[0]);
    if (data.VValues.Count() < 2) return;
    lift.LocalPosDown = Flat(data.VValues[0]);
    lift.LocalPosUp = Flat(data.VValues[1]);
  }
};

class DMCompProcFunc_DMEDataDoor : public DMCompProcFunc<DMDataDoor> {
  void Write(DMDataDoor& door, DMComponentData& data) const override {
    data.SValues = {door.DMItemId};
    // The flag travels as 1 or 0, as there is no list of booleans in use here; Read takes any
    // number above 0 as true.
    data.IValues = {door.AutoCreateFixedMonsterAtDoor ? 1 : 0};
  }
  void Read(const DMComponentData& data, DMDataDoor& door) const override {
    if (data.SValues.empty()) return;
    door.DMItemId = data.SValues[0];
    if (data.IValues.empty()) return;
    door.AutoCreateFixedMonsterAtDoor = data.IValues[0] > 0;
    // Must come last, when both the id and the flag are set. With an id but no flag in the data,
    // the id is changed and this call is left out.
    door.OnLoadDone();
  }
};

class DMCompProcFunc_DMEnterAddItem : public DMCompProcFunc<DMEnterAddItem> {
  void Write(DMEnterAddItem& pickup, DMComponentData& data) const override {
    data.SValues = {pickup.DMItemId};
    data.IValues = {pickup.AddNum, pickup.MaxItemNumLimit};
  }
  void Read(const DMComponentData& data, DMEnterAddItem& pickup) const override {
    if (data.SValues.empty()) return;
    pickup.DMItemId = data.SValues[0];
    // Both numbers are needed. With fewer, the id is already set, but the amounts stay and
    // OnLoadDone isn't called.
    if (data.IValues.Count() < 2) return;
    pickup.AddNum = data.IValues[0];
    pickup.MaxItemNumLimit = data.IValues[1];
    pickup.OnLoadDone();
  }
};

class DMCompProcFunc_DMRegionLockDoor : public DMCompProcFunc<DMRegionLockDoor> {
  void Write(DMRegionLockDoor& door, DMComponentData& data) const override { data.SValues = {door.DMPlayerId}; }
  void Read(const DMComponentData& data, DMRegionLockDoor& door) const override {
    if (data.SValues.empty()) return;
    door.DMPlayerId = data.SValues[0];
    // The id is the one stored value here, so the door can be told as soon as it is set.
    door.OnLoadDone();
  }
};

class DMCompProcFunc_ZarnLight : public DMCompProcFunc<ZarnLight> {
  void Write(ZarnLight& lamp, DMComponentData& data) const override {
    const LightInfo& light = lamp.Light;
    // Four colors, one vector and three numbers; Read depends on this order, since nothing in the
    // data names the values.
    data.ClValues = {light.HighlightColor, light.BrightColor, light.AmbientColor, light.VolumeColor};
    data.VValues = {{light.offset.x, light.offset.y, 0}};
    data.FValues = {light.HightlightThickness, light.Luminosity, light.Emission};
  }
  void Read(const DMComponentData& data, ZarnLight& lamp) const override {
    // All three lists are checked before the first change, so a lamp can't end up with new colors
    // and an old offset.
    if (data.VValues.empty() || data.FValues.Count() < 3 || data.ClValues.Count() < 4) return;
    LightInfo& light = lamp.Light;
    light.HighlightColor = data.ClValues[0];
    light.BrightColor = data.ClValues[1];
    light.AmbientColor = data.ClValues[2];
    light.VolumeColor = data.ClValues[3];
    light.offset = data.VValues[0].XY();
    light.HightlightThickness = data.FValues[0];
    light.Luminosity = data.FValues[1];
    light.Emission = data.FValues[2];
    // After all the fields, so that the update works with the complete new light.
    lamp.UpdateMat();
  }
};

class DMCompProcFunc_MeshRenderer : public DMCompProcFunc<MeshRenderer> {
  void Write(MeshRenderer& mesh, DMComponentData& data) const override {
    data.IValues = {mesh.sortingLayerID, mesh.sortingOrder};
  }
  void Read(const DMComponentData& data, MeshRenderer& mesh) const override {
    // The layer and the order within it belong together, so one without the other is ignored.
    if (data.IValues.Count() < 2) return;
    mesh.sortingLayerID = data.IValues[0];
    mesh.sortingOrder = data.IValues[1];
  }
};

// The handlers have no fields, so one object of each serves all calls. They are made at the first
// call and last until the program ends, which keeps the pointers valid. A new kind needs its own
// class, an object here and a case below; without the case it gives null and is skipped.
const IDMCompProcFunc* FindProc(DMComponentType kind) {
  static const DMCompProcFunc_Transform transform;
  static const DMCompProcFunc_TriggerRegion region;
  static const DMCompProcFunc_DMElevatorTween lift;
  static const DMCompProcFunc_DMEDataDoor dataDoor;
  static const DMCompProcFunc_DMEnterAddItem pickup;
  static const DMCompProcFunc_DMRegionLockDoor regionDoor;
  static const DMCompProcFunc_ZarnLight light;
  static const DMCompProcFunc_MeshRenderer mesh;
  switch (kind) {
    case DMComponentType::Transform: return &transform;
    case DMComponentType::TriggerRegion: return &region;
    case DMComponentType::DMElevatorTween: return &lift;
    case DMComponentType::DMDataDoor: return &dataDoor;
    case DMComponentType::DMEnterAddItem: return &pickup;
    case DMComponentType::DMRegionLockDoor: return &regionDoor;
    case DMComponentType::ZarnLight: return &light;
    case DMComponentType::MeshRenderer: return &mesh;
    default: return nullptr;
  }
}

}  // namespace

// Applies one record below the root. A kind without a handler, or a path that leads nowhere,
// changes nothing.
void DMComponentProc::DataToComp(Ptr<GameObject> root, const DMComponentData& data) {
  FSP_TRACK(608, static_cast<int32_t>(data.CompType));
  const IDMCompProcFunc* proc = FindProc(data.CompType);
  // An empty path stands for the root itself; any other is searched from the root down, so it must
  // have been written relative to a root with the same structure.
  const Ptr<Transform> place = data.Path.empty() ? Ptr<Transform>(&root->transform()) : root->transform().Find(data.Path);
  if (proc != nullptr && place) proc->DataToComp(data, place->gameObject());
}

// A kind without a handler leaves the data untouched. Otherwise kind and path are set even if the
// object lacks the component, and the lists then stay as they came in. A handler replaces just the
// lists it uses, so data that is passed in again keeps old values in the others.
void DMComponentProc::CompToData(Ptr<GameObject> root, Ptr<GameObject> object, DMComponentType kind, DMComponentData& data) {
  const IDMCompProcFunc* proc = FindProc(kind);
  if (proc == nullptr) return;
  data.CompType = kind;
  data.Path = Extension::GetTransformRelativePath(&root->transform(), &object->transform());
  proc->CompToData(*object, data);
}

}  // namespace zarn
