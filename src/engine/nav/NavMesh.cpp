/*
 * Loads one Detour mesh with its query for each agent type and answers questions about the ground:
 * nearest points, normals, straight walks and door states. Load fills `_agents` and `_meshes` in
 * the same order, so one index serves both, and AgentType maps unknown indices to 0. The area
 * values double as Detour's polygon flags: a search passes its areas as the filter's include
 * flags, and locking a door just rewrites flags. A NavPoint carries its agent type because its
 * polygon reference has a meaning only in that type's mesh.
 */
#include "engine/nav/NavMesh.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include <DetourAlloc.h>
#include <DetourNavMesh.h>
#include <DetourNavMeshQuery.h>

#include "engine/math/Vector.h"
#include "engine/nav/NavTile.h"
#include "engine/serial/Bytes.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

// NavPoint and the corridor of PathSearch keep polygon references as uint32_t, and the corridor's
// memory goes to Detour directly. A Detour built with 64-bit references must therefore not compile
// here.
static_assert(sizeof(dtPolyRef) == sizeof(uint32_t));

void Describe(TypeBuilder<NavArea>& t) {
  t.Value("Walkable", NavArea::Walkable)
      .Value("NotWalkable", NavArea::NotWalkable)
      .Value("Jump", NavArea::Jump)
      .Value("Crouch", NavArea::Crouch)
      .Value("Ladder", NavArea::Ladder)
      .Value("DoorUnlocked", NavArea::DoorUnlocked)
      .Value("DoorLocked", NavArea::DoorLocked);
}
void NavAgent::Describe(TypeBuilder<NavAgent>& t) {
  t.Field("radius", &NavAgent::radius);
  t.Field("height", &NavAgent::height);
  t.Field("maxSlope", &NavAgent::maxSlope);
  t.Field("maxStep", &NavAgent::maxStep);
}

// The query keeps a pointer to the mesh beside it, so the pair must not move in memory after the
// query's init. Being declared last, the query is destroyed first.
struct NavMesh::Mesh {
  dtNavMesh mesh;
  dtNavMeshQuery query;
};

