/*
 * Picks one of three registered captions by the given type and writes it to the label.
 */
#include "ui/quests/QuestPreviewListDelimiterView.h"

#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"

namespace ui {

void QuestPreviewListDelimiterView::Describe(engine::TypeBuilder<QuestPreviewListDelimiterView>& t) {
  t.Base<BaseView>();
  t.Field("_textStringEvent", &QuestPreviewListDelimiterView::_textStringEvent);
  t.Field("_new", &QuestPreviewListDelimiterView::_new);
  t.Field("_active", &QuestPreviewListDelimiterView::_active);
  t.Field("_completed", &QuestPreviewListDelimiterView::_completed);
}

void QuestPreviewListDelimiterView::SetType(Type type) const {
  switch (type) {
    case Type::New:
      return _textStringEvent->SetString(_new);
    case Type::Active:
      return _textStringEvent->SetString(_active);
    case Type::Completed:
      return _textStringEvent->SetString(_completed);
  }
  // Each named type has returned above, so only a value outside the enum gets here, such as 3 cast
  // to Type. The caption then keeps its former text.
  throw std::invalid_argument("type");
}

}  // namespace ui
