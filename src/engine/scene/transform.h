#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/vectors.h"

namespace zarn {

// Where an object stands, and what stands below it. Every object has exactly one.
//
// "Local" is relative to the parent. World values are computed when somebody asks, so that moving an
// object with many children is cheap. A transform gets no frame callbacks.
class Transform : public Component {
 public:
  Transform();

  SAVED PROPERTY Vector3 localPosition() const { return ownPosition; }
  void SetLocalPosition(Vector3 position);
  SAVED PROPERTY Vector3 localEulerAngles() const { return ownRotation.EulerAngles(); }
  void SetLocalEulerAngles(Vector3 degrees) { SetLocalRotation(Quaternion::Euler(degrees)); }
  SAVED PROPERTY Vector3 localScale() const { return ownScale; }
  void SetLocalScale(Vector3 scale);
  PROPERTY Quaternion localRotation() const { return ownRotation; }
  void SetLocalRotation(Quaternion rotation);

  PROPERTY Vector3 position() const { return localToWorldMatrix().Column(3); }
  void SetPosition(Vector3 position);
  PROPERTY Vector3 eulerAngles() const { return rotation().EulerAngles(); }
  void SetEulerAngles(Vector3 degrees) { SetRotation(Quaternion::Euler(degrees)); }
  PROPERTY Quaternion rotation() const;
  void SetRotation(Quaternion rotation);
  // Exact unless something above is both turned and scaled unevenly.
  PROPERTY Vector3 lossyScale() const;

  PROPERTY const Matrix4x4& localToWorldMatrix() const;
  PROPERTY Matrix4x4 worldToLocalMatrix() const { return localToWorldMatrix().Inverse(); }
  Vector3 TransformPoint(Vector3 local) const { return localToWorldMatrix().MultiplyPoint(local); }
  Vector3 InverseTransformPoint(Vector3 world) const { return worldToLocalMatrix().MultiplyPoint(world); }
  Vector3 TransformVector(Vector3 local) const { return localToWorldMatrix().MultiplyVector(local); }
  Vector3 InverseTransformVector(Vector3 world) const { return worldToLocalMatrix().MultiplyVector(world); }
  void Translate(Vector3 move) { SetPosition(position() + rotation() * move); }  // along its own axes
  void LookAt(Vector3 worldPoint) { SetRotation(Quaternion::LookRotation(worldPoint - position())); }

  // Told when its place in the world has changed, but not again before somebody has asked for it.
  class HIDDEN MoveListener {
   public:
    virtual void OnMoved() = 0;

   protected:
    ~MoveListener() = default;
  };
  HIDDEN void AddMoveListener(MoveListener& listener) { moveListeners.push_back(&listener); }
  HIDDEN void RemoveMoveListener(MoveListener& listener) { std::erase(moveListeners, &listener); }

  // Another number whenever its place in the world may have changed since the last call. Renderers
  // compare it instead of listening.
  HIDDEN uint32_t ChangeCount() const;

  PROPERTY Ptr<Transform> parent() const;
  // Makes it the last child of `parent`, or the last object at the top of its scene. It keeps its place in
  // the world, or else its local values. ArgumentError when `parent` stands below it.
  void SetParent(Ptr<Transform> parent, bool keepWorld = true);
  PROPERTY Ptr<Transform> root() const;
  bool IsChildOf(Ptr<Transform> ancestor) const;  // also of itself

  PROPERTY int childCount() const;
  Ptr<Transform> GetChild(int index) const;  // IndexError
  // A direct child, or for "A/B/C" one further down; inactive ones too. Null when there is none.
  Ptr<Transform> Find(std::string_view path) const;

  PROPERTY int siblingIndex() const;
  void SetSiblingIndex(int index);  // what is too large means last
  void SetAsFirstSibling() { SetSiblingIndex(0); }
  void SetAsLastSibling() { SetSiblingIndex(INT32_MAX); }

 protected:
  // For transforms that compute their position from more than these values: the first is told when
  // somebody has written the position, the second when another parent is set, before anybody else is told.
  virtual void OnPositionWritten() {}
  virtual void OnParentSet() {}
  // Writes the local position without telling OnPositionWritten.
  void Place(Vector3 localPosition);

 private:
  friend class GameObject;
  friend class ObjectCopy;

  Transform* Above() const;
  void MarkMoved();
  void TakeOver(const Transform& other);
  void StandAt(const Matrix4x4& place, Quaternion turn, const Transform* above);  // its world place, below `above`
  Quaternion ToWorld(Quaternion local) const;    // of a rotation relative to this object
  Quaternion FromWorld(Quaternion world) const;

  Vector3 ownPosition;
  Quaternion ownRotation;
  Vector3 ownScale{1, 1, 1};
  mutable Matrix4x4 world;
  mutable uint32_t changes = 0;
  std::vector<MoveListener*> moveListeners;
  mutable bool isWorldOld = true;  // then it is old for everything below as well
};

}  // namespace zarn
