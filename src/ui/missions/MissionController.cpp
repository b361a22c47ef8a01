#include "ui/missions/MissionController.h"

#include "battle/client/localization/PriceLocalizationService.h"
#include "core/time/DateTimeUtils.h"
#include "engine/base/Numeric.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "meta/maps/MapSettingsData.h"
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
  scope.Get(_uiItemsManager, _mapSettingsDataRepository, _priceLocalization, _uiManager);
  View().InitializeDependency(scope.Get<battle::IPhotoStudio>());
}

void MissionController::InitializeFrom(IEventsHandler& eventsHandler,
                                       ItemView::IClickEventsHandler& itemViewClickEventsHandler) {
  _eventsHandler = &eventsHandler;
  View().InitializeFrom(*this, itemViewClickEventsHandler, [this](const items::ItemWithContainerDto& rewardDto) {
    return _uiItemsManager->GetItemFromRewardDto(rewardDto);
  });
}

static int32_t WholeSeconds(engine::Duration duration) {
  return engine::TruncToInt32(duration.Seconds());
}

void MissionController::SetMission(const meta::MissionDto& mission) {
  _missionId = mission.Id;
  const engine::UtcTime now = core::DateTimeUtils::UtcNow();
  const auto price = _eventsHandler->GetPrice(mission);
  MissionView::MissionData data{
      .Id = mission.Id,
      .Date = mission.CreatedAtUtc,
      .Price = _priceLocalization->Localize(price.Main.get()),
      .AlternativePrice = _priceLocalization->Localize(price.Alternative.get()),
      .HasCurrenciesForMission = _eventsHandler->CanPayForStart(mission, false),
      .InsuredItems = mission.InsuredItems.value_or(std::vector<items::ItemWithContainerDto>())};
  if (const meta::MapSettingsData* map = _mapSettingsDataRepository->TryGetDataByMapName(mission.MapName)) {
    data.MapName = map->LocalizedName;
    data.MapIconAtlasName = map->IconAtlasName;
    data.MapIconSpriteName = map->IconSpriteName;
  }
  if (mission.StartedAtUtc && mission.WillBeDoneAtUtc) {
    data.MissionDuration = WholeSeconds(*mission.WillBeDoneAtUtc - *mission.StartedAtUtc);
    data.MissionTimeLeft = WholeSeconds(*mission.WillBeDoneAtUtc - now);
  } else {
    data.ExpiredDuration = WholeSeconds(mission.WillBeExpiredAtUtc - mission.CreatedAtUtc);
    data.ExpiredTimeLeft = WholeSeconds(mission.WillBeExpiredAtUtc - now);
  }
  View().SetMission(data);
}

void MissionController::OnStartMission(bool useAlternativePrice) {
  _uiManager->ShowMessageBox(
      _startConfirmation,
      [handler = _eventsHandler, missionId = _missionId, useAlternativePrice] {
        handler->StartMission(missionId, useAlternativePrice);
      },
      true);
}

void MissionController::OnDeleteMission() {
  _uiManager->ShowMessageBox(
      _deleteConfirmation, [handler = _eventsHandler, missionId = _missionId] { handler->DeleteMission(missionId); },
      true);
}

}  // namespace ui
