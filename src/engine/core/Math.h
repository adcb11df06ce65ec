#pragma once
// Points, turns, colours and rectangles. Plain values; y points up, angles are degrees, turning counter-clockwise.

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

struct Vec2 {
  float x = 0, y = 0;
  constexpr Vec2() = default;
  constexpr Vec2(float x, float y) : x(x), y(y) {}
  Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
  Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
  Vec2 operator-() const { return {-x, -y}; }
  Vec2 operator*(float f) const { return {x * f, y * f}; }
  Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
  Vec2 operator/(float f) const { return {x / f, y / f}; }
  Vec2 operator/(Vec2 o) const { return {x / o.x, y / o.y}; }
  Vec2& operator+=(Vec2 o) { return *this = *this + o; }
  Vec2& operator-=(Vec2 o) { return *this = *this - o; }
  bool operator==(const Vec2&) const = default;
  float Length() const { return std::hypot(x, y); }
  bool Parse(std::string_view text);  // "3 4"; one number stands for both
  std::string Print() const;
};

struct Vec3 {
  float x = 0, y = 0, z = 0;
  Vec3() = default;
  Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
  Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
  operator Vec2() const { return {x, y}; }
  Vec3 operator+(const Vec3& o) const { return {x + o.x, y + o.y, z + o.z}; }
  Vec3 operator-(const Vec3& o) const { return {x - o.x, y - o.y, z - o.z}; }
  Vec3 operator-() const { return {-x, -y, -z}; }
  Vec3 operator*(float f) const { return {x * f, y * f, z * f}; }
  Vec3 operator*(const Vec3& o) const { return {x * o.x, y * o.y, z * o.z}; }
  Vec3 operator/(float f) const { return {x / f, y / f, z / f}; }
  Vec3& operator+=(const Vec3& o) { return *this = *this + o; }
  Vec3& operator-=(const Vec3& o) { return *this = *this - o; }
  bool operator==(const Vec3&) const = default;
  float Length() const { return std::sqrt(x * x + y * y + z * z); }
  bool Parse(std::string_view text);  // "1 2 3"; one number stands for all, two leave z at 0
  std::string Print() const;
};

float Dot(const Vec3& a, const Vec3& b);
Vec3 Cross(const Vec3& a, const Vec3& b);

struct Matrix;

struct Quat {
  float x = 0, y = 0, z = 0, w = 1;
  static Quat FromAxis(const Vec3& axis, float degrees);
  static Quat FromEuler(const Vec3& degrees);  // turns about z, then x, then y
  static Quat FromAxes(const Matrix& axes);    // the turn of a transform, whatever its scale
  Vec3 Euler() const;                          // each angle in [0, 360)
  Quat operator*(const Quat& o) const;
  Vec3 operator*(const Vec3& v) const;
  Quat Inverse() const { return {-x, -y, -z, w}; }
  bool operator==(const Quat&) const = default;
};

// An affine transform: three axes and an origin.
struct Matrix {
  Vec3 right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1}, origin;
  static Matrix Of(const Vec3& position, const Quat& rotation, const Vec3& scale);
  Matrix operator*(const Matrix& inner) const;
  Vec3 Point(const Vec3& p) const { return right * p.x + up * p.y + forward * p.z + origin; }
  Vec3 Vector(const Vec3& v) const { return right * v.x + up * v.y + forward * v.z; }
  Matrix Inverse() const;  // a transform with a scale of 0 gives one that maps everything to the origin
};

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;  // x, y is the lower left corner
  static Rect Between(Vec2 low, Vec2 high) { return {low.x, low.y, high.x - low.x, high.y - low.y}; }
  Vec2 Min() const { return {x, y}; }
  Vec2 Max() const { return {x + width, y + height}; }
  Vec2 Size() const { return {width, height}; }
  Vec2 Center() const { return {x + width / 2, y + height / 2}; }
  bool Contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height; }
  Rect Intersection(const Rect& o) const;  // of no size when they don't meet
  bool operator==(const Rect&) const = default;
};

struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
  Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  bool operator==(const Color&) const = default;
  bool Parse(std::string_view text);  // "#rrggbb" or "#rrggbbaa"
  std::string Print() const;
};

inline float Lerp(float a, float b, float t) { return a + (b - a) * t; }
template <class T> T Lerp(const T& a, const T& b, float t) { return a + (b - a) * t; }
inline Color Lerp(const Color& a, const Color& b, float t) {
  return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

// One step of a movement that settles on its target without swinging, in about `time` seconds.
float SmoothDamp(float from, float to, float& speed, float time, float delta);

}  // namespace engine
