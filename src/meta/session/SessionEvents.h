#pragma once

#include <cstdint>
#include <optional>

#include "core/events/GameEventArgs.h"
#include "core/values/UniqueId.h"
#include "meta/session/BattlePlayerStatistics.h"

// Events about the players of a session, for scripts and quests. Player ids are those of the session, not those of
// accounts.
namespace meta {

// --- Start and end of the raid

// On the server: a player has received all data for the raid.
class StartedSessionEventArgs final : public core::GameEventArgs, public core::IPlayerIdProvider {
 public:
  ENGINE_TYPE(StartedSessionEventArgs)
  explicit StartedSessionEventArgs(int32_t playerId = 0, int32_t mapId = 0) : PlayerId(playerId), MapId(mapId) {}

  int32_t PlayerId;
  int32_t MapId;

  int32_t GetPlayerId() const override { return PlayerId; }
};

// On the server: a player has reported that he is ready. On a client: its own character has appeared.
class ReadyForBattleEventArgs final : public core::GameEventArgs, public core::IEquitableGameEventArgs {
 public:
  ENGINE_TYPE(ReadyForBattleEventArgs)
  explicit ReadyForBattleEventArgs(int32_t playerId = 0, bool shelterMode = false)
      : PlayerId(playerId), ShelterMode(shelterMode) {}

  int32_t PlayerId;
  bool ShelterMode;

  // Ignores the player.
  bool IsMatched(const GameEventArgs& other) const override;
};

// These three are published in this order when the session ends for a player; EscapedEventArgs only after an escape.
class EscapedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(EscapedEventArgs)
  explicit EscapedEventArgs(int32_t playerId = 0) : PlayerId(playerId) {}

  int32_t PlayerId;
};

class BattleFinishedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(BattleFinishedEventArgs)
  explicit BattleFinishedEventArgs(int32_t playerId = 0,
                                   FinishedBattleResult battleResult = FinishedBattleResult::Escaped)
      : PlayerId(playerId), BattleResult(battleResult) {}

  int32_t PlayerId;
  FinishedBattleResult BattleResult;
};

class FinishedSessionEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(FinishedSessionEventArgs)
  explicit FinishedSessionEventArgs(int32_t playerId = 0) : PlayerId(playerId) {}

  int32_t PlayerId;
};

// --- Fights

enum class CharacterType : uint8_t {
  Talven = 0,  // a character of a player
  Hoarder = 1  // a character of a bot
};
void Describe(engine::TypeBuilder<CharacterType>& t);

// A character has harmed another character, or itself.
class AssaultingEventArgsBase : public core::GameEventArgs {
 public:
  ENGINE_TYPE(AssaultingEventArgsBase)

  int32_t AssaulterPlayerId;
  CharacterType AssaulterCharacterType;
  int32_t VictimPlayerId;
  CharacterType VictimCharacterType;
  core::UniqueId AssaultingItemId;
  int32_t BodyPart;
  float FromDistance;  // metres

  // False when the player has only hurt himself.
  bool IsPlayerAssaulter(std::optional<int32_t> playerId) const {
    return playerId == AssaulterPlayerId && AssaulterPlayerId != VictimPlayerId;
  }
  bool IsPlayerVictim(std::optional<int32_t> playerId) const { return playerId == VictimPlayerId; }

 protected:
  AssaultingEventArgsBase(int32_t assaulterPlayerId, CharacterType assaulterCharacterType, int32_t victimPlayerId,
                          CharacterType victimCharacterType, const core::UniqueId& assaultingItemId, int32_t bodyPart,
                          float fromDistance);
};

class KillEventArgs final : public AssaultingEventArgsBase {
 public:
  ENGINE_TYPE(KillEventArgs)
  KillEventArgs(int32_t assaulterPlayerId, CharacterType assaulterCharacterType, int32_t victimPlayerId,
                CharacterType victimCharacterType, const std::optional<core::UniqueId>& victimAuthenticatorChipId,
                const core::UniqueId& assaultingItemId, float fromDistance, int32_t bodyPart)
      : AssaultingEventArgsBase(assaulterPlayerId, assaulterCharacterType, victimPlayerId, victimCharacterType,
                                assaultingItemId, bodyPart, fromDistance),
        VictimAuthenticatorChipId(victimAuthenticatorChipId) {}

  std::optional<core::UniqueId> VictimAuthenticatorChipId;
};

// --- Places

enum class LocationInteractionType : uint8_t { Enter = 0, Leave = 1 };
void Describe(engine::TypeBuilder<LocationInteractionType>& t);

// On the server: a player's character has entered or left a named area of the map.
class LocationInteractionEventArgs final : public core::GameEventArgs,
                                           public core::IEquitableGameEventArgs,
                                           public core::IPlayerIdProvider {
 public:
  ENGINE_TYPE(LocationInteractionEventArgs)
  LocationInteractionEventArgs() = default;
  LocationInteractionEventArgs(int32_t playerId, int32_t locationId, LocationInteractionType interactionType)
      : PlayerId(playerId), LocationId(locationId), InteractionType(interactionType) {}

  int32_t PlayerId = 0;
  int32_t LocationId = 0;
  LocationInteractionType InteractionType = LocationInteractionType::Enter;

  // Ignores the player.
  bool IsMatched(const GameEventArgs& other) const override;
  int32_t GetPlayerId() const override { return PlayerId; }
};

// A player's character has entered or left an exit zone.
class ExitZoneInteractionEventArgs final : public core::GameEventArgs, public core::IPlayerIdProvider {
 public:
  ENGINE_TYPE(ExitZoneInteractionEventArgs)
  ExitZoneInteractionEventArgs(int32_t playerId, int32_t exitZoneId, LocationInteractionType interactionType)
      : PlayerId(playerId), ExitZoneId(exitZoneId), InteractionType(interactionType) {}

  int32_t PlayerId;
  int32_t ExitZoneId;
  LocationInteractionType InteractionType;

  int32_t GetPlayerId() const override { return PlayerId; }
};

// --- Objects and items. Published on the server, too; design data can contain both kinds of events as patterns

class ActiveObjectOnSceneInteractionEventArgs final : public core::GameEventArgs,
                                                      public core::IEquitableGameEventArgs,
                                                      public core::IPlayerIdProvider {
 public:
  ENGINE_TYPE(ActiveObjectOnSceneInteractionEventArgs)
  ActiveObjectOnSceneInteractionEventArgs() = default;
  ActiveObjectOnSceneInteractionEventArgs(int32_t playerId, int32_t objectId, int32_t objectState)
      : PlayerId(playerId), ObjectId(objectId), ObjectState(objectState) {}

  int32_t PlayerId = 0;
  int32_t ObjectId = 0;
  int32_t ObjectState = 0;  // before the player has used it

  // Ignores the player.
  bool IsMatched(const GameEventArgs& other) const override;
  int32_t GetPlayerId() const override { return PlayerId; }
};

class InteractWithItemEventArgs final : public core::GameEventArgs,
                                        public core::IEquitableGameEventArgs,
                                        public core::IPlayerIdProvider {
 public:
  ENGINE_TYPE(InteractWithItemEventArgs)
  InteractWithItemEventArgs() = default;
  InteractWithItemEventArgs(int32_t playerId, const core::UniqueId& itemId) : PlayerId(playerId), ItemId(itemId) {}

  int32_t PlayerId = 0;
  core::UniqueId ItemId;

  // Ignores the player.
  bool IsMatched(const GameEventArgs& other) const override;
  int32_t GetPlayerId() const override { return PlayerId; }
};

}  // namespace meta
