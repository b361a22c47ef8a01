#pragma once

#include <string>
#include <string_view>

#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class ConfigVarManager;
}
namespace engine {
class IAttribution;
}

namespace battle {

// Sends events to the attribution service, which finds out by which advertisement a player has come. Sends nothing on
// devices other than phones.
class AppsFlyerManager final : public engine::IStartable {
 public:
  using Parameters = engine::OrderedMap<std::string, std::string>;

  static void RegisterConfigVars(core::ConfigVarManager& vars);

  explicit AppsFlyerManager(engine::IAttribution& attribution) : _attribution(attribution) {}

  void Start() override;
  void SendEvent(std::string_view eventName, const Parameters& parameters);
  // Throws when an additional parameter has the name of one of the event's own parameters.
  void SendInAppPurchaseCompleteEvent(const std::string& sku, const std::string& quantity, const std::string& price,
                                      const std::string& currency, const Parameters& additionalParameters);

 private:
  engine::IAttribution& _attribution;
  engine::Subscription _responses;
  bool _isStarted = false;
};

}  // namespace battle
