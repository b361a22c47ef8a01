/*
 * Holds the triangles of a mesh, checks them, and writes and reads them as packed files. Whatever
 * way full geometry comes in, it passes through Set, which refuses bad indices and derives the
 * bounds. Reading has a short form for when nothing is drawn, which takes parts, bones and bounds
 * from the header and leaves vertices and indices alone. Write and Read have to agree on the order
 * of every field.
 */
#include "engine/render/Mesh.h"

#include "engine/assets/PackedContent.h"
#include "engine/base/Error.h"
#include "engine/math/Vector.h"
#include "engine/render/IRenderer.h"
#include "engine/render/MeshShapes.h"
#include "engine/serial/Bytes.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void Mesh::Describe(TypeBuilder<Mesh>& t) {
  t.Base<Asset>();
}

Mesh::Mesh(std::vector<MeshVertex> vertices, std::vector<uint32_t> indices) {
  Set(std::move(vertices), std::move(indices));
}
Mesh::~Mesh() = default;

// Checks everything before the first assignment, so the mesh stays as it was if this throws.
void Mesh::Set(std::vector<MeshVertex> vertices, std::vector<uint32_t> indices, std::vector<MeshPart> parts) {
  if (parts.empty()) parts.push_back({0, static_cast<uint32_t>(indices.size())});
  for (uint32_t index : indices)
    if (index >= vertices.size()) throw Argument("the mesh has no vertex " + std::to_string(index));
  // Compares by subtraction because the sum could wrap around: firstIndex 6 plus indexCount
  // 4294967295 would give 5 and pass.
  for (const MeshPart& part : parts)
    if (part.firstIndex > indices.size() || part.indexCount > indices.size() - part.firstIndex)
      throw Argument("a part of the mesh is out of range");
  _vertices = std::move(vertices);
  _indices = std::move(indices);
  _parts = std::move(parts);
  _bounds = {};
  // Starts from a real vertex; starting from zeros would stretch the bounds to the origin.
  if (!_vertices.empty()) _bounds = {_vertices[0].position, _vertices[0].position};
  for (const MeshVertex& vertex : _vertices)
    _bounds = {Min(_bounds.min, vertex.position), Max(_bounds.max, vertex.position)};
  ++_version;
}

// Checks against the present vertices, so call Set first. All four bone indices of a vertex must
// be in range, even those with weight 0. An empty list removes the bones.
void Mesh::SetBones(std::vector<MeshBone> bones) {
  if (bones.size() > kMostBones) throw Argument("the mesh has more than 64 bones");
  for (const MeshVertex& vertex : _vertices)
    for (size_t i = 0; i < 4; ++i)
      if (!bones.empty() && vertex.bones[i] >= bones.size()) throw Argument("the mesh has too few bones");
  _bones = std::move(bones);
}

void Mesh::CalculateNormals() {
  // The normals serve as sums below, so the old ones have to go first.
  for (MeshVertex& vertex : _vertices) vertex.normal = {};
  for (size_t i = 0; i + 2 < _indices.size(); i += 3) {
    MeshVertex *a = &_vertices[_indices[i]], *b = &_vertices[_indices[i + 1]], *c = &_vertices[_indices[i + 2]];
    // The cross product is twice as long as the triangle's area: large triangles count more.
    const Vec3 normal = Cross(b->position - a->position, c->position - a->position);
    for (MeshVertex* vertex : {a, b, c}) vertex->normal += normal;
  }
  // A vertex without triangles still has a zero sum here, which has no direction.
  for (MeshVertex& vertex : _vertices) vertex.normal = NormalizeOrZero(vertex.normal);
  ++_version;
}

// --- Files
// A file holds the numbers of vertices, indices, parts and bones, the bounds, the bones, the parts; then vertices and
// indices as they lie in memory.

