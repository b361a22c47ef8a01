/*
 * Connects the user interface to the frame. One step passes on the pointer's changes and the
 * wheel; a later one fits the canvases, runs the layouts and draws the trees. The subscriptions
 * are kept in the host, whose address their callbacks capture, so it must stay where it was made.
 */
#include "engine/ui/UiHost.h"

#include "engine/base/Error.h"
#include "engine/input/Cursor.h"
#include "engine/process/FrameHost.h"
#include "engine/render/IRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasTree.h"
#include "engine/ui/LayoutQueue.h"
#include "engine/ui/PointerInput.h"

namespace engine {

UiHost* UiHost::Find() {
  return Newest<UiHost>::Get();
}
UiHost& UiHost::Current() {
  if (UiHost* newest = Newest<UiHost>::Get()) return *newest;
  throw InvalidOperation("there is no user interface");
}

UiHost::UiHost(FrameHost& frames)
    : _pointers(std::make_unique<PointerInput>()), _layouts(std::make_unique<LayoutQueue>()) {
  InputDevices& devices = InputDevices::Current();
  const InputControl* wheel = devices.Find("<Mouse>/scroll");
  const InputControl* position = devices.Find("<Mouse>/position");
  _steps.push_back(frames.Attach(FrameStep::PointerEvents, "pointer events", [this, &devices, wheel, position] {
    _pointers->Dispatch(devices.PointerChanges());
    const float turns = wheel->Value().y;
    if (turns != 0 && !Cursor::Current().IsLocked()) PointerInput::TurnWheel(position->Value(), turns);
  }));
  _steps.push_back(frames.Attach(FrameStep::Layout, "canvases", [this] {
    UpdateCanvases();
    // Layouts and their event run even in frames that aren't drawn; only the drawing is left out.
    if (!IRenderer::Current().IsDrawing()) return;
    for (CanvasTree* tree : CanvasTree::All()) tree->Draw();
  }));
}

// Defined here because the unique pointers need the complete types of PointerInput and
// LayoutQueue, which the header only declares.
UiHost::~UiHost() = default;

void UiHost::UpdateCanvases() {
  // By index, because callbacks may make and end canvases.
  for (size_t i = 0; i < CanvasTree::All().size(); ++i) CanvasTree::All()[i]->GetCanvas().Fit();
  // Changes during the first turn get a second one; later changes wait for the next frame.
  _layouts->Run();
  _onCanvasesUpdated.Raise();
  _layouts->Run();
  _layouts->FindRestless();
}

const AssetRef<Font>& UiHost::DefaultFont() {
  // Only a successful load is kept. After a failure the exception leaves the field empty, and the
  // next call tries again.
  if (!_defaultFont) {
    AssetHandle<Font> load = Load<Font>(Font::kDefault);
    load.Wait();
    if (!load.IsSucceeded()) throw KeyNotFound(Font::kDefault);
    _defaultFont = load.Result();
  }
  return _defaultFont;
}

}  // namespace engine
