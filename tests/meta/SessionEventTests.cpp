/*
 * Checks value rules of session events, notifications and map settings: which player an event
 * concerns, when one event matches another as a pattern, which fields equality ignores and how
 * maps are found by scene name. Each test builds its own objects. The map test also fills the
 * shared type registry before it creates the resolver and reads its JSON.
 */
#include <gtest/gtest.h>

#include "core/serial/JsonAbstractionSerializer.h"
#include "core/serial/TypeResolver.h"
#include "engine/types/TypeRegistry.h"
#include "meta/Register.h"
#include "meta/maps/MapSettingsData.h"
#include "meta/notifications/BattleSessionNotification.h"
#include "meta/session/SessionEvents.h"

namespace meta {

TEST(SessionEvents, KillsNameAssaulterAndVictim) {
  const auto kill = [](int32_t assaulter, int32_t victim) {
    return KillEventArgs(assaulter, CharacterType::Talven, victim, CharacterType::Hoarder, {}, {}, 12, 1);
  };
  EXPECT_TRUE(kill(1, 2).IsPlayerAssaulter(1));
  EXPECT_FALSE(kill(1, 2).IsPlayerAssaulter(2));
  EXPECT_TRUE(kill(1, 2).IsPlayerVictim(2));
  EXPECT_FALSE(kill(3, 3).IsPlayerAssaulter(3)) << "a player who kills himself is only a victim";
  EXPECT_TRUE(kill(3, 3).IsPlayerVictim(3));
  // An empty player matches nobody, not even a victim whose id is 0.
  EXPECT_FALSE(kill(0, 0).IsPlayerVictim({}));
}

TEST(SessionEvents, PatternsMatchAnyPlayer) {
  using enum LocationInteractionType;
  // Player 0 in the pattern accepts player 7 below, while the 5 and the interaction type must be
  // equal.
  const LocationInteractionEventArgs pattern(0, 5, Enter);
  EXPECT_TRUE(pattern.IsMatched(LocationInteractionEventArgs(7, 5, Enter)));
  EXPECT_FALSE(pattern.IsMatched(LocationInteractionEventArgs(0, 5, Leave)));
  EXPECT_FALSE(pattern.IsMatched(LocationInteractionEventArgs(0, 6, Enter)));
  EXPECT_FALSE(pattern.IsMatched(ReadyForBattleEventArgs()));
  EXPECT_TRUE(ReadyForBattleEventArgs(1).IsMatched(ReadyForBattleEventArgs(2, true)));
}

TEST(BattleSessionNotification, EqualityIgnoresTheDuration) {
  BattleSessionNotification shown, other;
  other.Duration = 5;
  // The pin differs too and doesn't count either, but a different text does.
  other.IsPinned = true;
  EXPECT_TRUE(shown.Equals(other));
  other.Text = {"Raid", 1};
  EXPECT_FALSE(shown.Equals(other));
}

TEST(MapSettingsDataRepository, FindsMapsByTheirScenes) {
  RegisterTypes(engine::TypeRegistry::Shared());
  const core::TypeResolver types;
  MapSettingsDataRepository maps;
  maps.InitializeFrom(core::JsonAbstractionSerializer(types, core::JsonAbstractionSerializer::Form::DesignData));
  // Two maps share a scene, and the first in the list wins, so the lookup gives 3 and not the
  // lower id 1. The last entry sets no exit zone limit, so the 2 checked below is the default.
  ASSERT_TRUE(maps.Load(R"([{"MapId": 3, "MapName": "Yard"}, {"MapId": 1, "MapName": "Yard"}, {"MapId": 2}])"));
  EXPECT_EQ(maps.TryGetDataByMapName("Yard")->MapId, 3);
  EXPECT_EQ(maps.TryGetDataByMapName("yard"), nullptr);
  EXPECT_EQ(maps.GetData(2).MaxExitZonesPerPlayer, 2);
}

}  // namespace meta
