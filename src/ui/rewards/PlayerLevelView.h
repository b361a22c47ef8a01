#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/locale/LocalizedString.h"
#include "ui/framework/data/BaseView.h"

namespace engine {
class LocalizedText;
class SequencePlayer;
}  // namespace engine

namespace ui {

// A badge with the player's level.
class PlayerLevelView final : public BaseView {
 public:
  ENGINE_TYPE(PlayerLevelView)
  // With `animate`, the badge appears with an animation.
  void SetLevel(int32_t level, bool animate);
  void SetLevelVisible(bool visible) const;

  void OnCreate() override;

 private:
  engine::Ref<engine::LocalizedText> _localizeStringEvent;
  engine::LocalizedString _localizeString;  // contains {version}
  std::vector<engine::Ref<engine::SequencePlayer>> _setLevelAnimations;
  const std::shared_ptr<engine::IntVariable> _levelVariable = std::make_shared<engine::IntVariable>();
};

}  // namespace ui
