/*
 * Keeps a list of all existing canvases, which InOrder sorts only when their order values require
 * it.
 */
#include "engine/render/CanvasPicture.h"

namespace engine {

namespace {

std::vector<CanvasPicture*> all;

}  // namespace

CanvasPicture::CanvasPicture() {
  all.push_back(this);
}
CanvasPicture::~CanvasPicture() {
  std::erase(all, this);
}

const std::vector<CanvasPicture*>& CanvasPicture::InOrder() {
  // Stable, so canvases with equal values keep their current order, in which new ones start at the
  // end.
  if (!std::ranges::is_sorted(all, {}, &CanvasPicture::sortOrder))
    std::ranges::stable_sort(all, {}, &CanvasPicture::sortOrder);
  return all;
}

}  // namespace engine
