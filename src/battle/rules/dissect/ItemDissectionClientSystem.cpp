/*
 * Turns a dissect interaction on an item entity into an items operation on the client. Each update
 * goes through the entities that have an item id, an Interaction and the Dissectable mark, and
 * picks those whose action is kDissect. For these it builds a continuous operation, asks the
 * session's processor whether it may run, and either executes it or records the error on the
 * interacting character.
 */
#include "battle/rules/dissect/ItemDissectionClientSystem.h"

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/ContinuousOperationState.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/world/Interactions.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/operations/dissect/DissectItemContinuousOperation.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;

void ItemDissectionClientSystem::Describe(engine::TypeBuilder<ItemDissectionClientSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void ItemDissectionClientSystem::Place(engine::SystemPlace& p) {
  p.In("InteractionSystemGroup").On(engine::WorldKind::Client).NeedsServices();
}
void ItemDissectionClientSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession);
}

void ItemDissectionClientSystem::OnCreate() {
  _dissected = NewQuery().All<ItemId, Interaction, Dissectable>();
}
void ItemDissectionClientSystem::OnUpdate() {
  Each(_dissected, [this](Entity entity) {
    // The query matches interactions of any kind, so the action has to be checked for each entity.
    const Interaction& interaction = *GetWorld().Get<Interaction>(entity);
    if (interaction.Action == InteractionAction::kDissect)
      StartDissectItemOperation(entity, interaction.CharacterEntity);
  });
}

void ItemDissectionClientSystem::StartDissectItemOperation(Entity entity, Entity character) {
  engine::World& world = GetWorld();
  const core::UniqueId itemId = world.Get<ItemId>(entity)->Value;
  // Written before the processor is asked, so the predicted state names the item whatever the
  // answer is. A character without this state is passed over.
  if (auto* state = world.Get<CharacterPredictedState>(character)) state->InteractableId = itemId;
  const auto operation = std::make_shared<items::DissectItemContinuousOperation>(itemId, true);
  items::IItemsOperationProcessor& processor = _battleSession->ItemsOperationProcessor();
  // The same operation object is checked and then executed or questioned, because the reason for a
  // refusal is read from its ErrorCode afterwards.
  if (processor.CanExecute(*operation)) {
    processor.Execute(operation);
  } else if (auto* shown = world.Get<ContinuousOperationState>(character)) {
    shown->LastInteractionError = operation->ErrorCode;
  }
}

}  // namespace battle
