/*
 * Reads a device's accelerometer and keeps its gyroscope open on demand, both through SDL. A
 * missing sensor leaves the acceleration zero.
 */
#include "engine/input/motion_sensors.h"

#include <SDL2/SDL.h>

#include <memory>

namespace zarn::Plexin {
namespace {

using Sensor = std::unique_ptr<SDL_Sensor, decltype(&SDL_SensorClose)>;

Sensor OpenSensor(SDL_SensorType type) {
  // The subsystem is started once; if that fails, later calls find no sensor either.
  static const bool areThere = SDL_InitSubSystem(SDL_INIT_SENSOR) == 0;
  for (int i = 0; areThere && i < SDL_NumSensors(); ++i) {
    if (SDL_SensorGetDeviceType(i) == type) return {SDL_SensorOpen(i), &SDL_SensorClose};
  }
  return {nullptr, &SDL_SensorClose};
}

}  // namespace

void MotionSensors::SwitchGyroscope(bool on) {
  static Sensor gyroscope{nullptr, &SDL_SensorClose};
  if (!on) gyroscope.reset();
  else if (!gyroscope) gyroscope = OpenSensor(SDL_SENSOR_GYRO);
}

Vector3 MotionSensors::Acceleration() {
  static const Sensor sensor = OpenSensor(SDL_SENSOR_ACCEL);
  float measured[3] = {};
  if (!sensor || SDL_SensorGetData(sensor.get(), measured, 3) != 0) return {};
  // Turns metres per second squared into multiples of gravity and flips the sign: a measured
  // 9.80665 becomes -1.
  return Vector3(measured[0], measured[1], measured[2]) * (-1 / SDL_STANDARD_GRAVITY);  // SDL's points away from it
}

}  // namespace zarn::Plexin
