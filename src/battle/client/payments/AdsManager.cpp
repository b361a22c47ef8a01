/*
 * Shows rewarded videos and lets them serve as payment. The ads service reports through events: a
 * loaded video serves a waiting request, a failed load is retried later, and a display, successful
 * or not, ends the request and loads the next video. The request in progress and the loading flag
 * are the shared state that decides whether a call shows a video now or waits. The payment service
 * at the end turns the outcome of ShowAd into a payment result.
 */
#include "battle/client/payments/AdsManager.h"

#include <algorithm>

#include "core/config/ConfigVarManager.h"
#include "core/time/Scheduler.h"
#include "engine/log/Log.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/services/RewardedAds.h"
#include "meta/account/Account.h"
#include "net/account/AccountManager.h"

namespace battle {

using items::ErrorCodes;

namespace {

const engine::Logger kLog = engine::Logger::Get("AppLovinAds");

core::ConfigVar* _adId;

}  // namespace

void AppLovinAds::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_adId, {"ads.rewarded_ad_id", "", "The ad unit of rewarded ads"});
}

AppLovinAds::AppLovinAds(engine::IRewardedAds& ads, core::IScheduler& scheduler,
                         const net::AccountManager& accountManager)
    : _ads(ads), _scheduler(scheduler), _accountManager(accountManager) {
  _subscriptions.push_back(_ads.Initialized.Subscribe([this](bool succeeded) {
    _initialized = succeeded;
    LoadNewAd();
  }));
  _subscriptions.push_back(_ads.Loaded.Subscribe([this](std::string_view) { OnLoaded(); }));
  _subscriptions.push_back(_ads.LoadFailed.Subscribe([this](std::string_view unit) { OnLoadFailed(unit); }));
  _subscriptions.push_back(_ads.Displayed.Subscribe([this](std::string_view) { OnShown(ErrorCodes::None); }));
  _subscriptions.push_back(_ads.DisplayFailed.Subscribe([this](std::string_view unit) {
    if (_adInProgress) kLog.Warn("Ad display failed ad id = {AdId}", unit);
    OnShown(ErrorCodes::ServiceUnavailable);
  }));
  // Comes after the subscriptions, so that an event raised during this very call is received too.
  _ads.Initialize();
}

AppLovinAds::~AppLovinAds() {
  // The scheduled task captures this and must not run after destruction.
  if (_retry) _retry->Dispose();
}

void AppLovinAds::LoadNewAd() {
  _loading = true;
  _ads.Load(_adId->Value());
}

void AppLovinAds::OnLoaded() {
  // _loading is still true here, so ShowCurrentAd can show the video but can't start another load.
  if (_adInProgress) ShowCurrentAd();
  _currentRetry = 0;
  _loading = false;
  kLog.Info("Ad loaded");
}

// Waits longer after each failure in a row, up to a limit: 2, 4, 8, then 16 seconds for the fourth
// and later ones. _loading stays true during the wait, so IsReady is false and a request made
// meanwhile stays pending until a load succeeds.
void AppLovinAds::OnLoadFailed(std::string_view unit) {
  constexpr int kMostDoublings = 4;
  ++_currentRetry;
  kLog.Warn("Ad display retry {0} ad id = {1}", _currentRetry, unit);
  _retry = _scheduler.Schedule([this] { LoadNewAd(); },
                               engine::Duration::FromSeconds(1 << std::min(kMostDoublings, _currentRetry)));
}

void AppLovinAds::ShowAd(const std::string& id, std::function<void(ErrorCodes)> callback) {
  if (!_initialized) {
    kLog.Error("AppLoving wasn't initialized before showing ad, sku={Sku}", id);
    return callback(ErrorCodes::ServiceUnavailable);
  }
  // One request at a time: a second one is refused at once and the first keeps its callback.
  if (_adInProgress) {
    kLog.Error("Ad is already in progress sku={Sku}", id);
    return callback(ErrorCodes::ServiceUnavailable);
  }
  const meta::Account* account = _accountManager.GetAccount();
  // Without an account the user id is sent as an empty string.
  _ads.SetUserId(account ? account->GetId().ToString() : std::string());
  _ads.SetExtra(_adId->Value(), "sku", id);
  kLog.Debug("Show ad sku={Sku}, adId={AdId}", id, _adId->Value());
  _adInProgress = {id, std::move(callback)};
  // During a load the request just stays in _adInProgress, and OnLoaded shows the video for it.
  if (!_loading) ShowCurrentAd();
}

void AppLovinAds::ShowCurrentAd() {
  if (_ads.IsReady(_adId->Value())) {
    _ads.Show(_adId->Value());
    _currentRetry = 0;
  } else if (!_loading) {
    LoadNewAd();
  }
}

void AppLovinAds::OnShown(ErrorCodes errorCode) {
  // The request is taken out before its callback runs, so the callback finds no ad in progress. A
  // display event without a request only loads the next video.
  const std::optional<AdInProgress> shown = std::exchange(_adInProgress, std::nullopt);
  LoadNewAd();
  if (shown) shown->Callback(errorCode);
}

void AdsRegisterExtension::RegisterAds(engine::ScopeBuilder& builder) {
  builder.Single<engine::NoRewardedAds>().As<engine::IRewardedAds>();
  builder.Single<AppLovinAds, engine::IRewardedAds, core::IScheduler, net::AccountManager>().OnlyAs<IAdsManager>();
}

void RewardedAdsPaymentService::Pay(const core::UniqueId& id, const meta::IPrice& price,
                                    std::function<void(meta::PaymentResult)> resultCallback) {
  if (!engine::As<meta::WatchRewardedAd>(&price))
    return resultCallback({.Id = id, .Error = ErrorCodes::ServiceUnavailable});
  // The id of the reward is empty here, so the ad carries no sku; the payment's id travels in the
  // lambda instead.
  _adsManager.ShowAd({}, [id, resultCallback = std::move(resultCallback)](ErrorCodes errorCode) {
    resultCallback({.Id = id, .Error = errorCode});
  });
}

ErrorCodes RewardedAdsPaymentService::CanPay(const meta::IPrice&) {
  // The answer changes with time: ServiceUnavailable before initialization, during a load and
  // while a retry is pending.
  return _adsManager.IsReady() ? ErrorCodes::None : ErrorCodes::ServiceUnavailable;
}

}  // namespace battle
