#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

// Float vectors, rotations and matrices of everything that is seen. The battle computes in Fp instead.
// X points right, Y up, Z into the picture; angles are degrees.

namespace zarn {

struct Vector2 {
  float x = 0, y = 0;

  Vector2() = default;
  Vector2(float x, float y) : x(x), y(y) {}

  Vector2 operator+(Vector2 o) const { return {x + o.x, y + o.y}; }
  Vector2 operator-(Vector2 o) const { return {x - o.x, y - o.y}; }
  Vector2 operator-() const { return {-x, -y}; }
  Vector2 operator*(float f) const { return {x * f, y * f}; }
  Vector2 operator*(Vector2 o) const { return {x * o.x, y * o.y}; }
  Vector2 operator/(float f) const { return {x / f, y / f}; }
  Vector2& operator+=(Vector2 o) { return *this = *this + o; }
  Vector2& operator-=(Vector2 o) { return *this = *this - o; }
  Vector2& operator*=(float f) { return *this = *this * f; }
  // Equal means: nearer than what float arithmetic loses.
  bool operator==(Vector2 o) const { return (*this - o).SqrMagnitude() < 9.9999994e-11f; }

  float Dot(Vector2 o) const { return x * o.x + y * o.y; }
  float SqrMagnitude() const { return Dot(*this); }
  float Magnitude() const { return std::sqrt(SqrMagnitude()); }
  Vector2 Normalized() const { return Magnitude() > 1e-5f ? *this / Magnitude() : Vector2(); }
};

struct Vector3 {
  float x = 0, y = 0, z = 0;

  Vector3() = default;
  Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
  Vector3(Vector2 v, float z = 0) : x(v.x), y(v.y), z(z) {}

  Vector2 XY() const { return {x, y}; }
  Vector3 operator+(Vector3 o) const { return {x + o.x, y + o.y, z + o.z}; }
  Vector3 operator-(Vector3 o) const { return {x - o.x, y - o.y, z - o.z}; }
  Vector3 operator-() const { return {-x, -y, -z}; }
  Vector3 operator*(float f) const { return {x * f, y * f, z * f}; }
  Vector3 operator*(Vector3 o) const { return {x * o.x, y * o.y, z * o.z}; }
  Vector3 operator/(float f) const { return {x / f, y / f, z / f}; }
  Vector3& operator+=(Vector3 o) { return *this = *this + o; }
  Vector3& operator-=(Vector3 o) { return *this = *this - o; }
  Vector3& operator*=(float f) { return *this = *this * f; }
  bool operator==(Vector3 o) const { return (*this - o).SqrMagnitude() < 9.9999994e-11f; }

  float Dot(Vector3 o) const { return x * o.x + y * o.y + z * o.z; }
  Vector3 Cross(Vector3 o) const { return {y * o.z - z * o.y, z * o.x - x * o.z, x * o.y - y * o.x}; }
  float SqrMagnitude() const { return Dot(*this); }
  float Magnitude() const { return std::sqrt(SqrMagnitude()); }
  Vector3 Normalized() const { return Magnitude() > 1e-5f ? *this / Magnitude() : Vector3(); }
};

struct Vector4 {
  float x = 0, y = 0, z = 0, w = 0;

  Vector4() = default;
  Vector4(float x, float y, float z, float w) : x(x), y(y), z(z), w(w) {}

  Vector4 operator+(Vector4 o) const { return {x + o.x, y + o.y, z + o.z, w + o.w}; }
  Vector4 operator-(Vector4 o) const { return {x - o.x, y - o.y, z - o.z, w - o.w}; }
  Vector4 operator*(float f) const { return {x * f, y * f, z * f, w * f}; }
  float Dot(Vector4 o) const { return x * o.x + y * o.y + z * o.z + w * o.w; }
  bool operator==(Vector4 o) const { return (*this - o).Dot(*this - o) < 9.9999994e-11f; }
};

// A rotation; always of length 1.
struct Quaternion {
  float x = 0, y = 0, z = 0, w = 1;

  Quaternion() = default;
  Quaternion(float x, float y, float z, float w) : x(x), y(y), z(z), w(w) {}
  // Turns about Z, then X, then Y.
  static Quaternion Euler(Vector3 degrees);
  static Quaternion AroundZ(float degrees);
  // Turns Z to `forward` and Y as near to `up` as that allows.
  static Quaternion LookRotation(Vector3 forward, Vector3 up = {0, 1, 0});

  Vector3 EulerAngles() const;  // each from 0 to below 360
  Quaternion Inverse() const { return {-x, -y, -z, w}; }
  Quaternion Normalized() const;
  float Dot(Quaternion o) const { return x * o.x + y * o.y + z * o.z + w * o.w; }
  Quaternion operator*(Quaternion o) const;  // first o, then this
  Vector3 operator*(Vector3 v) const;
  bool operator==(Quaternion o) const { return Dot(o) > 0.999999f; }
};

// Acts on columns: `(a * b) * point` applies b first.
struct Matrix4x4 {
  float m[4][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};  // [row][column]

  static Matrix4x4 Trs(Vector3 position, Quaternion rotation, Vector3 scale);
  Matrix4x4 operator*(const Matrix4x4& o) const;
  Vector4 operator*(Vector4 v) const;
  Vector3 MultiplyPoint(Vector3 p) const;   // for matrices without perspective
  Vector3 MultiplyVector(Vector3 v) const;  // a direction: not moved
  Vector3 Column(int column) const { return {m[0][column], m[1][column], m[2][column]}; }
  // Of a matrix without perspective. An axis that is scaled to nothing stays at nothing.
  Matrix4x4 Inverse() const;
};

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  Rect() = default;
  Rect(float x, float y, float width, float height) : x(x), y(y), width(width), height(height) {}
  Rect(Vector2 min, Vector2 size) : x(min.x), y(min.y), width(size.x), height(size.y) {}

  float xMax() const { return x + width; }
  float yMax() const { return y + height; }
  Vector2 min() const { return {x, y}; }
  Vector2 max() const { return {xMax(), yMax()}; }
  Vector2 size() const { return {width, height}; }
  Vector2 center() const { return {x + width / 2, y + height / 2}; }
  // The left and lower edges belong to it, the others don't.
  bool Contains(Vector2 p) const { return p.x >= x && p.x < xMax() && p.y >= y && p.y < yMax(); }
  bool Overlaps(const Rect& o) const { return o.xMax() > x && o.x < xMax() && o.yMax() > y && o.y < yMax(); }
  bool operator==(const Rect&) const = default;
};

// A box along the axes.
struct Bounds {
  Vector3 center;
  Vector3 extents;  // half its size

  Bounds() = default;
  Bounds(Vector3 center, Vector3 size) : center(center), extents(size * 0.5f) {}

  Vector3 min() const { return center - extents; }
  Vector3 max() const { return center + extents; }
  Vector3 size() const { return extents * 2; }
  bool Contains(Vector3 p) const;
  bool Intersects(const Bounds& o) const;
  void Encapsulate(Vector3 point);
  bool operator==(const Bounds&) const = default;
};

}  // namespace zarn
