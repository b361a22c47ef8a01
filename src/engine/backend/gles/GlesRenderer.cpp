/*
 * Turns each CameraPicture into OpenGL ES calls. Draw fills the shadow map first, then draws the
 * passes and canvases into an off-screen target, and copies that to the screen or a render texture
 * once the last picture of a series is done. Targets, named textures and the shadow map outlive a
 * picture and are remade only when their size or quality changes. DrawOverlay skips the target and
 * writes to the surface itself, so it belongs after the pictures. Show ends the frame and renews
 * the time allowed for copies.
 */
#include "engine/backend/gles/GlesRenderer.h"

#include <GLES3/gl3.h>

#include "engine/base/Clock.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"

namespace engine {

namespace {

constexpr double kMostCopyTime = 2;  // milliseconds a frame that copies may take
constexpr size_t kMostTargets = 4;   // kept for reuse, one for each size of picture

// Ordered from the cheapest to the most expensive, because the constructor chooses by position:
// the first or the last.
std::vector<QualityLevel> Levels() {
  return {{.name = "Mobile_Low_NoShadows", .hasShadows = false, .hasSmoothEdges = false, .detailBias = 0.7f},
          {.name = "Mobile_Low",
           .shadowResolution = 1024,
           .shadowDistance = 25,
           .hasSmoothEdges = false,
           .detailBias = 0.7f},
          {.name = "Mobile_Medium", .shadowResolution = 1024, .shadowDistance = 35},
          {.name = "Mobile_High", .shadowResolution = 2048, .shadowDistance = 50},
          {.name = "Desktop", .shadowResolution = 4096, .shadowDistance = 60, .detailBias = 1.5f}};
}

// Returns whether the processor draws instead of a graphics card.
bool IsSoftware(std::string_view device) {
  return device.find("llvmpipe") != device.npos || device.find("softpipe") != device.npos;
}

}  // namespace

GlesRenderer::GlesRenderer(std::unique_ptr<IGlesSurface> surface)
    : IRenderer(true), _surface(std::move(surface)), _painter(_resources) {
  std::vector<QualityLevel> levels = Levels();
  // Read before the list is moved away: 0 for a software device, otherwise 4, the last of the five
  // levels.
  const size_t level = IsSoftware(DeviceName()) ? 0 : levels.size() - 1;
  SetQualityLevels(std::move(levels), level);
}

std::string GlesRenderer::DeviceName() const {
  return reinterpret_cast<const char*>(glGetString(GL_RENDERER));
}

// Keeps the targets in order of use, with the least recently used at the front. The smoothing
// setting is part of the match, so a change of quality leads to a new target. The reference holds
// until later calls push the target out.
const GlesTarget& GlesRenderer::FindTarget(int width, int height) {
  const bool hasSmoothEdges = Quality().hasSmoothEdges;
  const auto found = std::ranges::find_if(_targets, [&](const auto& target) {
    return target->Width() == width && target->Height() == height && target->HasSmoothEdges() == hasSmoothEdges;
  });
  if (found != _targets.end()) {
    // Moves the found target to the end and keeps the order of the others: with B found, A B C D
    // becomes A C D B.
    std::rotate(found, found + 1, _targets.end());
  } else {
    // The front has gone unused for longest, so a fifth size replaces that one.
    if (_targets.size() == kMostTargets) _targets.erase(_targets.begin());
    _targets.push_back(std::make_unique<GlesTarget>(width, height, hasSmoothEdges, _resources.Trash()));
  }
  return *_targets.back();
}

// --- Frames

bool GlesRenderer::Copy(FunctionRef<void()> copy) {
  // The time is checked only before a copy, which then runs to its end. With 1.9 ms used, a copy
  // of 5 ms still runs, and the total of 6.9 ms refuses further ones until Show.
  if (_copyTime >= kMostCopyTime) return false;
  const Stopwatch watch;
  copy();
  _copyTime += watch.Milliseconds();
  return true;
}

void GlesRenderer::Show() {
  if (_surface->IsVisible()) _surface->Show();
  // Reset for a hidden surface too, otherwise Copy would refuse everything until the window is
  // visible again.
  _copyTime = 0;
}

// --- Pictures

void GlesRenderer::Draw(const CameraPicture& picture) {
  // Comes before the early return, so that discarded OpenGL objects are freed even while nothing
  // is drawn to a hidden screen.
  _resources.Tidy();
  if (!picture.target && !_surface->IsVisible()) return;
  const int width = picture.target ? picture.target->Width() : ScreenWidth();
  const int height = picture.target ? picture.target->Height() : ScreenHeight();
  const auto scaled = [&](int size) {
    // A size of 1080 at a scale of 0.75 gives 810. The lower bound of 1 keeps tiny pictures from
    // rounding to a texture without pixels.
    return std::max(static_cast<int>(std::lround(static_cast<float>(size) * picture.renderScale)), 1);
  };
  const GlesTarget& target = FindTarget(scaled(width), scaled(height));
  // Uploaded ahead of all drawing, including that of the shadows, so that the whole picture works
  // with the same data.
  if (!picture.indices.empty()) _resources.StreamTriangles(picture.vertices, picture.indices);
  const uint32_t shadowMap = DrawShadows(picture);

  // DrawShadows can leave its own framebuffer bound and the painter set to the light's view, so
  // both are set for the target only now.
  target.Bind();
  const Color& clear = picture.clearColor;
  // Colors in the target are multiplied by their alpha: (1, 0.5, 0, 0.5) is cleared as (0.5, 0.25,
  // 0, 0.5).
  glClearColor(clear.r * clear.a, clear.g * clear.a, clear.b * clear.a, clear.a);
  // Without clearsColor the picture is drawn over what an earlier one left, which relies on
  // FindTarget returning the same target for the same size.
  glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT | (picture.clearsColor ? GL_COLOR_BUFFER_BIT : 0));
  _painter.SetPicture(picture, picture.view, target.Width(), target.Height(), shadowMap);
  for (const PicturePass& pass : picture.passes) DrawPass(picture, pass, target, shadowMap);
  _painter.DrawCanvases(picture.canvases, true);
  // The target has the scaled size, while width and height are those of the destination, so this
  // copy also does the scaling.
  if (picture.isLast)
    target.CopyTo(picture.target ? _resources.Framebuffer(*picture.target) : _surface->Framebuffer(), width, height);
}

