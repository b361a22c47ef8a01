/*
 * Turns what happens in the game into named analytics events with lists of parameters. Some events
 * come from subscriptions made in the constructor, the others from direct calls by the game. A few
 * are also passed on to Facebook or AppsFlyer with their own choice of values. The account values
 * come from the small getters at the end, which give fallbacks until the account is initialized,
 * so events can be sent at any time. The object also remembers the current scene transition
 * between StartTransition and FinishTransition.
 */
#include "battle/client/services/AnalyticManager.h"

#include <algorithm>

#include "battle/client/modes/BattleResults.h"
#include "battle/client/services/AppsFlyerManager.h"
#include "battle/client/services/FacebookManager.h"
#include "battle/client/services/PerformanceManager.h"
#include "core/events/EventManager.h"
#include "engine/log/Log.h"
#include "engine/types/EnumInfo.h"
#include "items/events/CurrencyEvents.h"
#include "meta/account/Account.h"
#include "meta/account/AccountEvents.h"
#include "meta/api/ItemOperationApi.h"
#include "meta/api/RequestFailedEventArgs.h"
#include "meta/shops/SellOperation.h"
#include "net/account/AccountManager.h"
#include "net/api/HttpApiStopwatchAnalyticDecorator.h"

namespace battle {

static const engine::Logger kLog = engine::Logger::Get("AnalyticManager");

// Subscribes with this as the key, which lets the destructor remove the handlers in one call. The
// services are kept by reference and have to outlive this object.
AnalyticManager::AnalyticManager(engine::IAnalytics& analytics, core::EventManager& eventManager,
                                 const net::AccountManager& accountManager, IFacebookManager& facebookManager,
                                 AppsFlyerManager& appsFlyerManager)
    : _analytics(analytics),
      _eventManager(eventManager),
      _accountManager(accountManager),
      _facebookManager(facebookManager),
      _appsFlyerManager(appsFlyerManager) {
  // Until this event arrives, GetAccount returns null and the account values in events are
  // fallbacks.
  _eventManager.Subscribe<meta::AccountInitializedEventArgs>([this](const auto&) { _accountInitialized = true; }, this);
  _eventManager.Subscribe<meta::RequestFailedEventArgs>(
      [this](const auto& failure) { RequestFailed(failure.Request.get()); }, this);
  _eventManager.Subscribe<net::AverageMetaRequestTimeEventArgs>(
      [this](const auto& measured) {
        // The braces turn the number into a double without loss and pick the type that the
        // parameter holds. Other events do the same with int64_t.
        _analytics.Event("request_time", {{"duration", double{measured.AverageRequestTime}}});
      },
      this);
  _eventManager.Subscribe<meta::InAppItemSoldEventArgs>(
      [this](const auto& sold) {
        engine::AnalyticsParameters parameters = AccountParameters();
        // Inserted in front, so the list runs item_template_id, tracking_id, session_number,
        // account_level, account_experience, credits.
        parameters.insert(parameters.begin(), {{"item_template_id", sold.TemplateId.ToString()},
                                               {"tracking_id", sold.TrackingId.ToString()}});
        _analytics.Event("paid_item_sold_back", parameters);
      },
      this);
}

AnalyticManager::~AnalyticManager() {
  // The handlers capture this, so they must not stay subscribed after the object is gone.
  _eventManager.UnsubscribeByKey(this);
}

// Sends the address of the failed request, and for an item operation also the type name of that
// operation. Without a request there is no event.
void AnalyticManager::RequestFailed(const meta::IAbstractHttpRequest* request) {
  if (!request) return;
  engine::AnalyticsParameters parameters = {{"relative_url", std::string(request->GetRelativeUrl())}};
  // The cast gives null for other kinds of requests, which then go out with the address alone.
  const auto* operation = engine::As<meta::ExecuteItemOperationRequest>(request);
  if (operation && operation->ItemOperation)
    parameters.emplace_back("operation_name", std::string(operation->ItemOperation->GetType().Name()));
  _analytics.Event("request_failed", parameters);
}

void AnalyticManager::RepositoriesLoadingStarted() {
  _analytics.Event("repositories_loading_started");
}

void AnalyticManager::RepositoriesLoadingFinished(double loadingTime) {
  _analytics.Event("repositories_loading_finished", {{"duration", loadingTime}});
}

void AnalyticManager::TermsAndPolicyAccepted() {
  _analytics.Event("terms_and_policy_accepted");
}

void AnalyticManager::LoginStarted() {
  _analytics.Event("login_started");
}

void AnalyticManager::LoginCompleted(double loginTime, meta::LoginStatus loginStatus, const core::UniqueId& accountId) {
  _analytics.Event("login_completed", {{"login_duration", loginTime}, {"login_status", engine::EnumText(loginStatus)}});
  // The user id is set after the event, so login_completed itself is sent before the new id
  // applies. An empty id leaves the former user id in place.
  if (!accountId.IsEmpty()) _analytics.SetUserId(accountId.ToString());
}

void AnalyticManager::SceneLoadingStarted(std::string_view sceneName) {
  _analytics.Event("scene_loading_started", {{"scene_name", std::string(sceneName)}});
}

void AnalyticManager::SceneLoaded(std::string_view sceneName, double loadingDuration) {
  _analytics.Event("scene_loaded", {{"scene_name", std::string(sceneName)}, {"loading_duration", loadingDuration}});
}

// The session number comes from the account here, not from the caller as in the session events,
// and is -1 while there is no account.
void AnalyticManager::PlayerAppearOnScreen(std::string_view sceneName, double loadingDuration) {
  _analytics.Event("player_appear_on_screen", {{"scene_name", std::string(sceneName)},
                                               {"loading_duration", loadingDuration},
                                               {"session_number", SessionNumber()}});
}

void AnalyticManager::PlayerLoadingEquipmentInSession(double loadingDuration) {
  _analytics.Event("player_loading_equipment_in_session", {{"loading_duration", loadingDuration}});
}

// Replaces the whole record. A transition that was never finished is dropped without an event, and
// the time is measured from this call.
void AnalyticManager::StartTransition(std::string fromScene, std::string toScene) {
  _sceneTransition = {std::move(fromScene), std::move(toScene), {}, {}};
}

// Sends the transition if it ended in the expected scene. Any other scene only causes a warning
// and leaves the record as it was, so after a start towards B, a finish in C sends nothing and a
// later finish in B still counts.
void AnalyticManager::FinishTransition(std::string_view toScene) {
  if (toScene != _sceneTransition.ToScene)
    return kLog.Warn("Unexpected transition, may be due to reconnect (expected={expected};actual={actual})",
                     _sceneTransition.ToScene, toScene);
  // The duration is fixed at the first finish. If the same scene is reported after 4 seconds and
  // again after 9, both events say 4.
  if (!_sceneTransition.Duration) _sceneTransition.Duration = _sceneTransition.Stopwatch.Seconds();
  _analytics.Event("scene_transition", {{"from_scene_name", _sceneTransition.FromScene},
                                        {"to_scene_name", _sceneTransition.ToScene},
                                        {"transition_duration", *_sceneTransition.Duration}});
}

void AnalyticManager::SessionStarted(std::string_view sceneName, int64_t sessionNumber, std::string_view sessionId) {
  _analytics.Event("session_started", {{"scene_name", std::string(sceneName)},
                                       {"session_number", sessionNumber},
                                       {"session_id", std::string(sessionId)},
                                       {"account_level", AccountLevel()},
                                       {"credits", Credits()}});
  // Facebook gets only the session number and the account level, without the scene, session id or
  // credits.
  _facebookManager.LogAppEvent("session_started", std::nullopt,
                               {{"session_number", sessionNumber}, {"account_level", AccountLevel()}});
}

// Builds one list from the session, the account and the earned experience, adds details of the
// killer if there are some, and sends it. Facebook then gets a short form with three values.
void AnalyticManager::SessionFinished(std::string_view sceneName, const BattleResults& battleResults,
                                      int64_t sessionNumber, std::string_view sessionId) {
  const meta::PlayerExperienceEarned& earned = battleResults.EarnedExperience;
  // The statistics may be absent, and the loot price is then 0, just as for a player who collected
  // nothing.
  const int64_t lootPrice = battleResults.Statistics ? battleResults.Statistics->GetRawData().LootPriceCollected : 0;
  engine::AnalyticsParameters parameters = {{"scene_name", std::string(sceneName)},
                                            {"session_number", sessionNumber},
                                            {"session_id", std::string(sessionId)},
                                            {"credits", Credits()},
                                            {"account_level", AccountLevel()},
                                            {"loot_price", lootPrice},
                                            {"battle_result", engine::EnumText(earned.BattleResult)},
                                            {"overall_session_experience", int64_t{earned.GetOverallExperience()}},
                                            {"survived_experience", int64_t{earned.SurviveExperience}},
                                            {"healing_experience", int64_t{earned.HealingExperience}},
                                            {"looting_experience", int64_t{earned.LootingExperience}},
                                            {"battle_experience", int64_t{earned.BattleExperience}},
                                            {"mobility_experience", int64_t{earned.MobilityExperience}},
                                            {"total_earned_experience", int64_t{earned.TotalEarnedExperience}},
                                            {"experience_bonus", int64_t{earned.ExperienceBonus}}};
  // Without a killer these parameters are left out altogether instead of being sent empty. The
  // body part goes out as a number, while battle_result above goes out as text.
  if (const auto& killer = battleResults.KillerInfo)
    parameters.insert(parameters.end(),
                      {{"self_destruct", killer->SelfDestruct ? "true" : "false"},
                       {"killer_character_platform_template_id", killer->KillerCharacterPlatformTemplateId.ToString()},
                       {"killer_authenticator_chip_template_id", killer->KillerAuthenticatorChipTemplateId.ToString()},
                       {"assaulting_item_template_id", killer->AssaultingItemTemplateId.ToString()},
                       {"cartridge_template_id", killer->CartridgeTemplateId.ToString()},
                       {"distance", double{killer->Distance}},
                       {"body_part", int64_t{killer->BodyPart}}});
  _analytics.Event("session_finished", parameters);
  _facebookManager.LogAppEvent("session_finished", std::nullopt,
                               {{"battle_result", engine::EnumText(earned.BattleResult)},
                                {"session_number", sessionNumber},
                                {"account_level", AccountLevel()}});
}

// Reports the performance during a running session. The parameters that tell the session apart
// come first, then AddPerformance appends the measured ones.
void AnalyticManager::SessionInProgressStatistics(int32_t sampleTime, std::string_view sceneName,
                                                  FrameRateMode frameRateMode,
                                                  const PerformanceManager& performanceManager, int64_t sessionNumber,
                                                  std::string_view sessionId) {
  engine::AnalyticsParameters parameters = {{"scene_name", std::string(sceneName)},
                                            {"session_sample_time", int64_t{sampleTime}},
                                            {"session_number", sessionNumber},
                                            {"session_id", std::string(sessionId)},
                                            {"account_level", AccountLevel()}};
  AddPerformance(parameters, frameRateMode, performanceManager);
  _analytics.Event("session_in_progress_statistics", parameters);
}

// Sends the same measurements as SessionInProgressStatistics but without a sample time, so the
// state at a disconnect can be compared with the samples before it.
void AnalyticManager::SessionDisconnect(std::string_view sceneName, FrameRateMode frameRateMode,
                                        const PerformanceManager& performanceManager, int64_t sessionNumber,
                                        std::string_view sessionId) {
  engine::AnalyticsParameters parameters = {{"scene_name", std::string(sceneName)},
                                            {"session_number", sessionNumber},
                                            {"session_id", std::string(sessionId)},
                                            {"account_level", AccountLevel()}};
  AddPerformance(parameters, frameRateMode, performanceManager);
  _analytics.Event("session_disconnect", parameters);
}

// Appends the measurements to the caller's list, so that both session events that use it carry the
// same names and types. It only reads the counters and doesn't start them anew between two events.
void AnalyticManager::AddPerformance(engine::AnalyticsParameters& parameters, FrameRateMode frameRateMode,
                                     const PerformanceManager& performanceManager) {
  const PerformanceManager& p = performanceManager;
  parameters.insert(parameters.end(),
                    {{"average_fps", double{p.FpsCounter.AverageValue()}},
                     {"min_fps", double{p.FpsCounter.MinValue()}},
                     {"max_fps", double{p.FpsCounter.MaxValue()}},
                     {"frame_rate_mode", engine::EnumText(frameRateMode)},
                     {"fps_histogram_cols", p.FpsHistogram.GetColumns()},
                     {"fps_histogram_vals", p.FpsHistogram.GetValues()},
                     {"average_rtt", double{p.RttCounter.AverageValue()}},
                     {"min_rtt", double{p.RttCounter.MinValue()}},
                     {"max_rtt", double{p.RttCounter.MaxValue()}},
                     {"disconnect_count", int64_t{p.DisconnectCounter}},
                     {"force_reconnect_count", int64_t{p.ForceReconnectCounter}},
                     {"rtt_histogram_cols", p.RttHistogram.GetColumns()},
                     {"rtt_histogram_vals", p.RttHistogram.GetValues()},
                     {"average_prediction_loop", double{p.PredictionLoopCounter.AverageValue()}},
                     {"min_prediction_loop", double{p.PredictionLoopCounter.MinValue()}},
                     {"max_prediction_loop", double{p.PredictionLoopCounter.MaxValue()}},
                     {"prediction_loop_errors", int64_t{p.PredictionLoopErrors}},
                     {"average_fixed_step_group_updates", double{p.FixedStepGroupUpdatesCounter.AverageValue()}},
                     {"max_fixed_step_group_updates", double{p.FixedStepGroupUpdatesCounter.MaxValue()}}});
}

// Shares the event name ui_accessed with OpenSettings, OpenMissions and QuestIconClicked. Those
// three add an action_name, which this one lacks, so its events are told apart by ui_tab_locked.
void AnalyticManager::LogUiAccess(meta::ShelterTabId tabId, bool locked, std::string_view sceneName) {
  // The flag is sent as the text True or False, capitalized as in deploy_location_clicked, whereas
  // self_destruct in session_finished is in lower case.
  _analytics.Event("ui_accessed", {{"ui_tab", engine::EnumText(tabId)},
                                   {"ui_tab_locked", std::string(locked ? "True" : "False")},
                                   {"scene_name", std::string(sceneName)}});
}

void AnalyticManager::OpenSettings(std::string_view sceneName) {
  _analytics.Event("ui_accessed",
                   {{"action_name", std::string("open_settings")}, {"scene_name", std::string(sceneName)}});
}

// Missions are opened from several sources, but the tab is always reported as Orders.
void AnalyticManager::OpenMissions(std::string_view source, std::string_view sceneName) {
  _analytics.Event("ui_accessed", {{"action_name", std::string("open_missions")},
                                   {"scene_name", std::string(sceneName)},
                                   {"source", std::string(source)},
                                   {"ui_tab", engine::EnumText(meta::ShelterTabId::Orders)}});
}

void AnalyticManager::DeployLocationClicked(std::string_view mapName, bool isAvailable) {
  _analytics.Event("deploy_location_clicked",
                   {{"location", std::string(mapName)}, {"available", std::string(isAvailable ? "True" : "False")}});
}

void AnalyticManager::TutorialLoadingStarted() {
  _analytics.Event("tutorial_loading_started");
}

void AnalyticManager::TutorialStarted(std::string_view sceneName) {
  _analytics.Event("tutorial_started", {{"scene_name", std::string(sceneName)}});
}

void AnalyticManager::TutorialStageCompleted(meta::TutorialStage tutorialStage) {
  _analytics.Event("tutorial_stage_completed", {{"tutorial_stage_name", engine::EnumText(tutorialStage)}});
}

void AnalyticManager::TutorialFinished(std::string_view sceneName) {
  _analytics.Event("tutorial_finished", {{"scene_name", std::string(sceneName)}});
  // The event for Facebook has the same name but no parameters, so the scene is known only to the
  // main analytics.
  _facebookManager.LogAppEvent("tutorial_finished", std::nullopt, {});
}

// Returns the last part of the quest's alias: the parts before are folders of the design data.
static std::string GetTrimmedQuestName(std::string_view alias, const core::UniqueId& questId) {
  // True for an empty alias as well as for one of blanks only. The id then stands in, so that the
  // event still names a quest.
  if (alias.find_first_not_of(" \t\r\n") == std::string_view::npos) {
    kLog.Error("Quest without alias, will use id (QuestDataId={QuestDataId})", questId);
    return questId.ToString();
  }
  // For "a/b/c" this gives "c". Without a slash rfind returns npos, and adding 1 wraps to 0, so
  // the whole alias is kept. An alias that ends in a slash gives an empty name.
  return std::string(alias.substr(alias.rfind('/') + 1));
}

void AnalyticManager::QuestCompleted(std::string_view questAlias, const core::UniqueId& questId) {
  _analytics.Event(
      "quest_completed",
      {{"quest", GetTrimmedQuestName(questAlias, questId)}, {"account_level", AccountLevel()}, {"credits", Credits()}});
}

// The quest name goes out exactly as given, without the trimming that QuestCompleted does on an
// alias.
void AnalyticManager::QuestStageCompleted(std::string_view quest, std::string_view questStage) {
  _analytics.Event("quest_stage_completed", {{"quest", std::string(quest)},
                                             {"quest_stage", std::string(questStage)},
                                             {"account_level", AccountLevel()},
                                             {"credits", Credits()}});
}

// Uses the same trimmed name as QuestCompleted, so clicks and completions of one quest can be
// matched by it.
void AnalyticManager::QuestIconClicked(std::string_view questAlias, const core::UniqueId& questId,
                                       std::string_view sceneName) {
  _analytics.Event("ui_accessed", {{"action_name", std::string("quest_icon")},
                                   {"quest", GetTrimmedQuestName(questAlias, questId)},
                                   {"scene_name", std::string(sceneName)}});
}

// Callers depend on the form of this list. ObtainedForFree removes the last entry, which has to be
// the credits, and InAppPurchased reads each value as int64_t, so a value of another type would
// make std::get throw there. Without an account the values are -1, 1, 0 and 0.
engine::AnalyticsParameters AnalyticManager::AccountParameters() const {
  const meta::Account* account = GetAccount();
  return {{"session_number", SessionNumber()},
          {"account_level", AccountLevel()},
          {"account_experience", int64_t{account ? account->GetExperience().ExperiencePoints : 0}},
          {"credits", Credits()}};
}

// Puts the event's own parameter in front of the account values, so the credits stay last.
void AnalyticManager::SendWithAccount(std::string_view eventName, std::pair<std::string, std::string> parameter) {
  engine::AnalyticsParameters parameters = AccountParameters();
  parameters.emplace(parameters.begin(), std::move(parameter));
  _analytics.Event(eventName, parameters);
}

// Has the same event name as the overload for a sku. The first parameter, ui_tab or sku, shows
// which of them sent it.
void AnalyticManager::RewardedAdWatched(meta::ShelterTabId shelterTabId) {
  SendWithAccount("rewarded_ad_watched", {"ui_tab", engine::EnumText(shelterTabId)});
}

// --- Purchases

void AnalyticManager::InAppPurchaseClicked(const std::string& sku) {
  SendWithAccount("in_app_purchase_clicked", {"sku", sku});
}

// Reports a purchase to three receivers. The main analytics gets the sku and the account values,
// AppsFlyer also the quantity, price and currency, and Facebook the price and currency but no
// quantity.
void AnalyticManager::InAppPurchased(const std::string& sku, const std::string& price, const std::string& currencyCode,
                                     int quantity) {
  SendWithAccount("in_app_purchased", {"sku", sku});
  AppsFlyerManager::Parameters additionalParameters;
  // The parameters for AppsFlyer are texts, so a level of 7 becomes "7". The same set is reused
  // for Facebook below.
  for (const auto& [name, value] : AccountParameters())
    additionalParameters.Set(name, std::to_string(std::get<int64_t>(value)));
  _appsFlyerManager.SendInAppPurchaseCompleteEvent(sku, std::to_string(quantity), price, currencyCode,
                                                   additionalParameters);
  _facebookManager.LogPurchase(price, currencyCode, sku, additionalParameters);
}

void AnalyticManager::RewardedAdWatched(const std::string& sku) {
  SendWithAccount("rewarded_ad_watched", {"sku", sku});
}

// Sends sku, session_number, account_level and account_experience, in this order.
void AnalyticManager::ObtainedForFree(const std::string& sku) {
  engine::AnalyticsParameters parameters = AccountParameters();
  parameters.pop_back();  // removes the credits, which are the last parameter
  parameters.emplace(parameters.begin(), "sku", sku);
  _analytics.Event("obtained_for_free", parameters);
}

// --- Account parameters

const meta::Account* AnalyticManager::GetAccount() const {
  // The account manager isn't asked before the account is initialized. The result may be null, so
  // each getter below checks it.
  return _accountInitialized ? _accountManager.GetAccount() : nullptr;
}

int64_t AnalyticManager::SessionNumber() const {
  const meta::Account* account = GetAccount();
  // The fallback is -1 and not 0, so a missing account differs from a counter that stands at 0.
  return account ? account->GetCounters().GetValue(items::CounterType::SessionNumber) : -1;
}

int64_t AnalyticManager::AccountLevel() const {
  const meta::Account* account = GetAccount();
  // Levels below 1 are raised to 1, so a level of 0 and a missing account both give 1.
  return account ? std::max(account->GetLevel(), 1) : 1;
}

int64_t AnalyticManager::Credits() const {
  const meta::Account* account = GetAccount();
  // What the events call credits is the amount of the Zazoru currency. A missing account gives 0,
  // the same as an empty balance.
  return account ? items::CurrencyTypeUtils::GetCurrencyAmount(*account, items::CurrencyType::Zazoru) : 0;
}

}  // namespace battle
