/*
 * Forwards named events to the attribution service, but only on Android and iOS and only after the
 * service has reported a successful start. RegisterConfigVars has to run before Start, because
 * Start reads the developer key through the pointer that registration fills. Purchases take the
 * same path through SendEvent, so anything sent before that start is dropped without a log line or
 * an error.
 */
#include "battle/client/services/AppsFlyerManager.h"

#include "core/config/ConfigVarManager.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/platform/Platform.h"
#include "engine/services/Attribution.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("AppsFlyerManager");

core::ConfigVar* _developerKey;

}  // namespace

void AppsFlyerManager::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(
      _developerKey, {"attribution.developer_key", "", "The key with which the attribution service knows the game"});
}

void AppsFlyerManager::Start() {
  const engine::PlatformKind platform = engine::Platform();
  if (platform != engine::PlatformKind::Android && platform != engine::PlatformKind::IOs) return;
  kLog.Info("Initialization started");
  // Subscribing comes before the start, so that a response that arrives while the service is
  // starting is logged as well.
  _responses = _attribution.Responded.Subscribe([](int code) { kLog.Info("Response (Status code={code})", code); });
  _isStarted = _attribution.Start(_developerKey->Value(), {});
  if (_isStarted) kLog.Info("Started (version={version})", _attribution.Version());
}

void AppsFlyerManager::SendEvent(std::string_view eventName, const Parameters& parameters) {
  if (_isStarted) _attribution.Event(eventName, parameters);
}

void AppsFlyerManager::SendInAppPurchaseCompleteEvent(const std::string& sku, const std::string& quantity,
                                                      const std::string& price, const std::string& currency,
                                                      const Parameters& additionalParameters) {
  // The copy leaves the caller's map untouched. A clash stops the purchase before anything is
  // sent: with "af_revenue" among the additional parameters, the third add throws and SendEvent
  // isn't reached.
  Parameters parameters = additionalParameters;
  const auto add = [&](const char* name, const std::string& value) {
    if (!parameters.Add(name, value)) throw engine::Argument(std::string(name) + " is there already");
  };
  add("af_content_id", sku);
  add("af_quantity", quantity);
  add("af_revenue", price);
  add("af_currency", currency);
  SendEvent("af_purchase", parameters);
}

}  // namespace battle
