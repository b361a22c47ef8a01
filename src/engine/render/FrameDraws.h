#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Types.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"

namespace engine {

struct DrawFlags {
  bool castShadows = true;
  bool receiveShadows = true;
};

// Draws a mesh in all pictures of this frame, without a scene object.
void DrawMesh(AssetRef<Mesh> mesh, AssetRef<Material> material, const Mat4& matrix, int layer = 0,
              DrawFlags flags = {});

// The requests of DrawMesh and DrawDebugLine. They are removed after the frame.
struct FrameDraws {
  struct MeshDraw {
    AssetRef<Mesh> mesh;
    AssetRef<Material> material;
    Mat4 matrix;
    int layer;
    DrawFlags flags;
  };
  struct Line {
    Vec3 from;
    Vec3 to;
    Color color;
    double until;  // FrameClock::Time
  };

  static FrameDraws& Get();
  void EndFrame();

  std::vector<MeshDraw> meshes;
  std::vector<Line> lines;
};

}  // namespace engine
