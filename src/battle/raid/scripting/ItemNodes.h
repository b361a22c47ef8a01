#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "battle/raid/scripting/SessionScriptingUtils.h"
#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"
#include "core/scripting/ScriptNode.h"
#include "engine/entity/Entity.h"
#include "engine/scope/EntryPoints.h"
#include "items/model/EquipmentSlotType.h"
#include "items/scripting/ItemsFilterProperty.h"
#include "items/spawn/ItemAtSpawnPointProperty.h"
#include "meta/guidance/SceneObjectIdProperty.h"

namespace core {
class EventManager;
}

// Nodes of map scripts that look for items and change them. Without a filter, all items are meant.
namespace battle {

class BattleSession;
class IItemsConditionManager;

struct CheckPlayerHasItemNodeData {
  ENGINE_RECORD(CheckPlayerHasItemNodeData)

  enum class EquipmentCheckType : int32_t {
    Contains = 0,    // anywhere in the slot or its content
    Equipped = 1,    // directly in the slot
    HoldInHands = 2  // directly in the slot, and in the hands of a living character
  };
  friend void Describe(engine::TypeBuilder<EquipmentCheckType>& t);

  core::BlackboardPropertyParam<> FilterParam;
  core::UniqueId ItemIdPropertyId;  // only used without a filter
  core::PlayerPropertyParam PlayerParam;
  std::vector<items::EquipmentSlotType> SlotsType;  // empty: all slots
  EquipmentCheckType CheckType = EquipmentCheckType::Contains;
};

// Whether one of the players has an item.
class CheckPlayerHasItemNode final : public core::ScriptNode<CheckPlayerHasItemNode, CheckPlayerHasItemNodeData> {
 public:
  ENGINE_TYPE(CheckPlayerHasItemNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  bool HasItem(int32_t playerId) const;
  const items::Item* FindItem(items::Item& slotItem) const;

  const BattleSession* _battleSession = nullptr;
  const core::IntegerProperty* _playerId = nullptr;
  const items::ItemsFilterProperty* _filter = nullptr;
  const core::UniqueIdProperty* _itemId = nullptr;
};

// Whether the player whose script it is meets the requirements.
class CheckUnlockRequirementsNode final : public core::AbstractNode {
 public:
  ENGINE_TYPE(CheckUnlockRequirementsNode)
  std::unique_ptr<AbstractNode> Clone() const override;

 protected:
  bool OnInitialize() override;
  void OnStart() override { _lastUpdatedTime = 0; }
  void OnStop() override { _items = {}; }
  core::NodeState OnUpdate() override;

 private:
  items::ItemsFilterPtr _unlockRequirements;
  float _updateTimeout = 0;  // seconds
  float _lastUpdatedTime = 0;
  PlayerEquippedItems _items;
  const core::IntegerProperty* _ownerPlayer = nullptr;
  const core::FloatProperty* _time = nullptr;
};

// --- Nodes that write the id of the first item that they find into a variable

// Each of these nodes needs only the parameters of its own search.
struct GetItemIdNodeData {
  ENGINE_RECORD(GetItemIdNodeData)
  core::BlackboardPropertyParam<> FilterParam;
  core::PlayerPropertyParam PlayerParam;
  core::BlackboardPropertyParam<> LocationIdParam;
  core::BlackboardPropertyParam<> SceneObjectIdParam;
  core::UniqueId OutputItemIdPropertyId;
};

class AbstractGetItemIdNode : public core::AbstractNode {
 public:
  ENGINE_TYPE(AbstractGetItemIdNode)

 protected:
  // For OnInitialize. False without a variable for the result.
  bool ResolveFrom(const GetItemIdNodeData& data);
  core::NodeState OnUpdate() final;
  // Empty: none.
  virtual core::UniqueId FindItemId() const = 0;

  const BattleSession* _battleSession = nullptr;
  const core::IntegerProperty* _playerId = nullptr;
  const items::ItemsFilterProperty* _filter = nullptr;
  const core::LocationIdProperty* _locationId = nullptr;
  const meta::SceneObjectIdProperty* _sceneObjectId = nullptr;

 private:
  core::UniqueIdProperty* _output = nullptr;
};

template <class Derived>
using GetItemIdNode = core::ScriptNode<Derived, GetItemIdNodeData, AbstractGetItemIdNode>;

// Looks among the items that players wear and carry.
class GetItemIdFromEquipmentNode final : public GetItemIdNode<GetItemIdFromEquipmentNode> {
 public:
  ENGINE_TYPE(GetItemIdFromEquipmentNode)

