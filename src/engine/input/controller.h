#pragma once

#include <functional>
#include <map>
#include <vector>

#include "engine/core/pointers.h"
#include "engine/input/element.h"

namespace zarn::Plexin {

// A device with its elements. Whoever reads the device, or a button on the screen, reports what happens; it counts from
// the package's next update on and stays the same until the one after.
//
// Controllers are never used again: one that was pulled out stays readable, with `isConnected` off.
class Controller : public Object {
 public:
  ControllerId identity;
  std::string name;
  std::string hardwareName;
  List<Element> elements;
  List<Stick2D> sticks;
  Calibration calibration;
  bool isConnected = false;
  double lastActive = -1;  // when an element was last moved or pressed, in the package's time
  double lastChange = 0;   // the same, releases included

  PROPERTY int id() const { return identity.controllerId; }
  PROPERTY ControllerType type() const { return identity.controllerType; }
  HIDDEN const Element* FindElement(int element) const;
  HIDDEN const Element* FindElement(const std::string& elementName) const;

  // A half-moved axis counts as a pressed button.
  float GetAxis(int element) const;
  bool GetButton(int element) const;
  bool GetButtonDown(int element) const;  // since the last update
  bool GetAnyButtonDown() const;

  // Reports. A press and a release between two updates are two updates apart.
  void SetButton(int element, bool isDown);
  void SetAxis(int element, float value);
  void MoveAxis(int element, float distance);  // of a relative one
  void ReleaseAll();

  // 0: the strong one at the left, 1: the weak one at the right. A level lasts so many seconds; 0: until it is changed.
  bool CanVibrate() const { return static_cast<bool>(vibrate); }
  void SetMotor(int motor, float level, float seconds = 0);
  float GetMotor(int motor) const;
  void StopMotors();
  // Set by whoever knows the device. It is called again before the time is over, so that no device goes on for ever.
  HIDDEN std::function<void(float left, float right, float seconds)> vibrate;

  HIDDEN void Update(double now);

 private:
  struct State {
    float value = 0, before = 0;
    float raw = 0;            // latest of an axis; what a relative one has moved
    float peak = 0;           // farthest of an axis since the last update
    std::vector<bool> edges;  // of a button, that have not counted yet
  };
  struct Motor {
    float level = 0;
    double end = 0;  // 0: none
  };

  State& StateOf(int element) { return states[element]; }
  const State* FindState(int element) const;
  float NextValue(const Element& element, State& state) const;
  void UpdateMotors(double now);
  void Vibrate(double now);

  std::map<int, State> states;  // of the elements that have ever been used
  Motor motors[2];
  double time = 0;
  double renewal = 0;  // when the device must be told again
};

}  // namespace zarn::Plexin
