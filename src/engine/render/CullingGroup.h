#pragma once

#include <functional>
#include <span>
#include <vector>

#include "engine/math/Types.h"
#include "engine/scene/Ref.h"

namespace engine {

class Camera;
class Transform;

struct BoundingSphere {
  Vec3 position;
  float radius = 0;
};

// A change of one sphere.
struct CullingEvent {
  size_t index;
  bool isVisible;
  int distanceBand;
};

// Watches spheres: whether a camera sees them, and how far they are from a reference point. Changes are reported at the
// end of the frame. Each new sphere is reported once.
class CullingGroup {
 public:
  CullingGroup();
  CullingGroup(const CullingGroup&) = delete;
  CullingGroup& operator=(const CullingGroup&) = delete;
  ~CullingGroup();

  // The caller owns the array and may change it at any time; it has to outlive the group. Only the first `count`
  // spheres are watched.
  void SetSpheres(std::span<BoundingSphere> spheres) { _spheres = spheres; }
  void SetSphereCount(size_t count);
  // Replaces the sphere at that index by the last one, without a report for that, and reduces the count by one.
  void EraseSwapBack(size_t index);

  // Without a camera, nothing is reported.
  void SetCamera(Ref<Camera> camera) { _camera = camera; }
  // The point from which distances are measured; by default the camera.
  void SetReference(Ref<Transform> reference) { _reference = reference; }
  // Sets the limits of the distance bands, in ascending order. The band of a sphere is the index of the first limit
  // that is greater than the distance to its centre, or the number of limits.
  void SetDistances(std::vector<float> distances) { _distances = std::move(distances); }
  void SetEnabled(bool enabled) { _isEnabled = enabled; }

  std::function<void(const CullingEvent&)> onChanged;

  // Called in each frame.
  void Report();

 private:
  struct State {
    bool isVisible = false;
    bool isKnown = false;
    int band = 0;
  };

  std::span<BoundingSphere> _spheres;
  std::vector<State> _states;  // one for each watched sphere
  Ref<Camera> _camera;
  Ref<Transform> _reference;
  std::vector<float> _distances;
  bool _isEnabled = true;
};

}  // namespace engine
