#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/math/Types.h"

class dtNavMesh;

namespace engine {

// The type of a ground. In searches, a sum of the allowed types.
enum class NavArea : int32_t {
  Walkable = 1,
  NotWalkable = 2,
  Jump = 4,
  Crouch = 8,
  Ladder = 16,
  DoorUnlocked = 32,
  DoorLocked = 64  // also rooms behind locked doors, which only players enter
};
void Describe(TypeBuilder<NavArea>& t);
constexpr int32_t kAllNavAreas = -1;

// A type of agent. Each type has a mesh of its own.
struct NavAgent {
  ENGINE_RECORD(NavAgent)
  float radius = 0.3f;
  float height = 1.8f;
  float maxSlope = 45;  // in degrees
  float maxStep = 0.4f;
};

// A point on the mesh of one agent type.
struct NavPoint {
  bool valid = false;
  int agent = 0;
  uint32_t polygon = 0;
  Vec3 position;
  Vec3 normal;  // only set by NearestWithin

  explicit operator bool() const { return valid; }
};

struct NavTriangles {
  std::vector<Vec3> vertices;
  std::vector<uint32_t> indices;  // three per triangle, clockwise from above
};

// The ground on which bots can walk. NavBuilder makes it, and it is loaded with the map. An agent type is an index in
// Agents(); an unknown one means 0. Main thread only.
class NavMesh {
 public:
  // Null for damaged data, and for another version.
  static std::unique_ptr<NavMesh> Load(std::span<const uint8_t> bytes);
  ~NavMesh();

  std::span<const NavAgent> Agents() const { return _agents; }
  int AgentType(int index) const;

  // The mesh for the first agent type.
  NavTriangles Triangles() const;

  // The nearest point of the allowed areas. Invalid when there is none in the box around `point`.
  NavPoint Nearest(Vec3 point, Vec3 halfSize, int agent = 0, int32_t areas = kAllNavAreas) const;
  // The nearest point within a distance, with the ground's normal.
  NavPoint NearestWithin(Vec3 point, float distance, int agent = 0, int32_t areas = kAllNavAreas) const;

  // Whether an agent can walk from one point to the other in a straight line.
  bool LeadsStraight(const NavPoint& from, const NavPoint& to) const;

  // Turns the DoorUnlocked ground that touches the box into DoorLocked ground, or back, for all agent types.
  void SetDoorsLocked(const Aabb& box, bool areLocked);

 private:
  friend class PathSearch;
  struct Mesh;

  NavMesh();
  const dtNavMesh& MeshOf(int agent) const;

  std::vector<NavAgent> _agents;
  std::vector<std::unique_ptr<Mesh>> _meshes;
};

}  // namespace engine
