#pragma once

#include <set>

#include "engine/core/event.h"
#include "engine/input/player.h"

namespace zarn::Plexin {

enum class ConflictAnswer : int32_t {
  Cancel = 0,   // as if nothing had been pressed
  Replace = 1,  // the other bindings make place
  Add = 2,      // both stay
  Ignore = 3,   // goes on listening
};

// Waits until somebody presses something on a controller, and binds that to an action.
class Mapper : public Object {
 public:
  enum class Status : int32_t { Idle = 0, Listening = 1 };

  struct Options {
    float timeout = 5;                  // in seconds; 0: for ever
    bool ignoreMouseXAxis = true;
    bool ignoreMouseYAxis = true;
    bool checkForConflicts = true;
    bool allowKeysWithModifiers = false;  // otherwise the key counts alone
    bool allowModifierAlone = true;
  };
  struct Context {
    int actionId = -1;
    Ref<ControllerMap> controllerMap;
    AxisRange actionRange = AxisRange::Positive;  // the half of an axis action that is meant
    int replacedBinding = 0;                      // its id; 0: the new one comes in addition
  };
  // An element that was pressed.
  struct Candidate {
    Ptr<Controller> controller;
    int elementId = 0;
    KeyCode keyCode = KeyCode::None;
    ElementType elementType = ElementType::Button;
  };

  Options options;
  Delegate<bool(Candidate)> isElementAllowed;
  // Gets the new binding and those of the same element.
  Delegate<ConflictAnswer(Binding, List<Binding>)> ConflictFound;
  Event<Binding> InputMapped;
  Event<> Stopped;  // in every case, also after a time-out

  PROPERTY Status status() const { return context.controllerMap ? Status::Listening : Status::Idle; }
  PROPERTY float timeRemaining() const { return timeLeft; }

  // False when the map's controller isn't there. What is held already has to be released first.
  bool Start(const Context& newContext);
  void Stop();

 private:
  friend Package;

  void Update(double now);
  bool Take(const Ref<Controller>& controller, const Element& element);
  Binding MakeBinding(const Controller& controller, const Element& element) const;
  ConflictAnswer Ask(const Binding& binding, const List<Binding>& conflicts) const;

  Context context;
  float timeLeft = 0;
  double last = 0;
  std::set<int> held;  // elements that were down at the start
};

}  // namespace zarn::Plexin
