#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/marks.h"
#include "engine/scene/component.h"
#include "engine/scene/transform.h"

namespace zarn {

// Notes each of its callbacks as "Hero.Awake", and does what the test wants in it.
class Witness : public Component {
 public:
  HIDDEN std::map<std::string, std::function<void(Witness&)>, std::less<>> reactions;
  bool isBrief = false;  // Update is the only frame callback

  void Awake() override;
  void OnEnable() override;
  void Start() override;
  void FixedUpdate() override;
  void Update() override;
  void LateUpdate() override;
  void OnGUI() override;
  void OnDisable() override;
  void OnDestroy() override;
  void OnParentChanged() override;
  void OnChildrenChanged() override;
  void OnApplicationPause(bool paused) override;

 private:
  void Met(std::string_view callback);
};

class EarlyWitness : public Witness {
 public:
  int Order() const override { return -5; }
};

// Has what templates can hold.
class Mover : public Component {
 public:
  enum class Way { Right, Up };

  float speed = 1;
  Way way = Way::Right;
  Ptr<GameObject> target;
  Ptr<Mover> follower;
  std::vector<Ptr<Transform>> stops;
  Ref<NamedObject> asset;
  Ptr<NamedObject> part;

  void OnKey(int key);

 private:
  void Update() override;
};

// Data that belongs to one component.
class Step : public Object {
 public:
  int length = 0;
  Ptr<GameObject> at;
};
class LongStep : public Step {
 public:
  std::string reason;
};

struct Range {
  float low = 0, high = 1;
  std::vector<int> marks;
};

class Walk : public Component {
 public:
  std::vector<Own<Step>> steps;
  Ref<Step> first;
  Range range;
  std::map<std::string, Range> ranges;
  UNSAVED int taken = 0;

  SAVED PROPERTY int way() const { return m_way; }
  void Setway(int way) {  // each begins anew
    if (std::exchange(m_way, way) != way) first = nullptr;
  }

 private:
  int m_way = 0;
};

// Wakes with a copy of itself.
class Breeder : public Component {
 public:
  void Awake() override;
};

class IListener {
 public:
  virtual ~IListener() = default;
  virtual int Loudness() const = 0;
};
class Ear : public Component, public IListener {
 public:
  int Loudness() const override { return 3; }
};

}  // namespace zarn
