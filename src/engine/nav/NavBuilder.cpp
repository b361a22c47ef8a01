/*
 * Turns triangles into walkable meshes, one for each agent type, and packs them into a single
 * block of bytes. BuildNavMesh checks the input with Fault, finds the bounds and lets a
 * TileBuilder per agent go over a grid of tiles. For each tile, Recast rasterizes the nearby
 * triangles, area boxes relabel the ground, and the result is shrunk by the agent's radius, split
 * into regions and made into polygons, which Detour packs. Tiles without walkable ground are left
 * out, and a tile that can't be built ends the whole build with an error text.
 */
#include "engine/nav/NavBuilder.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <memory>

#include <DetourAlloc.h>
#include <DetourNavMesh.h>
#include <DetourNavMeshBuilder.h>
#include <Recast.h>

#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/nav/NavTile.h"
#include "engine/serial/Bytes.h"

namespace engine {
namespace {

// In metres, before rounding to whole cells.
constexpr float kTileSize = 48;
constexpr int kMaxPolygonsPerTile = 1 << 13;

// The freeing function is a part of the type, so each early return in Add and FindGround releases
// the library's objects.
template <auto Free>
struct FreedBy {
  template <class T>
  void operator()(T* data) const {
    Free(data);
  }
};
template <class T, auto Free>
using Held = std::unique_ptr<T, FreedBy<Free>>;

// The library numbers areas, from 1 on: returns the number for an area's bit.
uint8_t NumberOf(NavArea area) {
  if (area == NavArea::NotWalkable) return RC_NULL_AREA;
  // Bit 0 becomes 1 and bit 2 becomes 3, which keeps 0 free for RC_NULL_AREA.
  return static_cast<uint8_t>(std::countr_zero(static_cast<uint32_t>(area)) + 1);
}
// The reverse of NumberOf: 3 gives 4. The number must be 1 to 16 to fit the 16 flags.
uint16_t BitOf(uint8_t number) {
  return static_cast<uint16_t>(1u << (number - 1));
}

// Builds the tiles of one agent's mesh, one at a time.
class TileBuilder {
 public:
  // Keeps references to the source and the agent, so both must outlive the builder. The indices
  // are copied because Recast takes them as int.
  TileBuilder(const NavSource& source, const NavAgent& agent, float cellSize, const Aabb& bounds)
      : _source(source), _agent(agent), _bounds(bounds), _corners(source.indices.begin(), source.indices.end()) {
    _config.cs = cellSize;
    // At most half a step, so that a step is at least two height units.
    _config.ch = std::min(cellSize, agent.maxStep / 2);
    _config.walkableSlopeAngle = agent.maxSlope;
    // Height and radius round up and the step rounds down, so the mesh doesn't promise more room
    // than there is. Cells of 0.25, a step of 0.5, a height of 1.8 and a radius of 0.4 give 8, 2
    // and 2.
    _config.walkableHeight = static_cast<int>(std::ceil(agent.height / _config.ch));
    _config.walkableClimb = static_cast<int>(std::floor(agent.maxStep / _config.ch));
    _config.walkableRadius = static_cast<int>(std::ceil(agent.radius / cellSize));
    // A margin of neighbouring ground, so that shrinking and regions at the tile's edge take into
    // account what lies beyond it. A radius of 2 cells gives 5; with 192 cells per tile the grid
    // is 202 wide.
    _config.borderSize = _config.walkableRadius + 3;
    _config.tileSize = static_cast<int>(std::ceil(kTileSize / cellSize));
    _config.width = _config.height = _config.tileSize + 2 * _config.borderSize;
    _config.maxEdgeLen = static_cast<int>(12 / cellSize);
    _config.maxSimplificationError = 1.3f;
    // Counted in cells: lone regions under 64 are dropped, and those under 400 are merged with a
    // neighbour where possible.
    _config.minRegionArea = 8 * 8;
    _config.mergeRegionArea = 20 * 20;
    _config.maxVertsPerPoly = DT_VERTS_PER_POLYGON;
    _config.detailSampleDist = 6 * cellSize;
    _config.detailSampleMaxError = _config.ch;
  }

