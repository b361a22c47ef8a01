#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "ui/framework/data/BaseView.h"

namespace engine {
class Graphic;
}

namespace ui {

// Tints a graphic to show whether an action is possible there.
class HighlightingView final : public BaseView {
 public:
  ENGINE_TYPE(HighlightingView)

  enum class Highlighting { Normal = 0, Available = 1, NotAvailable = 2, Action = 3 };

  struct Colors {
    ENGINE_RECORD(Colors)
    engine::Color Normal;  // the graphic's own colour, stored when it is first highlighted
    engine::Color Available = {23 / 255.0f, 250 / 255.0f, 207 / 255.0f, 60 / 255.0f};
    engine::Color NotAvailable = {191 / 255.0f, 0, 13 / 255.0f, 60 / 255.0f};
    engine::Color Action = {250 / 255.0f, 198 / 255.0f, 12 / 255.0f, 60 / 255.0f};
  };

  bool HasGraphic() const;
  void SetHighlighting(Highlighting highlighting);

 private:
  const engine::Color& ColorOf(Highlighting highlighting) const;

  engine::Ref<engine::Graphic> _targetGraphic;
  Colors _colors;
  std::vector<engine::Ref<HighlightingView>> _additionalViews;  // get the same highlight as this view
  bool _isInitialize = false;
};

}  // namespace ui
