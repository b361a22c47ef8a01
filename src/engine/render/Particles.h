#pragma once

#include <optional>
#include <vector>

#include "engine/anim/Curve.h"
#include "engine/math/Color.h"
#include "engine/render/Renderer.h"

namespace engine {

// Emits a number of particles at once, at that time after the emitter's start.
struct ParticleBurst {
  ENGINE_RECORD(ParticleBurst)
  float time = 0;
  int count = 10;
};

struct ColorKey {
  ENGINE_RECORD(ColorKey)
  float time = 0;  // as a fraction of the particle's lifetime
  Color color;
};

// Emits small pictures that face the camera: smoke, sparks, dust. They start in a cone around the object's z axis.
// Enabling the emitter restarts it without the old particles.
class ParticleEmitter final : public Renderer {
 public:
  ENGINE_TYPE(ParticleEmitter)

  void Play();
  // Stops emitting; the existing particles live on.
  void Stop() { _isPlaying = false; }
  // Whether the emitter is playing or has any particles left.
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
    Vec3 position;  // in world space or in the object's space
    Vec3 velocity;
    float age;
    float lifetime;
    float turn;  // the rotation about the view direction, in radians
  };

  void Emit(int count);
  float NextRandom();  // in [0, 1]
  Vec3 PlaceOf(const Particle& particle) const;

  float _duration = 5;  // in seconds
  bool _isLooping = true;
  bool _playOnEnable = true;
  float _rate = 10;  // particles per second
  std::vector<ParticleBurst> _bursts;
  int _maxCount = 1000;
  Vec2 _lifetime = {1, 1};  // min and max in seconds: each particle gets a random value
  Vec2 _speed = {1, 1};     // min and max in metres per second
  float _angle = 25;        // between the cone's axis and its side, in degrees; 180: all directions
  float _radius = 0;        // the radius of the ball in which particles start
  float _gravity = 0;       // a factor for the normal gravity
  float _size = 0.2f;       // in metres
  std::optional<Curve> _sizeOverLife;
  std::vector<ColorKey> _colorOverLife;
  bool _isWorldSpace = true;  // false: particles move together with the object

  std::vector<Particle> _particles;
  bool _isPlaying = false;
  float _time = 0;  // since the start, or since the last repetition began
  float _owed = 0;  // fractions of particles
  uint32_t _random = 1;
};

}  // namespace engine
