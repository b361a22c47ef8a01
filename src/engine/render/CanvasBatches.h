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

// The pieces of canvases, combined into as few draw calls as possible: a piece is drawn together with earlier pieces of
// the same look, unless another piece overlaps between them.
struct CanvasBatches {
  struct Vertex {
    Vec3 position;  // in world space; for overlays in pixels
    Vec2 uv;
    Color32 color;
    float boldness;
    Vec2 place;  // the position in the canvas, for the mask
  };
  struct Draw {
    const Texture* texture;
    const Material* material;
    bool isMasked;
    Rect mask;
    Vec2 maskSoftness;
    uint32_t firstIndex;
    uint32_t indexCount;

    // The material's shader, or the default one for the texture.
    std::string Shader() const;
  };

  std::vector<Vertex> vertices;
  std::vector<uint32_t> indices;
  std::vector<Draw> draws;

  void Clear();
  // Adds a canvas on top of all previous ones.
  void Add(const CanvasPicture& canvas);

 private:
  // A piece during sorting. All pieces of a level can be drawn in any order.
  struct Sorted {
    const CanvasPiece* piece;
    Rect bounds;
    uint32_t look;  // an index in _looks
    uint32_t level;
  };

  void Sort(const CanvasPicture& canvas);
  void Write(const CanvasPiece& piece, const Mat4& matrix);

  // Members in order to reuse their memory.
  std::vector<Sorted> _sorted;
  std::vector<const CanvasPiece*> _looks;
  std::vector<std::vector<uint32_t>> _cells;  // the pieces in each cell of a grid over the canvas
};

}  // namespace engine
