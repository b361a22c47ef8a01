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

// The input of a renderer: one camera's view of the scene, sorted. Pointers are only valid during the call.

namespace engine {

class Material;
class RenderTexture;
class Texture;

// The order of passes within a picture. Features use numbers between these, or after them.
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
  Vec3 color;  // includes the intensity
  float indirect = 0;
  Vec3 position;  // for a directional light: the direction towards it, with range 0
  float range = 0;
  Vec3 direction;      // for a spot light
  float coneCos = -2;  // the cosine of half the cone's angle; -2: no cone
  LayerMask layers;
};

// A triangle list with one material.
struct DrawItem {
  static constexpr size_t kMostLights = 6;

  const Mesh* mesh = nullptr;  // null: the picture's own triangles
  const Material* material = nullptr;
  uint32_t firstIndex = 0;
  uint32_t indexCount = 0;
  uint32_t firstBone = 0;  // the index in the picture's bones, whose matrices convert from the mesh to world space
  uint32_t boneCount = 0;
  Mat4 matrix;  // from the mesh to world space, for items without bones
  float distance = 0;
  uint8_t layer = 0;
  bool receivesShadows = true;
  bool isInPicture = true;  // false: only casts shadows into the picture
  bool isCaster = false;
  uint8_t lightCount = 0;
  std::array<uint8_t, kMostLights> lights{};  // indices in the picture's lights
};

enum class PassKind : uint8_t { Items, Sky, FullScreen };
// Passes can mark the pixels that they draw, and draw each pixel only once; the next pass can leave out marked pixels.
// SetOnly marks pixels without drawing.
enum class PassMarks : uint8_t { Ignore, Set, SetOnly, DrawOutside };

// Some items of a picture in drawing order, as a range in CameraPicture::order.
struct ItemRange {
  uint32_t first = 0;
  uint32_t count = 0;
};

// One pass of a picture.
struct PicturePass {
  PassKind kind = PassKind::Items;
  int order = 0;
  std::string_view name;
  const Material* material = nullptr;  // for sky and full-screen passes; in other passes, replaces the items' materials
  ItemRange items;
  bool ignoresDepth = false;
  PassMarks marks = PassMarks::Ignore;
  std::optional<PictureView> view;  // replaces the picture's view
  std::string_view texture;         // full-screen passes write into the global texture with this name
};

struct CameraPicture {
  std::string_view name;                  // the name of the camera's object
  const RenderTexture* target = nullptr;  // null: the screen
  bool isFirst = true;                    // the first in a stack of cameras with the same target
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
  // The first light casts shadows if there are any casters.
  Mat4 shadowMatrix;  // from world space to -1 .. 1 in the shadow map
  float shadowDistance = 0;
  int shadowResolution = 0;
  ItemRange casters;

  std::vector<DrawItem> items;
  std::vector<uint32_t> order;
  std::vector<PicturePass> passes;  // in drawing order
  CanvasBatches canvases;           // drawn over all passes, with a depth test

  // The triangles that only exist for this picture, and the bones of all items.
  std::vector<MeshVertex> vertices;
  std::vector<uint32_t> indices;
  std::vector<Mat4> bones;

  std::span<const uint32_t> Order(const ItemRange& range) const {
    return std::span(order).subspan(range.first, range.count);
  }
};

}  // namespace engine