  // Can exceed kTileSize: cells of 0.36 give 134 cells, or 48.24. Positions must use this width
  // for tiles to meet without gaps.
  float TileWidth() const { return static_cast<float>(_config.tileSize) * _config.cs; }

  // Appends the tile, unless nobody can walk there. Returns false when it can't be built.
  bool Add(int x, int y, std::vector<std::vector<uint8_t>>& tiles) {
    // The tile's y counts along the world's z axis.
    const float border = static_cast<float>(_config.borderSize) * _config.cs;
    const Vec3 start{_bounds.min.x + static_cast<float>(x) * TileWidth(), _bounds.min.y,
                     _bounds.min.z + static_cast<float>(y) * TileWidth()};
    _inner = {start, {start.x + TileWidth(), _bounds.max.y, start.z + TileWidth()}};
    // Must be set before FindGround, which reads it. The agent's height on top also gives a flat
    // map a box with some height.
    _outer = {_inner.min - Vec3{border, 0, border}, _inner.max + Vec3{border, _agent.height, border}};

    const Held<rcCompactHeightfield, rcFreeCompactHeightfield> ground(rcAllocCompactHeightfield());
    const Held<rcContourSet, rcFreeContourSet> outlines(rcAllocContourSet());
    const Held<rcPolyMesh, rcFreePolyMesh> mesh(rcAllocPolyMesh());
    const Held<rcPolyMeshDetail, rcFreePolyMeshDetail> detail(rcAllocPolyMeshDetail());
    if (!FindGround(*ground)) return false;
    // Comes before the regions are built, because a region holds only one kind of area and so ends
    // at a box's border.
    MarkAreas(*ground);
    if (!rcErodeWalkableArea(&_context, _config.walkableRadius, *ground) || !rcBuildDistanceField(&_context, *ground) ||
        !rcBuildRegions(&_context, *ground, _config.borderSize, _config.minRegionArea, _config.mergeRegionArea) ||
        !rcBuildContours(&_context, *ground, _config.maxSimplificationError, _config.maxEdgeLen, *outlines))
      return false;
    // Nothing to walk on is a success without a tile.
    if (outlines->nconts == 0) return true;
    if (!rcBuildPolyMesh(&_context, *outlines, _config.maxVertsPerPoly, *mesh) ||
        !rcBuildPolyMeshDetail(&_context, *mesh, *ground, _config.detailSampleDist, _config.detailSampleMaxError,
                               *detail))
      return false;
    if (mesh->npolys == 0) return true;
    return mesh->npolys <= kMaxPolygonsPerTile && Append(x, y, *mesh, *detail, tiles);
  }

