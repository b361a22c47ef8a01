/*
 * Keeps what one bot knows and answers the questions its behaviour nodes ask: which settings
 * apply, how far it hears, whether it may shoot. Values come from the bot's own settings and
 * attributes, with global settings or fixed defaults behind them. BeginTurn records the ticks of
 * the current and the previous turn, on which TurnDuration and PressButton rely, so it has to run
 * before the nodes do. The agent also keeps snapshots of equipped containers, to restore their
 * content later.
 */
#include "ai/agents/AIAgent.h"

#include <algorithm>

#include "ai/agents/AIUtils.h"
#include "core/config/ConfigVar.h"
#include "core/events/EventBus.h"
#include "core/random/RandomUtils.h"
#include "core/values/MathUtils.h"
#include "engine/entity/World.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/types/TypeBuilder.h"
#include "items/attributes/IAttributeHost.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/StackableComponent.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/Equipment.h"
#include "items/model/IItemsContainer.h"

namespace ai {

using core::UniqueId;
using items::AttributeId;

namespace {

// The highest power level of AnxietyInfoObsolete.
constexpr float kMaxAnxiety = 100;

// Returns a reference to one of its arguments, so both have to outlive the result: don't pass
// temporaries.
const UniqueId& FirstGiven(const UniqueId& id, const UniqueId& otherwise) {
  return id.IsEmpty() ? otherwise : id;
}

void Refill(items::Item& item) {
  // The stack takes precedence: an item with both components gets only its quantity filled up.
  if (auto* stackable = item.GetComponent<items::StackableComponent>()) {
    stackable->SetQuantity(stackable->StackCapacity());
  } else if (auto* durability = item.GetComponent<items::DurabilityComponent>()) {
    durability->SetDurability(durability->MaxDurability());
  }
}

}  // namespace

void Describe(engine::TypeBuilder<AiFightMode>& t) {
  t.Value("Range", AiFightMode::Range).Value("Melee", AiFightMode::Melee);
}

const engine::CollisionWorld& AIDataSource::CollisionWorld() const {
  return World().Physics().Collisions();
}

// The initializers read the members, such as Settings, and not `sources`. Members are initialized
// in the order of their declaration, so Settings and GlobalSettings have to stay declared before
// StateSettings, and StateSettings before AlertState.
AIAgent::AIAgent(Sources sources)
    : PlayerId(sources.PlayerId),
      Equipment(sources.Equipment),
      Settings(sources.Settings),
      SoundsSettings(sources.SoundsSettings),
      WeaponsSettings(sources.WeaponsSettings),
      GlobalSettings(sources.GlobalSettings),
      DataSource(sources.DataSource),
      InfluenceMapManager(sources.InfluenceMapManager),
      EventPublisher(sources.EventPublisher),
      AttributeHost(std::move(sources.AttributeHost)),
      SpawnIntroBehavior(sources.SpawnIntroBehavior),
      StateSettings(Settings.CalmStateSettings, Settings.AlertStateSettings, Settings.FightStateSettings,
                    Settings.IdleStateSettings),
      AlertState(StateSettings, GlobalSettings.AlertLevelMaxValue, GlobalSettings.AlertLevelDecreasePerSecond),
      AnxietyInfoObsolete(kMaxAnxiety),
      Behavior(std::move(sources.Behavior)),
      _random(core::RandomUtils::CreateRandom()) {
  // The levels at which the states change are the same for all bots in the new mode, while the old
  // mode takes them from each bot's settings.
  if (Settings.DontUseOldAnxietyLevelMode) {
    StateSettings.InitializeFrom(GlobalSettings.AlertStateLevel, GlobalSettings.FightStateLevel);
  } else {
    StateSettings.InitializeFrom(Settings.AlertStateSettings.AlertLevelSettings,
                                 Settings.FightStateSettings.AlertLevelSettings);
  }
}

AIAgent::~AIAgent() = default;

// --- Settings and state

bool AIAgent::IsFriendlyFireAllowed() const {
  return AIUtils::FriendlyFireEnabled->BoolValue() || Settings.AllowFriendlyFire;
}

float AIAgent::VisionMaxDistance() const {
  return engine::MaxFirst(GetAttributeValueOrDefault(AttributeId::VisibilityMaxDistance, 100), 0);
}

const AiStateSettingsData& AIAgent::CurrentStateSettings() const {
  return StateSettings.GetStateSettings(CurrentAlertStateId, Controller.State == AIState::Idle);
}

float AIAgent::GetAttributeValueOrDefault(AttributeId attributeId, float defaultValue) const {
  return AttributeHost->TryGetFloatValue(attributeId).value_or(defaultValue);
}

float AIAgent::GetAttributeBaseValueOrDefault(AttributeId attributeId, float defaultValue) const {
  return AttributeHost->TryGetFloatBaseValue(attributeId).value_or(defaultValue);
}

const UniqueId& AIAgent::GetIntroBehaviorScriptId() const {
  // The intro given at the spawn wins over the one in the bot's settings, which wins over the
  // global default.
  return FirstGiven(SpawnIntroBehavior,
                    FirstGiven(Settings.BehaviorSettings.IntroBehaviorScriptId, GlobalSettings.IntroDefaultBehavior));
}

const UniqueId& AIAgent::GetCalmBehaviorScriptId() const {
  return FirstGiven(Settings.BehaviorSettings.CalmBehaviorScriptId, GlobalSettings.CalmDefaultBehavior);
}

const UniqueId& AIAgent::GetAlertBehaviorScriptId() const {
  return FirstGiven(Settings.BehaviorSettings.AlertBehaviorScriptId, GlobalSettings.AlertDefaultBehavior);
}

const UniqueId& AIAgent::GetFightBehaviorScriptId() const {
  return FirstGiven(Settings.BehaviorSettings.FightBehaviorScriptId, GlobalSettings.FightDefaultBehavior);
}

core::MinMaxRange AIAgent::GetRangeAttackAccuracyRange() const {
  const AiWeaponHandlingSettings* handling = WeaponInfo.ActiveSettings();
  if (!handling) return {};
  const float best = Settings.RangeFightSettings.AccuracyBase;
  // The lower end never exceeds the best accuracy: with a best of 0.7, a MinAccuracy of 0.2 gives
  // 0.2 to 0.7, and one of 0.9 gives 0.7 to 0.7.
  return {core::MathUtils::Clamp(handling->AimingSettings.MinAccuracy, 0.0f, best), best};
}

float AIAgent::GetHearingDistance() const {
  return CurrentStateSettings().HearingSettings.HearingDistance +
         GetAttributeValueOrDefault(AttributeId::HearingDistanceExtend, 0);
}

float AIAgent::GetHearingSensitivity() const {
  return engine::MinFirst(CurrentStateSettings().HearingSettings.HearingSensitivity,
                          GetAttributeValueOrDefault(AttributeId::HearingMaxSensitivity, 0));
}

bool AIAgent::IsReadyToShot() const {
  if (!EnemyInfo || EnemyInfo->BehindObstacle || !EnemyInfo->OnLineOfSight) return false;
  if (!WeaponInfo.IsWeaponEquipped() || CurrentAlertStateId != AiAlertStateId::Fight) return false;
  // Each mode keeps its own record of when the fight began, so the tick has to come from the mode
  // in use. With a FirstAttackTimeout of 1.5, the bot holds its fire for the first 1.5 seconds.
  const uint32_t fightTick =
      Settings.DontUseOldAnxietyLevelMode ? AlertState.LastEnterFightTick() : AnxietyInfoObsolete.LastEnterFightTick;
  return DataSource.DurationSinceTick(fightTick) >= Settings.RangeFightSettings.FirstAttackTimeout;
}

std::shared_ptr<AbstractSuspectArea> AIAgent::FindDangerousArea() {
  return AbstractSuspectAreaExtensions::FindDangerousArea(SuspectAreasList, DataSource.Tick(),
                                                          DataSource.TickInterval());
}

// --- Turns

void AIAgent::BeginTurn() {
  const uint32_t now = DataSource.Tick();
  // The first turn acts as if the previous one had been a tick earlier. After turns at ticks 100
  // and 104, _lastTurnTick is 100, and TurnDuration measures from tick 101.
  _lastTurnTick = _turnTick == 0 ? now - 1 : _turnTick;
  _turnTick = now;
}

float AIAgent::TurnDuration() const {
  return DataSource.DurationSinceTick(_lastTurnTick + 1);
}

// --- Actions

engine::Xorshift32 AIAgent::GetRandom() {
  return engine::Xorshift32::FromSeed(static_cast<uint32_t>(std::max(_random.Next(), 1)));  // a seed of 0 gives only 0
}

void AIAgent::PressButton(battle::Buttons::Keys key, int32_t actionIndex) {
  if (!Buttons) return;
  const uint32_t* pressedTick = ButtonPressedTick.Find(key);
  // With turns at ticks 100, 104 and 108, a press at 100 blocks the one at 104, where
  // _lastTurnTick is 100, but not the one at 108, where it is 104. A blocked press doesn't update
  // the tick, so a node that asks in every turn presses in every second one.
  if (pressedTick && *pressedTick >= _lastTurnTick) return;
  Buttons->Add({key, actionIndex});
  ButtonPressedTick.Set(key, DataSource.Tick());
}

void AIAgent::SendSignal(std::shared_ptr<const ISignalHandler> signalHandler, float distance) {
  SendAiSignalGameEventArgs event;
  // The signal holds its sender weakly, which works only for an agent owned by a shared_ptr. A
  // signal can thus outlive its sender, and receivers have to check the owner.
  event.Signal = std::make_shared<AISignal>(weak_from_this(), std::move(signalHandler), distance);
  EventPublisher.Publish(std::move(event));
}

void AIAgent::SetEnemyTarget(std::shared_ptr<AIEnemyInfo> enemyInfo) {
  // Choosing the same target again must not restart the timeout below.
  if (enemyInfo == EnemyInfo) return;
  EnemyInfo = std::move(enemyInfo);
  if (!EnemyInfo) return;
  Blackboard.LastChangeEnemyTargetTick = DataSource.Tick();
  Blackboard.ChangeEnemyTargetTimeout =
      WeaponInfo.ChangeTargetTimeoutRange().Lerp01(static_cast<float>(_random.NextDouble()));
}

// --- Equipment

void AIAgent::CacheEquippedItemFromSlot(items::EquipmentSlotType slotType) {
  const items::Item* item = Equipment.GetItemFromSlot(slotType);
  // An empty slot or a plain item leaves an earlier snapshot of the slot as it is; another
  // container replaces it.
  if (item && item->IsContainer())
    _equippedItemsCache[slotType] = items::ItemFactory::CreateDtoWithContainerFrom(*item);
}

void AIAgent::RestoreOriginalEquippedItems(items::IItemsManager& itemsManager) {
  for (const auto& [slotType, snapshot] : _equippedItemsCache) {
    items::Item* item = Equipment.GetItemFromSlot(slotType);
    // The snapshot applies only to the same kind of item: another one that has since been put in
    // the slot stays untouched.
    if (item && item->TemplateId() == snapshot.Item.TemplateId)
      items::ItemFactory::ApplyDtoWithContainer(itemsManager, *item, snapshot);
  }
}

void AIAgent::RestoreAndRefillEquippedItems(items::IItemsManager& itemsManager) {
  // The content has to be back first, so that the restored items get refilled too. The loop below
  // also covers slots whose item was exchanged: a new container gets its present content refilled,
  // a plain item is refilled itself.
  RestoreOriginalEquippedItems(itemsManager);
  for (const auto& [slotType, snapshot] : _equippedItemsCache) {
    items::Item* item = Equipment.GetItemFromSlot(slotType);
    if (!item) continue;
    if (!item->IsContainer()) {
      Refill(*item);
      continue;
    }
    for (items::Item& inside : item->Container()->GetItems(false)) Refill(inside);
  }
}

void AIAgent::Dispose() {
  // The agent leaves its squad while its target and lists are still there. Clearing them
  // afterwards releases the shared signals and enemy records, even if someone still holds the
  // agent.
  if (Squad) Squad->LeaveSquad(*this);
  SoundEventList.clear();
  IncomingSignalList.clear();
  EnemiesList.Clear();
  SuspectAreasList.clear();
  EnemyInfo.reset();
}

}  // namespace ai
