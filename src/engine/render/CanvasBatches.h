#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Types.h"

namespace engine {

class CanvasPicture;
class Material;
class Texture;
struct CanvasPiece;

// The pieces of canvases, gathered into as few draws as their overlapping allows: a piece joins those before it that
// look alike, unless something else lies between them.
struct CanvasBatches {
  struct Vertex {
    Vec3 position;  // in the world, of overlays in pixels
    Vec2 uv;
    Color32 color;
    float boldness;
    Vec2 place;  // in the canvas, for the mask
  };
  struct Draw {
    const Texture* texture;
    const Material* material;
    bool isMasked;
    Rect mask;
    Vec2 maskSoftness;
    uint32_t firstIndex;
    uint32_t indexCount;

    // The material's, else the usual one for the texture.
    std::string Shader() const;
  };

  std::vector<Vertex> vertices;
  std::vector<uint32_t> indices;
  std::vector<Draw> draws;

  void Clear();
  // Over all that is there already.
  void Add(const CanvasPicture& canvas);

 private:
  // A piece while it looks for its place: all of one level can be drawn in any order.
  struct Sorted {
    const CanvasPiece* piece;
    Rect bounds;
    uint32_t look;  // a place in _looks
    uint32_t level;
  };

  void Sort(const CanvasPicture& canvas);
  void Write(const CanvasPiece& piece, const Mat4& matrix);

  // Kept for their memory.
  std::vector<Sorted> _sorted;
  std::vector<const CanvasPiece*> _looks;
  std::vector<std::vector<uint32_t>> _cells;  // which pieces lie in each field of a grid over the canvas
};

}  // namespace engine
