#include "battle/raid/InGameView.h"

#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "engine/ui/Widgets.h"

namespace battle {

void InGameView::Describe(engine::TypeBuilder<InGameView>& t) {
  t.Base<engine::Component>();
  t.Field("_result", &InGameView::_result);
  t.Field("_resultHeader", &InGameView::_resultHeader);
  t.Field("_resultDetails", &InGameView::_resultDetails);
  t.Field("_continueButton", &InGameView::_continueButton);
}

void InGameView::ShowResult(std::string header, std::string details) const {
  engine::SetText(_resultHeader, std::move(header));
  engine::SetText(_resultDetails, std::move(details));
  if (engine::SceneObject* result = _result.Get()) result->SetActive(true);
}

engine::Button* InGameView::ContinueButton() const {
  return _continueButton.Get();
}

}  // namespace battle
