#pragma once

#include <functional>

#include "meta/notifications/IAlertNotificationManager.h"
#include "ui/framework/data/IndexCollectionMap.h"
#include "ui/framework/data/Property.h"

namespace ui {

// The view data of an element that can be marked as new.
struct IAlertListener {
  Property<bool> ShowAlert;
};

// Marks the elements of a list that have an alert, and updates the marks whenever the alerts change. The screen decides
// which alerts belong to an element.
template <class TId, class TData, class TView>
class AlertMapper final : public IController<TData, TView> {
 public:
  AlertMapper(const ICollectionMap<TId, TData, TView>& collectionMap,
              meta::IAlertNotificationManager& notificationManager,
              std::function<bool(const TData&)> itemNotificationCheck)
      : _collectionMap(collectionMap),
        _notificationManager(notificationManager),
        _itemNotificationCheck(std::move(itemNotificationCheck)) {
    _notificationManager.Subscribe([this] { Refresh(); }, this, false);
  }
  ~AlertMapper() override { _notificationManager.UnsubscribeByKey(this); }

  void InitializeFrom(const TData& data, TView& view) override { view.ShowAlert.OnNext(_itemNotificationCheck(data)); }
  void Clear(TView& view) override { view.ShowAlert.OnNext(false); }

 private:
  void Refresh() {
    for (const auto& [data, view] : _collectionMap.GetAll()) InitializeFrom(data, *view);
  }

  const ICollectionMap<TId, TData, TView>& _collectionMap;
  meta::IAlertNotificationManager& _notificationManager;
  const std::function<bool(const TData&)> _itemNotificationCheck;
};

}  // namespace ui
