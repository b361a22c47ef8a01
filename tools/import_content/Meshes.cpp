/*
 * Builds one mesh from a JSON description of bones, ready-made shapes, plain triangles and a
 * lettered terrain, and packs it into bytes. The constructor of MeshImport reads the bones first,
 * then appends the vertices and indices of one part after the other to shared lists, and last
 * drops triangles that can't be seen. A part notes how many vertices were there before it and adds
 * that number to its own indices. Pack measures the bones and then gives the lists away to the
 * mesh, so it can be called only once.
 */
#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <string>

#include "Import.h"
#include "engine/math/Matrix.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshShapes.h"
#include "engine/serial/Bytes.h"
#include "engine/serial/JsonTree.h"

namespace importer {

namespace {

using namespace engine;

// A name that isn't there gives an empty list, so loops over optional parts just do nothing.
std::vector<JsonNode> List(const JsonNode& node, std::string_view name) {
  const std::optional<JsonNode> found = node.Find(name);
  return found ? found->Elements() : std::vector<JsonNode>();
}

std::string Text(const JsonNode& node, std::string_view name) {
  const std::optional<JsonNode> found = node.Find(name);
  return found ? std::string(found->AsText().value_or("")) : "";
}

// A wrong count stops the import, but an entry that is no number counts as 0.
Vec3 ToVector(const std::vector<JsonNode>& numbers) {
  if (numbers.size() != 3) throw std::runtime_error("a vector has three numbers");
  const auto part = [&](size_t i) { return static_cast<float>(numbers[i].AsDouble().value_or(0)); };
  return {part(0), part(1), part(2)};
}
// The default stands in only for a name that isn't there: a list of two numbers still throws.
Vec3 Vector(const JsonNode& node, std::string_view name, Vec3 byDefault = {}) {
  const std::optional<JsonNode> found = node.Find(name);
  return found ? ToVector(found->Elements()) : byDefault;
}

// All triangles of the file in one mesh.
class MeshImport {
 public:
  // Bones come before the parts because Finish looks them up by name. Unseen triangles go last,
  // when the indices of all parts are in place.
  explicit MeshImport(const JsonNode& root) {
    // The bind matrix takes the bone's position away, so that it leads from the mesh to the bone:
    // with a bone at height 1, a vertex at height 1.5 gets 0.5.
    for (const JsonNode& bone : List(root, "bones"))
      _bones.push_back({Text(bone, "name"), ToMatrix(-Vector(bone, "position"), {}), {}});
    for (const JsonNode& shape : List(root, "shapes")) AddShape(shape);
    if (root.Find("vertices")) AddTriangles(root);
    if (const std::optional<JsonNode> terrain = root.Find("terrain")) AddTerrain(*terrain);
    LeaveOutUnseen(root);
  }

  Bytes Pack() {
    Mesh mesh;
    // Needs the vertices and the bones, so it must run before both are moved into the mesh.
    FindBoneBounds();
    mesh.Set(std::move(_vertices), std::move(_indices));
    mesh.SetBones(std::move(_bones));
    ByteWriter w;
    mesh.Write(w);
    return w.Take();
  }

 private:
  void AddShape(const JsonNode& node) {
    Mesh shape;
    if (!MakeShape(Text(node, "shape"), shape)) throw std::runtime_error("there is no shape " + Text(node, "shape"));
    const Quat rotation = Quat::Euler(Vector(node, "rotation"));
    const Vec3 scale = Vector(node, "scale", Vec3::One());
    const Mat4 place = ToMatrix(Vector(node, "position"), rotation, scale);
    const auto first = static_cast<uint32_t>(_vertices.size());
    // Large surfaces repeat their picture every so many metres.
    const std::optional<JsonNode> tile = node.Find("tile");
    // The lower end may have a colour of its own: surfaces are darker where they meet.
    const std::optional<Color> colorBelow = FindColor(node, "colorBelow");
    for (MeshVertex vertex : shape.Vertices()) {
      // Asked before the vertex is moved, so "below" means the lower half of the shape itself,
      // wherever it is placed and however it is turned.
      const bool isBelow = vertex.position.y < 0;
      vertex.position = TransformPoint(place, vertex.position);
      const Vec3 normal = vertex.normal;
      // Normals are divided by the scale, not multiplied, to stay upright on a stretched surface.
      // With a scale of (2, 1, 1) the slope (0.71, 0.71, 0) becomes (0.35, 0.71, 0), and (0.45,
      // 0.89, 0) at length 1. No part of the scale may be zero.
      vertex.normal = Normalize(Rotate(rotation, {normal.x / scale.x, normal.y / scale.y, normal.z / scale.z}));
      // Flatten needs the placed position and the turned normal, so this follows both. With a tile
      // of 4, a point 6 metres along gets 1.5: the picture has begun its second round.
      if (tile) vertex.uv = Flatten(vertex) / static_cast<float>(tile->AsDouble().value_or(1));
      Finish(node, vertex);
      // Finish has just appended its own copy of the vertex with the usual colour, so the darker
      // one must be set there and afterwards.
      if (colorBelow && isBelow) _vertices.back().color = ToColor32(*colorBelow);
    }
    for (uint32_t index : shape.Indices()) _indices.push_back(first + index);
  }

