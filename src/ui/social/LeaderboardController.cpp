/*
 * Runs the screen that shows one ranking at a time and the character of the selected player.
 * Selections in the view data drive it: a new ranking type starts a request, its answer fills the
 * rows and selects one, and that selection in turn shows a character, either from the local
 * account or after a second request. The requests are coroutines held in two task members, and
 * they work on view data that lives from InitializeFrom to Shutdown. They therefore have to be
 * stopped before that data goes away.
 */
#include "ui/social/LeaderboardController.h"

#include <algorithm>

#include "battle/client/localization/LocalizationConstants.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/data/GameplayConstantsData.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "ui/framework/LocalizationHelper.h"
#include "ui/items/screens/character/CharacterVisualController.h"
#include "ui/screens/UiManager.h"
#include "ui/social/UiLeaderboardManager.h"

namespace ui {

using items::LeaderboardTopProjection;
using items::LeaderboardType;

// --- Rows

namespace {

// Keeps a reference to the settings, so these have to outlive the mapper. The controller passes
// its own member.
class LeaderboardTypeMapper final : public IController<LeaderboardType, LeaderboardTypeToggleViewData> {
 public:
  explicit LeaderboardTypeMapper(const LeaderboardTypeLocalizationSettings& localizations)
      : _localizations(localizations) {}
  void InitializeFrom(const LeaderboardType& type, LeaderboardTypeToggleViewData& view) override {
    view.Name.OnNext(_localizations.GetName(type));
  }
  void Clear(LeaderboardTypeToggleViewData&) override {}

 private:
  const LeaderboardTypeLocalizationSettings& _localizations;
};

// Fills the rows of the list and also the player's own row, so both show the same texts for the
// same entry.
class LeaderboardEntryMapper final : public IController<LeaderboardTopProjection, LeaderboardEntryViewData> {
 public:
  explicit LeaderboardEntryMapper(const core::UniqueId& ownAccountId) : _ownAccountId(ownAccountId) {}
  void InitializeFrom(const LeaderboardTopProjection& entry, LeaderboardEntryViewData& row) override {
    row.Name.OnNext(entry.Nickname.value_or(""));
    // A missing place and a place of 0 or less both give "--", while place 7 gives "7".
    row.Place.OnNext(entry.RatingNumber.value_or(0) > 0 ? std::to_string(*entry.RatingNumber) : "--");
    row.Score.OnNext(std::to_string(entry.Value));
    row.OwnEntry.OnNext(entry.AccountId == _ownAccountId);
  }
  // Sets OwnEntry back too, or a reused row would keep the style of the player's own entry.
  void Clear(LeaderboardEntryViewData& row) override {
    row.Name.OnNext();
    row.Place.OnNext();
    row.Score.OnNext();
    row.OwnEntry.OnNext(false);
  }

 private:
  const core::UniqueId _ownAccountId;
};

}  // namespace

void LeaderboardTypeLocalizationSettings::Describe(engine::TypeBuilder<LeaderboardTypeLocalizationSettings>& t) {
  t.Field("_leaderboardTypeLocalizations", &LeaderboardTypeLocalizationSettings::_leaderboardTypeLocalizations);
}

void LeaderboardTypeLocalizationSettings::LeaderboardTypeLocalization::Describe(
    engine::TypeBuilder<LeaderboardTypeLocalization>& t) {
  t.Field("Type", &LeaderboardTypeLocalization::Type);
  t.Field("Name", &LeaderboardTypeLocalization::Name);
}

// Keeps the order of the settings, which becomes the order of the toggles.
std::vector<LeaderboardType> LeaderboardTypeLocalizationSettings::GetTypes() const {
  std::vector<LeaderboardType> types;
  for (const LeaderboardTypeLocalization& each : _leaderboardTypeLocalizations) types.push_back(each.Type);
  return types;
}

// If a type is listed twice, the first name counts.
engine::LocalizedString LeaderboardTypeLocalizationSettings::GetName(LeaderboardType type) const {
  const auto found = std::ranges::find(_leaderboardTypeLocalizations, type, &LeaderboardTypeLocalization::Type);
  return found == _leaderboardTypeLocalizations.end() ? engine::LocalizedString() : found->Name;
}

// --- LeaderboardController

void LeaderboardController::Describe(engine::TypeBuilder<LeaderboardController>& t) {
  t.Base<AbstractController>().Implements<IShelterScreen>();
  t.Field("_view", &LeaderboardController::_view);
  t.Field("_characterVisual", &LeaderboardController::_characterVisual);
  t.Field("_leaderboardTypeLocalizations", &LeaderboardController::_leaderboardTypeLocalizations);
  t.Field("_updateInfoMessage", &LeaderboardController::_updateInfoMessage);
}

// Fills the variables of the info message once, so that ShowInfo only has to display it. The
// availability is optional and adds its variables only when it is set.
void LeaderboardController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_uiManager, _uiLeaderboardManager);
  const auto& helper = scope.Get<LocalizationHelper>();
  const auto& settings = scope.Get<items::IGameplayConstantsDataRepository>().GetData().LeaderboardSettings;
  if (settings.LeaderboardAvailability)
    helper.AddVariableFromFilter(_updateInfoMessage, *settings.LeaderboardAvailability);
  helper.ApplyDayOfWeek(_updateInfoMessage, static_cast<battle::DayOfWeek>(settings.DayOfWeek));
  helper.ApplyTime(_updateInfoMessage, settings.UpdateTime(), "hh\\:mm");
}

