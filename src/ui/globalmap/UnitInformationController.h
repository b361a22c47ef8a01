#pragma once

#include <functional>

#include "engine/locale/LocalizedString.h"
#include "ui/controllers/AbstractController.h"

namespace engine {
class Label;
}

namespace ui {

class AbstractSwitcher;
struct UnitDescription;

// The panel of a figure on the global map. A tap on it tells whose side it is on.
class UnitInformationController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(UnitInformationController)

  void InitializeFrom(const UnitDescription& unitDescription);
  // Called by taps instead of that, until it is set to null.
  void SetShowMessageCallback(std::function<void()> callback) { _showMessageCallback = std::move(callback); }
  // For the panel's button.
  void ShowMessage();

 private:
  engine::Ref<engine::Label> _nameLabel;
  engine::Ref<AbstractSwitcher> _enemySwitcher;  // normal for allies
  engine::LocalizedString _enemyMessage;
  engine::LocalizedString _allyMessage;
  bool _isEnemy = false;
  std::function<void()> _showMessageCallback;
};

}  // namespace ui
