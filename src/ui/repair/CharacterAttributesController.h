#pragma once

#include <optional>
#include <vector>

#include "engine/locale/LocalizedString.h"
#include "engine/scope/EntryPoints.h"
#include "items/attributes/AttributeHost.h"
#include "ui/framework/data/GrowOnlyBehaviourPool.h"
#include "ui/items/views/item/ItemAttributeView.h"

namespace items {
class Equipment;
class IItemsManager;
class Item;
}  // namespace items

namespace ui {

// The attributes of the player's character with the current body parts, compared with the original ones: the health,
// and each attribute that has changed. Follows the changes of the equipment.
class CharacterAttributesController final : public engine::Component, public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterAttributesController)

  void InjectFrom(engine::Scope& scope) override;
  // The character's template provides the original attributes. The equipment has to stay valid until Shutdown.
  void InitializeFrom(const items::Equipment& equipment, const items::Item& characterItem);
  void Refresh();
  void Shutdown();

  void OnUpdate() override;

 private:
  struct Row {
    int32_t Priority = 0;  // rows with a higher priority are further up
    ItemAttributeView::Data Data;
  };
  void PrepareDefaults(const items::Item& characterItem);
  Row HealthRow() const;
  void AddAttributeRows(std::vector<Row>& rows);
  void Clear();

  engine::Ref<engine::SceneObject> _attributesRoot;
  GrowOnlyBehaviourPool _attributesPool;
  engine::LocalizedString _healthTitle;
  engine::LocalizedString _healthValue;                   // contains {0}
  std::vector<items::AttributeId> _requiredAttributeIds;  // attributes that are always shown

  const items::IItemsManager* _itemsManager = nullptr;
  const items::IAttributeDataRepository* _attributeDataRepository = nullptr;
  std::optional<items::AttributeHost> _attributeDefaultsHost;
  std::optional<items::AttributeHost> _attributeModifiedHost;
  float _defaultMaxHealth = 0;

  const items::Equipment* _equipment = nullptr;
  int32_t _lastEquipmentVersion = -1;
  std::vector<engine::Ref<ItemAttributeView>> _attributeViews;
};

}  // namespace ui
