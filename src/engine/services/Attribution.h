#pragma once

#include <string>
#include <string_view>

#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"

namespace engine {

// Reports by which advertisement a player has found the game. Main thread only.
class IAttribution {
 public:
  virtual ~IAttribution() = default;

  // False when there is no such service, or for an empty key.
  virtual bool Start(std::string_view key, std::string_view appId) = 0;
  virtual std::string Version() const = 0;
  virtual void Event(std::string_view name, const OrderedMap<std::string, std::string>& parameters) = 0;

  engine::Event<int> Responded;  // the status code of the service's response to any request
};

class NoAttribution final : public IAttribution {
 public:
  bool Start(std::string_view, std::string_view) override { return false; }
  std::string Version() const override { return {}; }
  void Event(std::string_view, const OrderedMap<std::string, std::string>&) override {}
};

}  // namespace engine
