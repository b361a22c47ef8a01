/*
 * Shows a visual for each dropped item that has one and hides it while a pick-up is being
 * predicted. The tag HasVisual moves entities between the two queries: new items get it, predicted
 * ones lose it. Once the prediction state is gone from an entity that still exists, it counts as
 * new and is shown again.
 */
#include "battle/items/DroppedItemVisualSystem.h"

#include "battle/items/DroppedItem.h"
#include "battle/items/DroppedItemPickup.h"
#include "battle/items/ItemEntityComponents.h"
#include "battle/visuals/ItemBakedVisualController.h"
#include "engine/base/Random.h"
#include "engine/entity/World.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/BaseComponent.h"

namespace battle {

namespace {

// It is shown, or has nothing to show.
struct HasVisual {};

// Things that can lie about in several ways are found in any of them.
void LieAnyhow(engine::SceneObject& visual) {
  auto* baked = visual.Find<ItemBakedVisualController>();
  // With nothing baked, the visual stays as it was loaded.
  if (baked && baked->BakedCount() > 0) baked->Apply(engine::PresentationRandom::Int(0, baked->BakedCount()));
}

}  // namespace

void DroppedItemVisualSystem::Describe(engine::TypeBuilder<DroppedItemVisualSystem>& t) {
  t.Base<engine::System>();
}
void DroppedItemVisualSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Client);
}

void DroppedItemVisualSystem::OnCreate() {
  _visuals.OnLoaded = LieAnyhow;
  _newItems = NewQuery().All<DroppedItem, ItemLink>().None<HasVisual, PickupPredictionState>();
  _takenItems = NewQuery().All<HasVisual, PickupPredictionState>();
}

void DroppedItemVisualSystem::OnUpdate() {
  Each(_newItems, [this](engine::Entity entity) {
    // Tagged before the item is looked at, so that one without a visual isn't tried again in each
    // update.
    GetWorld().Add(entity, HasVisual());
    const items::ItemPtr item = GetWorld().Get<ItemLink>(entity)->Item;
    const auto* base = item ? item->GetComponent<items::BaseComponent>() : nullptr;
    if (base && !base->DroppedVisualName().empty()) _visuals.Show(entity, base->DroppedVisualName());
  });
  Each(_takenItems, [this](engine::Entity entity) {
    GetWorld().Remove<HasVisual>(entity);
    _visuals.Hide(entity);
  });
  // Comes last, so that it sees what was shown and hidden in this update.
  _visuals.Update(GetWorld());
}

}  // namespace battle
