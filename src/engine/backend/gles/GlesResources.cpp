/*
 * Uploads textures and meshes when they are asked for, and stores each copy in the DeviceSlot of
 * its object. A copy is reused while its version matches and it belongs to this renderer, which is
 * recognized by its GlTrash. Triangles and canvases of a single picture have no slot: they go into
 * two geometries that are filled anew each time. Several functions here rely on the vertex array
 * or texture that the step before them left bound.
 */
#include "engine/backend/gles/GlesResources.h"

#include <cstddef>

#include <GLES3/gl3.h>

#include "engine/render/CanvasBatches.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderTexture.h"

namespace engine {

namespace {

// With a buffer bound, OpenGL takes this pointer argument as an offset in bytes from the buffer's
// start.
const void* At(size_t offset) {
  return reinterpret_cast<const void*>(offset);
}

// The attributes' numbers are those of Common.glsl.
void DescribeMeshVertices() {
  // The vertex array and its vertex buffer have to be bound already, because each attribute
  // remembers the buffer bound at the time of the call.
  constexpr GLsizei kSize = sizeof(MeshVertex);
  for (GLuint place = 0; place < 6; ++place) glEnableVertexAttribArray(place);
  glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, kSize, At(offsetof(MeshVertex, position)));
  glVertexAttribPointer(1, 3, GL_FLOAT, GL_FALSE, kSize, At(offsetof(MeshVertex, normal)));
  glVertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, kSize, At(offsetof(MeshVertex, uv)));
  glVertexAttribPointer(3, 4, GL_UNSIGNED_BYTE, GL_TRUE, kSize, At(offsetof(MeshVertex, color)));
  glVertexAttribIPointer(4, 4, GL_UNSIGNED_BYTE, kSize, At(offsetof(MeshVertex, bones)));
  glVertexAttribPointer(5, 4, GL_UNSIGNED_BYTE, GL_TRUE, kSize, At(offsetof(MeshVertex, weights)));
}

void DescribeCanvasVertices() {
  using Vertex = CanvasBatches::Vertex;
  constexpr GLsizei kSize = sizeof(Vertex);
  // Position, uv and color have the same numbers as in meshes. Numbers 6 and 7 exist only for
  // canvases.
  for (GLuint place : {0, 2, 3, 6, 7}) glEnableVertexAttribArray(place);
  glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, kSize, At(offsetof(Vertex, position)));
  glVertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, kSize, At(offsetof(Vertex, uv)));
  glVertexAttribPointer(3, 4, GL_UNSIGNED_BYTE, GL_TRUE, kSize, At(offsetof(Vertex, color)));
  glVertexAttribPointer(6, 1, GL_FLOAT, GL_FALSE, kSize, At(offsetof(Vertex, boldness)));
  glVertexAttribPointer(7, 2, GL_FLOAT, GL_FALSE, kSize, At(offsetof(Vertex, place)));
}

template <class V>
void Fill(const GlesGeometry& to, const std::vector<V>& vertices, const std::vector<uint32_t>& indices, GLenum usage) {
  // The array comes first because it records which index buffer is bound. Everything stays bound
  // afterwards, which Get needs for describing a mesh.
  glBindVertexArray(to.array);
  glBindBuffer(GL_ARRAY_BUFFER, to.vertices);
  // Replaces the whole storage instead of writing into it, so the size may differ each time and
  // draws already issued keep their old data.
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size() * sizeof(V)), vertices.data(), usage);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, to.indices);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * 4), indices.data(), usage);
}

// Sets filters and edges of the bound texture.
void SetSampling(const Texture& texture, bool hasMips) {
  const GLint edge = texture.IsRepeated() ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  const GLint filter = texture.IsSmooth() ? GL_LINEAR : GL_NEAREST;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, edge);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, edge);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
  // Mips matter only when a texture is shrunk, so the filter for enlarging never names them.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, hasMips ? GL_LINEAR_MIPMAP_LINEAR : filter);
}

}  // namespace

// What a texture's DeviceSlot holds. Sharing ownership of the trash also keeps its address from
// being reused, so comparing the pointers can't mistake one renderer for another.
struct GlesResources::TextureCopy {
  explicit TextureCopy(const std::shared_ptr<GlTrash>& trash) : owner(trash), texture(GlKind::Texture, trash) {}

  std::shared_ptr<GlTrash> owner;  // tells a renderer whether it made the copy
  GlObject texture;
  GlObject framebuffer;  // only for render textures
};

GlesResources::GlesResources()
    : _trash(std::make_shared<GlTrash>()), _white(GlKind::Texture, _trash), _triangles(_trash), _canvases(_trash) {
  const uint32_t white = 0xFFFFFFFF;
  glBindTexture(GL_TEXTURE_2D, _white);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &white);
  // The default filter expects mips. With a single level the texture would be incomplete and
  // wouldn't be sampled as white.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
  // Rows of alpha textures have one byte a pixel. At a width of 5, the default alignment of 4
  // would read 8 bytes for each row.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  // The layout is described once, as Fill later replaces only the contents of the same buffers.
  for (const auto& [geometry, describe] :
       {std::pair(&_triangles, &DescribeMeshVertices), std::pair(&_canvases, &DescribeCanvasVertices)}) {
    glBindVertexArray(geometry->array);
    glBindBuffer(GL_ARRAY_BUFFER, geometry->vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, geometry->indices);
    describe();
  }
}

