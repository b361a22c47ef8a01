#include "battle/rules/items/ItemInteractionSystems.h"

#include "battle/rules/character/CharacterState.h"
#include "battle/rules/items/ItemEntityComponents.h"
#include "battle/rules/items/ItemMessages.h"
#include "battle/rules/modes/GameModeManager.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/world/Interactions.h"
#include "core/wire/OperationProcessor.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "items/operations/moving/InspectItemsContainerOperations.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;

namespace {

const engine::Logger kClientLog = engine::Logger::Get("ItemInteractionClientSystem");
const engine::Logger kServerLog = engine::Logger::Get("ItemInteractionServerSystem");

void SetInteractable(engine::World& world, Entity character, const core::UniqueId& itemId) {
  if (auto* state = world.Get<CharacterPredictedState>(character)) state->InteractableId = itemId;
}

}  // namespace

void ItemInteractionClientSystem::Describe(engine::TypeBuilder<ItemInteractionClientSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void ItemInteractionClientSystem::Place(engine::SystemPlace& p) {
  p.In("InteractionSystemGroup").On(engine::WorldKind::Client).NeedsServices();
}
void ItemInteractionClientSystem::InjectFrom(engine::Scope& scope) {
  _battleSession = &scope.Get<BattleSession>();
  _operationProcessor = &scope.Get<core::OperationProcessor>();
  _inGameUiController = scope.TryGet<IInGameUiController>();
}

void ItemInteractionClientSystem::OnCreate() {
  _inspected = NewQuery().All<ItemId, Interaction, Inspectable>();
}
void ItemInteractionClientSystem::OnUpdate() {
  Each(_inspected, [this](Entity entity) {
    if (GetWorld().Get<Interaction>(entity)->Action == InteractionAction::kInspect)
      StartInspectItemContainerOperation(entity);
  });
}

void ItemInteractionClientSystem::StartInspectItemContainerOperation(Entity entity) {
  const core::UniqueId itemId = GetWorld().Get<ItemId>(entity)->Value;
  items::Item* item = _battleSession->ItemsManager().Find(itemId);
  const Entity character = GetWorld().Get<Interaction>(entity)->CharacterEntity;
  const auto refuse = [&world = GetWorld(), character] {
    if (world.Exists(character)) world.Add(character, SearchRefusedTag());
  };
  if (!item) {
    kClientLog.Error("Can't find inspectable item (ItemId={ItemId})", itemId);
    return refuse();
  }
  SetInteractable(GetWorld(), character, itemId);
  // Of a body what it wears is searched.
  const auto* body = dynamic_cast<const items::EquipmentContainerAdapter*>(item->Container());
  const core::UniqueId containerId = body ? body->Equipment().Id() : itemId;
  if (item->IsContainer() && item->Container()->IsInspected()) {
    _operationProcessor->Send(RefreshItemsContainerRequest(containerId), nullptr);
  } else if (!_inGameUiController) {
    _battleSession->ItemsOperationProcessor().Execute(
        std::make_shared<items::InspectItemsContainerContinuousOperation>(containerId), [refuse](const auto& result) {
          if (!result.Success) refuse();
        });
  }
  if (_inGameUiController) _inGameUiController->ShowLootingView(*item, true);
}

void ItemInteractionServerSystem::Describe(engine::TypeBuilder<ItemInteractionServerSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void ItemInteractionServerSystem::Place(engine::SystemPlace& p) {
  p.In("InteractionSystemGroup").On(engine::WorldKind::Server).NeedsServices();
}
void ItemInteractionServerSystem::InjectFrom(engine::Scope& scope) {
  _battleSession = &scope.Get<BattleSession>();
}

void ItemInteractionServerSystem::OnCreate() {
  _inspected = NewQuery().All<ItemId, Interaction, Inspectable>();
}

void ItemInteractionServerSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_inspected, [&](Entity entity) {
    const Interaction interaction = *world.Get<Interaction>(entity);
    const core::UniqueId itemId = world.Get<ItemId>(entity)->Value;
    if (interaction.Action != InteractionAction::kInspect) return;
    if (_battleSession->ItemsManager().Find(itemId)) return SetInteractable(world, interaction.CharacterEntity, itemId);
    kServerLog.Error("Can't find inspectable item (ItemId={ItemId})", itemId);
    if (auto* state = world.Get<CharacterState>(interaction.CharacterEntity))
      state->SetAction(CharacterBase::Action::None, interaction.Tick, 0);
  });
}

}  // namespace battle
