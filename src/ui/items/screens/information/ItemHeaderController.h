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

// The line above the content of an item: its name, and how many cells are taken.
class ItemHeaderController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ItemHeaderController)

  void InjectFrom(engine::Scope& scope) override;
  // Null changes nothing. Follows the item's content until Shutdown.
  void InitializeFrom(items::Item* item);
  void Shutdown();

  void OnDestroy() override { Shutdown(); }

 private:
  void UpdateAvailableSpace() const;

  bool _setNameFromItem = true;
  bool _setAvailableSpace = true;
  engine::LocalizedString _unknownName;      // of items without one
  engine::Ref<engine::LocalizedText> _name;  // shows it as {var}
  engine::Ref<engine::Label> _availableSpaceLabel;

  core::EventManager* _eventManager = nullptr;
  items::ItemPtr _item;
};

}  // namespace ui