namespace {

Vec3 ToVec3(const float* v) {
  return {v[0], v[1], v[2]};
}

// Calls `f` with each triangle of a polygon. The triangles follow the ground's height.
template <class F>
void EachTriangle(const dtMeshTile& tile, int polygon, F&& f) {
  const dtPoly& poly = tile.polys[polygon];
  const dtPolyDetail& detail = tile.detailMeshes[polygon];
  for (uint32_t i = detail.triBase; i < detail.triBase + detail.triCount; ++i) {
    Vec3 corners[3];
    for (int corner = 0; corner < 3; ++corner) {
      // A detail triangle takes four bytes: three corner indices and one of flags. Indices below
      // vertCount name the polygon's own corners, and higher ones go on into its detail vertices.
      // With 4 corners and a vertBase of 10, index 5 is detail vertex 10 + 5 - 4 = 11.
      const uint32_t index = tile.detailTris[4 * i + static_cast<uint32_t>(corner)];
      corners[corner] =
          ToVec3(index < poly.vertCount ? &tile.verts[3 * poly.verts[index]]
                                        : &tile.detailVerts[3 * (detail.vertBase + index - poly.vertCount)]);
    }
    f(corners[0], corners[1], corners[2]);
  }
}

// Returns the normal of the ground below or above a point of the polygon.
Vec3 NormalAt(const dtNavMesh& mesh, dtPolyRef ref, Vec3 point) {
  const dtMeshTile* tile = nullptr;
  const dtPoly* poly = nullptr;
  if (dtStatusFailed(mesh.getTileAndPolyByRef(ref, &tile, &poly))) return Vec3::Up();
  Vec3 best = Vec3::Up();
  // Starting below every distance lets a point just outside all triangles, for example by
  // rounding, still get the normal of the one it misses least.
  float bestInside = -INFINITY;
  EachTriangle(*tile, static_cast<int>(poly - tile->polys), [&](Vec3 a, Vec3 b, Vec3 c) {
    // How far the point is inside the triangle, seen from above: negative when it is outside.
    float inside = INFINITY;
    // The smallest distance to the three edge lines counts. For corners (0,0), (0,1), (1,0) in x
    // and z, the point (0.2, 0.3) is 0.2, 0.35 and 0.3 inside the edges, so the result is 0.2. The
    // signs rely on corners being clockwise from above.
    for (const auto& [start, end] : {std::pair(a, b), std::pair(b, c), std::pair(c, a)}) {
      const Vec2 edge{end.x - start.x, end.z - start.z};
      const float length = Length(edge);
      // An edge without length has no direction and would divide by zero.
      if (length > 0) inside = std::min(inside, (edge.y * (point.x - start.x) - edge.x * (point.z - start.z)) / length);
    }
    if (inside > bestInside) {
      bestInside = inside;
      // With corners clockwise from above, this order of the factors makes the normal point up.
      best = Normalize(Cross(b - a, c - a));
    }
  });
  return best;
}

// Fills an uninitialised mesh from the origin, the tile size, two limits and then the tiles, each
// after its length. After false the mesh may be half filled, so Load drops it.
bool ReadMesh(ByteReader& reader, dtNavMesh& mesh) {
  dtNavMeshParams params{};
  for (float& value : params.orig) value = reader.F32();
  params.tileWidth = params.tileHeight = reader.F32();
  const uint32_t tiles = reader.U32();
  // The most polygons that any one tile may have, not their total.
  const uint32_t polygons = reader.U32();
  // The library names a polygon by 22 bits, which tile and polygon share.
  if (tiles > 1u << 14 || polygons > 1u << 16 || uint64_t{std::max(tiles, 1u)} * std::max(polygons, 1u) > 1u << 22 ||
      !(params.tileWidth > 0.1f) || !std::isfinite(params.orig[0] + params.orig[1] + params.orig[2] + params.tileWidth))
    return false;
  // Data without tiles is valid, but the mesh still gets room for one tile and one polygon.
  params.maxTiles = static_cast<int>(std::max(tiles, 1u));
  params.maxPolys = static_cast<int>(std::max(polygons, 1u));
  // Detour rounds both limits up to powers of two and refuses them if too few bits remain. So 1100
  // tiles of 3800 polygons pass the product check above, but fail here because they need 11 + 12
  // bits.
  if (dtStatusFailed(mesh.init(&params))) return false;

  for (uint32_t i = 0; i < tiles; ++i) {
    const std::span<const uint8_t> bytes = reader.Raw(reader.U32());
    if (bytes.empty()) return false;
    // The mesh needs an aligned copy, which it frees itself.
    auto* data = static_cast<uint8_t*>(dtAlloc(bytes.size(), DT_ALLOC_PERM));
    if (!data) return false;
    std::memcpy(data, bytes.data(), bytes.size());
    // The order matters: IsSoundTile proves that the header and all tables lie within the bytes
    // before polyCount is read and Detour follows the indices. addTile also fails when another
    // tile has the same place in the grid.
    if (!IsSoundTile({data, bytes.size()}) ||
        static_cast<uint32_t>(reinterpret_cast<const dtMeshHeader*>(data)->polyCount) > polygons ||
        dtStatusFailed(mesh.addTile(data, static_cast<int>(bytes.size()), DT_TILE_FREE_DATA, 0, nullptr))) {
      // The copy belongs to the mesh only after addTile succeeds, so each failure before that has
      // to free it here.
      dtFree(data);
      return false;
    }
  }
  return true;
}

}  // namespace

// Defined here because creating and destroying `_meshes` needs the complete type Mesh.
NavMesh::NavMesh() = default;
NavMesh::~NavMesh() = default;

std::unique_ptr<NavMesh> NavMesh::Load(std::span<const uint8_t> bytes) {
  ByteReader reader(bytes);
  if (reader.U32() != kNavMagic || reader.U32() != kNavVersion) return nullptr;
  const uint32_t agents = reader.U32();
  if (agents < 1 || agents > kMaxNavAgents) return nullptr;
  // std::make_unique can't call the private constructor.
  std::unique_ptr<NavMesh> result(new NavMesh());
  for (uint32_t i = 0; i < agents; ++i) {
    NavAgent agent;
    agent.radius = reader.F32();
    agent.height = reader.F32();
    agent.maxSlope = reader.F32();
    agent.maxStep = reader.F32();
    auto mesh = std::make_unique<Mesh>();
    // One search node is enough, since these queries only look up polygons and cast rays.
    // PathSearch has queries of its own with many nodes.
    if (!ReadMesh(reader, mesh->mesh) || dtStatusFailed(mesh->query.init(&mesh->mesh, 1))) return nullptr;
    result->_agents.push_back(agent);
    result->_meshes.push_back(std::move(mesh));
  }
  // Bytes left over after the last agent count as damage, just like missing ones.
  return reader.Failed() || reader.Left() > 0 ? nullptr : std::move(result);
}

int NavMesh::AgentType(int index) const {
  // Index 0 exists in every loaded mesh, because Load refuses data without agents.
  return index >= 0 && index < static_cast<int>(_agents.size()) ? index : 0;
}

const dtNavMesh& NavMesh::MeshOf(int agent) const {
  return _meshes[static_cast<size_t>(AgentType(agent))]->mesh;
}