  // Colour and bone are read from the same node as the lists, and so hold for all of these
  // triangles.
  void AddTriangles(const JsonNode& node) {
    std::vector<MeshVertex> vertices;
    std::vector<uint32_t> indices;
    for (const JsonNode& position : List(node, "vertices"))
      vertices.push_back({.position = ToVector(position.Elements())});
    for (const JsonNode& triangle : List(node, "triangles"))
      for (const JsonNode& corner : triangle.Elements())
        indices.push_back(static_cast<uint32_t>(corner.AsInt64().value_or(-1)));
    Mesh mesh(std::move(vertices), std::move(indices));
    // The file gives positions only. Normals are worked out before the vertices are copied out of
    // this mesh.
    mesh.CalculateNormals();
    const auto first = static_cast<uint32_t>(_vertices.size());
    for (const MeshVertex& vertex : mesh.Vertices()) Finish(node, vertex);
    for (uint32_t index : mesh.Indices()) _indices.push_back(first + index);
  }

  // A landscape around the origin, drawn with letters: the first row is the northern edge, and the legend tells the
  // height and the colour of each letter.
  void AddTerrain(const JsonNode& node) {
    // There must be at least one row, a "cell" and a "legend". The first row sets the width, and
    // no other row may be shorter.
    const std::vector<JsonNode> rows = List(node, "rows");
    const auto cell = static_cast<float>(node.Find("cell")->AsDouble().value_or(1));
    const JsonNode legend = *node.Find("legend");
    const auto width = static_cast<uint32_t>(rows.front().AsText()->size());
    const auto count = static_cast<uint32_t>(rows.size());
    std::vector<MeshVertex> vertices;
    std::vector<uint32_t> indices;
    for (uint32_t row = 0; row < count; ++row)
      for (uint32_t column = 0; column < width; ++column) {
        // A legend entry is a list with the height first and the colour second. A colour that
        // can't be parsed throws.
        const std::vector<JsonNode> ground = legend.Find(rows[row].AsText()->substr(column, 1))->Elements();
        const Vec2 place = Vec2{static_cast<float>(column), static_cast<float>(row)} * cell;
        const Vec2 middle = Vec2{static_cast<float>(width - 1), static_cast<float>(count - 1)} * (cell / 2);
        const auto height = static_cast<float>(ground[0].AsDouble().value_or(0));
        // The middle of the grid lies at the origin: three columns with cells of 2 stand at x =
        // -2, 0 and 2. Rows run against z, so that the first one gets the highest z.
        vertices.push_back({.position = {place.x - middle.x, height, middle.y - place.y},
                            .color = ToColor32(Color::Parse(*ground[1].AsText()).value())});
        // A square is made at its last corner, when its other three are known, so the first row
        // and the first column make none.
        if (row == 0 || column == 0) continue;
        // With a width of 3, row 1 and column 1 give d = 4, c = 3, b = 1 and a = 0, and so the
        // triangles 0 1 3 and 1 4 3.
        const uint32_t d = row * width + column, c = d - 1, b = d - width, a = b - 1;
        for (uint32_t index : {a, b, c, b, d, c}) indices.push_back(index);
      }
    Mesh mesh(std::move(vertices), std::move(indices));
    mesh.CalculateNormals();
    const auto first = static_cast<uint32_t>(_vertices.size());
    for (const MeshVertex& vertex : mesh.Vertices()) _vertices.push_back(vertex);
    for (uint32_t index : mesh.Indices()) _indices.push_back(first + index);
  }

  // The position on the surface, seen along the axis that the surface faces most.
  static Vec2 Flatten(const MeshVertex& vertex) {
    const Vec3 position = vertex.position,
               facing = {std::abs(vertex.normal.x), std::abs(vertex.normal.y), std::abs(vertex.normal.z)};
    // Ground is seen from above, and walls from the side. On a slope of exactly 45 degrees y isn't
    // greater, so it counts as a wall.
    if (facing.y > std::max(facing.x, facing.z)) return {position.x, position.z};
    return {facing.x > facing.z ? position.z : position.x, position.y};
  }

