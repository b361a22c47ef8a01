#pragma once

#include "engine/scene/Component.h"

namespace ui {

// Marks a screen's own button that leads back. Escape presses it while the bar with the tabs at home shows none.
class BackButton final : public engine::Component {
 public:
  ENGINE_TYPE(BackButton)
};

}  // namespace ui
