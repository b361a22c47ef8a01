/*
 * Checks the bytes of one Detour tile before the library uses them. IsSoundTile cuts them into
 * tables by the counts in the header, requires that these fill the bytes exactly, and then checks
 * numbers, polygons, detail triangles and the box tree. Each stage relies on the ones before it,
 * so their order matters. Nothing is copied: the tables point into the given bytes, which must be
 * aligned for the tile's types.
 */
#include "engine/nav/NavTile.h"

#include <cmath>
#include <cstring>

#include <DetourCommon.h>
#include <DetourNavMesh.h>

namespace engine {
namespace {

// Takes the tile's tables from its bytes one after the other, as the library lays them out.
class Tables {
 public:
  explicit Tables(std::span<const uint8_t> bytes) : _rest(bytes) {}

  // `each` is the number of values per element, such as 3 floats for a vertex. After a failure the
  // result is empty, and EndedExactly stays false whatever is taken later.
  template <class T>
  std::span<const T> Take(int count, uint64_t each = 1) {
    const uint64_t values = each * static_cast<uint32_t>(count);
    // Each table is padded to a multiple of four bytes: 10 bytes take up 12. The 64-bit
    // calculation can't overflow, even for a negative count, which the next check refuses.
    const uint64_t size = (sizeof(T) * values + 3) & ~uint64_t{3};
    if (count < 0 || size > _rest.size()) {
      _failed = true;
      return {};
    }
    const std::span<const T> table(reinterpret_cast<const T*>(_rest.data()), static_cast<size_t>(values));
    _rest = _rest.subspan(static_cast<size_t>(size));
    return table;
  }
  bool EndedExactly() const { return !_failed && _rest.empty(); }

 private:
  std::span<const uint8_t> _rest;
  bool _failed = false;
};

bool IsSoundPolygon(const dtPoly& poly, const dtMeshHeader& header) {
  if (poly.vertCount < 3 || poly.vertCount > DT_VERTS_PER_POLYGON || poly.getType() != DT_POLYTYPE_GROUND) return false;
  for (int i = 0; i < poly.vertCount; ++i) {
    // 0 means no neighbour and other values are a polygon's index plus one, so with 5 polygons a
    // value of 5 is still valid. For a link to another tile, the low byte is one of eight sides.
    const int neighbour = poly.neis[i];
    const bool isBorder = neighbour & DT_EXT_LINK;
    if (poly.verts[i] >= header.vertCount || (isBorder ? (neighbour & 0xff) > 7 : neighbour > header.polyCount))
      return false;
  }
  return true;
}

}  // namespace

bool IsSoundTile(std::span<const uint8_t> tile) {
  Tables tables(tile);
  const auto headers = tables.Take<dtMeshHeader>(1);
  if (headers.empty()) return false;
  const dtMeshHeader& header = headers[0];
  const auto vertices = tables.Take<float>(header.vertCount, 3);
  const auto polygons = tables.Take<dtPoly>(header.polyCount);
  // The links are only skipped, because addTile builds them anew.
  tables.Take<dtLink>(header.maxLinkCount);
  const auto details = tables.Take<dtPolyDetail>(header.detailMeshCount);
  const auto detailVertices = tables.Take<float>(header.detailVertCount, 3);
  const auto detailTriangles = tables.Take<uint8_t>(header.detailTriCount, 4);
  const auto boxes = tables.Take<dtBVNode>(header.bvNodeCount);
  // Polygons name vertices by 16 bits, hence the limits of 0xffff. Without off-mesh connections no
  // table follows the box tree, and equal counts let `details` be read with a polygon's index
  // below.
  if (!tables.EndedExactly() || header.magic != DT_NAVMESH_MAGIC || header.version != DT_NAVMESH_VERSION ||
      header.polyCount < 1 || header.polyCount > 0xffff || header.vertCount > 0xffff || header.maxLinkCount < 1 ||
      header.offMeshConCount != 0 || header.offMeshBase != header.polyCount ||
      header.detailMeshCount != header.polyCount)
    return false;

  for (const float value : {header.bmin[0], header.bmin[1], header.bmin[2], header.bmax[0], header.bmax[1],
                            header.bmax[2], header.walkableClimb, header.bvQuantFactor})
    if (!std::isfinite(value)) return false;
  for (const float value : vertices)
    if (!std::isfinite(value)) return false;
  for (const float value : detailVertices)
    if (!std::isfinite(value)) return false;

  for (size_t i = 0; i < polygons.size(); ++i) {
    if (!IsSoundPolygon(polygons[i], header)) return false;
    const dtPolyDetail& detail = details[i];
    // Added in 64 bits, because a base of 4294967295 plus 2 would wrap to 1 in 32 bits and pass.
    if (uint64_t{detail.vertBase} + detail.vertCount > static_cast<uint32_t>(header.detailVertCount) ||
        uint64_t{detail.triBase} + detail.triCount > static_cast<uint32_t>(header.detailTriCount))
      return false;
    // The indices count the polygon's corners first and then its detail vertices: with 4 corners
    // and 3 detail vertices, 0 to 6 are valid. The fourth byte holds flags and isn't checked.
    for (uint32_t triangle = detail.triBase; triangle < detail.triBase + detail.triCount; ++triangle)
      for (size_t corner = 0; corner < 3; ++corner)
        if (detailTriangles[4 * size_t{triangle} + corner] >= polygons[i].vertCount + detail.vertCount) return false;
  }

  // Each node of the box tree names a polygon, or how many nodes to skip.
  for (size_t i = 0; i < boxes.size(); ++i) {
    // A negative value skips that many nodes and may lead exactly to the end. Of 10 nodes, node 7
    // may hold -3, which leads to 10, but not -4.
    const int64_t next = boxes[i].i;
    if (next >= 0 ? next >= header.polyCount : static_cast<int64_t>(i) - next > static_cast<int64_t>(boxes.size()))
      return false;
  }
  return true;
}

}  // namespace engine
