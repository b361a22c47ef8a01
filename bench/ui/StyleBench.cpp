#include <benchmark/benchmark.h>

#include "engine/scene/Template.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/types/TypeRegistry.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasTree.h"
#include "engine/ui/Register.h"
#include "ui/Register.h"
#include "ui/controllers/ButtonController.h"

namespace ui {

namespace {

// 200 buttons get a style, and the frame shows it. Lists are filled anew all the time, mostly with what they show: the
// style that a button has may cost a tenth of another one.
void StyleButtons(benchmark::State& state, std::initializer_list<UiStyle> styles) {
  engine::RegisterUiTypes(engine::TypeRegistry::Shared());
  RegisterTypes(engine::TypeRegistry::Shared());
  engine::HeadlessApp app;
  engine::SceneObject& canvas = engine::CreateObject<engine::RectTransform>("Canvas");
  canvas.AddComponent<engine::Canvas>();
  std::vector<ButtonController*> buttons;
  for (int i = 0; i < 200; ++i)
    buttons.push_back(engine::Instantiate(app.LoadTemplate("UI/NamedButton"), &canvas)->Find<ButtonController>());
  const auto frame = [&] {
    for (engine::CanvasTree* tree : engine::CanvasTree::All()) tree->Draw();
  };
  for (auto _ : state) {
    for (const UiStyle style : styles) {
      for (ButtonController* button : buttons) button->SetStyle(style);
      frame();
    }
  }
}
BENCHMARK_CAPTURE(StyleButtons, same, {UiStyle::White, UiStyle::White})->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(StyleButtons, another, {UiStyle::White, UiStyle::Yellow})->Unit(benchmark::kMicrosecond);

}  // namespace

}  // namespace ui
