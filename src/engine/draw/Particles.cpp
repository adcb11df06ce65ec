/*
 * Simulates grains in the plane of their node and hands them to the painter as quads in a single
 * call. Begin throws the burst and registers with Animators; Animate then moves and ages the
 * grains, drops the spent ones and throws those now due. For the stream, time_ tells how long it
 * has run and due_ when the next grain starts.
 */
#include "engine/draw/Particles.h"

#include <cmath>
#include <numbers>

namespace engine {

namespace {
constexpr float kRadians = std::numbers::pi_v<float> / 180;
constexpr int kMostGrains = 5000;  // at once, and in a second
}  // namespace

float Particles::Between(Vec2 range) {
  chance_ = chance_ * 1664525 + 1013904223;
  // The 24 bits that are left fit a float exactly, so the fraction stays below 1.
  return Lerp(range.x, range.y, static_cast<float>(chance_ >> 8) / (1 << 24));
}

void Particles::Play() {
  for (auto* below : GetNode()->AllBelow<Particles>(false)) below->Begin();
}

void Particles::Begin() {
  grains_.clear();
  // Seeded only while zero, so a replay carries the sequence on instead of repeating it.
  if (!chance_) chance_ = static_cast<std::uint32_t>(GetNode()->Id()) * 2654435761u;
  playing_ = true;
  time_ = due_ = 0;
  for (int i = 0; i < std::min(burst, kMostGrains); ++i) Throw(0);
  Animators::Play(this, this);
}

void Particles::Stop() {
  for (auto* below : GetNode()->AllBelow<Particles>()) below->playing_ = false;
}

void Particles::Throw(float age, Vec2 from) {
  const float angle = Between(direction) * kRadians, pace = Between(speed);
  // The least life of 0.001 keeps Draw from dividing by zero.
  Grain thrown{.place = {Between({-area.x / 2, area.x / 2}), Between({-area.y / 2, area.y / 2})},
               .way = Vec2(std::cos(angle), std::sin(angle)) * pace,
               .age = age,
               .life = std::max(Between(life), 0.001f),
               .height = Between(grain),
               .turn = Between(turn),
               .spin = Between(spin)};
  thrown.place += from + thrown.way * age;
  grains_.push_back(thrown);
}

bool Particles::Animate(double delta, double) {
  const auto seconds = static_cast<float>(delta);
  const auto before = trails ? std::exchange(origin_, GetNode()->Position()) : Vec3();
  // Grains would move along with their node; adding its old origin, as seen from the new place,
  // holds them back. In the first frame origin_ is stale, hence the test of time_.
  const Vec2 behind = trails && time_ > 0 ? Vec2(GetNode()->ToLocal(before)) : Vec2();
  for (auto& grain : grains_) {
    grain.age += seconds;
    grain.way += gravity * seconds;
    grain.place += behind + grain.way * seconds;
    grain.turn += grain.spin * seconds;
  }
  std::erase_if(grains_, [](const Grain& grain) { return grain.age >= grain.life; });
  if (playing_ && seconds > 0) {
    time_ += seconds;
    const double until = lasts > 0 ? std::min<double>(time_, lasts) : time_;
    // At rate 4, a frame of 0.5 that ends at time 1 throws grains due at 0.5 and 0.75, aged 0.5
    // and 0.25; with trails they start all and half of the way back. due_ advances even when the
    // list is full, so no backlog builds up.
    for (; rate > 0 && due_ < until; due_ += 1 / std::min<float>(rate, kMostGrains)) {
      const auto age = static_cast<float>(time_ - due_);
      if (grains_.size() < kMostGrains) Throw(age, behind * (age / seconds));
    }
    if (rate <= 0 || (lasts > 0 && time_ >= lasts)) playing_ = false;
  }
  return Playing();
}

void Particles::Draw(Painter& painter) {
  if (grains_.empty()) return;
  const auto uv = sprite ? PlaceOnTexture(*sprite) : Rect();
  const float shape =
      sprite && sprite->height ? static_cast<float>(sprite->width) / static_cast<float>(sprite->height) : 1;
  std::vector<Vertex> vertices;
  std::vector<std::uint32_t> indices;
  vertices.reserve(grains_.size() * 4);
  for (auto& grain : grains_) {
    const float age = grain.age / grain.life;
    // With fadeOut 0.5 and no fadeIn, a grain at 0.75 of its life keeps 0.25 / 0.5, half its
    // alpha.
    const float alpha = std::min({1.0f, fadeIn > 0 ? age / fadeIn : 1, fadeOut > 0 ? (1 - age) / fadeOut : 1});
    const auto packed = Painter::Pack(color.WithAlpha(color.a * alpha));
    const float half = grain.height / 2 * Lerp(1.0f, shrink, age), angle = grain.turn * kRadians;
    const Vec2 up = Vec2(-std::sin(angle), std::cos(angle)) * half,
               right = Vec2(std::cos(angle), std::sin(angle)) * half * shape;
    const auto first = static_cast<std::uint32_t>(vertices.size());
    vertices.insert(vertices.end(), {{grain.place - right + up, packed, {uv.x, uv.y}},
                                     {grain.place + right + up, packed, {uv.x + uv.width, uv.y}},
                                     {grain.place + right - up, packed, {uv.x + uv.width, uv.y + uv.height}},
                                     {grain.place - right - up, packed, {uv.x, uv.y + uv.height}}});
    // Upright in the rasteriser tests for this order, so that unturned grains can be filled as
    // rectangles.
    indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
  }
  painter.additive = glow;
  painter.Triangles(sprite ? sprite->texture : nullptr, painter.Place(GetNode()->World()), vertices, indices);
}

}  // namespace engine
