/*
 * Makes the guideline element known to the type system, also under its battle interface, with its
 * view as a named field.
 */
#include "ui/controllers/QuestUiElementGuidelineController.h"

#include "engine/types/TypeBuilder.h"

namespace ui {

void QuestUiElementGuidelineController::Describe(engine::TypeBuilder<QuestUiElementGuidelineController>& t) {
  t.Base<AbstractController>().Implements<battle::IQuestUiElementGuidelineController>();
  t.Field("_view", &QuestUiElementGuidelineController::_view);
}

}  // namespace ui
