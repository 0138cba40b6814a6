/*
 * Holds colours in two forms: Color with float channels for calculating, and Color32 with one byte
 * per channel. They convert into each other implicitly; on the way to bytes, what lies outside 0
 * to 1 is cut off.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "engine/scene/vectors.h"

namespace zarn {

// Channels from 0 to 1; above 1 for what glows.
struct Color {
  float r = 0, g = 0, b = 0, a = 1;

  Color() = default;
  Color(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}

  static Color White() { return {1, 1, 1}; }
  static Color Black() { return {0, 0, 0}; }
  static Color Clear() { return {0, 0, 0, 0}; }
  static Color Lerp(Color from, Color to, float t) {
    // Beyond either end the result stays at that end.
    t = std::clamp(t, 0.0f, 1.0f);
    return from * (1 - t) + to * t;
  }

  Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  Color operator+(Color o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
  // Channel by channel, alpha too, and without a limit, so glowing colours keep their strength.
  Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
  Color operator*(float f) const { return {r * f, g * f, b * f, a * f}; }
  bool operator==(const Color&) const = default;
  Vector4 ToVector() const { return {r, g, b, a}; }
};

// As pixels and vertices hold it.
struct Color32 {
  uint8_t r = 0, g = 0, b = 0, a = 255;

  Color32() = default;
  Color32(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255) : r(r), g(g), b(b), a(a) {}
  Color32(Color color) : r(ToByte(color.r)), g(ToByte(color.g)), b(ToByte(color.b)), a(ToByte(color.a)) {}

  operator Color() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }
  bool operator==(const Color32&) const = default;

 private:
  static uint8_t ToByte(float channel) {
    // Adding 0.5 rounds to the nearest byte: 0.5 becomes 128, and 2 becomes 255. A byte turned
    // into a Color and back is unchanged.
    return channel > 0 ? static_cast<uint8_t>(std::min(channel, 1.0f) * 255 + 0.5f) : uint8_t{0};  // also of NaN
  }
};

}  // namespace zarn
