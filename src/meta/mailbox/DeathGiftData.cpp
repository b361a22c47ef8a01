/*
 * Lists the fields of gift data and event patterns for the type system, and decides when a pattern
 * for a finished match fits an event.
 */
#include "meta/mailbox/DeathGiftData.h"

#include "core/values/LeveledWrapperType.h"

namespace meta {

// The destructor is pure virtual to keep the class abstract, but destructors of derived classes
// still call it, so it needs a body.
AbstractGiftEventArgs::~AbstractGiftEventArgs() = default;

void AbstractGiftEventArgs::Describe(engine::TypeBuilder<AbstractGiftEventArgs>& t) {
  t.Base<core::GameEventArgs>();
  t.Field("AbsentShelterItemsFilter", &AbstractGiftEventArgs::AbsentShelterItemsFilter);
}

void PlayerFinishedMatchGiftEventArgs::Describe(engine::TypeBuilder<PlayerFinishedMatchGiftEventArgs>& t) {
  t.TypeId("PlayerFinishedMatchGiftEventArgs").Base<AbstractGiftEventArgs>();
  t.Field("BattleResultType", &PlayerFinishedMatchGiftEventArgs::BattleResultType);
}

// Besides the type, the result of the match has to be equal: a pattern for EscapedSuccessfully
// doesn't fit any other result.
bool PlayerFinishedMatchGiftEventArgs::IsCompatible(const AbstractGiftEventArgs& eventArgs) const {
  const auto* finished = engine::As<PlayerFinishedMatchGiftEventArgs>(&eventArgs);
  return finished && finished->BattleResultType == BattleResultType;
}

// Adds no fields, so the comparison of types in the base class is enough.
void SoldItemsGiftEventArgs::Describe(engine::TypeBuilder<SoldItemsGiftEventArgs>& t) {
  t.TypeId("SoldItemsGiftEventArgs").Base<AbstractGiftEventArgs>();
}

void DroppedItemGiftEventArgs::Describe(engine::TypeBuilder<DroppedItemGiftEventArgs>& t) {
  t.TypeId("DroppedItemGiftEventArgs").Base<AbstractGiftEventArgs>();
}

void DeathGiftData::Gift::Describe(engine::TypeBuilder<Gift>& t) {
  t.Field("LetterDescription", &Gift::LetterDescription);
  t.Field("Items", &Gift::Items);
}

void DeathGiftData::Describe(engine::TypeBuilder<DeathGiftData>& t) {
  t.Field("Id", &DeathGiftData::Id);
  t.Field("EditorName", &DeathGiftData::EditorName);
  t.Field("GiftPool", &DeathGiftData::GiftPool);
  t.Field("EventFilters", &DeathGiftData::EventFilters);
}

}  // namespace meta