void LeaderboardController::InitializeFrom(const ShelterScreenContext& context) {
  // Drops the data and subscriptions of an earlier call. On the first call there is no view data,
  // and Shutdown returns at once.
  Shutdown();
  _account = &context.AccountContext.Account();
  _leaderboard = std::make_unique<LeaderboardViewData>();
  LeaderboardViewData& data = *_leaderboard;
  // The selection and the mapper are attached before the list gets its types, so that the toggles
  // are created with both in place.
  data.LeaderboardToggles.AddSelection(data.SelectLeaderboardType, {.SelectFirst = true})
      .AddController(std::make_shared<LeaderboardTypeMapper>(_leaderboardTypeLocalizations));
  data.Entries.AddSelection(data.SelectedEntry, {})
      .AddController(std::make_shared<LeaderboardEntryMapper>(_account->GetId()));
  data.LeaderboardToggles.InitializeFrom(_leaderboardTypeLocalizations.GetTypes());
  _changes.push_back(data.SelectLeaderboardType.Subscribe([this](const auto&) { SwitchType(); }));
  _changes.push_back(data.SelectedEntry.Subscribe([this](const auto&) { ShowSelectedCharacter(); }));
  _changes.push_back(data.ShowInfo.Subscribe([this](const Unit&) { ShowInfo(); }));
  // The player's own row is not part of the list. A click on it clears the list's selection, which
  // ShowSelectedCharacter takes as a choice of the player.
  _changes.push_back(data.OwnEntry.SelectCommand.Subscribe([&data](const Unit&) { data.SelectedEntry.OnNext({}); }));
  View().Bind(data);
}

void LeaderboardController::Shutdown() {
  // Makes repeated calls harmless, and the lines below can rely on the view data.
  if (!_leaderboard) return;
  // Has to come before the reset below, because a LoadingSign in a stopped request still writes to
  // the view data when it is destroyed.
  StopLoading();
  _characterVisual->Shutdown();
  View().Clear();
  _changes.clear();
  _leaderboard.reset();
}

void LeaderboardController::OnAfterOpen() {
  // SwitchType ignores selections while the screen is hidden, so the request for the current type
  // starts here.
  if (_leaderboard) SwitchType();
}

void LeaderboardController::OnBeforeClose() {
  StopLoading();
}

void LeaderboardController::ShowInfo() const {
  _uiManager->ShowMessageBox(_updateInfoMessage);
}

// --- Loading

// The loading indicator is visible as long as an object of this class exists.
class LeaderboardController::LoadingSign {
 public:
  // Counts instead of setting a flag, because both requests can run together. If a row is clicked
  // while a ranking loads, the count is 2, and the first answer lowers it to 1, which keeps the
  // indicator visible.
  explicit LoadingSign(LeaderboardController& owner) : _owner(owner) { Change(1); }
  LoadingSign(const LoadingSign&) = delete;
  LoadingSign& operator=(const LoadingSign&) = delete;
  ~LoadingSign() { Change(-1); }

