/*
 * Rebuilds the whole row on each call: the pool takes back the shown pips before it gets the new
 * template, and then supplies one pip per level below _root. A level of zero or less leaves the
 * row empty.
 */
#include "ui/framework/lists/GenericLevelView.h"

#include <utility>

#include "engine/types/TypeBuilder.h"

namespace ui {

void GenericLevelView::Describe(engine::TypeBuilder<GenericLevelView>& t) {
  t.Base<BaseView>();
  t.Field("_root", &GenericLevelView::_root);
}

void GenericLevelView::SetLevel(const engine::AssetRef<engine::Template>& pip, int32_t level) {
  for (const auto& view : std::exchange(_views, {})) _levelViewPool.Destroy(*view);
  _levelViewPool.SetTemplate(pip);
  for (int32_t i = 0; i < level; ++i) _views.emplace_back(&_levelViewPool.Instantiate(*_root));
}

}  // namespace ui
