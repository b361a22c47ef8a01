/*
 * Implements what all renderers share: finding the current one, counting those that draw, and
 * keeping the quality levels with a valid current index.
 */
#include "engine/render/IRenderer.h"

#include "engine/base/Error.h"
#include "engine/render/NullRenderer.h"

namespace engine {

namespace {

std::atomic<int> drawing = 0;

}  // namespace

IRenderer& IRenderer::Current() {
  if (!Newest<IRenderer>::Get()) static NullRenderer none;  // registers itself; later renderers replace it
  return *Newest<IRenderer>::Get();
}

bool IRenderer::IsAnyDrawing() {
  return drawing > 0;
}

// Starts with one level, so that Quality works before a renderer sets its own.
IRenderer::IRenderer(bool isDrawing) : _isDrawing(isDrawing), _levels(1) {
  _levels[0].name = "Default";
  drawing += isDrawing;
}

IRenderer::~IRenderer() {
  drawing -= _isDrawing;
}

// Checks before changing anything, so a failed call keeps the old levels. An empty list is refused
// too, as no index fits it.
void IRenderer::SetQualityLevels(std::vector<QualityLevel> levels, size_t current) {
  if (current >= levels.size()) throw Argument("there is no such quality level");
  _levels = std::move(levels);
  _level = current;
}

}  // namespace engine
