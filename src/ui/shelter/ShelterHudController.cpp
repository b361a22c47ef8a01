#include "ui/shelter/ShelterHudController.h"

#include <algorithm>

#include "battle/localization/CurrencyTexts.h"
#include "battle/localization/LocalizedTexts.h"
#include "battle/scene/AssetLoadUtils.h"
#include "battle/shelter/ClientMetaQuestManager.h"
#include "battle/shelter/MatchmakingEvents.h"
#include "core/events/GameEvents.h"
#include "engine/ui/Canvas.h"
#include "meta/account/Account.h"
#include "meta/account/AccountEvents.h"
#include "meta/maps/MapSettingsData.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/QuestFactory.h"
#include "meta/quests/QuestUtils.h"

namespace ui {

using battle::TextOf;

static constexpr const char* kTable = "ShelterHud";

ShelterHudController::ShelterHudController(core::EventManager& eventManager, const meta::Account& account,
                                           const battle::ClientMetaQuestManager& questManager,
                                           const meta::IMapSettingsDataRepository& mapSettingsDataRepository,
                                           engine::Canvas& baseCanvas)
    : _eventManager(eventManager),
      _account(account),
      _questManager(questManager),
      _playClicks(_viewData.Play.Subscribe([this](const Unit&) { OnPlayClick(); })) {
  const auto& maps = mapSettingsDataRepository.GetAllData();
  const auto map = std::ranges::find_if(maps, [](const auto& settings) { return settings->ShowOnGlobalMap; });
  if (map != maps.end()) _mapName = (*map)->MapName;

  _eventManager.Subscribe<core::AccountBalanceChangedEventArgs>([this](const auto&) { UpdateAccount(); }, this);
  _eventManager.Subscribe<meta::AccountExperienceChangedEventArgs>([this](const auto&) { UpdateAccount(); }, this);
  _eventManager.Subscribe<meta::QuestInfoChangedEventArgs>([this](const auto&) { UpdateQuests(); }, this);
  SubscribeToMatchmaking();
  UpdateAccount();
  UpdateQuests();
  SetState(State::AtHome);
  battle::AssetLoadUtils::InstantiateWithCallback(
      *this, "UI/Screens/ShelterHudView",
      [this](engine::SceneObject& object) {
        _object = &object;
        object.Find<ShelterHudView>()->Bind(_viewData);
      },
      &baseCanvas.Object());
}

ShelterHudController::~ShelterHudController() {
  EndTasks();
  _eventManager.UnsubscribeByKey(this);
  if (!_object) return;
  _object.Get()->Find<ShelterHudView>()->Clear();
  battle::AssetLoadUtils::ReleaseInstance(_object);
}

void ShelterHudController::SubscribeToMatchmaking() {
  _eventManager.Subscribe<battle::MatchmakingSuccessfulEventArgs>(
      [this](const auto&) { SetState(State::Leaving, "raid-found"); }, this);
  _eventManager.Subscribe<battle::MatchmakingCancellationFailedEventArgs>(
      [this](const auto&) { SetState(State::Leaving, "too-late-to-cancel"); }, this);
  _eventManager.Subscribe<battle::MatchmakingCanceledEventArgs>([this](const auto&) { SetState(State::AtHome); }, this);
  _eventManager.Subscribe<battle::MatchmakingFailedEventArgs>(
      [this](const auto&) { SetState(State::AtHome, "no-raid-found"); }, this);
}

void ShelterHudController::UpdateAccount() {
  _viewData.Account.OnNext(_account.GetNickname() + "   " + TextOf(kTable, "level") + " " +
                           std::to_string(_account.GetLevel()) + "   " +
                           battle::CurrencyTypeUtils::GetAsString(_account.GetCurrenciesAsPriceDto()));
}

void ShelterHudController::UpdateQuests() {
  std::string text;
  for (const meta::QuestPtr& quest : _questManager.GetQuestInfo().ActiveQuests) {
    if (quest->IsShadowQuest()) continue;
    text += "<b>" + TextOf(quest->Data->LocalizedName) + "</b>\n";
    const core::LocalizedReference task = meta::QuestUtils::GetActiveStageDescription(*quest);
    text += TextOf(task.IsEmpty() ? quest->Data->LocalizedDescription : task) + "\n\n";
  }
  _viewData.Quests.OnNext(std::move(text));
}

void ShelterHudController::SetState(State state, std::string_view message) {
  _state = state;
  _viewData.PlayButtonName.OnNext({kTable, state == State::AtHome ? "to-battle" : "cancel"});
  _viewData.IsPlayButtonBusy.OnNext(state == State::Leaving);
  _viewData.Message.OnNext(message.empty() ? std::string() : TextOf(kTable, message));
}

void ShelterHudController::OnPlayClick() {
  if (_state == State::Searching) return _eventManager.Publish(battle::CancelToBattleButtonClickedEventArgs());
  SetState(State::Searching, "searching");
  _eventManager.Publish(battle::ToBattleButtonClickedEventArgs(_mapName));
}

}  // namespace ui