 private:
  bool FindGround(rcCompactHeightfield& ground) {
    const Held<rcHeightfield, rcFreeHeightField> spans(rcAllocHeightfield());
    if (!rcCreateHeightfield(&_context, *spans, _config.width, _config.height, &_outer.min.x, &_outer.max.x, _config.cs,
                             _config.ch))
      return false;
    // Just the triangles whose bounding boxes touch the tile and its margin; one near an edge goes
    // into several tiles.
    std::vector<int> near;
    for (size_t i = 0; i + 2 < _corners.size(); i += 3) {
      const Vec3 a = Corner(i);
      const Vec3 b = Corner(i + 1);
      const Vec3 c = Corner(i + 2);
      if (_outer.Overlaps({Min(a, Min(b, c)), Max(a, Max(b, c))}))
        near.insert(near.end(), _corners.begin() + static_cast<std::ptrdiff_t>(i),
                    _corners.begin() + static_cast<std::ptrdiff_t>(i + 3));
    }
    const int count = static_cast<int>(near.size() / 3);
    const int vertexCount = static_cast<int>(_source.vertices.size());
    // Recast reads x, y, z of all vertices in a row from here, which relies on Vec3 being three
    // floats without gaps.
    const float* vertices = &_source.vertices.data()->x;
    // The call below only marks triangles that are flat enough, so the others have to start as not
    // walkable. They are still rasterized, as obstacles.
    std::vector<uint8_t> areas(near.size() / 3, uint8_t{RC_NULL_AREA});
    rcMarkWalkableTriangles(&_context, _config.walkableSlopeAngle, vertices, vertexCount, near.data(), count,
                            areas.data());
    // Recast's own number for walkable is 63, too high for BitOf, so it is replaced with ours.
    for (uint8_t& area : areas)
      if (area != RC_NULL_AREA) area = NumberOf(NavArea::Walkable);
    if (!rcRasterizeTriangles(&_context, vertices, vertexCount, near.data(), areas.data(), count, *spans,
                              _config.walkableClimb))
      return false;
    // The order matters: the first filter lets agents step onto low obstacles, then the other two
    // take away ledges and places with too little headroom.
    rcFilterLowHangingWalkableObstacles(&_context, _config.walkableClimb, *spans);
    rcFilterLedgeSpans(&_context, _config.walkableHeight, _config.walkableClimb, *spans);
    rcFilterWalkableLowHeightSpans(&_context, _config.walkableHeight, *spans);
    return rcBuildCompactHeightfield(&_context, _config.walkableHeight, _config.walkableClimb, *spans, ground);
  }

  Vec3 Corner(size_t index) const { return _source.vertices[static_cast<size_t>(_corners[index])]; }

  void MarkAreas(rcCompactHeightfield& ground) const {
    // Where boxes overlap, the later one wins, except that ground made not walkable stays so.
    for (const NavAreaBox& box : _source.areas) {
      const Vec3 half = box.size * 0.5f + Vec3{0, ground.ch, 0};  // the ground's heights are rounded
      for (int z = 0; z < ground.height; ++z) {
        for (int x = 0; x < ground.width; ++x) {
          // A cell lists its floors from bottom to top as a range of spans, so a bridge and the
          // ground below it are tested separately.
          const rcCompactCell& cell = ground.cells[x + z * ground.width];
          const uint32_t end = cell.index + cell.count;
          for (uint32_t i = cell.index; i < end; ++i) {
            const Vec3 place{ground.bmin[0] + (static_cast<float>(x) + 0.5f) * ground.cs,
                             ground.bmin[1] + static_cast<float>(ground.spans[i].y) * ground.ch,
                             ground.bmin[2] + (static_cast<float>(z) + 0.5f) * ground.cs};
            // Tested in the box's own space, centred on its pose, so that boxes can be rotated. A
            // box can't make ground walkable that wasn't.
            if (ground.areas[i] != RC_NULL_AREA && Aabb{-half, half}.Contains(InverseTransformPoint(box.pose, place)))
              ground.areas[i] = NumberOf(box.area);
          }
        }
      }
    }
  }

  bool Append(int x, int y, const rcPolyMesh& mesh, const rcPolyMeshDetail& detail,
              std::vector<std::vector<uint8_t>>& tiles) const {
    // Detour's query filters choose polygons by these flags, and the default filter passes over a
    // polygon without any.
    for (int i = 0; i < mesh.npolys; ++i) mesh.flags[i] = BitOf(mesh.areas[i]);
    dtNavMeshCreateParams params{};
    params.verts = mesh.verts;
    params.vertCount = mesh.nverts;
    params.polys = mesh.polys;
    params.polyFlags = mesh.flags;
    params.polyAreas = mesh.areas;
    params.polyCount = mesh.npolys;
    params.nvp = mesh.nvp;
    params.detailMeshes = detail.meshes;
    params.detailVerts = detail.verts;
    params.detailVertsCount = detail.nverts;
    params.detailTris = detail.tris;
    params.detailTriCount = detail.ntris;
    params.tileX = x;
    params.tileY = y;
    std::copy_n(mesh.bmin, 3, params.bmin);
    std::copy_n(mesh.bmax, 3, params.bmax);
    // These are in metres, unlike the cell counts in _config.
    params.walkableHeight = _agent.height;
    params.walkableRadius = _agent.radius;
    params.walkableClimb = _agent.maxStep;
    params.cs = _config.cs;
    params.ch = _config.ch;
    params.buildBvTree = true;
    uint8_t* data = nullptr;
    int size = 0;
    if (!dtCreateNavMeshData(&params, &data, &size)) return false;
    // Copied, because Detour allocated the data and dtFree has to release it.
    tiles.emplace_back(data, data + size);
    dtFree(data);
    return true;
  }

