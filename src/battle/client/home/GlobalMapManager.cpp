/*
 * Keeps the client's missions and map locations in step with the meta services. InitializeData
 * loads the mission templates, and until it succeeds no missions are requested. Tick drives the
 * loading cycle: it starts a request once _nextNearestUpdate has passed, and on a later tick, when
 * that task has finished, it refreshes the screen and publishes the update event. StartMission and
 * DeleteMission change the same _missions list between loads, so a pointer into the list must not
 * be used after a co_await. Location statuses come from the account, the server's host name and
 * the map settings, and stay unchanged while no account context is set.
 */
#include "battle/client/home/GlobalMapManager.h"

#include <algorithm>
#include <array>

#include "battle/client/home/ClientMetaQuestManager.h"
#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/client/modes/GameModesConfiguration.h"
#include "battle/client/services/IUiManager.h"
#include "core/events/EventManager.h"
#include "core/random/RandomUtils.h"
#include "core/time/DateTimeUtils.h"
#include "engine/log/Log.h"
#include "items/components/BodyComponents.h"
#include "items/dto/DtoIds.h"
#include "items/equipment/EquipmentFactory.h"
#include "items/model/IItemsManager.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/api/GlobalMapApi.h"
#include "meta/api/ServiceSenders.h"
#include "meta/missions/GlobalMapMissionManagerUtils.h"
#include "meta/missions/MissionEvents.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "meta/payments/PaymentServices.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/objectives/AccountObjectives.h"
#include "meta/quests/objectives/QuestItemFilters.h"
#include "net/account/AccountManager.h"
#include "net/api/SequentialHttpRequestSender.h"