namespace {

static_assert(sizeof(MeshVertex) == 44 && std::is_trivially_copyable_v<MeshVertex>, "files hold them as they are");

constexpr uint32_t kMostVertices = 4'000'000;
constexpr uint32_t kMostParts = 256;
constexpr size_t kCountBytes = PackedStart::kBytes + 16;
constexpr size_t kNameBytes = 64;
constexpr size_t kBoneBytes = kNameBytes + sizeof(Mat4) + sizeof(Aabb);
// The size of the largest possible header. Reading this much is enough for everything before the
// vertices.
constexpr size_t kMostHeaderBytes =
    kCountBytes + sizeof(Aabb) + Mesh::kMostBones * kBoneBytes + kMostParts * sizeof(MeshPart);

template <class T>
std::span<const uint8_t> BytesOfAll(const std::vector<T>& values) {
  return {reinterpret_cast<const uint8_t*>(values.data()), values.size() * sizeof(T)};
}
template <class T>
void Get(ByteReader& r, T& value) {
  // With too few bytes left, the value stays as it is; Mesh::Read asks Failed() once after all
  // reads.
  const std::span<const uint8_t> bytes = r.Raw(sizeof(T));
  if (!bytes.empty()) std::memcpy(static_cast<void*>(&value), bytes.data(), sizeof(T));
}
template <class T>
std::vector<T> GetAll(ByteReader& r, size_t count) {
  // The vector gets its size from the bytes received, not from the count in the file.
  const std::span<const uint8_t> bytes = r.Raw(count * sizeof(T));
  std::vector<T> values(bytes.size() / sizeof(T));
  if (!bytes.empty()) std::memcpy(static_cast<void*>(values.data()), bytes.data(), bytes.size());
  return values;
}
template <class T>
void Put(ByteWriter& w, const T& value) {
  w.Raw({reinterpret_cast<const uint8_t*>(&value), sizeof(T)});
}

}  // namespace

void Mesh::Write(ByteWriter& w) const {
  PackedStart::Write(w, PackedKind::Mesh);
  for (size_t count : {_vertices.size(), _indices.size(), _parts.size(), _bones.size()})
    w.U32(static_cast<uint32_t>(count));
  Put(w, _bounds);
  for (const MeshBone& bone : _bones) {
    // Names take 64 bytes, filled up with zeros. At most 63 characters are copied, so a zero
    // always follows; longer names are cut.
    std::array<char, kNameBytes> name{};
    bone.name.copy(name.data(), kNameBytes - 1);
    Put(w, name);
    Put(w, bone.bind);
    Put(w, bone.bounds);
  }
  // Parts come before the vertices, so that they are in the first kMostHeaderBytes.
  w.Raw(BytesOfAll(_parts));
  w.Raw(BytesOfAll(_vertices));
  w.Raw(BytesOfAll(_indices));
}

void Mesh::Read(AssetFile& file) {
  Read(file, IRenderer::IsAnyDrawing());
}

void Mesh::Read(AssetFile& file, bool wholly) {
  // Built-in shapes are made whole even without `wholly`, and no file is read for them.
  if (MakeShape(file.Address(), *this)) return;
  const std::vector<uint8_t> bytes = wholly ? file.Bytes() : file.First(kMostHeaderBytes);
  ByteReader r(bytes);
  PackedStart::Read(r, PackedKind::Mesh);
  const uint32_t vertexCount = r.U32(), indexCount = r.U32(), partCount = r.U32(), boneCount = r.U32();
  // The limits keep the sizes computed below small: 4,000,000 vertices of 44 bytes are 176 MB.
  if (vertexCount > kMostVertices || indexCount > kMostVertices * 3 || partCount > kMostParts || boneCount > kMostBones)
    throw std::runtime_error("the mesh's header is out of range");
  Aabb bounds;
  Get(r, bounds);
  std::vector<MeshBone> bones(boneCount);
  for (MeshBone& bone : bones) {
    std::array<char, kNameBytes> name{};
    Get(r, name);
    name.back() = 0;
    bone.name = name.data();
    Get(r, bone.bind);
    Get(r, bone.bounds);
  }
  std::vector<MeshPart> parts = GetAll<MeshPart>(r, partCount);
  if (wholly) {
    std::vector<MeshVertex> vertices = GetAll<MeshVertex>(r, vertexCount);
    std::vector<uint32_t> indices = GetAll<uint32_t>(r, indexCount);
    if (r.Failed()) throw std::runtime_error("the mesh is cut off");
    // Set computes the bounds anew, so those of the file aren't used here. It must come before
    // SetBones, which checks the bone indices of the new vertices.
    Set(std::move(vertices), std::move(indices), std::move(parts));
    SetBones(std::move(bones));
  } else {
    if (r.Failed()) throw std::runtime_error("the mesh is cut off");
    // Set can't be used here: without indices it would refuse the parts, and without vertices it
    // would reset the bounds.
    _parts = std::move(parts);
    _bones = std::move(bones);
    _bounds = bounds;
  }
}

void Mesh::Finish(AssetNeeds& needs) {
  // Postpones finishing if the renderer's Prepare returns false.
  if (!IRenderer::Current().Prepare(*this)) needs.Postpone();
}

}  // namespace engine
