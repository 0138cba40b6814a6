/*
 * Gives the test components their behavior. Each Witness callback goes through Met, which notes it
 * and then runs the reaction set under that name, while isBrief keeps three frame callbacks from
 * getting there.
 */
#include "engine/scene/components.h"

#include "engine/bench.h"

namespace zarn {

void Witness::Met(std::string_view callback) {
  // Noted before the reaction runs, so whatever the reaction causes stands after it.
  Bench::Note(name() + "." + std::string(callback));
  const auto reaction = reactions.find(callback);
  if (reaction != reactions.end()) reaction->second(*this);
}

void Witness::Awake() { Met("Awake"); }
void Witness::OnEnable() { Met("OnEnable"); }
void Witness::Start() { Met("Start"); }
void Witness::FixedUpdate() {
  if (!isBrief) Met("FixedUpdate");
}
void Witness::Update() { Met("Update"); }
void Witness::LateUpdate() {
  if (!isBrief) Met("LateUpdate");
}
void Witness::OnGUI() {
  if (!isBrief) Met("OnGUI");
}
void Witness::OnDisable() { Met("OnDisable"); }
void Witness::OnDestroy() { Met("OnDestroy"); }
void Witness::OnParentChanged() { Met("OnParentChanged"); }
void Witness::OnChildrenChanged() { Met("OnChildrenChanged"); }
void Witness::OnApplicationPause(bool paused) { Met(paused ? "Paused" : "Resumed"); }

// Moves by speed per frame, not per second: speed 2 makes 6 in three frames.
void Mover::Update() { transform().Translate(way == Way::Right ? Vector3(speed, 0) : Vector3(0, speed)); }

// The copy has a Breeder too, which copies again when it wakes.
void Breeder::Awake() { Instantiate(&gameObject()); }

void Mover::OnKey(int key) { Bench::Note(name() + ".OnKey" + std::to_string(key)); }

}  // namespace zarn
