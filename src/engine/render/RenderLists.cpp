/*
 * Holds the lists of render components; renderers know their index, so removing one needs no
 * search.
 */
#include "engine/render/RenderLists.h"

#include "engine/render/Renderer.h"

namespace engine {

RenderLists& RenderLists::Get() {
  static RenderLists lists;
  return lists;
}

void RenderLists::Add(Renderer& renderer) {
  renderer._place = _renderers.size();
  _renderers.push_back(&renderer);
}

void RenderLists::Remove(Renderer& renderer) {
  // The last renderer fills the gap and takes over the index.
  _renderers[renderer._place] = _renderers.back();
  _renderers[renderer._place]->_place = renderer._place;
  _renderers.pop_back();
}

}  // namespace engine
