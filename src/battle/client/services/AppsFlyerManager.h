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

// Tells the attribution service what players do who came by an advertisement. Only on phones; elsewhere nothing is
// sent.
class AppsFlyerManager final : public engine::IStartable {
 public:
  using Parameters = engine::OrderedMap<std::string, std::string>;

  static void RegisterConfigVars(core::ConfigVarManager& vars);

  explicit AppsFlyerManager(engine::IAttribution& attribution) : _attribution(attribution) {}

  void Start() override;
  void SendEvent(std::string_view eventName, const Parameters& parameters);
  // Throws when there is an additional parameter of one of its own names.
  void SendInAppPurchaseCompleteEvent(const std::string& sku, const std::string& quantity, const std::string& price,
                                      const std::string& currency, const Parameters& additionalParameters);

 private:
  engine::IAttribution& _attribution;
  engine::Subscription _responses;
  bool _isStarted = false;
};

}  // namespace battle