 private:
  void Change(int32_t difference) {
    _owner._loadingCount += difference;
    _owner._leaderboard->Loading.OnNext(_owner._loadingCount > 0);
  }

  LeaderboardController& _owner;
};

void LeaderboardController::StopLoading() {
  _loadingLeaderboard.Stop();
  _loadingEquipment.Stop();
}

void LeaderboardController::SwitchType() {
  const std::optional<LeaderboardType> type = _leaderboard->SelectLeaderboardType.Value();
  if (!IsVisible() || !type) return;
  // Also stops an equipment request, whose row belongs to the ranking that is being left.
  StopLoading();
  _loadingLeaderboard = LoadLeaderboard(*type);
}

engine::Task<> LeaderboardController::LoadLeaderboard(LeaderboardType type) {
  // The optional lets the sign end before the answer is shown. If the coroutine is destroyed while
  // it waits, the sign's destructor lowers the count instead.
  std::optional<LoadingSign> sign(*this);
  const UiLeaderboardManager::LeaderboardAnswer answer = co_await _uiLeaderboardManager->GetLeaderboard(type);
  sign.reset();

  LeaderboardViewData& data = *_leaderboard;
  data.SelectedLeaderboardTypeName.OnNext(_leaderboardTypeLocalizations.GetName(type));
  LeaderboardEntryMapper mapper(_account->GetId());
  // Happens before the check for failure, so that no row of the previous ranking stays behind.
  mapper.Clear(data.OwnEntry);
  if (!answer.Leaderboard) {
    data.Entries.Clear();  // they belong to another leaderboard
    _uiManager->ShowMessageBox(answer.ErrorInfo, true);
    co_return;
  }
  const auto& [top, myRating] = *answer.Leaderboard;
  // An empty account id means that the player has no rank, and the row stays cleared.
  if (!myRating.AccountId.IsEmpty()) mapper.InitializeFrom(myRating, data.OwnEntry);
  data.NothingInLeaderboards.OnNext(top.empty());
  data.Entries.InitializeFrom(top);
  if (!top.empty()) data.ScrollToTop.OnNext();
  // Comes after the rows are filled, because ShowSelectedCharacter looks the index up among them.
  // With three rows it selects 0, the first. With none it selects nothing, which shows the
  // player's own character.
  data.SelectedEntry.OnNext(top.empty() ? std::nullopt : std::optional(0));
}

// --- The character

void LeaderboardController::ShowSelectedCharacter() {
  if (!IsVisible()) return;
  // Stops just the equipment request, since LoadLeaderboard itself can lead here through
  // SelectedEntry and must not be stopped by its own selection.
  _loadingEquipment.Stop();
  const std::optional<int32_t> index = _leaderboard->SelectedEntry.Value();
  const auto* entry = index ? _leaderboard->Entries.Map().FindById(*index) : nullptr;
  _leaderboard->OwnEntry.SetSelected(!entry);
  // The player's own entry in the list needs no request, because the account already has the
  // equipment.
  if (!entry || entry->Data.AccountId == _account->GetId())
    ShowCharacter(_account->GetEquipment());
  else
    _loadingEquipment = LoadEquipment(entry->Data.AccountId);
}

// Takes the id by value, because the row it comes from may be replaced while the coroutine waits.
engine::Task<> LeaderboardController::LoadEquipment(core::UniqueId accountId) {
  std::optional<LoadingSign> sign(*this);
  const UiLeaderboardManager::EquipmentAnswer answer = co_await _uiLeaderboardManager->GetEquipment(accountId);
  sign.reset();
  if (answer.Success) {
    // The equipment is null here for a player who has none, which is still a success.
    ShowCharacter(answer.Equipment);
  } else {
    // Hides the character, or the equipment of the previously selected player would stand beside
    // the new selection.
    _characterVisual->SetVisible(false);
    _uiManager->ShowMessageBox(answer.ErrorInfo, true);
  }
}

// Shows the equipment on the player's own character, also when another player wears it.
void LeaderboardController::ShowCharacter(items::Equipment* equipment) {
  _characterVisual->InitializeFrom(equipment, _account->GetCharacterTemplateId(), false);
  _characterVisual->SetVisible(true);
}

}  // namespace ui