  const NavSource& _source;
  const NavAgent& _agent;
  Aabb _bounds;
  std::vector<int> _corners;
  rcConfig _config{};
  // False turns off Recast's log and timers.
  rcContext _context{false};
  Aabb _inner, _outer;
};

// Returns an empty text for usable input. Once it passes, there is at least one vertex, which
// BuildNavMesh relies on for its first bounds.
std::string Fault(const NavSource& source, std::span<const NavAgent> agents, float cellSize) {
  if (source.indices.empty() || source.indices.size() % 3 != 0) return "there are no triangles";
  for (const uint32_t index : source.indices)
    if (index >= source.vertices.size()) return "a triangle names a vertex that isn't there";
  if (agents.empty() || agents.size() > kMaxNavAgents) return "there must be 1 to 16 agent types";
  // Written with a negation so that NaN is refused too, as in the agents' check below.
  if (!(cellSize >= 0.02f)) return "the cells are too small";
  for (const NavAgent& agent : agents)
    if (!(agent.radius >= 0 && agent.height > 0 && agent.maxStep > 0)) return "an agent type lacks a size";
  return {};
}

}  // namespace

NavBuildResult BuildNavMesh(const NavSource& source, std::span<const NavAgent> agents, float cellSize) {
  if (std::string fault = Fault(source, agents, cellSize); !fault.empty()) return {{}, std::move(fault)};
  Aabb bounds{source.vertices[0], source.vertices[0]};
  for (const Vec3 vertex : source.vertices) bounds = {Min(bounds.min, vertex), Max(bounds.max, vertex)};
  // Cells lie in the same places whatever is built at a map's borders: doorways are only a few cells wide.
  for (float* start : {&bounds.min.x, &bounds.min.z}) *start = std::floor(*start / cellSize) * cellSize;

  ByteWriter writer;
  writer.U32(kNavMagic);
  writer.U32(kNavVersion);
  writer.U32(static_cast<uint32_t>(agents.size()));
  for (const NavAgent& agent : agents) {
    TileBuilder builder(source, agent, cellSize, bounds);
    std::vector<std::vector<uint8_t>> tiles;
    const Vec3 size = bounds.Size();
    // With <=, a map exactly two tiles long gets a third row, so ground on the far edge is
    // covered, and a map without any length still gets one.
    for (int y = 0; static_cast<float>(y) * builder.TileWidth() <= size.z; ++y)
      for (int x = 0; static_cast<float>(x) * builder.TileWidth() <= size.x; ++x)
        if (!builder.Add(x, y, tiles)) return {{}, "the mesh is too complex: try larger cells"};
    for (const float value : {agent.radius, agent.height, agent.maxSlope, agent.maxStep, bounds.min.x, bounds.min.y,
                              bounds.min.z, builder.TileWidth()})
      writer.F32(value);
    // Written after building, since the number of tiles left out isn't known earlier.
    writer.U32(static_cast<uint32_t>(tiles.size()));
    writer.U32(kMaxPolygonsPerTile);
    for (const auto& tile : tiles) {
      // The size goes before the bytes, so that a reader can find where the next tile starts.
      writer.U32(static_cast<uint32_t>(tile.size()));
      writer.Raw(tile);
    }
  }
  return {writer.Take(), {}};
}

}  // namespace engine
