#pragma once

#include <vector>

#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

namespace engine {

// Shows a mesh at the position of its object.
class MeshRenderer : public Renderer {
 public:
  ENGINE_TYPE(MeshRenderer)

  const AssetRef<Mesh>& GetMesh() const { return _mesh; }
  void SetMesh(AssetRef<Mesh> mesh) { _mesh = std::move(mesh); }

  Aabb LocalBounds() const override { return _mesh ? _mesh->Bounds() : Aabb(); }

  void OnEnable() override;
  void OnParentChanged() override { JoinGroup(); }

 protected:
  void Collect(PictureBuilder& to) const override;

 private:
  AssetRef<Mesh> _mesh;
};

// Shows a mesh that is deformed by other scene objects, its bones. The mesh has their names; they are searched among
// the root bone and the objects below, or without a root bone, below this object's parent.
class SkinnedMeshRenderer final : public MeshRenderer {
 public:
  ENGINE_TYPE(SkinnedMeshRenderer)

  Transform* RootBone() const;
  void SetRootBone(Ref<Transform> bone);
  // In the order of the mesh's bones; a missing bone is an empty entry.
  const std::vector<Ref<Transform>>& Bones() const;

  // Whether the bounds follow the bones. Otherwise they are the bounds of the mesh in its original pose, relative to
  // the root bone: faster, and sufficient for objects that stay near that pose.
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

// A ribbon along a list of points, which always faces the camera.
class LineRenderer final : public Renderer {
 public:
  ENGINE_TYPE(LineRenderer)

  // In the object's space, or in world space.
  const std::vector<Vec3>& Points() const { return _points; }
  void SetPoints(std::vector<Vec3> points) { _points = std::move(points); }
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

// A ribbon along the path on which its object has moved. Enabling it removes all points.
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

  float _time = 1;  // the lifetime of a point in seconds
  float _minVertexDistance = 0.1f;
  float _width = 0.1f;
  Color _startColor;  // the colour at the object
  Color _endColor = {1, 1, 1, 0};
  std::vector<Point> _points;  // the oldest first
};

}  // namespace engine
