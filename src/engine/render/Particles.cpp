/*
 * Simulates particles on the CPU and turns them into camera-facing squares for each picture.
 * OnLateUpdate ages and moves the living particles, removes the expired ones and then emits new
 * ones by rate and by bursts. Collect only reads that state, so several cameras can draw the same
 * particles in one frame. Positions are kept in world space or in the object's space, and PlaceOf
 * hides the difference from bounds and drawing.
 */
#include "engine/render/Particles.h"

#include "engine/math/Matrix.h"
#include "engine/math/Vector.h"
#include "engine/process/FrameClock.h"
#include "engine/render/PictureBuilder.h"
#include "engine/render/Ribbon.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

namespace {

constexpr float kGravity = 9.81f;

// Expects keys sorted by time. Before the first key and after the last one the colour stays
// constant. Between keys at 0.2 and 0.6, time 0.3 gives a blend of 0.25. The divisor can't be 0,
// because `next` is strictly later than `time` and `before` is not.
Color ColorAt(const std::vector<ColorKey>& keys, float time) {
  if (keys.empty()) return {};
  const auto next = std::ranges::upper_bound(keys, time, {}, &ColorKey::time);
  if (next == keys.begin()) return next->color;
  if (next == keys.end()) return keys.back().color;
  const ColorKey& before = *(next - 1);
  return Lerp(before.color, next->color, (time - before.time) / (next->time - before.time));
}

}  // namespace

void ParticleBurst::Describe(TypeBuilder<ParticleBurst>& t) {
  t.Field("time", &ParticleBurst::time);
  t.Field("count", &ParticleBurst::count);
}
void ColorKey::Describe(TypeBuilder<ColorKey>& t) {
  t.Field("time", &ColorKey::time);
  t.Field("color", &ColorKey::color);
}

void ParticleEmitter::Describe(TypeBuilder<ParticleEmitter>& t) {
  t.Base<Renderer>().Mark(Steps::kLateUpdate);
  t.Field("duration", &ParticleEmitter::_duration);
  t.Field("isLooping", &ParticleEmitter::_isLooping);
  t.Field("playOnEnable", &ParticleEmitter::_playOnEnable);
  t.Field("rate", &ParticleEmitter::_rate);
  t.Field("bursts", &ParticleEmitter::_bursts);
  t.Field("maxCount", &ParticleEmitter::_maxCount);
  t.Field("lifetime", &ParticleEmitter::_lifetime);
  t.Field("speed", &ParticleEmitter::_speed);
  t.Field("angle", &ParticleEmitter::_angle);
  t.Field("radius", &ParticleEmitter::_radius);
  t.Field("gravity", &ParticleEmitter::_gravity);
  t.Field("size", &ParticleEmitter::_size);
  t.Field("sizeOverLife", &ParticleEmitter::_sizeOverLife);
  t.Field("colorOverLife", &ParticleEmitter::_colorOverLife);
  t.Field("isWorldSpace", &ParticleEmitter::_isWorldSpace);
  t.Method("Play", &ParticleEmitter::Play);
  t.Method("Stop", &ParticleEmitter::Stop);
}

void ParticleEmitter::OnEnable() {
  Renderer::OnEnable();
  _particles.clear();
  _isPlaying = false;
  // The shifts in NextRandom would turn a state of 0 into 0 forever; `| 1` rules that out. The
  // instance id gives emitters different sequences.
  _random = static_cast<uint32_t>(Object().InstanceId()) * 2654435761u | 1;
  if (_playOnEnable) Play();
}

// Restarts the clock but keeps the living particles; only OnEnable removes them.
void ParticleEmitter::Play() {
  _isPlaying = true;
  _time = 0;
  _owed = 0;
}

void ParticleEmitter::OnLateUpdate() {
  const float seconds = FrameClock::Get().Delta();
  for (Particle& particle : _particles) {
    particle.age += seconds;
    particle.velocity.y -= _gravity * kGravity * seconds;
    particle.position += particle.velocity * seconds;
  }
  // Runs before emitting, so expired particles free their places under _maxCount for new ones in
  // the same frame.
  std::erase_if(_particles, [](const Particle& particle) { return particle.age >= particle.lifetime; });
  if (!_isPlaying) return;

  const float before = _time;
  _time += seconds;
  _owed += _rate * seconds;
  // Emits whole particles and carries the fraction over: a rate of 10 and a step of 0.25 s owe
  // 2.5, so 2 appear and 0.5 remains. The limit keeps the conversion to int in range after a very
  // long frame; whole particles above it are dropped.
  const int whole = static_cast<int>(std::min(_owed, static_cast<float>(_maxCount)));
  _owed -= std::floor(_owed);
  Emit(whole);
  // A burst fires when its time lies after `before` and up to the new time, so neighbouring frames
  // don't fire it twice. Time 0 needs its own case, as it is not after a `before` of 0.
  for (const ParticleBurst& burst : _bursts)
    if ((burst.time > before || (before == 0 && burst.time == 0)) && burst.time <= _time) Emit(burst.count);
  if (_time < _duration) return;
  _isPlaying = _isLooping;
  _time = 0;
}

