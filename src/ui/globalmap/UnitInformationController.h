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

// The panel of a figure on the global map. A tap on the panel tells which side the figure is on.
class UnitInformationController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(UnitInformationController)

  void InitializeFrom(const UnitDescription& unitDescription);
  // Taps call this callback instead of showing the message. Null restores the message.
  void SetShowMessageCallback(std::function<void()> callback) { _showMessageCallback = std::move(callback); }
  // Called by the panel's button.
  void ShowMessage();

 private:
  engine::Ref<engine::Label> _nameLabel;
  engine::Ref<AbstractSwitcher> _enemySwitcher;  // the normal state is for allies
  engine::LocalizedString _enemyMessage;
  engine::LocalizedString _allyMessage;
  bool _isEnemy = false;
  std::function<void()> _showMessageCallback;
};

}  // namespace ui
