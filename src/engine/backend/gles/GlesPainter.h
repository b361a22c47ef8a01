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

  // Sets the picture to draw, and its view. `shadowMap` is the name of a texture, 0 for none.
  void SetPicture(const CameraPicture& picture, const PictureView& view, int width, int height, uint32_t shadowMap);
  // Prepares drawing canvases on the screen.
  void SetScreen(int width, int height);

  void DrawItems(const PicturePass& pass);
  void DrawCasters();
  void DrawSky(const Material& material);
  // Draws over the whole framebuffer. The material uses the texture as "_MainTex".
  void DrawFullScreen(const Material& material, uint32_t mainTexture);
  void DrawCanvases(const CanvasBatches& canvases, bool isTestedForDepth);

  // Sets the texture for all shaders with that property, unless their material sets it.
  void SetTexture(int32_t property, uint32_t texture) { _textures[property] = texture; }

  void WarmUp(const std::vector<ShaderVariant>& variants);

 private:
  // Activates the shader, with the values of the picture and the material. Null for an invalid shader.
  GlesProgram* Use(std::string_view shader, const Material* material, std::initializer_list<std::string_view> keywords);
  void SetPictureValues(GlesProgram& program);
  void SetMaterialValues(const GlesProgram& program, const Material* material);
  void SetLights(const DrawItem& item, const GlesProgram& program);
  void Draw(const DrawItem& item, const GlesProgram& program);
  void DrawTriangle();

  GlesResources& _resources;
  GlesShaders _shaders;
  GlesGeometry _nothing;  // for triangles that the shader generates
  std::map<int32_t, uint32_t> _textures;
  std::vector<std::string_view> _keywords;  // a member in order to reuse its memory

  const CameraPicture* _picture = nullptr;
  uint64_t _pictureNumber = 0;
  PictureView _view;
  Mat4 _viewProjection;
  Vec2 _size;
  uint32_t _shadowMap = 0;
};

}  // namespace engine
