/*
 * Gives pictures the shapes and bounds of meshes, skinned meshes, lines and trails. In Collect,
 * meshes go to the builder with their matrices, bones first, while lines and trails become ribbon
 * points in world space. Bounds are worked out anew at each call from the current transforms and
 * points. Skinned meshes remember which transforms are their bones, and trails gather their points
 * in the late update, before pictures can show them.
 */
#include "engine/render/Renderers.h"

#include "engine/math/Matrix.h"
#include "engine/math/Vector.h"
#include "engine/process/FrameClock.h"
#include "engine/render/PictureBuilder.h"
#include "engine/render/Ribbon.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

namespace {

// The box starts at the first point, because starting from a default box would draw the origin
// into it. Without points there is no margin either.
Aabb BoundsOf(const std::vector<Vec3>& points, float margin) {
  if (points.empty()) return {};
  Aabb bounds = {points[0], points[0]};
  for (Vec3 point : points) bounds = {Min(bounds.min, point), Max(bounds.max, point)};
  const Vec3 more = Vec3::One() * margin;
  return {bounds.min - more, bounds.max + more};
}

}  // namespace

// --- Meshes

void MeshRenderer::Describe(TypeBuilder<MeshRenderer>& t) {
  t.Base<Renderer>();
  t.Field("mesh", &MeshRenderer::_mesh);
}

void MeshRenderer::OnEnable() {
  Renderer::OnEnable();
  // Has to be repeated at each enabling: a group that is disabled corrects only the renderers in
  // the list, so the pointer of a disabled renderer may be out of date.
  JoinGroup();
}

void MeshRenderer::Collect(PictureBuilder& to) const {
  if (_mesh) to.AddMesh(*_mesh, GetTransform().WorldMatrix());
}

void SkinnedMeshRenderer::Describe(TypeBuilder<SkinnedMeshRenderer>& t) {
  t.Base<MeshRenderer>();
  t.Field("rootBone", &SkinnedMeshRenderer::_rootBone);
  t.Field("updateWhenOffScreen", &SkinnedMeshRenderer::_updateWhenOffScreen);
}

Transform* SkinnedMeshRenderer::RootBone() const {
  return _rootBone.Get();
}

void SkinnedMeshRenderer::SetRootBone(Ref<Transform> bone) {
  _rootBone = bone;
  // Makes the next call of Bones search again, below the new root.
  _bonesOf = nullptr;
}

// The names are searched once for each mesh, below the root bone, else below the parent, else
// below the object itself. A bone that isn't found keeps a null entry, so that the indices match
// those of the mesh. Callers have to check that there is a mesh.
const std::vector<Ref<Transform>>& SkinnedMeshRenderer::Bones() const {
  const Mesh* mesh = GetMesh().Get();
  if (_bonesOf == mesh) return _bones;
  _bonesOf = mesh;
  _bones.clear();
  const Transform* root = _rootBone.Get();
  const SceneObject& start = root ? root->Object() : Parent() ? *Parent() : Object();
  for (const MeshBone& bone : mesh->Bones()) {
    const SceneObject* found = start.FindChild(bone.name);
    _bones.emplace_back(found ? &found->GetTransform() : nullptr);
  }
  return _bones;
}

Aabb SkinnedMeshRenderer::LocalBounds() const {
  // The bones place the mesh, not this object's transform, so the world bounds come first and are
  // converted back. The box may be larger than the mesh needs.
  return TransformBounds(Inverse(GetTransform().WorldMatrix()), WorldBounds());
}

Aabb SkinnedMeshRenderer::WorldBounds() const {
  const Mesh* mesh = GetMesh().Get();
  // Without bones it is placed like a plain mesh. This check also ensures that the first bone can
  // be accessed below.
  if (!mesh || mesh->Bones().empty()) return TransformBounds(GetTransform().WorldMatrix(), MeshRenderer::LocalBounds());
  const std::vector<Ref<Transform>>& bones = Bones();
  std::optional<Aabb> whole;
  // Without the flag the loop doesn't run at all, and the cheaper bounds from the first bone are
  // used. Bones that are missing or have a default box add nothing.
  for (size_t i = 0; _updateWhenOffScreen && i < bones.size(); ++i) {
    const Transform* bone = bones[i].Get();
    if (!bone || mesh->Bones()[i].bounds == Aabb()) continue;
    const Aabb part = TransformBounds(bone->WorldMatrix(), mesh->Bones()[i].bounds);
    whole = whole ? Aabb{Min(whole->min, part.min), Max(whole->max, part.max)} : part;
  }
  if (whole) return *whole;
  // Without bounds of bones, the first bone carries the whole mesh along.
  const Transform* first = bones[0].Get();
  // Read from right to left: the bind matrix converts from the mesh to the bone's space, and the
  // bone's matrix from there to world space.
  return TransformBounds(first ? first->WorldMatrix() * mesh->Bones()[0].bind : GetTransform().WorldMatrix(),
                         mesh->Bounds());
}

