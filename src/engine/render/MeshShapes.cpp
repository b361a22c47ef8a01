/*
 * Builds the built-in shapes from code. MakeShape picks one by address, collects its vertices and
 * indices in a Shape and hands them to Mesh::Set. Most surfaces are grids: rows of vertices are
 * added first, then AddGrid joins neighbouring rows with triangles, so the rows must lie one after
 * another and have equal length. Only the caps of the cylinder are fans around a center.
 */
#include "engine/render/MeshShapes.h"

#include "engine/math/Vector.h"
#include "engine/render/Mesh.h"

namespace engine {

namespace {

constexpr int kAround = 24;  // corners of a circle

struct Shape {
  std::vector<MeshVertex> vertices;
  std::vector<uint32_t> indices;

  void Add(Vec3 position, Vec3 normal, Vec2 uv) {
    vertices.push_back({.position = position, .normal = normal, .uv = uv});
  }
  // Adds the faces between neighbouring rows of vertices, each of so many columns.
  void AddGrid(uint32_t first, uint32_t rows, uint32_t columns) {
    for (uint32_t row = 0; row + 1 < rows; ++row)
      for (uint32_t column = 0; column + 1 < columns; ++column) {
        // The corners of a cell: a and b in this row, c and d above them in the next. Both
        // triangles are clockwise if, seen from the front, columns lead right and rows lead up.
        const uint32_t a = first + row * columns + column, b = a + 1, c = a + columns, d = c + 1;
        for (uint32_t index : {a, c, b, b, c, d}) indices.push_back(index);
      }
  }
};

// Adds a flat rectangle around `center`. Seen from where the normal points, `right` leads right and `up` up.
void AddFace(Shape& shape, Vec3 center, Vec3 right, Vec3 up, uint32_t steps = 1) {
  const auto first = static_cast<uint32_t>(shape.vertices.size());
  const Vec3 normal = Normalize(Cross(up, right));
  for (uint32_t row = 0; row <= steps; ++row)
    for (uint32_t column = 0; column <= steps; ++column) {
      const Vec2 uv = {static_cast<float>(column) / static_cast<float>(steps),
                       static_cast<float>(row) / static_cast<float>(steps)};
      shape.Add(center + right * (uv.x - 0.5f) + up * (uv.y - 0.5f), normal, uv);
    }
  shape.AddGrid(first, steps + 1, steps + 1);
}

void AddBox(Shape& shape) {
  for (const Vec3 normal :
       {Vec3{1, 0, 0}, Vec3{-1, 0, 0}, Vec3{0, 1, 0}, Vec3{0, -1, 0}, Vec3{0, 0, 1}, Vec3{0, 0, -1}}) {
    // `up` must not be parallel to the normal, or the cross product would be zero. With this order
    // of factors, AddFace computes the same normal again.
    const Vec3 up = normal.y != 0 ? Vec3{0, 0, 1} : Vec3{0, 1, 0};
    AddFace(shape, normal * 0.5f, Cross(normal, up), up);
  }
}

// Adds a sphere whose halves are pulled apart by a straight piece in the middle.
void AddRound(Shape& shape, float radius, float straight) {
  // 13 rows from pole to pole, 15 degrees apart; row 6 is the equator.
  constexpr int kRows = kAround / 2 + 1;
  const auto row = [&](float angle, float lift) {
    // One vertex more than corners: the last lies on the first, but has u = 1 instead of 0, so the
    // texture closes without a seam running backwards.
    for (int i = 0; i <= kAround; ++i) {
      const float around = static_cast<float>(i) / kAround;
      const float turn = around * 2 * static_cast<float>(M_PI);
      const Vec3 normal = {std::cos(angle) * std::cos(turn), std::sin(angle), std::cos(angle) * std::sin(turn)};
      const Vec3 position = normal * radius + Vec3{0, lift, 0};
      // Dividing by the whole height lets v run from 0 to 1. For the capsule, y goes from -1 to 1
      // and the height is 2.
      shape.Add(position, normal, {around, position.y / (2 * radius + straight) + 0.5f});
    }
  };
  for (int i = 0; i < kRows; ++i) {
    const float angle = (static_cast<float>(i) / (kRows - 1) - 0.5f) * static_cast<float>(M_PI);
    if (i <= kRows / 2) row(angle, -straight / 2);
    // With a straight piece, the equator is added twice, at y = -0.5 and 0.5 for the capsule, and
    // the grid between them forms the wall. That makes 14 rows; the sphere has 13.
    if (i >= kRows / 2 && (straight > 0 || i > kRows / 2)) row(angle, straight / 2);
  }
  shape.AddGrid(0, static_cast<uint32_t>(shape.vertices.size()) / (kAround + 1), kAround + 1);
}

void AddCylinder(Shape& shape) {
  for (float y : {-1.0f, 1.0f})
    for (int i = 0; i <= kAround; ++i) {
      const float around = static_cast<float>(i) / kAround, turn = around * 2 * static_cast<float>(M_PI);
      const Vec3 normal = {std::cos(turn), 0, std::sin(turn)};
      shape.Add(normal * 0.5f + Vec3{0, y, 0}, normal, {around, y / 2 + 0.5f});
    }
  shape.AddGrid(0, 2, kAround + 1);
  // The caps need their own vertices, since their normals point along y and not outwards.
  for (float y : {-1.0f, 1.0f}) {
    const auto center = static_cast<uint32_t>(shape.vertices.size());
    shape.Add({0, y, 0}, {0, y, 0}, {0.5f, 0.5f});
    for (uint32_t i = 0; i <= kAround; ++i) {
      const float turn = static_cast<float>(i) / kAround * 2 * static_cast<float>(M_PI);
      const Vec2 edge = {std::cos(turn) * 0.5f, std::sin(turn) * 0.5f};
      shape.Add({edge.x, y, edge.y}, {0, y, 0}, edge + Vec2{0.5f, 0.5f});
      // The first corner has no predecessor to form a triangle with.
      if (i == 0) continue;
      const uint32_t last = center + i, next = last + 1;
      // The order is swapped between top and bottom so that both caps are clockwise from outside.
      for (uint32_t index : {center, y > 0 ? next : last, y > 0 ? last : next}) shape.indices.push_back(index);
    }
  }
}

}  // namespace

bool MakeShape(std::string_view address, Mesh& mesh) {
  Shape shape;
  if (address == "Builtin/Box") {
    AddBox(shape);
  } else if (address == "Builtin/Sphere") {
    AddRound(shape, 0.5f, 0);
  } else if (address == "Builtin/Capsule") {
    AddRound(shape, 0.5f, 1);
  } else if (address == "Builtin/Cylinder") {
    AddCylinder(shape);
  } else if (address == "Builtin/Plane") {
    // 10 steps over 10 m give cells of 1 m, with 121 vertices.
    AddFace(shape, {}, {10, 0, 0}, {0, 0, 10}, 10);
  } else {
    // The mesh is untouched, so Mesh::Read can go on with the packed file.
    return false;
  }
  mesh.Set(std::move(shape.vertices), std::move(shape.indices));
  return true;
}

}  // namespace engine
