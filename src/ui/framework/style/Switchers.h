#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/Color.h"
#include "engine/ui/Canvas.h"
#include "ui/framework/data/BaseView.h"

namespace engine {
class Graphic;
}

namespace ui {

// Shows one of several alternatives. Templates may call Switch, SetNormalState, SetAltState, and SetState with a flag.
// A state that is set before the component is created is kept.
class AbstractSwitcher : public engine::Component {
 public:
  ENGINE_TYPE(AbstractSwitcher)

  // Goes to the next state.
  virtual void Switch() = 0;
  virtual void SetState(bool normal) = 0;
  // Selects a state by its number; for enumerations, the number of the value.
  virtual void SetState(int32_t id) = 0;
  void SetNormalState() { SetState(true); }
  void SetAltState() { SetState(false); }
};

// Shows one of two objects. State 0 is the normal one.
class Switcher final : public AbstractSwitcher {
 public:
  ENGINE_TYPE(Switcher)

  void Switch() override;
  void SetState(bool normal) override;
  void SetState(int32_t id) override { SetState(id == 0); }
  void OnCreate() override;

 private:
  engine::Ref<engine::SceneObject> _normal;
  engine::Ref<engine::SceneObject> _alternative;
  engine::Ref<engine::SceneObject> _active;
};

// Shows one of two views. State 0 is the normal one.
class SwitcherBaseView final : public AbstractSwitcher {
 public:
  ENGINE_TYPE(SwitcherBaseView)

  void Switch() override;
  void SetState(bool normal) override;
  void SetState(int32_t id) override { SetState(id == 0); }
  void OnCreate() override;

 private:
  engine::Ref<BaseView> _normal;
  engine::Ref<BaseView> _alternative;
  engine::Ref<BaseView> _active;
};

// The base of switchers with numbered entries. An unknown number selects the default entry; without a default entry,
// nothing changes.
class NumberedSwitcher : public AbstractSwitcher {
 public:
  ENGINE_TYPE(NumberedSwitcher)

  void Switch() override;
  void SetState(bool normal) override { SetState(normal ? _normalStateId : _alternativeStateId); }
  void SetState(int32_t id) override;
  bool IsActive(int32_t id) const;
  void OnCreate() override;

 protected:
  // The number of entries. Entries are identified by their position in the list.
  virtual size_t EntryCount() const = 0;
  virtual int32_t IdOf(size_t entry) const = 0;
  virtual void SetActive(size_t entry, bool active) = 0;

  static constexpr size_t kNone = SIZE_MAX;
  size_t FindEntry(int32_t id) const;  // the first entry with that number

  size_t _activeEntry = kNone;

 private:
  int32_t _defaultActiveId = -1;
  int32_t _normalStateId = -1;
  int32_t _alternativeStateId = -1;
};

// Shows one object of a list.
class MultiSwitcher final : public NumberedSwitcher {
 public:
  ENGINE_TYPE(MultiSwitcher)

  struct Entry {
    ENGINE_RECORD(Entry)
    int32_t Id = 0;
    engine::Ref<engine::SceneObject> Object;  // may be null: then the entry shows nothing
  };

  const Entry* FindObject(int32_t id) const;
  // Shows no object until the next state is set.
  void Disable();

 private:
  size_t EntryCount() const override { return _objects.size(); }
  int32_t IdOf(size_t entry) const override { return _objects[entry].Id; }
  void SetActive(size_t entry, bool active) override;

  std::vector<Entry> _objects;
};

// Shows one canvas group of a list by its opacity: the hidden groups keep their place in the layout.
class CanvasGroupMultiSwitcher final : public NumberedSwitcher {
 public:
  ENGINE_TYPE(CanvasGroupMultiSwitcher)

  struct Entry {
    ENGINE_RECORD(Entry)
    int32_t Id = 0;
    engine::Ref<engine::CanvasGroup> Target;
  };

 private:
  size_t EntryCount() const override { return _objects.size(); }
  int32_t IdOf(size_t entry) const override { return _objects[entry].Id; }
  void SetActive(size_t entry, bool active) override;

  std::vector<Entry> _objects;
};

// Gives a set of graphics one of two colours. State 1 is the normal one.
class ColorSwitcher final : public AbstractSwitcher {
 public:
  ENGINE_TYPE(ColorSwitcher)

  void Switch() override { SetState(!_normalState); }
  void SetState(bool normal) override;
  void SetState(int32_t id) override { SetState(id == 1); }
  void OnCreate() override { Apply(); }

 private:
  void Apply() const;

  std::vector<engine::Ref<engine::Graphic>> _graphics;
  engine::Color _normalColor;
  engine::Color _altColor = {0.5f, 0.5f, 0.5f, 1};
  bool _preserveAlpha = true;  // each graphic keeps its own opacity
  bool _normalState = true;
};

// Passes every state on to a list of switchers.
class SwitchersCollection final : public AbstractSwitcher {
 public:
  ENGINE_TYPE(SwitchersCollection)

  void Switch() override;
  void SetState(bool normal) override;
  void SetState(int32_t id) override;

 private:
  std::vector<engine::Ref<AbstractSwitcher>> _switchers;
};

// Shows and hides a view, for events in templates.
class ChangeVisibility final : public engine::Component {
 public:
  ENGINE_TYPE(ChangeVisibility)

  void Show() { _view->SetVisible(true); }
  void Hide() { _view->SetVisible(false); }

 private:
  engine::Ref<BaseView> _view;
};

}  // namespace ui
