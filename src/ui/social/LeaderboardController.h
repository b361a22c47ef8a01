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

// Which rankings there are, in their order, and how they are called.
class LeaderboardTypeLocalizationSettings {
 public:
  ENGINE_RECORD(LeaderboardTypeLocalizationSettings)

  struct LeaderboardTypeLocalization {
    ENGINE_RECORD(LeaderboardTypeLocalization)
    items::LeaderboardType Type = items::LeaderboardType::KilledEntities;
    engine::LocalizedString Name;
  };

  std::vector<items::LeaderboardType> GetTypes() const;
  engine::LocalizedString GetName(items::LeaderboardType type) const;  // empty for one that isn't there

 private:
  std::vector<LeaderboardTypeLocalization> _leaderboardTypeLocalizations;
};

// Who was best this week, and where the player stands among them. The selected one is shown with what they wear.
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

  // These two take the place of what is still under way, so that no late answer is ever shown.
  void SwitchType();
  void ShowSelectedCharacter();
  void StopLoading();
  engine::Task<> LoadLeaderboard(items::LeaderboardType type);
  engine::Task<> LoadEquipment(core::UniqueId accountId);
  void ShowCharacter(items::Equipment* equipment);
  void ShowInfo() const;

  engine::Ref<CharacterVisualController> _characterVisual;
  LeaderboardTypeLocalizationSettings _leaderboardTypeLocalizations;
  engine::LocalizedString _updateInfoMessage;  // knows {day-of-week} and {time}, in UTC

  UiManager* _uiManager = nullptr;
  UiLeaderboardManager* _uiLeaderboardManager = nullptr;
  const meta::Account* _account = nullptr;
  std::unique_ptr<LeaderboardViewData> _leaderboard;  // from InitializeFrom to Shutdown
  std::vector<engine::Subscription> _changes;
  int32_t _loadingCount = 0;
  engine::Task<> _loadingLeaderboard;
  engine::Task<> _loadingEquipment;
};

}  // namespace ui
