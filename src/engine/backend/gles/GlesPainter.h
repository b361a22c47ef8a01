#pragma once

#include <cstdint>
#include <map>
#include <string_view>
#include <vector>

#include "engine/backend/gles/GlesResources.h"
#include "engine/backend/gles/GlesShaders.h"
#include "engine/render/Picture.h"

namespace engine {

struct ShaderVariant;

// Draws the parts of a picture into the bound framebuffer.
class GlesPainter {
 public:
  explicit GlesPainter(GlesResources& resources);

  // What is drawn from here on, and from where it is seen. The shadow map is the name of a texture, 0 for none.
  void SetPicture(const CameraPicture& picture, const PictureView& view, int width, int height, uint32_t shadowMap);
  // For canvases on the screen.
  void SetScreen(int width, int height);

  void DrawItems(const PicturePass& pass);
  void DrawCasters();
  void DrawSky(const Material& material);
  // Covers everything. The material sees the texture as "_MainTex".
  void DrawFullScreen(const Material& material, uint32_t mainTexture);
  void DrawCanvases(const CanvasBatches& canvases, bool isTestedForDepth);

  // Has shaders see this texture by that name where nobody else sets one.
  void SetTexture(int32_t property, uint32_t texture) { _textures[property] = texture; }

  void WarmUp(const std::vector<ShaderVariant>& variants);

 private:
  // Makes the shader current, with the values of the picture and the material. Null when it doesn't work.
  GlesProgram* Use(std::string_view shader, const Material* material, std::initializer_list<std::string_view> keywords);
  void SetPictureValues(GlesProgram& program);
  void SetMaterialValues(const GlesProgram& program, const Material* material);
  void SetLights(const DrawItem& item, const GlesProgram& program);
  void Draw(const DrawItem& item, const GlesProgram& program);
  void DrawTriangle();

  GlesResources& _resources;
  GlesShaders _shaders;
  GlesGeometry _nothing;  // for triangles that the shader makes up
  std::map<int32_t, uint32_t> _textures;
  std::vector<std::string_view> _keywords;  // kept for its memory

  const CameraPicture* _picture = nullptr;
  uint64_t _pictureNumber = 0;
  PictureView _view;
  Mat4 _viewProjection;
  Vec2 _size;
  uint32_t _shadowMap = 0;
};

}  // namespace engine
