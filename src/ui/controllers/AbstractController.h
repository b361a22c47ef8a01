#pragma once

#include <functional>
#include <span>

#include "core/utils/CheckUtils.h"
#include "engine/scene/SceneObject.h"
#include "engine/scope/EntryPoints.h"
#include "ui/framework/data/BaseView.h"

namespace ui {

struct Widget;
class WidgetPooledFactory;

// The base of screens and their parts: fills its view, and shows it. A controller is open exactly while its view is
// visible. The state that loads the controller provides its services through InjectScreen.
class AbstractController : public engine::Component, public engine::IInjectable {
 public:
  ENGINE_TYPE(AbstractController)

  // Derived classes that override this also have to call it.
  void InjectFrom(engine::Scope& scope) override;

  virtual BaseView& View() const = 0;
  bool IsVisible() const { return View().IsVisible(); }

  // Opens or closes the controller. Does nothing if it already is in that state.
  virtual void SetVisible(bool value);
  // Calls back once the controller is open or closed. If a controller asks the player first, that may never happen.
  virtual void SetVisible(bool value, const std::function<void()>& successCallback);
  // Whether the controller may be closed. False while it needs the player's attention.
  virtual bool CanBecomeInvisible() const { return true; }

 protected:
  // The steps of opening and closing, before and after the view is shown or hidden. Undo the subscriptions and bindings
  // of one step of opening in the matching step of closing.
  virtual void OnBeforeOpen() {}
  virtual void OnAfterOpen() {}
  virtual void OnBeforeClose() {}
  virtual void OnAfterClose() {}
  // Shows or hides the view between these steps. Override it for a special way of doing so.
  virtual void SetViewEnabled(bool value) { View().SetVisible(value); }
  // Widgets have an instance between OnBeforeOpen and OnAfterClose. It is inactive in OnAfterOpen, which shows it.
  virtual std::span<Widget> Widgets() { return {}; }

 private:
  void CreateWidgets();
  void DestroyWidgets();

  WidgetPooledFactory* _widgetsFactory = nullptr;
};

// A controller for one class of view, which templates set. Describe its field together with your own:
//
//   t.Base<AbstractController>();
//   t.Field("_view", &LobbyUiController::_view);
template <class TView>
class GenericController : public AbstractController {
 public:
  TView& View() const override {
    core::CheckUtils::ReferenceExistOrThrow(_view, "_view", Object().Name());
    return *_view;
  }

 protected:
  engine::Ref<TView> _view;
};

}  // namespace ui
