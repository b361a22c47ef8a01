/*
 * Shows one of two hints, depending on whether the cursor is locked. The lock is polled on each
 * update, so nothing has to report its changes. Both objects have to be set.
 */
#include "ui/layout/MouseHintView.h"

#include "engine/input/Cursor.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace ui {

void MouseHintView::Describe(engine::TypeBuilder<MouseHintView>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate);
  t.Field("_whileLocked", &MouseHintView::_whileLocked);
  t.Field("_whileFree", &MouseHintView::_whileFree);
}

void MouseHintView::OnUpdate() {
  const bool isLocked = engine::Cursor::Current().IsLocked();
  _whileLocked->SetActive(isLocked);
  _whileFree->SetActive(!isLocked);
}

}  // namespace ui
