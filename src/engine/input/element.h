#pragma once

#include <string>

#include "engine/core/hash.h"
#include "engine/core/list.h"
#include "engine/core/marks.h"
#include "engine/input/guid.h"
#include "engine/input/key_code.h"

namespace zarn::Plexin {

enum class ControllerType : int32_t { Keyboard = 0, Mouse = 1, Joystick = 2, Custom = 20 };
enum class ElementType : int32_t { Axis = 0, Button = 1 };
enum class AxisRange : int32_t { Full = 0, Positive = 1, Negative = 2 };
enum class Pole : int32_t { Positive = 0, Negative = 1 };

// Names one controller. Two are the same when all parts are.
struct ControllerId {
  int controllerId = 0;
  ControllerType controllerType = ControllerType::Keyboard;
  Guid hardwareTypeGuid;           // of the model; empty when it is unknown
  std::string hardwareIdentifier;  // the model as text
  Guid deviceInstanceGuid;         // of this very device; mostly empty
  bool operator==(const ControllerId&) const = default;
};

// A key, button, stick direction or the like. Keys have the number of their key code.
struct Element {
  int id = 0;
  std::string name;
  ElementType type = ElementType::Button;
  std::string positiveName = {}, negativeName = {};  // of an axis; empty: the name with + or -
  bool isRelative = false;                 // an axis that tells how far something has moved since the last frame

  std::string NameOf(AxisRange range) const;
};

// Two axes that are one thing for people.
struct Stick2D {
  int id = 0;
  std::string name;
  int xElement = 0, yElement = 0;
};

// Corrects an axis.
struct AxisCalibration {
  int element = 0;
  float deadZone = 0.15f;  // so far from the middle still is the middle
  float zero = 0, min = -1, max = 1;
  bool invert = false;

  HIDDEN float Apply(float raw) const;  // -1 to 1
};

// The corrections of one device.
struct Calibration {
  List<AxisCalibration> axes;

  HIDDEN const AxisCalibration& Of(int element) const;
  std::string ToText() const;
  bool ImportText(const std::string& text);  // false, and nothing changes, when it can't be read
};

}  // namespace zarn::Plexin

template <> struct std::hash<zarn::Plexin::ControllerId> {
  size_t operator()(const zarn::Plexin::ControllerId& id) const {
    return zarn::MixHash(static_cast<size_t>(id.controllerId)) ^ std::hash<std::string>()(id.hardwareIdentifier);
  }
};
