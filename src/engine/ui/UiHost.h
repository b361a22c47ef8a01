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

// Runs the user interface: pointer events in step 2, layout and canvases in step 12. There is one host, made after
// those of scenes and input devices; a dedicated server has none.
class UiHost {
 public:
  // The newest host. Without one, Current throws and Find returns null.
  static UiHost& Current();
  static UiHost* Find();

  explicit UiHost(FrameHost& frames);
  UiHost(const UiHost&) = delete;
  UiHost& operator=(const UiHost&) = delete;
  ~UiHost();

  PointerInput& Pointers() const { return *_pointers; }
  LayoutQueue& Layouts() const { return *_layouts; }
  // Adapts the canvases to the screen, and updates the marked layouts.
  void UpdateCanvases();
  // Raised after each update. Layouts that change in its handlers are updated at once.
  HandlerList<>& OnCanvasesUpdated() { return _onCanvasesUpdated; }
  // Blocks at the first call, until the font is loaded.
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
