/*
 * Reads and prints small values as text and does the arithmetic for turns, transforms and easing.
 * A parser writes its target only once the whole text has been read, so a failed Parse leaves the
 * old value. Matrix::Of turns the scaled unit axes with a Quat and stores them as columns;
 * Quat::FromAxes goes back from such axes to the turn. Products of Quats and of Matrices apply the
 * right-hand operand first.
 */
#include "engine/core/Math.h"

#include <array>
#include <charconv>

#include "engine/core/Format.h"

namespace engine {

namespace {
constexpr float kDegrees = 57.29577951f;

// Up to N numbers, separated by blanks or commas. The count, or -1 when there is anything else.
template <std::size_t N> int ParseNumbers(std::string_view text, std::array<float, N>& numbers) {
  int count = 0;
  auto* at = text.data();
  auto* end = at + text.size();
  while (true) {
    while (at < end && (*at == ' ' || *at == ',')) ++at;
    if (at == end) return count;
    // One number too many is an error, not ignored: "1 2 3" fails for a Vec2.
    if (count == static_cast<int>(N)) return -1;
    auto [next, error] = std::from_chars(at, end, numbers[static_cast<std::size_t>(count++)]);
    if (error != std::errc()) return -1;
    at = next;
  }
}
}  // namespace

bool Vec2::Parse(std::string_view text) {
  std::array<float, 2> n{};
  const int count = ParseNumbers(text, n);
  if (count < 1) return false;
  *this = {n[0], count == 1 ? n[0] : n[1]};
  return true;
}
std::string Vec2::Print() const { return Format("{0} {1}", {x, y}); }

bool Vec3::Parse(std::string_view text) {
  std::array<float, 3> n{};
  const int count = ParseNumbers(text, n);
  if (count < 1) return false;
  *this = count == 1 ? Vec3(n[0], n[0], n[0]) : Vec3(n[0], n[1], n[2]);
  return true;
}
std::string Vec3::Print() const { return Format("{0} {1} {2}", {x, y, z}); }

float Dot(const Vec3& a, const Vec3& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
Vec3 Cross(const Vec3& a, const Vec3& b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

// --- Quat ---

Quat Quat::FromAxis(const Vec3& axis, float degrees) {
  // A quaternion holds half the angle, and dividing by the length lets the axis have any size but
  // 0. 90 degrees about (0, 0, 2) gives z = 2 * 0.707 / 2 = 0.707 and w = 0.707.
  const float half = degrees / kDegrees / 2, length = axis.Length();
  if (length == 0 || degrees == 0) return {};
  const auto part = axis * (std::sin(half) / length);
  return {part.x, part.y, part.z, std::cos(half)};
}

Quat Quat::FromEuler(const Vec3& degrees) {
  return FromAxis({0, 1, 0}, degrees.y) * FromAxis({1, 0, 0}, degrees.x) * FromAxis({0, 0, 1}, degrees.z);
}

Quat Quat::FromAxes(const Matrix& axes) {
  auto unit = [](const Vec3& v) { return v.Length() > 0 ? v / v.Length() : v; };
  const auto r = unit(axes.right), u = unit(axes.up), f = unit(axes.forward);
  Quat q;
  // Each branch takes the root for a component that is well away from 0 and divides the others by
  // it. A half turn about x has a trace of -1, so w is 0 and can't be the divisor; the second
  // branch gets s = 4 and x = 1.
  if (const float trace = r.x + u.y + f.z; trace > 0) {
    const float s = std::sqrt(trace + 1) * 2;
    q = {(u.z - f.y) / s, (f.x - r.z) / s, (r.y - u.x) / s, s / 4};
  } else if (r.x > u.y && r.x > f.z) {
    const float s = std::sqrt(1 + r.x - u.y - f.z) * 2;
    q = {s / 4, (u.x + r.y) / s, (f.x + r.z) / s, (u.z - f.y) / s};
  } else if (u.y > f.z) {
    const float s = std::sqrt(1 + u.y - r.x - f.z) * 2;
    q = {(u.x + r.y) / s, s / 4, (f.y + u.z) / s, (f.x - r.z) / s};
  } else {
    const float s = std::sqrt(1 + f.z - r.x - u.y) * 2;
    q = {(f.x + r.z) / s, (f.y + u.z) / s, s / 4, (r.y - u.x) / s};
  }
  return q;
}

Vec3 Quat::Euler() const {
  // Rounding can push the sine slightly past 1, where asin would give NaN.
  const float sinX = std::clamp(2 * (w * x - y * z), -1.0f, 1.0f);
  Vec3 angles{std::asin(sinX), 0, 0};
  // With x at a quarter turn up or down, y and z turn about the same line, so z stays 0 and y
  // carries both.
  if (std::abs(sinX) > 0.99999f) {
    angles.y = std::atan2(2 * (w * y - x * z), 1 - 2 * (y * y + z * z));
  } else {
    angles.y = std::atan2(2 * (x * z + w * y), 1 - 2 * (x * x + y * y));
    angles.z = std::atan2(2 * (x * y + w * z), 1 - 2 * (x * x + z * z));
  }
  auto wrap = [](float radians) {
    // atan2 and asin give -180 to 180 degrees, so adding 360 first keeps fmod from going negative:
    // -90 becomes 270. Values a hair from either end become 0.
    const float degrees = std::fmod(radians * kDegrees + 360, 360.0f);
    return degrees < 0.0001f || degrees > 359.9999f ? 0 : degrees;
  };
  return {wrap(angles.x), wrap(angles.y), wrap(angles.z)};
}

Quat Quat::operator*(const Quat& o) const {
  return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y - x * o.z + y * o.w + z * o.x,
          w * o.z + x * o.y - y * o.x + z * o.w, w * o.w - x * o.x - y * o.y - z * o.z};
}

// Gives the same as q * v * inverse(q) with two cross products. It holds for quaternions of length
// 1 only.
Vec3 Quat::operator*(const Vec3& v) const {
  const Vec3 axis{x, y, z};
  const auto twice = Cross(axis, v) * 2;
  return v + twice * w + Cross(axis, twice);
}

// --- Matrix ---

Matrix Matrix::Of(const Vec3& position, const Quat& rotation, const Vec3& scale) {
  if (rotation == Quat()) return {{scale.x, 0, 0}, {0, scale.y, 0}, {0, 0, scale.z}, position};
  return {rotation * Vec3(scale.x, 0, 0), rotation * Vec3(0, scale.y, 0), rotation * Vec3(0, 0, scale.z), position};
}

Matrix Matrix::operator*(const Matrix& inner) const {
  // Axes are directions and skip this origin; the inner origin is a point and takes it in.
  return {Vector(inner.right), Vector(inner.up), Vector(inner.forward), Point(inner.origin)};
}

Matrix Matrix::Inverse() const {
  // The cross products over the determinant are the rows of the inverse. With a scale of 2 on each
  // axis, a.x is 4 and the determinant 8, which gives 0.5.
  const auto a = Cross(up, forward), b = Cross(forward, right), c = Cross(right, up);
  const float determinant = Dot(right, a);
  if (determinant == 0) return {{}, {}, {}, {}};
  const float f = 1 / determinant;
  Matrix inverse{{a.x * f, b.x * f, c.x * f}, {a.y * f, b.y * f, c.y * f}, {a.z * f, b.z * f, c.z * f}, {}};
  // Needs the inverted axes from the line above, since the old origin has to pass through them to
  // land on 0.
  inverse.origin = -inverse.Vector(origin);
  return inverse;
}

// --- Rect and Color ---

Rect Rect::Intersection(const Rect& o) const {
  const Vec2 low{std::max(x, o.x), std::max(y, o.y)};
  const Vec2 high{std::min(x + width, o.x + o.width), std::min(y + height, o.y + o.height)};
  // For rectangles that lie apart, high falls below low; raising it to low makes the size 0
  // instead of negative.
  return Between(low, {std::max(low.x, high.x), std::max(low.y, high.y)});
}

bool Color::Parse(std::string_view text) {
  if (text.starts_with('#')) text.remove_prefix(1);
  std::uint32_t value = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
  if (error != std::errc() || end != text.data() + text.size() || (text.size() != 6 && text.size() != 8)) return false;
  // Six digits get an opaque alpha: ff8000 becomes ff8000ff, so both lengths share the shifts
  // below.
  if (text.size() == 6) value = value << 8 | 0xff;
  auto part = [&](int shift) { return static_cast<float>(value >> shift & 0xff) / 255; };
  *this = {part(24), part(16), part(8), part(0)};
  return true;
}

std::string Color::Print() const {
  // Adding a half rounds to the nearest byte, so what Parse read comes back unchanged.
  auto byte = [](float part) { return static_cast<int>(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f); };
  return Format("#{0:x2}{1:x2}{2:x2}{3:x2}", {byte(r), byte(g), byte(b), byte(a)});
}

// Solves a critically damped spring for the time step; the caller keeps speed between calls. From
// 10 to 0 with speed 0, time 1 and delta 0.5: pull is 2, fade 0.368, push 10, so the result is 20
// * 0.368 = 7.36 and speed becomes -7.36.
float SmoothDamp(float from, float to, float& speed, float time, float delta) {
  if (delta <= 0) return from;
  const float pull = 2 / std::max(time, 0.0001f);
  const float fade = std::exp(-pull * delta);
  const float away = from - to;
  const float push = (speed + pull * away) * delta;
  speed = (speed - pull * push) * fade;
  const float next = to + (away + push) * fade;
  // A start exactly on the target is exempt, so that speed left over can still carry it away.
  if ((next > to) != (away > 0) && away != 0) {  // never past the target
    speed = 0;
    return to;
  }
  return next;
}

}  // namespace engine
