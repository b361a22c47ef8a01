#pragma once

#include <memory>

namespace ui {

// A mapper: fills the view data of a list's elements. One mapper serves all elements, so it may store data about a
// single element only by the element's view.
template <class TData, class TView>
class IController {
 public:
  virtual ~IController() = default;

  virtual void InitializeFrom(const TData& data, TView& view) = 0;
  // Undoes everything that the mapper did to the view data.
  virtual void Clear(TView& view) = 0;
};

// Accepts mappers, which fill the view data in the order of adding.
template <class TData, class TView>
class IControllerBuilder {
 public:
  virtual ~IControllerBuilder() = default;

  // Several lists may share a mapper. Adding the same mapper again does nothing.
  virtual IControllerBuilder& AddController(std::shared_ptr<IController<TData, TView>> mapper) = 0;
};

}  // namespace ui
