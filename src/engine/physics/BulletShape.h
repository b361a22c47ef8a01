#pragma once

#include <memory>
#include <vector>

#include "engine/math/Types.h"
#include "engine/physics/ColliderShape.h"

class btCollisionShape;

namespace engine {

// A collider's shape in the format of the solver, with the centre of mass as its origin. The collider's mesh has to
// outlive this object.
class BulletShape {
 public:
  // A mesh of a dynamic body is replaced by its convex hull.
  BulletShape(const ColliderShape& shape, Vec3 massCenter, bool isDynamic);
  ~BulletShape();

  btCollisionShape& Root() const { return *_pieces.back(); }

 private:
  struct Placed;

  void Add(const ColliderShape& shape, const Pose& pose, bool isDynamic, std::vector<Placed>& placed);

  std::vector<std::unique_ptr<btCollisionShape>> _pieces;  // the whole shape comes last
};

}  // namespace engine
