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

// What changed about one sphere.
struct CullingEvent {
  size_t index;
  bool isVisible;
  int distanceBand;
  bool wasVisible;
  int previousDistanceBand;

  bool HasBecomeVisible() const { return isVisible && !wasVisible; }
  bool HasBecomeInvisible() const { return !isVisible && wasVisible; }
};

// Watches spheres: which of them a camera sees, and how far they are from a point of reference. Reports come at the
// frame's end, only on changes, and once for every sphere that was added.
class CullingGroup {
 public:
  CullingGroup();
  CullingGroup(const CullingGroup&) = delete;
  CullingGroup& operator=(const CullingGroup&) = delete;
  ~CullingGroup();

  // The caller's own array, which it may change at any time and which has to outlive the group. The first `count` of
  // them are watched.
  void SetSpheres(std::span<BoundingSphere> spheres) { _spheres = spheres; }
  void SetSphereCount(size_t count);
  // Moves the last sphere to this place, without a report of its own, and watches one less.
  void EraseSwapBack(size_t index);

  // Without a camera nothing is reported.
  void SetCamera(Ref<Camera> camera) { _camera = camera; }
  // Distances are measured from there; without it from the camera.
  void SetReference(Ref<Transform> reference) { _reference = reference; }
  // Ascending. The band of a sphere is the place of the first distance that is greater than that to its centre, else
  // their number.
  void SetDistances(std::vector<float> distances) { _distances = std::move(distances); }
  void SetEnabled(bool enabled) { _isEnabled = enabled; }

  std::function<void(const CullingEvent&)> onChanged;

  // Called by the frame.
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
