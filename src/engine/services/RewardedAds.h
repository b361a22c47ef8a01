#pragma once

#include <string_view>

#include "engine/base/Event.h"
#include "engine/tasks/TaskOwner.h"

namespace engine {

// Advertisements that players watch for a reward. A unit is the service's name for a place where they are shown. Main
// thread only; events are raised in later frames, never inside a call.
class IRewardedAds {
 public:
  virtual ~IRewardedAds() = default;

  virtual void Initialize() = 0;  // the result is reported by Initialized
  virtual void SetUserId(std::string_view id) = 0;
  // Adds a value for the server that grants the reward.
  virtual void SetExtra(std::string_view unit, std::string_view name, std::string_view value) = 0;
  virtual void Load(std::string_view unit) = 0;  // the result is reported by Loaded or LoadFailed
  virtual bool IsReady(std::string_view unit) const = 0;
  virtual void Show(std::string_view unit) = 0;  // the result is reported by Displayed or DisplayFailed

  Event<bool> Initialized;
  // The argument of these events is the unit.
  Event<std::string_view> Loaded;
  Event<std::string_view> LoadFailed;
  Event<std::string_view> Displayed;
  Event<std::string_view> DisplayFailed;
};

// Reports a failure for Initialize, and never loads an advertisement.
class NoRewardedAds final : public IRewardedAds, public TaskOwner {
 public:
  ~NoRewardedAds() override { EndTasks(); }

  void Initialize() override;
  void SetUserId(std::string_view) override {}
  void SetExtra(std::string_view, std::string_view, std::string_view) override {}
  void Load(std::string_view) override {}
  bool IsReady(std::string_view) const override { return false; }
  void Show(std::string_view unit) override;
};

}  // namespace engine
