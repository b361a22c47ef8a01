#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "ui/framework/data/BaseView.h"

namespace ui {

// Logs an error if there is no view.
void SetSwitchedViewVisible(BaseView* view, bool visible);

// Shows the views that belong to a state of the view that has this field. The state is a flag or an enumeration. A view
// with several entries is shown if any of them selects it. The source that describes the field has to include
// GenericSwitcherType.h.
//
//   "_stateSwitcher": {"_objects": [{"Id": "Locked", "View": {"ref": "lock"}},
//                                   {"Id": "Locked", "Inverted": true, "View": {"ref": "content"}}]}
template <class T>
class GenericSwitcher {
 public:
  ENGINE_RECORD(GenericSwitcher)

  struct Entry {
    ENGINE_RECORD(Entry)
    std::string _alias;  // a name for readers of the template
    T Id{};
    bool Inverted = false;  // selects the view in all other states
    engine::Ref<BaseView> View;

    void SetActive(bool active) const { SetSwitchedViewVisible(View.Get(), active); }
  };

  // Before the first call, all views are as visible as in the template. Passes over entries without a view.
  void SetState(const T& id) {
    _cachedActiveStates.clear();
    for (const Entry& entry : _objects)
      if (entry.View && (entry.Id == id) != entry.Inverted) _cachedActiveStates.push_back(entry.View);
    for (const Entry& entry : _objects)
      if (entry.View) entry.SetActive(std::ranges::find(_cachedActiveStates, entry.View) != _cachedActiveStates.end());
  }

 private:
  std::vector<Entry> _objects;
  std::vector<engine::Ref<BaseView>> _cachedActiveStates;  // a field only to reuse its memory
};

}  // namespace ui
