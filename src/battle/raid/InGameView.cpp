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
  t.Field("_result", &InGameView::_result);
  t.Field("_resultHeader", &InGameView::_resultHeader);
  t.Field("_resultDetails", &InGameView::_resultDetails);
  t.Field("_continueButton", &InGameView::_continueButton);
}

void InGameView::SetAction(std::string text) const {
  if (engine::Button* button = _actionButton.Get()) button->Object().SetActive(!text.empty());
  engine::SetText(_actionText, std::move(text));
}

void InGameView::ShowResult(std::string header, std::string details) const {
  SetAction({});
  engine::SetText(_resultHeader, std::move(header));
  engine::SetText(_resultDetails, std::move(details));
  if (engine::SceneObject* result = _result.Get()) result->SetActive(true);
}

engine::Button* InGameView::ContinueButton() const {
  return _continueButton.Get();
}

engine::Button* InGameView::ActionButton() const {
  return _actionButton.Get();
}

}  // namespace battle
