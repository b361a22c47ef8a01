#pragma once

#include <array>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/math/Color.h"
#include "engine/math/Types.h"
#include "engine/render/DeviceSlot.h"

namespace engine {

class ByteWriter;

struct MeshVertex {
  Vec3 position;
  Vec3 normal = {0, 1, 0};
  Vec2 uv;
  Color32 color;
  std::array<uint8_t, 4> bones{};    // indices in Mesh::Bones
  std::array<uint8_t, 4> weights{};  // their sum is 255 for skinned meshes
};

// A part of a mesh with its own material.
struct MeshPart {
  uint32_t firstIndex = 0;
  uint32_t indexCount = 0;
};

struct MeshBone {
  std::string name;  // the name of the scene object that moves the bone
  Mat4 bind;         // from the mesh to the bone's space, in the original pose
  Aabb bounds;       // the bounds of the moved vertices, in the bone's space
};

// Triangles, visible from the side on which their corners are clockwise. The addresses "Builtin/Box", "Builtin/Sphere",
// "Builtin/Capsule", "Builtin/Cylinder" and "Builtin/Plane" are shapes of 1 m (the capsule and the cylinder are 2 m
// high, the plane is 10 m wide and faces up); other addresses are packed files. Without a graphics card only bounds and
// bones are loaded.
class Mesh final : public Asset {
 public:
  ENGINE_TYPE(Mesh)
  static constexpr size_t kMostBones = 64;

  Mesh() = default;
  // Makes a mesh with a single part.
  Mesh(std::vector<MeshVertex> vertices, std::vector<uint32_t> indices);
  ~Mesh() override;

  // Throws for an index or a part out of range. Without `parts`, makes a single part.
  void Set(std::vector<MeshVertex> vertices, std::vector<uint32_t> indices, std::vector<MeshPart> parts = {});
  void SetBones(std::vector<MeshBone> bones);
  // Sets every normal to the mean of the normals of its triangles.
  void CalculateNormals();

  const Aabb& Bounds() const { return _bounds; }
  const std::vector<MeshPart>& Parts() const { return _parts; }
  const std::vector<MeshBone>& Bones() const { return _bones; }
  const std::vector<MeshVertex>& Vertices() const { return _vertices; }
  const std::vector<uint32_t>& Indices() const { return _indices; }

  // Writes the format of packed files, for tools.
  void Write(ByteWriter& w) const;
  // Reads a packed file, or a built-in shape by its address. Without `wholly`, doesn't read the triangles.
  void Read(AssetFile& file, bool wholly);

  // --- For renderers
  uint32_t Version() const { return _version; }
  DeviceSlot& Device() const { return _device; }

 protected:
  void Read(AssetFile& file) override;
  void Finish(AssetNeeds& needs) override;

 private:
  Aabb _bounds;
  std::vector<MeshPart> _parts;
  std::vector<MeshBone> _bones;
  std::vector<MeshVertex> _vertices;
  std::vector<uint32_t> _indices;
  uint32_t _version = 1;
  mutable DeviceSlot _device;
};

}  // namespace engine
