#pragma once

#include "ui/controllers/AlertMapper.h"
#include "ui/controllers/GuidelineMapper.h"
#include "ui/framework/data/KeyedMap.h"
#include "ui/framework/data/SelectionController.h"

// Adds the mappers that most lists need, to your own chain or to the view data of a list:
//
//   CompositeController<Module, ModuleViewData> chain;
//   auto& modules = AddMap(chain, [](const Module& module) { return module.Id; });
//   AddSelection(chain, modules, _selected, {.CanBeDeselected = true}).AddController(_moduleMapper);
//   TrackAlerts(chain, modules, alerts, [&](const Module& module) { return HasAlert(module); });
//
// A list that already has a map returns it. Add the map first: the other mappers look up their elements there.
namespace ui {

// The chain owns the returned mapper.
template <class TData, class TView, class TIdRetrieve>
auto& AddMap(IControllerBuilder<TData, TView>& container, TIdRetrieve idRetrieve) {
  using TId = std::decay_t<std::invoke_result_t<TIdRetrieve, const TData&>>;
  auto map = std::make_shared<KeyedMap<TId, TData, TView>>(std::move(idRetrieve));
  container.AddController(map);
  return static_cast<ICollectionMap<TId, TData, TView>&>(*map);
}

template <class TId, class TData, class TView>
IControllerBuilder<TData, TView>& AddSelection(IControllerBuilder<TData, TView>& container,
                                               ICollectionMap<TId, TData, TView>& map,
                                               Property<std::optional<TId>>& selected,
                                               typename SelectionController<TId, TData, TView>::Options options) {
  return container.AddController(std::make_shared<SelectionController<TId, TData, TView>>(map, selected, options));
}

template <class TId, class TData, class TView>
IControllerBuilder<TData, TView>& TrackAlerts(IControllerBuilder<TData, TView>& container,
                                              const ICollectionMap<TId, TData, TView>& map,
                                              meta::IAlertNotificationManager& alertNotificationManager,
                                              std::type_identity_t<std::function<bool(const TData&)>> itemAlertCheck) {
  return container.AddController(
      std::make_shared<AlertMapper<TId, TData, TView>>(map, alertNotificationManager, std::move(itemAlertCheck)));
}

template <class TId, class TData, class TView>
IControllerBuilder<TData, TView>& AddGuidelines(IControllerBuilder<TData, TView>& container,
                                                engine::SceneObject& listObject,
                                                const ICollectionMap<TId, TData, TView>& map,
                                                typename GuidelineMapper<TId, TData, TView>::Rules rules) {
  return container.AddController(
      std::make_shared<GuidelineMapper<TId, TData, TView>>(listObject, map, std::move(rules)));
}

// Lets a mapper for a base class of the view data work with the view data.
template <class TData, class TView, class TMapper>
class MapperWrapper final : public IController<TData, TView> {
 public:
  explicit MapperWrapper(std::shared_ptr<TMapper> wrapped) : _wrapped(std::move(wrapped)) {}
  void InitializeFrom(const TData& data, TView& view) override { _wrapped->InitializeFrom(data, view); }
  void Clear(TView& view) override { _wrapped->Clear(view); }

 private:
  const std::shared_ptr<TMapper> _wrapped;
};
template <class TData, class TView, class TMapper>
IControllerBuilder<TData, TView>& AddWithAdapter(IControllerBuilder<TData, TView>& container,
                                                 std::shared_ptr<TMapper> mapper) {
  return container.AddController(std::make_shared<MapperWrapper<TData, TView, TMapper>>(std::move(mapper)));
}

}  // namespace ui