 protected:
  bool OnInitialize() override;
  core::UniqueId FindItemId() const override;
};

// Looks among the items that lie on the map.
class GetItemIdFromMapItemsNode final : public GetItemIdNode<GetItemIdFromMapItemsNode> {
 public:
  ENGINE_TYPE(GetItemIdFromMapItemsNode)

 protected:
  bool OnInitialize() override { return ResolveFrom(Data()); }
  core::UniqueId FindItemId() const override;
};

// Looks among the items that lie in a location.
class GetItemIdFromLocationItemsNode final : public GetItemIdNode<GetItemIdFromLocationItemsNode> {
 public:
  ENGINE_TYPE(GetItemIdFromLocationItemsNode)

 protected:
  bool OnInitialize() override { return ResolveFrom(Data()) && _locationId; }
  core::UniqueId FindItemId() const override;
};

class GetItemIdFromSceneObjectId final : public GetItemIdNode<GetItemIdFromSceneObjectId> {
 public:
  ENGINE_TYPE(GetItemIdFromSceneObjectId)

 protected:
  bool OnInitialize() override { return ResolveFrom(Data()) && _sceneObjectId; }
  core::UniqueId FindItemId() const override;
};

// --- Nodes that change items

struct SetOwnedItemConditionNodeData {
  ENGINE_RECORD(SetOwnedItemConditionNodeData)

  enum class ConditionOperationType : int32_t { Set = 0, Change = 1 };
  friend void Describe(engine::TypeBuilder<ConditionOperationType>& t);

  core::BlackboardPropertyParam<items::ItemsFilterProperty> FilterParam;
  ConditionOperationType OperationType = ConditionOperationType::Set;
  bool UseRandomValue = false;  // for each item another one between minimum and maximum, instead of ConditionParam
  core::BlackboardPropertyParam<core::FloatProperty> ConditionParam;
  core::BlackboardPropertyParam<core::FloatProperty> MinConditionParam;
  core::BlackboardPropertyParam<core::FloatProperty> MaxConditionParam;
  core::BlackboardPropertyParam<core::BooleanProperty> RecursivelyParam;  // also what lies in containers
  core::PlayerPropertyParam PlayerParam;
};

// Wears out or repairs what players wear.
class SetOwnedItemConditionNode final
    : public core::ScriptNode<SetOwnedItemConditionNode, SetOwnedItemConditionNodeData>,
      public engine::IInjectable {
 public:
  ENGINE_TYPE(SetOwnedItemConditionNode)
  void InjectFrom(engine::Scope& scope) override;

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  void ChangeItems(int32_t playerId) const;
  void ChangeIfWanted(const items::Item& item) const;
  float GetValue() const;

  const BattleSession* _battleSession = nullptr;
  IItemsConditionManager* _conditions = nullptr;
  const items::ItemsFilterProperty* _filter = nullptr;
  const core::FloatProperty* _condition = nullptr;
  const core::FloatProperty* _minCondition = nullptr;
  const core::FloatProperty* _maxCondition = nullptr;
  const core::BooleanProperty* _recursively = nullptr;
};

struct SpawnItemNodeData {
  ENGINE_RECORD(SpawnItemNodeData)
  core::BlackboardPropertyParam<meta::SceneObjectIdProperty> SpawnPointParam;
  core::BlackboardPropertyParam<items::ItemAtSpawnPointProperty> ItemParam;
  core::BlackboardPropertyParam<core::BooleanProperty> IsPersonalParam;  // only for the player whose script it is
};

// Lets loot appear at a spawn point of items.
class SpawnItemNode final : public core::ScriptNode<SpawnItemNode, SpawnItemNodeData>, public engine::IInjectable {
 public:
  ENGINE_TYPE(SpawnItemNode)
  void InjectFrom(engine::Scope& scope) override;

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  const BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
  const items::IItemPresetDataRepository* _presets = nullptr;
  const items::IItemTemplatesRepository* _templates = nullptr;
  const core::IntegerProperty* _ownerPlayer = nullptr;
  const meta::SceneObjectIdProperty* _spawnPoint = nullptr;
  const items::ItemAtSpawnPointProperty* _item = nullptr;
  const core::BooleanProperty* _isPersonal = nullptr;
};

}  // namespace battle
