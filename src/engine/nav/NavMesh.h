#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/math/Types.h"

class dtNavMesh;

namespace engine {

// What ground is, and in a search which grounds are allowed, as a sum.
enum class NavArea : int32_t {
  Walkable = 1,
  NotWalkable = 2,
  Jump = 4,
  Crouch = 8,
  Ladder = 16,
  DoorUnlocked = 32,
  DoorLocked = 64
};
void Describe(TypeBuilder<NavArea>& t);
constexpr int32_t kAllNavAreas = -1;

// A kind of walker. Each has a mesh of its own.
struct NavAgent {
  ENGINE_RECORD(NavAgent)
  float radius = 0.3f;
  float height = 1.8f;
  float maxSlope = 45;  // degrees
  float maxStep = 0.4f;
};

// A place on the mesh of one agent.
struct NavPoint {
  bool valid = false;
  int agent = 0;
  uint32_t polygon = 0;
  Vec3 position;
  Vec3 normal;  // only from NearestWithin

  explicit operator bool() const { return valid; }
};

struct NavTriangles {
  std::vector<Vec3> vertices;
  std::vector<uint32_t> indices;  // three each, clockwise from above
};

// The ground that bots can walk on, made by NavBuilder and loaded with the map. An agent type is an index into
// Agents(); an unknown one counts as 0. Questions come from the main thread.
class NavMesh {
 public:
  // Null when the bytes are damaged or of another version.
  static std::unique_ptr<NavMesh> Load(std::span<const uint8_t> bytes);
  ~NavMesh();

  std::span<const NavAgent> Agents() const { return _agents; }
  int AgentType(int index) const;

  // The mesh of the first agent.
  NavTriangles Triangles() const;

  // The nearest point of the allowed areas, valid only inside the box around `point`.
  NavPoint Nearest(Vec3 point, Vec3 halfSize, int agent = 0, int32_t areas = kAllNavAreas) const;
  // The same within a ball, with the ground's normal.
  NavPoint NearestWithin(Vec3 point, float distance, int agent = 0, int32_t areas = kAllNavAreas) const;

 private:
  friend class PathSearch;
  struct Mesh;

  NavMesh();
  const dtNavMesh& MeshOf(int agent) const;

  std::vector<NavAgent> _agents;
  std::vector<std::unique_ptr<Mesh>> _meshes;
};

}  // namespace engine
