#pragma once

#include <memory>
#include <vector>

#include "engine/assets/AssetService.h"
#include "engine/base/Event.h"
#include "engine/base/Newest.h"
#include "engine/scene/Ref.h"
#include "engine/ui/Font.h"

namespace engine {

class FrameHost;
class LayoutQueue;
class PointerInput;

// Runs the user interface: pointer events in step 2, layout and canvases in step 12. There is one, made after the
// hosts of scenes and input devices; a dedicated server has none.
class UiHost {
 public:
  // The newest one. Current throws when there is none, Find gives null.
  static UiHost& Current();
  static UiHost* Find();

  explicit UiHost(FrameHost& frames);
  UiHost(const UiHost&) = delete;
  UiHost& operator=(const UiHost&) = delete;
  ~UiHost();

  PointerInput& Pointers() const { return *_pointers; }
  LayoutQueue& Layouts() const { return *_layouts; }
  // Fits the canvases to the screen and works out the layouts that wait.
  void UpdateCanvases();
  // Raised each time that is done. Layouts that change in it are worked out at once.
  HandlerList<>& OnCanvasesUpdated() { return _onCanvasesUpdated; }
  // Blocks when it is asked for the first time.
  const AssetRef<Font>& DefaultFont();

 private:
  std::unique_ptr<PointerInput> _pointers;
  std::unique_ptr<LayoutQueue> _layouts;
  AssetRef<Font> _defaultFont;
  HandlerList<> _onCanvasesUpdated;
  std::vector<Subscription> _steps;
  Newest<UiHost> _newest{this};
};

}  // namespace engine
