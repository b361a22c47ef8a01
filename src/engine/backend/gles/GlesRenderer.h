/*
 * Implements IRenderer by joining a surface, the copies on the graphics card and a painter.
 * Questions about the screen go to the surface, while drawing goes through the resources and the
 * painter, which share one set of copies. Prepare can spread uploads over several frames before
 * Draw needs them, and Show starts the next allowance.
 */
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "engine/backend/gles/GlesPainter.h"
#include "engine/backend/gles/GlesResources.h"
#include "engine/backend/gles/GlesSurface.h"
#include "engine/backend/gles/GlesTarget.h"
#include "engine/base/FunctionRef.h"
#include "engine/render/IRenderer.h"

namespace engine {

// Draws with OpenGL ES 3.0.
class GlesRenderer final : public IRenderer {
 public:
  // The surface's OpenGL context has to be current.
  explicit GlesRenderer(std::unique_ptr<IGlesSurface> surface);

  int ScreenWidth() const override { return _surface->Width(); }
  int ScreenHeight() const override { return _surface->Height(); }
  std::string DeviceName() const override;
  void SetVerticalSync(bool on) override { _surface->SetVerticalSync(on); }
  void SetWindowMode(WindowMode mode) override { _surface->SetWindowMode(mode); }

  // False means that this frame's time is used up and nothing was done, even if the texture
  // already has a current copy. The caller can try again after the next Show.
  bool Prepare(const Texture& texture) override {
    return Copy([&] { _resources.Get(&texture); });
  }
  bool Prepare(const Mesh& mesh) override {
    return Copy([&] { _resources.Get(mesh); });
  }
  void Draw(const CameraPicture& picture) override;
  void DrawOverlay(const CanvasBatches& canvases) override;
  void Show() override;
  void CopyRect(const RenderTexture& from, const Rect& rect, Texture& to) override;
  std::vector<uint8_t> ReadPixels(const Texture& texture) override;
  void WarmUp(const std::vector<ShaderVariant>& variants) override { _painter.WarmUp(variants); }

 private:
  // A texture that a full-screen pass writes for later shaders.
  struct NamedTexture {
    // The size at creation, which FindTexture compares to decide whether the texture still fits.
    int width, height;
    GlObject texture;
    GlObject framebuffer;
  };

  bool Copy(FunctionRef<void()> copy);
  const GlesTarget& FindTarget(int width, int height);
  uint32_t DrawShadows(const CameraPicture& picture);
  void DrawPass(const CameraPicture& picture, const PicturePass& pass, const GlesTarget& target, uint32_t shadowMap);
  const NamedTexture& FindTexture(int32_t property, int width, int height);

  // The order of the members matters. The painter is built with a reference to the resources, so
  // these come first, and destruction runs backwards, so the OpenGL objects go before the surface.
  std::unique_ptr<IGlesSurface> _surface;
  GlesResources _resources;
  GlesPainter _painter;
  std::vector<std::unique_ptr<GlesTarget>> _targets;  // the last used one is at the end
  std::map<int32_t, NamedTexture> _namedTextures;
  GlObject _shadowMap;
  GlObject _shadowFramebuffer;
  // 0 until the first shadows are drawn, which makes DrawShadows create the map.
  int _shadowResolution = 0;
  double _copyTime = 0;  // milliseconds for copying in this frame
};

}  // namespace engine
