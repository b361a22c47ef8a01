/*
 * Converts scene objects into the data that bots navigate by: boxes and bounds of areas, the map's
 * navigation mesh, and gates. Areas and gates become components of their entities, while the mesh
 * becomes the MapNavMesh singleton, which path searches and the gate system read. BoundsOf serves
 * both areas and gates, since each needs a world-aligned box around a rotated one.
 */
#include "ai/navigation/MapAuthoring.h"

#include "ai/navigation/AreaUtils.h"
#include "ai/navigation/NavmeshGateSystem.h"
#include "engine/assets/AssetService.h"
#include "engine/bridge/Conversion.h"
#include "engine/bridge/MapFiles.h"
#include "engine/entity/Worlds.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

using engine::Vec3;

namespace {

const engine::Logger kLog = engine::Logger::Get("NavmeshLoader");

// The cube has side 1, so half the scale is its half size: a scale of (4, 2, 6) gives extents (2,
// 1, 3).
AreaBoxElement BoxOf(const engine::Transform& transform) {
  return {transform.Position(), transform.Scale() * 0.5f, transform.Right(), transform.Up(), transform.Forward()};
}

// Adds up how far each box axis reaches along a world axis; the absolute values keep opposite
// directions from cancelling out. Example: extents (2, 1, 1) turned by 90 degrees around the
// vertical reach 1 along x and 2 along z.
engine::Aabb BoundsOf(const AreaBoxElement& box) {
  const auto reach = [&](float Vec3::*axis) {
    return std::abs(box.AxisX.*axis) * box.Extents.x + std::abs(box.AxisY.*axis) * box.Extents.y +
           std::abs(box.AxisZ.*axis) * box.Extents.z;
  };
  const Vec3 size{reach(&Vec3::x), reach(&Vec3::y), reach(&Vec3::z)};
  return {box.Center - size, box.Center + size};
}

}  // namespace

void AreaAuthoring::Describe(engine::TypeBuilder<AreaAuthoring>& t) {
  t.Base<engine::Component>();
}

void AreaAuthoring::Convert(engine::ConvertContext& context) {
  const engine::SceneObject& object = context.Object();
  AreaBoxesList boxes;
  for (size_t i = 0; i < object.ChildCount(); ++i) boxes.Add(BoxOf(object.Child(i).GetTransform()));
  if (boxes.IsEmpty()) boxes.Add(BoxOf(object.GetTransform()));
  // Starts from a real box, not from an empty one at the origin, which would stretch the bounds to
  // there. The fallback above ensures that there is a first box.
  engine::Aabb bounds = BoundsOf(boxes[0]);
  for (const AreaBoxElement& box : boxes) {
    const engine::Aabb other = BoundsOf(box);
    bounds = {engine::Min(bounds.min, other.min), engine::Max(bounds.max, other.max)};
  }
  context.Add(AreaBounds{bounds});
  context.Add(std::move(boxes));
}

void NavmeshAuthoring::Describe(engine::TypeBuilder<NavmeshAuthoring>& t) {
  t.Base<battle::WorldPart>();
  t.Field("_navmeshPath", &NavmeshAuthoring::_navmeshPath);
}

bool NavmeshAuthoring::IsFor(const engine::World& world) const {
  return world.IsServer() || world.HasPresentation();
}

void NavmeshAuthoring::AddTo(engine::World& world) {
  // The worlds own the mesh and this component only watches it, so the file is read again once no
  // owner is left.
  std::shared_ptr<engine::NavMesh> mesh = _mesh.lock();
  if (!mesh) {
    auto file = engine::Load<engine::BytesAsset>(_navmeshPath);
    file.Wait();
    if (file.IsSucceeded()) mesh = engine::NavMesh::Load(file.Result()->Bytes());
  }
  if (!mesh) return kLog.Error("Can't load asset! (path={Path})", _navmeshPath);
  _mesh = mesh;
  world.SetSingle(MapNavMesh{mesh});
}

void NavmeshGateAuthoring::Describe(engine::TypeBuilder<NavmeshGateAuthoring>& t) {
  t.Base<engine::Component>();
  t.Field("_openStateId", &NavmeshGateAuthoring::_openStateId);
}

void NavmeshGateAuthoring::Convert(engine::ConvertContext& context) {
  const auto* volume = context.Object().Find<engine::NavAreaVolume>();
  if (!volume) return kLog.Error("A gate lacks its NavAreaVolume (Object={Object})", context.Object().Name());
  const engine::Transform& transform = context.Object().GetTransform();
  const engine::NavAreaBox box = volume->Box();
  // IsOpen stays unset, which makes NavmeshGateSystem apply the state in its first update.
  context.Add(NavmeshGate{
      .Ground = BoundsOf({box.pose.position, box.size * 0.5f, transform.Right(), transform.Up(), transform.Forward()}),
      .OpenStateId = _openStateId});
}

}  // namespace ai
