/*
 * Stores a view's visibility only in the active flag of its own object, so the two can't disagree.
 */
#include "ui/framework/data/BaseView.h"

#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace ui {

void BaseView::Describe(engine::TypeBuilder<BaseView>& t) {
  t.Base<engine::Component>();
}

bool BaseView::IsVisible() const {
  return Object().IsActiveSelf();
}

void BaseView::SetVisible(bool value) {
  Object().SetActive(value);
}

}  // namespace ui
