#pragma once

namespace engine {
class ScopeBuilder;
}

namespace battle {

// What holds in one kind of session and not in another. Services ask their scope for it under this type.
struct IBattleSessionConfiguration {
  bool IsItemsConditionChangeEnabled = false;
  bool IsDeadCharacterLootingEnabled = false;
  bool IsInfiniteAmmoInMagazineEnabled = false;
  bool IsInfiniteLegsStaminaEnabled = false;
  bool IsInfiniteArmsStaminaEnabled = false;
  bool IsStatusEffectsEnabled = false;
  bool IsAISystemEnabled = false;
};

struct BattleSessionConfiguration final : IBattleSessionConfiguration {
  BattleSessionConfiguration()
      : IBattleSessionConfiguration{.IsItemsConditionChangeEnabled = true,
                                    .IsDeadCharacterLootingEnabled = true,
                                    .IsStatusEffectsEnabled = true,
                                    .IsAISystemEnabled = true} {}
};

struct ShelterSessionConfiguration final : IBattleSessionConfiguration {
  ShelterSessionConfiguration() : IBattleSessionConfiguration{.IsAISystemEnabled = true} {}
};

struct TutorialSessionConfiguration final : IBattleSessionConfiguration {
  TutorialSessionConfiguration()
      : IBattleSessionConfiguration{.IsDeadCharacterLootingEnabled = true,
                                    .IsInfiniteAmmoInMagazineEnabled = true,
                                    .IsInfiniteLegsStaminaEnabled = true,
                                    .IsInfiniteArmsStaminaEnabled = true,
                                    .IsAISystemEnabled = true} {}
};

// For the scopes of both sides of a raid.
void AddRaidConfiguration(engine::ScopeBuilder& builder, bool isTutorial);

}  // namespace battle
