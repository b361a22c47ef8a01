#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace engine {

// The parameters, in the order in which the service shows them.
using AnalyticsParameters = std::vector<std::pair<std::string, std::variant<std::string, int64_t, double>>>;

// Sends statistics about the actions of players.
class IAnalytics {
 public:
  virtual ~IAnalytics() = default;

  virtual void Event(std::string_view name, const AnalyticsParameters& parameters = {}) = 0;
  virtual void SetUserId(std::string_view id) = 0;
};

class NoAnalytics final : public IAnalytics {
 public:
  void Event(std::string_view, const AnalyticsParameters&) override {}
  void SetUserId(std::string_view) override {}
};

}  // namespace engine
