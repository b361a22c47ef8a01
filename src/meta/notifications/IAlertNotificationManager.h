#pragma once

#include <algorithm>
#include <concepts>
#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "core/events/EventBus.h"
#include "core/events/NotificationData.h"
#include "engine/base/FunctionRef.h"

namespace meta {

// The alerts of a client: news that the screens mark until the player has seen it. An alert is selected by the class of
// its data and by a condition, which is a function or a key that the data knows:
//
//   alerts.HasAlert<MailboxNotification>(letter.Id);
//   alerts.DeactivateAlert<CraftNotification>([&](const CraftNotification& craft) { return craft.Id == bench.Id; });
//
// Several alerts can have equal data.
class IAlertNotificationManager {
 public:
  using DataPtr = std::shared_ptr<const core::INotificationData>;
  struct Any {
    bool operator()(const auto&) const { return true; }
  };

  virtual ~IAlertNotificationManager() = default;

  // The handler is called after each change, and with `check` also at once.
  virtual void Subscribe(std::function<void()> eventHandler, core::UnsubscribeKey eventHandlerUnsubscribeKey,
                         bool check) = 0;
  virtual void UnsubscribeByKey(core::UnsubscribeKey unsubscribeKey) = 0;

  // Handles the data like a notification from the meta server: shows it as new, and makes an alert of it.
  virtual void PublishNotification(DataPtr data) = 0;
  virtual void ActivateAlert(DataPtr data) = 0;

  // --- Ending alerts. False when no alert matches; else the notifications of the ended alerts count as read.

  // Ends all alerts that are equal to one of the list.
  virtual bool DeactivateAlert(std::span<const DataPtr> notificationDataList) = 0;
  bool DeactivateAlert(const DataPtr& notificationData) {
    return DeactivateAlert(std::span<const DataPtr>(&notificationData, 1));
  }
  template <class TData, class Condition = Any>
  bool DeactivateAlert(const Condition& condition = {}) {
    return DeactivateAlert(TData::StaticType(), [&](const core::INotificationData& data) {
      return Fits(static_cast<const TData&>(data), condition);
    });
  }

  // --- Queries for alerts of exactly one class, the oldest first. Functions with "Interface" in their name also find
  // derived classes and implementations, sorted by class.

  template <class TData>
  std::vector<std::shared_ptr<const TData>> GetAllAlerts() const {
    return Convert<TData>(GetAlerts(TData::StaticType(), false));
  }
  template <class TData>
  std::vector<std::shared_ptr<const TData>> GetAllAlertsWithInterface() const {
    return Convert<TData>(GetAlerts(TData::StaticType(), true));
  }
  // Null when no alert matches.
  template <class TData, class Condition = Any>
  std::shared_ptr<const TData> TryGetAlert(const Condition& condition = {}) const {
    return FindFirst(GetAllAlerts<TData>(), condition);
  }
  template <class TData, class Condition = Any>
  std::shared_ptr<const TData> TryGetAlertWithInterface(const Condition& condition = {}) const {
    return FindFirst(GetAllAlertsWithInterface<TData>(), condition);
  }
  template <class TData, class Condition = Any>
  bool HasAlert(const Condition& condition = {}) const {
    return TryGetAlert<TData>(condition) != nullptr;
  }
  // Compares the pointers, not the data.
  bool HasAlert(const DataPtr& data) const {
    return data && std::ranges::count(GetAlerts(data->GetType(), false), data) > 0;
  }

 protected:
  virtual bool DeactivateAlert(const engine::TypeInfo& dataType,
                               engine::FunctionRef<bool(const core::INotificationData&)> condition) = 0;
  virtual std::vector<DataPtr> GetAlerts(const engine::TypeInfo& dataType, bool withDerived) const = 0;

 private:
  template <class TData, class Condition>
  static bool Fits(const TData& data, const Condition& condition) {
    if constexpr (std::predicate<const Condition&, const TData&>) {
      return condition(data);
    } else {
      return data.CompareData(condition);
    }
  }
  template <class TData>
  static std::vector<std::shared_ptr<const TData>> Convert(const std::vector<DataPtr>& alerts) {
    std::vector<std::shared_ptr<const TData>> converted;
    for (const DataPtr& alert : alerts) converted.push_back(engine::As<TData>(alert));
    return converted;
  }
  template <class TData, class Condition>
  static std::shared_ptr<const TData> FindFirst(const std::vector<std::shared_ptr<const TData>>& alerts,
                                                const Condition& condition) {
    const auto found = std::ranges::find_if(alerts, [&](const auto& alert) { return Fits(*alert, condition); });
    return found == alerts.end() ? nullptr : *found;
  }
};

}  // namespace meta
