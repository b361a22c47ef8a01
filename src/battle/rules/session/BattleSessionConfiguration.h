#pragma once

namespace engine {
class ScopeBuilder;
}

namespace battle {

// The rules that differ between raid, shelter and tutorial. Services get it from their scope as this type.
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

// Adds the configuration to the scope of a raid, on server or client.
void AddRaidConfiguration(engine::ScopeBuilder& builder, bool isTutorial);

}  // namespace battle
