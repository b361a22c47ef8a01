/*
 * Script nodes that request bots and one that counts them. The spawn nodes create no bots
 * themselves: they choose spawn points, presets and players at random and publish events through
 * the event manager. Each node resolves its properties in OnInitialize and reads their values only
 * in OnStart or OnUpdate, so a script can change them in between. Properties whose Resolve result
 * is ignored are optional and may be null later. CalculateBotsCountNode works the other way round
 * and writes its result into a property.
 */
#include "ai/spawn/SpawnBotNodes.h"

#include <algorithm>

#include "ai/agents/AIAgentsManager.h"
#include "ai/spawn/SpawnBotEvents.h"
#include "battle/rules/scripting/ScriptingUtils.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/world/SpawnPoints.h"
#include "core/events/EventManager.h"
#include "core/random/Selectors.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/Equipment.h"
#include "meta/guidance/SceneObjectId.h"

namespace ai {

using core::NodeState;
using core::UniqueId;

static engine::Xorshift32 MakeRandom() {
  return engine::Xorshift32::FromSeed(core::RandomUtils::CalculateRandomSeedFromTicks());
}

// An unresolved property and one without a value both give an empty id, so callers need just one
// check.
static UniqueId SpawnPointOf(const meta::SceneObjectIdProperty* property) {
  return property && property->Value ? property->Value->BotSpawnPointId : UniqueId();
}

// Draws an index by weight. Returns -1 when the weights, which come from design data, allow none.
static int32_t ChooseByWeight(std::span<const float> weights, engine::Xorshift32& random) {
  // One negative weight rejects the whole set, not only its own entry.
  if (std::ranges::any_of(weights, [](float weight) { return weight < 0; })) return -1;
  core::IndexByWeightSelector selector;
  selector.AddRange(weights);
  return selector.GetIndex(random.NextFloat());
}

// --- AbstractSpawnBotNode

AbstractSpawnBotNode::AbstractSpawnBotNode() : _random(MakeRandom()) {}

void AbstractSpawnBotNode::Describe(engine::TypeBuilder<AbstractSpawnBotNode>& t) {
  t.Base<AbstractNode>().Implements<engine::IInjectable>();
}

// Has to run before OnInitialize, which needs this id. Without the constants the id stays empty
// and the node fails to initialize.
void AbstractSpawnBotNode::InjectFrom(engine::Scope& scope) {
  if (const auto* constants = scope.TryGet<items::IGameplayConstantsDataRepository>())
    _ownerPlayerPropertyId = constants->GetData().BlackboardSettings.RuntimePropertyIds.OwnerPlayerId;
}

bool AbstractSpawnBotNode::OnInitialize() {
  return Resolve(_eventManager) && !_ownerPlayerPropertyId.IsEmpty() && Resolve(_ownerPlayer, _ownerPlayerPropertyId);
}

// --- SpawnBotsNode

void SpawnBotsNodeData::Describe(engine::TypeBuilder<SpawnBotsNodeData>& t) {
  t.Field("CountParam", &SpawnBotsNodeData::CountParam);
  t.Field("BotSpawnPointIdsParam", &SpawnBotsNodeData::BotSpawnPointIdsParam);
  t.Field("BotPresetIdsParam", &SpawnBotsNodeData::BotPresetIdsParam);
  t.Field("BotPresetChancesParam", &SpawnBotsNodeData::BotPresetChancesParam);
}

void SpawnBotsNode::Describe(engine::TypeBuilder<SpawnBotsNode>& t) {
  DescribeNode(t);
}

// Count and chances are optional. Without a count the node requests no bots and still succeeds;
// without chances all presets are equally likely.
bool SpawnBotsNode::OnInitialize() {
  Resolve(_count, Data().CountParam);
  Resolve(_chances, Data().BotPresetChancesParam);
  return AbstractSpawnBotNode::OnInitialize() && Resolve(_spawnPoints, Data().BotSpawnPointIdsParam) &&
         Resolve(_presets, Data().BotPresetIdsParam);
}

// Weights are relative and needn't add up to 100. For three presets with the chances 50, null and
// 25 the result is 50, 100 and 25, so the first is drawn in 50 of 175 cases. A list of another
// length can't be matched to the presets and is ignored as a whole. The caller has to make sure
// that the presets have a value.
std::vector<float> SpawnBotsNode::GetChances() const {
  std::vector<float> chances(_presets->Value->size(), 100);
  if (!_chances || !_chances->Value || _chances->Value->size() != chances.size()) return chances;
  for (size_t i = 0; i < chances.size(); ++i)
    if (const auto& chance = (*_chances->Value)[i]) chances[i] = static_cast<float>(chance->Value);
  return chances;
}

// Publishes one event for each bot. Failure in the middle of the loop doesn't take back the events
// that are already out.
NodeState SpawnBotsNode::OnUpdate() {
  if (!_spawnPoints->Value || _spawnPoints->Value->empty() || !_presets->Value || _presets->Value->empty())
    return NodeState::Error;
  const std::vector<float> chances = GetChances();
  // A copy, because the loop takes used points out of it and the property must keep its list.
  auto available = *_spawnPoints->Value;
  for (int32_t left = _count ? _count->Value : 0; left > 0; --left) {
    const uint32_t index = _random.NextIndex(static_cast<uint32_t>(available.size()));
    // The id has to be read before the swap, which puts another point at this index.
    const UniqueId spawnPointId = SpawnPointOf(available[index].get());
    std::swap(available[index], available.back());
    available.pop_back();
    // Each point is used once before any is used again. With points A and B and a count of 5, both
    // come twice and one of them a third time. Refilling right here also keeps the list from being
    // empty at the next draw.
    if (available.empty()) available = *_spawnPoints->Value;
    const int32_t choice = ChooseByWeight(chances, _random);
    const UniqueId presetId = choice < 0 ? UniqueId()
                                         : BotPresetIdPropertyExtension::GetUniqueIdValueOrDefault(
                                               (*_presets->Value)[static_cast<size_t>(choice)].get());
    if (spawnPointId.IsEmpty() || presetId.IsEmpty()) return NodeState::Failure;
    SpawnBotEventArgs event;
    event.PlayerId = _ownerPlayer->Value;
    event.BotSpawnPointId = spawnPointId;
    event.BotPresetId = presetId;
    _eventManager->Publish(std::move(event));
  }
  return NodeState::Success;
}

// --- SpawnBotInAreaNode

void SpawnBotInAreaNodeData::Describe(engine::TypeBuilder<SpawnBotInAreaNodeData>& t) {
  t.Field("BotSpawnPointIdParam", &SpawnBotInAreaNodeData::BotSpawnPointIdParam);
  t.Field("BotPresetIdParam", &SpawnBotInAreaNodeData::BotPresetIdParam);
  t.Field("CountParam", &SpawnBotInAreaNodeData::CountParam);
  t.Field("IgnoreGuardAreaFromSpawnPointParam", &SpawnBotInAreaNodeData::IgnoreGuardAreaFromSpawnPointParam);
  t.Field("SpawnOnGroundParam", &SpawnBotInAreaNodeData::SpawnOnGroundParam);
  t.Field("NearPlayerParam", &SpawnBotInAreaNodeData::NearPlayerParam);
  t.Field("PlayerPropertyParam", &SpawnBotInAreaNodeData::PlayerPropertyParam);
  t.Field("MinDistanceToPlayerParam", &SpawnBotInAreaNodeData::MinDistanceToPlayerParam);
  t.Field("MaxDistanceToPlayerParam", &SpawnBotInAreaNodeData::MaxDistanceToPlayerParam);
}

void SpawnBotInAreaNode::Describe(engine::TypeBuilder<SpawnBotInAreaNode>& t) {
  DescribeNode(t);
}

SpawnBotInAreaNode::SpawnBotInAreaNode() : _random(MakeRandom()) {}

// Missing parameters don't stop the node here. OnUpdate checks the spawn point and the preset, and
// the others fall back to defaults.
bool SpawnBotInAreaNode::OnInitialize() {
  const ReadonlyData& params = Data();
  Resolve(_spawnPoint, params.BotSpawnPointIdParam);
  Resolve(_preset, params.BotPresetIdParam);
  Resolve(_count, params.CountParam);
  Resolve(_ignoreGuardArea, params.IgnoreGuardAreaFromSpawnPointParam);
  Resolve(_spawnOnGround, params.SpawnOnGroundParam);
  Resolve(_nearPlayer, params.NearPlayerParam);
  Resolve(_minDistance, params.MinDistanceToPlayerParam);
  Resolve(_maxDistance, params.MaxDistanceToPlayerParam);
  return Resolve(_battleSession) && Resolve(_eventManager);
}

NodeState SpawnBotInAreaNode::OnUpdate() {
  // Request reads the preset without a null check and relies on this test.
  if (SpawnPointOf(_spawnPoint).IsEmpty() || BotPresetIdPropertyExtension::GetUniqueIdValueOrDefault(_preset).IsEmpty())
    return NodeState::Error;
  const int32_t count = _count ? _count->Value : 0;
  std::vector<int32_t> players;
  if (_nearPlayer && _nearPlayer->Value)
    battle::ScriptingUtils::CollectAllCompatiblePlayer(Data().PlayerPropertyParam, Blackboard(), _battleSession,
                                                       players);
  // Either the spawn isn't meant to be near a player or none was found. One request then covers
  // the full count, with -1 for no player.
  if (players.empty()) {
    Request(-1, count);
    return NodeState::Success;
  }
  // Splits the count over the players. 7 bots for 3 players give batches of 2, 2, 2 and 1; 2 bots
  // for 5 players give two batches of 1. The minimum of 1 is needed because a batch of 0 would
  // never bring the loop to its end. The player is drawn anew for each batch, so one may get
  // several batches and another none.
  const int32_t batch = std::max(count / static_cast<int32_t>(players.size()), 1);
  for (int32_t left = count; left > 0; left -= batch)
    Request(players[_random.NextIndex(static_cast<uint32_t>(players.size()))], std::min(batch, left));
  return NodeState::Success;
}

void SpawnBotInAreaNode::Request(int32_t playerId, int32_t count) const {
  // An optional property that wasn't resolved gives the default of its type: false for the
  // switches and 0 for the distances.
  const auto valueOf = [](const auto* property) { return property ? property->Value : decltype(property->Value){}; };
  SpawnBotsInAreaEventArgs event;
  event.Request = {.PlayerId = playerId,
                   .BotSpawnPointSceneObjectId = SpawnPointOf(_spawnPoint),
                   .BotPresetId = _preset->Value,
                   .Count = count,
                   .NearPlayer = valueOf(_nearPlayer),
                   .MinDistanceToPlayer = valueOf(_minDistance),
                   .MaxDistanceToPlayer = valueOf(_maxDistance),
                   .IgnoreGuardAreaFromSpawnPoint = valueOf(_ignoreGuardArea),
                   .SpawnOnGround = valueOf(_spawnOnGround)};
  _eventManager->Publish(std::move(event));
}

// --- SpawnBotNodeDeprecated

void SpawnBotNodeDeprecatedData::BotPresetEntry::Describe(engine::TypeBuilder<BotPresetEntry>& t) {
  t.Field("BotPresetId", &BotPresetEntry::BotPresetId);
  t.Field("Chance", &BotPresetEntry::Chance);
  t.Field("OverrideSettingsId", &BotPresetEntry::OverrideSettingsId);
  t.Field("AiSettingsId", &BotPresetEntry::AiSettingsId);
  t.Field("OverrideIntroBehavior", &BotPresetEntry::OverrideIntroBehavior);
  t.Field("IntroBehavior", &BotPresetEntry::IntroBehavior);
  t.Field("OverrideSpawnIdleItem", &BotPresetEntry::OverrideSpawnIdleItem);
  t.Field("SpawnIdleItemTemplateId", &BotPresetEntry::SpawnIdleItemTemplateId);
  t.Field("OverrideFirstName", &BotPresetEntry::OverrideFirstName);
  t.Field("OverrideLastName", &BotPresetEntry::OverrideLastName);
  t.Field("OverrideBotAccountLevel", &BotPresetEntry::OverrideBotAccountLevel);
}

void SpawnBotNodeDeprecatedData::SpawnPointEntry::Describe(engine::TypeBuilder<SpawnPointEntry>& t) {
  t.Field("BotSpawnPointId", &SpawnPointEntry::BotSpawnPointId);
  t.Field("Tags", &SpawnPointEntry::Tags);
  t.Field("BotPresets", &SpawnPointEntry::BotPresets);
}

void SpawnBotNodeDeprecatedData::Describe(engine::TypeBuilder<SpawnBotNodeDeprecatedData>& t) {
  t.Field("SpawnPoints", &SpawnBotNodeDeprecatedData::SpawnPoints);
}

void SpawnBotNodeDeprecated::Describe(engine::TypeBuilder<SpawnBotNodeDeprecated>& t) {
  DescribeNode(t);
  // The type id differs from the class name. Data that refers to the node by this id depends on
  // it, so it has to stay when the class is renamed.
  t.TypeId("SpawnBotNode");
}

// Requests one bot for each spawn point in the data, with a preset drawn by weight from the list
// of that point.
NodeState SpawnBotNodeDeprecated::OnUpdate() {
  for (const auto& [spawnPointId, tags, presets] : Data().SpawnPoints) {
    std::vector<float> chances;
    for (const auto& preset : presets) chances.push_back(preset.Chance);
    const int32_t choice = ChooseByWeight(chances, _random);
    // Ends the whole node, so the points after this one get no bot, while those before it already
    // have their requests.
    if (choice < 0) return NodeState::Failure;
    const auto& preset = presets[static_cast<size_t>(choice)];
    SpawnBotEventArgs event;
    event.PlayerId = _ownerPlayer->Value;
    event.BotSpawnPointId = spawnPointId;
    event.BotPresetId = preset.BotPresetId;
    event.Tags = tags;
    // An id is copied only when its switch is on. Otherwise the field stays empty and the usual
    // value applies, even if the data still holds an id.
    if (preset.OverrideSettingsId) event.OverrideAiSettingsId = preset.AiSettingsId;
    if (preset.OverrideIntroBehavior) event.OverrideIntroBehavior = preset.IntroBehavior;
    if (preset.OverrideSpawnIdleItem) event.OverrideSpawnIdleItemTemplateId = preset.SpawnIdleItemTemplateId;
    // Names and level have no switch, since an empty name or a level of 0 already means no
    // override.
    event.OverrideFirstName = preset.OverrideFirstName;
    event.OverrideLastName = preset.OverrideLastName;
    event.OverrideBotAccountLevel = preset.OverrideBotAccountLevel;
    _eventManager->Publish(std::move(event));
  }
  return NodeState::Success;
}

// --- CalculateBotsCountNode

void CalculateBotsCountNodeData::Describe(engine::TypeBuilder<CalculateBotsCountNodeData>& t) {
  t.Field("AreaIdsParam", &CalculateBotsCountNodeData::AreaIdsParam);
  t.Field("BotItemsFilterParam", &CalculateBotsCountNodeData::BotItemsFilterParam);
  t.Field("OutputParam", &CalculateBotsCountNodeData::OutputParam);
}

void CalculateBotsCountNode::Describe(engine::TypeBuilder<CalculateBotsCountNode>& t) {
  DescribeNode(t);
  t.Implements<engine::IInjectable>();
}

void CalculateBotsCountNode::InjectFrom(engine::Scope& scope) {
  _agentsManager = scope.TryGet<AIAgentsManager>();
}

// The output must be bound to a blackboard property, as a constant in the node's data couldn't
// take the result. The areas and the filter are optional and only narrow the count.
bool CalculateBotsCountNode::OnInitialize() {
  Resolve(_areas, Data().AreaIdsParam);
  Resolve(_itemsFilter, Data().BotItemsFilterParam);
  const auto& output = Data().OutputParam._data;
  return Resolve(_battleSession) && _agentsManager && output.UseValueFromBlackboard &&
         Resolve(_output, output.PropertyId);
}

// Turns the ids of spawn points into the entities of their guard areas, which OnUpdate compares
// with those of the bots. Null entries and objects without an AIPlayerSpawnPoint are passed over.
void CalculateBotsCountNode::OnStart() {
  if (!_areas || !_areas->Value) return;
  const engine::World& world = _battleSession->EntityManager();
  for (const auto& area : *_areas->Value) {
    if (!area || !area->Value) continue;
    const engine::Entity entity = _battleSession->SceneObjectManager().FindSceneObjectEntity(area->Value.get(), -1);
    if (const auto* point = world.Get<battle::AIPlayerSpawnPoint>(entity))
      _guardAreas.push_back(point->GuardAreaEntity);
  }
}

// Without a filter every bot qualifies. With one, a bot that has no equipment can't match and
// isn't counted.
bool CalculateBotsCountNode::HasItems(int32_t playerId) const {
  if (!_itemsFilter || !_itemsFilter->Value) return true;
  const items::Equipment* equipment = _battleSession->GetPlayerEquipment(playerId);
  if (!equipment) return false;
  std::vector<items::Item*> all;
  equipment->GatherItems(all, true);
  return _itemsFilter->Value->IsCompatible(all, items::FilterPolicy::WithAny);
}

NodeState CalculateBotsCountNode::OnUpdate() {
  _output->Value = _battleSession->CalculateNumberOfPlayers([this](const battle::BattleSession::Player& player) {
    // Leaves out human players, ids of -1 and bots whose entity no longer exists. These quick
    // checks come first, so that items are gathered only for bots that pass them.
    if (player.Id == -1 || !player.IsBot || !_battleSession->EntityManager().Exists(player.Entity)) return false;
    // An empty list means no limit by area. Otherwise the area comes from the bot's agent, not
    // from its present position, and a bot without an agent isn't counted.
    if (!_guardAreas.empty()) {
      const AIAgent* agent = _agentsManager->TryGetAiAgent(player.Id);
      if (!agent || std::ranges::find(_guardAreas, agent->GuardAreaEntity) == _guardAreas.end()) return false;
    }
    return HasItems(player.Id);
  });
  return NodeState::Success;
}

}  // namespace ai
