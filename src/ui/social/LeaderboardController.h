#pragma once

#include <memory>
#include <vector>

#include "engine/tasks/Task.h"
#include "ui/controllers/AbstractController.h"
#include "ui/screens/ShelterScreen.h"
#include "ui/social/LeaderboardView.h"

namespace meta {
class Account;
}

namespace ui {

class CharacterVisualController;
class UiLeaderboardManager;
class UiManager;

// The available rankings, in their order, with their names.
class LeaderboardTypeLocalizationSettings {
 public:
  ENGINE_RECORD(LeaderboardTypeLocalizationSettings)

  struct LeaderboardTypeLocalization {
    ENGINE_RECORD(LeaderboardTypeLocalization)
    items::LeaderboardType Type = items::LeaderboardType::KilledEntities;
    engine::LocalizedString Name;
  };

  std::vector<items::LeaderboardType> GetTypes() const;
  engine::LocalizedString GetName(items::LeaderboardType type) const;  // empty for an unknown ranking

 private:
  std::vector<LeaderboardTypeLocalization> _leaderboardTypeLocalizations;
};

// The best players of the week, and the player's own rank. Shows the selected player with their equipment.
class LeaderboardController final : public GenericController<LeaderboardView>, public IShelterScreen {
 public:
  ENGINE_TYPE(LeaderboardController)

  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(const ShelterScreenContext& context) override;
  void Shutdown() override;

 private:
  class LoadingSign;

  void OnAfterOpen() override;
  void OnBeforeClose() override;

  // The functions for switching replace a running request, so that its late answer is never shown.
  void SwitchType();
  void ShowSelectedCharacter();
  void StopLoading();
  engine::Task<> LoadLeaderboard(items::LeaderboardType type);
  engine::Task<> LoadEquipment(core::UniqueId accountId);
  void ShowCharacter(items::Equipment* equipment);
  void ShowInfo() const;

  engine::Ref<CharacterVisualController> _characterVisual;
  LeaderboardTypeLocalizationSettings _leaderboardTypeLocalizations;
  engine::LocalizedString _updateInfoMessage;  // contains {day-of-week} and {time}, in UTC

  UiManager* _uiManager = nullptr;
  UiLeaderboardManager* _uiLeaderboardManager = nullptr;
  const meta::Account* _account = nullptr;
  std::unique_ptr<LeaderboardViewData> _leaderboard;  // exists from InitializeFrom to Shutdown
  std::vector<engine::Subscription> _changes;
  int32_t _loadingCount = 0;
  engine::Task<> _loadingLeaderboard;
  engine::Task<> _loadingEquipment;
};

}  // namespace ui
