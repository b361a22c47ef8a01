#pragma once

#include <algorithm>
#include <vector>

#include "ui/framework/data/IController.h"

namespace ui {

// A chain of mappers that works as one, and can be part of other chains.
//
//   chain.AddController(std::make_shared<ItemInfoController>(studio))
//       .AddController(std::make_shared<ItemPriceController>());
template <class TData, class TView>
class CompositeController final : public IController<TData, TView>, public IControllerBuilder<TData, TView> {
 public:
  CompositeController& AddController(std::shared_ptr<IController<TData, TView>> mapper) override {
    if (std::ranges::find(_mappers, mapper) == _mappers.end()) _mappers.push_back(std::move(mapper));
    return *this;
  }

  void InitializeFrom(const TData& data, TView& view) override {
    for (const auto& mapper : _mappers) mapper->InitializeFrom(data, view);
  }
  // Clears in reverse order, so that each mapper finds the results of the earlier mappers.
  void Clear(TView& view) override {
    for (auto mapper = _mappers.rbegin(); mapper != _mappers.rend(); ++mapper) (*mapper)->Clear(view);
  }

 private:
  std::vector<std::shared_ptr<IController<TData, TView>>> _mappers;
};

}  // namespace ui