// --- Textures

std::shared_ptr<GlesResources::TextureCopy> GlesResources::Copy(const Texture& texture) {
  DeviceSlot& slot = texture.Device();
  auto copy = std::static_pointer_cast<TextureCopy>(slot.copy);
  // A copy from another renderer counts as missing, since its names belong to that renderer's
  // objects.
  const bool isNew = !copy || copy->owner != _trash;
  if (!isNew && slot.version == texture.Version()) return copy;

  const int width = texture.Width(), height = texture.Height();
  const bool isAlpha = texture.Format() == TextureFormat::Alpha;
  const GLenum format = isAlpha ? GL_RED : GL_RGBA;
  const uint8_t* pixels = texture.Pixels().data();
  std::pair<int, int> rows = texture.TakeChangedRows();
  if (isNew) {
    copy = std::make_shared<TextureCopy>(_trash);
    slot.copy = copy;
    const bool hasMips = !texture.Address().empty() && texture.IsSmooth() && pixels;
    glBindTexture(GL_TEXTURE_2D, copy->texture);
    // Counts the levels down to a single pixel: for 300 by 100, bit_width(300) is 9, for the
    // widths 300, 150, 75, 37, 18, 9, 4, 2 and 1.
    const int levels = hasMips ? static_cast<int>(std::bit_width(static_cast<unsigned>(std::max(width, height)))) : 1;
    glTexStorage2D(GL_TEXTURE_2D, levels, isAlpha ? GL_R8 : GL_RGBA8, width, height);
    SetSampling(texture, hasMips);
    // The only channel is stored as red, but shaders shall see white with that alpha: a byte of
    // 255 reads as (1, 1, 1, 1), and 0 as (1, 1, 1, 0).
    if (isAlpha) {
      for (GLenum part : {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B})
        glTexParameteri(GL_TEXTURE_2D, part, GL_ONE);
      glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_RED);
    }
    // New storage has no contents yet, so all rows are sent, whatever had changed.
    rows = {0, height};
  } else {
    glBindTexture(GL_TEXTURE_2D, copy->texture);
  }
  // Without pixels, as for a texture that is only drawn into, the storage stays as it is.
  if (pixels && rows.second > rows.first) {
    // For the rows 10 to 14 of an alpha texture 256 wide, the upload starts at byte 2560 and
    // covers four rows; the end is exclusive.
    const size_t start = static_cast<size_t>(rows.first) * static_cast<size_t>(width * texture.BytesPerPixel());
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, rows.first, width, rows.second - rows.first, format, GL_UNSIGNED_BYTE,
                    pixels + start);
    // The smaller levels derive from the largest, so they are computed again after each upload,
    // even of a few rows.
    if (!texture.Address().empty() && texture.IsSmooth()) glGenerateMipmap(GL_TEXTURE_2D);
    texture.DropPixels();
  }
  slot.version = texture.Version();
  return copy;
}

uint32_t GlesResources::Get(const Texture* texture) {
  // White leaves a color unchanged when multiplied, so materials without a texture need no shader
  // of their own.
  return texture ? Copy(*texture)->texture : _white;
}

uint32_t GlesResources::Framebuffer(const RenderTexture& texture) {
  const std::shared_ptr<TextureCopy> copy = Copy(texture);
  // Made on first use, as most textures are never drawn into. Only that first call leaves the
  // framebuffer bound, so callers bind the result themselves.
  if (!copy->framebuffer) {
    copy->framebuffer = GlObject(GlKind::Framebuffer, _trash);
    glBindFramebuffer(GL_FRAMEBUFFER, copy->framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, copy->texture, 0);
  }
  return copy->framebuffer;
}

// --- Meshes

namespace {

// What a mesh's DeviceSlot holds, with the owner serving the same purpose as in TextureCopy.
struct MeshCopy {
  explicit MeshCopy(const std::shared_ptr<GlTrash>& trash) : owner(trash), geometry(trash) {}

  std::shared_ptr<GlTrash> owner;
  GlesGeometry geometry;
};

}  // namespace

// A changed mesh refills the buffers of its existing copy, so the names stay the same. The slot
// shares ownership of the copy, which keeps the returned reference valid after the local pointer
// is gone.
const GlesGeometry& GlesResources::Get(const Mesh& mesh) {
  DeviceSlot& slot = mesh.Device();
  auto copy = std::static_pointer_cast<MeshCopy>(slot.copy);
  const bool isNew = !copy || copy->owner != _trash;
  if (isNew) {
    copy = std::make_shared<MeshCopy>(_trash);
    slot.copy = copy;
  }
  if (isNew || slot.version != mesh.Version()) {
    Fill(copy->geometry, mesh.Vertices(), mesh.Indices(), GL_STATIC_DRAW);
    DescribeMeshVertices();
    slot.version = mesh.Version();
  }
  return copy->geometry;
}

void GlesResources::StreamTriangles(const std::vector<MeshVertex>& vertices, const std::vector<uint32_t>& indices) {
  Fill(_triangles, vertices, indices, GL_STREAM_DRAW);
}
// Each call overwrites the canvases of the one before, so they have to be drawn before the next
// call.
const GlesGeometry& GlesResources::Stream(const CanvasBatches& canvases) {
  Fill(_canvases, canvases.vertices, canvases.indices, GL_STREAM_DRAW);
  return _canvases;
}

}  // namespace engine
