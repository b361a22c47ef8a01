#pragma once

#include "engine/scene/Component.h"

namespace ui {

// The look of a screen or of a part of a screen. Its controller or its view data decide what it shows. A view counts as
// visible if its own object is active, whether or not the objects above it are.
class BaseView : public engine::Component {
 public:
  ENGINE_TYPE(BaseView)

  virtual bool IsVisible() const;
  virtual void SetVisible(bool value);
};

// A view that shows one object of view data. The owner of the data has to keep it until Clear.
template <class T>
class BoundView : public BaseView {
 public:
  // Unbinds the previous data first, even if it is the same object.
  void Bind(T& viewData) {
    Clear();
    _viewData = &viewData;
    Initialize(viewData);
  }
  virtual void Clear() {
    if (_viewData) Cleanup(*_viewData);
    _viewData = nullptr;
  }

 protected:
  T* ViewData() const { return _viewData; }  // null while the view is unbound

  // Binds the view's parts to the data, and shows the current values.
  virtual void Initialize(T& viewData) = 0;
  // Undoes everything that Initialize did.
  virtual void Cleanup(T& viewData) = 0;

 private:
  T* _viewData = nullptr;
};

}  // namespace ui
