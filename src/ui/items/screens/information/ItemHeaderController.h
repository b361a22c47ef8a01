#pragma once

#include "engine/locale/LocalizedString.h"
#include "items/model/Item.h"
#include "ui/controllers/AbstractController.h"

namespace core {
class EventManager;
}
namespace engine {
class Label;
class LocalizedText;
}  // namespace engine

namespace ui {

// The line above the content of an item: the item's name, and the number of occupied cells.
class ItemHeaderController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ItemHeaderController)

  void InjectFrom(engine::Scope& scope) override;
  // Ignores null. Follows the item's content until Shutdown.
  void InitializeFrom(items::Item* item);
  void Shutdown();

  void OnDestroy() override { Shutdown(); }

 private:
  void UpdateAvailableSpace() const;

  bool _setNameFromItem = true;
  bool _setAvailableSpace = true;
  engine::LocalizedString _unknownName;      // for items without a name
  engine::LocalizedString _unknownBodyName;  // for bodies whose chip is gone
  engine::Ref<engine::LocalizedText> _name;  // shows the name as {var}
  engine::Ref<engine::Label> _availableSpaceLabel;

  core::EventManager* _eventManager = nullptr;
  items::ItemPtr _item;
};

}  // namespace ui
