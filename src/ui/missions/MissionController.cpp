/*
 * Translates a mission into the data that MissionView shows, and the player's taps into questions.
 * A confirmed question ends in a call to the owner's IEventsHandler, which also supplies prices
 * and knows what the player can pay. InjectFrom and InitializeFrom have to run before SetMission,
 * which uses their pointers without checking them. The mission from the last SetMission is what
 * later taps refer to.
 */
#include "ui/missions/MissionController.h"

#include <cmath>

#include "battle/client/localization/PriceLocalizationService.h"
#include "core/time/DateTimeUtils.h"
#include "engine/base/Numeric.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "meta/maps/MapSettingsData.h"
#include "ui/framework/LocalizationHelper.h"
#include "ui/items/views/item/UiItemsManager.h"
#include "ui/screens/UiManager.h"

namespace ui {

void MissionController::Describe(engine::TypeBuilder<MissionController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &MissionController::_view);
  t.Field("_startConfirmation", &MissionController::_startConfirmation);
  t.Field("_deleteConfirmation", &MissionController::_deleteConfirmation);
}

void MissionController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_uiItemsManager, _mapSettingsDataRepository, _missionTemplates, _priceLocalization, _uiManager);
  // The view requests item icons from the photo studio while it fills its cells, so it needs it
  // before the first SetMission.
  View().InitializeDependency(scope.Get<battle::IPhotoStudio>());
}

void MissionController::InitializeFrom(IEventsHandler& eventsHandler,
                                       ItemView::IClickEventsHandler& itemViewClickEventsHandler) {
  _eventsHandler = &eventsHandler;
  // The lambda holds this, so the view must not ask for items once the controller is gone.
  View().InitializeFrom(*this, itemViewClickEventsHandler, [this](const items::ItemWithContainerDto& rewardDto) {
    return _uiItemsManager->GetItemFromRewardDto(rewardDto);
  });
}

// Drops the fraction: 90.7 seconds become 90.
static int32_t WholeSeconds(engine::Duration duration) {
  return engine::TruncToInt32(duration.Seconds());
}

void MissionController::SetMission(const meta::MissionDto& mission) {
  // Kept as a copy, because OnStartMission and OnDeleteMission need the id and the price long
  // after this call.
  _mission = mission;
  const engine::UtcTime now = core::DateTimeUtils::UtcNow();
  const auto price = _eventsHandler->GetPrice(mission);
  // The false asks about the main price only. A mission without insured items gets an empty list.
  MissionView::MissionData data{
      .Id = mission.Id,
      .Date = mission.CreatedAtUtc,
      .Price = _priceLocalization->Localize(price.Main.get()),
      .AlternativePrice = _priceLocalization->Localize(price.Alternative.get()),
      .HasCurrenciesForMission = _eventsHandler->CanPayForStart(mission, false),
      .InsuredItems = mission.InsuredItems.value_or(std::vector<items::ItemWithContainerDto>())};
  // For an unknown map the name and icon stay empty, but the mission is still shown.
  if (const meta::MapSettingsData* map = _mapSettingsDataRepository->TryGetDataByMapName(mission.MapName)) {
    data.MapName = map->LocalizedName;
    data.MapIconAtlasName = map->IconAtlasName;
    data.MapIconSpriteName = map->IconSpriteName;
  }
  // Fills just one pair of times, and the view tells the state from which pair is present. Started
  // at 12:00, done at 12:30 and now 12:10 gives a duration of 1800 and 1200 left. The time left
  // becomes negative once the end has passed.
  if (mission.StartedAtUtc && mission.WillBeDoneAtUtc) {
    data.MissionDuration = WholeSeconds(*mission.WillBeDoneAtUtc - *mission.StartedAtUtc);
    data.MissionTimeLeft = WholeSeconds(*mission.WillBeDoneAtUtc - now);
  } else {
    data.ExpiredDuration = WholeSeconds(mission.WillBeExpiredAtUtc - mission.CreatedAtUtc);
    data.ExpiredTimeLeft = WholeSeconds(mission.WillBeExpiredAtUtc - now);
  }
  View().SetMission(data);
}

// The multiplier scales only the template's part. Map phases of 300 and 60 seconds and a base of
// 600 with a multiplier of 0.5 make 660 seconds, so 11 minutes. An unknown map or template adds
// nothing, and a sum below 30 seconds rounds to 0.
int32_t MissionController::EstimateMinutes(float durationMultiplier) const {
  float seconds = 0;
  if (const meta::MapSettingsData* map = _mapSettingsDataRepository->TryGetDataByMapName(_mission.MapName))
    seconds += map->MainTimePhaseDuration + map->ExtraTimePhaseDuration;
  if (const meta::MissionTemplateData* missionTemplate = _missionTemplates->TryGetData(_mission.TemplateId))
    seconds += missionTemplate->BaseDuration * durationMultiplier;
  return engine::TruncToInt32(std::round(seconds / 60));
}

void MissionController::OnStartMission(bool useAlternativePrice) {
  // Asks for the price again instead of reusing the one from SetMission, as it may differ by the
  // time of the tap.
  const auto price = _eventsHandler->GetPrice(_mission);
  const auto priceText = _priceLocalization->Localize((useAlternativePrice ? price.Alternative : price.Main).get());
  // The values go into a local copy, so the configured question can serve the next tap.
  battle::MessageBoxConfiguration question = _startConfirmation;
  LocalizationHelper::ApplyOrAddValue(question.Message, "price", priceText.value_or(engine::LocalizedString()));
  LocalizationHelper::ApplyOrAddValue(question.Message, "minutes", EstimateMinutes(price.DurationMultiplier));
  // Captures the id by value rather than this, so the answer concerns the mission in the question
  // even if SetMission has replaced it meanwhile. The handler has to outlive the message box.
  _uiManager->ShowMessageBox(
      question,
      [handler = _eventsHandler, missionId = _mission.Id, useAlternativePrice] {
        handler->StartMission(missionId, useAlternativePrice);
      },
      true);
}

void MissionController::OnDeleteMission() {
  _uiManager->ShowMessageBox(
      _deleteConfirmation, [handler = _eventsHandler, missionId = _mission.Id] { handler->DeleteMission(missionId); },
      true);
}

}  // namespace ui
