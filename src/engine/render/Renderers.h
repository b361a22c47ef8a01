#pragma once

#include <vector>

#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

namespace engine {

// Shows a mesh where its object is.
class MeshRenderer : public Renderer {
 public:
  ENGINE_TYPE(MeshRenderer)

  const AssetRef<Mesh>& GetMesh() const { return _mesh; }
  void SetMesh(AssetRef<Mesh> mesh) { _mesh = std::move(mesh); }

  Aabb LocalBounds() const override { return _mesh ? _mesh->Bounds() : Aabb(); }

 protected:
  void Collect(PictureBuilder& to) const override;

 private:
  AssetRef<Mesh> _mesh;
};

// Shows a mesh that bends with other scene objects, its bones. These are found by the names that the mesh gives, at or
// below the root bone; without one, below this object's parent.
class SkinnedMeshRenderer final : public MeshRenderer {
 public:
  ENGINE_TYPE(SkinnedMeshRenderer)

  Transform* RootBone() const;
  void SetRootBone(Ref<Transform> bone);
  // In the order of the mesh's bones; a missing one is empty.
  const std::vector<Ref<Transform>>& Bones() const;

  // Whether the bounds follow the bones. Else they are those of the mesh as it was made, around the root bone: cheaper,
  // and fine for whatever doesn't move far from its pose.
  bool UpdatesWhenOffScreen() const { return _updateWhenOffScreen; }
  void SetUpdateWhenOffScreen(bool update) { _updateWhenOffScreen = update; }

  Aabb LocalBounds() const override;
  Aabb WorldBounds() const override;

 protected:
  void Collect(PictureBuilder& to) const override;

 private:
  Ref<Transform> _rootBone;
  bool _updateWhenOffScreen = false;
  mutable std::vector<Ref<Transform>> _bones;
  mutable const Mesh* _bonesOf = nullptr;
};

// A ribbon along points, which always faces the camera.
class LineRenderer final : public Renderer {
 public:
  ENGINE_TYPE(LineRenderer)

  // In the space of the object, or in the world's.
  const std::vector<Vec3>& Points() const { return _points; }
  void SetPoints(std::vector<Vec3> points) { _points = std::move(points); }
  // New ones lie at the origin.
  void SetPointCount(size_t count) { _points.resize(count); }
  void SetPoint(size_t place, Vec3 point) { _points.at(place) = point; }
  void SetWorldSpace(bool world) { _isWorldSpace = world; }
  float Width() const { return _width; }
  void SetWidth(float width) { _width = width; }
  void SetColors(const Color& start, const Color& end);

  Aabb LocalBounds() const override;
  Aabb WorldBounds() const override;

 protected:
  void Collect(PictureBuilder& to) const override;

 private:
  std::vector<Vec3> _points;
  bool _isWorldSpace = false;
  float _width = 0.1f;
  Color _startColor;
  Color _endColor;
};

// A ribbon along the way that its object took. Enabling it empties it.
class TrailRenderer final : public Renderer {
 public:
  ENGINE_TYPE(TrailRenderer)

  void Clear() { _points.clear(); }

  Aabb LocalBounds() const override;
  Aabb WorldBounds() const override;

  void OnEnable() override;
  void OnLateUpdate() override;

 protected:
  void Collect(PictureBuilder& to) const override;

 private:
  struct Point {
    Vec3 position;
    double time;
  };

  float _time = 1;  // seconds until a point is gone
  float _minVertexDistance = 0.1f;
  float _width = 0.1f;
  Color _startColor;  // at the object
  Color _endColor = {1, 1, 1, 0};
  std::vector<Point> _points;  // the oldest first
};

}  // namespace engine
