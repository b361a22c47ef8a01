#pragma once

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
  // For the panel's button.
  void ShowMessage();

 private:
  engine::Ref<engine::Label> _nameLabel;
  engine::Ref<AbstractSwitcher> _enemySwitcher;  // normal for allies
  engine::LocalizedString _enemyMessage;
  engine::LocalizedString _allyMessage;
  bool _isEnemy = false;
};

}  // namespace ui