void SkinnedMeshRenderer::Collect(PictureBuilder& to) const {
  const Mesh* mesh = GetMesh().Get();
  if (!mesh) return;
  const std::vector<Ref<Transform>>& bones = Bones();
  for (size_t i = 0; i < bones.size(); ++i) {
    const Transform* bone = bones[i].Get();
    // A missing bone still needs a matrix, because AddMesh takes the last `boneCount` ones and a
    // gap would shift the others. That of the object leaves its part of the mesh undeformed.
    to.AddBone(bone ? bone->WorldMatrix() * mesh->Bones()[i].bind : GetTransform().WorldMatrix());
  }
  to.AddMesh(*mesh, GetTransform().WorldMatrix(), bones.size());
}

// --- Lines

void LineRenderer::Describe(TypeBuilder<LineRenderer>& t) {
  t.Base<Renderer>();
  t.Field("points", &LineRenderer::_points);
  t.Field("isWorldSpace", &LineRenderer::_isWorldSpace);
  t.Field("width", &LineRenderer::_width);
  t.Field("startColor", &LineRenderer::_startColor);
  t.Field("endColor", &LineRenderer::_endColor);
}

void LineRenderer::SetColors(const Color& start, const Color& end) {
  _startColor = start;
  _endColor = end;
}

Aabb LineRenderer::LocalBounds() const {
  // The points are in the middle of the ribbon, so it reaches half its width beyond them.
  const Aabb bounds = BoundsOf(_points, _width / 2);
  return _isWorldSpace ? TransformBounds(Inverse(GetTransform().WorldMatrix()), bounds) : bounds;
}
Aabb LineRenderer::WorldBounds() const {
  const Aabb bounds = BoundsOf(_points, _width / 2);
  return _isWorldSpace ? bounds : TransformBounds(GetTransform().WorldMatrix(), bounds);
}

void LineRenderer::Collect(PictureBuilder& to) const {
  std::vector<RibbonPoint> points;
  for (size_t i = 0; i < _points.size(); ++i) {
    // Runs from 0 at the first point to 1 at the last: with five points, the second gets 0.25. A
    // single point would divide 0 by 0 without the lower limit of 1, and gets the start colour.
    const float part = static_cast<float>(i) / static_cast<float>(std::max<size_t>(_points.size() - 1, 1));
    points.push_back(
        {_isWorldSpace ? _points[i] : GetTransform().ToWorld(_points[i]), Lerp(_startColor, _endColor, part), _width});
  }
  AddRibbon(to, points);
}

// --- Trails

void TrailRenderer::Describe(TypeBuilder<TrailRenderer>& t) {
  t.Base<Renderer>().Mark(Steps::kLateUpdate);
  t.Field("time", &TrailRenderer::_time);
  t.Field("minVertexDistance", &TrailRenderer::_minVertexDistance);
  t.Field("width", &TrailRenderer::_width);
  t.Field("startColor", &TrailRenderer::_startColor);
  t.Field("endColor", &TrailRenderer::_endColor);
}

void TrailRenderer::OnEnable() {
  Renderer::OnEnable();
  Clear();
}

void TrailRenderer::OnLateUpdate() {
  const double now = FrameClock::Get().Time();
  // Points are appended in order of time, so the last one is the newest. With a minimum distance
  // of 0.1 and steps of 0.04 in a straight line, every third frame adds a point. An object at rest
  // keeps a single point, which is replaced when its time is over.
  std::erase_if(_points, [&](const Point& point) { return point.time + _time < now; });
  const Vec3 position = GetTransform().Position();
  if (_points.empty() || Distance(_points.back().position, position) >= _minVertexDistance)
    _points.push_back({position, now});
}

Aabb TrailRenderer::WorldBounds() const {
  // Includes the current position, because Collect ends the ribbon there. The list is therefore
  // never empty.
  std::vector<Vec3> points = {GetTransform().Position()};
  for (const Point& point : _points) points.push_back(point.position);
  return BoundsOf(points, _width / 2);
}
Aabb TrailRenderer::LocalBounds() const {
  return TransformBounds(Inverse(GetTransform().WorldMatrix()), WorldBounds());
}

void TrailRenderer::Collect(PictureBuilder& to) const {
  const double now = FrameClock::Get().Time();
  std::vector<RibbonPoint> points;
  for (const Point& point : _points) {
    // The age as a part of the lifetime: 0.5 seconds of 2 give 0.25, a quarter of the way to the
    // end colour. The limits avoid a division by zero and colours beyond the end colour.
    const auto age = static_cast<float>((now - point.time) / std::max(_time, 0.001f));
    points.push_back({point.position, Lerp(_startColor, _endColor, std::min(age, 1.0f)), _width});
  }
  // The newest stored point may lag behind by almost the minimum distance; this closes the gap to
  // the object.
  points.push_back({GetTransform().Position(), _startColor, _width});
  AddRibbon(to, points);
}

}  // namespace engine