void ParticleEmitter::Emit(int count) {
  const Transform& transform = GetTransform();
  for (; count > 0 && _particles.size() < static_cast<size_t>(std::max(_maxCount, 0)); --count) {
    const float around = NextRandom() * 2 * static_cast<float>(M_PI);
    // Spreads directions evenly over the cone's part of the ball.
    const float z =
        1 - NextRandom() * (1 - std::cos(std::clamp(_angle, 0.0f, 180.0f) * static_cast<float>(M_PI) / 180));
    // Rounding could make 1 - z * z slightly negative, and the root would be NaN.
    const float side = std::sqrt(std::max(1 - z * z, 0.0f));
    Vec3 way = {side * std::cos(around), side * std::sin(around), z};
    Vec3 position = Vec3{NextRandom() - 0.5f, NextRandom() - 0.5f, NextRandom() - 0.5f} * (2 * _radius);
    if (_isWorldSpace) {
      position = transform.ToWorld(position);
      way = transform.DirectionToWorld(way);
    }
    // The smallest lifetime keeps the division by it in Collect valid.
    _particles.push_back({position, way * Lerp(_speed.x, _speed.y, NextRandom()), 0,
                          std::max(Lerp(_lifetime.x, _lifetime.y, NextRandom()), 0.001f),
                          NextRandom() * 2 * static_cast<float>(M_PI)});
  }
}

// A xorshift generator. The upper 24 bits fit a float exactly, so the result stays below 1.
float ParticleEmitter::NextRandom() {
  _random ^= _random << 13;
  _random ^= _random >> 17;
  _random ^= _random << 5;
  return static_cast<float>(_random >> 8) / (1 << 24);
}

Vec3 ParticleEmitter::PlaceOf(const Particle& particle) const {
  return _isWorldSpace ? particle.position : GetTransform().ToWorld(particle.position);
}

Aabb ParticleEmitter::WorldBounds() const {
  const Vec3 center = GetTransform().Position();
  // Starts with the emitter's own position, so the box is valid without particles too.
  Aabb bounds = {center, center};
  for (const Particle& particle : _particles) {
    const Vec3 place = PlaceOf(particle);
    bounds = {Min(bounds.min, place), Max(bounds.max, place)};
  }
  const Vec3 margin = Vec3::One() * _size;
  return {bounds.min - margin, bounds.max + margin};
}
Aabb ParticleEmitter::LocalBounds() const {
  return TransformBounds(Inverse(GetTransform().WorldMatrix()), WorldBounds());
}

void ParticleEmitter::Collect(PictureBuilder& to) const {
  if (_particles.empty()) return;
  const PictureView& view = to.Picture().view;
  const Mat4& m = view.view;
  // The rows of the view matrix's rotation are the camera's right and up directions in world
  // space.
  const Vec3 right = {m.columns[0].x, m.columns[1].x, m.columns[2].x};
  const Vec3 up = {m.columns[0].y, m.columns[1].y, m.columns[2].y};

  // Draws the farthest particles first: nearer ones cover them.
  std::vector<std::pair<float, const Particle*>> sorted;
  for (const Particle& particle : _particles)
    sorted.emplace_back(-DistanceSquared(PlaceOf(particle), view.position), &particle);
  // The distances are negated, so ascending order puts the farthest first.
  std::ranges::sort(sorted, {}, &std::pair<float, const Particle*>::first);

  std::vector<MeshVertex> vertices;
  std::vector<uint32_t> indices;
  for (const auto& [distance, particle] : sorted) {
    const float age = particle->age / particle->lifetime;
    // Half the width, because the corners below run from -1 to 1 around the centre.
    const float size = _size * (_sizeOverLife ? _sizeOverLife->Evaluate(age) : 1) / 2;
    const Color32 color = ToColor32(ColorAt(_colorOverLife, age));
    const float sine = std::sin(particle->turn) * size, cosine = std::cos(particle->turn) * size;
    const Vec3 center = PlaceOf(*particle), x = right * cosine + up * sine, y = up * cosine - right * sine;
    const auto first = static_cast<uint32_t>(vertices.size());
    for (const Vec2 corner : {Vec2{0, 0}, Vec2{0, 1}, Vec2{1, 0}, Vec2{1, 1}})
      vertices.push_back(
          {.position = center + x * (corner.x * 2 - 1) + y * (corner.y * 2 - 1), .uv = corner, .color = color});
    for (uint32_t corner : {0, 1, 2, 2, 1, 3}) indices.push_back(first + corner);
  }
  to.AddTriangles(vertices, indices, SoftDiscs());
}

}  // namespace engine
