/*
 * Writes down what it is asked to draw as indented text lines, which a caller later fetches with
 * TakeRecord. Camera pictures and the screen overlay share the canvas part, and nothing is written
 * while recording is off.
 */
#include "engine/render/NullRenderer.h"

#include "engine/render/Material.h"
#include "engine/render/Picture.h"

namespace engine {

void NullRenderer::Draw(const CameraPicture& picture) {
  if (!_isRecording) return;
  _record.emplace_back(picture.name);
  for (const PicturePass& pass : picture.passes) {
    _record.push_back(" " + std::string(pass.name));
    for (uint32_t place : picture.Order(pass.items)) {
      const DrawItem& item = picture.items[place];
      // A pass's material wins over the item's, so the line shows the shader that would really be
      // used.
      const Material& material = pass.material ? *pass.material : *item.material;
      _record.push_back("  " + (item.mesh ? item.mesh->Address() : "Triangles") + " " + material.Shader());
    }
  }
  Record(picture.canvases);
}

void NullRenderer::DrawOverlay(const CanvasBatches& canvases) {
  if (!_isRecording) return;
  _record.emplace_back("Overlay");
  Record(canvases);
}

void NullRenderer::Record(const CanvasBatches& canvases) {
  // Without canvas draws there is no " Canvas" heading either.
  if (canvases.draws.empty()) return;
  _record.emplace_back(" Canvas");
  for (const CanvasBatches::Draw& draw : canvases.draws)
    _record.push_back("  " + draw.Shader() + " " + std::to_string(draw.indexCount));
}

std::vector<uint8_t> NullRenderer::ReadPixels(const Texture& texture) {
  // Four zero bytes per pixel: a 2 x 3 texture gives 24 bytes.
  return std::vector<uint8_t>(static_cast<size_t>(texture.Width()) * static_cast<size_t>(texture.Height()) * 4);
}

}  // namespace engine
