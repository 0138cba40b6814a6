/*
 * Turns raw input into element values that change only in Update. Between updates SetButton queues
 * presses and releases, while SetAxis and MoveAxis keep the latest position, the farthest one or a
 * sum. Update takes one value from these for each element and keeps the one before, from which
 * GetButtonDown sees a fresh press. Motors follow the same clock: Update ends or renews them by
 * the time it is given.
 */
#include "engine/input/controller.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace zarn::Plexin {
namespace {

constexpr float pressedFrom = 0.5f;
constexpr size_t maxEdges = 4;  // a press and a release, and once more
constexpr float vibrationTime = 0.5f;
constexpr double vibrationRenewal = 0.2;

bool IsPressed(float value) { return std::abs(value) >= pressedFrom; }

}  // namespace

const Element* Controller::FindElement(int element) const {
  const auto found = std::ranges::find(elements, element, &Element::id);
  return found == elements.end() ? nullptr : &*found;
}

const Element* Controller::FindElement(const std::string& elementName) const {
  const auto found = std::ranges::find(elements, elementName, &Element::name);
  return found == elements.end() ? nullptr : &*found;
}

const Controller::State* Controller::FindState(int element) const {
  const auto found = states.find(element);
  return found == states.end() ? nullptr : &found->second;
}

float Controller::GetAxis(int element) const {
  const State* state = FindState(element);
  return state != nullptr ? state->value : 0;
}

bool Controller::GetButton(int element) const { return IsPressed(GetAxis(element)); }

bool Controller::GetButtonDown(int element) const {
  const State* state = FindState(element);
  return state != nullptr && IsPressed(state->value) && !IsPressed(state->before);
}

bool Controller::GetAnyButtonDown() const {
  return std::ranges::any_of(states, [this](const auto& entry) { return GetButtonDown(entry.first); });
}

void Controller::SetButton(int element, bool isDown) {
  State& state = StateOf(element);
  // Compared with the last queued edge where there is one, not with the current value, so edges in
  // the queue alternate.
  const bool latest = state.edges.empty() ? state.value != 0 : state.edges.back();
  if (latest == isDown) return;
  // As edges alternate, dropping the last one of a full queue leaves it ending in the wanted
  // state: press, release, press, release and a new press become press, release, press.
  if (state.edges.size() == maxEdges) state.edges.pop_back();
  else state.edges.push_back(isDown);
}

void Controller::SetAxis(int element, float value) {
  State& state = StateOf(element);
  state.raw = value;
  if (std::abs(value) > std::abs(state.peak)) state.peak = value;
}

void Controller::MoveAxis(int element, float distance) { StateOf(element).raw += distance; }

void Controller::ReleaseAll() {
  for (auto& [id, state] : states) {
    state.raw = state.peak = 0;
    state.edges.clear();
    // A button that reads pressed needs one release, or its value would stay as it is.
    if (state.value != 0) state.edges.push_back(false);
  }
}

float Controller::NextValue(const Element& element, State& state) const {
  if (element.type == ElementType::Button) {
    if (state.edges.empty()) return state.value;
    const bool isDown = state.edges.front();
    // One edge for each update, so a press and release between two updates show as 1, then 0.
    state.edges.erase(state.edges.begin());
    return isDown ? 1 : 0;
  }
  if (element.isRelative) return std::exchange(state.raw, 0.0f);
  const AxisCalibration& axis = calibration.Of(element.id);
  const float now = axis.Apply(state.raw);
  const float farthest = axis.Apply(std::exchange(state.peak, state.raw));
  // The value is still that of the last update. If a stick goes from 0 to 0.9 and back to 0.1 in
  // between, and calibration leaves these numbers as they are, this update gives 0.9 and the next
  // 0.1.
  const bool isTap = IsPressed(farthest) && !IsPressed(now) && !IsPressed(state.value);
  return isTap ? farthest : now;
}

void Controller::Update(double now) {
  time = now;
  for (const Element& element : elements) {
    const auto found = states.find(element.id);
    if (found == states.end()) continue;
    State& state = found->second;
    state.before = state.value;
    state.value = NextValue(element, state);
    if (state.value == state.before) continue;
    lastChange = now;
    if (state.value != 0) lastActive = now;
  }
  UpdateMotors(now);
}

void Controller::SetMotor(int motor, float level, float seconds) {
  if (motor < 0 || motor > 1) return;
  const float before = motors[motor].level;
  // An end of 0 means that the motor runs until it is set again; other ends count from the last
  // update's time.
  motors[motor] = {std::clamp(level, 0.0f, 1.0f), seconds > 0 ? time + static_cast<double>(seconds) : 0};
  if (motors[motor].level != before) Vibrate(time);
}

float Controller::GetMotor(int motor) const { return motor < 0 || motor > 1 ? 0 : motors[motor].level; }

void Controller::StopMotors() {
  SetMotor(0, 0);
  SetMotor(1, 0);
}

void Controller::UpdateMotors(double now) {
  bool hasChanged = false;
  for (Motor& motor : motors) {
    if (motor.end == 0 || now < motor.end) continue;
    motor = {};
    hasChanged = true;
  }
  const bool isOn = motors[0].level > 0 || motors[1].level > 0;
  if (hasChanged || (isOn && now >= renewal)) Vibrate(now);
}

void Controller::Vibrate(double now) {
  // Each call asks for 0.5 seconds but is due again after 0.2, so a running motor has no gap while
  // updates come often enough.
  renewal = now + vibrationRenewal;
  if (vibrate) vibrate(motors[0].level, motors[1].level, vibrationTime);
}

}  // namespace zarn::Plexin
