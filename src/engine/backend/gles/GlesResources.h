#pragma once

#include <cstdint>
#include <memory>

#include "engine/backend/gles/GlObject.h"

namespace engine {

class Mesh;
class RenderTexture;
class Texture;
struct CanvasBatches;
struct MeshVertex;

// Vertices and indices on the card, ready to be drawn.
struct GlesGeometry {
  explicit GlesGeometry(const std::shared_ptr<GlTrash>& trash)
      : array(GlKind::VertexArray, trash), vertices(GlKind::Buffer, trash), indices(GlKind::Buffer, trash) {}

  GlObject array;
  GlObject vertices;
  GlObject indices;
};

// The card's copies of textures and meshes, made and renewed when they are asked for.
class GlesResources {
 public:
  GlesResources();

  // Frees what the owners of copies let go.
  void Tidy() { _trash->Empty(); }
  const std::shared_ptr<GlTrash>& Trash() const { return _trash; }

  // The name of the texture, null gives a white one. For render textures what was drawn last.
  uint32_t Get(const Texture* texture);
  // The framebuffer that draws into the texture.
  uint32_t Framebuffer(const RenderTexture& texture);
  const GlesGeometry& Get(const Mesh& mesh);

  // Data that lives for one picture: its own triangles, and canvases.
  void StreamTriangles(const std::vector<MeshVertex>& vertices, const std::vector<uint32_t>& indices);
  const GlesGeometry& Triangles() const { return _triangles; }
  const GlesGeometry& Stream(const CanvasBatches& canvases);

 private:
  struct TextureCopy;

  std::shared_ptr<TextureCopy> Copy(const Texture& texture);

  std::shared_ptr<GlTrash> _trash;
  GlObject _white;
  GlesGeometry _triangles;
  GlesGeometry _canvases;
};

}  // namespace engine