  // Scenery that is only seen from a certain box ("seenFrom": its lowest and its highest corner) needs no triangles
  // that face away from all of the box, and none that are thinner than "thinnest", in metres.
  void LeaveOutUnseen(const JsonNode& root) {
    const std::vector<JsonNode> corners = List(root, "seenFrom");
    // Without both corners everything stays, and "thinnest" has no effect either.
    if (corners.size() != 2) return;
    const Vec3 low = ToVector(corners[0].Elements()), high = ToVector(corners[1].Elements());
    const std::optional<JsonNode> thinnest = root.Find("thinnest");
    const float leastHeight = thinnest ? static_cast<float>(thinnest->AsDouble().value_or(0)) : 0;
    std::vector<uint32_t> indices, places(_vertices.size(), UINT32_MAX);
    std::vector<MeshVertex> vertices;
    for (size_t i = 0; i + 2 < _indices.size(); i += 3) {
      const MeshVertex &a = _vertices[_indices[i]], &b = _vertices[_indices[i + 1]], &c = _vertices[_indices[i + 2]];
      const Vec3 ab = b.position - a.position, ac = c.position - a.position, bc = c.position - b.position;
      // The doubled area divided by the longest side is the height on that side: sides of 3, 4 and
      // 5 give 12 / 5 = 2.4. The comparison below multiplies instead, so that a triangle shrunk to
      // a point causes no division by zero.
      const float doubleArea = Length(Cross(ab, ac)), longest = std::max({Length(ab), Length(ac), Length(bc)});
      const Vec3 normal = a.normal + b.normal + c.normal;
      // The corner of the box that lies furthest along the normal. If even this one isn't in front
      // of the triangle, no point of the box is. For ground at height 5 and a box from 0 to 2, it
      // lies at 2, below the ground, which is dropped. Only the sign counts, so the summed normal
      // needs no length of 1.
      const Vec3 furthest = {normal.x > 0 ? high.x : low.x, normal.y > 0 ? high.y : low.y,
                             normal.z > 0 ? high.z : low.z};
      if (doubleArea < leastHeight * longest || Dot(furthest - a.position, normal) <= 0) continue;
      for (size_t corner = i; corner < i + 3; ++corner) {
        // The new number of an old vertex, or UINT32_MAX as long as it has none. Corners that
        // shared a vertex still share it, and vertices without a remaining triangle are left
        // behind.
        uint32_t& place = places[_indices[corner]];
        if (place == UINT32_MAX) {
          place = static_cast<uint32_t>(vertices.size());
          vertices.push_back(_vertices[_indices[corner]]);
        }
        indices.push_back(place);
      }
    }
    _vertices = std::move(vertices);
    _indices = std::move(indices);
  }

  // No text means no colour, which is allowed. Text that can't be read as a colour stops the
  // import.
  static std::optional<Color> FindColor(const JsonNode& node, std::string_view name) {
    const std::string text = Text(node, name);
    if (text.empty()) return std::nullopt;
    const std::optional<Color> color = Color::Parse(text);
    if (!color) throw std::runtime_error(text + " is no colour");
    return color;
  }

  void Finish(const JsonNode& node, MeshVertex vertex) {
    if (const std::optional<Color> color = FindColor(node, "color")) vertex.color = ToColor32(*color);
    // Once the file has bones, each vertex that comes through here must name one of them.
    if (!_bones.empty()) {
      const std::string name = Text(node, "bone");
      const auto bone = std::ranges::find(_bones, name, &MeshBone::name);
      if (bone == _bones.end()) throw std::runtime_error("there is no bone " + name);
      // The number is kept in eight bits, so the bone must be among the first 256.
      vertex.bones[0] = static_cast<uint8_t>(bone - _bones.begin());
      vertex.weights[0] = 255;
    }
    _vertices.push_back(vertex);
  }

  void FindBoneBounds() {
    std::vector<bool> isUsed(_bones.size());
    for (const MeshVertex& vertex : _vertices) {
      if (_bones.empty()) break;
      MeshBone& bone = _bones[vertex.bones[0]];
      const Vec3 position = TransformPoint(bone.bind, vertex.position);
      // The first vertex of a bone starts the box. Joining it to the initial bounds would draw
      // those into the result. A bone without vertices keeps its initial bounds.
      bone.bounds = isUsed[vertex.bones[0]] ? Aabb{Min(bone.bounds.min, position), Max(bone.bounds.max, position)}
                                            : Aabb{position, position};
      isUsed[vertex.bones[0]] = true;
    }
  }

  std::vector<MeshVertex> _vertices;
  std::vector<uint32_t> _indices;
  std::vector<MeshBone> _bones;
};

}  // namespace

Bytes ImportMesh(std::string_view json) {
  const JsonTree tree(json);
  return MeshImport(tree.Root()).Pack();
}

}  // namespace importer
