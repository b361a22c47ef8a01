/*
 * Builds the geometry of ribbons that face the camera and holds the two blended default materials.
 * AddRibbon reads the eye's position from the picture being built, then hands its triangles over
 * with PlainColors.
 */
#include "engine/render/Ribbon.h"

#include "engine/math/Vector.h"
#include "engine/render/Material.h"
#include "engine/render/PictureBuilder.h"

namespace engine {

void AddRibbon(PictureBuilder& to, const std::vector<RibbonPoint>& points) {
  // One point has no direction, and the division by size() - 1 below needs at least two.
  if (points.size() < 2) return;
  const Vec3 eye = to.Picture().view.position;
  std::vector<MeshVertex> vertices;
  std::vector<uint32_t> indices;
  for (size_t i = 0; i < points.size(); ++i) {
    const RibbonPoint& point = points[i];
    // Leads from the previous point to the next, so that neighbouring pieces share one edge at a
    // bend. The ends use themselves as the missing neighbour.
    const Vec3 along = points[std::min(i + 1, points.size() - 1)].position - points[i == 0 ? 0 : i - 1].position;
    // Becomes zero where the path runs straight towards the eye: the ribbon narrows to nothing
    // there.
    const Vec3 side = NormalizeOrZero(Cross(eye - point.position, along)) * (point.width / 2);
    const float u = static_cast<float>(i) / static_cast<float>(points.size() - 1);
    const Color32 color = ToColor32(point.color);
    const auto first = static_cast<uint32_t>(vertices.size());
    vertices.push_back({.position = point.position - side, .uv = {u, 0}, .color = color});
    vertices.push_back({.position = point.position + side, .uv = {u, 1}, .color = color});
    // Corners 2 and 3 are the vertices of the next point, so the last point adds no triangles.
    // Three points give 6 vertices and 12 indices.
    if (i + 1 < points.size())
      for (uint32_t corner : {0, 1, 2, 2, 1, 3}) indices.push_back(first + corner);
  }
  to.AddTriangles(vertices, indices, PlainColors());
}

namespace {

std::unique_ptr<Material> MakeBlended(std::initializer_list<std::string_view> keywords) {
  auto made = std::make_unique<Material>("Particle");
  made->SetRenderType(std::string(Material::kTransparent));
  made->SetTwoSided(true);
  for (std::string_view keyword : keywords) made->SetKeyword(keyword, true);
  return made;
}

}  // namespace

const Material& PlainColors() {
  static const auto material = MakeBlended({});
  return *material;
}
const Material& SoftDiscs() {
  static const auto material = MakeBlended({"ROUND"});
  return *material;
}

}  // namespace engine
