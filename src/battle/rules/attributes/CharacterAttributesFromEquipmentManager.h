#pragma once

#include "battle/rules/state/AttributesHolders.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
}
namespace items {
class ContainerChangedEventArgs;
class Equipment;
class ItemConditionChangedEventArgs;
struct OverweightSettingsData;
}  // namespace items

namespace battle {

// Updates the attributes of a session's characters when their equipment changes.
class CharacterAttributesFromEquipmentManager final : public engine::IStartable {
 public:
  // Both arguments have to outlive the manager.
  CharacterAttributesFromEquipmentManager(BattleSession& battleSession, core::EventManager& eventManager);
  ~CharacterAttributesFromEquipmentManager() override;

  void Start() override;

  // The changed item may be null.
  void UpdateCharacterAttributesFromEquipment(const items::Equipment& equipment, const items::Item* changedItem,
                                              bool isEquipmentChanged);

 private:
  void OnContainerChanged(const items::ContainerChangedEventArgs& eventArgs);
  void OnItemConditionChanged(const items::ItemConditionChangedEventArgs& eventArgs);
  void Update(engine::Entity character, const items::Equipment& equipment, const items::Item* changedItem,
              bool isEquipmentChanged);

  const items::OverweightSettingsData& _overweightSettings;
  const items::IAttributeModificationsDataRepository& _modifications;
  BattleSession& _battleSession;
  core::EventManager& _eventManager;
};

}  // namespace battle
