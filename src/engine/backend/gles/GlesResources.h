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

// Vertices and indices in the memory of the graphics card.
struct GlesGeometry {
  explicit GlesGeometry(const std::shared_ptr<GlTrash>& trash)
      : array(GlKind::VertexArray, trash), vertices(GlKind::Buffer, trash), indices(GlKind::Buffer, trash) {}

  GlObject array;
  GlObject vertices;
  GlObject indices;
};

// Copies of textures and meshes on the graphics card, made and updated on demand.
class GlesResources {
 public:
  GlesResources();

  // Frees the copies of destroyed textures and meshes.
  void Tidy() { _trash->Empty(); }
  const std::shared_ptr<GlTrash>& Trash() const { return _trash; }

  // The OpenGL name of the texture; for null, a white one. For render textures, the last drawn content.
  uint32_t Get(const Texture* texture);
  // The framebuffer for drawing into the texture.
  uint32_t Framebuffer(const RenderTexture& texture);
  const GlesGeometry& Get(const Mesh& mesh);

  // Data for a single picture: its triangles, and canvases.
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
