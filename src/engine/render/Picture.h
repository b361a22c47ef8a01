#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Types.h"
#include "engine/render/CanvasBatches.h"
#include "engine/render/LayerMask.h"
#include "engine/render/Mesh.h"

// What a renderer gets to draw: one camera's view of the scene, sorted. Pointers are good during the call only.

namespace engine {

class Material;
class RenderTexture;
class Texture;

// Where passes stand in the order of a picture. Features choose numbers between or after these.
struct PassOrder {
  static constexpr int kOpaque = 250;
  static constexpr int kAfterOpaque = 300;
  static constexpr int kSky = 350;
  static constexpr int kTransparent = 450;
  static constexpr int kAfterTransparent = 500;
  static constexpr int kPost = 600;
};

struct PictureView {
  Mat4 view;
  Mat4 projection;
  Vec3 position;
};

struct PictureLight {
  Vec3 color;  // intensity included
  float indirect = 0;
  Vec3 position;  // of a directional one: the direction towards it, and range 0
  float range = 0;
  Vec3 direction;      // of a spot light's cone
  float coneCos = -2;  // of half its angle; -2: no cone
  LayerMask layers;
};

// Triangles with one material.
struct DrawItem {
  static constexpr size_t kMostLights = 6;

  const Mesh* mesh = nullptr;  // null: the picture's own triangles
  const Material* material = nullptr;
  uint32_t firstIndex = 0;
  uint32_t indexCount = 0;
  uint32_t firstBone = 0;  // in the picture's bones; their matrices lead from the mesh to the world
  uint32_t boneCount = 0;
  Mat4 matrix;  // from the mesh to the world, unless there are bones
  float distance = 0;
  uint8_t layer = 0;
  bool receivesShadows = true;
  bool isInPicture = true;  // else it only casts shadows into it
  bool isCaster = false;
  uint8_t lightCount = 0;
  std::array<uint8_t, kMostLights> lights{};  // in the picture's lights
};

enum class PassKind : uint8_t { Items, Sky, FullScreen };
// Passes can mark the pixels that they draw, each of these only once, for the next one to spare them. SetOnly marks
// without drawing.
enum class PassMarks : uint8_t { Ignore, Set, SetOnly, DrawOutside };

// Some of a picture's items, in drawing order: places in CameraPicture::order.
struct ItemRange {
  uint32_t first = 0;
  uint32_t count = 0;
};

// One step of a picture.
struct PicturePass {
  PassKind kind = PassKind::Items;
  int order = 0;
  std::string_view name;
  const Material* material = nullptr;  // of sky and full-screen passes; for items: in place of their own
  ItemRange items;
  bool ignoresDepth = false;
  PassMarks marks = PassMarks::Ignore;
  std::optional<PictureView> view;  // another one than the picture's
  std::string_view texture;         // full-screen passes write into the global texture of that name instead
};

struct CameraPicture {
  std::string_view name;                  // of the camera's object
  const RenderTexture* target = nullptr;  // null: the screen
  bool isFirst = true;                    // of a stack of cameras that share the target
  bool isLast = true;
  float renderScale = 1;
  bool clearsColor = true;
  Color clearColor;
  PictureView view;

  bool hasFog = false;
  Color fogColor;
  float fogStart = 0;
  float fogEnd = 0;
  Color ambient;

  std::vector<PictureLight> lights;
  // The first light casts shadows when there are casters.
  Mat4 shadowMatrix;  // from the world to -1 .. 1 in the shadow map
  float shadowDistance = 0;
  int shadowResolution = 0;
  ItemRange casters;

  std::vector<DrawItem> items;
  std::vector<uint32_t> order;
  std::vector<PicturePass> passes;  // in order
  CanvasBatches canvases;           // over all passes, tested against the depth

  // Triangles that exist for this picture only, and the bones of all items.
  std::vector<MeshVertex> vertices;
  std::vector<uint32_t> indices;
  std::vector<Mat4> bones;

  std::span<const uint32_t> Order(const ItemRange& range) const {
    return std::span(order).subspan(range.first, range.count);
  }
};

}  // namespace engine