void GlesRenderer::DrawPass(const CameraPicture& picture, const PicturePass& pass, const GlesTarget& target,
                            uint32_t shadowMap) {
  switch (pass.kind) {
    case PassKind::Items:
      // A pass with its own view replaces the picture's only for its items. The second call
      // restores it for the passes that follow.
      if (pass.view) _painter.SetPicture(picture, *pass.view, target.Width(), target.Height(), shadowMap);
      _painter.DrawItems(pass);
      if (pass.view) _painter.SetPicture(picture, picture.view, target.Width(), target.Height(), shadowMap);
      break;
    case PassKind::Sky:
      _painter.DrawSky(*pass.material);
      break;
    case PassKind::FullScreen: {
      // The drawing so far becomes the material's input. Both branches bind the framebuffer they
      // write to after this call.
      const uint32_t source = target.Resolve();
      if (pass.texture.empty()) {
        target.Bind();
        _painter.DrawFullScreen(*pass.material, source);
        break;
      }
      // The result goes to a texture of the target's size instead of the target, which stays as it
      // was. Later shaders read it under this property, and the target is bound again for the next
      // pass.
      const int32_t property = PropertyId(pass.texture);
      const NamedTexture& named = FindTexture(property, target.Width(), target.Height());
      glBindFramebuffer(GL_FRAMEBUFFER, named.framebuffer);
      _painter.DrawFullScreen(*pass.material, source);
      _painter.SetTexture(property, named.texture);
      target.Bind();
      break;
    }
  }
}