namespace battle {

using core::UniqueId;
using core::DateTimeUtils::UtcNow;
using engine::Task;
using engine::UtcTime;
using meta::GlobalMapLocation;
using meta::MissionDto;
using meta::GlobalMapMissionManagerUtils::MissionPrice;

namespace {

const engine::Logger kLog = engine::Logger::Get("GlobalMapManager");

constexpr double kTickFrequency = 60;  // seconds: the missions are loaded at least this often

// Parts of the host names of servers for demonstrations and for development.
constexpr std::string_view kDemonstrationHost = "demo.";
constexpr std::array<std::string_view, 2> kDevelopmentHosts = {"dev.", "test."};

// An absent error becomes an empty text, so callers can log a response without a check of their
// own.
std::string ToText(const std::optional<meta::ErrorInfo>& error) {
  return error ? error->ToString() : std::string();
}

}  // namespace

GlobalMapManager::GlobalMapManager(const Services& services) : _services(services) {}

GlobalMapManager::~GlobalMapManager() {
  Shutdown();
}

void GlobalMapManager::InitializeFrom(Callbacks callbacks) {
  _callbacks = std::move(callbacks);
  // Quest progress can open a location or change its unlock time, hence the forced refresh. Both
  // subscriptions are keyed by this, which is how Shutdown removes them.
  _services.EventManager.Subscribe<meta::QuestProgressChangedEventArgs>(
      [this](const auto&) { UpdateLocationsStatus(true); }, this);
  // Makes the next idle tick load the missions. If a request is under way, the std::min at the end
  // of UpdateMissions keeps this value, so another load follows directly.
  _services.EventManager.Subscribe<meta::RequestGlobalMapMissionsUpdateEventArgs>(
      [this](const auto&) { _nextNearestUpdate = UtcTime::Min(); }, this);
}

Task<> GlobalMapManager::InitializeData() {
  // Needs nothing from the response, so the locations exist even when the request below fails.
  CreateLocations();
  const meta::GetInitialInformationResponse response =
      co_await _services.MetaServiceSender.Send(meta::GetInitialInformationRequest());
  if (response.ErrorInfo) {
    kLog.Error("Can't get initial missions innformation, missons update will be disabled (ErrorInfo={ErrorInfo})",
               ToText(response.ErrorInfo));
    co_return;
  }
  // Cleared after the error check, so a repeated call that fails keeps the earlier templates.
  _missionTemplates.Clear();
  for (const meta::MissionTemplateData& missionTemplate : response.MissionTemplates)
    _missionTemplates[missionTemplate.Id] = missionTemplate;
  _botEquipments = response.BotEquipments;
  // Set last: UpdateMissions sends no request while this is false.
  _initialized = true;
}

void GlobalMapManager::SetAccountContext(std::shared_ptr<meta::AccountContext> accountContext) {
  _accountContext = std::move(accountContext);
  // While a load is under way the refresh is left to Tick, which updates the screen when the task
  // has finished. Before InitializeData has succeeded the statuses are computed without a refresh.
  UpdateLocationsStatus(_initialized && !_updateMissionsTask);
}

// The destructor calls this too, so after an explicit call every step runs a second time and has
// to tolerate that.
void GlobalMapManager::Shutdown() {
  EndTasks();
  _updateMissionsTask = {};
  _services.EventManager.UnsubscribeByKey(this);
  _callbacks = {};
}

// --- Loading missions

void GlobalMapManager::Tick() {
  if (!_updateMissionsTask) {
    // _nextNearestUpdate starts at Max, so nothing is loaded here until InitializeMissions has run
    // or an update was requested by event.
    if (UtcNow() > _nextNearestUpdate) _updateMissionsTask = UpdateMissions();
    return;
  }
  if (!_updateMissionsTask.IsFinished()) return;
  // Cleared before the callback and the event, so that a listener calling InitializeMissions
  // starts a new request instead of getting the finished task.
  _updateMissionsTask = {};
  // Runs after failed loads as well; listeners then find the previous missions.
  if (_callbacks.UpdateAllLocationInformation) _callbacks.UpdateAllLocationInformation();
  _services.EventManager.Publish(meta::GlobalMapMissionsUpdatedEventArgs());
}

Task<> GlobalMapManager::InitializeMissions() {
  // A caller that comes during a load shares its task, so two loads never overlap.
  if (!_updateMissionsTask) _updateMissionsTask = UpdateMissions();
  return _updateMissionsTask;
}

Task<> GlobalMapManager::UpdateMissions() {
  // Max stands for "nothing planned yet". Whatever lowers it during the request, such as an update
  // event or a mission started meanwhile, survives until the std::min at the end.
  _nextNearestUpdate = UtcTime::Max();
  // Leaves the time at Max, so ticks stop loading until an update event or InitializeMissions
  // starts the cycle again.
  if (!_initialized || _services.AccountManager.PartialWipeRequested()) co_return;
  meta::GetMissionsResponse response = co_await _services.MetaServiceSender.Send(meta::GetMissionsRequest());
  if (!response.ErrorInfo) {
    // Replaces the list and may already plan an earlier load. After an error the old missions and
    // unit counts stay in place.
    TakeMissions(std::move(response.Missions));
  } else if (response.ErrorInfo->ErrorCode != meta::ErrorInfo::Code::ErrorAlreadyProcessed) {
    kLog.Error("Can't update missions (ErrorInfo=({ErrorInfo}))", ToText(response.ErrorInfo));
  }
  // Takes the earlier of the planned time and a minute from now. A mission ending in 20 seconds
  // gives a load in 20 seconds; one ending in 300 seconds gives a load in 60. Failed requests are
  // repeated after a minute in the same way.
  _nextNearestUpdate = std::min(_nextNearestUpdate, UtcNow() + kTickFrequency);
}

void GlobalMapManager::TakeMissions(meta::GetMissionsResultDto result) {
  _missions = std::move(result.Missions);
  _currentUnitsCount = result.CurrentUnitsCount;
  _maxUnitsCount = result.MaxUnitsCount;
  // Has to follow the replacement of _missions, because the predicate looks for each alert's
  // mission in the new list and drops the alerts whose mission is gone.
  _services.AlertNotificationManager.DeactivateAlert<meta::MissionNotification>(
      [this](const meta::MissionNotification& notification) { return !FindMission(notification.Id); });
  // Plans the next load for the earliest end of a mission. Missions without a known template are
  // logged and don't count.
  for (const MissionDto& mission : _missions)
    if (GetMissionTemplate(mission.TemplateId) && mission.WillBeDoneAtUtc)
      _nextNearestUpdate = std::min(_nextNearestUpdate, *mission.WillBeDoneAtUtc);
  // No forced refresh, since Tick refreshes the screen once this load's task has finished.
  UpdateLocationsStatus(false);
}

// The pointer leads into _missions and is valid until the list is replaced or a mission is erased.
MissionDto* GlobalMapManager::FindMission(const UniqueId& missionId) {
  const auto found = std::ranges::find(_missions, missionId, &MissionDto::Id);
  return found == _missions.end() ? nullptr : &*found;
}

const meta::MissionTemplateData* GlobalMapManager::GetMissionTemplate(const UniqueId& templateId) const {
  const meta::MissionTemplateData* missionTemplate = _missionTemplates.Find(templateId);
  if (!missionTemplate) kLog.Error("Can't find template by id (missionTemplateId={missionTemplateId})", templateId);
  return missionTemplate;
}

// --- Starting a mission

MissionPrice GlobalMapManager::GetPrice(const MissionDto& mission) const {
  // The fallback for each case without a computable price: no account context, an unknown
  // template, a mission without insurance or insured price, or no result from the calculation.
  const MissionPrice free = {.Main = std::make_shared<meta::ForFree>()};
  if (!_accountContext) return free;
  const meta::MissionTemplateData* missionTemplate = _missionTemplates.Find(mission.TemplateId);
  if (!missionTemplate) {
    kLog.Error("Can't find mission with template {0}", mission.TemplateId);
    return free;
  }
  const auto* insurance = engine::As<meta::InsuranceMission>(missionTemplate->MissionType.get());
  if (!insurance || !mission.InsuredItemsPrice) return free;
  std::optional<MissionPrice> price = meta::GlobalMapMissionManagerUtils::TryGetPriceAndDurationMultiplier(
      *_accountContext, *insurance, *mission.InsuredItemsPrice);
  if (!price) return free;
  // Only the alternative is dropped when it can't be paid. The main price stays, so
  // CanStartMission can report why the player can't pay it.
  if (price->Alternative && _services.PaymentService.CanPay(*price->Alternative) != items::ErrorCodes::None)
    price->Alternative = nullptr;
  return *price;
}

bool GlobalMapManager::CanStartMission(const MissionDto& mission, bool useAlternativePrice,
                                       items::ErrorCodes& error) const {
  error = items::ErrorCodes::None;
  const MissionPrice price = GetPrice(mission);
  const auto& chosen = useAlternativePrice ? price.Alternative : price.Main;
  // Also reached for an alternative price that GetPrice removed as unpayable, so the error is None
  // in that case too.
  if (!chosen) return false;
  error = _services.PaymentService.CanPay(*chosen);
  return error == items::ErrorCodes::None;
}

Task<std::optional<MissionDto>> GlobalMapManager::StartMission(UniqueId missionId, bool useAlternativePrice) {
  const MissionDto* mission = FindMission(missionId);
  const meta::MissionTemplateData* missionTemplate = mission ? GetMissionTemplate(mission->TemplateId) : nullptr;
  if (!missionTemplate) co_return std::nullopt;
  // Having exactly the required number is enough: 3 units can start a mission that needs 3, while
  // 2 units show the message.
  if (_currentUnitsCount < missionTemplate->RequiredUnitsCount) {
    if (_callbacks.ShowNotEnoughUnitsMessage) _callbacks.ShowNotEnoughUnitsMessage();
    co_return std::nullopt;
  }
  _currentUnitsCount -= missionTemplate->RequiredUnitsCount;  // until the next loading, even if the start fails
  if (_callbacks.UpdateUnitsCount) _callbacks.UpdateUnitsCount();

  // Past this point only insurance missions continue; other types end here without a request.
  const auto* insurance = engine::As<meta::InsuranceMission>(missionTemplate->MissionType.get());
  if (!_accountContext || !insurance) co_return std::nullopt;
  if (mission->InsuredItemsPrice) {
    const auto price = meta::GlobalMapMissionManagerUtils::TryGetPriceAndDurationMultiplier(
        *_accountContext, *insurance, *mission->InsuredItemsPrice);
    if (!price) co_return std::nullopt;
    if (const auto& chosen = useAlternativePrice ? price->Alternative : price->Main) {
      // Payment comes before the start request, so a failed payment ends the method with no
      // request sent.
      const meta::PaymentResult payment = co_await meta::PayAsync(_services.PaymentService, missionId, chosen);
      if (payment.Error != items::ErrorCodes::None) co_return std::nullopt;
    }
  }

  meta::StartMissionRequest request;
  request.MissionId = missionId;
  request.UseAlternativePrice = useAlternativePrice;
  const meta::StartMissionResponse response = co_await _services.MetaServiceSender.Send(std::move(request));
  // Of the exits without a mission, this one shows a message box; a failed payment returns without
  // one.
  if (!response.StartedMission) {
    _services.UiManager.ShowMessageBox(LocalizationConstantsAsset::Instance()->DefaultErrorCodeMessage, {});
    co_return std::nullopt;
  }
  const MissionDto& started = *response.StartedMission;
  // Brings the next load forward to the mission's end. With a load planned in 45 seconds and a
  // mission that ends in 10, it happens in 10.
  if (started.WillBeDoneAtUtc) _nextNearestUpdate = std::min(_nextNearestUpdate, *started.WillBeDoneAtUtc);
  // Searched again because a load may have replaced the list during the awaits above. If the
  // mission is no longer there, the local update is skipped and the started mission is still
  // returned.
  if (MissionDto* waiting = FindMission(missionId)) {
    auto insuredItems = std::move(waiting->InsuredItems);  // a started mission comes without them
    *waiting = started;
    if (!waiting->InsuredItems) waiting->InsuredItems = std::move(insuredItems);
  }
  // Counted after the services have confirmed the start, and not for the main price.
  if (useAlternativePrice)
    _accountContext->Account().Counters().AddToValue(items::CounterType::InsuranceDailyReturnStreak, 1);
  // Applies the item changes that came with the response to the storage. An absent list counts as
  // empty.
  _services.AccountManager.ModifyItemsInStorage(started.DeletedItemIds.value_or(std::vector<UniqueId>()),
                                                started.ChangedItemDtos.value_or(std::vector<items::ItemDto>()));
  co_return started;
}

// Removes the local copy only after the services have agreed, so a refused deletion leaves the
// list as it was.
Task<bool> GlobalMapManager::DeleteMission(UniqueId missionId) {
  const MissionDto* mission = FindMission(missionId);
  if (!mission || mission->StartedAtUtc) co_return false;
  meta::DeleteMissionRequest request;
  request.MissionId = missionId;
  const meta::DeleteMissionResponse response = co_await _services.MetaServiceSender.Send(std::move(request));
  if (response.ErrorInfo) co_return false;
  // Compares ids instead of using the pointer from above, which a load during the request may have
  // made invalid. Erases nothing if the mission is already gone.
  std::erase_if(_missions, [&](const MissionDto& candidate) { return candidate.Id == missionId; });
  _services.AlertNotificationManager.DeactivateAlert<meta::MissionNotification>(missionId);
  // Listeners hear at once that the last mission is gone. While others remain, the next event
  // comes from Tick after a load.
  if (_missions.empty()) _services.EventManager.Publish(meta::GlobalMapMissionsUpdatedEventArgs());
  co_return true;
}

// --- Locations

void GlobalMapManager::CreateLocations() {
  // Emptied first so that a repeated InitializeData doesn't add each location twice.
  _locations.clear();
  for (const auto& settings : _services.MapSettings.GetAllData())
    if (settings->ShowOnGlobalMap && !settings->GlobalMapSettings.ShowOnlyInEditor)
      _locations.push_back({.Settings = settings});
}

// Returns how long the player has to wait until one of the filter's quests is completed.
static std::optional<engine::Duration> GetTimeLeft(const meta::CompletedQuestFilter& filter,
                                                   const meta::QuestInfo& quests, UtcTime now) {
  // The first match wins, in the order of the filter's ids, not the shortest time: with 2 hours
  // left for the first quest and 1 hour for the second, the result is 2 hours. Quests that aren't
  // active, or have no stage waiting on a timed objective, are passed over.
  for (const UniqueId& questId : filter.CompletedQuestIds())
    for (const meta::QuestPtr& quest : quests.ActiveQuests)
      if (quest->Data->Id == questId)
        for (const auto& stage : quest->Stages)
          if (const auto* timed = engine::As<meta::RelativeTimeObjective>(stage->GetFirstActiveObjective()))
            return engine::Duration::FromTicks(timed->GetTimeLeft(now));
  return std::nullopt;
}

void GlobalMapManager::UpdateLocationsStatus(bool forceRefresh) {
  // Without an account context the statuses stay as they are, and a forced refresh is dropped as
  // well.
  if (!_accountContext) return;
  const items::ItemPtr accountItem = _accountContext->CreateAccountItem();
  if (!accountItem) kLog.Error("Can't create AccountItem. Fallback to default behaviour");
  const auto isServerOf = [&server = net::SequentialHttpRequestSender::AuthServiceApiBaseUrl()](std::string_view host) {
    return server.find(host) != std::string::npos;
  };
  const bool isDemonstration = GameModesConfiguration::IsDemonstration() || isServerOf(kDemonstrationHost);
  const bool isDevelopment = std::ranges::any_of(kDevelopmentHosts, isServerOf);
  const UtcTime now = UtcNow();
  for (GlobalMapLocation& location : _locations) {
    const items::ItemsFilterPtr& requirements = location.Settings->UnlockRequirements;
    // Without an account item, locations that have requirements count as closed and those without
    // stay open.
    const bool isOpen = !requirements || (accountItem && requirements->IsCompatible(*accountItem));
    const auto& place = location.Settings->GlobalMapSettings;
    // Each mode adds its own condition. On a demonstration host that isn't a development host, a
    // place needs both flags; on a development host outside demonstration mode it needs neither.
    const bool isOffered = (!isDemonstration || place.IsAvailableInDemonstrationMode) &&
                           (isDevelopment || place.IsAvailableOutOfDevelopmentMode);
    location.CurrentStatus =
        isOpen && isOffered ? GlobalMapLocation::Status::Available : GlobalMapLocation::Status::Locked;
    // Removes the time of an earlier pass, since the location may have opened or its quest may
    // have changed.
    location.UnlockTime.reset();
    // A closed location has requirements, because null ones count as open above, so get() is
    // called on a real filter. A location that is open but not offered is locked without an unlock
    // time.
    const auto* quests = isOpen ? nullptr : engine::As<meta::CompletedQuestFilter>(requirements.get());
    const auto timeLeft = quests ? GetTimeLeft(*quests, _services.QuestManager.GetQuestInfo(), now) : std::nullopt;
    if (timeLeft) location.UnlockTime = now + *timeLeft;
  }
  if (forceRefresh && _callbacks.UpdateAllLocationInformation) _callbacks.UpdateAllLocationInformation();
}

// --- Equipment of figures on the map

std::unique_ptr<items::Equipment> GlobalMapManager::GetRandomBotEquipment() const {
  if (_botEquipments.empty()) return nullptr;
  // A copy, because the ids are replaced below and the loaded equipment has to stay unchanged for
  // later picks.
  items::EquipmentDto dto =
      _botEquipments[static_cast<size_t>(core::RandomUtils::Next(static_cast<int32_t>(_botEquipments.size())))];
  // Fresh ids on each call keep two figures with the same chosen equipment from sharing item ids.
  items::EquipmentDtoUtils::AssignNewItemIds(dto, [](const UniqueId&) { return UniqueId::New(); });
  return items::EquipmentFactory::CreateEquipment(_services.ItemsManager, _services.EquipmentSettings, dto);
}

// Builds equipment from settings alone, so it works without the data of InitializeData. A missing
// character template and a template without an equipment component both lead to the default
// settings.
std::unique_ptr<items::Equipment> GlobalMapManager::GetDefaultBotEquipment() const {
  const auto& visuals = _services.GameplayConstants.GetData().DroidVisualSettings;
  const items::Item* character = _services.ItemsManager.TryGetTemplate(visuals.AiCharacterDefaultTemplateId);
  const auto* component = character ? character->GetComponent<items::EquipmentComponent>() : nullptr;
  return items::EquipmentFactory::CreateEquipment(
      UniqueId::New(), component
                           ? _services.EquipmentSettings.FindSettingsOrGetDefault(component->EquipmentSettingsId())
                           : _services.EquipmentSettings.GetDefaultSettings());
}

}  // namespace battle
