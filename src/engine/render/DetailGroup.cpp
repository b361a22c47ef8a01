/*
 * Selects the visible renderers of an object by setting a hidden flag in each of them. LevelFor
 * turns a height into a level index, and Show applies such an index to the flags. The flags stay
 * as they are until the next Show or until the group is disabled.
 */
#include "engine/render/DetailGroup.h"

#include "engine/render/RenderLists.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void DetailLevel::Describe(TypeBuilder<DetailLevel>& t) {
  t.Field("screenHeight", &DetailLevel::screenHeight);
  t.Field("renderers", &DetailLevel::renderers);
}

void DetailGroup::Describe(TypeBuilder<DetailGroup>& t) {
  t.Base<Component>();
  t.Field("levels", &DetailGroup::_levels);
  t.Field("size", &DetailGroup::_size);
}

// The first level whose minimum is reached wins, so the heights have to descend. With 0.5 and 0.2,
// a height of 0.3 gives level 1, and 0.1 gives 2, which Show treats as hidden.
size_t DetailGroup::LevelFor(float screenHeight) const {
  const auto level =
      std::ranges::find_if(_levels, [&](const DetailLevel& each) { return screenHeight >= each.screenHeight; });
  return static_cast<size_t>(level - _levels.begin());
}

void DetailGroup::Show(size_t level) const {
  const auto hide = [](const DetailLevel& which, bool hidden) {
    // References whose renderer is not found are skipped.
    for (const Ref<Renderer>& renderer : which.renderers)
      if (Renderer* found = renderer.Get()) found->_isHiddenByDetail = hidden;
  };
  for (const DetailLevel& each : _levels) hide(each, true);
  // Shows renderers after hiding all, because one renderer may serve several levels.
  if (level < _levels.size()) hide(_levels[level], false);
}

void DetailGroup::OnEnable() {
  RenderLists::Get().detailGroups.push_back(this);
}
// Shows the renderers of all levels again, since the last Show may have left any of them hidden.
void DetailGroup::OnDisable() {
  std::erase(RenderLists::Get().detailGroups, this);
  for (size_t level = 0; level < _levels.size(); ++level)
    for (const Ref<Renderer>& renderer : _levels[level].renderers)
      if (Renderer* found = renderer.Get()) found->_isHiddenByDetail = false;
}

}  // namespace engine
