#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Event.h"
#include "items/operations/processing/ErrorCodes.h"
#include "meta/payments/PaymentServices.h"

namespace core {
class ConfigVarManager;
class IScheduler;
class ScheduledTask;
}  // namespace core
namespace engine {
class IRewardedAds;
class ScopeBuilder;
}  // namespace engine
namespace net {
class AccountManager;
}

namespace battle {

// Shows video advertisements for which players get a reward.
class IAdsManager {
 public:
  virtual ~IAdsManager() = default;
  virtual bool IsReady() const = 0;
  // `id` is the id of the reward, or empty. Calls back once: with None when the video was shown, else with
  // ServiceUnavailable.
  virtual void ShowAd(const std::string& id, std::function<void(items::ErrorCodes)> callback) = 0;
};

// Keeps one video loaded, so that it starts without delay.
class AppLovinAds final : public IAdsManager {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  AppLovinAds(engine::IRewardedAds& ads, core::IScheduler& scheduler, const net::AccountManager& accountManager);
  ~AppLovinAds() override;

  bool IsReady() const override { return _initialized && !_loading; }
  void ShowAd(const std::string& id, std::function<void(items::ErrorCodes)> callback) override;

 private:
  struct AdInProgress {
    std::string Sku;
    std::function<void(items::ErrorCodes)> Callback;
  };

  void LoadNewAd();
  void OnLoaded();
  void OnLoadFailed(std::string_view unit);
  void ShowCurrentAd();
  void OnShown(items::ErrorCodes errorCode);

  engine::IRewardedAds& _ads;
  core::IScheduler& _scheduler;
  const net::AccountManager& _accountManager;
  bool _initialized = false;
  bool _loading = false;
  int _currentRetry = 0;
  std::optional<AdInProgress> _adInProgress;
  std::shared_ptr<core::ScheduledTask> _retry;
  std::vector<engine::Subscription> _subscriptions;
};

namespace AdsRegisterExtension {

void RegisterAds(engine::ScopeBuilder& builder);

}

// Accepts watching an advertisement as payment.
class RewardedAdsPaymentService final : public meta::IPaymentService {
 public:
  explicit RewardedAdsPaymentService(IAdsManager& adsManager) : _adsManager(adsManager) {}
  void Pay(const core::UniqueId& id, const meta::IPrice& price,
           std::function<void(meta::PaymentResult)> resultCallback) override;
  items::ErrorCodes CanPay(const meta::IPrice& price) override;

 private:
  IAdsManager& _adsManager;
};

}  // namespace battle
