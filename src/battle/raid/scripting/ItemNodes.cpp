/*
 * Checks, finds, wears down, repairs and spawns items on behalf of map scripts. The nodes resolve
 * their parameters and services in OnInitialize, and OnUpdate then reads the resolved properties
 * without testing the required ones again, so it must not run after a failed initialization.
 * Players are picked from a player parameter, and filters come through FilterOf, where null lets
 * all items pass. The id searches share one OnUpdate, which stores what FindItemId returns in an
 * output variable for later nodes. Condition changes go through a condition manager, while new
 * items are announced as events.
 */
#include "battle/raid/scripting/ItemNodes.h"

#include <algorithm>
#include <unordered_map>

#include "battle/rules/items/IItemsConditionManager.h"
#include "battle/rules/scripting/ScriptingUtils.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/TriggerZone.h"
#include "core/events/EventManager.h"
#include "core/scripting/BlackboardData.h"
#include "core/values/DataRecords.h"
#include "engine/base/Random.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/ConditionComponent.h"
#include "items/components/WeaponComponents.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsContainer.h"
#include "items/model/ItemUtils.h"
#include "meta/guidance/SceneObjectId.h"

namespace battle {

using core::NodeState;
using core::UniqueId;

// Null covers both a parameter that was not resolved and a property that holds no filter. The
// pointer is borrowed from the property, so it must not be kept beyond the current update.
static const items::IItemsFilter* FilterOf(const items::ItemsFilterProperty* property) {
  return property ? property->Value.get() : nullptr;
}

// Returns the selected players. A player who is selected by id may be dead.
static std::vector<int32_t> GetPlayers(const core::PlayerPropertyParam& param, const BattleSession& session,
                                       const core::IntegerProperty* playerId) {
  // The id is taken as it stands, without looking it up in the session. Callers therefore have to
  // cope with an id that has no equipment or character.
  if (playerId) return {playerId->Value};
  std::vector<int32_t> players;
  // From here on playerId is null, so the selection rests on the parameter alone.
  session.TraversePlayers([&](const BattleSession::Player& player) {
    if (ScriptingUtils::IsPlayerCompatible(param, &session, playerId, player.Id)) players.push_back(player.Id);
  });
  return players;
}

// --- CheckPlayerHasItemNode

void Describe(engine::TypeBuilder<CheckPlayerHasItemNodeData::EquipmentCheckType>& t) {
  using Type = CheckPlayerHasItemNodeData::EquipmentCheckType;
  t.Value("Contains", Type::Contains).Value("Equipped", Type::Equipped).Value("HoldInHands", Type::HoldInHands);
}

void CheckPlayerHasItemNodeData::Describe(engine::TypeBuilder<CheckPlayerHasItemNodeData>& t) {
  t.Field("FilterParam", &CheckPlayerHasItemNodeData::FilterParam);
  t.Field("ItemIdPropertyId", &CheckPlayerHasItemNodeData::ItemIdPropertyId);
  t.Field("PlayerParam", &CheckPlayerHasItemNodeData::PlayerParam);
  t.Field("SlotsType", &CheckPlayerHasItemNodeData::SlotsType);
  t.Field("CheckType", &CheckPlayerHasItemNodeData::CheckType);
}

void CheckPlayerHasItemNode::Describe(engine::TypeBuilder<CheckPlayerHasItemNode>& t) {
  DescribeNode(t);
}

// The player id is optional at this point; IsValid decides whether the parameter can do without
// it. The order of the last two Resolve calls matters: when the filter resolves, the item id is
// not tried and stays null, and FindItem uses that null to tell the two ways of searching apart.
bool CheckPlayerHasItemNode::OnInitialize() {
  Resolve(_playerId, Data().PlayerParam);
  return Resolve(_battleSession) && ScriptingUtils::IsValid(Data().PlayerParam, _playerId) &&
         (Resolve(_filter, Data().FilterParam) || Resolve(_itemId, Data().ItemIdPropertyId));
}

// One matching player is enough, and the search ends there. With no players selected, any_of gives
// false and the node fails.
NodeState CheckPlayerHasItemNode::OnUpdate() {
  const std::vector<int32_t> players = GetPlayers(Data().PlayerParam, *_battleSession, _playerId);
  return std::ranges::any_of(players, [this](int32_t playerId) { return HasItem(playerId); }) ? NodeState::Success
                                                                                              : NodeState::Failure;
}

// Checks one slot item by filter or by id. Only Contains looks into the content; for the other two
// check types the result can be nothing but the slot item when searching by id, which is what
// HasItem needs to compare it with the item in the hands.
const items::Item* CheckPlayerHasItemNode::FindItem(items::Item& slotItem) const {
  const bool recursively = Data().CheckType == ReadonlyData::EquipmentCheckType::Contains;
  if (!_itemId) return items::ItemUtils::GetCompatibleItemFromItem(&slotItem, FilterOf(_filter), recursively);
  if (slotItem.Id() == _itemId->Value) return &slotItem;
  return recursively && slotItem.Container() ? slotItem.Container()->FindItem(_itemId->Value, true) : nullptr;
}

// Walks the slots until FindItem gives a match, then applies the extra conditions of HoldInHands.
// A player without equipment has no item.
bool CheckPlayerHasItemNode::HasItem(int32_t playerId) const {
  const items::Equipment* equipment = _battleSession->GetPlayerEquipment(playerId);
  if (!equipment) return false;
  const items::Item* found = nullptr;
  for (int32_t i = 0; i < equipment->SlotsCount() && !found; ++i) {
    const items::EquipmentSlotType slotType = equipment->GetSlotType(i);
    const auto& wanted = Data().SlotsType;
    // For example, with two wanted slot types, slots of other types are passed over before their
    // item is even fetched.
    if (!wanted.empty() && std::ranges::find(wanted, slotType) == wanted.end()) continue;
    if (items::Item* slotItem = equipment->GetItemFromSlot(slotType)) found = FindItem(*slotItem);
  }
  // For Contains and Equipped, finding the item settles the answer, and the pointer turns into
  // true or false.
  if (!found || Data().CheckType != ReadonlyData::EquipmentCheckType::HoldInHands) return found;
  const auto* character =
      _battleSession->EntityManager().Get<CharacterState>(_battleSession->GetPlayerEntity(playerId));
  // The living check is needed because a player selected by id can be dead. The character can also
  // be absent, so it is tested before its active item is read.
  return !_battleSession->IsPlayerIsDead(playerId) && character && character->ActiveEquipmentId == found->Id();
}

// --- CheckUnlockRequirementsNode

void CheckUnlockRequirementsNode::Describe(engine::TypeBuilder<CheckUnlockRequirementsNode>& t) {
  t.TypeId("CheckUnlockRequirementsNode").Base<AbstractNode>();
  t.Field("_unlockRequirements", &CheckUnlockRequirementsNode::_unlockRequirements);
  t.Field("_updateTimeout", &CheckUnlockRequirementsNode::_updateTimeout);
}

// Copies the settings only. Resolved pointers, the timer and the gathered items stay at their
// defaults, so a clone has to be initialized before it can update.
std::unique_ptr<core::AbstractNode> CheckUnlockRequirementsNode::Clone() const {
  auto clone = std::make_unique<CheckUnlockRequirementsNode>();
  clone->_unlockRequirements = _unlockRequirements;
  clone->_updateTimeout = _updateTimeout;
  return clone;
}

bool CheckUnlockRequirementsNode::OnInitialize() {
  const core::BlackboardRuntimePropertyIds* ids = nullptr;
  // The ids must be resolved first, because the two calls after it read them; the && keeps a null
  // ids from being dereferenced.
  return Resolve(ids) && Resolve(_ownerPlayer, ids->OwnerPlayerId) && Resolve(_time, ids->TimeSinceStartup);
}

// Checks the requirements of the owner at intervals and keeps the previous state in between.
// Missing requirements count as not met.
NodeState CheckUnlockRequirementsNode::OnUpdate() {
  const float now = _time->Value;
  // OnStart sets the last time to 0, so the first check runs as soon as the clock has reached the
  // timeout.
  if (now - _lastUpdatedTime < _updateTimeout) return State();
  // Advancing by the timeout instead of to the current time keeps the rhythm free of drift. With a
  // timeout of 2 and a first check at 100, a check at 102.1 stores 102, so the next is due at 104
  // and not at 104.1. After a long gap, updates check one after another until the stored time has
  // caught up.
  _lastUpdatedTime = _lastUpdatedTime == 0 ? now : _lastUpdatedTime + _updateTimeout;
  // Items that cannot be gathered are an Error, to be told apart from requirements that are not
  // met.
  if (!SessionScriptingUtils::TryGatherPlayerEquippedItems(_ownerPlayer->Value, Context(), _items))
    return NodeState::Error;
  const bool isMet =
      _unlockRequirements && _unlockRequirements->IsCompatible(_items.Items, items::FilterPolicy::WithAny);
  return isMet ? NodeState::Success : NodeState::Failure;
}

// --- AbstractGetItemIdNode

void GetItemIdNodeData::Describe(engine::TypeBuilder<GetItemIdNodeData>& t) {
  t.Field("FilterParam", &GetItemIdNodeData::FilterParam);
  t.Field("PlayerParam", &GetItemIdNodeData::PlayerParam);
  t.Field("LocationIdParam", &GetItemIdNodeData::LocationIdParam);
  t.Field("SceneObjectIdParam", &GetItemIdNodeData::SceneObjectIdParam);
  t.Field("OutputItemIdPropertyId", &GetItemIdNodeData::OutputItemIdPropertyId);
}

void AbstractGetItemIdNode::Describe(engine::TypeBuilder<AbstractGetItemIdNode>& t) {
  t.Base<AbstractNode>();
}

// The results of the first four calls are ignored on purpose, as each search needs different
// parameters. A derived node must test in its own OnInitialize the pointers that its FindItemId
// reads unconditionally.
bool AbstractGetItemIdNode::ResolveFrom(const GetItemIdNodeData& data) {
  Resolve(_playerId, data.PlayerParam);
  Resolve(_filter, data.FilterParam);
  Resolve(_locationId, data.LocationIdParam);
  Resolve(_sceneObjectId, data.SceneObjectIdParam);
  return Resolve(_battleSession) && Resolve(_output, data.OutputItemIdPropertyId);
}

// On failure the output variable is left alone, so it may still hold the id of an earlier search.
// Scripts have to go by the returned state.
NodeState AbstractGetItemIdNode::OnUpdate() {
  const UniqueId itemId = FindItemId();
  if (itemId.IsEmpty()) return NodeState::Failure;
  _output->Value = itemId;
  return NodeState::Success;
}

// --- Nodes that find items

void GetItemIdFromEquipmentNode::Describe(engine::TypeBuilder<GetItemIdFromEquipmentNode>& t) {
  DescribeNode(t);
}

bool GetItemIdFromEquipmentNode::OnInitialize() {
  return ResolveFrom(Data()) && ScriptingUtils::IsValid(Data().PlayerParam, _playerId);
}

// Players are tried in the order of GetPlayers, and the first one with a fitting item decides the
// result.
UniqueId GetItemIdFromEquipmentNode::FindItemId() const {
  for (const int32_t playerId : GetPlayers(Data().PlayerParam, *_battleSession, _playerId))
    if (const items::Item* item = items::ItemUtils::GetCompatibleItemFromEquipment(
            _battleSession->GetPlayerEquipment(playerId), FilterOf(_filter), true))
      return item->Id();
  return {};
}

// Returns the first dropped item that fits the filter and lies in the box, if these are given; empty without one.
static UniqueId FindDroppedItem(const BattleSession& session, const items::IItemsFilter* filter,
                                const engine::Aabb* box) {
  engine::World& world = session.EntityManager();
  UniqueId found;
  Each(world.NewQuery().All<DroppedItem>(), [&](engine::Entity entity) {
    // The query visits its entities to the end, so this test makes the rest return early once an
    // id is found. The position is checked before the item is looked up.
    if (!found.IsEmpty() || (box && !box->Contains(engine::PoseOf(world, entity).position))) return;
    const UniqueId& itemId = world.Get<DroppedItem>(entity)->Id;
    const items::Item* item = session.ItemsManager().Find(itemId);
    // A dropped entity whose id the items manager does not know is skipped, with or without a
    // filter.
    if (item && (!filter || filter->IsCompatible(*item))) found = itemId;
  });
  return found;
}

void GetItemIdFromMapItemsNode::Describe(engine::TypeBuilder<GetItemIdFromMapItemsNode>& t) {
  DescribeNode(t);
}

UniqueId GetItemIdFromMapItemsNode::FindItemId() const {
  return FindDroppedItem(*_battleSession, FilterOf(_filter), nullptr);
}

void GetItemIdFromLocationItemsNode::Describe(engine::TypeBuilder<GetItemIdFromLocationItemsNode>& t) {
  DescribeNode(t);
}

// Turns the location into a box around its entity and searches the dropped items in it. Reading
// _locationId without a test relies on OnInitialize having required it.
UniqueId GetItemIdFromLocationItemsNode::FindItemId() const {
  engine::World& world = _battleSession->EntityManager();
  std::optional<engine::Aabb> box;
  Each(world.NewQuery().All<Location, TriggerZone>(), [&](engine::Entity entity) {
    // The first entity with the wanted id supplies the box; further ones with the same id are
    // ignored.
    if (box || world.Get<Location>(entity)->Id != _locationId->Value) return;
    const engine::Vec3 center = engine::PoseOf(world, entity).position;
    // Half the size goes to either side of the centre: a centre of (10, 0, 10) and a size of (4,
    // 2, 6) give a box from (8, -1, 7) to (12, 1, 13).
    const engine::Vec3 half = world.Get<TriggerZone>(entity)->OverlapBox.Size() * 0.5f;
    box = engine::Aabb{center - half, center + half};
  });
  // An unknown location yields an empty id and thus Failure; it must not fall back to a null box,
  // which would search the whole map.
  return box ? FindDroppedItem(*_battleSession, FilterOf(_filter), &*box) : UniqueId();
}

void GetItemIdFromSceneObjectId::Describe(engine::TypeBuilder<GetItemIdFromSceneObjectId>& t) {
  DescribeNode(t);
}

// Does no search: it passes on the item id already stored in the scene object id. The filter and
// the player play no part.
UniqueId GetItemIdFromSceneObjectId::FindItemId() const {
  return _sceneObjectId->Value ? _sceneObjectId->Value->ItemId : UniqueId();
}

// --- SetOwnedItemConditionNode

void Describe(engine::TypeBuilder<SetOwnedItemConditionNodeData::ConditionOperationType>& t) {
  using Type = SetOwnedItemConditionNodeData::ConditionOperationType;
  t.Value("Set", Type::Set).Value("Change", Type::Change);
}

void SetOwnedItemConditionNodeData::Describe(engine::TypeBuilder<SetOwnedItemConditionNodeData>& t) {
  t.Field("FilterParam", &SetOwnedItemConditionNodeData::FilterParam);
  t.Field("OperationType", &SetOwnedItemConditionNodeData::OperationType);
  t.Field("UseRandomValue", &SetOwnedItemConditionNodeData::UseRandomValue);
  t.Field("ConditionParam", &SetOwnedItemConditionNodeData::ConditionParam);
  t.Field("MinConditionParam", &SetOwnedItemConditionNodeData::MinConditionParam);
  t.Field("MaxConditionParam", &SetOwnedItemConditionNodeData::MaxConditionParam);
  t.Field("RecursivelyParam", &SetOwnedItemConditionNodeData::RecursivelyParam);
  t.Field("PlayerParam", &SetOwnedItemConditionNodeData::PlayerParam);
}

void SetOwnedItemConditionNode::Describe(engine::TypeBuilder<SetOwnedItemConditionNode>& t) {
  DescribeNode(t);
  t.Implements<engine::IInjectable>();
}

// The manager is optional. Without it ChangeIfWanted does nothing, and the node still reports
// Success.
void SetOwnedItemConditionNode::InjectFrom(engine::Scope& scope) {
  _conditions = scope.TryGet<IItemsConditionManager>();
}

bool SetOwnedItemConditionNode::OnInitialize() {
  Resolve(_filter, Data().FilterParam);
  Resolve(_recursively, Data().RecursivelyParam);
  if (!Resolve(_battleSession)) return false;
  // Only the parameters of the chosen mode are required. GetValue dereferences them untested and
  // must branch on the same flag.
  return Data().UseRandomValue
             ? Resolve(_minCondition, Data().MinConditionParam) && Resolve(_maxCondition, Data().MaxConditionParam)
             : Resolve(_condition, Data().ConditionParam);
}

// Success says that the players were gone through, not that an item was changed.
NodeState SetOwnedItemConditionNode::OnUpdate() {
  ScriptingUtils::ForAllCompatiblePlayer(Data().PlayerParam, Blackboard(), _battleSession,
                                         [this](int32_t playerId) { ChangeItems(playerId); });
  return NodeState::Success;
}

void SetOwnedItemConditionNode::ChangeItems(int32_t playerId) const {
  const items::Equipment* equipment = _battleSession->FindEquipmentByPlayerId(playerId);
  if (!equipment) return;
  const bool recursively = _recursively && _recursively->Value;
  for (int32_t i = 0; i < equipment->SlotsCount(); ++i) {
    const items::Item* item = equipment->GetItemFromSlot(i);
    if (!item) continue;
    ChangeIfWanted(*item);
    // The content of a weapon is changed along with it even when the recursive flag is off; other
    // containers need the flag.
    if (item->Container() && (recursively || item->GetComponent<items::IWeaponComponent>()))
      for (const items::Item& inside : item->Container()->GetItems(true)) ChangeIfWanted(inside);
  }
}

// Applies the change to one item, provided that it has a condition and fits the filter.
void SetOwnedItemConditionNode::ChangeIfWanted(const items::Item& item) const {
  const items::IItemsFilter* filter = FilterOf(_filter);
  const auto* condition = item.GetComponent<items::ConditionComponent>();
  if ((filter && !filter->IsCompatible(item)) || !condition || !_conditions) return;
  // Fetched after the tests and once per item, so random mode draws a new number for each item
  // that is changed and none for the others.
  const float value = GetValue();
  // Change takes the value as a signed difference, while Set computes the difference to the
  // current condition, capped at its maximum. Setting 40 on an item with condition 70 and maximum
  // 60 gives 40 - 60 = -20, a decrease by 20.
  const float delta = Data().OperationType == ReadonlyData::ConditionOperationType::Change
                          ? value
                          : value - std::min(condition->Value(), condition->MaxValue());
  if (delta > 0) {
    _conditions->IncreaseCondition(item.Id(), delta);
  } else {
    // The sign is removed because the direction lies in the choice of method. A difference of 0
    // also ends up here.
    _conditions->DecreaseCondition(item.Id(), -delta);
  }
}

float SetOwnedItemConditionNode::GetValue() const {
  if (!Data().UseRandomValue) return _condition->Value;
  // A draw of 0.25 between 20 and 60 gives 30.
  return core::MinMaxRange{_minCondition->Value, _maxCondition->Value}.Lerp01(
      static_cast<float>(Context().GetRandomizer().NextDouble()));
}

// --- SpawnItemNode

void SpawnItemNodeData::Describe(engine::TypeBuilder<SpawnItemNodeData>& t) {
  t.Field("SpawnPointParam", &SpawnItemNodeData::SpawnPointParam);
  t.Field("ItemParam", &SpawnItemNodeData::ItemParam);
  t.Field("IsPersonalParam", &SpawnItemNodeData::IsPersonalParam);
}

void SpawnItemNode::Describe(engine::TypeBuilder<SpawnItemNode>& t) {
  DescribeNode(t);
  t.Implements<engine::IInjectable>();
}

void SpawnItemNode::InjectFrom(engine::Scope& scope) {
  _presets = scope.TryGet<items::IItemPresetDataRepository>();
  _templates = scope.TryGet<items::IItemTemplatesRepository>();
}

// Fails unless both repositories were injected, so InjectFrom has to run first. The personal flag
// alone is optional, and its absence means not personal.
bool SpawnItemNode::OnInitialize() {
  const core::BlackboardRuntimePropertyIds* ids = nullptr;
  Resolve(_isPersonal, Data().IsPersonalParam);
  return _presets && _templates && Resolve(_battleSession) && Resolve(_eventManager) && Resolve(ids) &&
         Resolve(_ownerPlayer, ids->OwnerPlayerId) && Resolve(_spawnPoint, Data().SpawnPointParam) &&
         Resolve(_item, Data().ItemParam);
}

// Generates the items and publishes one event for each; the node itself does not place them in the
// world.
NodeState SpawnItemNode::OnUpdate() {
  // The properties were resolved, but their values can still be empty when the node runs.
  if (!_spawnPoint->Value || !_item->Value) return NodeState::Error;
  const std::vector<items::Item*> playerItems = _battleSession->GetPlayerAccountItems(_ownerPlayer->Value);
  // Left empty, so no weight is modified for this generation.
  const std::unordered_map<UniqueId, float> usualWeights;
  std::vector<items::ItemPtr> made;
  _item->Value->Generate({.Presets = *_presets,
                          .Templates = *_templates,
                          .WeightModifiers = usualWeights,
                          .ItemsManager = _battleSession->ItemsManager(),
                          .PlayerItems = playerItems},
                         made);
  for (const items::ItemPtr& item : made) {
    items::SpawnItemEventArgs event;
    event.ItemId = item->Id();
    event.SpawnSourceId = _spawnPoint->Value->ItemSpawnPointId;
    if (_isPersonal && _isPersonal->Value) event.SpawnOptions = items::ItemSpawnOptions::Personal;
    // Filled in even for items that are not personal; the spawn option above is what marks them as
    // such.
    event.PersonalForPlayerId = _ownerPlayer->Value;
    _eventManager->Publish(std::move(event));
  }
  // A generation that yields nothing is a Failure, unlike the Error for missing input.
  return made.empty() ? NodeState::Failure : NodeState::Success;
}

}  // namespace battle