// Holds one texture for each property. Storage from glTexStorage2D can't be resized, so another
// size replaces the texture and its framebuffer together.
const GlesRenderer::NamedTexture& GlesRenderer::FindTexture(int32_t property, int width, int height) {
  const auto found = _namedTextures.find(property);
  if (found != _namedTextures.end() && found->second.width == width && found->second.height == height)
    return found->second;
  const std::shared_ptr<GlTrash>& trash = _resources.Trash();
  NamedTexture made{width, height, GlObject(GlKind::Texture, trash), GlObject(GlKind::Framebuffer, trash)};
  glBindTexture(GL_TEXTURE_2D, made.texture);
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, width, height);
  glBindFramebuffer(GL_FRAMEBUFFER, made.framebuffer);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, made.texture, 0);
  return _namedTextures.insert_or_assign(property, std::move(made)).first->second;
}

uint32_t GlesRenderer::DrawShadows(const CameraPicture& picture) {
  // The result 0 tells the painter that there is no shadow map.
  if (picture.shadowDistance <= 0 || picture.casters.count == 0) return 0;
  const int size = picture.shadowResolution;
  if (_shadowResolution != size) {
    _shadowResolution = size;
    _shadowMap = GlObject(GlKind::Texture, _resources.Trash());
    _shadowFramebuffer = GlObject(GlKind::Framebuffer, _resources.Trash());
    glBindTexture(GL_TEXTURE_2D, _shadowMap);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT24, size, size);
    for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
      glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
    for (GLenum edge : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, edge, GL_CLAMP_TO_EDGE);
    // Makes the sampler return the result of a depth comparison instead of the depth, as
    // sampler2DShadow in the shaders expects.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glBindFramebuffer(GL_FRAMEBUFFER, _shadowFramebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, _shadowMap, 0);
  }
  glBindFramebuffer(GL_FRAMEBUFFER, _shadowFramebuffer);
  glViewport(0, 0, size, size);
  glClear(GL_DEPTH_BUFFER_BIT);
  // Draws from the light's point of view. The shadow map is passed as 0, since a texture must not
  // be read while it is being drawn into.
  _painter.SetPicture(picture, {.view = picture.shadowMatrix}, size, size, 0);
  _painter.DrawCasters();
  return _shadowMap;
}

void GlesRenderer::DrawOverlay(const CanvasBatches& canvases) {
  if (!_surface->IsVisible()) return;
  glBindFramebuffer(GL_FRAMEBUFFER, _surface->Framebuffer());
  glViewport(0, 0, ScreenWidth(), ScreenHeight());
  _painter.SetScreen(ScreenWidth(), ScreenHeight());
  _painter.DrawCanvases(canvases, false);
}

// --- Pixels

void GlesRenderer::CopyRect(const RenderTexture& from, const Rect& rect, Texture& to) {
  const int x = static_cast<int>(rect.x), y = static_cast<int>(rect.y);
  // Parts of the rectangle to the left of the source or below it are skipped, and leave a gap in the target.
  const int left = std::max(-x, 0), bottom = std::max(-y, 0);
  // The limits count from the rectangle's corner. For x = -10, a width of 50, a source 100 wide
  // and a target 64 wide, left is 10 and right is min(50, 110, 64) = 50, so 40 columns go from
  // source column 0 to target column 10.
  const int right = std::min({static_cast<int>(rect.width), from.Width() - x, to.Width()});
  const int top = std::min({static_cast<int>(rect.height), from.Height() - y, to.Height()});
  const uint32_t texture = _resources.Get(&to);
  if (right <= left || top <= bottom) return;
  glBindFramebuffer(GL_READ_FRAMEBUFFER, _resources.Framebuffer(from));
  // Bound only after the call of Framebuffer, which may bind another texture while it makes or
  // updates its copy.
  glBindTexture(GL_TEXTURE_2D, texture);
  glCopyTexSubImage2D(GL_TEXTURE_2D, 0, left, bottom, x + left, y + bottom, right - left, top - bottom);
}

std::vector<uint8_t> GlesRenderer::ReadPixels(const Texture& texture) {
  // Four bytes a pixel also keep each row a multiple of four bytes, so OpenGL's default alignment
  // adds no padding.
  std::vector<uint8_t> pixels(static_cast<size_t>(texture.Width()) * static_cast<size_t>(texture.Height()) * 4);
  const GlObject framebuffer(GlKind::Framebuffer, _resources.Trash());
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _resources.Get(&texture), 0);
  glReadPixels(0, 0, texture.Width(), texture.Height(), GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  return pixels;
}

}  // namespace engine
