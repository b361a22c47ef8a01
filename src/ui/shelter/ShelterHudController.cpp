#include "ui/shelter/ShelterHudController.h"

#include "battle/client/home/ClientMetaQuestManager.h"
#include "battle/client/localization/CurrencyTexts.h"
#include "battle/client/localization/LocalizedTexts.h"
#include "core/events/EventManager.h"
#include "core/events/GameEvents.h"
#include "engine/base/Text.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "meta/account/Account.h"
#include "meta/account/AccountEvents.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/QuestFactory.h"
#include "meta/quests/QuestUtils.h"
#include "meta/shelter/ShelterNotifications.h"
#include "ui/globalmap/GlobalMapEvents.h"
#include "ui/shelter/ModulesUiController.h"
#include "ui/shelter/ShelterEvents.h"

namespace ui {

using battle::TextOf;

static constexpr const char* kTable = "ShelterHud";

void ShelterHudController::Describe(engine::TypeBuilder<ShelterHudController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &ShelterHudController::_view);
  t.Field("_modulesUiController", &ShelterHudController::_modulesUiController);
}

void ShelterHudController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  _eventManager = &scope.Get<core::EventManager>();
  _alertNotificationManager = &scope.Get<meta::IAlertNotificationManager>();
  _questManager = &scope.Get<battle::ClientMetaQuestManager>();
}

void ShelterHudController::Initialize(const meta::Account& account) {
  _account = &account;
  _playClicks = _viewData.Play.Subscribe([this](const Unit&) { _eventManager->Publish(GlobalMapOpenedEventArgs()); });
  View().Bind(_viewData);
  View().InitializeFrom(*this);
  _eventManager->Subscribe<core::AccountBalanceChangedEventArgs>([this](const auto&) { UpdateAccount(); }, this);
  _eventManager->Subscribe<meta::AccountExperienceChangedEventArgs>([this](const auto&) { UpdateAccount(); }, this);
  _eventManager->Subscribe<meta::QuestInfoChangedEventArgs>([this](const auto&) { UpdateQuests(); }, this);
  _alertNotificationManager->Subscribe([this] { View().UpdateButtonStates(); }, this, false);
  UpdateAccount();
  UpdateQuests();
  View().UpdateButtonStates();
}

void ShelterHudController::Shutdown() {
  if (!_account) return;
  _alertNotificationManager->UnsubscribeByKey(this);
  _eventManager->UnsubscribeByKey(this);
  View().Shutdown();
  View().Clear();
  _account = nullptr;
}

bool ShelterHudController::IsAvailable(meta::ShelterTabId tabId) const {
  return _modulesUiController.Get()->IsTabAvailable(tabId);
}

bool ShelterHudController::HasAlert(meta::ShelterTabId tabId) const {
  return _alertNotificationManager->HasAlert<meta::ShelterTabNotification>(tabId);
}

void ShelterHudController::OnTabClick(meta::ShelterTabId tabName) {
  _eventManager->Publish(EnterShelterModuleEventArgs({.TabName = tabName}));
}

void ShelterHudController::UpdateAccount() {
  _viewData.Account.OnNext(engine::EscapeMarkup(_account->GetNickname()) + "   " + TextOf(kTable, "level") + " " +
                           std::to_string(_account->GetLevel()) + "   " +
                           battle::CurrencyTypeUtils::GetAsString(_account->GetCurrenciesAsPriceDto()));
}

void ShelterHudController::UpdateQuests() {
  std::string text;
  for (const meta::QuestPtr& quest : _questManager->GetQuestInfo().ActiveQuests) {
    if (quest->IsShadowQuest()) continue;
    text += "<b>" + TextOf(quest->Data->LocalizedName) + "</b>\n";
    const core::LocalizedReference task = meta::QuestUtils::GetActiveStageDescription(*quest);
    text += TextOf(task.IsEmpty() ? quest->Data->LocalizedDescription : task) + "\n\n";
  }
  _viewData.Quests.OnNext(std::move(text));
}

}  // namespace ui
