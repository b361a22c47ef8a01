/*
 * Shows the offered action on a button and a label that are bound by field name; it holds no state
 * of its own beyond these references.
 */
#include "battle/raid/InGameView.h"

#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "engine/ui/Widgets.h"

namespace battle {

void InGameView::Describe(engine::TypeBuilder<InGameView>& t) {
  t.Base<engine::Component>();
  t.Field("_actionButton", &InGameView::_actionButton);
  t.Field("_actionText", &InGameView::_actionText);
}

void InGameView::SetAction(std::string text) const {
  // The text has to be tested here, before the next statement moves it away.
  if (engine::Button* button = _actionButton.Get()) button->Object().SetActive(!text.empty());
  engine::SetText(_actionText, std::move(text));
}

engine::Button* InGameView::ActionButton() const {
  return _actionButton.Get();
}

}  // namespace battle
