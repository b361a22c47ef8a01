#pragma once

#include <memory>

namespace ui {

// A mapper: fills the view data of one element of a list. One serves all elements, so it keeps nothing about a single
// one unless it does so by its view.
template <class TData, class TView>
class IController {
 public:
  virtual ~IController() = default;

  virtual void InitializeFrom(const TData& data, TView& view) = 0;
  // Undoes exactly that.
  virtual void Clear(TView& view) = 0;
};

// What takes mappers, in the order in which they fill.
template <class TData, class TView>
class IControllerBuilder {
 public:
  virtual ~IControllerBuilder() = default;

  // Several lists may share one. It is taken once only.
  virtual IControllerBuilder& AddController(std::shared_ptr<IController<TData, TView>> mapper) = 0;
};

}  // namespace ui
