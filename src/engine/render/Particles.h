#pragma once

#include <optional>
#include <vector>

#include "engine/anim/Curve.h"
#include "engine/math/Color.h"
#include "engine/render/Renderer.h"

namespace engine {

// So many particles at once, at that time after the emitter's start.
struct ParticleBurst {
  ENGINE_RECORD(ParticleBurst)
  float time = 0;
  int count = 10;
};

struct ColorKey {
  ENGINE_RECORD(ColorKey)
  float time = 0;  // the part of the particle's life that is over
  Color color;
};

// Throws out small pictures that face the camera: smoke, sparks, dust. They start within a cone around the object's z
// axis. Enabling it starts it anew, without the particles that were.
class ParticleEmitter final : public Renderer {
 public:
  ENGINE_TYPE(ParticleEmitter)

  void Play();
  // Lets those that are there live on.
  void Stop() { _isPlaying = false; }
  // Still playing, or some particle is left.
  bool IsAlive() const { return _isPlaying || !_particles.empty(); }
  size_t Count() const { return _particles.size(); }

  Aabb LocalBounds() const override;
  Aabb WorldBounds() const override;

  void OnEnable() override;
  void OnLateUpdate() override;

 protected:
  void Collect(PictureBuilder& to) const override;

 private:
  struct Particle {
    Vec3 position;  // in the world or in the object's space
    Vec3 velocity;
    float age;
    float lifetime;
    float turn;  // about the view, in radians
  };

  void Emit(int count);
  float NextRandom();  // 0 to 1
  Vec3 PlaceOf(const Particle& particle) const;

  float _duration = 5;  // seconds
  bool _isLooping = true;
  bool _playOnEnable = true;
  float _rate = 10;  // a second
  std::vector<ParticleBurst> _bursts;
  int _maxCount = 1000;
  Vec2 _lifetime = {1, 1};  // from, to: each particle gets a value between
  Vec2 _speed = {1, 1};     // metres a second
  float _angle = 25;        // of the cone's side, degrees; 180: all ways
  float _radius = 0;        // of the ball in which they start
  float _gravity = 0;       // times the usual one
  float _size = 0.2f;       // metres
  std::optional<Curve> _sizeOverLife;
  std::vector<ColorKey> _colorOverLife;
  bool _isWorldSpace = true;  // else they move along with the object

  std::vector<Particle> _particles;
  bool _isPlaying = false;
  float _time = 0;  // since the start, or since the last round began
  float _owed = 0;  // parts of particles
  uint32_t _random = 1;
};

}  // namespace engine