NavTriangles NavMesh::Triangles() const {
  NavTriangles triangles;
  const dtNavMesh& mesh = MeshOf(0);
  for (int i = 0; i < mesh.getMaxTiles(); ++i) {
    const dtMeshTile* tile = mesh.getTile(i);
    // getMaxTiles counts the places for tiles, and a place without a header is empty.
    if (!tile->header) continue;
    for (int polygon = 0; polygon < tile->header->polyCount; ++polygon) {
      EachTriangle(*tile, polygon, [&](Vec3 a, Vec3 b, Vec3 c) {
        for (const Vec3 corner : {a, b, c}) {
          // Triangles share no vertices, so the indices just count up: 0, 1, 2 for the first
          // triangle, 3, 4, 5 for the next.
          triangles.indices.push_back(static_cast<uint32_t>(triangles.vertices.size()));
          triangles.vertices.push_back(corner);
        }
      });
    }
  }
  return triangles;
}

NavPoint NavMesh::Nearest(Vec3 point, Vec3 halfSize, int agent, int32_t areas) const {
  const int type = AgentType(agent);
  dtQueryFilter filter;
  // Only the low 16 bits remain, so kAllNavAreas (-1) becomes 0xffff, which allows every flag.
  filter.setIncludeFlags(static_cast<uint16_t>(areas));
  dtPolyRef polygon = 0;
  Vec3 nearest;
  const dtNavMeshQuery& query = _meshes[static_cast<size_t>(type)]->query;
  // Detour reads and writes three floats from each address, so x, y and z must follow each other
  // in Vec3. Finding nothing is a success for Detour, with polygon 0.
  if (dtStatusFailed(query.findNearestPoly(&point.x, &halfSize.x, &filter, &polygon, &nearest.x)) || polygon == 0)
    return {};
  // The library also finds polygons whose bounding box merely touches the searched one.
  if (!Aabb{point - halfSize, point + halfSize}.Contains(nearest)) return {};
  return {true, type, polygon, nearest, {}};
}

NavPoint NavMesh::NearestWithin(Vec3 point, float distance, int agent, int32_t areas) const {
  NavPoint nearest = Nearest(point, Vec3::One() * distance, agent, areas);
  // The search covers a cube, whose corners are farther away than `distance`. For a distance of 1,
  // a point 0.9 away along both x and z is in the cube, but 1.27 away.
  if (!nearest || Distance(nearest.position, point) > distance) return {};
  nearest.normal = NormalAt(MeshOf(nearest.agent), nearest.polygon, nearest.position);
  return nearest;
}

bool NavMesh::LeadsStraight(const NavPoint& from, const NavPoint& to) const {
  constexpr float kTolerance = 0.1f;  // points on the border of the mesh count as reached
  dtRaycastHit hit{};
  // Detour's default filter accepts every flag, so locked doors don't stop the ray.
  const dtQueryFilter everywhere;
  const dtNavMeshQuery& query = _meshes[static_cast<size_t>(AgentType(from.agent))]->query;
  if (dtStatusFailed(query.raycast(from.polygon, &from.position.x, &to.position.x, &everywhere, 0, &hit))) return false;
  // `t` is the fraction of the way up to the wall that was hit, and huge if there was none. On a
  // way of 10 m, 0.995 leaves 0.05 m and counts as reached, while 0.98 leaves 0.2 m and doesn't.
  return hit.t >= 1 || (1 - hit.t) * Distance(from.position, to.position) < kTolerance;
}

void NavMesh::SetDoorsLocked(const Aabb& box, bool areLocked) {
  constexpr int kMaxPolygons = 64;
  const auto locked = static_cast<uint16_t>(NavArea::DoorLocked),
             unlocked = static_cast<uint16_t>(NavArea::DoorUnlocked);
  dtQueryFilter doors;
  // Looking for both states lets the same code lock and unlock, and leaves ordinary ground alone.
  // Setting the same state twice changes nothing.
  doors.setIncludeFlags(locked | unlocked);
  const Vec3 center = box.Center(), halfSize = box.Size() * 0.5f;
  for (const std::unique_ptr<Mesh>& mesh : _meshes) {
    dtPolyRef polygons[kMaxPolygons];
    int count = 0;
    mesh->query.queryPolygons(&center.x, &halfSize.x, &doors, polygons, &count, kMaxPolygons);
    // This replaces all flags of the polygon, so it has exactly one door state. PathSearch uses
    // the same meshes and sees the change.
    for (int i = 0; i < count; ++i) mesh->mesh.setPolyFlags(polygons[i], areLocked ? locked : unlocked);
  }
}

}  // namespace engine
