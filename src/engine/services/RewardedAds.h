#pragma once

#include <string_view>

#include "engine/base/Event.h"
#include "engine/tasks/TaskOwner.h"

namespace engine {

// Films that players watch for a reward. A unit is the service's name for a place where they are shown. Main thread;
// the events come in later frames, never inside a call.
class IRewardedAds {
 public:
  virtual ~IRewardedAds() = default;

  virtual void Initialize() = 0;  // answered by Initialized
  virtual void SetUserId(std::string_view id) = 0;
  // Sent with the reward to whoever grants it.
  virtual void SetExtra(std::string_view unit, std::string_view name, std::string_view value) = 0;
  virtual void Load(std::string_view unit) = 0;  // answered by Loaded or LoadFailed
  virtual bool IsReady(std::string_view unit) const = 0;
  virtual void Show(std::string_view unit) = 0;  // answered by Displayed or DisplayFailed

  Event<bool> Initialized;
  // With the unit.
  Event<std::string_view> Loaded;
  Event<std::string_view> LoadFailed;
  Event<std::string_view> Displayed;
  Event<std::string_view> DisplayFailed;
};

// Answers Initialize with false; nothing ever loads.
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
