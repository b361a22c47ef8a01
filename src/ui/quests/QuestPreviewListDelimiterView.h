#pragma once

#include "engine/locale/LocalizedString.h"
#include "ui/framework/data/BaseView.h"

namespace engine {
class LocalizedText;
}

namespace ui {

// The caption above a part of a list of quests.
class QuestPreviewListDelimiterView final : public BaseView {
 public:
  ENGINE_TYPE(QuestPreviewListDelimiterView)
  enum class Type { New = 0, Active = 1, Completed = 2 };
  void SetType(Type type) const;

 private:
  engine::Ref<engine::LocalizedText> _textStringEvent;
  engine::LocalizedString _new;
  engine::LocalizedString _active;
  engine::LocalizedString _completed;
};

}  // namespace ui
