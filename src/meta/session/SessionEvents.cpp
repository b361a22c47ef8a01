/*
 * Registers the events of a raid with the type system and defines when two of them match. Events
 * that implement IEquitableGameEventArgs also have a type id, registered fields and an IsMatched
 * method; the others register just their base and, in part, IPlayerIdProvider. IsMatched receives
 * any GameEventArgs, so each version establishes the type of the other event before it looks at
 * its values. Who caused an event plays no part in matching.
 */
#include "meta/session/SessionEvents.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void StartedSessionEventArgs::Describe(engine::TypeBuilder<StartedSessionEventArgs>& t) {
  t.Base<GameEventArgs>().Implements<core::IPlayerIdProvider>();
}

void ReadyForBattleEventArgs::Describe(engine::TypeBuilder<ReadyForBattleEventArgs>& t) {
  t.TypeId("ReadyForBattleEventArgs").Base<GameEventArgs>().Implements<core::IEquitableGameEventArgs>();
  t.Field("PlayerId", &ReadyForBattleEventArgs::PlayerId);
  t.Field("ShelterMode", &ReadyForBattleEventArgs::ShelterMode);
}

bool ReadyForBattleEventArgs::IsMatched(const GameEventArgs& other) const {
  // The type alone decides. PlayerId and ShelterMode aren't compared, so the event of player 1
  // matches that of player 2 in another mode.
  return other.GetType().IsA<ReadyForBattleEventArgs>();
}

void EscapedEventArgs::Describe(engine::TypeBuilder<EscapedEventArgs>& t) {
  t.Base<GameEventArgs>();
}

void BattleFinishedEventArgs::Describe(engine::TypeBuilder<BattleFinishedEventArgs>& t) {
  t.Base<GameEventArgs>();
}

void FinishedSessionEventArgs::Describe(engine::TypeBuilder<FinishedSessionEventArgs>& t) {
  t.Base<GameEventArgs>();
}

void Describe(engine::TypeBuilder<CharacterType>& t) {
  t.Value("Talven", CharacterType::Talven);
  t.Value("Hoarder", CharacterType::Hoarder);
}

void AssaultingEventArgsBase::Describe(engine::TypeBuilder<AssaultingEventArgsBase>& t) {
  t.Base<GameEventArgs>();
}

// Assaulter and victim are passed as pairs of the same types, an id followed by a character type.
// The compiler won't notice when the two pairs are swapped, so callers must keep the order.
AssaultingEventArgsBase::AssaultingEventArgsBase(int32_t assaulterPlayerId, CharacterType assaulterCharacterType,
                                                 int32_t victimPlayerId, CharacterType victimCharacterType,
                                                 const core::UniqueId& assaultingItemId, int32_t bodyPart,
                                                 float fromDistance)
    : AssaulterPlayerId(assaulterPlayerId),
      AssaulterCharacterType(assaulterCharacterType),
      VictimPlayerId(victimPlayerId),
      VictimCharacterType(victimCharacterType),
      AssaultingItemId(assaultingItemId),
      BodyPart(bodyPart),
      FromDistance(fromDistance) {}

void KillEventArgs::Describe(engine::TypeBuilder<KillEventArgs>& t) {
  // Names the assaulting base rather than GameEventArgs, which a kill reaches through that base.
  t.Base<AssaultingEventArgsBase>();
}

void Describe(engine::TypeBuilder<LocationInteractionType>& t) {
  t.Value("Enter", LocationInteractionType::Enter);
  t.Value("Leave", LocationInteractionType::Leave);
}

void LocationInteractionEventArgs::Describe(engine::TypeBuilder<LocationInteractionEventArgs>& t) {
  t.TypeId("LocationInteractionEventArgs")
      .Base<GameEventArgs>()
      .Implements<core::IEquitableGameEventArgs, core::IPlayerIdProvider>();
  // The two registered fields are the ones that IsMatched compares. The player's id isn't
  // registered, although the event implements IPlayerIdProvider.
  t.Field("LocationId", &LocationInteractionEventArgs::LocationId);
  t.Field("InteractionType", &LocationInteractionEventArgs::InteractionType);
}

bool LocationInteractionEventArgs::IsMatched(const GameEventArgs& other) const {
  // Compares the addresses of the type descriptions, so the type must be exactly this one and a
  // derived event doesn't match. The check also makes the static_cast below valid.
  if (&other.GetType() != &StaticType()) return false;
  const auto& location = static_cast<const LocationInteractionEventArgs&>(other);
  // Both values must agree: entering a location doesn't match leaving the same location.
  return location.LocationId == LocationId && location.InteractionType == InteractionType;
}

void ExitZoneInteractionEventArgs::Describe(engine::TypeBuilder<ExitZoneInteractionEventArgs>& t) {
  t.Base<GameEventArgs>().Implements<core::IPlayerIdProvider>();
}

void ActiveObjectOnSceneInteractionEventArgs::Describe(
    engine::TypeBuilder<ActiveObjectOnSceneInteractionEventArgs>& t) {
  t.TypeId("ActiveObjectOnSceneInteractionEventArgs")
      .Base<GameEventArgs>()
      .Implements<core::IEquitableGameEventArgs, core::IPlayerIdProvider>();
  t.Field("ObjectId", &ActiveObjectOnSceneInteractionEventArgs::ObjectId);
  t.Field("ObjectState", &ActiveObjectOnSceneInteractionEventArgs::ObjectState);
}

bool ActiveObjectOnSceneInteractionEventArgs::IsMatched(const GameEventArgs& other) const {
  // Yields null for an event of another type, and the && below then stops before the pointer is
  // used.
  const auto* interaction = engine::As<ActiveObjectOnSceneInteractionEventArgs>(&other);
  // The same object in a different state is no match, so an event describes one particular state
  // of the object.
  return interaction && interaction->ObjectId == ObjectId && interaction->ObjectState == ObjectState;
}

void InteractWithItemEventArgs::Describe(engine::TypeBuilder<InteractWithItemEventArgs>& t) {
  t.TypeId("InteractWithItemEventArgs")
      .Base<GameEventArgs>()
      .Implements<core::IEquitableGameEventArgs, core::IPlayerIdProvider>();
  t.Field("ItemId", &InteractWithItemEventArgs::ItemId);
}

bool InteractWithItemEventArgs::IsMatched(const GameEventArgs& other) const {
  const auto* interaction = engine::As<InteractWithItemEventArgs>(&other);
  // Compares just the item's id, the one field registered above. Interactions of two players with
  // the same ItemId therefore match.
  return interaction && interaction->ItemId == ItemId;
}

}  // namespace meta
